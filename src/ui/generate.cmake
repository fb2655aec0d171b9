# The records of the layout and text tables. They are made while CMake configures, which it does
# again when a table or the generator has changed.
set(tables ${CMAKE_CURRENT_LIST_DIR}/tables)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS
             ${tables}/layouts.tsv ${tables}/texts.tsv ${tables}/number-fonts.tsv
             ${tables}/make_tables.py)
execute_process(COMMAND python3 ${tables}/make_tables.py ${KORVEL_GENERATED_DIR}
                OUTPUT_VARIABLE made COMMAND_ERROR_IS_FATAL ANY)
list(APPEND KORVEL_GENERATED ${made})
