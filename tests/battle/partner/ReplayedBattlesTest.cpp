/*
 * Checks that a partner who gets nothing but the battle log ends each turn with the crew the
 * player really has. A Spectator is hooked into a RandomBattle; as a turn begins he saves the
 * battle and resumes it in a run of his own, and every log entry after that is packed, read back
 * and added to that run's replay. When the turn is over he plays the replay to its end and
 * compares the two crews. His counters let the tests insist that turns were compared and that
 * endured blows and barriers turned up in the log.
 */
#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerField.h"
#include "battle/partner/PartnerHub.h"
#include "battle/run/BattleRun.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/RandomBattle.h"
#include "tests/kit/SharedTurns.h"
#include "tests/kit/TestLink.h"

namespace Quest {
namespace {

// The partner of a battle: he begins each turn with the same battle, sees nothing of it but the
// log, and must end with the same enemies.
class Spectator : public BattleWatcher {
public:
    // The fought battle speaks as member 1 of the room, the copy made in follow() as member 2. The
    // recorder's callback keeps a pointer to this object, so a Spectator has to outlive the battle
    // he watches; the tests declare him before the RandomBattle for that.
    void begin(BattleRun& run) override {
        run.partner = std::make_unique<PartnerHub>(run, 1, std::make_unique<TestLink>(m_room, 1));
        run.partner->recorder().sendTo([this](const LogEntry& entry) {
            // As it travels.
            const std::string text = packEntry(entry);
            // Hit effects are read by the reader for whole entries, all other kinds by the one for
            // short entries. A failed read ends just this callback, since ASSERT_TRUE returns from
            // the lambda alone.
            const auto read =
                entry.kind == LogKind::HitEffect ? readWholeEntry(text) : readShortEntry(text);
            ASSERT_TRUE(read) << static_cast<int>(entry.kind);
            endured += read->isGuts;
            // This counts barriers that have blows listed, not the blows: a barrier with three of
            // them adds 1.
            for (const auto& [place, barrier] : read->barriers) {
                blowsToBarriers += !barrier.blows.empty();
            }
            // Between turns there is no copy to feed, so such an entry is read and counted but not
            // replayed.
            if (m_own) {
                m_own->partner->replay().add(*read);
            }
        });
    }

    void tick(BattleRun& run) override {
        const DirectorState state = run.logic->state();
        const bool isTurnOver =
            state == DirectorState::PlayerTurnStart || state == DirectorState::WaveEndWait ||
            state == DirectorState::LastWaveCleared || state == DirectorState::QuestEnd;
        // The finished turn has to be compared before the block below may start the next one,
        // because follow() replaces m_own. Both can happen in the same tick when the state is
        // PlayerTurnStart.
        if (m_own) {
            if (isTurnOver) {
                compare(run);
                m_own.reset();
            }
        }
        // PlayerTurnStart may last for several ticks. The exchange stores the current turn and
        // yields the one seen before, so a turn is followed once; it is reached only while the
        // party still has health.
        if (state == DirectorState::PlayerTurnStart && run.battle->field.status.teamHp > 0 &&
            std::exchange(m_turn, run.battle->progress.battleTurns) !=
                run.battle->progress.battleTurns) {
            run.partner->recorder().begin();
            follow(run);
        }
    }

    int turns = 0;
    // What the log has told of.
    int endured = 0;
    int blowsToBarriers = 0;

private:
    // Builds the partner's view from a save of the running battle. The fought crew is given to him
    // as his partner's deck, so addPartnersCrew() puts it on the side that compare() looks at.
    void follow(const BattleRun& run) {
        const BattleSave save(*run.battle);
        m_own = std::make_unique<BattleRun>();
        resumeBattle(*m_own->battle, save);
        m_own->battle->quest.multiBattleData.partnerDeck = save.quest.allyDeck;
        m_own->resumed = std::make_unique<BattleSave>(save);
        m_own->logic->start();
        // The resumed run is ticked until it has let go of its save, at most 5000 times. Only then
        // does it get its hub and the partner's crew.
        for (int i = 0; i < 5000 && m_own->resumed; ++i) {
            m_own->tick();
        }
        m_own->partner =
            std::make_unique<PartnerHub>(*m_own, 2, std::make_unique<TestLink>(m_room, 2));
        addPartnersCrew(*m_own->battle);
        m_own->partner->replay().begin();
    }

