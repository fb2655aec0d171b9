/*
 * Keeps a row of small panels up to date with points that the battle has gathered. At each tick
 * update() computes a panel's value, decides whether the panel is seen, and calls write() only if
 * the shown number has changed. The table kCounters tells where a panel stands, which title it has
 * and how its value is found. The damage limit is the exception in many places: it can be seen at
 * 0, may belong to the partner, and moves with the enemies' icons.
 */
#include "battle/effects/PointCounters.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/effects/DigitPictures.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/PartnerField.h"
#include "battle/rules/Defence.h"
#include "battle/rules/Health.h"
#include "battle/rules/Numbers.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/SideStates.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr int NOTHING = 0;
constexpr int kPlaces = 6;
// The largest number that fits into kPlaces digits.
constexpr int64_t kMostPoints = 999'999;
// A number that has come to nothing is seen so long.
constexpr int kPointsLingering = 11;

// What the turn may still do to the enemies; below 0 without a limit. The partner's log has counted
// what his captains add to it.
int64_t limitLeft(const TeamStatus& status, int64_t limit) {
    // A negative count is taken as 0, so it can't raise the limit. With a limit of 5000 and a
    // count of 6200 the result is 0, not -1200, which would read as "no limit".
    return status.isInForce(StateKind::LimitedDamage)
               ? std::max<int64_t>(0,
                                   sumOf(limit, -std::max<int64_t>(0, status.limitedDamageCount)))
               : -1;
}

struct CounterKind {
    engine::Point place;
    const char* title;
    // Below 0: there is no panel.
    int64_t (*valueOf)(const Battle& battle);
    // It is seen for a while after it has come to nothing, and tells what states leave of it.
    bool isHealing = false;
};
// The order matters: the index is also that of the panel, and LIMIT names the last entry.
const CounterKind kCounters[]{
    {{43, 382},
     "quest_ui_tap_cure.png",
     [](const Battle& battle) {
         return static_cast<int64_t>(battle.field.status.tapTimingHealPoint);
     },
     true},
    {{43, 366},
     "quest_ui_tap_burn.png",
     [](const Battle& battle) {
         // Perfect taps burn the party only after the enemies' turn, or once the wave is won.
         const TeamStatus& party = battle.field.status;
         const AbnormalState& burn = party.state(StateKind::Burn);
         int64_t taps = party.burnTapPerfectCount;
         // Until the wave is over, the taps of the current round count too. The larger of both
         // numbers is taken, not their sum, so taps found in both aren't counted twice.
         if (!battle.memory.isWaveOver) {
             taps = std::max<int64_t>(taps,
                                      std::ranges::count(battle.taps.tapResults, Timing::Perfect));
         }
         return burn.isInForce() ? scaled(burn.value, static_cast<double>(taps)) : 0;
     }},
    {{43, 398},
     "quest_ui_stock_damage_cure.png",
     [](const Battle& battle) {
         return static_cast<int64_t>(battle.field.status.stockDamageHealing);
     },
     true},
    {{43, 350},
     "quest_ui_cureslot_to_damage.png",
     [](const Battle& battle) { return battle.field.status.cureSlotConversionAmount; }},
    {{260.5f, 445},
     "quest_ui_tap_damage_limit.png",
     [](const Battle& battle) { return limitLeft(battle.field.status, damageLimit(battle)); }},
};
constexpr size_t LIMIT = 4;

// A limit has more places, and other digits while it is higher than the state allows.
RZSSTextureChangeData picturesOf(int64_t value, bool isLimit, bool isOverLimit) {
    constexpr int kPlacesOfLimit = 15;
    const std::string kind = isLimit ? "effect_damage_limit_dummy_0" : "effect_tap_cure_dummy_0";
    const std::string digits = isOverLimit ? "over_limit_num_" : "tap_cure_num_";
    return digitPictures(
        value, isLimit ? kPlacesOfLimit : kPlaces,
        [&kind](int place) { return kind + zeros(place) + ".png"; },
        [&digits](int, int digit) {
            // A negative digit marks a place that stays empty.
            return digit < 0 ? "tap_cure_num_null.png" : digits + std::to_string(digit) + ".png";
        });
}

