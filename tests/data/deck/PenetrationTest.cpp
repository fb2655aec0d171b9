/*
 * Checks how the levels and the shared attribute of a crew become rates of penetration. Points or
 * heads are counted first and then looked up in a table, where a number beyond its end gives 0 and
 * not the last rate.
 */
#include "data/deck/Penetration.h"

#include "data/character/CharacterDataFactory.h"
#include "tests/kit/MasterTest.h"

namespace {

// getLevelRate accepts this local type, so it finds the limits by these field names.
struct Limit {
    int levelLimitBreakDeckTotalMin;
    int levelLimitBreakDeckTotalMax;
    double coefficient;
};

TEST(PenetrationTest, levelsBeyondTheUsualHighestCountByPlace) {
    LevelPoints points;
    points.addCaptain(110);
    points.addMember(120);
    points.addMember(90);  // takes away from the other one
    points.addSupporter(104);
    points.addSupporter(103);
    EXPECT_EQ(points.get(), 40 + 10 + 1);

    const std::vector<Limit> limits{{0, 0, 0}, {1, 50, 0.1}, {51, 500, 0.2}};
    // 51 is the lowest number of the last range and already belongs to it.
    EXPECT_EQ(getLevelRate(points.get(), limits), 0.2);
    EXPECT_EQ(getLevelRate(501, limits), 0);
}

TEST(PenetrationTest, aSharedRateIsThatOfTheGreatestNumber) {
    const std::vector<double> rates{0.1, 0.2, 0.3};
    const auto rateFor = [&rates](int first, int second) {
        const std::vector<int> codes{2, 4};
        // A count of n takes the rate at n - 1, so 3 gives 0.3 and 4 finds none.
        return getSharedRate(codes, rates, [=](int code) { return code == 2 ? first : second; });
    };
    EXPECT_EQ(rateFor(3, 1).rate, 0.3);
    EXPECT_EQ(rateFor(1, 2).code, 4);
    EXPECT_EQ(rateFor(4, 1).rate, 0) << "more than the skill knows";
    EXPECT_EQ(rateFor(0, 0).code, 0);
}

struct CrewPenetrationTest : MasterTest {
    CrewPenetrationTest() { addSampleRows(); }

    static DeckCharacter character(int id, int potentialLevel) {
        std::shared_ptr<CharacterDataDetail> made =
            CharacterDataFactory::createCharacterDataFromMasterData(id);
        made->potentialSkills[0].level = potentialLevel;
        return made;
    }
};

TEST_F(CrewPenetrationTest, countsWhoSharesTheAttributeOfAReleasedSkill) {
    Deck deck;
    // Both have attribute 2, and the skill that counts it; one has it at a higher level.
    deck.setCharacterData(0, character(22, 1));
    deck.setCharacterData(1, character(21, 5));
    EXPECT_DOUBLE_EQ(getPenetration(deck).attribute.rate, 0.2);
    EXPECT_EQ(getPenetration(deck).attribute.code, 2);

    const DeckCharacter helper = character(22, 0);
    // The helper's own skill is at level 0, but he is the third with the attribute, which lifts
    // 0.2 to 0.3.
    EXPECT_DOUBLE_EQ(getPenetration(deck, helper.get()).attribute.rate, 0.3);

    auto locked = std::make_shared<CharacterDataDetail>(*deck.getCharacterData(1));
    locked->setLockedPotentialSkill(0, true);
    deck.setCharacterData(1, locked);
    // Still two share the attribute, but with the skill of level 5 locked only that of level 1
    // counts.
    EXPECT_DOUBLE_EQ(getPenetration(deck).attribute.rate, 0.04);
}

}  // namespace
