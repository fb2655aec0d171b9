/*
 * Checks the gauge of a versus skill, first how events fill it and then how it runs empty.
 * Conditions added with fillBy name the events that count, and fillVersusGauges compares them with
 * the event and with who caused it. Once cooling has begun, the form taken lasts until
 * drainVersusGauges has emptied the gauge.
 */
#include "battle/special/VersusGauge.h"

#include "battle/rules/Forms.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

struct VersusGaugeTest : TwoParties {
    VersusGaugeTest() {
        battle.progress.battleTurns = 1;
        fighter.hasVersusSkill = true;
        fighter.versusSkill.gaugeMax = 3;
    }
    void fillBy(VersusEvent event, Arguments::Texts texts = {}) {
        fighter.versusSkill.conditions.push_back(condition(event, std::move(texts)));
    }

    Actor& fighter = ally(0);
    // Refers to the skill's own value, so checks see each change at once.
    const float& gauge = fighter.versusSkill.gauge;
};

TEST_F(VersusGaugeTest, FillsByWhatItsSkillNames) {
    fillBy(VersusEvent::PerfectHit);
    fillBy(VersusEvent::SkillUsed, {{"is_contain_others", "0"}});
    fillBy(VersusEvent::SkillUsed);
    fillBy(VersusEvent::SlotUsed, {{"slots", "[95]"}});
    const struct {
        VersusEvent event;
        const Actor* source;
        // The gauge expected after the step, carried over from the one before. It stops at the
        // maximum of 3, so the last use of a skill adds nothing.
        float expected;
    } steps[]{{VersusEvent::PerfectHit, &ally(1), 0}, {VersusEvent::PerfectHit, &fighter, 1},
              {VersusEvent::SkillUsed, &ally(1), 2},  {VersusEvent::TurnPassed, nullptr, 2},
              {VersusEvent::SlotUsed, &fighter, 2},   {VersusEvent::SkillUsed, &fighter, 3},
              {VersusEvent::SkillUsed, &fighter, 3}};
    for (const auto& [event, source, expected] : steps) {
        fillVersusGauges(battle, event, source);
        EXPECT_EQ(gauge, expected);
    }
    fighter.versusSkill.gauge = 0;
    // The same event left the gauge alone before. What counts is the slot he had before, not
    // merely that one was used.
    fighter.status.previousChanceSlot = Slot::Rainbow;
    fillVersusGauges(battle, VersusEvent::SlotUsed, &fighter);
    EXPECT_EQ(gauge, 1);
}

TEST_F(VersusGaugeTest, ItsStrengthLastsUntilTheGaugeIsEmpty) {
    Deck& deck = battle.quest.allyDeck;
    deck.members.resize(1);
    deck.members[0].attackDamage = 100;
    deck.members[0].health = 1000;
    // The form starts as a copy of the fighter and differs in its attack, 900 instead of 100,
    // which tells the two apart.
    deck.childCharacters.push_back(deck.members[0]);
    deck.childCharacters[0].parentIndex = 0;
    deck.childCharacters[0].isOriginalForm = true;
    deck.childCharacters[0].attackDamage = 900;
    // A passing turn would normally fill the gauge, but must not do so while it cools.
    fillBy(VersusEvent::TurnPassed);
    fighter.versusSkill.gauge = 3;
    fighter.versusSkill.coolTime = 2;

    fighter.versusSkill.startCooling();
    takeVersusForm(battle, fighter, outcome);
    EXPECT_EQ(fighter.parameter.attack, 900);
    // With a cool time of 2 the form survives the first turn and is gone after the second.
    for (const int expected : {900, 100}) {
        fillVersusGauges(battle, VersusEvent::TurnPassed);
        drainVersusGauges(battle, outcome);
        EXPECT_EQ(fighter.parameter.attack, expected);
    }
    EXPECT_EQ(gauge, 0);
}

}  // namespace
}  // namespace Quest
