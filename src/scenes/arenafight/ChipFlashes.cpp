/*
 * Turns events of the fight into short animations on the chips of those concerned. flashChips
 * sorts an event by its kind and hands it on, and flash finds the chip by the fighter's id.
 * Nothing is kept here between events, and a fighter without a chip is passed over.
 */
#include "scenes/arenafight/ChipFlashes.h"

#include "scenes/arenafight/CharacterChip.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/TeamRaises.h"

namespace arenafight {
namespace {

void flash(const FightView& view, FighterId id, const char* word, const engine::Point& place = {}) {
    if (CharacterChip* const chip = chipOf(view, id)) {
        // The word "status_cure" gives "zurovez_eraro_BattleController_status_cure.ssd".
        chip->flash(std::string("zurovez_eraro_BattleController_") + word + ".ssd", place);
    }
}

void flashMotion(const FightView& view, const FightEvent& event) {
    const std::vector<Motion>& motions = view.fight()[event.who].motions;
    switch (static_cast<MotionKind>(event.value)) {
    case MotionKind::Poison: flash(view, event.who, "continue_damage_loop"); break;
    case MotionKind::Fail: flash(view, event.who, "confusion_skill_waste"); break;
    case MotionKind::Counter:
        // On the chip of whoever strikes back.
        if (!motions.empty() && motions.front().kind == MotionKind::Counter) {
            flash(view, motions.front().target, "counter_icon_effect");
        }
        break;
    default: break;
    }
}

void flashCancelled(const FightView& view, const FightEvent& event) {
    constexpr const char* kCancelled = "status_cancel";
    // A raise that belongs to the whole team is shown on its own elements and not on the targets'
    // chips.
    if (TeamRaises::areFor(event.value)) {
        for (TeamRaises* const raises : view.all<TeamRaises>()) {
            raises->flash(event);
        }
        return;
    }
    for (const FighterId id : event.targets) {
        flash(view, id, kCancelled, ChipRaises::placeOf(event.value));
    }
}

}  // namespace

void flashChips(const FightView& view, const FightEvent& event) {
    // The value means a state only for some kinds; for a motion it is a MotionKind. So the kind
    // has to be tested before this is used.
    const auto state = static_cast<State>(event.value);
    if (event.kind == EventKind::MotionBegins) {
        flashMotion(view, event);
    } else if (event.kind == EventKind::StateBegins && state == State::Poisoned &&
               static_cast<Poisoning>(event.cause) == Poisoning::Further) {
        flash(view, event.who, "continue_damage_icon_effect");
    } else if (event.kind == EventKind::StateShortened) {
        // The chip is needed here for the place where it shows that state.
        if (const CharacterChip* const chip = chipOf(view, event.who)) {
            flash(view, event.who, "status_cure", chip->placeOf(state));
        }
    } else if (event.kind == EventKind::RaiseEnds &&
               static_cast<RaiseEnd>(event.cause) == RaiseEnd::Cancelled) {
        flashCancelled(view, event);
    }
}

void flashGauge(const FightView& view, FighterId id, bool isFilled) {
    if (CharacterChip* const chip = chipOf(view, id)) {
        // These names lack the prefix that flash puts in front, so the chip is called directly.
        chip->flash(isFilled ? "zurovez_eraro_controller_special_gauge_buff.ssd"
                             : "zurovez_eraro_controller_special_gauge_debuff.ssd");
    }
}

}  // namespace arenafight
