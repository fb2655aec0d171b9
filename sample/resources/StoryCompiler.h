#pragma once

#include <string>
#include <string_view>

// Compiles a story from its written form: a command a line, as "MESSAGE,3,Land ahead!"; "//" begins
// a comment and "\n" breaks a text. Throws on a line that is no command.
std::string compileStory(std::string_view text);
