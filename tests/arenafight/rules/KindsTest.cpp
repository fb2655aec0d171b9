/*
 * Applies single kinds of skill effects to a prepared fight and checks what they change. For the
 * large table, halfway builds the fight, changes applies one kind and puts the differences into
 * words, and the test compares those words for several pairs of user and target. The other tests
 * look at what the words can't show: whose taunts end, how a raise shared by several is cancelled,
 * and how long a super skill stays ready.
 */
#include "arenafight/rules/Kinds.h"

#include <gtest/gtest.h>

#include "arenafight/rules/Skills.h"
#include "arenafight/rules/Triggers.h"
#include "arenafight/rules/Values.h"
#include "tests/kit/MadeFight.h"

using namespace arenafight;

namespace {

constexpr const char* kWithout = "";
// Begins with a comma because it is put straight behind the number of the type, as in
// "type":6,"value":200.
constexpr const char* kWith =
    R"(,"value":200,"coefficient":0.5,"second":5,"range":[100,100],"period_of_time":1,"count":2,)"
    R"("status_types":[2],"target_types":[1])";

// Two on each side, wounded, with half a gauge, and with every state that can be shortened.
FightState halfway(const std::string& effect) {
    MadeFight made;
    const std::string skill = R"("active_skill":)" + madeSkill(effect);
    // Both sides get the same skill, so that a fighter of either team can be the user.
    made.own = made.other = {{.position = 1, .more = skill}, {.position = 2, .more = skill}};
    FightState fight = made.start().state();
    fight.eachOnField([](Fighter& fighter) {
        // 600 of 1000 leaves room both for harm and for healing, and the gauge can rise or fall.
        // The words in changes are measured against these two numbers.
        fighter.health = 600;
        fighter.gauge = 5;
    });
    return fight;
}

// What an effect does to the first of the other team, compared with a fight without it.
std::string changes(int kind, const char* arguments, FighterId user, FighterId target) {
    const FightState before =
        halfway("{\"effect\":{\"type\":" + std::to_string(kind) + arguments + "}}");
    FightState fight = before;
    const Effect& effect = fight[user].activeSkill()->effects.front();
    for (State state : {State::Paralysed, State::Bound, State::SkillBound, State::Taunting,
                        State::HalvedAttack, State::Unhealable, State::Confused}) {
        // Kinds from 30 on, except 34, get states with 300 ticks, so that there is something to
        // shorten. For the others the states stay as they are, and one that is set shows up as a
        // change.
        if (kind >= 30 && kind != 34) {
            fight[target].states[state] = 300;
        }
    }
    // Poison is kept twice, as a list of poisons and as a state with ticks, and both have to agree
    // before kind 35 is applied.
    if (kind == 35) {
        fight[target].states.poisons = {{300, 0.1f}};
        fight[target].states[State::Poisoned] = 300;
    }
    // Taken after the preparation above, so that only what apply does counts as a change.
    const States states = fight[target].states;
    FighterList targets;
    targets.push_back(target);
    SkillRun run{.user = user, .cancels = true};
    EffectUse use{fight, fight[user], effect, targets, &run};
    kindRow(kind)->apply(use);
    // The words come in a fixed order and each ends with a space. The whole string is compared, so
    // a kind that does something besides its purpose fails as well.
    std::string changed;
    const Fighter& hit = fight[target];
    changed += hit.health < 600 ? "harm " : hit.health > 600 ? "healing " : "";
    changed += hit.gauge != 5 ? "gauge " : "";
    changed += hit.states.ticks != states.ticks ? "state " : "";
    changed += !fight.effects.empty() ? "raise " : "";
    // A timer beyond 1000 is what kind 37 leaves with its target.
    changed += hit.largestTimer() > 1000 ? "first " : "";
    return changed;
}

// The exact strings that changes must return for a kind, without and with kWith.
struct Kind {
    int kind;
    const char* without;
    const char* with;
};

}  // namespace

