/*
 * Turns the bytes of a compiled story into commands, one per call of next(). Each starts with a
 * 16-bit code, which picks the list of operand kinds in STORY_COMMANDS by which the bytes after it
 * are read. All reading moves the one position forward, and stops at the end that the constructor
 * has worked out.
 */
#include "scenes/story/StoryScript.h"

#include <algorithm>

#include "framework/core/ByteOrder.h"
#include "scenes/story/StoryCommands.h"

namespace {

constexpr size_t HEAD_LENGTH = 2;

}  // namespace

StoryScript::StoryScript(std::string file) : m_file(std::move(file)), m_end(m_file.size()) {
    m_position = 0;
    const int length = readNumber().value_or(0);
    m_position = HEAD_LENGTH;
    // A length of 10 in a file of 8 bytes gives an end of 8, not 12; a negative length leaves no
    // commands.
    m_end = std::min(m_end, HEAD_LENGTH + static_cast<size_t>(std::max(length, 0)));
}

std::optional<StoryCommand> StoryScript::next() {
    const std::optional<int16_t> code = readNumber();
    if (code.value_or(0) <= 0 || static_cast<size_t>(*code) >= STORY_COMMANDS.size()) {
        return std::nullopt;
    }
    StoryCommand command{*code, {}, {}};
    for (const char kind : STORY_COMMANDS[*code].operands) {
        if (kind == 's') {
            std::optional<std::string> text = readText();
            if (!text) {
                return std::nullopt;
            }
            command.texts.push_back(std::move(*text));
        } else if (const std::optional<int16_t> number = readNumber()) {
            command.numbers.push_back(*number);
        } else {
            return std::nullopt;
        }
    }
    return command;
}

std::optional<int16_t> StoryScript::readNumber() {
    // Tested first because m_end - 2 would wrap around for a shorter file.
    if (m_end < 2 || m_position > m_end - 2) {
        return std::nullopt;
    }
    const auto number = readLittleEndian<uint16_t>(m_file.data() + m_position);
    m_position += 2;
    return static_cast<int16_t>(number);
}

std::optional<std::string> StoryScript::readText() {
    const std::optional<int16_t> length = readNumber();
    if (!length || *length < 0 || static_cast<size_t>(*length) > m_end - m_position) {
        return std::nullopt;
    }
    std::string text = m_file.substr(m_position, *length);
    m_position += *length;
    return text;
}
