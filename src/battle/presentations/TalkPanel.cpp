#include "battle/presentations/TalkPanel.h"

#include "battle/data/EnemyActs.h"
#include "battle/elements/Parts.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "engine/Sprite.h"
#include "framework/core/FileName.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

namespace Quest {
namespace {

constexpr float kTextWidth = 200;
// From the balloon's point, which lies at its speaker's side.
constexpr engine::Point kTextOfLeft{0, -20};
constexpr engine::Point kTextOfRight{-130, -20};

engine::Sprite* createFace(int characterId) {
    auto* const mask = UtilityForLayout::safeCreateForCCSprite("quest_serif_character_mask.png");
    engine::Sprite* const face = UtilityForCharacter::createCharacterSpeechSprite(characterId);
    if (!mask || !face) {
        return nullptr;
    }
    face->setAnchorPoint({0.5f, 0.5f});
    face->setPosition({mask->getContentSize().width / 2, mask->getContentSize().height / 2});
    return CCMask::create(mask, face);
}

}  // namespace

TalkPanel::TalkPanel(BattleRun& run, const EnemyAct& act, int ticks, bool waitsForTap)
    : BaseScreenElement(run),
      m_number(act.targetTag),
      m_ticksLeft(ticks),
      m_waitsForTap(waitsForTap),
      m_wait(run.waits->hold(Wait::Message)) {
    place(engine::Node::create(), ScreenDepth::Speech);
    const engine::Point point(static_cast<float>(act.posX), static_cast<float>(act.posY));
    if (act.characterId != 0) {
        addSpeaker(act, point);
    } else if (isSafeFileName(act.spriteName)) {
        engine::Sprite* const picture = addPicture(*m_node, act.spriteName, point, 0);
        picture->setAnchorPoint({0, 0});
        picture->setScale(0.5f);
    }
}

void TalkPanel::addSpeaker(const EnemyAct& act, const engine::Point& point) {
    const bool isRight = act.balloonType != 0;
    m_balloon = addAnimation(
        *m_node, isRight ? "quest_serif_common_r.ssd" : "quest_serif_common_l.ssd", 0, point, 1);
    LTSSPartState window;
    if (m_balloon) {
        m_balloon->getPartState(window, "character_r2");
    }
    if (engine::Sprite* const face = createFace(act.characterId)) {
        face->setScale(0.8f);
        face->setPosition(point + engine::Point{window.x, window.y});
        m_node->addChild(face, 3);
    }
    auto* const text = RZTextArea::createTextAreaAutoResizeHeight(
        act.message, kTextWidth,
        {.pattern = FontCodes::FONT_PATTERN_16_B, .color = FontCodes::FONT_COLOR_BLACK});
    text->setAnchorPoint({0, 0});
    text->setPosition(point + (isRight ? kTextOfRight : kTextOfLeft));
    m_node->addChild(text, 2);
}

void TalkPanel::tick() {
    if (m_balloon) {
        m_balloon->next();
    }
    if (m_ticksLeft <= 0) {
        m_wait.reset();
    } else if (!m_waitsForTap) {
        --m_ticksLeft;
    }
}

bool TalkPanel::message(const Message& message) {
    if (!m_wait) {
        return false;
    }
    if (message.kind == Message::Kind::Ended &&
        message.position.y >= UtilityForKorvel::getWinSize().height / 2) {
        m_ticksLeft = 0;
    }
    return true;
}

void talk(BattleRun& run, const EnemyAct& act, int ticks, bool waitsForTap) {
    bool isOpen = false;
    for (TalkPanel* panel : run.elements->all<TalkPanel>()) {
        if (panel->number() == act.targetTag && !panel->hasEnded()) {
            isOpen = true;
            panel->end();
        }
    }
    if (!isOpen || act.posY != 0) {
        run.elements->add<TalkPanel>(act, ticks, waitsForTap);
    }
}

}  // namespace Quest
