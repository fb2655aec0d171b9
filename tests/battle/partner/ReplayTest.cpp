/*
 * Feeds entries of the partner's log to a Replay and checks that they are seen on his side of the
 * battle and leave ours alone. His side, with its own crew and copies of the enemies, is
 * battle().partner, while field() is ours. The fixture sets up his crew and calls begin(); a test
 * then adds entries, and the battle and the replay tick in turn until the replay is done. Some
 * tests break it off with end() or beginAnew(), and one records its entries first with a
 * LogRecorder.
 */
#include <gmock/gmock.h>

#include "battle/bars/EnemyBar.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/HitKinds.h"
#include "battle/partner/PartnerField.h"
#include "battle/partner/PartnerHub.h"
#include "battle/passives/Bonuses.h"
#include "battle/presentations/TalkPanel.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

// The long interval and late start keep these enemies from attacking by themselves during a test.
const std::string kRarely = R"("ai":{"attack_interval":9,"start_at":9},)";
// The first act moves the enemy and the second makes him talk. The test of the talk picks the
// second one by its index, 1.
const std::string kRunsAndTalks = behaves(
    R"({"trigger":{"type":0},"conditions":[],"count":1,"acts":[
        {"behavior_type":6,"pos_x":400,"pos_y":200,"frame_num":100},
        {"target_tag":1,"message":"Halt!","character_id":1,"pos_y":200,"wait":30,
         "is_only_tap":true}]})",
    9);

// A battle in which nobody does anything but what the partner's log tells.
class ReplayTest : public testing::Test, protected QuestFight {
protected:
    ReplayTest()
        : QuestFight(fighterText(1) + "," + fighterText(2),
                     {fighterText(11, kRarely) + "," + fighterText(12, kRunsAndTalks) + "," +
                      fighterText(13, kRarely)}) {
        // A constructor can't use ASSERT, which returns from the function with a value, so this
        // only notes a failure.
        EXPECT_TRUE(reach(State::PlayerTurn));
        // He gets our own deck, so both crews are alike. It must be set before his crew is made,
        // and the crew before the replay begins.
        battle().quest.multiBattleData.partnerDeck = battle().quest.allyDeck;
        addPartnersCrew(battle());
        replay.begin();
    }

    // Answers how many ticks it takes.
    int play(const std::vector<LogEntry>& entries) {
        for (const LogEntry& entry : entries) {
            replay.add(entry);
        }
        int ticks = 0;
        // The bound turns a replay that never ends into a failure instead of a hanging test. With
        // nothing to do the loop isn't entered and the answer is 0.
        for (; ticks < 3000 && !replay.isDone(); ++ticks) {
            run.tick();
            replay.tick();
        }
        EXPECT_TRUE(replay.isDone());
        return ticks;
    }

    // In the order of the places. The fallen stay in the list with 0, so a test can expect three
    // values throughout.
    std::vector<int64_t> health(const BattleField& field) const {
        std::vector<int64_t> values;
        field.enemies.each([&](const Actor& enemy) { values.push_back(enemy.parameter.health); });
        return values;
    }
    std::vector<int64_t> copies() const { return health(run.battle->partner); }
    Actor& copy(int place) { return *run.battle->partner.enemies.at(place); }

    Replay replay{run};
};

using testing::ElementsAre;

TEST_F(ReplayTest, HisAttacksHurtTheCopiesOnly) {
    play({{.kind = LogKind::Tap, .actor = 0, .targets = {0}, .amount = 301},
          {.kind = LogKind::Tap, .actor = 1, .targets = {2}, .amount = 1000},
          {.kind = LogKind::Tap,
           .actor = 0,
           .targets = {1, 1},
           .amounts = {100, 250},
           .isRush = true}});
    // Each had 1000. The first lost 301 to the single tap and the second 100 + 250 to the rush,
    // whose amounts belong to its targets one by one. The third lost everything.
    EXPECT_THAT(copies(), ElementsAre(699, 650, 0));
    EXPECT_TRUE(copy(2).isDead());
    EXPECT_THAT(health(field()), ElementsAre(1000, 1000, 1000));
    // His taps don't count as attacks of ours, nor do they cost our enemies or our party any
    // health.
    EXPECT_EQ(battle().progress.attacks, 0);
    EXPECT_EQ(field().status.teamHp, 2000);
}