    void compare(const BattleRun& run) {
        ++turns;
        Replay& replay = m_own->partner->replay();
        int ticks = 0;
        // The limit turns a replay that never ends into a failure instead of a test that hangs.
        for (; ticks < 20000 && !replay.isDone(); ++ticks) {
            m_own->tick();
            replay.tick();
        }
        ASSERT_TRUE(replay.isDone()) << "stands still in turn " << m_turn;
        const Battle& battle = *run.battle;
        const Battle& seen = *m_own->battle;
        EXPECT_EQ(wronglyShown(seen.partner, battle.field), "") << "after turn " << m_turn;
        battle.field.allies.each([&](const Actor& ally) {
            const Actor* const copy = seen.partner.allies.at(ally.originalSlotIndex);
            ASSERT_TRUE(copy);
            EXPECT_EQ(copy->isBlownAway(), ally.isBlownAway())
                << "ally " << ally.originalSlotIndex << " after turn " << m_turn;
            // One figure may stand for all.
            const bool isShown = !battle.field.isCombined() && !battle.field.status.fortressActive;
            EXPECT_TRUE(!isShown || (copy->transform.x == ally.transform.x &&
                                     copy->transform.y == ally.transform.y))
                << "ally " << ally.originalSlotIndex << " at " << copy->transform.x << ", "
                << copy->transform.y << " in place of " << ally.transform.x << ", "
                << ally.transform.y << " after turn " << m_turn;
        });
    }

    TestRoom m_room;
    std::unique_ptr<BattleRun> m_own;
    // No turn has this number, so the first one counts as new.
    int m_turn = -1;
};

TEST(ReplayedBattles, EndTurnByTurnAsTheyWereFought) {
    const PlayerDatabase player;
    int turns = 0;
    // In the last one somebody has changed when a combined party falls apart.
    for (const uint32_t seed : {1, 2, 3, 4, 5, 6, 7, 8, 83}) {
        SCOPED_TRACE(seed);
        Spectator partner;
        const RandomBattle battle(seed, {}, 0, &partner);
        EXPECT_EQ(battle.fault, "");
        turns += partner.turns;
        if (HasFailure()) {
            break;
        }
    }
    EXPECT_GT(turns, 15);
}

// Two waves of enemies who can't be felled at once, each behind another kind of barrier.
std::string guardedEnemies() {
    std::string wave;
    // Kinds run from 3 down to 0, giving unique ids 13, 12, 11 and 10 in rows 1, 3, 2 and 1. Only
    // the first goes without a leading comma. Kind 3 gets a count of 900, the others 2.
    for (int kind = 3; kind >= 0; --kind) {
        const std::string number = std::to_string(kind);
        wave += (kind < 3 ? "," : "") + (R"({"unique_id":1)" + number) + R"(,"character_id":1)" +
                number + R"(,"column":1,"row":)" + std::to_string(kind % 3 + 1) +
                R"(,"x":230,"y":260,"attribute":1,"character_type":1,"health":3000,"scale":1,)"
                R"("attack_damage":90,"movement_speed":20,"ai":{"attack_interval":2,"start_at":1},)"
                R"("initial_ability":{"effects":[{"type":41,"turn":3,"value":1},{"type":81,)"
                R"("turn":3,"tap_timing":1,"slots":[1,2,3],"barrier_type":)" +
                number + R"(,"count":)" + (kind == 3 ? "900" : "2") + "}]}}";
    }
    return R"({"enemies":[{"characters":[)" + wave + R"(]},{"characters":[)" + wave + "]}]}";
}

TEST(ReplayedBattles, TellAlsoWhatProtectsEnemies) {
    const PlayerDatabase player;
    int endured = 0;
    int blowsToBarriers = 0;
    for (uint32_t seed = 1; seed <= 4 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Spectator partner;
        const RandomBattle battle(seed, guardedEnemies(), 0, &partner);
        EXPECT_EQ(battle.fault, "");
        endured += partner.endured;
        blowsToBarriers += partner.blowsToBarriers;
    }
    EXPECT_GT(endured, 0);
    EXPECT_GT(blowsToBarriers, 0);
}

}  // namespace
}  // namespace Quest
