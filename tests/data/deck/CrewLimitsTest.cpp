/*
 * Judges one made-up crew and a helper against quest conditions written into the master data. Each
 * table row gets a quest of its own, so exactly one condition decides, and the test reads both the
 * part of the verdict it concerns and the verdict as a whole. A second test covers the helper who
 * is already in the crew.
 */
#include "data/deck/CrewLimits.h"

#include "db/master/MstQuestCondition.h"
#include "framework/core/TextFormat.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/MasterDatabases.h"

namespace {

// Whatever a test doesn't give is alike for all: cost 5, attribute 1 and type 1. The crew
// therefore differs only where it says so.
DeckCharacter character(int id, int cost = 5, int attribute = 1, int type = 1) {
    auto made = makeCharacter(id, cost);
    made->attribute = attribute;
    made->characterType = type;
    return made;
}

// Captain 1 with supporter 11, and member 2; the helper is 3.
Deck crew() {
    Deck deck;
    deck.setCharacterData(0, character(1));
    deck.setSupportCharacterData(0, character(11, 2));
    deck.setCharacterData(1, character(2, 8, 2));
    return deck;
}

TEST(CrewLimitsTest, judgesACrewByAllConditions) {
    using Verdict = CrewLimits::Verdict;
    using Condition = masterdb3::MstQuestCondition;
    const MasterDatabases masters;
    // Each row names the part of the verdict to read through a pointer to member, so one loop
    // serves them all. For type 9 the dearest member decides: he costs 8, so a limit of 8 lets the
    // crew pass and 7 doesn't.
    const struct {
        int type;
        const char* effects;
        bool Verdict::*part;
        bool isAllowed;
    } kCases[] = {
        {9, R"({"limit":8})", &Verdict::areMembersAllowed, true},
        {9, R"({"limit":7})", &Verdict::areMembersAllowed, false},
        {6, "[1]", &Verdict::areMembersAllowed, false},
        {6, "[1,2]", &Verdict::areMembersAllowed, true},
        {21, R"({"main_character":true,"character_ids":[2]})", &Verdict::areMembersAllowed, false},
        {21, R"({"support_character":true,"character_group_ids":[11]})",
         &Verdict::areMembersAllowed, false},
        {21, R"({"main_character":true,"character_ids":[11]})", &Verdict::areMembersAllowed, true},
        // 5, 2 and 8, and the helper's 5
        {10, R"({"limit":20})", &Verdict::isCostAllowed, true},
        {10, R"({"limit":19})", &Verdict::isCostAllowed, false},
        {17, R"([{"type":"trademarks","limit":[2],"count":1}])", &Verdict::areKindsThere, true},
        {17, R"([{"type":"trademarks","limit":[2],"count":2}])", &Verdict::areKindsThere, false},
        {17, R"([{"type":"character_costs","limit":[6],"count":1}])", &Verdict::areKindsThere,
         true},
        {17, R"([{"type":"something new","limit":[6],"count":1}])", &Verdict::areKindsThere, false},
        {18, "[11]", &Verdict::areSupportersThere, true},
        {18, "[2]", &Verdict::areSupportersThere, false},
        {19, "[11]", &Verdict::areSupportersThere, true},
    };
    // Counted up before use, so the first quest is 501, and no row meets the condition of another.
    int quest = 500;
    for (const auto& given : kCases) {
        addRows<Condition>("questId, conditionType, effectsJson",
                           formatText("(%d, %d, '%s')", ++quest, given.type, given.effects));
        // Has to be there before the limits are read and judged, and it lasts until the end of
        // this turn. An unknown kind is reported and counts as not met, so the crew is turned
        // away.
        std::optional<ExpectedErrors> unknown;
        if (std::string(given.effects).find("something new") != std::string::npos) {
            unknown.emplace("unknown kind of characters");
        }
        // The helper is a temporary that lives until the end of this statement, long enough for
        // the judging; the verdict is kept by value.
        const Verdict verdict = CrewLimits(quest).judge(crew(), character(3).get());
        EXPECT_EQ(verdict.*given.part, given.isAllowed) << given.type << " " << given.effects;
        // With a single condition the whole verdict has to equal its part, which also shows that
        // no other part objects.
        EXPECT_EQ(verdict.isAllowed(), given.isAllowed) << given.type << " " << given.effects;
    }
}

TEST(CrewLimitsTest, forbidsAHelperOfACharacterInTheCrew) {
    const MasterDatabases masters;
    addRows<masterdb3::MstQuestCondition>("questId, conditionType, effectsJson", "(7, 8, '')");
    const CrewLimits limits(7);
    // Helper 2 is also a member of the crew and is turned away, 3 is not in it, and with no helper
    // at all there is nothing to forbid.
    EXPECT_FALSE(limits.judge(crew(), character(2).get()).isAllowed());
    EXPECT_TRUE(limits.judge(crew(), character(3).get()).isAllowed());
    EXPECT_TRUE(limits.judge(crew(), nullptr).isAllowed());
}

}  // namespace
