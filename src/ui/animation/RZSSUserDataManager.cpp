/*
 * Turns the texts that animation frames carry into actions. userDataCtrl() splits a text at its
 * commas, looks up the first word in kCommands and hands the command a Call with the node, the
 * player, the sprite and the arguments. After that the player's own callback for the same word
 * runs, whether or not the word was a command. Labels are children of the node and are found again
 * only by a tag made from their id, so a new label takes the place of an old one with that id.
 * Work values are filled in when a command reads its text, so screens have to set them before.
 */
#include "ui/animation/RZSSUserDataManager.h"

#include <array>
#include <charconv>
#include <optional>

#include "engine/AtlasLabel.h"
#include "engine/TextLabel.h"
#include "framework/core/FileName.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"

using engine::Color3;
using engine::Node;

namespace {

constexpr int kWorkValues = 20;
// A label's tag is its base plus its id: id 3 gives -99997 for a text and -109997 for a number.
// With separate bases, a text and a number of the same small id can stand side by side.
constexpr int kTextTag = -100000;
constexpr int kNumberTag = -110000;
constexpr int kLabelOrder = 100;
// How many labels a clearing reaches, counted from number 0.
constexpr int kLabels = 20;
constexpr int kLargestFontSize = 100;
constexpr std::string_view kVoicePrefix = "korvel_voice_";

// Shared by all animations and kept until overwritten. A slot that was never set is empty, so its
// tag simply vanishes from the text.
std::array<std::string, kWorkValues> g_workValues;

const std::map<std::string_view, Color3> kColors = {
    {"black", {0, 0, 0}},       {"white", {255, 255, 255}}, {"red", {255, 102, 153}},
    {"yellow", {255, 228, 0}},  {"blue", {26, 230, 248}},   {"green", {126, 255, 0}},
    {"orange", {255, 127, 1}},  {"gray", {185, 185, 185}},  {"power", {236, 58, 150}},
    {"speed", {22, 173, 245}},  {"technic", {0, 202, 158}}, {"pink", {255, 148, 230}},
    {"txtbtn", {255, 81, 167}},
};

// What a command works with. A missing or malformed argument leaves the command undone.
struct Call {
    // May be null; the helpers that add or remove labels test for it.
    Node* node;
    RZSSPlayer* player;
    engine::Sprite* sprite;
    // Only a reference: a Call must not outlive the parsed command or list it was made from.
    const std::vector<std::string>& arguments;

