/*
 * Checks how characters are spent to strengthen another one, against a game server whose answers
 * the tests set and a real local database. A power-up by hand goes through start, execute and
 * finish, and a shared context carries the transaction, the selection and the result from one step
 * to the next. Start leaves a backup behind, from which an interrupted power-up is restored and
 * then compared with what the server knows. The automatic manager makes proposals from the
 * player's box, keeps out those he switches off and runs the rest one after another. Evolution
 * materials and the counts of limit break items are checked as well.
 */
#include <gmock/gmock.h>

#include "data/character/CharacterDataFactory.h"
#include "data/character/EvolutionaryLineageTable.h"
#include "data/deck/StoredCrews.h"
#include "data/growth/AutoReinforceExclusions.h"
#include "data/growth/AutoReinforceManager.h"
#include "data/growth/Evolution.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "db/master/MstAbility.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstEvolution.h"
#include "db/master/MstEvolutionMaterial.h"
#include "db/models/user/RecoverModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/ServerObject.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::ElementsAre;

// Characters 1 to 6; the first four are relatives that can raise each other's skill.
class ReinforceTest : public NewPlayer {
protected:
    ReinforceTest() {
        // With 3 as the highest level, a skill at level 1 needs two relatives. The proposals below
        // depend on that.
        addRows<masterdb::MstAbility>("serverId, maxLevel, turn", "(5, 3, 20)");
        addRows<masterdb::MstCharacter>("serverId, groupId, abilityId, rarity, maxLevel",
                                        "(11, 1, 5, 5, 99), (12, 1, 5, 5, 99), (13, 3, 5, 5, 99),"
                                        "(14, 4, 5, 5, 99)");
        addRows<masterdb2::MstEvolution>("beforeCharacterId, afterCharacterId", "(11, 12)");
        // Odd numbers become character 12 and even ones 11. The evolution from 11 to 12 makes one
        // lineage of them, while 5 and 6 belong to groups of their own.
        for (const int id : {1, 2, 3, 4}) {
            store(id, 11 + id % 2);
        }
        store(5, 13);
        store(6, 14);
        // The box is emptied and opened again so that it holds the characters that were just
        // stored.
        CharacterBox::clear();
        openBox();
        UserCharacterModel::setLastSyncTimestamp(1);
        // Every start gets transaction 70, the number that the later requests and the restored
        // context have to show.
        server.answer("/compositions/start.json", {.body = R"({"transaction_id":70})"});
    }
    // Backups and caches outlive the fixture. A backup left behind would look like an interrupted
    // power-up to the next test.
    ~ReinforceTest() override {
        ReinforceManager::clearBackup();
        AutoReinforceManager::clearAutoReinforceBackup();
        AccountCache::emptyAll();
    }

    // The text of a character as the server sends it. A power-up of him costs 100 for each
    // material, so two materials cost 200.
    static std::string object(int id, int characterId, int abilityLevel = 1) {
        return characterText(id, characterId,
                             R"(,"necessary_money_for_composition":100,"skill_level":)" +
                                 std::to_string(abilityLevel));
    }
    static void store(int id, int characterId) {
        UserCharacterModel::updateOrInsertFromJson(JsonTree(object(id, characterId)));
    }
    // Prepares a skill power-up with one unit of each material. The characters are read from what
    // is stored, so they have to exist before this is called.
    static ReinforceManager::Context contextOf(uint64_t base, std::vector<uint64_t> materials) {
        auto context = std::make_shared<ReinforceContext>();
        context->kind = REINFORCE_SKILL;
        context->selection.addBaseCharacter(CharacterDataFactory::createHoldCharacter(base));
        for (const uint64_t id : materials) {
            context->selection.addCharacter(CharacterDataFactory::createHoldCharacter(id), 1);
        }
        return context;
    }
    // Runs one step of the manager to its end and returns its result. The step reports through a
    // callback, which runToEnd waits for, so the tests can be written as if the steps were
    // synchronous.
    template <class Step>
    int runStep(Step step, const ReinforceManager::Context& context) {
        return runToEnd([&](const AsyncCallback& done) { step(context, agent, done); });
    }

    MasterDatabases m_master;
};

