/*
 * Announces whose turn begins: an animation plays in the middle of the screen and a sliding text
 * rides on one of its parts. The constructor builds both and places them at cut-in depth. Each
 * tick() first lets the text follow the animation, then either ends the element or moves the
 * animation one step on. Without an animation the text alone stays until the tick count has passed
 * one second.
 */
#include "battle/partner/TurnChange.h"

#include "battle/actors/Battle.h"
#include "battle/partner/PartnerHub.h"
#include "battle/run/BattleRun.h"
#include "text/TaggedName.h"
#include "text/quest.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/scroll/RZSlideText.h"

namespace Quest {
namespace {

constexpr engine::Point kMiddle{160, 240};
constexpr int kTicksWithoutAnimation = BattleRun::TICKS_PER_SECOND;

}  // namespace

TurnChange::TurnChange(BattleRun& run, bool isOwn) : BaseScreenElement(run) {
    RZSSTextureChangeData changes;
    // The animation holds a dummy picture, which is exchanged for the badge only if the partner
    // has skipped.
    if (run.partner && run.partner->turns().hasPartnerSkipped()) {
        changes.emplace_back("fight_together_badge_dummy.png",
                             "fight_together_badge_turn_skip.png");
    }
    m_player = RZSSPlayer::create(isOwn ? "quest_fight_together_turn_change_to_self.ssd"
                                        : "quest_fight_together_turn_change_to_ally.ssd",
                                  1, changes);
    const std::string& partner = run.battle->quest.multiBattleData.partnerNickname;
    auto* const text =
        RZSlideText::create(isOwn ? rzresource::quest::MULTI_MY_TURN.get()
                                  : withName(rzresource::quest::MULTI_CONTROL_TURN, partner),
                            {.width = 320, .height = 20});
    text->startInnerScheduler();
    m_text = text;
    m_text->setAnchorPoint({0.5f, 0.5f});
    m_text->setPosition(kMiddle);
    // With an animation the text stays hidden until followAnimation() finds a place for it.
    m_text->setVisible(!m_player);
    auto* node = engine::Node::create();
    if (m_player) {
        m_player->stop();
        m_player->setPosition(kMiddle);
        node->addChild(m_player, 10);
    }
    node->addChild(m_text, 11);
    place(node, ScreenDepth::CutIn);
}

TurnChange::~TurnChange() = default;

void TurnChange::followAnimation() {
    LTSSPartState place;
    if (m_player && m_player->getPartState(place, "null_name")) {
        // A part at 0, 0 counts as not placed yet. Once shown, the text stays visible, even if the
        // part comes back to the origin.
        m_text->setVisible(m_text->isVisible() || place.x != 0 || place.y != 0);
        m_text->setPosition(kMiddle + engine::Point{place.x, place.y});
    }
}

void TurnChange::tick() {
    followAnimation();
    ++m_ticks;
    if (m_player ? m_player->isEndOfAnimation() : m_ticks > kTicksWithoutAnimation) {
        end();
    } else if (m_player) {
        m_player->next();
    }
}

bool TurnChange::message(const Message& message) {
    if (message.kind == Message::Kind::Ended) {
        end();
    }
    return false;
}

}  // namespace Quest
