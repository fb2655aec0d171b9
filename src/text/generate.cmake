# The records of the texts, made while CMake configures, as those of src/ui.
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS
             ${CMAKE_CURRENT_LIST_DIR}/texts.tsv ${CMAKE_SOURCE_DIR}/tools/make-tables)
execute_process(COMMAND ${CMAKE_SOURCE_DIR}/tools/make-tables texts ${KORVEL_GENERATED_DIR}
                OUTPUT_VARIABLE made COMMAND_ERROR_IS_FATAL ANY)
list(APPEND KORVEL_GENERATED ${made})
