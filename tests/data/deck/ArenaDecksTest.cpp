/*
 * Follows a player's arena crews between memory, the phone's own database and the server, and
 * checks whose version holds when a step fails. The tests mostly load the crews, change some, save
 * them or put them aside, and then load or fetch again. A change stays marked until the server has
 * taken it, and a marked crew wins over what a fetch brings. Emptying the account caches in
 * between plays a restart, so it comes after whatever is meant to be kept.
 */
#include "data/deck/ArenaDecks.h"

#include <gmock/gmock.h>

#include "data/character/CharacterDataManager.h"
#include "data/deck/DeckCharacters.h"
#include "data/deck/DeckedCharacters.h"
#include "data/start/StartSync.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/master/MstCharacter.h"
#include "db/models/Rows.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserModel.h"
#include "db/models/user/UserZurovezEraroDeckModel.h"
#include "framework/json/ServerObject.h"
#include "litesql/Transaction.h"
#include "sample/server/Player.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/UnreadableTable.h"

namespace {

using enum ArenaKind;
using testing::ElementsAre;

constexpr const char* kSave = "/user_pirates_decks/bulk_update";

// A player with characters 1 to 4; the last one has two forms.
class ArenaDecksTest : public NewPlayer {
protected:
    // User character n is character 10 + n of the master data. Only character 14, held as number
    // 4, lists further forms, 21 and 22.
    ArenaDecksTest() {
        addRows<masterdb::MstCharacter>(
            "serverId, groupId, versusChildCharacterIds, versusSkillId",
            "(11, 11, '', 0), (12, 12, '', 0), (13, 13, '', 0), (14, 14, '[21,22]', 0),"
            "(21, 0, '', 9), (22, 0, '', 9)");
        for (int id = 1; id <= 4; ++id) {
            storeCharacter(id, 10 + id);
        }
        UserCharacterModel::setLastSyncTimestamp(1);
    }
    // The crews live in one shared instance that outlasts the fixture, so nothing of this player
    // may stay cached for the next test.
    ~ArenaDecksTest() override { AccountCache::emptyAll(); }

    // Fills the places from 0 in the order of the ids. A form counts from 0 in the character's
    // list, so number 4 with form 1 is character 22; -1 picks none.
    static ArenaDeck crew(const std::vector<int>& ids, int form = -1) {
        ArenaDeck deck;
        DeckCharacters characters;
        int place = 0;
        for (const int id : ids) {
            deck.put(place++, characters.get(static_cast<uint64_t>(id), form));
        }
        return deck;
    }
    // Gives four entries whatever the crew holds, with 0 for a place where nobody can be shown.
    static std::vector<uint64_t> idsOf(const ArenaDeck& deck) {
        std::vector<uint64_t> ids;
        for (int place = 0; place < 4; ++place) {
            ids.push_back(deck.at(place) ? deck.at(place)->userCharacterId : 0);
        }
        return ids;
    }
    int save(ArenaKind kind) {
        return runToEnd([&](const AsyncCallback& done) { decks.save(kind, agent, done); });
    }
    void answerSaves(const std::string& body) { server.answer(kSave, {.body = body}); }

    // Members are made before the constructor's body runs, so the databases are there when it adds
    // its rows.
    MasterDatabases m_master;
    ArenaDecks& decks = ArenaDecks::getInstance();
};

}  // namespace