TEST_F(ReplayTest, HisSideTakesThePlaceOfOurs) {
    const auto isSeen = [this](const Actor* actor) {
        return run.elements->character(*actor)->isVisible();
    };
    // Who is visible follows the replay only with a tick, both here and after end().
    run.tick();
    EXPECT_FALSE(isSeen(field().allies.at(0)) || isSeen(field().enemies.at(0)));
    EXPECT_TRUE(isSeen(battle().partner.allies.at(0)) && isSeen(battle().partner.enemies.at(0)));
    // Three bars belong to our enemies and three to the copies; after the replay's end only ours
    // remain.
    EXPECT_EQ(run.elements->all<EnemyBar>().size(), 6);
    replay.end();
    run.tick();
    EXPECT_TRUE(isSeen(field().allies.at(0)) && isSeen(field().enemies.at(0)));
    EXPECT_EQ(run.elements->all<EnemyBar>().size(), 3);
}

TEST_F(ReplayTest, EnemiesBeginOneAfterTheOther) {
    replay.add({.kind = LogKind::EnemyAttack,
                .attackers = {0, 1, 2},
                .targets = {0, 0, 1},
                .amounts = {1, 2, 3}});
    // Looks in each tick how many enemies are asked to act at once. All three come in one entry,
    // and yet the highest count must be 1.
    int most = 0;
    for (int i = 0; i < 2000 && !replay.isDone(); ++i) {
        run.tick();
        replay.tick();
        most = std::max(most, battle().partner.enemies.count([](const Actor& enemy) {
            return enemy.status.actionState == ActionState::Requested;
        }));
    }
    EXPECT_TRUE(replay.isDone());
    EXPECT_EQ(most, 1);
    // The 1 + 2 + 3 points of harm were meant for his party, so ours keeps its 2000.
    EXPECT_EQ(field().status.teamHp, 2000);
}

TEST_F(ReplayTest, ASkillsHitsBringAllThatItHasDone) {
    AbnormalState poison;
    poison.abnormalState = StateKind::EnemyPoison;
    poison.turn = 3;
    play({{.kind = LogKind::Skill, .actor = 1},
          {.kind = LogKind::HitEffect,
           .actor = 1,
           .team = Team::Allies,
           .hitKinds = {2, 13},
           .stateIds = {static_cast<int>(StateKind::EnemyPoison)},
           .states = {{static_cast<int>(StateKind::EnemyPoison), poison}},
           .hitResults = {{2, {{0, 400}, {1, 1000}}}, {23, {{2, 150}}}}}});
    // The results are sorted by the kind of hit and then by place: kind 2 takes 400 from the first
    // copy and all 1000 from the second, while the third is only delayed.
    EXPECT_THAT(copies(), ElementsAre(600, 0, 1000));
    EXPECT_TRUE(copy(1).isDead());
    // The delay told is 150 turns, but the counter stops at 99.
    EXPECT_EQ(copy(2).enemyAI.attackTurns, 99);
    EXPECT_EQ(battle().partner.status.state(StateKind::EnemyPoison).turn, 3);
    EXPECT_FALSE(field().status.isInForce(StateKind::EnemyPoison));
}

TEST_F(ReplayTest, HarmAndGutsAreSeenAsTheyWere) {
    std::vector<LogEntry> told;
    // This recorder hands its entries to the test instead of a partner, and the same entries are
    // replayed at the end.
    LogRecorder recorder(run, [&told](LogEntry entry) { told.push_back(std::move(entry)); });
    recorder.begin();
    Actor& striker = ally(0);
    Actor& struck = enemy(1);
    // The health drops before the recorder is told, so it reports on an enemy who has already been
    // struck.
    const auto strike = [&](int64_t damage) {
        struck.setHealth(struck.parameter.health - damage);
        recorder.tell(striker, {.target = &struck, .damage = damage});
    };
    // The flag stands only during the first blow, so the first entry tells of guts and the second
    // doesn't.
    struck.abnormalState.gutsUsed = true;
    strike(700);
    // The attacker is back, and it was seen.
    struck.abnormalState.gutsUsed = false;
    strike(100);
    ASSERT_EQ(told.size(), 2u);
    EXPECT_TRUE(told[0].isGuts);
    EXPECT_FALSE(told[1].isGuts);

    // The two blows have left 200. The harm of 50 makes that 150 and the cure of 200 makes it 350,
    // set by hand since the outcome only describes the changes. The copy must arrive at the same
    // 350.
    struck.setHealth(150);
    Outcome harm;
    harm.entries.emplace_back(Blow{.target = &struck, .amount = 50, .kind = DamageKind::OverTime});
    struck.setHealth(350);
    harm.entries.emplace_back(Cure{&struck, 200});
    recorder.tell(harm);
    play(told);
    EXPECT_THAT(copies(), ElementsAre(1000, 350, 1000));
}

