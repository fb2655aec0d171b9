/*
 * Lets an item lie on the field during an attack and, if it is collected, carries it to the
 * party's bar or the Sorbel counter. tick() derives the item's decay from the hits that the
 * attacker has left. carryHealing() picks the item of the cure's carrier and calls fly(); once the
 * item's animation is over, setOff() replaces it with a flying element. For meat the Healing event
 * is sent when that flight ends. The functions at the end add up healing that is still under way
 * or expected.
 */
#include "battle/effects/RecoveryItem.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/bars/PartyBar.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/EarnedHealing.h"
#include "battle/effects/Flyer.h"
#include "battle/effects/SorbelCounter.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/passives/SlotSkills.h"
#include "battle/presentations/Presentation.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "battle/taps/Timing.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

// What becomes of an item while nobody taps: it cracks twice, is lost, and fades with the last hit.
constexpr int kLost = 3;
// Stages run from 0, untouched, over two cracks to kLost and kFading, and crack() compares them by
// size.
constexpr int kFading = 4;
constexpr engine::Point kBesideItem{-20, 25};
constexpr engine::Point kUnderItem{0, -8};
constexpr float kItemSwing = -50;
// Items fly to a place beside the party's bar or the counter.
constexpr engine::Point kBesideBar{30, 0};
constexpr engine::Point kBesideCounter{40, 0};
// Bar and counter light up so many frames before the item arrives.
constexpr int kLightsBefore = 2;
// Limit in frames or ticks within which a start still counts as "just now".
constexpr int kJustBegun = 2;

// Sparkles at the end of the party's bar, which may move meanwhile.
class ArrivedHealing : public Effect {
public:
    explicit ArrivedHealing(BattleRun& run)
        : Effect(run, "gage_gain.ssd", placeOn(run), ScreenDepth::HealthTrend) {}

    void tick() override {
        Effect::tick();
        if (player()) {
            player()->setPosition(placeOn(m_run));
        }
        ++m_ticks;
    }

protected:
    // The sparkles end after 16 ticks even if their animation would last longer.
    bool isOver() const override { return Effect::isOver() || m_ticks >= kMostTicks; }

private:
    static constexpr int kMostTicks = 16;

    // The bar is bent: its ends lie lower.
    static engine::Point placeOn(const BattleRun& run) {
        constexpr float kMiddle = 160;
        constexpr float kBend = 10;
        const engine::Point end = endOfPartyBar(run);
        // In the middle, x = 160, the place is 5 above the bar's end; at x = 80 it is level with
        // it, and at x = 0 it is 5 below.
        return end + engine::Point{0, 5 - kBend * std::abs(kMiddle - end.x) / kMiddle};
    }

    int m_ticks = 0;
};

// An item on its way. It stands still while it is covered, so that all of the way can be seen.
class CarriedItem : public Flyer {
public:
    using Flyer::Flyer;

    void tick() override {
        if (!isAttackCovered(m_run)) {
            Flyer::tick();
        }
    }
};

// To the party's bar.
class CarriedHealing : public CarriedItem {
public:
    CarriedHealing(BattleRun& run, const std::string& file, const engine::Point& from,
                   const Cure& cure)
        : CarriedItem(run, file, {onScreen(run, from), endOfPartyBar(run) + kBesideBar, kItemSwing},
                      ScreenDepth::CollectedPoints),
          m_start(onScreen(run, from)),
          m_cure(cure) {
        hold(Wait::PartyBar);
        atFrame(frames() - kLightsBefore, [&run] { run.elements->add<ArrivedHealing>(); });
        // The event goes out on arrival, not when the item is collected, so that its listeners
        // hear of the healing together with the sound and the shown cure.
        onEnd([&run, cure] {
            playBattleSE("se_quest_hp_action.ogg");
            showCure(run, cure, false);
            run.events->send(Healing{cure});
        });
    }

    int64_t gained() const { return m_cure.gained; }
    // Gives the place for the first frames of the flight only; later, or without a player, there
    // is none.
    std::optional<engine::Point> start() const {
        return player() && player()->getCurrentFrame() <= kJustBegun ? std::optional(m_start)
                                                                     : std::nullopt;
    }

private:
    engine::Point m_start;
    Cure m_cure;
};

}  // namespace

