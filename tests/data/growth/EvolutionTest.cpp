/*
 * Follows one evolution from the choice of a pattern to the changed crews. Patterns come from
 * master rows and are filled with characters the player owns; executeEvolution then sends them and
 * applies the answer to characters and decks. The steps build on each other, so their order
 * matters.
 */
#include "data/growth/Evolution.h"

#include <gmock/gmock.h>

#include "data/character/CharacterDataFactory.h"
#include "db/master/MstEvolution.h"
#include "db/master/MstEvolutionMaterial.h"
#include "tests/data/deck/CrewOwner.h"

namespace {

struct EvolutionTest : CrewOwner {};

TEST_F(EvolutionTest, EvolvesACharacterAndItsPlacesInCrews) {
    using Evolution = masterdb2::MstEvolution;
    addRows<Evolution>("beforeCharacterId, afterCharacterId, seqNo, recipeId, recipeType, price",
                       "(13, 15, 2, 70, 0, 100), (13, 99, 1, 71, 0, 0), (21, 31, 1, 0, 0, 0),"
                       "(22, 32, 1, 0, 0, 0)");
    // The recipe wants character 14 twice, at the first and third place, with 11 between them.
    addRows<masterdb2::MstEvolutionMaterial>(
        "beforeCharacterId, seqNo, sortNo, materialCharacterId",
        "(13, 2, 1, 14), (13, 2, 2, 11), (13, 2, 3, 14), (13, 1, 1, 14)");
    const UserDeckModel::Slot slots[] = {{2}, {3, 0, 0}};
    UserDeckModel::insert(0, 1, slots, kShip, false);
    decks.loadDecks();
    // Place 1 holds owned character 3, which is of 13 but is read here in its form 21.
    EXPECT_EQ(decks.getDeck(0).getCharacterData(1)->characterId, 21);

    ASSERT_EQ(getEvolutionPatterns(13, 0).size(), 1u) << "nobody knows what the other one gives";
    EXPECT_FALSE(getEvolutionPatterns(13, 0).front().materials[2].character);
    storeCharacter(4, 14, R"(,"quantity":2)");
    // Asked for again, because the earlier pattern was filled before the player had a 14.
    const EvolutionPattern pattern = getEvolutionPatterns(13, 0).front();
    ASSERT_TRUE(pattern.materials[2].character);
    EXPECT_EQ(pattern.materials[0].character, pattern.materials[2].character) << "one stack";
    const auto base = CharacterDataFactory::createHoldCharacter(3);
    // Material 1 still stands in one of the later decks, which is reported ahead of the missing
    // money. Deck 0 holds only 2 and the base itself, so it can stay as it is.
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

    // Clean again, so the check after the success shows that a readable answer leaves the table
    // so.
    UserCharacterModel::setLastSyncTimestamp(1);
    server.answer(path, {.body = R"({"user_character":)" + characterText(3, 15) + "}"});
    // Throws away the request of the failed try, so that only the second one is compared.
    server.takeRequests();
    EXPECT_EQ(evolve(), ASYNC_RESULT_SUCCESS);
    // The materials are sent in the order of their places: 4 for 14, 1 for 11, and 4 again from
    // the same stack of two.
    EXPECT_THAT(
        server.takeBodies(path),
        testing::ElementsAre(R"({"master_user_character_id":3,"slave_user_character_ids":[4,1,4],)"
                             R"("evolution_recipe_id":70})"));
    EXPECT_TRUE(UserCharacterModel::isClean());
    EXPECT_FALSE(UserCharacterModel::isExistCharacter(1));
    EXPECT_FALSE(UserCharacterModel::isExistCharacter(4));
    EXPECT_EQ(decks.getDeck(0).getCharacterData(1)->characterId, 31)
        << "the form that stood there has become this one";
    // So far only the deck in memory was seen; loading shows that the new form was saved as well.
    decks.loadDecks();
    EXPECT_EQ(decks.getDeck(0).getCharacterData(1)->characterId, 31);
}

}  // namespace
