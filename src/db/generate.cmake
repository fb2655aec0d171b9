# Record and database classes. They are written while CMake configures, which it does again when one
# of these files changes, so that the headers are there before anything compiles.
file(GLOB schema CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/schema/*.tsv
     ${CMAKE_CURRENT_LIST_DIR}/schema/generate.py)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${schema})
execute_process(
  COMMAND python3 ${CMAKE_CURRENT_LIST_DIR}/schema/generate.py ${KORVEL_GENERATED_DIR}
  OUTPUT_VARIABLE made OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
string(REPLACE "\n" ";" made "${made}")
list(APPEND KORVEL_GENERATED ${made})