RecoveryItem::RecoveryItem(BattleRun& run, Kind kind, const engine::Ref<Actor>& attacker,
                           const engine::Point& place, float rate, int64_t healing)
    : BaseScreenElement(run),
      m_kind(kind),
      m_attacker(attacker),
      m_place(place),
      m_healing(healing) {
    auto* node = engine::Node::create();
    m_item = addAnimation(*node, fileOf("dinner_drop", "sorbel_drop_anim"), 1, place, 10);
    BaseScreenElement::place(node, FieldDepth::RecoveryItem);
    if (rate > 1) {
        addRate(rate);
    }
    // The call needs an Outcome to write to, but here just the amount matters: it decides whether
    // the extra picture appears.
    Outcome unseen;
    if (kind == Kind::Meat && extraMealHealing(*run.battle, *attacker, unseen) > 0) {
        m_extra = UtilityForLayout::safeCreateForCCSprite("quest_ui_memberskill_cure.png");
        m_extra->setPosition(m_place + kUnderItem);
        m_extra->setScale(0.8f);
        m_node->addChild(m_extra, 15);
    }
    playBattleSE("se_quest_drop_meet.ogg");
}

int64_t RecoveryItem::healing() const {
    // A collected item brings 0 here because its cure is counted by healingOnItsWay();
    // expectedHealing() would otherwise add it twice.
    return m_stage < kLost && !m_cure ? m_healing : 0;
}

std::string RecoveryItem::fileOf(const char* meat, const char* sorbel) const {
    return std::string(m_kind == Kind::Meat ? meat : sorbel) + ".ssd";
}

void RecoveryItem::addRate(float rate) {
    m_rate = UtilityForLayout::safeCreateForCCSprite("quest_ui_meat_rate.png");
    m_rate->setPosition(m_place + kBesideItem);
    m_node->addChild(m_rate, 20);
    // A rate of 1.5 gives 15 tenths: the 5 goes to x = 32 and the 1 to x = 20. Rounding keeps a
    // float such as 1.4999 from losing a tenth.
    const auto tenths = static_cast<int>(std::lround(rate * 10));
    for (const auto& [digit, x] : {std::pair{tenths % 10, 32.0f}, {tenths / 10, 20.0f}}) {
        auto* number =
            RZLabelAtlas::create(std::to_string(digit), RZLabelAtlas::FONT_TYPE_NUMBER_16,
                                 RZLabelAtlas::FONT_COLOR_GREEN);
        number->setPosition({x, 10});
        m_rate->addChild(number);
    }
}

void RecoveryItem::tick() {
    if (hasEnded() || isAttackCovered(m_run)) {
        return;
    }
    const CharacterStatus& status = m_attacker->status;
    const bool isAttacking = status.actionState == ActionState::Attacking;
    const int hitsLeft = hitFramesOf(*m_attacker).count() - static_cast<int>(status.attackHitIndex);
    // With 3 hits left the stage is 1, with 2 it is 2, with 1 the item is lost, and with 0 it
    // fades. More hits give 0 or less and change nothing. Since the stage must be higher than the
    // last one, no crack is played twice, and a collected item no longer decays.
    if (const int stage = std::min(kFading, kFading - hitsLeft);
        isAttacking && !status.attackRequested && stage > m_stage && !m_cure) {
        crack(stage);
    }
    for (RZSSPlayer* player : {m_item, m_cracks}) {
        if (player) {
            player->next();
        }
    }
    const bool isOver = !m_item || m_item->isEndOfAnimation();
    moveBadges(!isOver);
    m_ticksCollected += m_cure.has_value();
    // A collected item waits for its animation to finish before it sets off. One that nobody
    // collected ends after its animation when the attack is over or the item is lost; until then
    // it keeps lying there.
    if (isOver && m_cure) {
        setOff();
    } else if (isOver && (!isAttacking || m_stage >= kLost)) {
        end();
    }
}

void RecoveryItem::moveBadges(bool areShown) {
    LTSSPartState jump;
    // The animation's part "dinner_pos" tells how far the item has jumped. While it reports
    // nothing or 0, the badges stay where they are.
    const bool isMoved =
        m_item && m_item->getPartState(jump, "dinner_pos") && (jump.x != 0 || jump.y != 0);
    for (const auto& [badge, offset] :
         {std::pair{m_rate, kBesideItem}, std::pair{m_extra, kUnderItem}}) {
        if (badge) {
            badge->setVisible(areShown && m_stage < kLost);
            if (isMoved) {
                badge->setPosition(m_place + engine::Point{jump.x, jump.y} + offset);
            }
        }
    }
}

