/*
 * Lets characters talk during a battle, one balloon at a time. beginChat looks for an enemy whose
 * conditions for a talk are met and copies its lines into the quest's missionMessages. sayNextLine
 * then takes them from the front and puts up a balloon for the next speaker who is there. Each
 * balloon takes a message wait when it is made, sizes itself by its text and ends when its ticks
 * run out or a touch cuts it short.
 */
#include "battle/presentations/SpeechBalloon.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "framework/core/TextTools.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr int kTicksPerLine = 45;
constexpr float kMargin = 24;
constexpr auto kBalloonPattern = FontCodes::FONT_PATTERN_13;

// Lines, and the widest one in whole characters.
struct Extent {
    // Even an empty text counts as one line, so its balloon still has a size and a time to stay.
    int lines = 1;
    int width = 0;
};
Extent extentOf(const std::string& text) {
    Extent extent;
    for (size_t start = 0;;) {
        // Without another line break find gives its largest value, which is cut down to the end of
        // the text, and the loop ends there. A break at the very end counts as one more, empty
        // line.
        const size_t end = std::min(text.find('\n', start), text.size());
        const float width =
            UtilityForKorvel::getUTF8StrLenSingleByte(text.substr(start, end - start));
        // Rounded up, so that a line of 7.5 characters gets room for 8.
        extent.width = std::max(extent.width, static_cast<int>(std::ceil(width)));
        if (end == text.size()) {
            return extent;
        }
        ++extent.lines;
        start = end + 1;
    }
}

engine::Node* createBalloon(const std::string& text, const Extent& extent, float width) {
    constexpr std::array kSizes{"s", "m", "l"};
    // One line takes "s", two take "m", and three or more take "l".
    const std::string size = kSizes[std::clamp(extent.lines, 1, 3) - 1];
    auto* balloon = engine::Node::create();
    const struct {
        const char* name;
        float x;
        float anchor;
    } kPieces[]{{"left", -width / 2, 1}, {"main", 0, 0.5f}, {"right", width / 2, 0}};
    for (const auto& [name, x, anchor] : kPieces) {
        auto* piece =
            UtilityForLayout::safeCreateForCCSprite("quest_serif_" + size + "_" + name + ".png");
        piece->setAnchorPoint({anchor, 0.5f});
        piece->setPosition({x, 0});
        // The middle piece is stretched to the width of the text: one that is 50 wide is scaled by
        // 4 for 200. The lower limit of 1 prevents a division by zero.
        if (x == 0) {
            piece->setScaleX(width / std::max(1.0f, piece->getContentSize().width));
        }
        balloon->addChild(piece);
    }
    // French letters are wide.
    if (RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_FRENCH) {
        balloon->addChild(RZTextArea::createTextAreaAutoResizeHeight(
            text, width, {.pattern = kBalloonPattern, .color = FontCodes::FONT_COLOR_BLACK}));
    } else {
        balloon->addChild(
            RZLabelTTF::createWithColor(text, kBalloonPattern, FontCodes::FONT_COLOR_BLACK));
    }
    return balloon;
}

// Beside the character, but within the screen.
engine::Point besideSpeaker(const Actor& speaker, float width) {
    // Allies are kept off the left edge and enemies off the right one. A width of 200 gives a
    // reach of 124, so an ally at 80 is moved to 124, and on a screen of 960 an enemy at 900 is
    // moved to 836.
    const float reach = width / 2 + kMargin;
    const float screen = UtilityForKorvel::getWinSize().width;
    const float x = speaker.transform.currentX;
    return {speaker.team == Team::Allies ? std::max(x, reach) : std::min(x, screen - reach),
            speaker.transform.currentY};
}

// Everybody whom the chat names must be found in the party concerned. An empty list asks for
// nobody and is met, but a chat without any talk is not.
bool hasMet(const BattleField& field, const MissionChat& chat) {
    const auto all = [](const auto& ids, const Party& party, auto idOf) {
        return std::ranges::all_of(ids, [&](auto id) {
            return party.find([&](const Actor& actor) { return idOf(actor) == id; });
        });
    };
    return !chat.talk.empty() && all(chat.characterIds, field.allies, [](const Actor& ally) {
        return ally.parameter.characterId;
    }) && all(chat.characterGroupIds, field.allies, [](const Actor& ally) {
        return ally.parameter.characterGroupId;
    }) && all(chat.enemyIds, field.enemies, [](const Actor& enemy) {
        return enemy.parameter.userCharacterId;
    });
}