TEST_F(ArenaDecksTest, TellTheServerWhatHasChanged) {
    answerSaves(R"({"status":"ok"})");
    decks.load();
    EXPECT_EQ(save(Attack), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takeBodies(kSave), testing::IsEmpty()) << "nothing has changed";

    // Positions run on through the kinds: Attack starts at 1, Defence at 9 and GrandParty at 17,
    // so crew 3 of GrandParty is 17 + 3 = 20. Places within a crew are sent counting from 1, and
    // empty ones go along as null.
    decks.set(GrandParty, 3, [] {
        ArenaDeck deck = crew({4}, 1);
        deck.setLeaderPlace(0);
        return deck;
    }());
    EXPECT_EQ(save(GrandParty), ASYNC_RESULT_SUCCESS);
    const std::string body = server.takeBodies(kSave).at(0);
    EXPECT_THAT(body, testing::StartsWith(
                          R"({"user_pirates_decks":[{"position":20,"deck_type":3,"active":false,)"
                          R"("user_pirates_deck_characters":[{"position":1,"user_character_id":4,)"
                          R"("character_type":1,"versus_child_character_id":22,"leader":true},)"
                          R"({"position":2,"user_character_id":null,"character_type":1,)"
                          R"("versus_child_character_id":null})"));

    // Moving the mark changes two crews, though the members of neither: crew 0 at position 1 loses
    // it and crew 4 at position 5 gets it. Both have to be sent.
    decks.setActive(Attack, 4);
    EXPECT_EQ(save(Attack), ASYNC_RESULT_SUCCESS);
    const JsonTree active(server.takeBodies(kSave).at(0));
    std::vector<std::pair<int64_t, bool>> sent;
    for (const yajl_val deck : ServerObject(active).items("user_pirates_decks")) {
        sent.emplace_back(ServerObject(deck).integer("position"),
                          ServerObject(deck).flag("active"));
    }
    EXPECT_THAT(sent, ElementsAre(std::pair(1, false), std::pair(5, true)));

    // All of it is there after a restart.
    decks.load();
    EXPECT_EQ(decks.getActive(Attack), 4u);
    EXPECT_EQ(decks.get(GrandParty, 3).getLeader()->characterId, 22);
    EXPECT_TRUE(decks.getLeader(1));
    EXPECT_FALSE(decks.getLeader(0));
    EXPECT_EQ(DeckedCharacters::count(4), 1);
}

TEST_F(ArenaDecksTest, AreFetchedAgainAfterASaveWithAnUnknownEnd) {
    decks.load();
    decks.set(Defence, 0, crew({1, 2}));
    // A reply without a status doesn't tell whether the crew was taken, so the save fails and the
    // crews count as unknown.
    answerSaves("{}");
    EXPECT_EQ(save(Defence), ASYNC_RESULT_FAILURE);
    EXPECT_TRUE(decks.isUnknown());
    // The player's change isn't lost by that.
    answerSaves(R"({"status":"ok"})");
    // Throws away the request of the failed save, so that the bodies checked below are those of
    // the second one alone.
    server.takeRequests();
    EXPECT_EQ(save(Defence), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takeBodies(kSave), ElementsAre(testing::HasSubstr(R"("position":9)")));
    EXPECT_FALSE(decks.isUnknown());
    // The server has what a full disk couldn't take here, until the next save.
    decks.set(Defence, 0, crew({3}));
    {
        // The limit makes writing on the phone fail while the server takes the crew. The save
        // still succeeds, but isUnknown() stays true until a later save can write it down.
        const ExpectedErrors errors("PhoneNote");
        const FileSizeLimit full(1000);
        EXPECT_EQ(save(Defence), ASYNC_RESULT_SUCCESS);
    }
    EXPECT_TRUE(decks.isUnknown());
    EXPECT_EQ(save(Defence), ASYNC_RESULT_SUCCESS);
    EXPECT_FALSE(decks.isUnknown());
    decks.load();
    EXPECT_THAT(idsOf(decks.get(Defence, 0)), ElementsAre(3, 0, 0, 0));
}

