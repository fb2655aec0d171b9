/*
 * Plays whole shared battles between two Players in one process, each with a BattleRun and a
 * PartnerHub of his own, joined only by a TestRoom. The fixture holds the clock and moves it by
 * hand; in each step both players are ticked, so waits and time limits pass without real time.
 * fight() compares the enemies and the parties each time a turn has been taken over. The tests
 * step in at a chosen state to lose messages, fail the server, end one game and resume it from a
 * save, or change health, and then check that both still agree on the outcome.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/EffectTypes.h"
#include "battle/data/Packing.h"
#include "battle/data/StateKinds.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/PartnerLog.h"
#include "battle/passives/Bonuses.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/rules/Health.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/TurnLimit.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonTree.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/BattleTroubles.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/SharedTurns.h"
#include "tests/kit/TestLink.h"

namespace Quest {
namespace {

constexpr int64_t kFirst = 7;
constexpr int64_t kSecond = 8;
// The length of one tick in microseconds, the unit in which the clock is advanced.
constexpr int64_t kTick = 1'000'000 / BattleRun::TICKS_PER_SECOND;

// A captain who does that as the battle opens.
constexpr const char* kStrikesAtOnce =
    R"("leader_skill_active":true,"leader_skill_id":1,)"
    R"("leader_skill":{"effects":[{"type":72,"coefficient":0.2}]},)";

// Builds the JSON of one fighter. Ids below 100 stand at x 90, the others at 230, and row 1 gives
// y 260. Both extra texts are put in front of other members, so one that isn't empty has to end
// with a comma.
std::string character(int id, int column, int row, int health, int attack,
                      const std::string& more = {}, const std::string& acts = {}) {
    std::ostringstream text;
    text << "{" << more << R"("unique_id":)" << id << R"(,"character_id":)" << id << R"(,"column":)"
         << column << R"(,"row":)" << row << R"(,"x":)" << (id < 100 ? 90 : 230) << R"(,"y":)"
         << 230 + row * 30 << R"(,"health":)" << health << R"(,"attack_damage":)" << attack
         << R"(,"movement_speed":20,"ai":{)" << acts << R"("attack_interval":2,"start_at":1}})";
    return text.str();
}

// Each has a crew of his own, and his partner's captain in front of it.
std::string crew(int first, int health = 3000, const std::string& captain = {}) {
    return character(first, 2, 1, health, 60, captain) + "," +
           character(first + 1, 1, 2, health, 40) + "," + character(first + 2, 2, 2, health, 30);
}

// What an enemy does as it comes.
void letBegin(CharacterRecord& enemy, SkillEffect effect) {
    enemy.initialAbility.isEmpty = false;
    enemy.initialAbility.effects = {std::move(effect)};
}

struct Player {
    // He comes back to a battle that was broken off.
    Player(TestRoom& room, int64_t id, const BattleSave& save) : id(id) {
        resumeBattle(*run.battle, save);
        run.resumed = std::make_unique<BattleSave>(save);
        run.partner = std::make_unique<PartnerHub>(run, id, std::make_unique<TestLink>(room, id));
        run.logic->start();
    }
    // What the first enemy does besides is a list in his "ai" that ends with a comma.
    Player(TestRoom& room, int64_t id, int health, const std::string& captain = {},
           const std::string& acts = {})
        : id(id) {
        const bool isFirst = id == kFirst;
        const std::string wave =
            character(111, 1, 1, 900, 20, {}, acts) + "," + character(112, 1, 2, 700, 25);
        // Two waves with the same pair of enemies, 111 with 900 health and 112 with 700, so wave
        // numbers run from 0 to 1.
        const JsonTree reply("{\"allies\":[" + crew(isFirst ? 1 : 11, health, captain) +
                             R"(],"enemies":[{"characters":[)" + wave + R"(]},{"characters":[)" +
                             wave + "]}]}");
        QuestData& quest = run.battle->quest;
        CoopBattle& coop = quest.multiBattleData;
        coop.isMultiBattle = true;
        coop.partnerUserId = isFirst ? kSecond : kFirst;
        coop.isTurnFirst = isFirst;
        quest.read(reply);
        // The decks mirror each other: the first player has ids 1 to 3 and a partner with 11 to
        // 13, the second one the reverse. The captain's extra text goes to a player's own deck
        // only.
        const JsonTree partners("{\"coop_allies\":[" + crew(isFirst ? 11 : 1, health) + "]}");
        coop.readPartnerDeck(partners);
        // The seeds differ, as they would on two phones, so what both must share cannot rest on
        // equal chance.
        run.battle->random = BattleRandom(static_cast<uint32_t>(id));
        run.partner = std::make_unique<PartnerHub>(run, id, std::make_unique<TestLink>(room, id));
        run.logic->start();
        run.partner->reportLoaded();
    }

    void tick() {
        // Whoever has left says nothing any more.
        if (run.logic->isOver()) {
            return;
        }
        // Messages are taken in before the battle moves on, so a tick already acts on what has
        // just arrived.
        run.partner->update();
        // In his turn one ally attacks on every twelfth tick: with three waiting, on ticks 12, 24
        // and 36. Ticks are counted while he sleeps, too, but then nobody attacks.
        if (run.logic->state() == DirectorState::PlayerTurn && ++m_ticks % 12 == 0 && isAwake) {
            // A negative tap order marks an ally who hasn't been given an attack yet.
            const auto waits = [](const Actor& ally) { return ally.status.tapOrder < 0; };
            if (Actor* ally = run.battle->field.allies.find(waits)) {
                run.taps->attack(*ally);
            }
        }
        run.tick();
        EXPECT_EQ(m_lasting.fault(run), "");
        if (isSlow) {
            m_sights.tick(run);
        }
    }

    // What both must agree on whenever a turn has been handed over.
    std::string enemies() const {
        std::ostringstream text;
        text << "wave " << run.battle->progress.wave << " turn "
             << run.battle->progress.battleTurns;
        run.battle->field.enemies.each([&text](const Actor& enemy) {
            text << "; " << enemy.parameter.userCharacterId << ": " << enemy.parameter.health << " "
                 << enemy.enemyAI.attackTurns << " " << static_cast<int>(enemy.status.actionState);
        });
        // Of the states, only those on the enemies' side that still have time left are told. A
        // state that has run out must not make two battles look different.
        for (const StateInfo& info : STATES) {
            const int left = run.battle->field.status.state(info.kind).left();
            if (info.side == StateSide::Enemies && left > 0) {
                text << "; state " << static_cast<int>(info.kind) << " " << left;
            }
        }
        return text.str();
    }

    // Has to stay above m_sights, which is built from it: members are initialised in the order in
    // which they are declared.
    const int64_t id;
    bool isAwake = true;
    // All that he sees takes its time.
    bool isSlow = false;
    BattleRun run;

private:
    SlowSights m_sights{static_cast<uint32_t>(id)};
    Lasting m_lasting;
    int m_ticks = 0;
};

class TwoPlayersTest : public testing::Test {
protected:
    // It stays held, as other tests' phone counts on.
    TwoPlayersTest() { Clock::hold(Clock::wallMicroseconds()); }

    // Ticks both players until the condition holds. It is looked at before the first tick, so one
    // that already holds costs no time, and once more after the loop, so a condition that counts
    // must stay true from then on. The limit of 60,000 ticks turns a standstill into a failure,
    // which ends this method but not the test. Given the same player twice, it ticks him twice for
    // each step of the clock.
    void tickUntil(Player& first, Player& second, const std::function<bool()>& condition) {
        for (int tick = 0; tick < 60'000 && !condition(); ++tick) {
            Clock::advance(kTick);
            first.tick();
            second.tick();
        }
        ASSERT_TRUE(condition());
    }

    static bool isIn(const Player& player, DirectorState state) {
        return player.run.logic->state() == state;
    }
    static bool isPlaying(const Player& player) { return isIn(player, DirectorState::PlayerTurn); }

    // The first one skips his turn, and the second one begins his.
    void giveTurnAway(Player& first, Player& second) {
        first.isAwake = false;
        tickUntil(first, second, [&] { return isPlaying(first); });
        ASSERT_TRUE(first.run.partner->skipTurn());
        // skipTurn() only gives the turn away for the hub; the battle's own flow has to be sent on
        // by hand.
        first.run.logic->enter(DirectorState::CoopTurnStart);
        tickUntil(first, second, [&] { return isPlaying(second); });
    }

    // Lets both play until both battles are over, however they end. The winner is for the caller
    // to check.
    void fight(Player& first, Player& second) {
        Player* const players[]{&first, &second};
        DirectorState last[]{DirectorState::Initialized, DirectorState::Initialized};
        for (int tick = 0; tick < 200'000; ++tick) {
            Clock::advance(kTick);
            for (int i = 0; i < 2; ++i) {
                players[i]->tick();
                const DirectorState state = players[i]->run.logic->state();
                // The exchange stands first, so the last state is kept up to date whatever the
                // comparison yields. A turn counts as taken over when waiting for the partner
                // gives way to the start of a turn of one's own.
                const bool hasTakenOver =
                    std::exchange(last[i], state) == DirectorState::CoopPartnerTurn &&
                    state == DirectorState::PlayerTurnStart;
                // The two are compared only while they are in the same wave; otherwise their
                // enemies aren't the same ones.
                if (hasTakenOver && players[1 - i]->run.battle->progress.wave ==
                                        players[i]->run.battle->progress.wave) {
                    ++turns;
                    EXPECT_EQ(first.enemies(), second.enemies()) << "in turn " << turns;
                    // Nobody knows the other one's crew before its first turn.
                    const TeamStatus& crew = players[i]->run.battle->partner.status;
                    // What one sees as his partner's health must be what the other one has. A
                    // total of 0 means that the crew hasn't been told of yet.
                    EXPECT_TRUE(crew.totalMaxHp == 0 ||
                                crew.teamHp == players[1 - i]->run.battle->field.status.teamHp)
                        << "in turn " << turns;
                }
            }
            if (first.run.logic->isOver() && second.run.logic->isOver()) {
                return;
            }
        }
        // Reached only if 200,000 ticks didn't bring both to an end; the states and enemies of
        // both show where they got stuck.
        ADD_FAILURE() << "stands still: " << static_cast<int>(first.run.logic->state()) << " "
                      << first.enemies() << " / " << static_cast<int>(second.run.logic->state())
                      << " " << second.enemies();
    }

    void winTogether(Player& first, Player& second) {
        fight(first, second);
        EXPECT_TRUE(first.run.logic->isCleared());
        EXPECT_TRUE(second.run.logic->isCleared());
    }

    PlayerDatabase m_device;
    TestRoom room;
    int turns = 0;
};

TEST_F(TwoPlayersTest, SeeTheSameBattleAndWinTogether) {
    // Each case changes one thing about the line or the watching. Members that aren't named keep
    // their defaults, so the first case is a battle without any trouble.
    const struct {
        const char* name;
        SharedDatabase::Trouble trouble = {};
        int failures = 0;
        int halves = 0;
        bool isSlow = false;
    } cases[]{
        {.name = "over a good line"},
        {.name = "over a bad one",
         .trouble = {.lost = 20, .doubled = 20, .late = 20},
         .failures = 30},
        {.name = "though a turn comes half", .halves = 3},
        {.name = "however long they watch it", .isSlow = true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        TestRoom own;
        // Also what they say as they come may be lost.
        own.world.database.setTrouble(each.trouble);
        own.failures = each.failures;
        own.halves = each.halves;
        Player first(own, kFirst, 3000);
        Player second(own, kSecond, 3000);
        first.isSlow = second.isSlow = each.isSlow;
        tickUntil(first, second, [&] { return isPlaying(first); });
        // The state is set on the first phone alone, after the battle has begun, so the second one
        // can know of it only from what is handed over.
        AbnormalState& weakness = first.run.battle->field.status.state(StateKind::DefenseDown);
        weakness.turn = 5;
        weakness.coefficient = 1.5;
        // The count belongs to the fixture and would otherwise go on from the case before.
        turns = 0;
        winTogether(first, second);
        EXPECT_GT(turns, 3);
        // Shows that the half turns really came up: the battle must have used up all three.
        EXPECT_EQ(own.halves, 0);
    }
}

// With a health of 10 for each fighter and enemies who strike with 20 and 25, the parties cannot
// last.
TEST_F(TwoPlayersTest, LoseTogether) {
    Player first(room, kFirst, 10);
    Player second(room, kSecond, 10);
    fight(first, second);
    EXPECT_FALSE(first.run.logic->isCleared());
    EXPECT_FALSE(second.run.logic->isCleared());
    EXPECT_EQ(first.run.battle->field.status.teamHp, 0);
}

TEST_F(TwoPlayersTest, WhoComesBackPlaysHisTurnAnew) {
    Player first(room, kFirst, 3000);
    auto second = std::make_unique<Player>(room, kSecond, 3000);
    tickUntil(first, *second, [&] { return isIn(*second, DirectorState::PlayerTurnStart); });
    // Taken before he has acted. The two attacks that follow are missing from it, and the partner
    // must not keep them either.
    const BattleSave save(*second->run.battle);
    tickUntil(first, *second, [&] { return second->run.battle->taps.attackCount > 1; });
    // The new player is made before the assignment destroys the old one, so for a moment both are
    // there. The same holds wherever a Player is replaced like this.
    second = std::make_unique<Player>(room, kSecond, save);
    tickUntil(first, *second, [&] { return isPlaying(*second); });
    // He has not struck again yet, so equal health means that his lost attacks count on neither
    // phone.
    EXPECT_EQ(second->run.battle->field.enemies.at(0)->parameter.health,
              first.run.battle->field.enemies.at(0)->parameter.health);
    EXPECT_EQ(first.run.partner->returns(), 1);
    winTogether(first, *second);
}

// His way to the room may open only after he has learnt whose turn it is.
TEST_F(TwoPlayersTest, WhoComesBackHearsNothingOfWhatWasSaidBefore) {
    Player first(room, kFirst, 3000);
    auto second = std::make_unique<Player>(room, kSecond, 3000);
    tickUntil(first, *second, [&] { return isPlaying(*second); });
    const BattleSave save(*second->run.battle);
    first.run.partner->sendStamp(3);
    tickUntil(first, *second, [&] { return second->run.battle->taps.attackCount > 1; });
    // While the room is silent he gets back to his turn; only then can he hear what was said, and
    // the old stamp must not be taken for a new one.
    room.isSilent = true;
    second = std::make_unique<Player>(room, kSecond, save);
    second->isAwake = false;
    tickUntil(first, *second, [&] { return isPlaying(*second); });
    room.isSilent = false;
    // Before the chat on the screen takes them.
    const auto hears = [&] {
        bool isHeard = false;
        for (int i = 0; i < 100; ++i) {
            Clock::advance(kTick);
            first.tick();
            // The hub is updated by hand and its stamps are taken before tick(), which would go on
            // to the screen's chat. The right side of |= is always evaluated, so stamps are
            // emptied out in each round.
            second->run.partner->update();
            isHeard |= !second->run.partner->takeStamps().empty();
            second->tick();
        }
        return isHeard;
    };
    EXPECT_FALSE(hears());
    // A new stamp has to get through, or the silence above would prove nothing.
    first.run.partner->sendStamp(4);
    EXPECT_TRUE(hears());
}

TEST_F(TwoPlayersTest, ATurnCanBeGivenToThePartnerOnce) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    giveTurnAway(first, second);
    // A turn that was given to him can't be given back, and after he has played, the first one may
    // not skip again either.
    EXPECT_FALSE(second.run.partner->skipTurn());
    tickUntil(first, second, [&] { return isPlaying(first); });
    EXPECT_FALSE(first.run.partner->skipTurn());
}

// Whoever beats the wave hands over with the next one, and tells there, too, that nobody has
// skipped since.
TEST_F(TwoPlayersTest, ATurnCanBeGivenAgainInTheNextWave) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    giveTurnAway(first, second);
    tickUntil(first, second, [&] { return isPlaying(first); });
    // giveTurnAway() has left him asleep. With enemies at 1 health his next attacks win the wave.
    first.isAwake = true;
    first.run.battle->field.enemies.each([](Actor& enemy) { enemy.setHealth(1); });
    tickUntil(first, second,
              [&] { return isPlaying(second) && second.run.battle->progress.wave == 1; });
    EXPECT_TRUE(second.run.partner->turns().maySkip());
}

// The server hasn't heard of it when his game ends.
TEST_F(TwoPlayersTest, ATurnThatWasGivenStaysSoForWhoComesBack) {
    auto first = std::make_unique<Player>(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    first->isAwake = false;
    tickUntil(*first, second, [&] { return isPlaying(*first); });
    // So many failures keep the server from hearing of the skip, and what the phone itself has
    // kept is the only trace of it.
    room.failures = 100;
    forgetKeptBattle();
    first->run.isKept = true;
    ASSERT_TRUE(first->run.partner->skipTurn());
    first->run.logic->enter(DirectorState::CoopTurnStart);
    // Waits until the battle has been stored. The old entry was removed before, so whatever is
    // found was written after the skip.
    tickUntil(*first, second, isBattleKept);
    first = std::make_unique<Player>(room, kFirst, *loadKeptBattle());
    room.failures = 0;
    tickUntil(*first, second, [&] { return isPlaying(second); });
    EXPECT_FALSE(second.run.partner->skipTurn());
}

// The partner gets what the party has had, though it needs no more healing after the first.
TEST_F(TwoPlayersTest, ACaptainHealsBothCrewsAlike) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    first.isAwake = false;
    Battle& battle = *first.run.battle;
    tickUntil(first, second, [&] { return first.run.logic->mayPlayerAct(); });
    Actor& captain = *battle.field.captain();
    captain.parameter.isCoopFirstLeader = true;
    constexpr int kHeal = 4;
    const SkillCondition isHurt =
        condition(SkillConditionType::PartyHealth, {{"less_than", "0.5"}});
    // Recovery of 5000 with coefficients 1 and 2 gives the gifts of 5000 and 10,000 that are
    // expected below.
    captain.status.baseRecovery = 5000;
    captain.hasSkill = captain.skill.skillEnabled = true;
    captain.skill.effects = {{kHeal, "", Arguments(Arguments::Texts{{"coefficient", "1"}})},
                             {kHeal, "", Arguments(Arguments::Texts{{"coefficient", "2"}})}};
    // Both effects ask for a party below half its health. The first heal already lifts it above
    // that, yet the partner has to get both.
    captain.skill.conditions = {isHurt, isHurt};
    captain.skill.remainingTurns = 0;
    // What captains make of it is for his own crew.
    captain.leaderSkillEnabled = true;
    captain.leaderSkill.setEffects(
        {{75, "",
          Arguments(Arguments::Texts{{"replace_target_types", "[4]"},
                                     {"replace_effect", R"([{"type":5,"value":2}])"}})}});
    setUpPassives(battle);
    // With 1 health the condition holds as the skill is used.
    battle.field.status.teamHp = battle.field.status.conditionHp = 1;
    ASSERT_TRUE(first.run.taps->skill(captain));
    // A reference to the live list, so each later look sees what the battle holds at that time.
    const std::vector<SkillEffect>& gifts = battle.field.status.multiBattleSkillEffects;
    tickUntil(first, second, [&] { return !gifts.empty(); });
    ASSERT_EQ(gifts.size(), 2U);
    EXPECT_EQ(gifts[0].args.integer("value"), 5000);
    EXPECT_EQ(gifts[1].args.integer("value"), 10'000);
    // Another action of his takes none of it back.
    tickUntil(first, second, [&] { return first.run.logic->mayPlayerAct(); });
    playSkill(first.run, captain, SkillKind::CoopAction);
    tickUntil(first, second, [&] { return first.run.logic->mayPlayerAct(); });
    EXPECT_EQ(gifts.size(), 2U);
    // They also outlive the game that ends before the turn is handed over.
    Battle again;
    // Goes the whole way of a kept battle: saved, packed to text, unpacked and copied into a fresh
    // field.
    unpack<BattleSave>(pack(BattleSave(battle)))->memory.copyToAllies(again.field);
    EXPECT_EQ(again.field.status.multiBattleSkillEffects.size(), 2U);
}

// One effect may act once in a battle, whoever uses such a skill; the other waits for a movie that
// is tapped well, and there is none.
TEST_F(TwoPlayersTest, ACaptainGivesNothingThatHisSkillDoesNotDo) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    first.isAwake = false;
    Battle& battle = *first.run.battle;
    tickUntil(first, second, [&] { return first.run.logic->mayPlayerAct(); });
    Actor& captain = *battle.field.captain();
    captain.parameter.isCoopFirstLeader = true;
    captain.hasSkill = captain.skill.skillEnabled = true;
    captain.skill.skillId = 7;
    captain.skill.effects.assign(2, effect(5, {{"value", "100"}}));
    const SkillCondition once =
        condition(SkillConditionType::UsesTogether, {{"skill_ids", "[7]"}, {"count", "1"}});
    const SkillCondition taps =
        condition(SkillConditionType::MovieCombo, {{"greater_than_or_equal_to", "35"}});
    // The conditions belong to the effects by position: the first effect waits on the count of
    // uses, the second on the movie.
    captain.skill.conditions = {once, taps};
    // The first use gives one gift, as the once-only effect acts. In the second use it is spent
    // and the other still lacks its movie, so nothing is left to give.
    for (const size_t gifts : {1U, 0U}) {
        captain.skill.remainingTurns = 0;
        battle.field.status.teamHp = 1;
        ASSERT_TRUE(first.run.taps->skill(captain));
        // The skill has to be seen to begin before its end is waited for; right after the tap the
        // player might still count as free to act, and the second wait would be over at once.
        tickUntil(first, second, [&] { return !first.run.logic->mayPlayerAct(); });
        tickUntil(first, second, [&] { return first.run.logic->mayPlayerAct(); });
        EXPECT_EQ(battle.field.status.multiBattleSkillEffects.size(), gifts);
    }
}

// The next wave's enemies strike as they come.
TEST_F(TwoPlayersTest, WhoIsHealedByAWonTurnEntersTheNextWaveSo) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    // Only the second player's quest is changed, because he is the one who opens the next wave
    // with his own party.
    letBegin(second.run.battle->quest.waves[1].characters[0],
             effect(EffectType::FixedDamage, {{"value", "600"}, {"location", "all"}}));
    tickUntil(first, second, [&] { return isPlaying(first); });
    // The gift is put straight into the list that is handed over with the turn, without a skill.
    first.run.battle->field.status.multiBattleSkillEffects = {
        effect(EffectType::FixedHeal, {{"value", "1000"}})};
    first.run.battle->field.enemies.each([](Actor& enemy) { enemy.setHealth(1); });
    BattleField& field = second.run.battle->field;
    field.allies.at(0)->parameter.isCoopFirstLeader = true;
    field.status.teamHp = 100;
    // The health goes from 100 to 1100 by the gift of 1000, and then to 500 by the 600 of the
    // enemy's opening. This order matters: with the blow first, 100 health would not have
    // outlasted it.
    tickUntil(first, second, [&] { return field.status.teamHp != 100; });
    EXPECT_EQ(field.status.teamHp, 1100);
    EXPECT_FALSE(second.run.partner->replay().isShown()) << "he sees his own crew healed";
    tickUntil(first, second, [&] { return field.status.teamHp != 1100; });
    EXPECT_EQ(field.status.teamHp, 500);
}

// There is nobody left whom his captain could strike before.
TEST_F(TwoPlayersTest, AStateThatAWonTurnBringsIsAnsweredInTheNextWave) {
    Player first(room, kFirst, 3000);
    const std::string answers = captainWith(R"({"type":104,"abnormal_types":[1],
        "effects":"[{\"type\":2,\"value\":100,\"location\":\"all\"}]"})");
    Player second(room, kSecond, 3000, answers);
    // He must not attack, so that whatever the enemy loses comes from his captain's answer alone.
    second.isAwake = false;
    second.run.battle->field.allies.at(1)->parameter.isCoopFirstLeader = true;
    tickUntil(first, second, [&] { return isPlaying(first); });
    first.run.battle->field.status.multiBattleSkillEffects = {
        effect(EffectType::AttackUp, {{"coefficient", "2"}, {"turn", "9"}})};
    first.run.battle->field.enemies.each([](Actor& enemy) { enemy.setHealth(1); });
    tickUntil(first, second,
              [&] { return isPlaying(second) && second.run.battle->progress.wave == 1; });
    constexpr int kUntilHeHasAnswered = 5 * BattleRun::TICKS_PER_SECOND;
    tickUntil(first, second, [ticks = 0]() mutable { return ++ticks > kUntilHeHasAnswered; });
    // The enemy starts the wave with 900 and loses 100, so the answer has come exactly once, and
    // in the new wave.
    EXPECT_EQ(second.run.battle->field.enemies.at(0)->parameter.health, 800);
}

// Each phone opens the wave for itself, and an enemy before the one who calls draws for each of the
// crew.
TEST_F(TwoPlayersTest, MeetTheSameHelperWhoeverComesByChance) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    // With one ally fewer on this phone, the random blow draws a different number of times than on
    // the other. A helper taken from the same row of draws would then differ.
    second.run.battle->field.allies.set(1, nullptr);
    for (Player* const player : {&first, &second}) {
        QuestData& quest = player->run.battle->quest;
        std::vector<CharacterRecord>& enemies = quest.waves[0].characters;
        for (const uint64_t id : {201, 202, 203, 204, 205, 206}) {
            // The helpers are copied before the enemy gets his opening effect, so they come
            // without one.
            quest.enemyHelpers.characters.push_back(enemies[0]);
            quest.enemyHelpers.characters.back().userCharacterId = id;
        }
        letBegin(enemies[0], effect(EffectType::RandomBlow, {{"positions", "[2,1,1,2,2,2]"}}));
        letBegin(enemies[1],
                 effect(EffectType::CallRandomHelp,
                        {{"help_id", "[201,202,203,204,205,206]"}, {"positions", "[2,1]"}}));
    }
    tickUntil(first, second,
              [&] { return isPlaying(first) && isIn(second, DirectorState::CoopPartnerTurn); });
    const auto helper = [](const Player& player) {
        const Actor* const called = player.run.battle->field.enemies.find(
            [](const Actor& enemy) { return enemy.status.wasCalled; });
        return called ? called->parameter.userCharacterId : 0;
    };
    // Makes sure that somebody was called at all, since two phones without a helper would agree as
    // well.
    EXPECT_NE(helper(first), 0U);
    EXPECT_EQ(helper(first), helper(second));
}

// A skill has felled an enemy, and the turn is given away before he lies.
TEST_F(TwoPlayersTest, GoOnAfterATurnThatWasGivenAwayWhileAnEnemyFell) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    first.isAwake = false;
    tickUntil(first, second, [&] { return first.run.logic->mayPlayerAct(); });
    Actor& enemy = *first.run.battle->field.enemies.at(0);
    Outcome outcome;
    // More than the enemy's 900, so he is beaten at once; he is then left in the middle of
    // falling.
    hurt(*first.run.battle, {.target = &enemy, .amount = 9999, .kind = DamageKind::Skill}, outcome);
    fellTheBeaten(first.run, nullptr, true);
    ASSERT_EQ(enemy.status.actionState, ActionState::Dying);
    ASSERT_TRUE(first.run.partner->skipTurn());
    first.run.logic->enter(DirectorState::CoopTurnStart);
    first.isAwake = true;
    winTogether(first, second);
}

// He is struck down behind the enemies' attacks, and acts and falls in the other one's turn.
TEST_F(TwoPlayersTest, GetTheSameForAnEnemyWithALastAct) {
    const std::string speaksLast =
        R"("behaviors":[{"trigger":{"type":4},"count":1,"acts":[{"behavior_type":1}]}],)";
    Player first(room, kFirst, 3000, "", speaksLast);
    Player second(room, kSecond, 3000, "", speaksLast);
    // At this point the enemies' attacks lie behind the first player, so the last act can't be
    // played before the turn goes over.
    tickUntil(first, second, [&] { return isIn(first, DirectorState::AttacksEnd); });
    for (Player* const player : {&first, &second}) {
        Battle& battle = *player->run.battle;
        // Both phones get the same ranking and the same reward for enemy 111, so that each can
        // count for itself.
        FellowRank& rank = battle.quest.fellowRanks.emplace_back();
        rank.rankingType = FellowRank::Type::ListedEnemies;
        rank.enemyIds = {111};
        battle.field.enemies.at(0)->money = 5;
        battle.field.enemies.at(0)->parameter.exp = 7;
    }
    Actor& enemy = *first.run.battle->field.enemies.at(0);
    enemy.setHealth(0);
    fellTheBeaten(first.run, nullptr, true);
    ASSERT_EQ(enemy.status.actionState, ActionState::DyingActs);
    // The second one sleeps until his turn has come, then plays it, and the results are compared
    // once it is the first one's turn again.
    second.isAwake = false;
    tickUntil(first, second, [&] { return isPlaying(second); });
    second.isAwake = true;
    tickUntil(first, second, [&] { return isPlaying(first); });
    for (const Player* const player : {&first, &second}) {
        const Battle& battle = *player->run.battle;
        EXPECT_EQ(battle.progress.money, 5) << player->id;
        EXPECT_EQ(battle.progress.experience, 7) << player->id;
        // One defeat, counted once on each phone, though both see him fall. The 900 is his whole
        // health at the start.
        EXPECT_EQ(battle.quest.result.defeatCount, 1) << player->id;
        EXPECT_EQ(battle.quest.fellowRanks[0].listedEnemyDamage, 900) << player->id;
    }
}

// He is called and falls in the turn that wins the wave, and never stands on the other phone.
TEST_F(TwoPlayersTest, GetTheSameForAHelperOfABeatenWave) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    tickUntil(first, second, [&] { return isPlaying(first); });
    Battle& battle = *first.run.battle;
    CharacterRecord helper = battle.quest.waves[0].characters[0];
    helper.userCharacterId = 201;
    helper.column = 2;
    helper.money = 5;
    helper.exp = 7;
    // He is added on the first phone alone; the second one can only be told of him.
    states::addEnemies(first.run, {helper});
    // Only the helper carries money, which picks him out: he drops to 0 and falls at once, while
    // the others keep 1 health for the attacks that win the wave.
    battle.field.enemies.each([](Actor& enemy) { enemy.setHealth(enemy.money > 0 ? 0 : 1); });
    fellTheBeaten(first.run, nullptr, true);
    tickUntil(first, second,
              [&] { return isPlaying(second) && second.run.battle->progress.wave == 1; });
    for (const Player* const player : {&first, &second}) {
        EXPECT_EQ(player->run.battle->progress.money, 5) << player->id;
        EXPECT_EQ(player->run.battle->progress.experience, 7) << player->id;
    }
}

TEST_F(TwoPlayersTest, WhoHasWonAWaveSeesTheNextOneWhole) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    tickUntil(first, second, [&] { return isPlaying(first); });
    first.run.battle->field.enemies.each([](Actor& enemy) { enemy.setHealth(1); });
    // Asleep, he leaves his crew as it entered the wave, so the picture on the other phone has
    // time to catch up.
    second.isAwake = false;
    tickUntil(first, second,
              [&] { return isPlaying(second) && second.run.battle->progress.wave == 1; });
    constexpr int kUntilAllIsSeen = 10 * BattleRun::TICKS_PER_SECOND;
    tickUntil(first, second, [ticks = 0]() mutable { return ++ticks > kUntilAllIsSeen; });
    EXPECT_EQ(wronglyShown(first.run.battle->partner, second.run.battle->field), "");
}

TEST_F(TwoPlayersTest, WhatACaptainDoesByHimselfWaitsForHisTurn) {
    constexpr int kStrikesFirst = 72;
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    Actor& captain = *second.run.battle->field.captain();
    captain.leaderSkillEnabled = true;
    captain.leaderSkill.setEffects(
        {{kStrikesFirst, "", Arguments(Arguments::Texts{{"coefficient", "0.2"}})}});
    // The captain's skill was changed after the battle had been set up, so the passives have to be
    // set up again.
    setUpPassives(*second.run.battle);
    const auto health = [](const Player& player) {
        return player.run.battle->field.enemies.at(0)->parameter.health;
    };
    tickUntil(first, second, [&] { return isIn(second, DirectorState::CoopPartnerTurn); });
    // While he waits for his partner, his captain's strike hasn't happened yet, and the enemy
    // still has all of his 900.
    EXPECT_EQ(health(second), 900);
    tickUntil(first, second, [&] { return isPlaying(second); });
    EXPECT_GT(health(first), 0);
    // At the start of his turn the strike has landed on his own phone but hasn't reached the
    // partner's.
    EXPECT_LT(health(second), health(first));
}

// Whether the partner has played meanwhile or not, what a captain does as the battle opens is still
// to come.
TEST_F(TwoPlayersTest, WhoComesBackBeforeHisFirstTurnLosesNothingOfTheOpening) {
    for (const int64_t id : {kFirst, kSecond}) {
        TestRoom own;
        const auto make = [&](int64_t each) {
            return std::make_unique<Player>(own, each, 3000, each == id ? kStrikesAtOnce : "");
        };
        std::unique_ptr<Player> players[]{make(kFirst), make(kSecond)};
        // The comparison serves as an index, 0 for the first and 1 for the second. Being a
        // reference, it lets the new player below take the old one's place in the array.
        auto& player = players[id == kSecond];
        BattleSave save(*player->run.battle);
        // As it was set up.
        save.quest.workState = {};
        // The first one never attacks, so a loss of health in his case can come only from the
        // captain's strike.
        players[0]->isAwake = false;
        tickUntil(*players[0], *players[1], [&] { return isPlaying(*player); });
        player = std::make_unique<Player>(own, id, save);
        tickUntil(*players[0], *players[1], [&] { return isPlaying(*player); });
        EXPECT_LT(player->run.battle->field.enemies.at(0)->parameter.health, 900) << id;
    }
}

// The enemies' opening is over, and his first turn has begun.
TEST_F(TwoPlayersTest, WhoComesBackToHisFirstTurnFindsTheOpeningAsItWas) {
    const std::string opens = R"("behaviors":[{"trigger":{"type":1},"count":1,"acts":[
        {"behavior_type":2,"effects":[{"type":2,"value":100,"location":"all"}]}]}],)";
    auto first = std::make_unique<Player>(room, kFirst, 3000, std::string(), opens);
    Player second(room, kSecond, 3000, std::string(), opens);
    first->isAwake = false;
    forgetKeptBattle();
    first->run.isKept = true;
    tickUntil(*first, second, [&] { return isPlaying(*first); });
    const auto& party = first->run.battle->field.status;
    // The opening must have hurt the party, or equal health below would prove nothing.
    ASSERT_LT(party.teamHp, party.totalMaxHp);
    // Copied out, because party refers into a Player who is gone once first is replaced.
    const int64_t health = party.teamHp;
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    first = std::make_unique<Player>(room, kFirst, *save);
    tickUntil(*first, second, [&] { return isPlaying(*first); });
    // A second opening on return would cost the party its health again.
    EXPECT_EQ(first->run.battle->field.status.teamHp, health);
}

TEST_F(TwoPlayersTest, LoseTogetherAlsoBetweenWaves) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    // The party falls after the wave is won but before the next one starts.
    tickUntil(first, second, [&] { return isIn(first, DirectorState::WaveEndWait); });
    first.run.battle->field.status.teamHp = 0;
    fight(first, second);
    EXPECT_FALSE(first.run.logic->isCleared());
    EXPECT_FALSE(second.run.logic->isCleared());
    EXPECT_EQ(second.run.battle->field.status.teamHp, 0);
}

// The server hasn't heard of the wave that he has won when his game ends.
TEST_F(TwoPlayersTest, LoseTogetherThoughOneLeavesAsHisPartyFallsInANewWave) {
    auto first = std::make_unique<Player>(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    tickUntil(*first, second, [&] { return isPlaying(*first); });
    first->run.battle->field.enemies.each([](Actor& enemy) { enemy.setHealth(1); });
    // He has entered the second wave, but his turn is still about to be handed over, so the server
    // knows nothing of it yet.
    tickUntil(*first, second, [&] {
        return first->run.battle->progress.wave == 1 && isIn(*first, DirectorState::CoopTurnStart);
    });
    room.failures = 100;
    forgetKeptBattle();
    first->run.isKept = true;
    first->run.battle->field.status.teamHp = 0;
    tickUntil(*first, second, isBattleKept);
    first = std::make_unique<Player>(room, kFirst, *loadKeptBattle());
    // The server answers again once he is back, and the partner must then learn of both the wave
    // and the fall.
    room.failures = 0;
    fight(*first, second);
    EXPECT_EQ(second.run.battle->field.status.teamHp, 0);
}

// The other one has turns left, as his party was paid for.
TEST_F(TwoPlayersTest, LoseTogetherWhenTheTurnsOfOneHaveRunOut) {
    for (const bool areEnemiesLeft : {true, false}) {
        SCOPED_TRACE(areEnemiesLeft);
        TestRoom own;
        Player first(own, kFirst, 3000);
        Player second(own, kSecond, 3000);
        for (Player* const player : {&first, &second}) {
            player->run.battle->quest.turnLimit = 1;
            player->run.battle->quest.waves.resize(1);
        }
        tickUntil(first, second, [&] { return isPlaying(second); });
        // Gives the second one his turns back, so that only the first one has run out.
        second.run.battle->progress.turnsSinceContinue = 0;
        tickUntil(first, second, [&] { return isIn(first, DirectorState::PlayerTurnStart); });
        if (!areEnemiesLeft) {
            // By skills, before his turn.
            first.run.battle->field.enemies.each([](Actor& enemy) {
                enemy.setHealth(0);
                enemy.status.actionState = ActionState::Dead;
            });
        }
        fight(first, second);
        EXPECT_FALSE(first.run.logic->isCleared());
        EXPECT_FALSE(second.run.logic->isCleared());
        EXPECT_EQ(second.run.battle->field.status.teamHp, 0);
    }
}

// His partner has lost by them, too.
TEST_F(TwoPlayersTest, WhoComesBackToTurnsThatHaveRunOutCannotPay) {
    auto first = std::make_unique<Player>(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    first->run.battle->quest.turnLimit = 1;
    tickUntil(*first, second, [&] { return isIn(*first, DirectorState::QuestEnd); });
    forgetKeptBattle();
    first->run.isKept = true;
    // Kept only after the end was reached, so the stored battle is one that has already been lost
    // by its turns.
    tickUntil(*first, second, isBattleKept);
    first = std::make_unique<Player>(room, kFirst, *loadKeptBattle());
    tickUntil(*first, second, [&] { return isIn(*first, DirectorState::QuestEnd); });
    EXPECT_FALSE(mayPayToGoOn(*first->run.battle));
}

// His partner doesn't hear of a fall that has been paid for.
TEST_F(TwoPlayersTest, WhoPaysForHisPartyFightsOnWithHisPartner) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    tickUntil(first, second, [&] { return isPlaying(first); });
    tickUntil(first, second, [&] { return isIn(first, DirectorState::EnemyTurn); });
    // With a player present, the fall stops at the question whether to pay. Nothing may be on its
    // way to the partner while it is open.
    first.run.hasPlayer = true;
    first.run.battle->field.status.teamHp = 0;
    tickUntil(first, second, [&] { return isIn(first, DirectorState::QuestEnd); });
    EXPECT_FALSE(first.run.partner->isSending());
    first.run.hasPlayer = false;
    // The party is revived, and from here on the battle has to end like one without a fall.
    first.run.events->send(Revival{Revival::Way::Anew});
    winTogether(first, second);
}

// Much of what he has done is still on its way when he falls and leaves.
TEST_F(TwoPlayersTest, WhoFallsAndHurriesAwayTellsHisPartner) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    tickUntil(first, second, [&] { return isPlaying(first); });
    tickUntil(first, second, [&] { return isIn(first, DirectorState::EnemyTurn); });
    // A hundred extra entries fill the way to the partner, so the news of the fall has to wait
    // behind them or be sent in time.
    for (int entry = 0; entry < 100; ++entry) {
        tellPartner(first.run, {.kind = LogKind::CurrentCount});
    }
    first.run.battle->field.status.teamHp = 0;
    fight(first, second);
    EXPECT_EQ(second.run.battle->field.status.teamHp, 0);
}

// The ground is the same for both.
TEST_F(TwoPlayersTest, WhoFollowsIntoAWaveFindsTheGroundOfThePartner) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    // One ground lasts for 1 turn and the other for 9. If each phone went on counting its own,
    // they would disagree by the next wave.
    first.run.battle->field.territories = {{.turn = 1}};
    second.run.battle->field.territories = {{.turn = 9}};
    const auto isInWave = [](const Player& player) {
        return player.run.battle->progress.wave == 1 &&
               isIn(player, DirectorState::CoopPartnerTurn);
    };
    tickUntil(first, second, [&] { return isInWave(first) && isInWave(second); });
    EXPECT_EQ(first.run.battle->field.territories.size(),
              second.run.battle->field.territories.size());
}

TEST_F(TwoPlayersTest, WhoLoadsForLongHasHisWholeTimeAllTheSame) {
    Player waiting(room, kSecond, 3000);
    TestLink loading(room, kFirst);
    const TurnClocks& clocks = waiting.run.partner->clocks();
    // Speaks for a partner who has no battle of his own, and lets the time pass in ticks. The
    // alert is checked on each of them, so it may not come up even for a moment.
    const auto say = [&](const std::string& text, int seconds) {
        loading.post({.text = text});
        for (int tick = 0; tick < seconds * BattleRun::TICKS_PER_SECOND; ++tick) {
            Clock::advance(kTick);
            waiting.tick();
            ASSERT_FALSE(clocks.isAlertDue()) << text;
        }
    };
    // Ten steps of 15 seconds make 150 seconds of loading.
    for (int percent = 10; percent <= 100; percent += 10) {
        say("GameLoad," + std::to_string(percent), 15);
    }
    // Loading has used up some of the partner's time. His start must give him the whole of it
    // again, so 2 seconds later less than 5 are gone.
    EXPECT_LT(clocks.partnersLeft(), TurnClocks::TURN - 10);
    say("GameStart", 2);
    EXPECT_GT(clocks.partnersLeft(), TurnClocks::TURN - 5);
}

TEST_F(TwoPlayersTest, WhoIsLeftAloneGetsOut) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    tickUntil(first, second, [&] { return isPlaying(second); });
    room.rooms().close(room.id);
    tickUntil(first, second,
              [&] { return first.run.logic->isOver() && second.run.logic->isOver(); });
    EXPECT_FALSE(first.run.logic->isCleared());
}

// Whoever plays last fells the enemies; his partner has left the room before he could be told, or
// leaves it afterwards.
TEST_F(TwoPlayersTest, AVictoryOutlastsARestartWithoutThePartner) {
    for (const bool hasLeftBefore : {true, false}) {
        SCOPED_TRACE(hasLeftBefore);
        forgetKeptBattle();
        // Each round needs a fresh room, because the one before has been closed.
        room.id += 1;
        room.path = "posts/" + std::to_string(room.id);
        Player first(room, kFirst, 3000);
        Player second(room, kSecond, 3000);
        // Nobody knows yet who will win, so both are kept at first; once it is known the other one
        // stops, and the store holds the winner's battle.
        first.run.isKept = second.run.isKept = true;
        const auto hasWon = [](const Player& player) {
            return isIn(player, DirectorState::LastWaveCleared);
        };
        tickUntil(first, second, [&] { return hasWon(first) || hasWon(second); });
        Player& winner = hasWon(first) ? first : second;
        (&winner == &first ? second : first).run.isKept = false;
        if (hasLeftBefore) {
            room.rooms().close(room.id);
        }
        tickUntil(first, second, [&] { return !winner.run.partner->isSending(); });
        room.rooms().close(room.id);
        Player again(room, winner.id, *loadKeptBattle());
        // Passing him twice is how a lone player is run by tickUntil().
        tickUntil(again, again, [&] { return again.run.logic->isOver(); });
        EXPECT_TRUE(again.run.logic->isCleared());
    }
}

// Behind the enemies' attacks a captain's revenge may win for a party that has fallen.
TEST_F(TwoPlayersTest, BothWinWithTheLastBreathOfOne) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    Player* winner = nullptr;
    tickUntil(first, second, [&] {
        for (Player* const player : {&first, &second}) {
            if (isIn(*player, DirectorState::LastWaveCleared)) {
                winner = player;
            }
        }
        return winner;
    });
    // The fall is put in after the last wave has been cleared, when the victory must already
    // stand.
    winner->run.battle->field.status.teamHp = 0;
    winner->run.isKept = true;
    winTogether(first, second);
    Player again(room, winner->id, *loadKeptBattle());
    tickUntil(again, again, [&] { return again.run.logic->isOver(); });
    EXPECT_TRUE(again.run.logic->isCleared()) << "also after a restart";
}

TEST_F(TwoPlayersTest, LoseTogetherWhenTheLastEnemyTakesOneAlong) {
    const std::string strikesBack =
        R"("dying_effects":[{"type":2,"location":"all","value":100000}],)";
    // Run once with each player's battle kept, so that a restart is tried from both sides.
    for (const int64_t id : {kFirst, kSecond}) {
        SCOPED_TRACE(id);
        TestRoom own;
        Player first(own, kFirst, 3000, "", strikesBack);
        Player second(own, kSecond, 3000, "", strikesBack);
        for (Player* const player : {&first, &second}) {
            // With a single enemy in a single wave, the blow that wins the battle is also the one
            // that sets off his dying effect.
            std::vector<Wave>& waves = player->run.battle->quest.waves;
            waves.resize(1);
            waves[0].characters.resize(1);
            player->run.isKept = player->id == id;
        }
        forgetKeptBattle();
        fight(first, second);
        EXPECT_FALSE(first.run.logic->isCleared());
        EXPECT_FALSE(second.run.logic->isCleared());
        Player again(own, id, *loadKeptBattle());
        tickUntil(again, again, [&] { return again.run.logic->isOver(); });
        EXPECT_FALSE(again.run.logic->isCleared()) << "also after a restart";
    }
}

// He was away while his partner played, and sees the whole turn once he is back.
TEST_F(TwoPlayersTest, WhoComesBackToAFinishedTurnWaitsForNobody) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    tickUntil(first, second,
              [&] { return isPlaying(first) && isIn(second, DirectorState::CoopPartnerTurn); });
    // Only the first one is ticked here; the second stands still as if his game were away, while
    // the turn is played and sent.
    tickUntil(first, first, [&] {
        return isIn(first, DirectorState::CoopPartnerTurn) && !first.run.partner->isSending();
    });
    // Adds 150 seconds at once, during which nobody was there to tick.
    Clock::advance(150'000'000);
    // Also stops at the question about the missing partner, so a wrong result shows at once and
    // not after the full limit of ticks.
    tickUntil(first, second,
              [&] { return isPlaying(second) || isIn(second, DirectorState::CoopPartnerRetire); });
    EXPECT_TRUE(isPlaying(second));
}

// He has the whole turn already as he puts the game aside, and hasn't seen it to its end.
TEST_F(TwoPlayersTest, WhoComesBackAmidAFinishedTurnWaitsForNobody) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    tickUntil(first, second,
              [&] { return isPlaying(first) && isIn(second, DirectorState::CoopPartnerTurn); });
    // Holding this wait keeps his replay from reaching its end until reset() lets it go on.
    Waits::Hold sight = second.run.waits->hold(Wait::Skill);
    tickUntil(first, second, [&] {
        return isIn(first, DirectorState::CoopPartnerTurn) && !first.run.partner->isSending();
    });
    constexpr int kUntilItHasCome = 10 * BattleRun::TICKS_PER_SECOND;
    tickUntil(first, second, [ticks = 0]() mutable { return ++ticks > kUntilItHasCome; });
    Clock::advance(170'000'000);
    // The hub is told of his return while the replay is still held up, which is the moment this
    // test is about.
    second.run.partner->reportReturn();
    tickUntil(first, second, [ticks = 0]() mutable { return ++ticks > kUntilItHasCome; });
    sight.reset();
    tickUntil(first, second,
              [&] { return isPlaying(second) || isIn(second, DirectorState::CoopPartnerRetire); });
    EXPECT_TRUE(isPlaying(second));
}

// The answer to it gets lost, and the partner has found it by himself and played on.
TEST_F(TwoPlayersTest, ATurnThatHasArrivedIsNotSentAgain) {
    // The room holds back the answer to the first turn that is sent, so the first player doesn't
    // know that it has arrived.
    room.keepsNextAnswer = true;
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    tickUntil(first, second, [&] { return isPlaying(second); });
    ASSERT_TRUE(room.keptAnswer);
    tickUntil(first, second, [&] {
        return isIn(second, DirectorState::CoopPartnerTurn) && !second.run.partner->isSending();
    });
    // A copy of what the second one had when he handed over, as the first one must arrive at just
    // that.
    const std::string enemies = second.enemies();
    room.unreadable = 1;
    // The answer is taken out of the room before it is called. It comes as a failure, though the
    // turn had arrived long ago.
    std::exchange(room.keptAnswer, nullptr)(PartnerLink::End::Failed, {});
    tickUntil(first, second, [&] { return isIn(first, DirectorState::PlayerTurnStart); });
    EXPECT_EQ(first.enemies(), enemies);
    winTogether(first, second);
}

// Something plays on and on here, and the partner says nothing any more.
TEST_F(TwoPlayersTest, WhoWatchesForEverIsAskedAllTheSame) {
    Player first(room, kFirst, 3000);
    Player second(room, kSecond, 3000);
    first.isAwake = false;
    tickUntil(first, second, [&] { return isIn(second, DirectorState::CoopPartnerTurn); });
    // Lives to the end of the test, so the second player's wait is never released.
    const Waits::Hold forEver = second.run.waits->hold(Wait::Skill);
    tickUntil(first, second, [&] { return isIn(second, DirectorState::CoopPartnerRetire); });
}

TEST_F(TwoPlayersTest, WhoComesBackToATurnThatStaysHalfGetsOut) {
    Player first(room, kFirst, 3000);
    auto second = std::make_unique<Player>(room, kSecond, 3000);
    tickUntil(first, *second, [&] { return isPlaying(*second); });
    const BattleSave save(*second->run.battle);
    // Far more halves than he will ask for, so the turn doesn't become whole while he tries.
    room.halves = 1000;
    second = std::make_unique<Player>(room, kSecond, save);
    tickUntil(first, *second, [&] { return second->run.logic->isOver(); });
    EXPECT_FALSE(second->run.logic->isCleared());
}

}  // namespace
}  // namespace Quest
