/*
 * Shows one bomb on its way to a holder and its blast. With a source it waits there, flies over
 * once beCaught is called and is then held; without one it is held from the start. play changes
 * state and animation together, and tick moves on when an animation or the holder's attack is
 * over. explode, or a bomb that nobody catches, leads to the state Over, after which the element
 * ends.
 */
#include "battle/effects/Bomb.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/StateEffects.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/SlotUses.h"
#include "battle/rules/TimingWorth.h"
#include "battle/run/BattleRun.h"
#include "ui/elements/Parts.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr engine::Point kBeside{-20, 0};

// The bombs of a party that is a fortress lie around it, each on its holder's side.
engine::Point placeFor(const BattleField& field, const Actor& holder) {
    const Actor* const fortress = field.status.fortressActive ? field.fortressActor() : nullptr;
    if (!fortress) {
        return homeOf(holder) + kBeside;
    }
    constexpr float kStep = 10;
    // Column 2 and row 3 give the offset -40, -20; column 0 and row 0 give -20, 10.
    const auto column = static_cast<float>(2 - holder.transform.column);
    const auto row = static_cast<float>(3 - holder.transform.row);
    return homeOf(*fortress) + engine::Point{-40 + kStep * column, -20 + kStep * row};
}

}  // namespace

// The holder must not be null. His place is read through m_holder, since the parameter has been
// moved from by then.
Bomb::Bomb(BattleRun& run, engine::Ref<Actor> holder, const Actor* source, int size)
    : BaseScreenElement(run),
      m_holder(std::move(holder)),
      m_from(source ? standOf(*source) + kBeside : engine::Point()),
      m_to(placeFor(run.battle->field, *m_holder)),
      m_kind(size == MEGA_BOMB ? "megabomb" : "bomb") {
    place(engine::Node::create(), characterDepth(source ? m_from.y : m_to.y) + 1);
    source ? play(State::Waiting, "idling_1", m_from) : play(State::Held, "idling_2", m_to);
}

void Bomb::play(State state, const char* name, const engine::Point& place) {
    m_state = state;
    removePart(m_player);
    m_player = addAnimation(*m_node, std::string(m_kind) + "_" + name + ".ssd", 1, place, 0);
}

bool Bomb::isStillHeld() const {
    const auto& held = m_run.battle->field.status.foldBombItems;
    return std::ranges::find(held, m_holder->originalSlotIndex, &std::pair<int, int>::first) !=
           held.end();
}

void Bomb::beCaught() {
    // Once it flies or is gone, another call does nothing.
    if (m_state == State::Waiting) {
        play(State::Flying, "good_great", m_from);
        m_node->setZOrder(static_cast<int>(characterDepth(m_to.y) + 1));
    }
}

void Bomb::explode() {
    // A bomb still in flight goes off as well, at the place it was flying to.
    if (m_state == State::Flying || m_state == State::Held) {
        play(State::Over, "explosion", m_to);
        // Kept in a member, so that the wait outlasts this call.
        m_wait = m_run.waits->hold(Wait::TurnDamage);
        if (CharacterScElm* const character = m_run.elements->character(*m_holder)) {
            character->order(orders::KnockBack{nullptr, DamageKind::OverTime});
        }
        // A flag, so that the cue is shown once, however many skills ease the blast.
        bool isEased = false;
        eachActing(*m_run.battle, CaptainEffect::BombReduction,
                   [&isEased](const PassiveSkill&, const PassiveEffect&) { isEased = true; });
        if (isEased) {
            showPlight(m_run, m_holder.get(), CueKind::DamageCut);
        }
    }
}

void Bomb::tick() {
    // Taken before the switch, so a state that begins in this tick isn't judged by it. A missing
    // animation counts as over, or the bomb would never go on.
    const bool isOver = !m_player || m_player->isEndOfAnimation();
    switch (m_state) {
    case State::Waiting:
        // It can be caught as long as the holder attacks. After that, his last timing decides
        // between being thrown up and a miss.
        if (m_holder->status.actionState != ActionState::Attacking) {
            // Nobody has caught it.
            if (isPerfect(m_holder->lastStopTiming)) {
                play(State::ThrownUp, "perfect_1", m_from);
            } else {
                play(State::Over, "miss", m_from);
            }
        }
        break;
    case State::Flying:
        move();
        if (isOver) {
            play(State::Held, "idling_2", m_to);
        }
        break;
    case State::Held:
        // The list of the battle decides: when the holder's slot is no longer in it, the bomb goes
        // without a blast.
        if (!isStillHeld()) {
            end();
        }
        break;
    case State::ThrownUp:
        if (isOver) {
            play(State::Over, "perfect_2", UtilityForKorvel::getGameWindowCenter());
        }
        break;
    case State::Over:
        if (isOver) {
            end();
        }
        break;
    }
    if (m_player) {
        m_player->next();
    }
}

void Bomb::move() {
    if (m_player) {
        // The flight follows the animation: at frame 15 of 60 a quarter of the way is done. The
        // lower bound of 1 avoids a division by 0.
        const float share = static_cast<float>(m_player->getCurrentFrame()) /
                            static_cast<float>(std::max(1, m_player->getTotalFrame()));
        m_player->setPosition(m_from + (m_to - m_from) * share);
    }
}

}  // namespace Quest
