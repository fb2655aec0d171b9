/*
 * Packs entries of the battle log into text, reads them back and checks which fields arrive, what
 * is mended and what is refused. Taps and attacks go through readShortEntry(), a hit effect with
 * its maps of results and states through readWholeEntry().
 */
#include "battle/partner/LogEntry.h"

#include <gtest/gtest.h>

#include "battle/data/Packing.h"
#include "framework/core/Base64.h"

namespace Quest {
namespace {

// Sixteen bits of length, as the partner's game expects them.
std::string headOf(const std::string& text) {
    return decodeBase64(text).substr(0, 5);
}

TEST(LogEntryTest, TravelsInTheFormThatItsKindNeeds) {
    // The amount doesn't fit into 32 bits, so it would come back changed if it were narrowed on
    // the way.
    LogEntry tap{.kind = LogKind::Tap, .actor = 3, .amount = 5'000'000'000};
    tap.targets = {2};
    tap.withoutAttribute[2] = true;
    // The length is given because the text holds a zero byte, at which a string made from the bare
    // literal would end.
    EXPECT_EQ(headOf(packEntry(tap)), std::string("\xdc\x00\x2a\x01\x01", 5));
    const auto read = readShortEntry(packEntry(tap));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->actor, 3);
    EXPECT_EQ(read->amount, 5'000'000'000);
    EXPECT_EQ(read->targets, std::vector{2});
    EXPECT_TRUE(read->hasNoAttribute(2));
    // A target that the map doesn't name counts as having its attribute.
    EXPECT_FALSE(read->hasNoAttribute(1));

    LogEntry hit{.kind = LogKind::HitEffect, .team = Team::Enemies};
    hit.hitResults[2][1] = 700;
    hit.states[14].turn = 3;
    hit.barriers[4].slots = "[1,5]";
    hit.territories = {{.type = Territory::Kind::AllAllies, .turn = 2}};
    EXPECT_EQ(headOf(packEntry(hit)), std::string("\xdc\x00\x31\x00\x07", 5));
    const auto whole = readWholeEntry(packEntry(hit));
    ASSERT_TRUE(whole);
    EXPECT_EQ(whole->hitResults.at(2).at(1), 700);
    EXPECT_EQ(whole->states.at(14).turn, 3);
    // The record carries the slots as text, and copyTo() turns "[1,5]" into the numbers 1 and 5.
    Barrier barrier;
    whole->barriers.at(4).copyTo(barrier);
    EXPECT_EQ(barrier.slots, (std::vector{1, 5}));
    EXPECT_EQ(whole->territories.size(), 1u);
}

TEST(LogEntryTest, TakesNothingFromOutsideAsItComes) {
    LogEntry entry{.kind = LogKind::EnemyAttack, .actor = 17};
    entry.attackers = {0, 9, 2};
    entry.targets = {1, 2};
    entry.amounts = {10, 20, 30};
    const auto read = readShortEntry(packEntry(entry));
    ASSERT_TRUE(read);
    // Places out of range become -1: actor 17 here and attacker 9 below. With two targets the
    // lists of three are cut to two, so {0, 9, 2} arrives as {0, -1}.
    EXPECT_EQ(read->actor, -1);
    EXPECT_EQ(read->attackers, (std::vector{0, -1}));
    EXPECT_EQ(read->amounts.size(), 2u);

    // These aren't mended like the places above: a kind, text or team that doesn't fit makes the
    // reader refuse the whole entry.
    const LogEntry strange[]{
        {.kind = LogKind::None},
        {.kind = LogKind::TiredList},
        {.kind = static_cast<LogKind>(35)},
        {.kind = LogKind::DamagedWithEffect, .text = "../../kept.ssd"},
        {.kind = LogKind::DamagedWithEffect, .team = static_cast<Team>(7)},
    };
    for (const LogEntry& other : strange) {
        EXPECT_FALSE(readShortEntry(packEntry(other))) << static_cast<int>(other.kind);
    }
    EXPECT_FALSE(readShortEntry("no entry"));
    EXPECT_FALSE(readShortEntry(""));
    // This entry is cut in half below, while a whole tap has been read above, so the cut is what
    // gets it refused.
    const std::string text = packEntry({.kind = LogKind::Tap});
    EXPECT_FALSE(readShortEntry(text.substr(0, text.size() / 2)));
}

}  // namespace
}  // namespace Quest
