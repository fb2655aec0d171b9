/*
 * Shows an enemy's talk in a numbered place of the screen's layer and makes the battle wait for
 * it. What is shown belongs to a common node and not to the panel, so it outlasts the panel; a
 * later talk with the same tag replaces or removes it. The panel itself only counts down and ends;
 * a tap sets its count to 0.
 */
#include "battle/presentations/TalkPanel.h"

#include "battle/data/EnemyActs.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/run/BattleRun.h"
#include "framework/core/FileName.h"
#include "ui/character/FaceBalloon.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

// Whoever lets the battle play by itself doesn't read long.
constexpr int kAutoPlayShare = 6;

// The node is created with the first talk and found again by its tag afterwards, which is how a
// later panel reaches what an earlier one left.
engine::Node& placesOf(const BattleRun& run) {
    engine::Node& layer = run.elements->screenLayer();
    if (engine::Node* const places = layer.getChildByTag(TalkPanel::PLACES_TAG)) {
        return *places;
    }
    auto* const places = engine::Node::create();
    layer.addChild(places, static_cast<int>(ScreenDepth::Speech), TalkPanel::PLACES_TAG);
    return *places;
}

engine::Node* createPicture(const std::string& file) {
    constexpr float kScale = 0.5f;
    auto* const picture = UtilityForLayout::safeCreateForCCSprite(isSafeFileName(file) ? file : "");
    picture->setAnchorPoint({0, 0});
    picture->setScale(kScale);
    return picture;
}

engine::Node* createWords(const EnemyAct& talk) {
    constexpr float kWidth = 200;
    const bool opensRight = talk.balloonType != 0;
    auto* const balloon = FaceBalloon::create(
        talk.characterId, opensRight ? FaceBalloon::Side::Right : FaceBalloon::Side::Left);
    auto* const words = RZTextArea::createTextAreaAutoResizeHeight(
        talk.message, kWidth,
        {.pattern = FontCodes::FONT_PATTERN_16_B, .color = FontCodes::FONT_COLOR_BLACK});
    words->setAnchorPoint({0, 0});
    // The words are a child of the balloon; when it opens to the right they start 130 to the left
    // of its origin.
    words->setPosition({opensRight ? -130.0f : 0.0f, -20});
    balloon->addChild(words, FaceBalloon::WORDS);
    return balloon;
}

// Whether there is anything to be read.
bool show(const BattleRun& run, const EnemyAct& talk) {
    engine::Node& places = placesOf(run);
    // The height is only asked when the place was taken. A talk with posY 0 in an empty place is
    // shown like any other.
    if (engine::Node* const former = places.getChildByTag(talk.targetTag)) {
        former->removeFromParent();
        // Without a height it only clears the place.
        if (talk.posY == 0) {
            return false;
        }
    }
    // With a character the message is shown in his balloon; with characterId 0 the talk is just
    // the picture.
    engine::Node* const shown =
        talk.characterId != 0 ? createWords(talk) : createPicture(talk.spriteName);
    shown->setPosition({static_cast<float>(talk.posX), static_cast<float>(talk.posY)});
    places.addChild(shown, 0, talk.targetTag);
    return true;
}

}  // namespace

// When the battle plays by itself a wait of 60 becomes 10, and one below 6 becomes 0 and ends at
// the first tick.
TalkPanel::TalkPanel(BattleRun& run, const EnemyAct& talk)
    : BaseScreenElement(run),
      m_ticksLeft(run.autoTap->isAutoPlay() ? talk.wait / kAutoPlayShare : talk.wait),
      m_waitsForTap(talk.isOnlyTap && run.hasPlayer),
      m_wait(run.waits->hold(Wait::Message)) {
    // With nothing to read the panel doesn't hold up the battle longer than to the next tick.
    if (!show(run, talk)) {
        m_ticksLeft = 0;
    }
}

void TalkPanel::tick() {
    if (m_ticksLeft < 1) {
        end();
    } else if (!m_waitsForTap || m_run.autoTap->isAutoPlay()) {
        // A talk that waits for a tap doesn't count down at all, until the battle is set to play
        // by itself.
        --m_ticksLeft;
    }
}

bool TalkPanel::message(const Message& message) {
    // Only the end of a touch counts, and only in the half of the window with the greater y.
    if (message.kind == Message::Kind::Ended &&
        message.position.y >= UtilityForKorvel::getWinSize().height / 2) {
        m_ticksLeft = 0;
    }
    return false;
}

}  // namespace Quest
