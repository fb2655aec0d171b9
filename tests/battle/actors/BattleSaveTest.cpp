/*
 * Keeps battles in the player database, or packs them in memory, and checks what a resumed battle
 * has in common with the one that was left. A resume goes in a fixed order: resumeBattle restores
 * the quest and the state of the team, fill makes fresh actors from the restored records, and
 * resumeAllies and resumeEnemies then write the saved state onto those actors. Enemies who were
 * called in during the fight stand in no wave, so calledEnemies has to supply their records first.
 */
#include "battle/actors/BattleSave.h"

#include <gmock/gmock.h>

#include "battle/actors/FillActor.h"
#include "battle/actors/PersistRandoms.h"
#include "battle/data/Packing.h"
#include "db/models/user/QuestRecoverModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonTree.h"
#include "tests/kit/PlayerDatabase.h"

using namespace Quest;

namespace {

class BattleSaveTest : public testing::Test {
protected:
    // Two waves; the second is called into the first by an enemy.
    static Battle begin() {
        // Enemies 21 and 22 take places 0 and 1, so helper 23, who is not on the field at first,
        // can be put at place 2.
        const JsonTree reply(R"({"user_quest_id": 7,
            "allies": [{"unique_id": 1, "character_id": 11, "column": 1, "row": 1, "health": 500}],
            "enemies": [{"characters": [
                {"unique_id": 21, "character_id": 31, "column": 1, "row": 1, "health": 90},
                {"unique_id": 22, "character_id": 32, "column": 1, "row": 2, "health": 80}]}],
            "help_enemies": [
                {"unique_id": 23, "character_id": 33, "column": 2, "row": 1, "health": 70}]})");
        Battle battle;
        EXPECT_TRUE(battle.quest.read(reply));
        fill(battle);
        return battle;
    }

    // Uses the first wave whatever progress.wave says, so a battle left at wave 1 still gets
    // enemies 21 and 22.
    static void fill(Battle& battle) {
        place(battle.field.allies, battle.quest.allyDeck.members, Team::Allies);
        place(battle.field.enemies, battle.quest.waves[0].characters, Team::Enemies);
    }

    // The place is the index in the list; column and row have no say in it here.
    static void place(Party& party, const std::vector<CharacterRecord>& records, Team team) {
        for (size_t i = 0; i < records.size(); ++i) {
            party.set(static_cast<int>(i), makeActor(records[i], team));
        }
    }

    // A member of the fixture, so it is made anew for each test, and no battle kept by one test is
    // found by the next.
    PlayerDatabase m_device;
};

// As games wrote it that kept nothing of what rules remember.
struct OldSave {
    BattleSave save;

    // Visits the fields in the order of BattleSave and passes on places 0 to 21; from the 23rd on
    // they are dropped. The lambda swallows whatever else comes with a field, so the value alone
    // is written.
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        constexpr int kFields = 22;
        int place = 0;
        BattleSave::fields(self.save, [&](auto& value, const auto&...) {
            if (place++ < kFields) {
                field(value);
            }
        });
    }
};

}  // namespace

TEST_F(BattleSaveTest, GoesOnWhereItWasLeft) {
    Battle left = begin();
    // Makes room for wave index 1, as the reply brought one wave.
    left.quest.waves.resize(2);
    left.progress.wave = 1;
    left.field.status.teamHp = 123;
    // Setting the turns is enough: isInForce must hold after the resume although isActive is not
    // touched here.
    left.field.status.state(StateKind::AttackUp).turn = 3;
    left.field.status.addedMaxHp = 5;
    left.marks.turnActionTaken = true;
    left.marks.resumeValue = 2;
    left.field.territories.push_back({.turn = 4});
    left.field.allies.at(0)->skill.remainingTurns = 9;
    left.field.allies.at(0)->status.actionState = ActionState::UsesSkill;
    left.field.enemies.at(0)->setHealth(40);
    // His health stays as it was, so that he comes back dead has to follow from his action state.
    left.field.enemies.at(1)->status.actionState = ActionState::Dying;
    EXPECT_FALSE(isBattleKept());
    keepBattle(left, true);
    // Comes after keepBattle, as it adds the step to a battle that is already kept.
    keepMovieStep(6);

    ASSERT_TRUE(isBattleKept());
    const auto save = loadKeptBattle();
    ASSERT_TRUE(save);
    EXPECT_EQ(save->movieStep, 6);
    Battle resumed;
    resumeBattle(resumed, *save);
    fill(resumed);
    ASSERT_TRUE(resumeAllies(resumed, *save));
    resumeEnemies(resumed, save->enemies);
    // Sizes are compared and not contents, because some values change on purpose: the ally left in
    // UsesSkill comes back Idle.
    EXPECT_EQ(pack(BattleSave(resumed)).size(), pack(BattleSave(left)).size());
    EXPECT_EQ(resumed.quest.userQuestId, 7u);
    EXPECT_EQ(resumed.progress.wave, 1);
    EXPECT_EQ(resumed.field.status.teamHp, 123);
    EXPECT_TRUE(resumed.field.status.isInForce(StateKind::AttackUp));
    EXPECT_EQ(resumed.field.status.addedMaxHp, 5);
    EXPECT_TRUE(resumed.marks.turnActionTaken);
    EXPECT_EQ(resumed.marks.resumeValue, 2);
    EXPECT_EQ(resumed.field.territories.at(0).turn, 4);
    EXPECT_EQ(resumed.field.allies.at(0)->skill.remainingTurns, 9);
    EXPECT_EQ(resumed.field.allies.at(0)->status.actionState, ActionState::Idle);
    EXPECT_EQ(resumed.field.enemies.at(0)->parameter.health, 40);
    EXPECT_TRUE(resumed.field.enemies.at(1)->isDead());
}

