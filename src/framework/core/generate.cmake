# The character tables for the test of texts.
set(character_tables ${KORVEL_GENERATED_DIR}/CharacterTables.cpp)
add_custom_command(
  OUTPUT ${character_tables}
  COMMAND ${CMAKE_SOURCE_DIR}/tools/make-character-tables
          ${CMAKE_CURRENT_LIST_DIR}/emoji.txt ${character_tables}
  DEPENDS ${CMAKE_SOURCE_DIR}/tools/make-character-tables ${CMAKE_CURRENT_LIST_DIR}/emoji.txt
  COMMENT "Making the character tables"
  VERBATIM)
list(APPEND KORVEL_GENERATED ${character_tables})