TEST(SkillKinds, DoWhatTheyAreForOnBothSides) {
    const char* const none = "";
    // Kind 47 shows nothing here because nobody has a raise that it could take away; it has a test
    // of its own below.
    std::vector<Kind> kinds{
        {1, "harm ", "harm "},    {2, "harm ", "harm "},  {3, "harm ", "harm "},
        {4, "harm ", "harm "},    {5, "harm ", "harm "},  {38, "harm ", "harm "},
        {69, "harm ", "harm "},   {70, "harm ", "harm "}, {6, none, "healing "},
        {7, none, "healing "},    {8, none, "healing "},  {9, none, "healing "},
        {10, none, "gauge "},     {36, none, "gauge "},   {37, "first ", "first "},
        {52, "state ", "state "}, {47, none, none},       {48, none, none}};
    for (int kind = 11; kind <= 21; ++kind) {
        kinds.push_back({kind, "raise ", "raise "});
    }
    for (int kind : {22, 23, 25, 28, 34, 41, 42, 43, 44, 45, 46, 49, 51, 53, 30, 31, 32, 33,
                     35, 50, 54, 68, 55, 56, 57, 58, 59, 60, 61, 62, 63, 64, 65, 66, 67}) {
        // Confusion and the healing bind are set anew, also to nothing.
        kinds.push_back({kind, kind == 49 || kind == 53 ? "state " : none, "state "});
    }
    for (const Kind& each : kinds) {
        // From own to other, from other to own, and from one ally to the next. The words must be
        // the same each time, so no kind may depend on the side.
        for (const auto& [user, target] : {std::pair(1, 9), std::pair(9, 1), std::pair(1, 2)}) {
            EXPECT_EQ(changes(each.kind, kWithout, user, target), each.without)
                << "kind " << each.kind << " without arguments";
            EXPECT_EQ(changes(each.kind, kWith, user, target), each.with) << "kind " << each.kind;
        }
    }
    // 18 from the list, 11 from 11 to 21, and 35 from the last loop. A kind that gets lost from
    // the table is noticed here.
    EXPECT_EQ(kinds.size(), 64u);
}

// Whoever is confused acts for the others.
TEST(SkillKinds, LetATauntEndTheOldOnesOfTheTeamThatItIsFor) {
    for (const bool isConfused : {false, true}) {
        SCOPED_TRACE(isConfused);
        FightState fight = halfway(
            isConfused ? R"({"effect":{"type":28,"second":5},"target":{"team":"ALLY"}})"
                       : R"({"effect":{"type":28,"second":5},"target":{"target_self":""}})");
        // One old taunt on each side, to see which of them ends. The new one goes to 1, or to 9 if
        // the user is confused; then 2 or 10 loses his, and the one on the opposite side keeps it.
        fight[2].states[State::Taunting] = 300;
        fight[10].states[State::Taunting] = 300;
        const FighterId taunting = isConfused ? 9 : 1;
        FighterList targets;
        targets.push_back(taunting);
        EffectUse use{fight,   fight[1], fight[1].activeSkill()->effects.front(),
                      targets, nullptr,  isConfused};
        kindRow(28)->apply(use);
        EXPECT_TRUE(fight[taunting].has(State::Taunting));
        EXPECT_EQ(fight[2].has(State::Taunting), isConfused);
        EXPECT_EQ(fight[10].has(State::Taunting), !isConfused);
    }
}

// Skills wait for such a number.
TEST(SkillKinds, TakeASharedRaiseAwayFromEachWhoHasIt) {
    // Two effects in one text, separated by a comma: the first raises, the second cancels.
    FightState fight =
        halfway(R"({"effect":{"type":11,"value":50}},{"effect":{"type":47,"target_types":[1]}})");
    const std::vector<Effect>& effects = fight[1].activeSkill()->effects;
    FighterList targets;
    targets.push_back(9);
    targets.push_back(10);
    EffectUse raise{fight, fight[1], effects[0], targets};
    kindRow(11)->apply(raise);
    // Set by hand, since no tick passes here in which the raise could begin.
    fight.effects.front().holds = true;
    SkillRun run{.user = 1, .cancels = true};
    EffectUse cancel{fight, fight[1], effects[1], targets, &run};
    kindRow(47)->apply(cancel);
    EXPECT_TRUE(fight.effects.front().isCancelled);
    // There is a single raise in fight.effects, but both targets are noted as touched.
    EXPECT_EQ(run.touched.size(), 2u);
}

TEST(SuperSkill, StaysReadyOnceHeWasWeakEnough) {
    MadeFight made;
    made.own.front().more =
        R"("super_active_skill":)" +
        madeSkill("{}", 10,
                  R"("condition":{"data":[{"trigger":{"type":47,"value_less_than":31}}]})");
    FightState fight = made.start().state();
    Fighter& fighter = fight[1];
    // One fighter goes through all three values, so their order matters. 310 of 1000 is 31
    // percent, which isn't less than 31; 300 is 30 percent and makes him ready; at full health he
    // still is.
    for (const auto& [health, isReady] : {std::pair(310, false), {300, true}, {1000, true}}) {
        fighter.health = health;
        noteSuperCondition(fight, fighter);
        EXPECT_EQ(canUseSuperSkill(fight, fighter), isReady) << health;
    }
}
