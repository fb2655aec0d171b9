/*
 * Checks how the crews of a player travel between the database, the manager's memory and the
 * server. loadDecks reads or creates them, setDeck changes one in memory and marks it as unsaved,
 * saveDecks sends what is marked and clears the mark once the server has taken it, and keepUnsaved
 * stores what still waits, so that the next start can send it. The manager is one shared object,
 * so a restart is played by AccountCache::emptyAll and another loadDecks. Crews count from 0 in
 * the manager, but from 1 in the tables.
 */
#include "data/deck/DeckManager.h"

#include <gmock/gmock.h>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/deck/DeckChecks.h"
#include "data/deck/DeckDraft.h"
#include "data/deck/DeckedCharacters.h"
#include "data/start/StartSync.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstCoopBanCharacter.h"
#include "db/models/Rows.h"
#include "db/models/user/UserModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "litesql/Transaction.h"
#include "tests/data/deck/CrewOwner.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/UnreadableTable.h"

namespace {

using korveldb::UserDeck;
using masterdb::MstCharacter;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr const char* kCrewsPath = "/decks/bulk_update";
const GameServer::Answer kCrewsTaken{.body = R"({"status":"ok"})"};

class DeckManagerTest : public CrewOwner {
protected:
    // A later answer for the same path replaces this one, which is how single tests get a failing
    // or slow server.
    DeckManagerTest() { server.answer(kCrewsPath, kCrewsTaken); }

    // Returns only after the callback has run, so marks and rows can be looked at right away.
    int save() {
        return runToEnd([this](const AsyncCallback& done) { decks.saveDecks(agent, done); });
    }
    // 0 means an empty place; the characters stored for these tests have ids from 1 on.
    static uint64_t idAt(const Deck& deck, int slot) {
        const DeckCharacter& character = deck.getCharacterData(slot);
        return character ? character->userCharacterId : 0;
    }
};

TEST_F(DeckManagerTest, GivesANewPlayerCrewsAndTellsTheServer) {
    decks.loadDecks();
    ASSERT_EQ(decks.getDeckCount(), 8u);
    EXPECT_EQ(idAt(decks.getDeck(7), 0), 1u);
    EXPECT_EQ(decks.getDeck(0).getShipId(), 2);
    // Left of the first crew comes the last one, so 0 leads to 7.
    EXPECT_EQ(decks.getLeftDeckNumber(0), 7u);
    // There is one row for each member, and each of the eight crews has just its captain.
    EXPECT_EQ(findRows<UserDeck>(UserDeck::NeedSync == true).count(), 8);

    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    // Taking the bodies also empties the list, so the last check sees only what the second save
    // has sent.
    const JsonTree body(server.takeBodies(kCrewsPath).at(0));
    ASSERT_EQ(ServerObject(body).items("decks").size(), 8u);
    EXPECT_EQ(findRows<UserDeck>(UserDeck::NeedSync == true).count(), 0);
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takeBodies(kCrewsPath), IsEmpty()) << "nothing has changed";
}

