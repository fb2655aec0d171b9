/*
 * Checks which skills a deck and its helper contribute, first as data and then on the screen.
 * Characters made from sample rows fill the captain's, a member's and a supporter's place, and the
 * result is read row by row. The same deck is then shown, and an explanation is opened and closed.
 */
#include "ui/skill/CrewSkills.h"

#include "data/character/CharacterDataFactory.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

TEST_F(FrameTest, TheSkillsOfACrewAreTold) {
    addSampleRows();
    Deck deck;
    const auto kind = [](int characterId) {
        std::shared_ptr<CharacterDataDetail> character =
            CharacterDataFactory::createCharacterDataFromMasterData(characterId);
        // Sets the levels by hand so that the sample characters have skills to tell.
        character->level = 130;
        character->potentialSkills[0].level = 2;
        return character;
    };
    deck.setCharacterData(Deck::CAPTAIN, kind(25));
    deck.setCharacterData(1, kind(21));
    deck.setSupportCharacterData(1, kind(22));
    const auto helper = kind(26);

    const CrewSkills skills = CrewSkills::of(deck, helper.get());
    ASSERT_EQ(skills.rows.size(), 3);
    EXPECT_TRUE(skills.rows[0].forms.empty()) << "a captain leads";
    EXPECT_EQ(skills.rows[1].forms.size(), 2);
    EXPECT_EQ(skills.rows[1].support.size(), 1);
    EXPECT_EQ(skills.rows[2].place, CrewSkills::Place::Helper);
    EXPECT_GT(skills.penetration.attribute.rate, 0);

    // Whoever leads both players of a team has no row, and his skill doesn't count.
    Deck team(DECK_FORMAT_MULTI_QUEST);
    team.setCharacterData(Deck::CAPTAIN, kind(21));
    team.setMultiBattleLeaderCharacterData(kind(25));
    const CrewSkills own = CrewSkills::of(team, nullptr);
    ASSERT_EQ(own.rows.size(), 1);
    EXPECT_EQ(own.rows[0].characterId, 21);

    showCrewSkills(*show(new Screen), deck, helper.get());
    phone.run(1);
    look("crew-skills");
    // The list makes room for an explanation and comes back to its place.
    for (int time = 0; time < 2; ++time) {
        // The same point is tapped both times, so the second round works just if the list has
        // returned to where it was.
        phone.tap(125, 175);
        EXPECT_TRUE(comesToShow("属性ダメージ上限アップ", 0.6));
        look("crew-skill");
        goBack(0.6);
    }
    goBack(0.6);
    EXPECT_FALSE(RZNormalScene::current()->isBusy());
}

}  // namespace
