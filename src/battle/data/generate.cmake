# The kinds of states and the types of effects. They are made while CMake configures, which it does
# again when a table or the generator has changed.
file(GLOB tables CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/tables/*)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${tables})
execute_process(
  COMMAND python3 ${CMAKE_CURRENT_LIST_DIR}/tables/make_tables.py ${KORVEL_GENERATED_DIR}
  OUTPUT_VARIABLE made COMMAND_ERROR_IS_FATAL ANY)
list(APPEND KORVEL_GENERATED ${made})
