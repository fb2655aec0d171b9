#pragma once

#include <set>
#include <string>
#include <string_view>

// Compiles a story from its written form: a command a line, as "MESSAGE,3,Land ahead!"; "//" begins
// a comment and "\n" breaks a text. Throws on a line that is no command.
std::string compileStory(std::string_view text);

// The files that a story shows and plays.
std::set<std::string> filesOfStory(std::string_view text);
