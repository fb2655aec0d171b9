#include "data/deck/DeckManager.h"

#include <gmock/gmock.h>

#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/deck/DeckChecks.h"
#include "data/deck/DeckDraft.h"
#include "data/deck/DeckedCharacters.h"
#include "data/growth/Evolution.h"
#include "data/start/ResourceNeeds.h"
#include "data/start/StartSync.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstCoopBanCharacter.h"
#include "db/master/MstEvolution.h"
#include "db/master/MstEvolutionMaterial.h"
#include "db/models/Rows.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserDeckModel.h"
#include "db/models/user/UserModel.h"
#include "db/user/UserShip.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "litesql/Transaction.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/UnreadableTable.h"

namespace {

using korveldb::UserDeck;
using masterdb::MstCharacter;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// A player with characters 1 to 4 of the kinds 11 to 14, and a ship.
class DeckManagerTest : public NewPlayer {
protected:
    DeckManagerTest() {
        addRows<MstCharacter>(
            "serverId, groupId, versusChildCharacterIds, versusSkillId",
            "(11, 11, '', 0), (12, 12, '', 0), (13, 13, '[21,22]', 0), (14, 20000, '', 0),"
            "(15, 15, '[32,31]', 0), (21, 0, '', 9), (22, 0, '', 9), (31, 0, '', 9),"
            "(32, 0, '', 9)");
        for (int id = 1; id <= 4; ++id) {
            store(id, 10 + id);
        }
        korveldb::UserShip ship;
        ship.uniqueId = 90;
        ship.shipId = 2;
        ship.update();
        CharacterBox::clear();
    }
    ~DeckManagerTest() override { AccountCache::emptyAll(); }

    static std::string object(int id, int characterId, int quantity = 1) {
        return R"({"id":)" + std::to_string(id) + R"(,"character_id":)" +
               std::to_string(characterId) + R"(,"level":50,"quantity":)" +
               std::to_string(quantity) + "}";
    }
    static void store(int id, int characterId, int quantity = 1) {
        UserCharacterModel::updateOrInsertFromJson(JsonTree(object(id, characterId, quantity)));
    }
    int save() {
        return runToEnd([this](const AsyncCallback& done) { decks.saveDecks(agent, done); });
    }
    static uint64_t idAt(const Deck& deck, int slot) {
        const DeckCharacter& character = deck.getCharacterData(slot);
        return character ? character->userCharacterId : 0;
    }

    MasterDatabases m_master;
    DeckManager& decks = DeckManager::getInstance();
};

TEST_F(DeckManagerTest, GivesANewPlayerCrewsAndTellsTheServer) {
    decks.loadDecks();
    ASSERT_EQ(decks.getDeckCount(), 8u);
    EXPECT_EQ(idAt(decks.getDeck(7), 0), 1u);
    EXPECT_EQ(decks.getDeck(0).getShipId(), 2);
    EXPECT_EQ(decks.getLeftDeckNumber(0), 7u);
    EXPECT_EQ(findRows<UserDeck>(UserDeck::NeedSync == true).count(), 8);

    server.answer("/decks/bulk_update", {.body = R"({"status":"ok"})"});
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    const JsonTree body(server.takeBodies("/decks/bulk_update").at(0));
    ASSERT_EQ(ServerObject(body).items("decks").size(), 8u);
    EXPECT_EQ(findRows<UserDeck>(UserDeck::NeedSync == true).count(), 0);
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takeBodies("/decks/bulk_update"), IsEmpty()) << "nothing has changed";
}

TEST_F(DeckManagerTest, KeepsTheCrewsOfAnOldFile) {
    const UserDeckModel::Slot members[]{{2}, {1}};
    UserDeckModel::insert(0, 1, members, 90, false);
    for (const char* const table : {"UserDeck_", "UserDeckShip_"}) {
        korveldb::KorvelDatabase::current->execute(std::string("UPDATE ") + table +
                                                   " SET deckType_ = NULL");
    }
    decks.loadDecks();
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 2u);
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 1u);
    EXPECT_EQ(decks.getDeck(0).shipUniqueId, 90u);
    EXPECT_EQ(findRows<UserDeck>(UserDeck::NeedSync == true).count(), 0);
}

