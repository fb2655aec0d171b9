/*
 * Checks how much harm a strike or a skill does, what shields take of it, and how falling,
 * reviving and resisting follow. Most tests copy the state of a started fight, set health, places
 * or motions by hand and then call one rule directly, so that nothing else in a tick changes the
 * numbers. Fighter 1 is the first of the own team and 9 the first of the other; without other
 * orders they begin with 1000 health.
 */
#include "arenafight/rules/Harm.h"

#include <gtest/gtest.h>

#include "arenafight/rules/Abilities.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Kinds.h"
#include "tests/kit/MadeFight.h"

using namespace arenafight;

namespace {

std::string ability(const std::string& effect) {
    return "\"ability\":" + madeSkill("{\"effect\":" + effect + "}");
}

}  // namespace

TEST(FightHarm, GoesThroughArmourAndAbilities) {
    MadeFight made;
    // The abilities match crosswise: the attacker's names attribute 3, which the target has, and
    // the target's names attribute 2, which the attacker has. So both apply to the same strike.
    made.own = {{.attack = 1000,
                 .more = R"("attribute":2,)" +
                         ability(R"({"type":10,"coefficient":1.5,"trademarks":[3]})")}};
    made.other = {{.armour = 100,
                   .more = R"("attribute":3,)" +
                           ability(R"({"type":9,"coefficient":0.2,"trademarks":[2]})")}};
    const Fight fight = made.start();
    int changes = 0;
    const auto harm = [&](bool isCritical, bool isGuarded) {
        // strikeHarm reports through this reference. Starting from zero each time, the traits
        // checked below belong to the last call alone, the guarded strike.
        changes = 0;
        return strikeHarm(fight.state(), fight.state()[1], fight.state()[9],
                          {.factor = 0.9f, .isCritical = isCritical, .isGuarded = isGuarded},
                          changes);
    };
    EXPECT_EQ(harm(true, false), 1350);
    EXPECT_EQ(harm(false, true), 600);
    // The trait noted is the attribute that the ability matched: 3 of the target for the raise, 2
    // of the attacker for the reduction.
    EXPECT_EQ(traitOf(changes, HARM_RAISED), 3);
    EXPECT_EQ(traitOf(changes, HARM_REDUCED), 2);
    EXPECT_FALSE(changes & HARM_TAKEN_RAISED);
}

TEST(FightHarm, LosesItselfInShields) {
    MadeFight made;
    made.own = {
        {.more = R"("passive_skill":)" +
                 madeSkill(R"({"effect":{"type":14,"value":600},"target":{"team":"ALLY"}})")}};
    // The round with the team's shield has to come first, because the other one overwrites
    // made.own.
    for (const bool hasSecond : {true, false}) {
        if (!hasSecond) {
            made.own = {{}};
        }
        Fight fight = made.start();
        // Runs on until the passive skill has begun, since the team's shield is read from
        // state.effects below.
        runTo(fight, EventKind::EffectsBegin);
        fight.tick();
        FightState state = fight.state();
        state[1].states[State::Shield] = 40;
        state[1].states.shieldPoints = 100;
        // His own 100 points go first and the team's shield takes the other 150 of the 250, which
        // leaves it 600 - 150 = 450. Without a second shield those 150 are lost as well: a shield
        // that breaks lets nothing of the same harm through.
        EXPECT_EQ(pastShields(state, state[1], 250), 0);
        EXPECT_FALSE(state[1].has(State::Shield));
        if (hasSecond) {
            EXPECT_EQ(state.effects.front().value, 450);
            // Only 450 points are left for 999, yet nothing passes. The shield is gone afterwards,
            // so the next 7 pass whole.
            EXPECT_EQ(pastShields(state, state[1], 999), 0);
        }
        EXPECT_EQ(pastShields(state, state[1], 7), 7);
    }
}

