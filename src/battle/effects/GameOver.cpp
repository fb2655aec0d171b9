/*
 * Leads a fallen party through phases. Falling dims the battle and plays the letters, then goes on
 * to the question or, with a rescue, to Rescuing, where a cut-in runs and the rescue is applied.
 * The event Revival starts Leaving, which lightens the screen again and ends the element. tick()
 * drives all this by m_ticks, and a touch in message() can shorten it.
 */
#include "battle/effects/GameOver.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/RetryPopup.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/rules/TurnLimit.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/animation/UIAnimation.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr uint8_t kDimmed = 159;
// How long the letters stand before the question comes by itself.
constexpr int kPause = 180;
// Compared with m_ticks, which stands still while a skill is awaited.
constexpr int kSignTick = 41;
constexpr engine::Point kSignPlace{160, 356};

}  // namespace

GameOver::GameOver(BattleRun& run, const std::optional<Rescue>& rescue)
    : BaseScreenElement(run),
      m_rescue(rescue),
      m_dimming(engine::ColorLayer::create({0, 0, 0, 0})) {
    auto* node = engine::Node::create();
    node->addChild(m_dimming);
    place(node, ScreenDepth::Menu);
    m_player = addAnimation(*node, "quest_gameover_effect_anim.ssd", 1, {}, 10);
    if (m_rescue) {
        addRescueSign();
    }
    // A rescue leaves no room for this sign: it tells why the battle is lost, and only when a
    // limit exists and its last turn is used up.
    if (!m_rescue && run.battle->quest.turnLimit > 0 && turnsLeft(*run.battle) == 0) {
        addTurnSign();
    }
    m_length = m_player ? m_player->getTotalFrame() : 0;
    run.events->addListener<Revival>(this);
    SoundManager::stopBGM();
    playBattleSE("se_fanfare_gameover.ogg");
}

void GameOver::addRescueSign() {
    const bool isTolu = m_rescue->kind == Rescue::Kind::Tolu;
    if (m_player && isTolu) {
        m_player->setVisible(false);
    }
    // Above the captain's chip; for two players the own one stands on the left.
    const bool isRight = m_rescue->isFriends == m_run.battle->isCoop();
    // Alone, the own captain's sign stands at 190 and that of a friend at 38; for two players it
    // is the other way round.
    m_sign = addAnimation(*m_node,
                          isTolu ? "quest_effect_stateicon_l94_affect.ssd"
                                 : "quest_effect_stateicon_welawela_affect_anim.ssd",
                          1, {isRight ? 190.0f : 38.0f, isTolu ? 175.0f : 165.0f}, 10);
}

void GameOver::addTurnSign() {
    using namespace rzlayout::quest_ui;
    const int level = m_run.battle->quest.voyageQuestMissionLevel;
    // Level 0 means the plain frame, and the number on it then reads 0.
    engine::Sprite* sign =
        level != 0 ? UtilityForLayout::createSpriteFromRZLayout(QUEST_VOYAGE_MISSION_FAILURE)
                   : UtilityForLayout::safeCreateForCCSprite("quest_turn_mission_frame.png");
    auto* number = RZLabelAtlas::create(std::to_string(level),
                                        level != 0 ? RZLabelAtlas::FONT_TYPE_NUMBER_14_2
                                                   : RZLabelAtlas::FONT_TYPE_QUEST_TURN_MISSION_20);
    const engine::Size& size = sign->getContentSize();
    number->setAnchorPoint({0.5f, 0.5f});
    number->setPosition(
        level != 0
            ? engine::Point{QUEST_VOYAGE_MISSION_FAILURE_LEVEL.getPoint().x, size.height / 2}
            : engine::Point{size.width / 2 - QUEST_LIMIT_GAME_OVER.getPoint().x, size.height / 2});
    sign->addChild(number);
    sign->setPosition(kSignPlace);
    // Hidden until fall() gets to kSignTick, or until ask() comes before that.
    sign->setVisible(false);
    m_node->addChild(sign, 11);
    m_turnSign = sign;
}

// The skill that has felled the party is still seen.
bool GameOver::mustWait() const {
    return m_phase == Phase::Falling && m_run.waits->any({Wait::Skill});
}

void GameOver::tick() {
    const bool isTolu = m_rescue && m_rescue->kind == Rescue::Kind::Tolu;
    // While the skill is still running, Tolu's rescue hides the whole element; otherwise it stays
    // visible but doesn't move.
    setVisible(!isTolu || !mustWait());
    // Returns before m_ticks grows, so time spent waiting doesn't count towards the pauses in
    // fall().
    if (mustWait()) {
        return;
    }
    ++m_ticks;
    switch (m_phase) {
    case Phase::Falling: fall(); break;
    case Phase::Asking: break;
    case Phase::Rescuing:
        // Without a captain there is no cut-in, and the rescue follows on the next tick.
        if (!m_cutIn || m_cutIn->isEndOfAnimation()) {
            rescue();
        } else {
            m_cutIn->next();
        }
        break;
    case Phase::Leaving: {
        // Each step is 2 larger than the last. From 159, twelve ticks take away 156, and the
        // thirteenth falls below 0 and ends the element. The sum stays an int until it is cut off
        // at 0, as a uint8_t would wrap around.
        const int opacity = m_dimming->getOpacity() - 2 * m_ticks;
        m_dimming->setOpacity(static_cast<uint8_t>(std::max(0, opacity)));
        if (opacity <= 0) {
            end();
        }
        break;
    }
    }
}

