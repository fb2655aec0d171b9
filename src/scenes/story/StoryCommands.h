#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class StoryPlay;

// A command of the stories' language.
struct StoryCommandForm {
    // Stands first in its written form.
    std::string_view name;
    // What follows its code in a compiled story: "w" for a number, "s" for a text.
    std::string_view operands;
    void (*run)(StoryPlay& play, std::span<const int16_t> numbers,
                std::span<const std::string> texts);
};

// By their codes; 0 ends a story.
extern const std::array<StoryCommandForm, 70> STORY_COMMANDS;