// Gives null if the speaker isn't there. Enemies are told apart by userCharacterId, allies by
// their character or, if the line says so, by their group.
const Actor* speakerOf(const BattleField& field, const MissionMessage& line) {
    if (!line.isAlly) {
        return field.enemies.find([&line](const Actor& enemy) {
            return enemy.parameter.userCharacterId == static_cast<uint64_t>(line.id);
        });
    }
    return field.allies.find([&line](const Actor& ally) {
        return (line.isGroup ? ally.parameter.characterGroupId : ally.parameter.characterId) ==
               line.id;
    });
}

}  // namespace

SpeechBalloon::SpeechBalloon(BattleRun& run, const Actor& speaker, const std::string& text,
                             const engine::Point& point, int ticks)
    : BaseScreenElement(run),
      m_isOfEnemy(speaker.team == Team::Enemies),
      m_wait(run.waits->hold(Wait::Message)) {
    const Extent extent = extentOf(text);
    // The font's size times the widest line: at size 20, ten characters make 200.
    const float width = static_cast<float>(RZLabelTTF::getFontSizeWithPattern(kBalloonPattern)) *
                        static_cast<float>(extent.width);
    engine::Node* balloon = createBalloon(text, extent, width);
    // The point 0, 0 means that none was given, and the balloon goes beside the speaker.
    const bool hasPoint = point.x != 0 || point.y != 0;
    balloon->setPosition(hasPoint ? point : besideSpeaker(speaker, width));
    place(balloon, ScreenDepth::Speech);
    // Without a time of its own it stays 45 ticks for each line, so 90 for two.
    m_ticksLeft = ticks > 0 ? ticks : kTicksPerLine * extent.lines;
}

SpeechBalloon::~SpeechBalloon() {
    // Stops a voice that is still playing, so that it doesn't outlast the balloon.
    speak({});
}

// One voice at a time: the one before is stopped first. An empty name just stops it, and -1 means
// that there is none.
void SpeechBalloon::speak(const std::string& voice) {
    if (m_voice != -1) {
        SoundManager::stopVOICE(m_voice);
    }
    m_voice = voice.empty() ? -1 : SoundManager::playVOICE(voice);
}

void SpeechBalloon::tick() {
    // Counts below zero before it ends, so a balloon of 45 ticks ends on the 46th.
    if (--m_ticksLeft < 0) {
        end();
    }
}

bool SpeechBalloon::message(const Message& message) {
    // A touch that ends at half the screen's height or above closes the balloon. It does so
    // through the count, so that tick remains the one place that ends it.
    if (message.kind == Message::Kind::Ended &&
        message.position.y >= UtilityForKorvel::getWinSize().height / 2) {
        m_ticksLeft = 0;
    }
    return false;
}

bool beginChat(BattleRun& run) {
    Battle& battle = *run.battle;
    std::vector<MissionMessage>& lines = battle.quest.missionMessages;
    // Lines left over from an earlier chat are dropped, even if no new one begins.
    lines.clear();
    const Actor* enemy = battle.field.enemies.find(
        [&](const Actor& each) { return hasMet(battle.field, each.enemyAI.chatContent); });
    if (enemy) {
        // Copied, because sayNextLine uses the list up while the enemy's own talk must stay whole.
        lines = enemy->enemyAI.chatContent.talk;
    }
    return !lines.empty();
}

bool sayNextLine(BattleRun& run) {
    std::vector<MissionMessage>& lines = run.battle->quest.missionMessages;
    // Lines whose speaker isn't there are taken out and passed over until one can be said. False
    // means that the list has run out.
    while (!lines.empty()) {
        // This has to be a copy, as the next step removes the original from the list.
        const MissionMessage line = lines.front();
        lines.erase(lines.begin());
        if (const Actor* speaker = speakerOf(run.battle->field, line)) {
            run.elements->add<SpeechBalloon>(*speaker, line.message);
            return true;
        }
    }
    return false;
}

}  // namespace Quest
