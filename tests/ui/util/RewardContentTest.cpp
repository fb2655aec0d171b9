/*
 * Turns rewards, given as a type, an id and an amount, into the text and picture shown for them,
 * and compares both with a table. The names come from the rows added first, from fixed words for a
 * type, or from the reward itself.
 */
#include "ui/util/RewardContent.h"

#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct RewardContentTest : FrameTest {};

TEST_F(RewardContentTest, HasANameAndAPicture) {
    // Only the first has a second name, which is joined with a space. They also differ in group:
    // the same 8 gives "Candy＋8" but leaves "Ann the Bold" as it is.
    addRows<MstCharacterModel>("serverId, name, subName, groupId",
                               "(25, 'Ann', 'the Bold', 1), (26, 'Candy', '', 100100)");
    // One row for each of two item types. An id without a row falls back to a general name and
    // picture for ship items, but to empty texts for limit break items.
    addRows<MstLimitBreakItemModel>("uniqueId, itemType, name, thumbnailImageFileName",
                                    "(3, 'Item::ShipEnhance', 'tar', 'tar.png'), (7, "
                                    "'Item::LimitBreak', 'stone', 'stone.png')");
    const struct {
        // Amount is 1 if left out; the later fields are the plus value, an own name and an own
        // picture. An own name wins over the row's, and so does an own picture, unless its file is
        // missing as with "not_there.png". A ticket without an own name shows no amount, while
        // money puts it directly before the unit.
        RewardContent content;
        const char* name;
        // An unknown character still gets a placeholder picture, though its name is empty; an
        // unknown type gets neither.
        const char* icon;
    } cases[] = {
        {{"Character", 25}, "Ann the Bold × 1", "character_0025_t1.png"},
        {{"Character", 26, 2, 8}, "Candy＋8 × 2", "character_0026_t1.png"},
        {{"Character", 25, 1, 8}, "Ann the Bold × 1", "character_0025_t1.png"},
        {{"Character", 99}, "", "common_none_power.png"},
        {{"GiftItem::Money", 0, 500}, "500クレロン", "common_crell_item_t.png"},
        {{"Item::ShipEnhance", 0, 5}, "コーラ × 5", "common_ship_item_t.png"},
        {{"Item::ShipEnhance", 3, 5}, "tar × 5", "tar.png"},
        {{"Item::ShipEnhance", 4, 5}, "コーラ × 5", "common_ship_item_t.png"},
        {{"Item::LimitBreak", 7, 2}, "stone × 2", "stone.png"},
        {{"Item::LimitBreak", 8, 2}, "", ""},
        {{"GiftItem::GachaTicket", 1, 3}, "レア仲間探し", "item_t_gasha_ticket1.png"},
        {{"GiftItem::GachaTicket", 1, 3, 0, "Feast"}, "Feast × 3", "item_t_gasha_ticket1.png"},
        {{"GiftItem::LimitedGachaMedal", 0, 1},
         "虹の酒場メダル × 1",
         "item_t_gasha_limited_medal.png"},
        {{"jewel", 0, 3}, "vazi × 3", "common_jewele_t.png"},
        {{"CHARACTERS", 25}, "Ann the Bold × 1", "character_0025_t1.png"},
        {{"character", 25}, "Ann the Bold × 1", "character_0025_t1.png"},
        {{"gift_item_money", 0, 500}, "500クレロン", "common_crell_item_t.png"},
        {{"GiftItem::ItemLimitBreak", 7, 2}, "stone × 2", "stone.png"},
        {{"item_proficiency", 7, 2}, "stone × 2", "stone.png"},
        {{"item_limit_break", 7, 2, 0, "Own", "common_key_large.png"},
         "Own × 2",
         "common_key_large.png"},
        {{"Item::LimitBreak", 7, 2, 0, "", "not_there.png"}, "stone × 2", "stone.png"},
        {{"item_super_jewel", 0, 1}, "極光の宝石 × 1", "common_aurorajewel_t_B.png"},
        {{"unknown", 0, 1}, "", ""},
        {{"", 0, 1}, "", ""},
    };
    for (const auto& [content, name, icon] : cases) {
        EXPECT_EQ(content.getName(), name) << content.type << " " << content.id;
        EXPECT_EQ(content.getIconFilename(), icon) << content.type << " " << content.id;
    }
}

}  // namespace
