# The records of the layout table. They are made while CMake configures, which it does again when a
# table or the generator has changed.
set(tables ${CMAKE_CURRENT_LIST_DIR}/tables)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS
             ${tables}/layouts.tsv ${tables}/number-fonts.tsv ${CMAKE_SOURCE_DIR}/tools/make-tables)
execute_process(COMMAND ${CMAKE_SOURCE_DIR}/tools/make-tables layouts ${KORVEL_GENERATED_DIR}
                OUTPUT_VARIABLE made COMMAND_ERROR_IS_FATAL ANY)
list(APPEND KORVEL_GENERATED ${made})