TEST_F(ReinforceTest, SpendsMaterialsAndTakesThePlayersChoice) {
    // One relative and one stranger: both have to be gone afterwards, whether they raise the skill
    // or not.
    const auto context = contextOf(1, {2, 5});
    EXPECT_EQ(runStep(ReinforceManager::reinforceStart, context), ASYNC_RESULT_SUCCESS);
    // The backup has to exist before execute is sent. From then on the materials may be spent at
    // any moment, and the backup is the way back to the choice.
    EXPECT_TRUE(ReinforceManager::isExistBackupData());

    // The reply lists the character at levels 1, 2 and 3, but the result keeps the first and the
    // last. It also offers team skill 7 twice, with plus 4 and plus 3, which have to become one
    // entry.
    server.answer("/compositions/execute_with_transaction.json",
                  {.body = R"({"success_rank":1.5,"used_money":200,"master_user_character":)" +
                           object(1, 12, 3) + R"(,"user_character":[)" + object(1, 12, 1) + "," +
                           object(1, 12, 2) + "," + object(1, 12, 3) +
                           R"(],"available_option_skill_values":[{"option_skill_id":7,)"
                           R"("option_skill_plus":4},{"option_skill_id":7,"option_skill_plus":3}],)"
                           R"("luck_count":{"before":3,"after":4}})"});
    // Throws away what start has sent, so that what follows looks at execute alone.
    server.takeRequests();
    EXPECT_EQ(runStep(ReinforceManager::reinforceExecute, context), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takeBodies("/compositions/execute_with_transaction.json"),
                testing::ElementsAre(R"({"transaction_id":70,"master_user_character_id":1,)"
                                     R"("slave_user_character_ids":[2,5]})"));
    // The materials have to leave both the stored table and the box in memory; otherwise a list
    // could offer somebody the server no longer knows.
    EXPECT_FALSE(UserCharacterModel::isExistCharacter(2));
    EXPECT_FALSE(CharacterBox::find(5));
    EXPECT_EQ(CharacterBox::find(1)->abilityLevel, 3);
    // The reply was understood, so the local characters match the server's and needn't be
    // downloaded again. The interrupted power-up below ends the other way.
    EXPECT_TRUE(UserCharacterModel::isClean());
    EXPECT_TRUE(context->result.isGreatSuccess());
    EXPECT_EQ(context->result.characters.size(), 2u) << "before and after";
    EXPECT_EQ(context->result.getResultStatus()->abilityLevel, 3);
    ASSERT_EQ(context->result.teamSkills.size(), 1u);
    EXPECT_EQ(context->result.teamSkills[0].plus, 5) << "the highest";
    EXPECT_EQ(context->luckAfter, 4);

    // Both choices are put into the context before finish. A team skill is sent by its number
    // alone, under its place counted from 1, so its plus doesn't appear. The three points go to
    // the active skill, the passive skill and the GP ability, in that order.
    context->chosenTeamSkills = {{7, 5}};
    context->dividedZurovezEraroPoints = {1, 2, 3};
    server.answer("/compositions/finish",
                  {.body = R"({"master_user_character":)" + object(1, 12, 3) + "}"});
    EXPECT_EQ(runStep(ReinforceManager::reinforceFinish, context), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(
        server.takeBodies("/compositions/finish"),
        testing::ElementsAre(
            R"({"transaction_id":70,"option_skills":{"1":7},"zurovez_eraro_points":)"
            R"({"pirates_active_skill":1,"pirates_passive_skill":2,"pirates_gp_ability":3}})"));
    EXPECT_EQ(context->status, ReinforceContext::FINISHED);
}

TEST_F(ReinforceTest, SendsWhatTheKindNeeds) {
    const std::string path = "/compositions/plus_point_execute";
    server.answer(path, {.body = "{}"});
    auto context = contextOf(1, {});
    // Status points have a path of their own and need no transaction, so execute runs here without
    // a start before it.
    context->kind = REINFORCE_STATUS;
    context->statusUp = {.stamina = 1, .attack = 2, .healing = 3};
    server.takeRequests();
    EXPECT_EQ(runStep(ReinforceManager::reinforceExecute, context), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takeBodies(path),
                testing::ElementsAre(R"({"master_user_character_id":1,)"
                                     R"("plus_points":{"attack":2,"stamina":1,"healing":3}})"));
    // The reply is an empty object, yet the result screen needs a character to show.
    EXPECT_EQ(context->result.getResultStatus()->characterId, 12) << "the stored one stands in";

    context->selection.addBaseCharacter(nullptr);
    auto skilled = std::make_shared<CharacterDataDetail>();
    skilled->potentialSkills = {PotentialSkill{31, 1}, {32, 1}, {33, 1}};
    context->selection.addBaseCharacter(skilled);
    // Skill 32 stays at level 1 and is left out, as there is nothing to raise. Skill 33 goes from
    // 1 to 4 and is named by its place in the list, counted from 1: number 3.
    context->setPotentialSkillLV({{32, 1}, {33, 4}});
    ASSERT_EQ(context->potentialSkillLevels.size(), 1u);
    EXPECT_EQ(context->potentialSkillLevels[0].number, 3);
}

TEST_F(ReinforceTest, ComesBackAfterAnInterruption) {
    const auto context = contextOf(1, {2});
    runStep(ReinforceManager::reinforceStart, context);
    // The reply is lost, or he has given it up, and with it the game.
    for (const GameServer::Answer& answer :
         {GameServer::Answer{.status = 500}, GameServer::Answer{.body = "<html>"}}) {
        server.answer("/compositions/execute_with_transaction.json", answer);
        EXPECT_EQ(runStep(ReinforceManager::reinforceExecute, context), ASYNC_RESULT_UNEXPECTED)
            << "neither yes nor no";
    }
    EXPECT_FALSE(UserCharacterModel::isClean()) << "the next start downloads them";

    const std::string path = "/composition_transactions/show";
    // Asks the server about a restored power-up and waits for the answer. If none comes in time,
    // the expectation fails and the result is empty, which equals no state.
    const auto recover = [&](const ReinforceManager::Context& restored) {
        std::optional<SessionState> state;
        ReinforceManager::reinforceRecovery(
            restored, agent, [&state](RZHttpAgent&, SessionState answer) { state = answer; });
        EXPECT_TRUE(phone.runUntil([&] { return state.has_value(); }, 20));
        return state;
    };
    // An error says nothing about the transaction, so the backup has to survive it and be asked
    // about again.
    server.answer(path, {.status = 500});
    EXPECT_EQ(recover(ReinforceManager::restoreContext()), SessionState::Unknown);
    EXPECT_TRUE(ReinforceManager::isExistBackupData()) << "the choice may still be open";

    // The transaction exists and isn't finished. Its number isn't part of this reply: the 70 below
    // comes from the backup, while the need for a choice comes from the server.
    server.answer(path, {.body = R"({"composition_transaction":{"master_user_character_id":1,)"
                                 R"("finished_at":null,"need_option_skill_choice":true}})"});
    const auto restored = ReinforceManager::restoreContext();
    EXPECT_EQ(recover(restored), SessionState::Exists);
    EXPECT_EQ(restored->transactionId, 70);
    EXPECT_EQ(restored->status, ReinforceContext::STARTED);
    EXPECT_TRUE(restored->result.needsTeamSkillChoice);
    EXPECT_EQ(restored->selection.getBaseCharacter()->characterId, 12);

    // A reply without the key is no answer and leaves the state unknown. An explicit null says
    // that there is no such transaction, and that alone removes the backup here.
    server.answer(path, {.body = "{}"});
    EXPECT_EQ(recover(ReinforceManager::restoreContext()), SessionState::Unknown);
    server.answer(path, {.body = R"({"composition_transaction":null})"});
    EXPECT_EQ(recover(ReinforceManager::restoreContext()), SessionState::Gone);
    EXPECT_FALSE(ReinforceManager::isExistBackupData());

    // A backup that can't be read gives no context, so callers have to be ready for null.
    RecoverModel damaged{RecoverModel::CHARACTER_REINFORCE};
    damaged.data = "kQ==";
    damaged.save(true);
    EXPECT_FALSE(ReinforceManager::restoreContext());
}

// The characters would be spent, and nothing would lead back to the choice.
TEST_F(ReinforceTest, BeginsNothingOnAFullDisk) {
    // The writes below are meant to fail, so the errors they report are expected.
    const ExpectedErrors errors("StoredValue");
    const auto context = contextOf(1, {2});
    {
        // The limit ends with this block. The same context can then start again, which shows that
        // the failed start left nothing in its way.
        const FileSizeLimit full(10);
        EXPECT_EQ(runStep(ReinforceManager::reinforceStart, context), ASYNC_RESULT_FAILURE);
        EXPECT_FALSE(ReinforceManager::isExistBackupData());
    }
    EXPECT_EQ(runStep(ReinforceManager::reinforceStart, context), ASYNC_RESULT_SUCCESS);
    EXPECT_TRUE(ReinforceManager::isExistBackupData());
    // This time the disk is full while the backup is being removed. Removing it must not depend on
    // room for a new value.
    const FileSizeLimit full(10);
    ReinforceManager::clearBackup();
    EXPECT_FALSE(ReinforceManager::isExistBackupData()) << "or it would be asked for without end";
}

TEST_F(ReinforceTest, ProposesRelativesAndKeepsOutWhatThePlayerSwitchesOff) {
    auto& manager = AutoReinforceManager::getInstance();
    manager.createAutoReinforceRecipes();
    ASSERT_EQ(manager.getEnabledRecipes().size(), 1u) << "the others have no relatives";
    const auto recipe = manager.getEnabledRecipes().front();
    EXPECT_EQ(recipe->group.base->userCharacterId, 1u);
    // Character 4 is a relative too, but levels 1 to 3 take two steps, and nobody is spent beyond
    // that.
    EXPECT_THAT(recipe->context->selection.getMaterialIds(), ElementsAre(2, 3))
        << "two are enough for the highest skill";
    EXPECT_EQ(manager.getTotalCost(), 200);
    // The proposals don't know by themselves whether they can be paid. This compares the cost of
    // 200 with the player's coins and has to be called after they are made.
    manager.updateWithinCrell();
    EXPECT_FALSE(recipe->isWithinCrell) << "the player has no coins";

    EXPECT_TRUE(manager.enableRecipe(recipe, false));
    // Stands for a restart of the game: what was only in memory is gone, and the proposal has to
    // be kept out by what was stored.
    AccountCache::emptyAll();
    openBox();
    manager.createAutoReinforceRecipes();
    // The list of those kept out is built by a call of its own; making the proposals is one thing,
    // showing what is missing from them another.
    manager.createExcludedRecipes();
    EXPECT_TRUE(manager.getEnabledRecipes().empty());
    ASSERT_EQ(manager.getExcludedRecipes().size(), 1u);
    EXPECT_TRUE(manager.enableRecipe(manager.getExcludedRecipes().front(), true));
    EXPECT_EQ(manager.getEnabledRecipes().size(), 1u);
}

// The whole crew would be thrown away with him.
TEST_F(ReinforceTest, ProposesNobodyWhomAStoredCrewHolds) {
    Deck crew;
    // Character 2 would be the first material. Held by a crew, he is passed over, and 4 takes his
    // place beside 3.
    crew.setCharacterData(0, CharacterDataFactory::createHoldCharacter(2));
    ASSERT_TRUE(StoredCrews::getInstance().add(crew));
    auto& manager = AutoReinforceManager::getInstance();
    manager.createAutoReinforceRecipes();
    ASSERT_EQ(manager.getEnabledRecipes().size(), 1u);
    EXPECT_THAT(manager.getEnabledRecipes().front()->context->selection.getMaterialIds(),
                ElementsAre(3, 4));
    EXPECT_TRUE(StoredCrews::getInstance().remove(0));
}

TEST_F(ReinforceTest, EvolvesWithWhomThePlayerMissesLeast) {
    // Character 14 becomes 15 at the price of one 13. The material row is tied to the evolution by
    // the character before it and the sequence number. The player's 6 is the 14, and his 5 and 7
    // are the candidates.
    addRows<masterdb2::MstEvolution>("beforeCharacterId, afterCharacterId, seqNo, recipeId",
                                     "(14, 15, 1, 70)");
    addRows<masterdb2::MstEvolutionMaterial>("beforeCharacterId, seqNo, materialCharacterId",
                                             "(14, 1, 13)");
    addRows<masterdb::MstCharacter>("serverId, groupId, maxLevel", "(15, 4, 99)");
    // The older one of two equals, unless something was put into him or he stands on the home
    // screen.
    const std::pair<const char*, uint64_t> cases[] = {{R"("composition_count":0)", 5},
                                                      {R"("limit_break_sequence":3)", 7},
                                                      {R"("effect_pencil_step":1)", 7},
                                                      {R"("coop_skill_level":2)", 7},
                                                      {R"("composition_count":1)", 7}};
    const auto findSpent = [] {
        return getEvolutionPatterns(14, 6).front().materials.front().character->userCharacterId;
    };
    // The number also becomes the day on which he was obtained, so 5 is older than 7. It must have
    // one digit to fit the text.
    const auto add = [](int id, const std::string& members) {
        storeCharacter(
            id, 13,
            R"(,"created_at":"2023/01/0)" + std::to_string(id) + R"( 00:00:00",)" + members);
    };
    add(7, R"("composition_count":0)");
    // Character 5 is stored anew each time with one thing changed, while 7 stays untouched. Any
    // sign of effort on 5 makes 7 the one to be spent.
    for (const auto& [members, spent] : cases) {
        add(5, members);
        EXPECT_EQ(findSpent(), spent) << members;
    }
    // Takes back the last case, in which 5 had a power-up. Otherwise 7 would be spent for that
    // reason, and the home screen would prove nothing.
    add(5, R"("composition_count":0)");
    UserDataManager::getInstance().saveUserMypageCharacters(
        JsonTree(R"({"user_characters":[{"position":1,"user_character_id":5}]})"));
    EXPECT_EQ(findSpent(), 7u);
}

// Those of low rarity are proposed only where the player asks for cho-vantra characters.
TEST_F(ReinforceTest, ListsWhatAnyPlanKeepsOut) {
    addRows<masterdb::MstCharacter>(
        "serverId, groupId, abilityId, rarity, maxLevel, characterCategoryIdsJson",
        "(31, 31, 5, 3, 99, '[1]')");
    // Two of the same character: one becomes the base, the other his material.
    store(7, 31);
    store(8, 31);
    CharacterBox::clear();
    openBox();
    auto& manager = AutoReinforceManager::getInstance();
    manager.category = CATEGORY_ONLY_CHOVANTRA;
    manager.createAutoReinforceRecipes();
    // The plan is changed back before the player switches the proposal off. This plan wouldn't
    // propose rarity 3 by itself, but the list of those kept out still has to show him, or he
    // could never be switched on again.
    manager.category = CATEGORY_ALL;
    ASSERT_EQ(manager.getEnabledRecipes().size(), 1u);
    EXPECT_TRUE(manager.enableRecipe(manager.getEnabledRecipes().front(), false));
    manager.createExcludedRecipes();
    EXPECT_EQ(manager.getExcludedRecipes().size(), 1u);
}

// Who has no group any more stays out, but no list shows him.
TEST_F(ReinforceTest, KeepsOutAsManyAsItsListShows) {
    // A lineage that no character belongs to. It can't be shown, yet it takes one of 100 places,
    // so 99 more are accepted and the next one is refused.
    ASSERT_TRUE(AutoReinforceExclusions::load().add(-1000));
    auto& manager = AutoReinforceManager::getInstance();
    manager.createAutoReinforceRecipes();
    manager.createExcludedRecipes();
    ASSERT_EQ(manager.getEnabledRecipes().size(), 1u);
    AutoReinforceRecipe recipe = *manager.getEnabledRecipes().front();
    for (int shown = 1; shown <= 100; ++shown) {
        // Each turn needs a lineage of its own, as one that is already kept out would take no
        // further place.
        recipe.group.lineage = -1000 - shown;
        EXPECT_EQ(manager.enableRecipe(std::make_shared<AutoReinforceRecipe>(recipe), false),
                  shown <= 99)
            << shown;
    }
}

// Whoever only looks switched off would be spent after the next start.
TEST_F(ReinforceTest, KeepsNobodyOutOnAFullDisk) {
    const ExpectedErrors errors("StoredValue");
    auto& manager = AutoReinforceManager::getInstance();
    manager.createAutoReinforceRecipes();
    ASSERT_EQ(manager.getEnabledRecipes().size(), 1u);
    const FileSizeLimit full(10);
    EXPECT_FALSE(manager.enableRecipe(manager.getEnabledRecipes().front(), false));
    EXPECT_EQ(manager.getEnabledRecipes().size(), 1u);
    // The proposals are made anew, so that what was stored decides and not what the manager still
    // had in memory.
    manager.createAutoReinforceRecipes();
    EXPECT_EQ(manager.getEnabledRecipes().size(), 1u);
}

TEST_F(ReinforceTest, KeepsOutALineageWhoseLowestNumberBelongsToAnotherOne) {
    // Character 12 now has two forerunners: 23 from here and 11 from the fixture. He is the lowest
    // number along 22, 23, 12, but his own lineage is a different one. Stored by that number, the
    // lineage would come back as the wrong one.
    addRows<masterdb2::MstEvolution>("beforeCharacterId, afterCharacterId", "(22, 23), (23, 12)");
    const int lineage = EvolutionaryLineageTable::getInstance().getEvolutionaryLineage(22);
    ASSERT_NE(lineage, EvolutionaryLineageTable::getInstance().getEvolutionaryLineage(12));
    AutoReinforceExclusions exclusions = AutoReinforceExclusions::load();
    ASSERT_TRUE(exclusions.add(lineage));
    // Loaded again on purpose: the object that added the lineage would know it even if the stored
    // form were wrong.
    EXPECT_TRUE(AutoReinforceExclusions::load().contains(lineage));
}

TEST_F(ReinforceTest, RunsTheProposals) {
    // The proposal costs 200, so it can be paid. The coins have to be there before
    // updateWithinCrell looks at them.
    UserCurrencies::saveCoin(1000);
    auto& manager = AutoReinforceManager::getInstance();
    manager.createAutoReinforceRecipes();
    manager.updateWithinCrell();
    const std::string body = R"({"master_user_character":)" + object(1, 12, 3) + "}";
    server.answer("/compositions/execute_with_transaction.json", {.body = body});
    server.answer("/compositions/finish", {.body = body});
    int steps = 0;
    std::optional<AutoReinforceManager::Result> end;
    manager.startAllAutoReinforce(
        agent, [&steps](auto) { ++steps; }, [&end](auto result) { end = result; });
    // Waits for the end as well, so that a failed run is noticed at once and not when the time is
    // up.
    EXPECT_TRUE(phone.runUntil([&] { return steps || end; }, 20));
    EXPECT_EQ(steps, 1);
    // The automatic run has a backup of its own, which stays until the whole run is over.
    EXPECT_TRUE(AutoReinforceManager::isExistAutoReinforceRecoveryData());
    EXPECT_FALSE(ReinforceManager::isExistBackupData()) << "there is no choice to come back to";
    // The manager pauses after each power-up until it is told to go on. Nothing is left after this
    // one, so the call ends the run before it returns, and the result can be checked without
    // waiting.
    manager.startNextReinforce(agent);
    EXPECT_EQ(end, AutoReinforceManager::Result::Success);
    EXPECT_FALSE(AutoReinforceManager::isExistAutoReinforceRecoveryData());
    // The contexts outlast the run, so that its results can still be shown.
    EXPECT_EQ(manager.getAllReinforceContext().size(), 1u);
    EXPECT_FALSE(UserCharacterModel::isExistCharacter(3));
}

TEST_F(ReinforceTest, CountsItemsForLimitBreaks) {
    auto& items = UserLimitBreakItemManager::getInstance();
    // The second entry has no item number. It must not make the whole download fail.
    server.answer("/user_limit_break_items.json",
                  {.body = R"({"page_total":1,"user_limit_break_items":[)"
                           R"({"item_id":7,"quantity":5},{"quantity":9}]})"});
    EXPECT_EQ(
        runToEnd([&](const AsyncCallback& done) { items.syncUserLimitBreakItemData(agent, done); }),
        ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(items.getLimitBreakItemQuantity(7), 5);
    // 5 + 120,000 goes over the highest count and is cut to 99,999.
    items.addLimitBreakItems(7, 120'000);
    EXPECT_EQ(items.getLimitBreakItemQuantity(7), 99'999);
    // Setting a count to 0 changes nothing, so this is no way to remove an item.
    items.setLimitBreakItems(7, 0);
    EXPECT_EQ(items.getLimitBreakItemQuantity(7), 99'999);
    EXPECT_EQ(items.getLimitBreakItemQuantity(8), 0);
}

}  // namespace
