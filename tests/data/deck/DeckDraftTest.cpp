/*
 * Checks by which rules a draft of a crew takes or refuses somebody, and how its changes reach the
 * crew. A draft is made from a crew that the manager has already loaded; findFault asks about a
 * place without changing the draft, put and exchange work on the draft, and keep writes the
 * touched places back.
 */
#include "data/deck/DeckDraft.h"

#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstCharacter.h"
#include "db/models/AccountCache.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

// Members 1 and 2, 1 supported by 11. The crew may cost 20.
struct DeckDraftTest : NewPlayer {
    DeckDraftTest() {
        TutorialProgress::set(TutorialProgress::kAllDone);
        UserDataManager::getInstance().saveUserJSON(JsonTree(R"({"id":1,"max_deck_cost":20})"));
        // The list must be filled before setDeck can reach crew 0. That crew then costs 5 + 8 + 1
        // = 14, which leaves 6 of the 20.
        crews.loadDecks();
        Deck deck;
        deck.setCharacterData(0, makeCharacter(1));
        deck.setCharacterData(1, makeCharacter(2, 8));
        deck.setSupportCharacterData(0, supporter(11, 1));
        crews.setDeck(0, deck);
    }
    ~DeckDraftTest() override { AccountCache::emptyAll(); }

    // Of use to whoever costs no more than that.
    static std::shared_ptr<CharacterDataDetail> supporter(int id, int cost, int mostCost = 6,
                                                          int level = 1) {
        // This 6 names the kind of target; the limit itself is mostCost, whose default merely has
        // the same value.
        constexpr int kCostTo = 6;
        auto made = makeCharacter(id, cost);
        made->supportSkills = {{.id = 1, .level = level, .targets = {{kCostTo, mostCost}}}};
        return made;
    }

    const MasterDatabases masters;
    DeckManager& crews = DeckManager::getInstance();
};

TEST_F(DeckDraftTest, tellsWhoMayStandWhere) {
    constexpr int kFirst = DeckDraft::SUPPORTERS;
    auto twin = makeCharacter(30);
    twin->groupId = 2;
    // Whoever gives up the place is not counted: 14 - 8 + 14 = 20 still fits at place 1, but 14 +
    // 7 = 21 is too much at the free place 2. Member 1 costs 5 and can be supported up to 6,
    // member 2 costs 8 and cannot.
    const struct {
        const char* name;
        std::shared_ptr<CharacterDataDetail> who;
        int place;
        PlaceFault fault;
    } cases[] = {
        {"a free place", makeCharacter(3, 6), 2, PlaceFault::None},
        {"one too much", makeCharacter(3, 7), 2, PlaceFault::TooDear},
        {"whose place he takes goes", makeCharacter(3, 14), 1, PlaceFault::None},
        {"already there", makeCharacter(2), 0, PlaceFault::InThisCrew},
        {"supports already", supporter(11, 1), 2, PlaceFault::InThisCrew},
        {"another like him", twin, 2, PlaceFault::SameCharacter},
        {"in the place of his like", twin, 1, PlaceFault::None},
        {"supports", supporter(12, 1), kFirst, PlaceFault::None},
        {"of no use to him", supporter(12, 1), kFirst + 1, PlaceFault::NotSupported},
        {"nobody to support", supporter(12, 1), kFirst + 2, PlaceFault::NotSupported},
        {"can't support", makeCharacter(12), kFirst, PlaceFault::NoSupportSkill},
        {"can't support yet", supporter(12, 1, 6, 0), kFirst, PlaceFault::SupportSkillAtZero},
    };
    const DeckDraft draft(crews, 0);
    for (const auto& given : cases) {
        EXPECT_EQ(draft.findFault(*given.who, given.place), given.fault) << given.name;
    }
}

// Whom the player chooses in his lesson, not the friends whom it adds.
TEST_F(DeckDraftTest, wantsSomebodyRareForTheFirstCrew) {
    constexpr int kLesson = 101;
    const auto common = makeCharacter(3, 1);
    common->rarity = 2;
    TutorialProgress::set(kLesson);
    const DeckDraft draft(crews, 0);
    openBox();
    EXPECT_EQ(draft.findFault(*common, 1), PlaceFault::None) << "he has drawn nobody rare";

    addRows<masterdb::MstCharacter>("serverId, groupId, rarity", "(4, 4, 3)");
    storeCharacter(4, 4);
    // The box was opened before 4 was stored, so it has to be told of him. Only then is a common
    // one refused, and only at place 1.
    CharacterBox::update({4});
    EXPECT_EQ(draft.findFault(*common, 1), PlaceFault::TooCommon);
    EXPECT_EQ(draft.findFault(*makeCharacter(4, 1), 1), PlaceFault::None);
    EXPECT_EQ(draft.findFault(*common, 2), PlaceFault::None);
}

TEST_F(DeckDraftTest, changesOnlyTheTouchedPlaces) {
    DeckDraft draft(crews, 0);
    draft.put(0, makeCharacter(3));
    EXPECT_FALSE(draft.at(DeckDraft::SUPPORTERS)) << "stood behind the last one";

    // The crew changes at a place that the draft has not touched. Writing back the whole draft
    // would turn the cost of 9 into 8 again.
    Deck grown = crews.getDeck(0);
    grown.setCharacterData(1, makeCharacter(2, 9));
    crews.setDeck(0, grown);
    draft.keep();
    EXPECT_EQ(crews.getDeck(0).getCharacterData(0)->userCharacterId, 3u);
    EXPECT_EQ(crews.getDeck(0).getCharacterData(1)->cost, 9);

    // Member 3 moves to place 1 and the first place is emptied, so somebody is left but no
    // captain.
    draft.exchange(0, 1);
    draft.put(0, nullptr);
    EXPECT_FALSE(draft.canStand());
}

}  // namespace