// Whatever keeps the server from taking a crew, the player finds it as he left it.
TEST_F(ArenaDecksTest, StayAsTheyAreUntilTheServerTakesThem) {
    for (const int status : {400, 500}) {
        SCOPED_TRACE(status);
        decks.load();
        decks.set(Defence, 0, crew({1, 2}));
        decks.setActive(Defence, 0);
        // Only the first save is turned away; the one for Attack gets the good answer, so a
        // refused crew and a taken one stand side by side.
        server.answer(kSave, {.status = status, .times = 1});
        EXPECT_EQ(save(Defence), ASYNC_RESULT_FAILURE);
        answerSaves(R"({"status":"ok"})");
        decks.set(Attack, 0, crew({3}));
        EXPECT_EQ(save(Attack), ASYNC_RESULT_SUCCESS);

        AccountCache::emptyAll();
        // The server puts 4 into position 9, gives position 10 to 3 and marks it active. Position
        // 9 and the choice of the active crew are still unsent here, so the player's own hold;
        // position 10 was never touched, so the server's crew comes in.
        server.answer("/user_pirates_decks.json", {.body = R"({"user_pirates_decks":[
            {"position":9,"deck_type":2,"user_pirates_deck_characters":[
                {"position":1,"user_character_id":4}]},
            {"position":10,"deck_type":2,"active":true,"user_pirates_deck_characters":[
                {"position":1,"user_character_id":3}]}]})"});
        EXPECT_EQ(runToEnd([this](const AsyncCallback& done) { decks.fetch(agent, done); }),
                  ASYNC_RESULT_SUCCESS);
        EXPECT_THAT(idsOf(decks.get(Defence, 0)), ElementsAre(1, 2, 0, 0));
        EXPECT_THAT(idsOf(decks.get(Defence, 1)), ElementsAre(3, 0, 0, 0));
        // Attack has no unsent change, and the server's list doesn't have the crew, so it ends up
        // empty.
        EXPECT_THAT(idsOf(decks.get(Attack, 0)), ElementsAre(0, 0, 0, 0)) << "this one was taken";
        EXPECT_EQ(decks.getActive(Defence), 0u);
        server.takeRequests();
        // The change has outlived the failure, the restart and the fetch, and goes out now; after
        // that there is nothing left to send.
        EXPECT_EQ(save(Defence), ASYNC_RESULT_SUCCESS);
        EXPECT_THAT(server.takeBodies(kSave),
                    ElementsAre(testing::HasSubstr(R"("position":9,"deck_type":2,"active":true)")));
        EXPECT_EQ(save(Defence), ASYNC_RESULT_SUCCESS);
        EXPECT_THAT(server.takeBodies(kSave), testing::IsEmpty());
    }
}

TEST_F(ArenaDecksTest, AreSentByTheNextStartWhenTheGameWasPutAside) {
    decks.load();
    decks.set(Defence, 2, crew({1, 2}));
    // Without this the change would be gone with the caches, as no save has been made.
    decks.keepUnsaved();
    AccountCache::emptyAll();
    decks.load();
    EXPECT_THAT(idsOf(decks.get(Defence, 2)), ElementsAre(1, 2, 0, 0));
    answerSaves(R"({"status":"ok"})");
    EXPECT_EQ(save(Defence), ASYNC_RESULT_SUCCESS);
    // Crew 2 of Defence is position 9 + 2 = 11.
    EXPECT_THAT(server.takeBodies(kSave), ElementsAre(testing::HasSubstr(R"("position":11)")));
    decks.load();
    EXPECT_FALSE(decks.hasChanged(Defence, 2));
}

