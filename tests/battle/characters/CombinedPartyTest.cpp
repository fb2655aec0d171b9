/*
 * Joins a party of six into one figure for a turn and checks who is seen, who strikes and how the
 * figure comes apart again. The fixture opens a battle with six allies and two enemies, and the
 * captain's action changes the battle data and fills an outcome. That outcome is either shown by
 * the battle's logic or told to a recorder, whose entries a replay plays on the partner's crew.
 * What is seen is asked of the screen elements, so the game has to run for a while between an
 * outcome and its check.
 */
#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/LogRecorder.h"
#include "battle/partner/PartnerField.h"
#include "battle/partner/replay/Replay.h"
#include "battle/passives/Bonuses.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/Combination.h"
#include "tests/battle/BattleScreen.h"

namespace Quest {
namespace {

class CombinedPartyTest : public BattleScreen {
protected:
    CombinedPartyTest() {
        std::string allies;
        for (int i = 0; i < Party::PLACES; ++i) {
            // Three stand in front and three behind: place 1 gives fighter(2, 1, 2, 90), place 5
            // gives fighter(6, 2, 3, 40). The last number is the x that later checks rely on.
            allies += (i ? "," : "") + fighter(i + 1, i / 3 + 1, i % 3 + 1, 90 - i / 3 * 50);
        }
        open(R"({"user_quest_id":1,"background":{"file_list":["sample_battle_sea.ssd"]},)"
             R"("sounds":{"normal":"","boss":""},"allies":[)" +
             allies + R"(],"enemies":[{"wave":1,"characters":[)" + fighter(11, 1, 1, 230) + "," +
             fighter(12, 1, 2, 250) + "]}]}");
    }
    // The captain's swipe makes one figure of all for a turn. It strikes in two ways.
    Outcome combineAll() {
        Actor& captain = ally(0);
        captain.leaderSkillEnabled = true;
        // Each character type has an effect of its own in the list, so two types need two entries.
        // One turn of combination is what lets a single countdown end it.
        captain.leaderSkill.setEffects(
            {{static_cast<int>(CaptainEffect::Combine), "",
              Arguments(Arguments::Texts{{"combine_turn", "1"},
                                         {"cooling_turn", "1"},
                                         {"character_types", "[1,2]"},
                                         {"effects", R"([{"type":1},{"type":1}])"}})}});
        // The skill came in after the battle was opened, so the passives are set up anew before
        // the captain acts.
        setUpPassives(battle());
        Outcome outcome;
        takeCaptainActions(battle(), captain, outcome);
        return outcome;
    }
    int seen() { return seenOf(battle().field.allies); }
    int seenOf(const Party& party) {
        return party.count(
            [this](const Actor& each) { return run().elements->character(each)->isSeen(); });
    }
    // Taps the screen at the chip itself, so the touch takes the player's way instead of a direct
    // call.
    void tapChip(int place) {
        const engine::Point point = StatusChip::at(run(), place)->touchPoint();
        phone.tap(point.x, point.y);
    }
    bool waitForTurn() {
        return phone.runUntil([this] { return run().logic->mayPlayerAct(); }, 30);
    }
};

TEST_F(CombinedPartyTest, OneFigureStrikesForAllWhoAreTappedAlong) {
    EXPECT_EQ(seen(), 6);
    run().logic->show(combineAll());
    phone.run(0.3);
    look("combined-fade");
    phone.run(1.2);
    look("combined");
    EXPECT_EQ(seen(), 1);

    ASSERT_TRUE(waitForTurn());
    tapChip(1);
    // Attacking alone isn't enough: the input lock has to be over as well, or the second tap would
    // come too early.
    ASSERT_TRUE(phone.runUntil(
        [this] {
            return ally(1).status.actionState == ActionState::Attacking &&
                   battle().taps.inputLockTicks == 0;
        },
        5));
    // His own place is at 90, so 120 can't come from there.
    EXPECT_EQ(ally(1).transform.currentX, 120) << "from where it stands";
    tapChip(2);
    phone.run(0.3);
    look("combined-attack");
    EXPECT_EQ(seen(), 1);
    // The chain has ended, so the others don't strike in this turn.
    ASSERT_TRUE(phone.runUntil([this] { return battle().progress.waveTurns == 1; }, 20));
    // Two were tapped, so two attacks count, although the figure stands for six.
    EXPECT_EQ(battle().progress.attacks, 2);

    ASSERT_TRUE(waitForTurn());
    phone.run(1);
    look("combined-no-more");
    EXPECT_EQ(seen(), 6);
    EXPECT_EQ(ally(5).transform.currentX, 40);
}

TEST_F(CombinedPartyTest, EachStrikesAsThoseOfHisTypeAlsoWhenThatHasChanged) {
    CharacterRecord first;
    // Both records belong to the captain's place 0 and differ in type and sounds, so the sounds
    // tell which record was taken.
    first.parentIndex = 0;
    first.characterType = 1;
    first.hitSounds = {"first.ogg"};
    CharacterRecord second = first;
    second.characterType = 2;
    second.hitSounds = {"second.ogg"};
    battle().quest.allyDeck.combinationStatuses = {first, second};
    run().logic->show(combineAll());
    phone.run(1.5);
    EXPECT_EQ(ally(1).hitSounds, first.hitSounds);
    // The type changes only after the party has combined. The new sounds below therefore show that
    // the record is chosen again when he strikes.
    putInForce(battle(), StateKind::GainedTypes, 3).mainTo = 2;
    ASSERT_TRUE(waitForTurn());
    tapChip(1);
    ASSERT_TRUE(
        phone.runUntil([this] { return ally(1).status.actionState == ActionState::Attacking; }, 5));
    EXPECT_EQ(ally(1).hitSounds, second.hitSounds);
}

TEST_F(CombinedPartyTest, ThePartnerSeesOneFigure) {
    // The partner's deck has to be filled before the crew is made from it. Being a copy, it gives
    // the crew the same places as our party.
    battle().quest.multiBattleData.partnerDeck = battle().quest.allyDeck;
    addPartnersCrew(battle());
    Replay replay(run());
    replay.begin();
    // Entries go straight into the replay, so this one battle plays both the sender and the
    // receiver.
    LogRecorder recorder(run(), [&replay](LogEntry entry) { replay.add(std::move(entry)); });
    recorder.begin();
    const Party& crew = battle().partner.allies;
    // The condition does the work here: asking it hides our party and moves the replay on by a
    // tick, until all entries are played.
    const auto play = [&] {
        return phone.runUntil(
            [&] {
                replay.hideOurs();
                replay.tick();
                return replay.isDone();
            },
            10);
    };
    recorder.tell(combineAll());
    ASSERT_TRUE(play());
    look("combined-partner");
    EXPECT_EQ(seenOf(crew), 1);

    recorder.tell(ally(2), {.target = &enemy(0), .damage = 10});
    ASSERT_TRUE(phone.runUntil(
        [&] {
            replay.tick();
            return crew.at(2)->status.actionState == ActionState::Attacking;
        },
        5));
    // The striker himself is seen while the count stays at one, so the figure has passed to him.
    EXPECT_TRUE(run().elements->character(*crew.at(2))->isSeen());
    EXPECT_EQ(seenOf(crew), 1);
    ASSERT_TRUE(play());

    Outcome apart;
    // The combination lasts one turn, so one countdown fills the outcome that parts them.
    countDownCombination(battle(), apart);
    recorder.tell(apart);
    ASSERT_TRUE(play());
    look("combined-partner-no-more");
    EXPECT_EQ(seenOf(crew), 6);
    EXPECT_EQ(crew.at(5)->transform.currentX, 40);
}

}  // namespace
}  // namespace Quest