// Older games leave out who is bare, and tell of two who have changed places only by the state.
TEST_F(ReplayTest, WhatAnOlderGameTellsIsSeenToo) {
    for (const int place : {0, 1}) {
        copy(place).abnormalState.barrier = {.turns = 3, .count = 5, .startCount = 5};
    }
    BarrierRecord weaker(copy(1).abnormalState.barrier);
    weaker.count = 2;
    // Only the second enemy is named. The first is taken to be bare and loses his barrier, while
    // the second goes from a count of 5 to 2.
    play({{.kind = LogKind::CommitDamage, .barriers = {{1, weaker}}}});
    EXPECT_FALSE(copy(0).abnormalState.barrier.isUp());
    EXPECT_EQ(copy(1).abnormalState.barrier.count, 2);

    const auto row = [this](int place) { return battle().partner.allies.at(place)->transform.row; };
    constexpr int kExchange = static_cast<int>(StateKind::CaptainExchange);
    AbnormalState exchange;
    exchange.abnormalState = StateKind::CaptainExchange;
    exchange.turn = 2;
    exchange.affectIndexesForMultiDisplay = {0, 1};
    const LogEntry hit{.kind = LogKind::HitEffect,
                       .actor = 0,
                       .team = Team::Allies,
                       .stateIds = {kExchange},
                       .states = {{kExchange, exchange}}};
    // Ours have changed places before it is told again.
    play({hit, hit});
    // The same exchange was told twice but carried out once; a second one would have put both back
    // in their old rows.
    EXPECT_EQ(row(0), 2);
    EXPECT_EQ(row(1), 1);
}

TEST_F(ReplayTest, NothingThatMakesNoSenseStopsIt) {
    std::vector<LogEntry> entries;
    // Tries each number from 0 to 40 as a kind, with places before the first, beyond the last and
    // within the range. Behaviours, acts, hit kinds and depths get values that fit nothing either.
    for (int kind = 0; kind <= 40; ++kind) {
        for (const int place : {-1, 5, 1}) {
            LogEntry entry{.kind = static_cast<LogKind>(kind), .actor = place};
            entry.attackers = {place, 2, -1};
            entry.targets = {place, -1};
            entry.behavior = entry.act = place == 5 ? INT32_MAX : place;
            entry.hitKinds = {-3, 0, 4, 1000};
            entry.hitResults = {{4, {{place, 5}}}, {77, {{place, 1}}}};
            entry.team = place == 1 ? Team::Enemies : Team::None;
            entry.effectDepth = place * 100000;
            entries.push_back(entry);
        }
    }
    // Nothing is compared afterwards: play() itself demands that the replay gets done within its
    // bound.
    play(entries);
}

TEST_F(ReplayTest, ATalkWaitsForNobodysTap) {
    // With a player present, a talk that is marked for taps only could wait for him. Nobody taps
    // here, so the replay has to end it by itself.
    run.hasPlayer = true;
    // It still lasts at least the 30 that the talk gives as its wait.
    EXPECT_GE(play({{.kind = LogKind::EnemySpeech, .actor = 1, .act = 1}}), 30);
    const engine::Node* const talks =
        run.elements->screenLayer().getChildByTag(TalkPanel::PLACES_TAG);
    ASSERT_TRUE(talks);
    EXPECT_EQ(talks->getChildrenCount(), 1U);
}

// Captains are weighed anew when such a state ends: for him that is his own.
TEST_F(ReplayTest, OurCaptainsStayOursWhateverEndsInHisTurn) {
    AbnormalState& state = battle().partner.status.state(StateKind::GainedTypes);
    state.abnormalState = StateKind::GainedTypes;
    state.isActive = true;
    // One turn is left, so the entry that lets the turns elapse ends the state.
    state.turn = 1;
    // Kept only to compare the owner before and after the replay.
    const Actor* const captain = battle().evaluators.captains[0].owner.get();
    play({{.kind = LogKind::StateTurnsElapse}});
    EXPECT_FALSE(state.isInForce());
    EXPECT_EQ(battle().evaluators.captains[0].owner.get(), captain);
}

