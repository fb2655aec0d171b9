#include "scenes/story/StoryScript.cpp"

// Operands of all kinds; the real commands need a screen.
const std::array<StoryCommandForm, 70> STORY_COMMANDS = [] {
    constexpr std::string_view operands[] = {"", "w", "s", "ws", "ss", "wwwws", "swwwwwww"};
    std::array<StoryCommandForm, 70> forms{};
    for (size_t i = 0; i < forms.size(); ++i) {
        forms[i].operands = operands[i % std::size(operands)];
    }
    return forms;
}();

// Whatever a file holds, its commands come to an end and go on from where they were left.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    StoryScript script(std::string(reinterpret_cast<const char*>(data), size));
    for (size_t last = 0; script.next(); last = script.getPosition()) {
        if (script.getPosition() <= last || script.getPosition() > size) {
            std::abort();
        }
    }
    return 0;
}