// Packs one save twice, whole and cut to its first 22 fields. The short text must still be
// readable: souls falls back to 0, while the ally still gets his 500 health.
TEST_F(BattleSaveTest, KnowsWhatIsStillToBeAnsweredOrUsedUp) {
    Battle left = begin();
    left.memory.souls = 2;
    left.memory.enemyAbnormalTypesForExceedCondition = {StateKind::Poison};
    left.field.status.superCoopBoostLevels = {{7, 3}};
    left.field.allies.at(0)->memberSkills[1].usesOfOtherSkills = {{5, {{.left = 1}}}};
    const BattleSave save(left);
    const auto resume = [](const std::string& text) {
        const auto read = unpack<BattleSave>(text);
        EXPECT_TRUE(read);
        Battle resumed;
        resumeBattle(resumed, *read);
        fill(resumed);
        resumeAllies(resumed, *read);
        return resumed;
    };
    const Battle resumed = resume(pack(save));
    EXPECT_EQ(resumed.memory.souls, 2);
    EXPECT_EQ(resumed.memory.enemyAbnormalTypesForExceedCondition.size(), 1u);
    EXPECT_EQ(resumed.field.status.superCoopBoostLevels.at(7), 3);
    EXPECT_EQ(resumed.field.allies.at(0)->memberSkills[1].usesOfOtherSkills.at(5).at(0).left, 1);

    const Battle old = resume(pack(OldSave{save}));
    EXPECT_EQ(old.memory.souls, 0);
    EXPECT_EQ(old.field.allies.at(0)->parameter.health, 500);
}

TEST_F(BattleSaveTest, KnowsEnemiesThatWereCalledIntoTheWave) {
    Battle left = begin();
    const auto called = makeActor(left.quest.enemyHelpers.characters.at(0), Team::Enemies);
    // The reply gives the helper no x, so the 77 found in the record below can come only from
    // where he stood when the battle was saved.
    called->transform.currentX = 77;
    left.field.enemies.set(2, called);
    const BattleSave save(left);

    // This battle has the wave's two enemies but nobody at place 2, which leaves one record to
    // call.
    Battle resumed = begin();
    const auto records = calledEnemies(resumed, save.enemies);
    ASSERT_EQ(records.size(), 1u);
    EXPECT_EQ(records[0].userCharacterId, 23u);
    EXPECT_EQ(records[0].x, 77);
}

// He fell, left something, and was called to the same cell again.
TEST_F(BattleSaveTest, TellsWhoWasCalledAgainFromWhoHadFallenThere) {
    Battle left = begin();
    // Both actors come from this one record and share id, column and row, so place and state are
    // what tells them apart.
    const CharacterRecord helper = left.quest.enemyHelpers.characters.at(0);
    const auto fallen = makeActor(helper, Team::Enemies);
    fallen->setHealth(0);
    fallen->status.actionState = ActionState::Dead;
    left.field.enemies.set(2, fallen);
    left.field.enemies.set(3, makeActor(helper, Team::Enemies));
    const BattleSave save(left);

    // The partner has seen him fall.
    Battle partners = begin();
    partners.field.enemies.set(2, makeActor(helper, Team::Enemies));
    // After a resume nobody is there.
    Battle resumed = begin();
    // The number is how many must be called: the partner's game has somebody at place 2 and lacks
    // the one at 3, while the resumed one lacks both.
    for (auto& [battle, missing] : {std::pair{&partners, 1}, std::pair{&resumed, 2}}) {
        SCOPED_TRACE(missing);
        const auto records = calledEnemies(*battle, save.enemies);
        ASSERT_EQ(static_cast<int>(records.size()), missing);
        for (const CharacterRecord& record : records) {
            const int place = battle->field.enemies.placeFor(record.column, record.row);
            battle->field.enemies.set(place, makeActor(record, Team::Enemies));
        }
        // Runs once everybody has a place. It must also bring down the one at place 2 who still
        // stood in the partner's game, and leave the one at place 3 at 70.
        resumeEnemies(*battle, save.enemies);
        EXPECT_TRUE(battle->field.enemies.at(2)->isDead());
        EXPECT_TRUE(battle->field.enemies.at(3)->isStanding());
        EXPECT_EQ(battle->field.enemies.at(3)->parameter.health, 70);
    }
}