TEST_F(ArenaDecksTest, StayAsThePlayerLeftThemWhenHisCharactersComeAnew) {
    decks.load();
    decks.set(Attack, 0, crew({1, 2}));
    TutorialProgress::set(TutorialProgress::kAllDone);
    UserCharacterModel::beginUpdate();
    server.answer("/user_characters.json", {.body = R"({"page_total":1,"user_characters":[
        {"id":1,"character_id":11},{"id":2,"character_id":12}]})"});
    EXPECT_EQ(runToEnd([this](const AsyncCallback& done) { StartSync::fetchMarked(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    // The characters are fetched anew under the same ids, and the crew has to find them again
    // without losing its members or its mark.
    EXPECT_THAT(idsOf(decks.get(Attack, 0)), ElementsAre(1, 2, 0, 0));
    EXPECT_TRUE(decks.hasChanged(Attack, 0)) << "the server hasn't got it yet";
}

TEST_F(ArenaDecksTest, StayWholeWhenAReadFailsOrAReplyIsUndone) {
    decks.load();
    decks.set(Defence, 0, crew({1, 2}));
    {
        // A load that can't read the characters has to throw before it touches the crews in
        // memory, which are compared right after.
        const UnreadableTable table("UserCharacter_");
        decks.keepUnsaved();
        EXPECT_THROW(decks.load(), litesql::Except);
    }
    ASSERT_THAT(idsOf(decks.get(Defence, 0)), ElementsAre(1, 2, 0, 0));
    {
        // Nothing commits this transaction, so it is undone at the end of the block. Inside,
        // member 2 is character 13; afterwards the crew has to go back to 12 with the database and
        // not keep what it saw.
        const litesql::Transaction lost(korveldb::KorvelDatabase::current.get());
        const JsonTree evolved(characterText(2, 13));
        CharacterDataManager::apply({.characters = {evolved}});
        EXPECT_EQ(decks.get(Defence, 0).at(1)->characterId, 13);
    }
    EXPECT_EQ(decks.get(Defence, 0).at(1)->characterId, 12);
    decks.keepUnsaved();
    decks.load();
    EXPECT_THAT(idsOf(decks.get(Defence, 0)), ElementsAre(1, 2, 0, 0));
}

// Nobody knows yet whether the server takes it.
TEST_F(ArenaDecksTest, AreStillToBeSentWhenTheGameIsPutAsideDuringTheirSave) {
    decks.load();
    decks.set(Attack, 0, crew({3}));
    decks.set(Defence, 0, crew({1, 2}));
    // The save is begun but not run to its end, so the next call comes while the reply is still
    // open. Defence is under way and Attack was never sent; both have to be kept as changed.
    decks.save(Defence, agent, [](RZHttpAgent&, ASYNC_RESULT) {});
    decks.keepUnsaved();
    AccountCache::emptyAll();
    decks.load();
    EXPECT_THAT(idsOf(decks.get(Defence, 0)), ElementsAre(1, 2, 0, 0));
    EXPECT_TRUE(decks.hasChanged(Attack, 0));
    EXPECT_TRUE(decks.hasChanged(Defence, 0));
}

// Made up by themselves, they would stay for good; the next visit makes better ones.
TEST_F(ArenaDecksTest, OfTheEventsFirstVisitAreKeptOnlyIfTheServerTakesThem) {
    decks.load();
    using enum ArenaDecks::FirstCrews;
    // Both kinds of first crews are dropped after a failed save, whichever of the two errors
    // comes, while save() would keep the player's change.
    for (const auto& [kind, status] : {std::pair(Proper, 500), {Least, 400}}) {
        decks.set(AssaultRumble, 0, crew({1}));
        const auto save = [this, kind = kind](const AsyncCallback& done) {
            decks.saveFirstCrews(kind, agent, done);
        };
        server.answer(kSave, {.status = status, .times = 1});
        EXPECT_EQ(runToEnd(save), ASYNC_RESULT_FAILURE);
        EXPECT_FALSE(decks.get(AssaultRumble, 0).hasMainMember());
        // Putting the game aside must not write the dropped crew down, or the load would bring it
        // back.
        decks.keepUnsaved();
        decks.load();
        EXPECT_FALSE(decks.get(AssaultRumble, 0).hasMainMember());
    }
}

TEST_F(ArenaDecksTest, ComeFromTheServerAsAWholeOrNotAtAll) {
    decks.load();
    decks.set(Attack, 0, crew({1, 2}));
    answerSaves(R"({"status":"ok"})");
    // With this crew taken by the server, no unsent change shields it from the fetches below.
    save(Attack);
    const auto fetch = [this](const std::string& body) {
        server.answer("/user_pirates_decks.json", {.body = body});
        return runToEnd([this](const AsyncCallback& done) { decks.fetch(agent, done); });
    };
    // A reply without the list is a failure and leaves the crews as they were.
    EXPECT_EQ(fetch("{}"), ASYNC_RESULT_FAILURE);
    EXPECT_THAT(idsOf(decks.get(Attack, 0)), ElementsAre(1, 2, 0, 0));

    // Position 2 is crew 1 of Attack, with a form for its second member and null for an empty
    // third place. Place 99 and position 200 are out of range and are passed over without spoiling
    // the rest. Crew 0 isn't in the list and is therefore emptied.
    EXPECT_EQ(fetch(R"({"user_pirates_decks":[
        {"position":2,"deck_type":1,"active":true,"user_pirates_deck_characters":[
            {"position":1,"user_character_id":3},
            {"position":2,"user_character_id":4,"versus_child_character_id":22},
            {"position":3,"user_character_id":null},{"position":99,"user_character_id":1}]},
        {"position":200,"user_pirates_deck_characters":[{"position":1,"user_character_id":3}]}]})"),
              ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(idsOf(decks.get(Attack, 0)), ElementsAre(0, 0, 0, 0));
    EXPECT_THAT(idsOf(decks.get(Attack, 1)), ElementsAre(3, 4, 0, 0));
    EXPECT_EQ(decks.get(Attack, 1).at(1)->characterId, 22);
    EXPECT_EQ(decks.getActive(Attack), 1u);
}

TEST_F(ArenaDecksTest, FollowWhatBecomesOfCharacters) {
    decks.load();
    decks.set(AssaultRumble, 7, crew({1, 2}));
    const JsonTree character(characterText(1, 13));
    CharacterDataManager::apply({.characters = {character}});
    // The crew follows the evolution at once, without a new load.
    EXPECT_EQ(decks.get(AssaultRumble, 7).at(0)->characterId, 13);
    answerSaves(R"({"status":"ok"})");
    // Saved first, so that what is seen below comes from the deletion alone.
    save(AssaultRumble);
    // Who is gone leaves his place empty, and the server is asked.
    CharacterDataManager::deleteHoldCharacters({2});
    decks.load();
    // Member 1 keeps his place and nobody moves up.
    EXPECT_THAT(idsOf(decks.get(AssaultRumble, 7)), ElementsAre(1, 0, 0, 0));
    EXPECT_TRUE(decks.isUnknown());
}

TEST_F(ArenaDecksTest, KeepThePlaceOfWhoIsNewerThanTheMasterData) {
    constexpr int kNew = 5;
    // Character 99 has no row in the master data yet, so its owner can be in a crew but can't be
    // shown there.
    storeCharacter(kNew, 99);
    const UserZurovezEraroDeckModel::Slot members[]{{1}, {kNew}};
    UserZurovezEraroDeckModel::insert(17, members, 1);
    answerSaves(R"({"status":"ok"})");
    decks.load();
    // The second place reads as empty, yet the member is still counted as being in a crew, and
    // that isn't taken for an unknown state.
    EXPECT_THAT(idsOf(decks.get(GrandParty, 0)), ElementsAre(1, 0, 0, 0));
    EXPECT_FALSE(decks.isUnknown());
    EXPECT_EQ(DeckedCharacters::count(kNew), 1);
    // Crews of a party change places, and another member evolves into somebody as new.
    const ArenaDeck upper = decks.get(GrandParty, 0);
    decks.set(GrandParty, 0, decks.get(GrandParty, 1));
    decks.set(GrandParty, 1, upper);
    const JsonTree evolved(characterText(1, 99));
    CharacterDataManager::apply({.characters = {evolved}});
    // Now neither member can be shown. The crew looks empty but still counts as filled, so it
    // isn't given to others, and it can't fight.
    EXPECT_THAT(idsOf(decks.get(GrandParty, 1)), ElementsAre(0, 0, 0, 0));
    EXPECT_TRUE(decks.get(GrandParty, 1).hasMainMember()) << "nobody else is to fill it";
    EXPECT_FALSE(decks.get(GrandParty, 1).canFight());
    // The hidden member is sent in his own place, so the server doesn't lose him either.
    EXPECT_EQ(save(GrandParty), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takeBodies(kSave),
                ElementsAre(testing::HasSubstr(R"("position":2,"user_character_id":5)")));

    // With the row there, both members turn up in their old places, and the leader is still at
    // place 1.
    addRows<masterdb::MstCharacter>("serverId, groupId", "(99, 99)");
    decks.load();
    EXPECT_THAT(idsOf(decks.get(GrandParty, 1)), ElementsAre(1, kNew, 0, 0));
    EXPECT_EQ(decks.get(GrandParty, 1).getLeaderPlace(), 1);
}

TEST_F(ArenaDecksTest, AreFoundOnASecondPhone) {
    // The sample server hands out the ids, and the same ones are stored on the phone, so that both
    // sides know the characters in the crew.
    for (int i = 0; i < 3; ++i) {
        server.player()->addCharacter(11);
    }
    const auto& owned = server.player()->characters();
    std::vector<int> ids;
    for (const auto& [id, character] : owned) {
        ids.push_back(static_cast<int>(id));
    }
    for (const int id : ids) {
        storeCharacter(id, 11);
    }
    decks.load();
    decks.set(Defence, 2, crew({ids[0], ids[1]}));
    decks.setActive(Defence, 2);
    EXPECT_EQ(save(Defence), ASYNC_RESULT_SUCCESS);
    // Wipes the phone's crews and sets another active crew, so that what is found after the fetch
    // can only have come from the server.
    UserZurovezEraroDeckModel::deleteAll();
    UserModel::setPADefActiveDeckNo(1);
    AccountCache::emptyAll();
    EXPECT_EQ(runToEnd([this](const AsyncCallback& done) { decks.fetch(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(decks.getActive(Defence), 2u);
    EXPECT_EQ(decks.getActiveDeck(Defence).at(1)->userCharacterId, static_cast<uint64_t>(ids[1]));
}