    // Reads the leading digits and ignores what follows them, so "12px" gives 12. Empty text, a
    // word, a leading plus sign or a value too large for int gives nothing.
    std::optional<int> number(size_t index) const {
        int value = 0;
        if (index >= arguments.size()) {
            return std::nullopt;
        }
        const std::string text = UtilityForKorvel::TrimString(arguments[index]);
        const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
        return read.ec == std::errc() ? std::optional(value) : std::nullopt;
    }
    // Accepts frames from 0 to the total less one: with 30 frames, 29 passes and 30 gives nothing.
    std::optional<int> frame(size_t index) const {
        const auto frame = number(index);
        return frame && *frame >= 0 && *frame < player->getTotalFrame() ? frame : std::nullopt;
    }
    // A missing argument gives an empty text. Line breaks are put in before the work values, so a
    // "[br]" inside a work value stays as it is.
    std::string text(size_t index) const {
        std::string text = index < arguments.size() ? arguments[index] : "";
        UtilityForKorvel::strReplace(text, "[br]", "\n");
        return RZSSUserDataManager::setNumberTag(text);
    }
};

void removeLabel(Node* node, int id) {
    if (node) {
        node->removeChildByTag(kTextTag + id);
        node->removeChildByTag(kNumberTag + id);
    }
}

// ---- commands -----------------------------------------------------------------------------------

void jump(RZSSPlayer* player, int frame) {
    player->setFrameNo(frame);
    player->clearLoopCount();
}

// A frame out of range leaves the earlier skip frame in force.
void skip(const Call& call) {
    if (const auto frame = call.frame(0)) {
        call.player->setSkipFrame(*frame);
    }
}

// "loop,12" on frame 40 sends the player back to 12, and again each time it reaches 40.
void loop(const Call& call) {
    if (const auto frame = call.frame(0)) {
        jump(call.player, *frame);
    }
}

// Repeats from the frame until a tap leads on.
void key(const Call& call) {
    if (const auto frame = call.frame(0)) {
        // Has to come before the jump, because the default is taken from the current frame:
        // "key,10" on frame 25 sets the skip frame to 26, then goes to 10. After the jump it would
        // be counted from 10.
        call.player->setSkipFrame(call.frame(1).value_or(call.player->getFrameNo() + 1));
        jump(call.player, *frame);
    }
}

// Chooses a frame by a number that may come from a work value. With "1" in slot 3,
// "switch,[d03],10,20" expands the first argument to 1 and goes to frame 20; with "0" it goes to
// 10.
void switchFrame(const Call& call) {
    const std::vector<std::string> selector{call.text(0)};
    const auto choice = Call{call.node, call.player, call.sprite, selector}.number(0);
    // A choice of -1 would otherwise wrap round to index 0, which is the selector itself.
    if (choice && *choice >= 0) {
        if (const auto frame = call.frame(size_t(*choice) + 1)) {
            jump(call.player, *frame);
        }
    }
}

// Puts the label beside the animation, at its part "UDAT_TXT".
template <class Label>
void addLabel(const Call& call, int tag, Label* label, const std::string& color, float moveX = 0,
              float moveY = 0) {
    // The old label goes first, even if no new one can be shown below.
    if (call.node) {
        call.node->removeChildByTag(tag);
    }
    if (!label || !call.node || !call.player->isVisible()) {
        return;
    }
    LTSSPartState state;
    call.player->getPartState(state, "UDAT_TXT");
    // The place is worked out once. The label belongs to the node, not to the player, so it does
    // not follow if the player moves later.
    label->setPosition(call.player->getPosition() +
                       engine::Point{state.x + moveX, state.y + moveY});
    // An unknown or empty colour name leaves the label with the colour it was made with.
    if (const auto found = kColors.find(color); found != kColors.end()) {
        label->setColor(found->second);
    }
    call.node->addChild(label, kLabelOrder, tag);
}

bool isFontSize(const std::optional<int>& size) {
    return size && *size > 0 && *size <= kLargestFontSize;
}

// id, size, colour, text
void font(const Call& call) {
    const auto id = call.number(0);
    const auto size = call.number(1);
    // The count covers the direct access to the colour. As commas separate arguments, a text such
    // as "Hello, you" would be shown as "Hello" only.
    if (id && isFontSize(size) && call.arguments.size() > 3) {
        addLabel(call, kTextTag + *id,
                 engine::TextLabel::create(call.text(3), KorvelCommon::m_font_normal, *size),
                 call.arguments[2]);
    }
}

// id, size, colour, text, width
void textArea(const Call& call) {
    const auto id = call.number(0);
    const auto size = call.number(1);
    const auto width = call.number(4);
    // A width at index 4 proves that the colour and the text before it exist. The colour is
    // already in the style, hence the empty name for addLabel().
    if (id && isFontSize(size) && width) {
        RZTextArea::Style style;
        style.pattern = RZLabelTTF::getFontPatternWithSize(*size);
        style.color = RZLabelTTF::getFontColorEnum(call.arguments[2]);
        style.alignment = RZTextArea::FONT_ALIGNMENT_CENTER;
        style.breakType = RZTextParser::getCurrentLanguageAutoLineBreakType();
        addLabel(call, kTextTag + *id,
                 RZTextArea::createTextAreaAutoResizeHeight(call.text(3), *width, style), "");
    }
}

// id, size, colour, width, height, text
void alignLeft(const Call& call) {
    const auto id = call.number(0);
    const auto size = call.number(1);
    const auto width = call.number(3);
    const auto height = call.number(4);
    if (id && isFontSize(size) && width && height && call.arguments.size() > 5) {
        // Shifts the label by half its box to the right and down, in whole units: a width of 301
        // moves it by 150.
        addLabel(
            call, kTextTag + *id,
            engine::TextLabel::create(call.text(5), KorvelCommon::m_font_normal, *size,
                                      {float(*width), float(*height)}, engine::TextAlignment::Left),
            call.arguments[2], *width / 2, -(*height / 2));
    }
}

// id, picture of the characters, width, height, colour, text
void number(const Call& call) {
    const auto id = call.number(0);
    const auto width = call.number(2);
    const auto height = call.number(3);
    if (id && width && height && call.arguments.size() > 5) {
        // Stays null when the size or file name is refused; addLabel() then still takes away the
        // old number.
        engine::AtlasLabel* label = nullptr;
        // Sizes are halved as integers, so 48 by 64 gives characters of 24 by 32, while 1 would
        // give 0.
        if (*width > 1 && *height > 1 && isSafeFileName(call.arguments[1])) {
            label = engine::AtlasLabel::create(call.text(5), call.arguments[1], *width / 2,
                                               *height / 2, '0');
        }
        if (label) {
            label->setAnchorPoint({0.5f, 0.5f});
        }
        addLabel(call, kNumberTag + *id, label, call.arguments[4]);
    }
}

void clear(const Call& call) {
    if (const auto id = call.number(0)) {
        removeLabel(call.node, *id);
    }
}

void clearAll(const Call& call) {
    RZSSUserDataManager::AllTagClear(call.node);
}

// Adds to what is playing, whereas the voice commands stop earlier voices first. A silent player
// skips each name.
void playSounds(const Call& call) {
    for (const std::string& name : call.arguments) {
        const std::string file = name + KorvelCommon::m_sndextension;
        if (call.player->isSilent() || !isSafeFileName(file)) {
            continue;
        }
        if (file.starts_with(kVoicePrefix)) {
            SoundManager::playVOICE(file);
        } else {
            SoundManager::playSE(file);
        }
    }
}

void playVoices(const Call& call, size_t first, float volume) {
    // Happens before the names are looked at, so "voice" without arguments just stops the voices.
    SoundManager::stopAllVoice();
    for (size_t i = first; i < call.arguments.size(); ++i) {
        const std::string file = call.arguments[i] + KorvelCommon::m_sndextension;
        if (isSafeFileName(file)) {
            SoundManager::playVOICE(file, volume);
        }
    }
}

void voice(const Call& call) {
    playVoices(call, 0, 1);
}

void voiceWithVolume(const Call& call) {
    // Percent becomes a fraction: 80 plays at 0.8. If it can't be read, the voices that are
    // playing go on.
    if (const auto percent = call.number(0)) {
        playVoices(call, 1, static_cast<float>(*percent) / 100);
    }
}

void tint(const Call& call, const Color3& color) {
    if (call.sprite) {
        call.sprite->setColor(color);
    }
}

void darken(const Call& call) {
    tint(call, {128, 128, 128});
}

void undarken(const Call& call) {
    // White leaves the picture's own colours unchanged; a tint set before the darkening is not
    // brought back.
    tint(call, engine::kWhite);
}

// "func" only stands before a tag, which every text is.
const std::map<std::string_view, void (*)(const Call&)> kCommands = {
    {"skip", skip},
    {"loop", loop},
    {"font", font},
    {"textarea_font", textArea},
    {"alignleft", alignLeft},
    {"number", number},
    {"clear", clear},
    {"allclear", clearAll},
    {"key", key},
    {"se", playSounds},
    {"voice", voice},
    {"vol_voice", voiceWithVolume},
    {"switch", switchFrame},
    {"dark", darken},
    {"color_off", undarken},
};

}  // namespace