// He fell here in an earlier turn, and was called back to his place in the partner's.
TEST_F(BattleSaveTest, CallsWhoLiesHereAndStandsAtThePartners) {
    Battle partners = begin();
    const CharacterRecord helper = partners.quest.enemyHelpers.characters.at(0);
    partners.field.enemies.set(2, makeActor(helper, Team::Enemies));
    Battle ours = begin();
    const auto fallen = makeActor(helper, Team::Enemies);
    fallen->setHealth(0);
    fallen->status.actionState = ActionState::Dead;
    // Place 2 is taken here, but by somebody whose death is over and done with, so the one who
    // stands in the save counts as missing.
    fallen->status.deathProcessed = true;
    ours.field.enemies.set(2, fallen);
    EXPECT_EQ(calledEnemies(ours, BattleSave(partners).enemies).size(), 1U);
}

TEST_F(BattleSaveTest, PutsAsideWhatItCannotRead) {
    const Battle battle = begin();
    keepBattle(battle, true);
    const QuestRecoverModel whole = QuestRecoverModel::load();

    // Half of the text cannot be unpacked. The failed load also drops the kept battle, as the
    // second check shows.
    QuestRecoverModel cut = whole;
    cut.data.resize(cut.data.size() / 2);
    cut.save(true);
    EXPECT_FALSE(loadKeptBattle());
    EXPECT_FALSE(isBattleKept()) << "it would be offered again at each start";

    BattleSave oneSided(battle);
    // This text unpacks well but is one enemy short, and loading has to refuse it too.
    oneSided.enemies.pop_back();
    QuestRecoverModel record = whole;
    record.data = pack(oneSided);
    record.save(true);
    EXPECT_FALSE(loadKeptBattle());

    whole.save(true);
    const std::string version = KorvelCommon::m_application_version;
    // The version is shared by the whole process, so it is put back below. Another version hides
    // the battle without erasing it: once the old value returns, it loads again.
    KorvelCommon::m_application_version = "99";
    EXPECT_FALSE(isBattleKept());
    EXPECT_FALSE(loadKeptBattle());
    KorvelCommon::m_application_version = version;
    EXPECT_TRUE(loadKeptBattle());
}

TEST_F(BattleSaveTest, CountsResumesThatLedToNoNewSave) {
    keepBattle(begin(), true);
    // Five resumes are tolerated and the sixth is one too many: the answer is still no before the
    // sixth countResume and yes after it. Keeping a battle starts the count again.
    for (int i = 0; i < 6; ++i) {
        EXPECT_FALSE(hasFailedToResume());
        countResume();
    }
    EXPECT_TRUE(hasFailedToResume());
    keepBattle(begin(), true);
    EXPECT_FALSE(hasFailedToResume());
    forgetKeptBattle();
    EXPECT_FALSE(isBattleKept());
}

TEST_F(BattleSaveTest, KeepsTheDrawsOfItsCharacters) {
    Battle battle = begin();
    battle.random = BattleRandom(1);
    shufflePersistRandoms(battle);
    Actor& ally = *battle.field.allies.at(0);
    std::vector<int> drawn;
    for (int i = 0; i < 100; ++i) {
        drawn.push_back(drawPersistRandom(battle, ally));
    }
    // Draw 101 repeats draw 1, so the order goes round after 100. This must be checked before
    // sorting, which moves drawn[0]; the sorting in turn brings equal numbers side by side for
    // adjacent_find.
    EXPECT_EQ(drawPersistRandom(battle, ally), drawn[0]);
    std::ranges::sort(drawn);
    EXPECT_EQ(drawn.front(), 0);
    EXPECT_EQ(std::ranges::adjacent_find(drawn), drawn.end());
}

TEST_F(BattleSaveTest, CountsAnewHowOftenEnemiesMayActWhereItDoesNotTell) {
    Battle battle = begin();
    EnemyAI& ai = battle.field.enemies.at(0)->enemyAI;
    ai.behaviors = {
        {.count = 2}, {.trigger = {.type = BehaviorTrigger::Preemptive}}, {.count = -1}};
    // One count is saved for three behaviours. The saved 0 stays, the second behaviour, which
    // names no count, gets 1, and the third keeps its -1.
    ai.behaviorCounts = {0};
    Battle again = begin();
    resumeEnemies(again, unpack<BattleSave>(pack(BattleSave(battle)))->enemies);
    EXPECT_EQ(again.field.enemies.at(0)->enemyAI.behaviorCounts, (std::vector{0, 1, -1}));
}