// Ours has answered what his own party has lost; his is whole.
TEST_F(ReplayTest, OurCaptainsDontTakeHisPartyForTheirs) {
    Actor& captain = ally(0);
    captain.parameter.isLeader = captain.leaderSkillEnabled = true;
    captain.leaderSkill.setEffects({effect(102, {{"less_than_or_equal_to", "0.5"}})});
    // The skill must have its effect before the passives are set up from it.
    setUpPassives(battle());
    // Marks the condition of half the health as already answered. His party stands at 2000 of
    // 2000, which doesn't meet it, so weighing our captain by his health would show in this flag.
    captain.leaderSkill.hpConditionUsedFlags[0] = 1;
    battle().partner.status.teamHp = battle().partner.status.totalMaxHp = 2000;
    AbnormalState& state = battle().partner.status.state(StateKind::SlotFavour);
    state.abnormalState = StateKind::SlotFavour;
    state.isActive = true;
    state.turn = 1;
    play({{.kind = LogKind::StateTurnsElapse}});
    EXPECT_FALSE(state.isInForce());
    EXPECT_EQ(captain.leaderSkill.hpConditionUsedFlags.size(), 1U);
}

// Who fights as one has only what the player taps.
TEST_F(ReplayTest, HisParalysedLeaveUsOurTaps) {
    // Our own member fights as one with another. The paralysis in the entry is that of the
    // partner's member in the same place and mustn't end our taps.
    ally(0).uniqueAbnormalState.combineTurns = 2;
    play({{.kind = LogKind::Tap, .actor = 0, .targets = {0}, .isParalyzed = true}});
    EXPECT_FALSE(battle().taps.areOver);
}

TEST_F(ReplayTest, WhoIsBlownAwayForGoodIsSoForUsToo) {
    for (const int turns : {99, 999}) {
        play({{.kind = LogKind::HitEffect,
               .actor = 0,
               .team = Team::Enemies,
               .hitResults = {{static_cast<int>(HitKind::AllyBlown), {{0, turns}}}}}});
        // Only 999 means for good; 99 is just a long absence.
        EXPECT_EQ(battle().partner.allies.at(0)->isBlownForGood(), turns == 999);
    }
}

TEST_F(ReplayTest, WhoPlaysHisTurnAnewDoesSoWithTheCrewOfItsBeginning) {
    // The same copy is looked at before and after, so beginning anew must restore him where he is.
    const Actor& copied = *battle().partner.allies.at(0);
    play({{.kind = LogKind::HitEffect,
           .actor = 0,
           .team = Team::Enemies,
           .hitResults = {{static_cast<int>(HitKind::AllyBlown), {{0, 3}}}}}});
    ASSERT_TRUE(copied.isBlownAway());
    replay.beginAnew();
    // He is back only after a tick, not by beginAnew() alone.
    replay.tick();
    EXPECT_FALSE(copied.isBlownAway());
}

// At whatever moment he does.
TEST_F(ReplayTest, WhoPlaysHisTurnAnewHasStruckNobody) {
    const LogEntry rush{
        .kind = LogKind::Tap, .actor = 0, .targets = {0, 0}, .amounts = {100, 250}, .isRush = true};
    const LogEntry skill{.kind = LogKind::HitEffect,
                         .actor = 0,
                         .team = Team::Allies,
                         .hitKinds = {2},
                         .hitResults = {{2, {{0, 400}}}}};
    for (const LogEntry& blow : {rush, skill}) {
        // play() gives the number of ticks that the whole blow takes. Each round starts anew,
        // checks that the copies are unhurt and plays the blow for as many ticks as are left, so
        // the next round breaks it off one tick earlier than the one before.
        for (int left = play({blow}); left > 0; --left) {
            replay.beginAnew();
            // Adds nothing and only lets both sides tick until the replay has finished starting
            // anew.
            play({});
            replay.tick();
            ASSERT_THAT(copies(), ElementsAre(1000, 1000, 1000)) << left;
            replay.add(blow);
            for (int tick = 0; tick < left; ++tick) {
                run.tick();
                replay.tick();
            }
        }
    }
}

TEST_F(ReplayTest, WhoRunsAwayIsGone) {
    play({{.kind = LogKind::EnemyRunsAway, .actor = 1}});
    // A copy that has run away counts as dead, but our own enemy stays, and his going leaves no
    // items.
    EXPECT_TRUE(copy(1).isDead());
    EXPECT_TRUE(enemy(1).isStanding());
    EXPECT_TRUE(battle().progress.items.empty());
}

}  // namespace
}  // namespace Quest
