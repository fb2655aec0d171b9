/*
 * Keeps one sign for each state that a fighter has, made when the state is first seen and removed
 * when it is gone. follow() runs once in each tick and goes through kStates in order: states with
 * a place of their own are set there at once, the others are gathered and then dealt out to four
 * seats. Signs live in m_signs under their index in kStates, and signOf() and place() do the
 * making and the updating. placeOf() reads the positions that follow() has set, so it depends on
 * that having run.
 */
#include "scenes/arenafight/ChipStates.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "arenafight/data/SkillKinds.h"
#include "framework/core/TextFormat.h"
#include "scenes/arenafight/Digits.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/layout/zurovez_eraro_battle_scene.h"

namespace arenafight {
namespace {

using namespace rzlayout::zurovez_eraro_battle_scene;

constexpr size_t kSeats = 4;

namespace K = SkillKinds;

// Shifts a skill kind into the states: FirstAvoidance gives Avoiding, the kind after it the next
// state. The avoidances must therefore stand in the same order in both enumerations.
constexpr State avoidanceOf(int kind) {
    return static_cast<State>(static_cast<int>(State::Avoiding) + kind - K::FirstAvoidance);
}

// In the order in which they take the places.
struct StateLook {
    State state;
    const char* icon;
    // Lies over the whole chip for as long as the state lasts.
    const char* cover = nullptr;
    // Where the seconds of a state stand that has a place of its own.
    const rzlayout::Layout* seconds = nullptr;
};
// An entry's index is its key in m_signs and also its rank when seats are dealt out, so moving a
// line changes who sits where.
const StateLook kStates[]{
    {State::Paralysed, "paralysis_icon", "paralysis"},
    {State::Poisoned, "continue_damage_icon", "continue_damage"},
    {State::Taunting, "taunt_icon", "taunt"},
    {State::Countering, "counter_icon"},
    {State::Healing, "continue_heal_icon"},
    {State::Confused, "confusion_icon"},
    {State::Shield, "barrier_icon"},
    {State::Out, "exit_icon"},
    {State::Unhealable, "cure_waste_icon"},
    {avoidanceOf(K::AvoidHarmByHealth), "avoid_ratio_damage"},
    {avoidanceOf(K::AvoidFixedHarm), "avoid_fixed_damage"},
    {avoidanceOf(K::AvoidPiercingHarm), "avoid_penetration_damage"},
    {avoidanceOf(K::AvoidBind), "avoid_action_cancel"},
    {avoidanceOf(K::AvoidSkillBind), "avoid_special_cancel"},
    {avoidanceOf(K::AvoidParalysis), "avoid_paralysis"},
    {avoidanceOf(K::AvoidHalving), "avoid_half_status"},
    {avoidanceOf(K::AvoidThrowOut), "avoid_exit"},
    {avoidanceOf(K::AvoidPoison), "avoid_continue_damage"},
    {avoidanceOf(K::AvoidConfusion), "avoid_confusion"},
    {avoidanceOf(K::AvoidHealingBind), "avoid_cure_waste"},
    {avoidanceOf(K::AvoidDrainGauge), "avoid_delay_ct"},
    {avoidanceOf(K::AvoidLosses), "avoid_debuff"},
    {State::Bound, "action_cancel_in", nullptr, &CHIP_ACTBIND_TIMER},
    {State::SkillBound, "special_cancel_in", nullptr, &CHIP_ACTIVESKILLBIND_TIMER}};

struct Seat {
    const rzlayout::Layout& icon;
    const rzlayout::Layout& seconds;
};
const Seat kPlaces[kSeats]{{CHIP_ABNORMALSTATE_ICON_1, CHIP_ABNORMALSTATE_TIMER_1},
                           {CHIP_ABNORMALSTATE_ICON_2, CHIP_ABNORMALSTATE_TIMER_2},
                           {CHIP_ABNORMALSTATE_ICON_3, CHIP_ABNORMALSTATE_TIMER_3},
                           {CHIP_ABNORMALSTATE_ICON_4, CHIP_ABNORMALSTATE_TIMER_4}};

std::string fileOf(const char* name) {
    return std::string("zurovez_eraro_BattleController_") + name + ".ssd";
}

// The count is at least 1, as signs other than the poison's ask with 0 too. Three poisons give a
// name ending in 03, none one ending in 01.
RZSSTextureChangeData countOf(size_t poisons) {
    return {{"zurovez_eraro_continue_damage_gauge_dummy.png",
             formatText("zurovez_eraro_continue_damage_gauge_%02d.png",
                        static_cast<int>(std::max<size_t>(1, poisons)))}};
}

void step(RZSSPlayer* player) {
    if (player && !player->isEndOfAnimation()) {
        player->next();
    }
}

}  // namespace

ChipStates::ChipStates(engine::Node& chip) : m_node(engine::Node::create()) {
    constexpr int kOrder = 5;
    chip.addChild(m_node, kOrder);
}

// Makes the sign on the first call for a state and returns the same one later. The reference stays
// valid while other signs are added, since a map doesn't move its elements.
ChipStates::Sign& ChipStates::signOf(size_t state, const Fighter& fighter) {
    const StateLook& look = kStates[state];
    const size_t poisons = look.state == State::Poisoned ? fighter.states.poisons.size() : 0;
    const auto [found, isNew] = m_signs.try_emplace(state);
    Sign& sign = found->second;
    if (isNew) {
        sign.icon = addAnimation(*m_node, fileOf(look.icon), 1, {}, 1, countOf(poisons));
        sign.cover = look.cover ? addAnimation(*m_node, fileOf(look.cover), 1, {}, 0) : nullptr;
        sign.seconds = addDigits(*m_node, digits::SECONDS, 0, {}, 2);
    } else if (sign.icon && sign.poisons != poisons) {
        // Another number of poisons needs another picture, and so the animation is set anew. The
        // frame is carried over, so that the icon goes on from where it was.
        const int frame = sign.icon->getCurrentFrame();
        sign.icon->setAnimation(fileOf(look.icon), 1, countOf(poisons));
        sign.icon->setFrameNo(frame);
    }
    sign.poisons = poisons;
    return sign;
}

void ChipStates::place(Sign& sign, const engine::Point& icon, const engine::Point& seconds,
                       int ticks, bool isShown) {
    // Hidden signs are stepped as well, so one that waits for its turn doesn't stand still
    // meanwhile.
    step(sign.icon);
    step(sign.cover);
    for (engine::Node* const part :
         {static_cast<engine::Node*>(sign.icon), static_cast<engine::Node*>(sign.cover),
          static_cast<engine::Node*>(sign.seconds)}) {
        if (part) {
            part->setVisible(isShown);
        }
    }
    if (sign.icon) {
        sign.icon->setPosition(icon);
    }
    if (sign.seconds) {
        sign.seconds->setPosition(seconds);
        // Rounds up, so that a state with a single tick left still reads 1 and only 0 ticks read
        // 0.
        sign.seconds->setString(std::to_string((ticks + TICKS_PER_SECOND - 1) / TICKS_PER_SECOND));
    }
}

void ChipStates::follow(const Fighter& fighter) {
    constexpr int kTurn = 80;
    ++m_ticks;
    std::vector<size_t> seated;
    for (size_t i = 0; i < std::size(kStates); ++i) {
        const StateLook& look = kStates[i];
        if (!fighter.has(look.state)) {
            // Without its sign the state starts afresh if it comes back, with new animations from
            // their beginning.
            if (const auto sign = m_signs.find(i); sign != m_signs.end()) {
                removePart(sign->second.icon);
                removePart(sign->second.cover);
                removePart(sign->second.seconds);
                m_signs.erase(sign);
            }
        } else if (look.seconds) {
            place(signOf(i, fighter), {}, look.seconds->getPoint(),
                  fighter.states.ticks[static_cast<size_t>(look.state)], true);
        } else {
            seated.push_back(i);
        }
    }
    for (size_t n = 0; n < seated.size(); ++n) {
        const size_t seat = n % kSeats;
        // How many states share this seat. With six of them, seat 0 has (6 - 0 + 3) / 4 = 2 and
        // seat 2 has (6 - 2 + 3) / 4 = 1. State n = 4 is then in round 1 of seat 0 and is seen in
        // every second stretch of 80 ticks, while the one on seat 2 is seen all the time. The
        // subtraction can't go below zero, as a seat is never greater than n.
        const size_t sharing = (seated.size() - seat + kSeats - 1) / kSeats;
        place(signOf(seated[n], fighter), kPlaces[seat].icon.getPoint(),
              kPlaces[seat].seconds.getPoint(),
              fighter.states.ticks[static_cast<size_t>(kStates[seated[n]].state)],
              n / kSeats == m_ticks / kTurn % sharing);
    }
}

// A bind answers with its fixed place whether or not it holds. Other states answer with the
// present place of their icon, so one that has no sign yet gives the chip's middle.
engine::Point ChipStates::placeOf(State state) const {
    const auto* const look = std::ranges::find(kStates, state, &StateLook::state);
    if (look == std::end(kStates)) {
        return {};
    }
    if (look->seconds) {
        return look->seconds->getPoint();
    }
    const auto sign = m_signs.find(static_cast<size_t>(look - std::begin(kStates)));
    return sign == m_signs.end() || !sign->second.icon ? engine::Point()
                                                       : sign->second.icon->getPosition();
}

}  // namespace arenafight