void RecoveryItem::crack(int stage) {
    // Returning before m_stage is set leaves it at 2, so the question is asked again at the next
    // tick. The item is lost later if the answer changes, and the last stage isn't held back at
    // all.
    if (stage == kLost &&
        keepsMeal(*m_run.battle, *m_attacker, m_kind == Kind::Meat ? Slot::Meat : Slot::Sorbel)) {
        // A perfect tap can still save the item.
        return;
    }
    m_stage = stage;
    removePart(m_cracks);
    if (stage >= kLost) {
        // From here on the item itself is replaced, while the earlier cracks are merely laid over
        // it.
        removePart(m_item);
        m_item = addAnimation(*m_node,
                              stage == kLost ? fileOf("dinner_lost_3", "sorbel_lost_3_anim")
                                             : fileOf("dinner_fadeout", "sorbel_fadeout_anim"),
                              1, m_place, 10);
        return;
    }
    m_cracks = addAnimation(*m_node,
                            stage == 1 ? fileOf("dinner_lost_1", "sorbel_lost_1_anim")
                                       : fileOf("dinner_lost_2", "sorbel_lost_2_anim"),
                            1, m_place, 15);
}

// Marks the item as collected and makes the battle wait for the party's bar. The flight itself
// starts in tick(), through setOff().
void RecoveryItem::fly(const Cure& cure) {
    m_cure = cure;
    m_wait = m_run.waits->hold(Wait::PartyBar);
}

std::optional<engine::Point> RecoveryItem::start() const {
    // Covers the time before the item sets off; afterwards the carried healing answers the same
    // question.
    return m_cure && m_kind == Kind::Meat && m_ticksCollected <= kJustBegun
               ? std::optional(onScreen(m_run, m_place))
               : std::nullopt;
}

void RecoveryItem::setOff() {
    if (m_kind == Kind::Meat) {
        m_run.elements->add<CarriedHealing>("dinner_move.ssd", m_place, *m_cure);
    } else {
        const Flyer::Way way{onScreen(m_run, m_place), SorbelCounter::PLACE + kBesideCounter,
                             kItemSwing};
        auto* sorbel = m_run.elements->add<CarriedItem>("sorbel_move_anim.ssd", way);
        // The flying Sorbel takes its own hold on the bar's wait before the item ends below, as
        // CarriedHealing does in its constructor. There is thus no gap between the two.
        sorbel->hold(Wait::PartyBar);
        sorbel->onEnd([] { playBattleSE("se_quest_hp_action.ogg"); });
        sorbel->atFrame(sorbel->frames() - kLightsBefore, [&run = m_run] {
            run.elements->add<Effect>("sorbel_gage_gain_anim.ssd", SorbelCounter::PLACE,
                                      ScreenDepth::HealthTrend);
        });
    }
    end();
}

void carryHealing(BattleRun& run, const Cure& cure) {
    for (RecoveryItem* item : run.elements->all<RecoveryItem>()) {
        // Items are matched by the identity of the attacker. One that is already collected is
        // passed over, so a second cure of the same attacker goes to his next item.
        if (&item->attacker() == cure.carrier.get() && !item->collected()) {
            item->fly(cure);
            return;
        }
    }
    // With no item to carry it, the healing takes effect at once. An empty cure is then dropped.
    if (cure.amount > 0) {
        run.events->send(Healing{cure});
    }
}

int64_t healingOnItsWay(const BattleRun& run) {
    int64_t amount = 0;
    for (const CarriedHealing* healing : run.elements->all<CarriedHealing>()) {
        amount += healing->gained();
    }
    for (const RecoveryItem* item : run.elements->all<RecoveryItem>()) {
        // Counts meat that was collected but still lies there. A Sorbel is left out, as it brings
        // the bar nothing yet.
        amount += item->collected() && item->kind() == RecoveryItem::Kind::Meat
                      ? item->collected()->gained
                      : 0;
    }
    return amount;
}

std::optional<engine::Point> startOfMeal(const BattleRun& run) {
    for (const RecoveryItem* item : run.elements->all<RecoveryItem>()) {
        if (const auto start = item->start()) {
            return start;
        }
    }
    // An item that has set off is gone: the healing that it carries tells where it began.
    for (const CarriedHealing* healing : run.elements->all<CarriedHealing>()) {
        if (const auto start = healing->start()) {
            return start;
        }
    }
    return std::nullopt;
}

// Collected healing is counted with what was really gained, the rest with the amount that its item
// was given at the start.
int64_t expectedHealing(const BattleRun& run) {
    int64_t amount = healingOnItsWay(run);
    for (const RecoveryItem* item : run.elements->all<RecoveryItem>()) {
        amount += item->healing();
    }
    return amount;
}

}  // namespace Quest