TEST_F(DeckManagerTest, KeepsTheCrewsOfAnOldFile) {
    const UserDeckModel::Slot members[]{{2}, {1}};
    UserDeckModel::insert(0, 1, members, kShip, false);
    // Members and ship lie in separate tables, and both lose their type here. Such rows have to be
    // read as crews of type 0. Captain 2 tells them from crews made for a new player, whom 1
    // leads.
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
    UserDeckModel::insert(0, 1, members, kShip, false);
    decks.loadDecks();
    TutorialProgress::set(TutorialProgress::kAllDone);
    UserCharacterModel::setLastSyncTimestamp(1);
    // Nothing here ends this update, which is how a lost reply looks to the next start. The list
    // is then fetched again, and as it names only 2, character 1 leaves the crew and the box holds
    // one instead of four.
    UserCharacterModel::beginUpdate();
    server.answer("/user_characters.json",
                  {.body = R"({"page_total":1,"user_characters":[)" + characterText(2, 12) + "]}"});
    EXPECT_EQ(runToEnd([this](const AsyncCallback& done) { StartSync::fetchMarked(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 2u);
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 0u);
    EXPECT_EQ(CharacterBox::all().size(), 1u);
    // Drops the requests of the first round. The mark is gone by now, so the second call must ask
    // for nothing.
    server.takeRequests();
    EXPECT_EQ(runToEnd([this](const AsyncCallback& done) { StartSync::fetchMarked(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_TRUE(server.takeRequests().empty());
}

// The disk is full before all of a reply is stored.
TEST_F(DeckManagerTest, CrewsAndBoxForgetWhatWasUndone) {
    const UserDeckModel::Slot captain{1};
    UserDeckModel::insert(0, 1, {&captain, 1}, kShip, false);
    decks.loadDecks();
    openBox();
    // Asks the manager at each call, because a character held from before would go on showing its
    // old kind.
    const auto captainId = [this] {
        return decks.getDeck(0).getCharacterData(Deck::CAPTAIN)->characterId;
    };
    {
        // Nobody commits it, so the end of the block rolls the tables back. Kind 12 and the loss
        // of 2 have reached the memory by then, so crews and box have to follow the tables back to
        // kind 11.
        const litesql::Transaction lost(korveldb::KorvelDatabase::current.get());
        const JsonTree evolved(characterText(1, 12));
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
    // Ship 91 is not the first one stored, and 2 is not the captain of a newly made crew. So it
    // would show if a load took an unreadable table for an empty one.
    const UserDeckModel::Slot members[]{{2}, {1}};
    UserDeckModel::insert(0, 1, members, 91, false);
    for (const char* const name : {"UserShip_", "UserCharacter_", "User_"}) {
        // Lives for one round, so just the named table fails and can be read again in the next.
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
    UserDeckModel::insert(0, 1, members, kShip, false);
    UserDeckModel::insert(0, 2, members, kShip, true);
    decks.loadDecks();
    {
        const UnreadableTable table("UserCharacter_");
        EXPECT_THROW(decks.loadDecks(), litesql::Except);
        EXPECT_THROW(decks.renewMembers(), litesql::Except);
    }
    // Must not write what the failed reads have left behind. Deck number 2 is marked as unsaved,
    // and storing it half read would cost it its members for good.
    decks.keepUnsaved();
    decks.loadDecks();
    EXPECT_EQ(idAt(decks.getDeck(0), 0), 2u);
    EXPECT_EQ(idAt(decks.getDeck(1), 1), 1u);
}

TEST_F(DeckManagerTest, SendsWhatHasChangedUntilTheServerHasIt) {
    openEightCrews();
    Deck deck = decks.getDeck(2);
    deck.setCharacterData(1, decks.getDeck(0).getCharacterData(0));
    decks.setDeck(2, deck);
    decks.setActiveDeckNo(4);
    // A refused save has to leave the marks as they are, so that the next one sends the same
    // crews.
    server.answer(kCrewsPath, {.status = 400});
    EXPECT_EQ(save(), ASYNC_RESULT_FAILURE);
    server.answer(kCrewsPath, kCrewsTaken);
    server.takeRequests();
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    const JsonTree body(server.takeBodies(kCrewsPath).at(0));
    const auto entries = ServerObject(body).items("decks");
    // The list that is sent has an entry for each crew, null where there is nothing to tell.
    std::vector<int> sent;
    for (int index = 0; index < std::ssize(entries); ++index) {
        if (!YAJL_IS_NULL(entries[index])) {
            sent.push_back(index);
        }
    }
    EXPECT_THAT(sent, ElementsAre(0, 2, 4)) << "the changed one, and those in use before and now";
    EXPECT_TRUE(ServerObject(entries[4]).flag("active"));
    // Places count from 1 in the text, so this is the captain. What he lacks is sent as null, not
    // left out.
    EXPECT_EQ(rizud::alt_json::jsonText(
                  ServerObject(entries[2]).object("user_deck_characters").member("1")),
              R"({"user_character_id":1,"versus_child_character_id":null,)"
              R"("default_multiple_child_character_index":null,"support_user_character_id":null})");
    EXPECT_EQ(UserModel::getActiveDeckNo(), 5);
}

TEST_F(DeckManagerTest, SavesOnceMoreWhatAFullDiskDidNotTake) {
    openEightCrews();
    // The order matters. The first round ends with captain 1 on the phone again, so the second can
    // change him to 2; the other way round, 2 would be stored already and the kill could not bring
    // back 1.
    for (const bool isKilled : {true, false}) {
        SCOPED_TRACE(isKilled ? "killed" : "played on");
        Deck deck = decks.getDeck(2);
        deck.setCharacterData(0, DeckCharacter(CharacterDataFactory::createHoldCharacter(2)));
        decks.setDeck(2, deck);
        {
            const ExpectedErrors errors("PhoneNote");
            // Set after the change and lifted before the next save. The server takes the crew
            // while the phone can't store it, and the save still counts as a success.
            const FileSizeLimit full(1000);
            EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
        }
        EXPECT_THAT(server.takeBodies(kCrewsPath), Not(IsEmpty()));
        if (isKilled) {
            AccountCache::emptyAll();
            decks.loadDecks();
        }
        // The server has the new one, and must not keep it when the phone has lost it.
        const uint64_t captainNow = isKilled ? 1 : 2;
        EXPECT_EQ(idAt(decks.getDeck(2), 0), captainNow);
        EXPECT_TRUE(decks.isUnsaved(2));
        // Sends what the phone holds now, captain 1 after the kill and 2 otherwise, so both sides
        // agree again before the mark goes.
        EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
        decks.loadDecks();
        EXPECT_EQ(idAt(decks.getDeck(2), 0), captainNow);
        EXPECT_FALSE(decks.hasUnsavedDecks());
    }
}

TEST_F(DeckManagerTest, SendsALaterTimeWhatChangesDuringASave) {
    decks.loadDecks();
    // The delay leaves time to change crew 2 while the first request, with all eight new crews, is
    // on its way. Its reply must not clear the mark of the later change.
    server.answer(kCrewsPath, {.body = R"({"status":"ok"})", .delay = std::chrono::milliseconds(200)});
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
    const JsonTree body(server.takeBodies(kCrewsPath).at(0));
    const auto entries = ServerObject(body).items("decks");
    ASSERT_EQ(entries.size(), 8u);
    EXPECT_FALSE(YAJL_IS_NULL(entries[2]));
    // The first reply did clear the marks of the crews that stayed as they were sent.
    EXPECT_TRUE(YAJL_IS_NULL(entries[3]));
}

// Nobody knows yet whether the server takes the one that is on its way.
TEST_F(DeckManagerTest, TheNextStartSendsWhatTheServerMayNotHave) {
    openEightCrews();
    // Plays the end of the game and its next start. The second keepUnsaved finds nothing in memory
    // and must leave alone what the first one has stored.
    const auto startAgain = [this] {
        decks.keepUnsaved();
        AccountCache::emptyAll();
        // The title does so, too, before anything is loaded.
        decks.keepUnsaved();
        decks.loadDecks();
    };
    decks.setActiveDeckNo(4);
    startAgain();
    EXPECT_EQ(decks.getActiveDeckNo(), 4u);
    EXPECT_TRUE(decks.isUnsaved(4));
    EXPECT_FALSE(decks.isUnsaved(2));
    EXPECT_EQ(idAt(decks.getDeck(2), 0), 1u);

    // Nobody waits for the answer, so crew 4 has to stay marked. Crew 3 has the same members and
    // ship as crew 2, and putting it there counts as a change all the same.
    decks.saveDecks(agent, [](RZHttpAgent&, ASYNC_RESULT) {});
    decks.setDeck(2, decks.getDeck(3));
    startAgain();
    EXPECT_TRUE(decks.isUnsaved(4));
    EXPECT_TRUE(decks.isUnsaved(2));
}

// The game is closed meanwhile.
TEST_F(DeckManagerTest, KeepsWhatHeHasArrangedWhileCrewsAreLentOrGetAnotherShip) {
    for (const bool isLent : {true, false}) {
        SCOPED_TRACE(isLent ? "lent" : "another ship");
        openEightCrews();
        Deck deck = decks.getDeck(2);
        deck.setCharacterData(0, DeckCharacter(CharacterDataFactory::createHoldCharacter(2)));
        decks.setDeck(2, deck);
        if (isLent) {
            // The lent crew covers the player's own in memory, but his change to crew 2 is what
            // has to be found after the restart.
            decks.setTrialDecks(std::vector<TrialDeck>(1));
        } else {
            decks.saveDecks_ForceShipChange(agent, [](RZHttpAgent&, ASYNC_RESULT) {});
        }
        decks.keepUnsaved();
        AccountCache::emptyAll();
        decks.loadDecks();
        EXPECT_EQ(idAt(decks.getDeck(2), 0), 2u);
        EXPECT_TRUE(decks.isUnsaved(2));
        // Clears the stored crews, so that openEightCrews can insert them afresh in the next
        // round.
        UserDeckModel::deleteAll(0);
    }
}

// He can't be built before the next start. Somebody else is gone from the box.
TEST_F(DeckManagerTest, KeepThePlaceOfWhoIsNewerThanTheMasterData) {
    constexpr int kNew = 5;
    constexpr int kGone = 77;
    // No master row has the kind 99, so 5 is stored but can't be built, while 77 isn't stored at
    // all. Both places look empty, but only that of 5 has to outlast a save.
    storeCharacter(kNew, 99);
    UserCharacterModel::setLastSyncTimestamp(1);
    const UserDeckModel::Slot members[]{{1, kNew}, {kNew}, {kGone}, {2}};
    UserDeckModel::insert(0, 1, members, kShip, false);
    decks.loadDecks();
    Deck deck = decks.getDeck(0);
    EXPECT_FALSE(deck.getCharacterData(1));
    deck.setCharacterData(3, DeckCharacter(CharacterDataFactory::createHoldCharacter(3)));
    // The copy shows place 1 as empty, so setDeck has to keep 5 there by itself. In the text that
    // place is "2", and the one of 77 is "3".
    decks.setDeck(0, deck);
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    const std::string sent = server.takeBodies(kCrewsPath).at(0);
    EXPECT_THAT(sent, HasSubstr(R"("2":{"user_character_id":5)"));
    EXPECT_THAT(sent, HasSubstr(R"("3":{"user_character_id":null)"));

    // One more reading while his kind is still unknown must not drop him either.
    decks.renewMembers();
    addRows<MstCharacter>("serverId, groupId", "(99, 99)");
    decks.loadDecks();
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 5u);
    ASSERT_TRUE(decks.getDeck(0).getSupportCharacterData(0));
    EXPECT_EQ(decks.getDeck(0).getSupportCharacterData(0)->userCharacterId, 5u);
    EXPECT_EQ(idAt(decks.getDeck(0), 3), 3u);

    deck = decks.getDeck(0);
    // By now he can be seen, so emptying his place is the player's own wish and has to last.
    deck.setCharacterData(1, nullptr);
    decks.setDeck(0, deck);
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    decks.loadDecks();
    EXPECT_EQ(idAt(decks.getDeck(0), 1), 0u) << "the player has taken him out";
}

TEST_F(DeckManagerTest, WhoIsNewerThanTheMasterDataLeavesWithWhomHeSupports) {
    constexpr int kNew = 5;
    storeCharacter(kNew, 99);
    const UserDeckModel::Slot members[]{{1, kNew}, {2}};
    UserDeckModel::insert(0, 1, members, kShip, true);
    decks.loadDecks();
    UserCharacterModel::deleteCharacterIfExist({1});
    // Character 5 stands unseen behind the one who leaves. His id must not be sent as the
    // supporter of an empty place.
    decks.updateDecksCharacter(1, {});
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(
        server.takeBodies(kCrewsPath),
        ElementsAre(HasSubstr(R"("1":{"user_character_id":null,"versus_child_character_id":null,)"
                              R"("default_multiple_child_character_index":null,)"
                              R"("support_user_character_id":null})")));
}

// Who supports him isn't free for anything else.
TEST_F(DeckManagerTest, WhoEvolvesIntoSomebodyNewKeepsPlaceAndSupporter) {
    const UserDeckModel::Slot members[]{{1}, {2, 4}};
    UserDeckModel::insert(0, 1, members, kShip, true);
    decks.loadDecks();
    const JsonTree evolved(characterText(2, 99));
    CharacterDataManager::apply({.characters = {evolved}});
    // The place looks empty, but somebody still stands there. So supporter 4 goes on counting,
    // unlike one behind a place that really is empty.
    EXPECT_FALSE(decks.getDeck(0).getCharacterData(1));
    EXPECT_TRUE(decks.getDeck(0).isSameCharacterInDeck(4));
    EXPECT_EQ(DeckedCharacters::count(4), 1);
    // The player puts somebody elsewhere.
    DeckDraft draft(decks, 0);
    draft.put(2, DeckCharacter(CharacterDataFactory::createHoldCharacter(3)));
    // The draft can't show 2 either, but has to carry him from place 1 to place 3 together with
    // his supporter.
    draft.exchange(1, 3);
    draft.keep();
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
    // An id of 0 marks him as not the player's own. At place 1 he goes and takes the supporter
    // behind him along; at place 2 only he goes, and the member stays.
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
    // Works on the copy alone, without setDeck: a supporter leaves with his member, even if the
    // place is filled again at once.
    deck.setSupportCharacterData(2, DeckCharacter(CharacterDataFactory::createHoldCharacter(4)));
    deck.setCharacterData(2, nullptr);
    deck.setCharacterData(2, own);
    EXPECT_FALSE(deck.getSupportCharacterData(2)) << "he came with somebody else";
}

TEST_F(DeckManagerTest, FindsWhatKeepsCoopCrewsFromFighting) {
    using enum DeckFault;
    addRows<masterdb8::MstCoopBanCharacter>("serverId, characterId", "(1, 11), (2, 21)");
    UserDeckModel::insert(3, 1, {}, kShip, false);
    UserDeckModel::insert(3, 2, {}, kShip, false);
    auto& coop = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
    coop.loadDecks();
    UserDataManager::getInstance().saveUserJSON(JsonTree(R"({"id":1,"max_deck_cost":100})"));
    constexpr int kTooMuch = 101;
    // The second captain is spared the ban and the cost, but has to be there. A ban is told before
    // the rest: the last crew also costs 101 of 100 and lacks its second captain.
    const struct {
        const char* name;
        DeckCharacter captain;
        DeckCharacter second;
        DeckCharacter third;
        std::optional<DeckFault> fault;
    } kCases[] = {
        {"sound", makeCharacter(12), makeCharacter(13), makeCharacter(14), {}},
        {"banned", makeCharacter(12), makeCharacter(13), makeCharacter(11), BannedCharacter},
        {"the second captain may be banned", makeCharacter(12), makeCharacter(11), {}, {}},
        {"dear", makeCharacter(12, kTooMuch), makeCharacter(13), {}, CostOver},
        {"the second captain costs nothing",
         makeCharacter(12),
         makeCharacter(13, kTooMuch),
         {},
         {}},
        {"twice", makeCharacter(12), makeCharacter(13), makeCharacter(12), SameCharacter},
        {"one captain", makeCharacter(12), {}, makeCharacter(14), NeedsCaptains},
        {"banned and dear", makeCharacter(11, kTooMuch), {}, {}, BannedCharacter},
    };
    for (const auto& given : kCases) {
        Deck deck(DECK_FORMAT_MULTI_QUEST);
        // Both crews start each round sound and with the same two captains, since a character may
        // stand in two crews. Only crew 1 is changed afterwards, so a fault must be found at index
        // 1.
        deck.setCharacterData(0, makeCharacter(12));
        deck.setCharacterData(1, makeCharacter(13));
        for (size_t index = 0; index < coop.getDeckCount(); ++index) {
            coop.setDeck(index, deck);
        }
        deck.setCharacterData(0, given.captain);
        deck.setCharacterData(1, given.second);
        deck.setCharacterData(2, given.third);
        coop.setDeck(1, deck);
        const auto found = findFaultOfMultiQuestDecks();
        EXPECT_EQ(found.has_value(), given.fault.has_value()) << given.name;
        // A failed expectation doesn't end the round, so both values must exist before they are
        // read.
        if (found && given.fault) {
            EXPECT_EQ(found->fault, *given.fault) << given.name;
            EXPECT_EQ(found->index, 1u) << given.name;
        }
    }
}

TEST_F(DeckManagerTest, LeavesCrewsEmptyThatTheServerHasSo) {
    UserDeckModel::insert(3, 1, {}, kShip, false);
    auto& coop = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
    coop.loadDecks();
    // Asking for 0 gives the first empty place, so even the captain's is free. A player without
    // any stored crews would have got a captain.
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
    // Character 1 leads each of the eight own crews, and the three lent ones are empty.
    EXPECT_EQ(CharacterDataFactory::createHoldLiteCharacter(1)->countInDecks(), 8)
        << "his own crews are still there";
    // Has to reach the lent crew. Written to the player's own, this empty one would take away the
    // captain checked below.
    decks.setDeck(0, trial[0].deck);
    decks.clearTrialDeck();
    EXPECT_EQ(decks.getDeckCount(), 8u);
    EXPECT_TRUE(decks.getDeck(0).isCaptainExist()) << "and stay as they are";
}

}  // namespace