// Room for the icons of the enemies' states.
float heightOfEnemyStates(const BattleRun& run) {
    // The tallest visible block decides: with 1 and 3 further rows the result is three rows, not
    // four.
    int rows = 0;
    for (const SideStates* states : run.elements->all<SideStates>()) {
        if (states->side() == Team::Enemies && states->isVisible()) {
            rows = std::max(rows, states->furtherRows());
        }
    }
    return SideStates::ROW * static_cast<float>(rows);
}

}  // namespace

PointCounters::PointCounters(BattleRun& run) : BaseScreenElement(run) {
    static_assert(std::size(kCounters) == PANELS);
    place(engine::Node::create(), ScreenDepth::CollectedPoints);
}

void PointCounters::tick() {
    for (size_t kind = 0; kind < m_panels.size(); ++kind) {
        update(kind);
    }
}

void PointCounters::update(size_t kind) {
    Panel& panel = m_panels[kind];
    const TeamStatus& seen = shownField(m_run).status;
    // While another field than the party's own is shown, the limit and what is used of it come
    // from that field's status.
    const bool isPartners = kind == LIMIT && &seen != &m_run.battle->field.status;
    const int64_t value = isPartners ? limitLeft(seen, seen.state(StateKind::LimitedDamage).value)
                                     : kCounters[kind].valueOf(*m_run.battle);
    // A limit of 0 is still worth showing, as nothing more can be dealt; just a negative one hides
    // the panel. The others vanish at 0.
    const bool isGone = kind == LIMIT ? value < 0 : value <= NOTHING;
    panel.ticksAtZero = isGone ? panel.ticksAtZero + 1 : 0;
    // A healing panel stays while ticksAtZero is 1 to 11 and goes at 12. One that was never opened
    // isn't opened for a value of 0.
    if (isGone &&
        (!panel.node || !kCounters[kind].isHealing || panel.ticksAtZero > kPointsLingering)) {
        if (panel.node) {
            panel.node->removeFromParent();
            // Title and digits were children of the removed node, so their pointers must be
            // forgotten with it.
            panel = {};
        }
        return;
    }
    const int64_t shown =
        kCounters[kind].isHealing ? afterHealingStates(*m_run.battle, value) : value;
    if (!panel.node || shown != panel.shown) {
        write(kind, shown);
    }
    if (kind == LIMIT) {
        // Moves the panel's node, while title and digits keep their places inside it.
        panel.node->setPosition({0, -heightOfEnemyStates(m_run)});
    }
    if (panel.digits) {
        // Of what has been paid out only the title lingers.
        panel.digits->setVisible(!isGone);
        panel.digits->next();
    }
}

void PointCounters::write(size_t kind, int64_t value) {
    Panel& panel = m_panels[kind];
    const engine::Point place = kCounters[kind].place;
    const bool isLimit = kind == LIMIT;
    const bool isOverLimit =
        isLimit && value > shownField(m_run).status.state(StateKind::LimitedDamage).value;
    if (!panel.node) {
        panel.node = engine::Node::create();
        m_node->addChild(panel.node);
    }
    // The limit's title depends on the value, as it changes once the limit exceeds that of the
    // state. The other titles are made once.
    if (!panel.title || isLimit) {
        if (panel.title) {
            panel.title->removeFromParent();
        }
        panel.title = UtilityForLayout::safeCreateForCCSprite(
            isOverLimit ? "quest_ui_tap_over_limit.png" : kCounters[kind].title);
        panel.title->setPosition(place);
        panel.node->addChild(panel.title);
    }
    removePart(panel.digits);
    // From 13 digits on the limit uses another animation.
    const bool isLong = shownDigits(value).size() > 12;
    const std::string file = !isLimit ? "effect_tap_cure.ssd"
                             : isLong ? "effect_damage_limit_2.ssd"
                                      : "effect_damage_limit.ssd";
    // Other numbers are capped: 1,200,000 points are written as 999,999.
    panel.digits = addAnimation(
        *panel.node, file, 1, place + engine::Point{isLimit ? 14.0f : 4.0f, 0}, 1,
        picturesOf(isLimit ? value : std::min(value, kMostPoints), isLimit, isOverLimit));
    // Keeps the value before the cap, because update() compares with that; the capped one would
    // make it write the panel again at each tick.
    panel.shown = value;
}

}  // namespace Quest