// Cuts an overlong text, then splits it: "se,a,,b" gives the name "se" and the arguments "a", ""
// and "b". Without a comma the whole text is the name. Whatever follows the ninth argument is
// dropped.
RZSSPlayerCommand RZSSPlayerCommand::parse(std::string_view text) {
    text = text.substr(0, LONGEST_TEXT);
    RZSSPlayerCommand command;
    size_t end = text.find(',');
    command.name = text.substr(0, end);
    while (end != std::string_view::npos && command.arguments.size() < MOST_ARGUMENTS) {
        text.remove_prefix(end + 1);
        end = text.find(',');
        command.arguments.emplace_back(text.substr(0, end));
    }
    return command;
}

void RZSSUserDataManager::setWorkData(int slot, const std::string& value) {
    if (slot < 0 || slot >= kWorkValues) {
        logMessage(LogLevel::Warning, "RZSSUserDataManager", "no work value %d", slot);
        return;
    }
    g_workValues[slot] = value;
}

std::string RZSSUserDataManager::setNumberTag(std::string text) {
    if (text.find("[d") == std::string::npos) {
        return text;
    }
    // Slots are filled in rising order, so a value in slot 3 that contains "[d07]" is itself
    // expanded later, but "[d03]" in slot 7 is not.
    for (int slot = 0; slot < kWorkValues; ++slot) {
        UtilityForKorvel::strReplace(text, formatText("[d%02d]", slot), g_workValues[slot]);
    }
    return text;
}

void RZSSUserDataManager::userDataCtrl(Node* node, RZSSPlayer* player, const std::string* text,
                                       engine::Sprite* sprite) {
    if (!player || !text) {
        AllTagClear(node);
        return;
    }
    const RZSSPlayerCommand command = RZSSPlayerCommand::parse(*text);
    if (const auto found = kCommands.find(command.name); found != kCommands.end()) {
        found->second({node, player, sprite, command.arguments});
    }
    // Runs after the command, so a callback already sees the frame that a jump has led to.
    player->executeFunctionWithTag(command.name);
}

void RZSSUserDataManager::AllTagClear(Node* node) {
    for (int id = 0; id < kLabels; ++id) {
        removeLabel(node, id);
    }
}
