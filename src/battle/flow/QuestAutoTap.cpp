#include "battle/flow/QuestAutoTap.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/FinalTapButton.h"
#include "battle/menus/RushTapButton.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Toys.h"
#include "battle/taps/Timing.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

// The player sees his turn begin.
constexpr int kTapPause = BattleRun::TICKS_PER_SECOND * 3 / 2;

// Mostly great, seldom perfect: a player who taps himself does better.
Timing drawTiming(BattleRandom& random) {
    const int draw = random.below(100);
    return draw < 10 ? Timing::Good : draw < 90 ? Timing::Great : Timing::Perfect;
}

// A bomb is thrown late.
Timing timingFor(const Actor& actor, BattleRandom& random) {
    const Timing drawn = drawTiming(random);
    const Slot slot = actor.status.chanceSlot;
    return slot == Slot::Bomb || slot == Slot::MegaBomb ? Timing::Late : drawn;
}

// Who stands behind the chip, if he can act.
const Actor* actorAt(const BattleRun& run, int place) {
    const StatusChip* chip = StatusChip::at(run, place);
    const Actor* actor = chip ? chip->actor() : nullptr;
    return actor && !actor->isBound() && !actor->isBlownAway() ? actor : nullptr;
}

// The paralysed come late, since they may fail, and last taps close the turn, also that of a toy.
int rankOf(const Battle& battle, const Actor& actor) {
    const bool isParalysed = actor.abnormalState.paralyzeTurns > 0;
    const bool hasLastTap = mayEndTurn(battle, actor);
    return hasLastTap ? (isParalysed ? 2 : 3) : isParalysed;
}

// An attack may lack the moment, or pass it while something else holds the taps.
bool hasReached(const Actor& attacker, Timing wanted) {
    const ActionState state = attacker.status.actionState;
    const bool hasStruck = attacker.status.actedThisTurn && state != ActionState::Requested &&
                           state != ActionState::Attacking;
    // The strikes of a rush are early or perfect, with nothing between: who wants less than a
    // perfect one taps early.
    constexpr int kLateEnough = 12;
    const bool isRush = attacker.motion >= Motion::Rush2 && attacker.motion <= Motion::Rush4;
    const bool isEnough = isRush && wanted != Timing::Perfect && attacker.motionFrame > kLateEnough;
    return hasStruck || isEnough || judge(attacker) >= wanted;
}

bool isInRush(const Actor& actor) {
    return actor.motion >= Motion::Rush1 && actor.motion <= Motion::Rush3;
}

void touch(ScreenElementManager& elements, const engine::Point& point) {
    elements.message({Message::Kind::Began, point, Message::AUTO_PLAY});
    elements.message({Message::Kind::Ended, point, Message::AUTO_PLAY});
}

}  // namespace

void QuestAutoTap::setAutoPlay(bool isOn) {
    m_isOn = isOn;
    m_wasUsed |= isOn;
    m_plannedTurn.reset();
}

void QuestAutoTap::tick() {
    const DirectorState state = m_run.logic->state();
    if (state == DirectorState::PlayerTurnStart) {
        m_mayBeSwitched = true;
        m_ticksInTurn = 0;
    }
    if (state != DirectorState::PlayerTurn) {
        return;
    }
    if (m_run.battle->taps.attackCount > 0) {
        m_mayBeSwitched = false;
    }
    // What a skill asks is for the player.
    if (++m_ticksInTurn < kTapPause || !m_isOn || m_run.waits->any({Wait::Choice})) {
        return;
    }
    const int turn = m_run.battle->progress.battleTurns;
    if ((m_plannedTurn != turn || isPlanOver()) && planTurn()) {
        m_plannedTurn = turn;
    }
    if (m_plannedTurn == turn) {
        tapNext();
    }
}

// Somebody may be able to strike by now who wasn't when the turn began, or the other way round.
bool QuestAutoTap::isPlanOver() const {
    return m_run.battle->allStopped(Team::Allies) &&
           (m_next >= m_taps.size() || (m_run.battle->taps.attackCount > 0 && !nextChip()));
}

bool QuestAutoTap::planTurn() {
    m_taps.clear();
    m_next = 0;
    for (int chip = 0; chip < Party::PLACES; ++chip) {
        const StatusChip* found = StatusChip::at(m_run, chip);
        if (found && found->mayBeTapped()) {
            m_taps.push_back({chip, timingFor(*found->actor(), m_run.battle->random)});
        }
    }
    std::ranges::stable_sort(m_taps, {}, [this](const PlannedTap& tap) {
        return rankOf(*m_run.battle, *StatusChip::at(m_run, tap.chip)->actor());
    });
    const int left = tapsLeft(*m_run.battle);
    if (left >= 0 && m_taps.size() > static_cast<size_t>(left)) {
        m_taps.resize(static_cast<size_t>(left));
    }
    return !m_taps.empty();
}

void QuestAutoTap::tapNext() {
    const auto isGone = [this](const PlannedTap& tap) {
        const Actor* const actor = actorAt(m_run, tap.chip);
        // An exchange may have put somebody there who was tapped elsewhere.
        return !actor || actor->status.tapOrder >= 0;
    };
    while (m_next < m_taps.size() && isGone(m_taps[m_next])) {
        ++m_next;
    }
    const PlannedTap* previous = previousTap();
    const Actor* attacker = previous ? actorAt(m_run, previous->chip) : nullptr;
    // Toys may have struck since then.
    const Actor* const last = m_run.battle->taps.lastAttacker.get();
    if (attacker && last && last->uniqueAbnormalState.toyTurns > 0) {
        attacker = last;
    }
    if (m_next > m_taps.size() || m_run.battle->taps.inputLockTicks > 0 ||
        (attacker && !hasReached(*attacker, previous->next))) {
        return;
    }
    if (m_next == m_taps.size()) {
        if (!m_run.elements->find<FinalTapButton>() && !m_run.elements->find<RushTapButton>()) {
            return;
        }
        touch(*m_run.elements, rzlayout::quest_ui::QUEST_FRAME_BG.getCenterPoint());
    } else if (const StatusChip* chip = nextChip()) {
        touch(*m_run.elements, chip->touchPoint());
    } else {
        return;
    }
    // A rush takes one tap for each of its strikes.
    if (!attacker || !isInRush(*attacker)) {
        ++m_next;
    }
}

const StatusChip* QuestAutoTap::nextChip() const {
    const StatusChip* chip = StatusChip::at(m_run, m_taps[m_next].chip);
    return chip->mayBeTapped() && chip->actor()->motion != Motion::Damage ? chip : nullptr;
}

const QuestAutoTap::PlannedTap* QuestAutoTap::previousTap() const {
    for (size_t i = std::min(m_next, m_taps.size()); i > 0; --i) {
        if (actorAt(m_run, m_taps[i - 1].chip)) {
            return &m_taps[i - 1];
        }
    }
    return nullptr;
}

}  // namespace Quest