TEST(FightHarm, OfSkillsIsSharedAndFadesBeyondItsRange) {
    MadeFight made;
    made.own = {
        {.attack = 1000,
         .more = R"("active_skill":)" + madeSkill(R"({"effect":{"type":69,"coefficient":1.5},)"
                                                  R"("range":{"range_type":1,"range":2}})")}};
    made.other = {{.position = 1, .armour = 100},
                  {.position = 2, .armour = 100},
                  {.position = 3, .armour = 100}};
    const Fight fight = made.start();
    FightState state = fight.state();
    constexpr float kCell = 46.665f * 1.208155f;
    // Places are set directly because the harm depends on the distance. Two stand on the user
    // himself, the third just under 2.2 cells away and so beyond the range of 2.
    state[9].place = state[10].place = state[1].place;
    state[11].place = {state[1].place.x + 2.1999f * kCell, state[1].place.y};
    FighterList targets;
    for (const FighterId id : {9, 10, 11}) {
        targets.push_back(id);
    }
    // All three go into one use, as the harm is shared among the targets; one use for each of them
    // would give other numbers. The third takes 208, half of the 416 that the near ones take.
    EffectUse use{state, state[1], state[1].activeSkill()->effects.front(), targets};
    kindRow(69)->apply(use);
    EXPECT_EQ(state[9].health, 1000 - 416);
    EXPECT_EQ(state[10].health, 1000 - 416);
    EXPECT_EQ(state[11].health, 1000 - 208);
}

TEST(FightHarm, OfSkillsDoesntTouchWhoFellOfIt) {
    // The second one's attack ends with his bind, and fells whom he had struck.
    MadeFight made;
    made.other = {{}};
    const Fight fight = made.start();
    FightState state = fight.state();
    state[9].health = 0;
    state[1].motions = {{.kind = MotionKind::Attack, .hasBegun = true, .target = 9}};
    // The order matters: binding 1 ends his attack, which makes 9 fall, and only then is it the
    // turn of 9. The bind must leave the fall that has just begun as his first motion.
    FighterList both;
    both.push_back(1);
    both.push_back(9);
    const JsonTree entry(R"({"effect":{"type":22,"second":2}})");
    const Effect bind(entry);
    EffectUse use{state, state[1], bind, both};
    kindRow(22)->apply(use);
    EXPECT_EQ(state[9].action, Action::Falls);
    EXPECT_EQ(state[9].motions.front().kind, MotionKind::Fall);
}

TEST(FightRevival, CountsAsHealingForTheCaptains) {
    MadeFight made;
    made.own = {{.more = R"("passive_skill":)" +
                         madeSkill(R"({"effect":{"type":13,"value":1,"coefficient":0.7}})")}};
    made.ownTeam = R"("user_pirates_gp_party_leader_character":)" + MadeFighter{}.text();
    Fight fight = made.opened({.game = GameMode::GrandParty});
    FightState state = fight.state();
    state[1].health = 0;
    // The passive skill brings him back with 0.7 of his 1000 health, and the same 700 are added to
    // the healing that the captain's log counts for allies.
    checkFall(state, state[1], NOBODY);
    EXPECT_EQ(state[1].health, 700);
    EXPECT_EQ(state[CAPTAINS.own].log[FighterCount::AllyHealing], 700);
}

TEST(FightAbilities, ResistByOneDraw) {
    // Both rounds begin with the same seed and so draw the same number, which lets a rate of 0.7
    // resist and one of 0.5 not.
    for (const auto& [rate, resists] : {std::pair(0.7, true), std::pair(0.5, false)}) {
        MadeFight made;
        made.seed = 0;
        made.other = {{.more = ability(R"({"type":1,"rate":)" + std::to_string(rate) +
                                       R"(},"target":{"target_self":1})")}};
        const Fight fight = made.start();
        FightState state = fight.state();
        FighterList targets;
        targets.push_back(9);
        resist(state, targets, 1);
        EXPECT_EQ(state[9].hasResisted, resists);
        // This is the second number of std::mt19937 with its default seed 5489, which a seed of 0
        // stands for. So exactly one number was drawn before it; a further draw would shift all
        // later chances of the fight.
        EXPECT_EQ(state.random.draw(), 581869302);
    }
}