void GameOver::fall() {
    // The same growing steps upwards, 2, 6, 12 and so on, until kDimmed stops them.
    m_dimming->setOpacity(
        static_cast<uint8_t>(std::min<int>(kDimmed, m_dimming->getOpacity() + 2 * m_ticks)));
    if (m_player) {
        m_player->next();
    }
    if (m_ticks == kSignTick && m_turnSign) {
        m_turnSign->setVisible(true);
        UIAnimation::popInAttention(m_turnSign, 0.5f);
    }
    if (m_ticks == m_length) {
        SoundManager::playVOICE("korvel_voice_r08.ogg");
    }
    // With an animation of 120 frames, the rescue's sign starts to move after (120 + 180) / 3 =
    // 100 ticks and has to finish before the cut-in. The question comes after 300 ticks, or after
    // 120 if the run has no player.
    if (m_rescue && m_ticks > (m_length + kPause) / 3) {
        if (m_sign) {
            m_sign->next();
        }
        if (!m_sign || m_sign->isEndOfAnimation()) {
            startRescue();
        }
    } else if (!m_rescue && m_ticks > m_length + (m_run.hasPlayer ? kPause : 0)) {
        ask();
    }
}

void GameOver::ask() {
    m_phase = Phase::Asking;
    if (m_player) {
        m_player->tail();
    }
    if (m_turnSign) {
        // A touch can lead here before kSignTick, so the sign may have to appear without its pop.
        m_turnSign->setVisible(true);
    }
    if (m_run.hasPlayer) {
        // Without a player nobody could answer the question, so the battle is given up at once.
        m_run.elements->add<RetryPopup>();
    } else {
        m_run.logic->abandon(BattleEnd::Fallen);
    }
}

void GameOver::startRescue() {
    m_phase = Phase::Rescuing;
    removePart(m_sign);
    const Actor* captain = m_rescue->captain.get();
    // The phase has changed already, so tick() still applies the rescue, only without a cut-in.
    if (!captain) {
        return;
    }
    const engine::Point middle = UtilityForKorvel::getGameWindowCenter();
    const std::string own = motionFile(*captain, "leader_skill");
    // The captain's own motion is used only outside of battles for two and if its file exists.
    // Otherwise the common cut-in gets the captain's portrait in place of its dummy picture.
    m_cutIn = !m_run.battle->isCoop() && UtilityForFile::isExistFile(own)
                  ? addAnimation(*m_node, own, 1, middle, 10)
                  : addAnimation(*m_node, "quest_combination_cutin_01_uno.ssd", 1, middle, 10,
                                 {{"quest_combination_cutin_dummy_0001.png",
                                   ownPortraitOf(*m_run.battle, *captain)}});
}

void GameOver::rescue() {
    // Only once, also when a finger and the end of the cut-in come together.
    if (m_phase != Phase::Rescuing) {
        return;
    }
    // Set before the event is sent: hear() moves on to Leaving, and setting the phase afterwards
    // could undo that. It also makes the check above turn away a second call.
    m_phase = Phase::Asking;
    if (const Actor* const captain = m_rescue->captain.get()) {
        tellPartner(m_run, *captain, SkillKind::Captain);
    }
    Outcome outcome;
    // The battle is changed first and its outcome shown, so whoever hears of the revival finds the
    // party already rescued.
    useRescue(*m_run.battle, *m_rescue, outcome);
    m_run.logic->show(outcome);
    m_run.events->send(
        Revival{m_rescue->kind == Rescue::Kind::Tolu ? Revival::Way::AsItWas : Revival::Way::Anew});
}

bool GameOver::message(const Message& message) {
    if (message.kind == Message::Kind::Began && !mustWait()) {
        // With a rescue at hand, a touch during the fall does nothing; it can only cut the cut-in
        // short. Once the question stands or the screen is leaving, touches have no effect here.
        if (m_phase == Phase::Falling && !m_rescue) {
            ask();
        } else if (m_phase == Phase::Rescuing) {
            rescue();
        }
    }
    return false;
}

// Hides the parts instead of ending at once, because the dimming still has to fade. The count
// restarts, so that its steps begin small.
void GameOver::hear(const Revival&) {
    m_phase = Phase::Leaving;
    m_ticks = 0;
    if (m_player) {
        m_player->setVisible(false);
    }
    if (m_cutIn) {
        m_cutIn->setVisible(false);
    }
    if (m_turnSign) {
        m_turnSign->setVisible(false);
    }
}

}  // namespace Quest
