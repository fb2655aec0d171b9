/*
 * Turns the written lines of a story into the bytes that StoryScript reads: a 16-bit length, then
 * the commands one after another. A command is its place in STORY_COMMANDS, followed by its
 * operands as numbers or texts. filesOfStory compiles the story and reads it back, so a file name
 * counts only where it is a text of a command, not in a comment.
 */
#include "sample/resources/StoryCompiler.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/ByteOrder.h"
#include "framework/core/TextTools.h"
#include "scenes/story/StoryCommands.h"
#include "scenes/story/StoryScript.h"

namespace {

void append(std::string& script, char kind, std::string item) {
    if (kind == 's') {
        // The break is put in before the length is taken, since the length has to count the bytes
        // that follow it.
        UtilityForKorvel::strReplace(item, "\\n", "\n");
        appendLittleEndian(script, static_cast<uint16_t>(item.size()));
        script += item;
    } else {
        appendLittleEndian(script, static_cast<uint16_t>(UtilityForKorvel::stringToInteger(item)));
    }
}

std::string compileLine(const std::string& line) {
    std::vector<std::string> items = UtilityForKorvel::SplitString(line, ",");
    const auto form = std::find_if(STORY_COMMANDS.begin(), STORY_COMMANDS.end(),
                                   [&](const auto& each) { return each.name == items[0]; });
    if (form == STORY_COMMANDS.end() || items.size() <= form->operands.size()) {
        throw std::runtime_error("no command of a story: " + line);
    }
    // A text at the end may have commas of its own.
    while (items.size() > form->operands.size() + 1 && items.size() > 2) {
        // With two operands, "MESSAGE,3,Well, yes" comes as four items, and " yes" goes back to
        // "Well" with its comma.
        const std::string last = items.back();
        items.pop_back();
        items.back() += "," + last;
    }
    std::string command;
    // The place in the table is the command's code, so another order of the table changes what
    // compiled stories mean.
    appendLittleEndian(command, static_cast<uint16_t>(form - STORY_COMMANDS.begin()));
    for (size_t i = 0; i < form->operands.size(); ++i) {
        append(command, form->operands[i], items[i + 1]);
    }
    return command;
}

}  // namespace

std::string compileStory(std::string_view text) {
    std::string commands;
    for (const std::string& each : UtilityForKorvel::SplitString(text, "\n")) {
        const std::string line =
            UtilityForKorvel::TrimString(each.substr(0, each.find("//")), " \t\r");
        if (!line.empty()) {
            commands += compileLine(line);
        }
    }
    std::string script;
    appendLittleEndian(script, static_cast<uint16_t>(commands.size()));
    return script + commands;
}

std::set<std::string> filesOfStory(std::string_view text) {
    StoryScript script(compileStory(text));
    std::set<std::string> files;
    while (const std::optional<StoryCommand> command = script.next()) {
        std::ranges::copy_if(command->texts, std::inserter(files, files.end()),
                             [](const std::string& name) {
                                 return name.ends_with(".png") || name.ends_with(".ssd") ||
                                        name.ends_with(".ogg");
                             });
    }
    return files;
}
