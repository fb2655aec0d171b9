#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// One command of a compiled story: its operands in the script's order, numbers and texts apart.
struct StoryCommand {
    int code = 0;
    std::vector<int16_t> numbers;
    std::vector<std::string> texts;
};

// Steps through a compiled story. What can't be read ends it.
class StoryScript {
public:
    // Takes the whole file: two bytes for the length of the commands, then these.
    explicit StoryScript(std::string file = {});

    std::optional<StoryCommand> next();

    size_t getPosition() const { return m_position; }
    void setPosition(size_t position) { m_position = position; }

private:
    std::optional<int16_t> readNumber();
    std::optional<std::string> readText();

    std::string m_file;
    size_t m_position = 0;
    size_t m_end = 0;  // of the commands
};