TEST_F(DeckManagerTest, DropsWhoWasSpentByALostRequest) {
    const UserDeckModel::Slot members[]{{2}, {1}};
    UserDeckModel::insert(0, 1, members, 90, false);
    decks.loadDecks();
    TutorialProgress::set(TutorialProgress::kAllDone);
    UserCharacterModel::setLastSyncTimestamp(1);
    UserCharacterModel::beginUpdate();
    server.answer("/user_characters.json",
                  {.body = R"({"page_total":1,"user_characters":[)" + object(2, 12) + "]}"});
    EXPECT_EQ(runToEnd([this](const AsyncCallback& done) { StartSync::fetchMarked(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 2u);
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 0u);
    EXPECT_EQ(CharacterBox::all().size(), 1u);
    server.takeRequests();
    EXPECT_EQ(runToEnd([this](const AsyncCallback& done) { StartSync::fetchMarked(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_TRUE(server.takeRequests().empty());
}

// The disk is full before all of a reply is stored.
TEST_F(DeckManagerTest, CrewsAndBoxForgetWhatWasUndone) {
    const UserDeckModel::Slot captain{1};
    UserDeckModel::insert(0, 1, {&captain, 1}, 90, false);
    decks.loadDecks();
    CharacterBox::startLoading();
    ASSERT_TRUE(phone.runUntil([] { return CharacterBox::isLoaded(); }, 5));
    const auto captainId = [this] {
        return decks.getDeck(0).getCharacterData(Deck::CAPTAIN)->characterId;
    };
    {
        const litesql::Transaction lost(korveldb::KorvelDatabase::current.get());
        const JsonTree evolved(object(1, 12));
        CharacterDataManager::apply({.spent = {2}, .characters = {evolved}});
        EXPECT_EQ(captainId(), 12);
        EXPECT_FALSE(CharacterBox::find(2));
    }
    EXPECT_EQ(captainId(), 11);
    EXPECT_EQ(CharacterBox::find(1)->characterId, 11);
    EXPECT_TRUE(CharacterBox::find(2));
}

// Or another ship took the place of the crew's own, and the server heard of it.
TEST_F(DeckManagerTest, LeavesCrewsAsTheyAreWhileTheirTablesCannotBeRead) {
    korveldb::UserShip second;
    second.uniqueId = 91;
    second.shipId = 3;
    second.update();
    const UserDeckModel::Slot members[]{{2}, {1}};
    UserDeckModel::insert(0, 1, members, 91, false);
    for (const char* const name : {"UserShip_", "UserCharacter_", "User_"}) {
        const UnreadableTable table(name);
        EXPECT_THROW(decks.loadDecks(), litesql::Except) << name;
    }
    decks.loadDecks();
    EXPECT_EQ(decks.getDeck(0).shipUniqueId, 91u);
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 2u);
    EXPECT_FALSE(decks.hasUnsavedDecks());
}

// The player may put the game aside before the title is there.
TEST_F(DeckManagerTest, NeverStoresCrewsThatWereReadByHalf) {
    const UserDeckModel::Slot members[]{{2}, {1}};
    UserDeckModel::insert(0, 1, members, 90, false);
    UserDeckModel::insert(0, 2, members, 90, true);
    decks.loadDecks();
    {
        const UnreadableTable table("UserCharacter_");
        EXPECT_THROW(decks.loadDecks(), litesql::Except);
        EXPECT_THROW(decks.renewMembers(), litesql::Except);
    }
    decks.keepUnsaved();
    decks.loadDecks();
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 2u);
    EXPECT_EQ(idAt(decks.getDeck(1), 1), 1u);
}

TEST_F(DeckManagerTest, FindsWhoHasComeToTheBoxOnceHisRowCanBeRead) {
    CharacterBox::startLoading();
    ASSERT_TRUE(phone.runUntil([] { return CharacterBox::isLoaded(); }, 5));
    store(5, 11);
    CharacterBox::update({5});
    {
        const UnreadableTable table("UserCharacter_");
        EXPECT_THROW(CharacterBox::all(), litesql::Except);
    }
    EXPECT_TRUE(CharacterBox::find(5));
}

TEST_F(DeckManagerTest, SendsWhatHasChangedUntilTheServerHasIt) {
    const UserDeckModel::Slot captain{1};
    for (int deck = 1; deck <= 8; ++deck) {
        UserDeckModel::insert(0, deck, {&captain, 1}, 90, false);
    }
    decks.loadDecks();
    Deck deck = decks.getDeck(2);
    deck.setCharacterData(1, decks.getDeck(0).getCharacterData(0));
    decks.setDeck(2, deck);
    decks.setActiveDeckNo(4);
    server.answer("/decks/bulk_update", {.status = 400, .times = 1});
    EXPECT_EQ(save(), ASYNC_RESULT_FAILURE);
    server.takeRequests();
    server.answer("/decks/bulk_update", {.body = R"({"status":"ok"})"});
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    const JsonTree body(server.takeBodies("/decks/bulk_update").at(0));
    const auto entries = ServerObject(body).items("decks");
    std::vector<int> sent;
    for (int index = 0; index < std::ssize(entries); ++index) {
        if (!YAJL_IS_NULL(entries[index])) {
            sent.push_back(index);
        }
    }
    EXPECT_THAT(sent, ElementsAre(0, 2, 4)) << "the changed one, and those in use before and now";
    EXPECT_TRUE(ServerObject(entries[4]).flag("active"));
    EXPECT_EQ(rizud::alt_json::jsonText(
                  ServerObject(entries[2]).object("user_deck_characters").member("1")),
              R"({"user_character_id":1,"versus_child_character_id":null,)"
              R"("default_multiple_child_character_index":null,"support_user_character_id":null})");
    EXPECT_EQ(UserModel::getActiveDeckNo(), 5);
}

TEST_F(DeckManagerTest, SavesOnceMoreWhatAFullDiskDidNotTake) {
    const UserDeckModel::Slot captain{1};
    for (int deck = 1; deck <= 8; ++deck) {
        UserDeckModel::insert(0, deck, {&captain, 1}, 90, false);
    }
    decks.loadDecks();
    server.answer("/decks/bulk_update", {.body = R"({"status":"ok"})"});
    for (const bool isKilled : {true, false}) {
        SCOPED_TRACE(isKilled ? "killed" : "played on");
        Deck deck = decks.getDeck(2);
        deck.setCharacterData(0, DeckCharacter(CharacterDataFactory::createHoldCharacter(2)));
        decks.setDeck(2, deck);
        {
            const ExpectedErrors errors("PhoneNote");
            const FileSizeLimit full(1000);
            EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
        }
        EXPECT_THAT(server.takeBodies("/decks/bulk_update"), Not(IsEmpty()));
        if (isKilled) {
            AccountCache::emptyAll();
            decks.loadDecks();
        }
        // The server has the new one, and must not keep it when the phone has lost it.
        const uint64_t captainNow = isKilled ? 1 : 2;
        EXPECT_EQ(idAt(decks.getDeck(2), 0), captainNow);
        EXPECT_TRUE(decks.isUnsaved(2));
        EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
        decks.loadDecks();
        EXPECT_EQ(idAt(decks.getDeck(2), 0), captainNow);
        EXPECT_FALSE(decks.hasUnsavedDecks());
    }
}

TEST_F(DeckManagerTest, SendsALaterTimeWhatChangesDuringASave) {
    decks.loadDecks();
    server.answer("/decks/bulk_update",
                  {.body = R"({"status":"ok"})", .delay = std::chrono::milliseconds(200)});
    std::optional<int> end;
    decks.saveDecks(agent, [&end](RZHttpAgent&, ASYNC_RESULT result) { end = result; });
    Deck deck = decks.getDeck(2);
    deck.setCharacterData(1, DeckCharacter(CharacterDataFactory::createHoldCharacter(2)));
    decks.setDeck(2, deck);
    ASSERT_TRUE(phone.runUntil([&end] { return end.has_value(); }, 20));
    // The game may end before the next save.
    EXPECT_EQ(findRows<UserDeck>(UserDeck::NeedSync == true && UserDeck::DeckNo == 3).count(), 2);
    server.takeRequests();
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    const JsonTree body(server.takeBodies("/decks/bulk_update").at(0));
    const auto entries = ServerObject(body).items("decks");
    ASSERT_EQ(entries.size(), 8u);
    EXPECT_FALSE(YAJL_IS_NULL(entries[2]));
    EXPECT_TRUE(YAJL_IS_NULL(entries[3]));
}

// Nobody knows yet whether the server takes the one that is on its way.
TEST_F(DeckManagerTest, TheNextStartSendsWhatTheServerMayNotHave) {
    const UserDeckModel::Slot captain{1};
    for (int deck = 1; deck <= 8; ++deck) {
        UserDeckModel::insert(0, deck, {&captain, 1}, 90, false);
    }
    const auto startAgain = [this] {
        decks.keepUnsaved();
        AccountCache::emptyAll();
        // The title does so, too, before anything is loaded.
        decks.keepUnsaved();
        decks.loadDecks();
    };
    decks.loadDecks();
    decks.setActiveDeckNo(4);
    startAgain();
    EXPECT_EQ(decks.getActiveDeckNo(), 4u);
    EXPECT_TRUE(decks.isUnsaved(4));
    EXPECT_FALSE(decks.isUnsaved(2));
    EXPECT_EQ(idAt(decks.getDeck(2), 0), 1u);

    decks.saveDecks(agent, [](RZHttpAgent&, ASYNC_RESULT) {});
    decks.setDeck(2, decks.getDeck(3));
    startAgain();
    EXPECT_TRUE(decks.isUnsaved(4));
    EXPECT_TRUE(decks.isUnsaved(2));
}

// The game is closed meanwhile.
TEST_F(DeckManagerTest, KeepsWhatHeHasArrangedWhileCrewsAreLentOrGetAnotherShip) {
    const UserDeckModel::Slot captain{1};
    for (const bool isLent : {true, false}) {
        SCOPED_TRACE(isLent ? "lent" : "another ship");
        for (int deck = 1; deck <= 8; ++deck) {
            UserDeckModel::insert(0, deck, {&captain, 1}, 90, false);
        }
        decks.loadDecks();
        Deck deck = decks.getDeck(2);
        deck.setCharacterData(0, DeckCharacter(CharacterDataFactory::createHoldCharacter(2)));
        decks.setDeck(2, deck);
        if (isLent) {
            decks.setTrialDecks(std::vector<TrialDeck>(1));
        } else {
            decks.saveDecks_ForceShipChange(agent, [](RZHttpAgent&, ASYNC_RESULT) {});
        }
        decks.keepUnsaved();
        AccountCache::emptyAll();
        decks.loadDecks();
        EXPECT_EQ(idAt(decks.getDeck(2), 0), 2u);
        EXPECT_TRUE(decks.isUnsaved(2));
        UserDeckModel::deleteAll(0);
    }
}

// He can't be built before the next start. Somebody else is gone from the box.
TEST_F(DeckManagerTest, KeepThePlaceOfWhoIsNewerThanTheMasterData) {
    constexpr int kNew = 5;
    constexpr int kGone = 77;
    store(kNew, 99);
    UserCharacterModel::setLastSyncTimestamp(1);
    const UserDeckModel::Slot members[]{{1, kNew}, {kNew}, {kGone}, {2}};
    UserDeckModel::insert(0, 1, members, 90, false);
    decks.loadDecks();
    Deck deck = decks.getDeck(0);
    EXPECT_FALSE(deck.getCharacterData(1));
    deck.setCharacterData(3, DeckCharacter(CharacterDataFactory::createHoldCharacter(3)));
    decks.setDeck(0, deck);
    server.answer("/decks/bulk_update", {.body = R"({"status":"ok"})"});
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    const std::string sent = server.takeBodies("/decks/bulk_update").at(0);
    EXPECT_THAT(sent, HasSubstr(R"("2":{"user_character_id":5)"));
    EXPECT_THAT(sent, HasSubstr(R"("3":{"user_character_id":null)"));

    decks.renewMembers();
    addRows<MstCharacter>("serverId, groupId", "(99, 99)");
    decks.loadDecks();
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 5u);
    ASSERT_TRUE(decks.getDeck(0).getSupportCharacterData(0));
    EXPECT_EQ(decks.getDeck(0).getSupportCharacterData(0)->userCharacterId, 5u);
    EXPECT_EQ(idAt(decks.getDeck(0), 3), 3u);

    deck = decks.getDeck(0);
    deck.setCharacterData(1, nullptr);
    decks.setDeck(0, deck);
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    decks.loadDecks();
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 0u) << "the player has taken him out";
}

TEST_F(DeckManagerTest, WhoIsNewerThanTheMasterDataLeavesWithWhomHeSupports) {
    constexpr int kNew = 5;
    store(kNew, 99);
    const UserDeckModel::Slot members[]{{1, kNew}, {2}};
    UserDeckModel::insert(0, 1, members, 90, true);
    decks.loadDecks();
    UserCharacterModel::deleteCharacterIfExist({1});
    decks.updateDecksCharacter(1, {});
    server.answer("/decks/bulk_update", {.body = R"({"status":"ok"})"});
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(
        server.takeBodies("/decks/bulk_update"),
        ElementsAre(HasSubstr(R"("1":{"user_character_id":null,"versus_child_character_id":null,)"
                              R"("default_multiple_child_character_index":null,)"
                              R"("support_user_character_id":null})")));
}

// Who supports him isn't free for anything else.
TEST_F(DeckManagerTest, WhoEvolvesIntoSomebodyNewKeepsPlaceAndSupporter) {
    const UserDeckModel::Slot members[]{{1}, {2, 4}};
    UserDeckModel::insert(0, 1, members, 90, true);
    decks.loadDecks();
    const JsonTree evolved(object(2, 99));
    CharacterDataManager::apply({.characters = {evolved}});
    EXPECT_FALSE(decks.getDeck(0).getCharacterData(1));
    EXPECT_TRUE(decks.getDeck(0).isSameCharacterInDeck(4));
    EXPECT_EQ(DeckedCharacters::count(4), 1);
    // The player puts somebody elsewhere.
    DeckDraft draft(decks, 0);
    draft.put(2, DeckCharacter(CharacterDataFactory::createHoldCharacter(3)));
    draft.exchange(1, 3);
    draft.keep();
    server.answer("/decks/bulk_update", {.body = R"({"status":"ok"})"});
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    addRows<MstCharacter>("serverId, groupId", "(99, 99)");
    decks.loadDecks();
    EXPECT_EQ(idAt(decks.getDeck(0), 2), 3u);
    EXPECT_EQ(idAt(decks.getDeck(0), 3), 2u);
    EXPECT_TRUE(decks.getDeck(0).getSupportCharacterData(3));
}

TEST_F(DeckManagerTest, NobodyStaysWhoWasLentOrHasNobodyToSupport) {
    decks.loadDecks();
    auto lent =
        std::make_shared<CharacterDataDetail>(*CharacterDataFactory::createHoldCharacter(2));
    lent->userCharacterId = 0;
    const DeckCharacter own(CharacterDataFactory::createHoldCharacter(3));
    Deck deck = decks.getDeck(0);
    deck.setCharacterData(1, lent);
    deck.setSupportCharacterData(1, own);
    deck.setCharacterData(2, own);
    deck.setSupportCharacterData(2, lent);
    decks.setDeck(0, deck);
    EXPECT_FALSE(decks.getDeck(0).getCharacterData(1));
    EXPECT_EQ(idAt(decks.getDeck(0), 2), 3u);
    EXPECT_FALSE(decks.getDeck(0).getSupportCharacterData(2));

    deck = decks.getDeck(0);
    deck.setSupportCharacterData(2, DeckCharacter(CharacterDataFactory::createHoldCharacter(4)));
    deck.setCharacterData(2, nullptr);
    deck.setCharacterData(2, own);
    EXPECT_FALSE(deck.getSupportCharacterData(2)) << "he came with somebody else";
}

TEST_F(DeckManagerTest, FindsWhatKeepsCoopCrewsFromFighting) {
    using enum DeckFault;
    addRows<masterdb8::MstCoopBanCharacter>("serverId, characterId", "(1, 11), (2, 21)");
    UserDeckModel::insert(3, 1, {}, 90, false);
    UserDeckModel::insert(3, 2, {}, 90, false);
    auto& coop = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
    coop.loadDecks();
    const auto character = [](int id, int groupId, int cost = 1) {
        auto made = std::make_shared<CharacterDataDetail>();
        made->userCharacterId = made->characterId = id;
        made->groupId = groupId;
        made->cost = cost;
        return made;
    };
    UserDataManager::getInstance().saveUserJSON(JsonTree(R"({"id":1,"max_deck_cost":100})"));
    constexpr int kTooMuch = 101;
    const struct {
        const char* name;
        DeckCharacter captain;
        DeckCharacter second;
        DeckCharacter third;
        std::optional<DeckFault> fault;
    } kCases[] = {
        {"sound", character(12, 12), character(13, 13), character(14, 14), {}},
        {"banned", character(12, 12), character(13, 13), character(11, 11), BannedCharacter},
        {"the second captain may be banned", character(12, 12), character(11, 11), {}, {}},
        {"dear", character(12, 12, kTooMuch), character(13, 13), {}, CostOver},
        {"the second captain costs nothing",
         character(12, 12),
         character(13, 13, kTooMuch),
         {},
         {}},
        {"twice", character(12, 12), character(13, 13), character(12, 12), SameCharacter},
        {"one captain", character(12, 12), {}, character(14, 14), NeedsCaptains},
        {"banned and dear", character(11, 11, kTooMuch), {}, {}, BannedCharacter},
    };
    for (const auto& given : kCases) {
        Deck deck(DECK_FORMAT_MULTI_QUEST);
        deck.setCharacterData(0, character(12, 12));
        deck.setCharacterData(1, character(13, 13));
        for (size_t index = 0; index < coop.getDeckCount(); ++index) {
            coop.setDeck(index, deck);
        }
        deck.setCharacterData(0, given.captain);
        deck.setCharacterData(1, given.second);
        deck.setCharacterData(2, given.third);
        coop.setDeck(1, deck);
        const auto found = findFaultOfMultiQuestDecks();
        EXPECT_EQ(found.has_value(), given.fault.has_value()) << given.name;
        if (found && given.fault) {
            EXPECT_EQ(found->fault, *given.fault) << given.name;
            EXPECT_EQ(found->index, 1u) << given.name;
        }
    }
}

TEST_F(DeckManagerTest, LeavesCrewsEmptyThatTheServerHasSo) {
    UserDeckModel::insert(3, 1, {}, 90, false);
    auto& coop = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
    coop.loadDecks();
    EXPECT_EQ(coop.getDeck(0).getCharacterPosition(0), 0);
    EXPECT_EQ(coop.getDeck(0).shipUniqueId, 90u);
}

TEST_F(DeckManagerTest, LendsCrewsForATrial) {
    decks.loadDecks();
    std::vector<TrialDeck> trial(3);
    trial[1].trialDeckId = 8;
    decks.setTrialDecks(trial);
    EXPECT_EQ(decks.getDeckCount(), 3u);
    EXPECT_EQ(decks.getRightDeckNumber(2), 0u);
    EXPECT_EQ(decks.getDeck(0).getCharacterPosition(0), 0);
    EXPECT_EQ(CharacterDataFactory::createHoldLiteCharacter(1)->countInDecks(), 8)
        << "his own crews are still there";
    decks.setDeck(0, trial[0].deck);
    decks.clearTrialDeck();
    EXPECT_EQ(decks.getDeckCount(), 8u);
    EXPECT_TRUE(decks.getDeck(0).isCaptainExist()) << "and stay as they are";
}

TEST_F(DeckManagerTest, KeepsTheBoxUpToDate) {
    CharacterBox::startLoading();
    EXPECT_TRUE(phone.runUntil([] { return CharacterBox::isLoaded(); }, 5));
    ASSERT_EQ(CharacterBox::all().size(), 4u);
    const auto before = CharacterBox::find(2);
    const JsonTree changed(object(2, 12, 5));
    const JsonTree added(object(8, 11));
    CharacterDataManager::apply({.spent = {1, 4}, .characters = {changed, added}});
    EXPECT_FALSE(CharacterBox::find(1));
    EXPECT_EQ(CharacterBox::find(2)->quantity, 5);
    EXPECT_EQ(before->quantity, 1) << "who holds the old one keeps it";
    EXPECT_EQ(CharacterBox::all().back()->userCharacterId, 8u);
    CharacterDataManager::apply({.spent = {2, 2, 2}});
    EXPECT_EQ(CharacterBox::find(2)->quantity, 2);
    {
        litesql::Transaction broken(korveldb::KorvelDatabase::current.get());
        CharacterDataManager::deleteHoldCharacters({3});
    }
    EXPECT_TRUE(CharacterBox::find(3)) << "the writes were undone";
    AccountCache::emptyAll();
    EXPECT_TRUE(CharacterBox::all().empty());
}

TEST_F(DeckManagerTest, EvolvesACharacterAndItsPlacesInCrews) {
    using Evolution = masterdb2::MstEvolution;
    addRows<Evolution>("beforeCharacterId, afterCharacterId, seqNo, recipeId, recipeType, price",
                       "(13, 15, 2, 70, 0, 100), (13, 99, 1, 71, 0, 0), (21, 31, 1, 0, 0, 0),"
                       "(22, 32, 1, 0, 0, 0)");
    addRows<masterdb2::MstEvolutionMaterial>(
        "beforeCharacterId, seqNo, sortNo, materialCharacterId",
        "(13, 2, 1, 14), (13, 2, 2, 11), (13, 2, 3, 14), (13, 1, 1, 14)");
    const UserDeckModel::Slot slots[] = {{2}, {3, 0, 0}};
    UserDeckModel::insert(0, 1, slots, 90, false);
    decks.loadDecks();
    EXPECT_EQ(decks.getDeck(0).getCharacterData(1)->characterId, 21);

    ASSERT_EQ(getEvolutionPatterns(13, 0).size(), 1u) << "nobody knows what the other one gives";
    EXPECT_FALSE(getEvolutionPatterns(13, 0).front().materials[2].character);
    store(4, 14, 2);
    const EvolutionPattern pattern = getEvolutionPatterns(13, 0).front();
    ASSERT_TRUE(pattern.materials[2].character);
    EXPECT_EQ(pattern.materials[0].character, pattern.materials[2].character) << "one stack";
    const auto base = CharacterDataFactory::createHoldCharacter(3);
    EXPECT_EQ(getEvolutionState(pattern, *base), EVOLUTION_MATERIAL_IS_IN_DECK);
    for (size_t index = 1; index < decks.getDeckCount(); ++index) {
        decks.setDeck(index, Deck());
    }
    EXPECT_EQ(getEvolutionState(pattern, *base), EVOLUTION_LACKS_MONEY);

    UserCharacterModel::setLastSyncTimestamp(1);
    const std::string path = "/compositions/evolution_execute.json";
    const auto evolve = [&] {
        return runToEnd([&](const AsyncCallback& done) {
            executeEvolution(*base, pattern, agent, withoutAnswer(done));
        });
    };
    // The lost answer may hide that the server has done it.
    server.answer(path, {.body = "{", .times = 1});
    EXPECT_EQ(evolve(), ASYNC_RESULT_FAILURE);
    EXPECT_FALSE(UserCharacterModel::isClean());
    EXPECT_TRUE(CharacterDataFactory::createHoldCharacter(1));

    UserCharacterModel::setLastSyncTimestamp(1);
    server.answer(path, {.body = R"({"user_character":)" + object(3, 15) + "}"});
    server.takeRequests();
    EXPECT_EQ(evolve(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takeBodies(path),
                ElementsAre(R"({"master_user_character_id":3,"slave_user_character_ids":[4,1,4],)"
                            R"("evolution_recipe_id":70})"));
    EXPECT_TRUE(UserCharacterModel::isClean());
    EXPECT_FALSE(UserCharacterModel::isExistCharacter(1));
    EXPECT_FALSE(UserCharacterModel::isExistCharacter(4));
    EXPECT_EQ(decks.getDeck(0).getCharacterData(1)->characterId, 31)
        << "the form that stood there has become this one";
    decks.loadDecks();
    EXPECT_EQ(decks.getDeck(0).getCharacterData(1)->characterId, 31);
}

// Characters 13 and 11 are in a crew, 13 with two forms; 40 is a material, 41 one that is off.
TEST_F(DeckManagerTest, tellsWhatAPlayerKeepsWhoSavesSpace) {
    addRows<MstCharacter>("serverId, characterType, skillEffectId, enable",
                          "(40, 900, 0, 1), (41, 910, 0, 0), (42, 1, 0, 1)");
    MstCharacter::Database::current->execute(
        "UPDATE MstCharacter_ SET skillEffectId_ = 77 WHERE serverId_ = 11");
    const UserDeckModel::Slot members[]{{3, 0, 0}, {1}};
    for (int deck = 1; deck <= 8; ++deck) {
        UserDeckModel::insert(0, deck, members, 90, false);
    }
    decks.loadDecks();
    const auto needed = findNeededResources().characterIds;
    for (const int64_t id : {11, 13, 21, 22, 40, 77}) {
        EXPECT_TRUE(std::ranges::binary_search(needed, id)) << id;
    }
    for (const int64_t id : {12, 41, 42}) {
        EXPECT_FALSE(std::ranges::binary_search(needed, id)) << id;
    }
}

}  // namespace
