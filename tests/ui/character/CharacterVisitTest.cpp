/*
 * Checks which character a visit finds and which pages it then offers, for a player who owns one
 * character: own id 7, of the game's character 24. Visits are asked by own id, by a character
 * object or, through ofKind(), by the game's id. getPages() turns the visit's origin and its
 * opener into an ordered list.
 */
#include "ui/character/CharacterVisit.h"

#include "data/character/CharacterDataFactory.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/user/UserCharacterModel.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using Visit = CharacterVisit;
using Pages = std::vector<Visit::Page>;

struct CharacterVisitTest : NewPlayer {
    // masters is initialised before this body although it is declared below it, so the databases
    // stand when the rows go in.
    CharacterVisitTest() {
        TutorialProgress::set(TutorialProgress::kAllDone);
        addSampleRows();
        UserCharacterModel::updateOrInsertFromJson(Json("{'id': 7, 'character_id': 24}"));
    }
    const MasterDatabases masters;
};

TEST_F(CharacterVisitTest, nobodyIsVisitedWhomThePlayerOrTheGameDoesntKnow) {
    EXPECT_TRUE(Visit::box().of(7).character);
    EXPECT_FALSE(Visit::box().of(8).character);
    EXPECT_FALSE(Visit::highest().ofKind(99999).character);
}

TEST_F(CharacterVisitTest, ofAFormInACrewTheWholeIsVisitedWithTheFormChosen) {
    auto member = CharacterDataFactory::createHoldLiteCharacter(7);
    member->childIndex = 1;
    const Visit visit = Visit::picker().of(*member);
    ASSERT_TRUE(visit.character);
    EXPECT_TRUE(visit.character->hasVersusChildCharacters);
    EXPECT_EQ(visit.character->childIndex, 1);
}

TEST_F(CharacterVisitTest, thePagesGoRoundFromThatOfTheOpener) {
    using enum Visit::Page;
    const auto from = [](Visit::From from, const Visit& visit = {}) {
        Visit opened = visit.of(7);
        opened.from = from;
        return opened.getPages();
    };
    // Quests begins at Normal; GrandParty begins at Arena and carries on round past Coop to
    // Normal.
    EXPECT_EQ(from(Visit::From::Quests), (Pages{Normal, Arena, Coop}));
    EXPECT_EQ(from(Visit::From::GrandParty), (Pages{Arena, Coop, Normal}));
    EXPECT_EQ(from(Visit::From::Arena, Visit::somebodyElses()), (Pages{Arena}));
    EXPECT_EQ(Visit::onOffer().ofKind(1).getPages(), (Pages{Normal, Arena}));

    Visit gone = Visit::box().of(7);
    // Deleted after of(7) has found it: the pages are worked out when asked for, so only Normal is
    // left.
    UserCharacterModel::deleteCharacterIfExist(7);
    EXPECT_EQ(gone.getPages(), (Pages{Normal})) << "somebody who was sold meanwhile";
}

}  // namespace
