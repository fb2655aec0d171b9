#include "battle/effects/Soul.h"

#include "battle/actors/Battle.h"
#include "battle/bars/PartyBar.h"
#include "battle/effects/Flyer.h"
#include "battle/elements/Parts.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"

namespace Quest {
namespace {

constexpr const char* kShine = "effect_tap_cure_shine.ssd";
constexpr const char* kWaiting = "effect_tap_cure_shine_wait.ssd";
constexpr float kSwing = -50;

}  // namespace

Soul::Soul(BattleRun& run, const Actor& enemy)
    : BaseScreenElement(run), m_place(standOf(enemy) + engine::Point{0, 25}) {
    auto* node = engine::Node::create();
    m_player = addAnimation(*node, kShine, 1, m_place, 0);
    place(node, characterDepth(m_place.y) + 1);
}

void Soul::tick() {
    if (hasEnded()) {
        return;
    }
    // The party has been healed already, or lost what it could have absorbed.
    if (m_run.battle->memory.souls == 0) {
        fly();
        return;
    }
    if (m_player && m_player->isEndOfAnimation()) {
        removePart(m_player);
        m_player = addAnimation(*m_node, kWaiting, 0, m_place, 0);
    }
    if (m_player) {
        m_player->next();
    }
}

void Soul::fly() {
    if (!hasEnded()) {
        const Flyer::Way way{onScreen(m_run, m_place), endOfPartyBar(m_run), kSwing};
        m_run.elements->add<Flyer>(kWaiting, way)->hold(Wait::TurnDamage);
        end();
    }
}

}  // namespace Quest
