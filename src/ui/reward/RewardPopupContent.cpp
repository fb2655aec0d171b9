/*
 * Turns a reward, or something unlocked, into the texts, picture, ribbon and banner of a popup.
 * For a reward, its kind picks a describe function, which fills the content it is handed; kinds
 * without a case of their own go through the table of amounts. Pictures are stored as functions,
 * so their nodes come into being only when someone calls them, and such a call may return null.
 * Where master data has no row, the content just gets less in it. The unlock popups take no
 * reward: they are put together from fixed texts and what the caller passes.
 */
#include <array>

#include "data/character/CharacterDataFactory.h"
#include "db/master/MstShip.h"
#include "db/models/MasterTable.h"
#include "db/models/MissingText.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "text/common.h"
#include "text/reward.h"
#include "text/tobble_errand.h"
#include "text/worldmap.h"
#include "ui/layout/itemexchange.h"
#include "ui/reward/Reward.h"
#include "ui/reward/RewardPopupLayer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using namespace QuestResult;
using namespace rzresource::common;
using engine::Node;
using engine::Point;
using engine::Sprite;
using rzresource::StringResource;
using Ribbon = RewardPopupContent::Ribbon;

namespace {

// Copies the name and the position into the function, so that it can outlive the arguments. Each
// call makes a new sprite; an empty name, or a file that gives no sprite, yields null.
std::function<Node*()> createPicture(const std::string& fileName, float scale = 1,
                                     const Point& fromMiddle = {}) {
    return [=]() -> Node* {
        Sprite* sprite = fileName.empty() ? nullptr : Sprite::create(fileName);
        if (sprite) {
            sprite->setScale(scale);
            sprite->setPosition(fromMiddle);
        }
        return sprite;
    };
}

// ---- amounts ------------------------------------------------------------------------------------

struct Amount {
    REWARD_KIND kind;
    // References, so the table holds no text of its own; it is taken from them when the lines are
    // built.
    const StringResource& first;  // with the quantity, and with the item's name where it is one
    const StringResource& second;
    const char* picture;  // the item's own where it is null
};

// Null for a kind that is not in the table. The table is static, so the pointer stays good after
// the return.
const Amount* findAmount(REWARD_KIND kind) {
    using namespace rzresource::reward;
    static const Amount kAmounts[] = {
        {REWARD_MONEY, OBTAINED_MONEY_1, OBTAINED_MONEY_2, "common_crell_large.png"},
        {REWARD_JEWEL, OBTAINED_JEWELS_1, OBTAINED_JEWELS_2, "common_jewel_large.png"},
        {REWARD_SHIP_PARTS, OBTAINED_CORA_1, OBTAINED_CORA_2, "common_coke_large.png"},
        {REWARD_FRIEND_POINT, OBTAINED_FRIEND_POINT_1, OBTAINED_FRIEND_POINT_2,
         "common_friendpoint_large.png"},
        {REWARD_QUEST_KEY, OBTAINED_QUEST_KEY_1, OBTAINED_QUEST_KEY_2, "common_key_large.png"},
        {REWARD_EXCHANGE_POINT, OBTAINED_EXCHANGE_POINT_1, OBTAINED_EXCHANGE_POINT_2,
         "common_exchange_point_large.png"},
        {REWARD_LIMIT_BREAK, OBTAINED_LIMITBREAK_ITEM_1, OBTAINED_LIMITBREAK_ITEM_2, nullptr},
        {REWARD_PROFICIENCY, OBTAINED_PROFICIENCY_ITEM_1, OBTAINED_PROFICIENCY_ITEM_2, nullptr},
        {REWARD_TREASURE_TICKET, OBTAINED_TREASURE_TICKET_1, OBTAINED_TREASURE_TICKET_2,
         "item_t_treasure_ticket_large.png"},
        {REWARD_GACHA_TICKET, OBTAINED_GASHA_TICKET_1, OBTAINED_GASHA_TICKET_2, nullptr},
        {REWARD_LIMIT_BREAK_EXTENSION, OBTAINED_LIMITBREAK_ITEM_1, OBTAINED_LIMITBREAK_ITEM_2,
         nullptr},
        {REWARD_ARENA_TICKET, OBTAINED_PIRATES_TICKET_1, OBTAINED_PIRATES_TICKET_2,
         "item_t_zurovez_eraro_ticket_large.png"},
        {REWARD_TRAIL_TICKET, OBTAINED_TRAIL_TICKET_1, OBTAINED_TRAIL_TICKET_2,
         "item_t_trail_ticket_large.png"},
        {REWARD_EFFECT_PENCIL, OBTAINED_LIMITBREAK_ITEM_1, OBTAINED_LIMITBREAK_ITEM_2, nullptr},
        {REWARD_EVENT_OPEN_POINT, OBTAINED_REPRINT_POINT_RECOVER_1,
         OBTAINED_REPRINT_POINT_RECOVER_2, "item_Exchange_eventopen_book.png"},
        {REWARD_RAID_PROOF, OBTAINED_VINCLA_PROOF_1, OBTAINED_VINCLA_PROOF_2,
         "item_Exchange_vincla_symbol.png"},
        {REWARD_STAMINA_MEAT, OBTAINED_LIMITBREAK_ITEM_1, OBTAINED_LIMITBREAK_ITEM_2, nullptr},
        {REWARD_OTHER_ITEM, OBTAINED_LIMITBREAK_ITEM_1, OBTAINED_LIMITBREAK_ITEM_2, nullptr},
        {REWARD_COOP_MEDAL, OBTAINED_JPKO_ITEM_1, OBTAINED_COOP_MEDAL_ITEM_JPKO,
         "item_Exchange_CoopMedal.png"},
        {REWARD_RAID_LEVEL_UP, OBTAINED_VINCLA_BOSS_LEVELUP_1, OBTAINED_VINCLA_BOSS_LEVELUP_2,
         "item_Exchange_vincla_turbo.png"},
        {REWARD_LIMITED_GACHA_MEDAL, OBTAINED_JPKO_ITEM_1, OBTAINED_LIMITED_GASHA_MEDAL_JPKO,
         "item_Exchange_gasha_limited_medal.png"},
        {REWARD_SUPER_JEWEL, OBTAINED_SUPER_JEWEL_1, OBTAINED_SUPER_JEWEL_2,
         "common_aurorajewel_large_B.png"},
    };
    // With nothing found the search gives the end of the table, which must not be read; callers
    // get null for it.
    const Amount* const found = std::ranges::find(kAmounts, kind, &Amount::kind);
    return found == std::end(kAmounts) ? nullptr : found;
}

// Fills lines and picture from the item's master row. Without a row the name is empty and the
// picture stays unset, while the quantity is still told.
void describeItem(const Reward& reward, RewardPopupContent& content) {
    const auto item =
        findRows<MstLimitBreakItemModel>(MstLimitBreakItemModel::UniqueId == reward.id).first();
    content.lines = {formatText(OBTAINED_LIMITBREAK_ITEM_1.get(), reward.quantity,
                                item ? item->name.value() : std::string()),
                     OBTAINED_LIMITBREAK_ITEM_2};
    if (item) {
        std::string file = item->thumbnailImageFileName;
        // The popup's picture differs from the thumbnail in one part of its name: item_t_abc.png
        // becomes item_Exchange_abc.png.
        UtilityForKorvel::strReplace(file, "_t_", "_Exchange_");
        // The scale hangs on the reward's kind, not on the size of the picture.
        const bool isLarge = reward.kind == REWARD_LIMIT_BREAK || reward.kind == REWARD_PROFICIENCY;
        content.picture = createPicture(file, isLarge ? 0.8f : 1);
    }
}

// Works in two steps: first the lines, which describeItem may fill along with a picture, then the
// picture for the kind, which replaces that one. A kind outside the table leaves the content as it
// came.
void describeAmount(const Reward& reward, RewardPopupContent& content) {
    const Amount* const amount = findAmount(reward.kind);
    if (!amount) {
        return;
    }
    // Ship parts count as an item only with an id above 0. For the rest a null picture in the
    // table marks an item, save for the gacha ticket, whose picture is null there because it comes
    // with the reward.
    const bool isItem = reward.kind == REWARD_SHIP_PARTS
                            ? reward.id > 0
                            : !amount->picture && reward.kind != REWARD_GACHA_TICKET;
    if (isItem) {
        describeItem(reward, content);
    } else {
        content.lines = {formatText(amount->first.get(), reward.quantity), amount->second};
    }
    // For ship parts with an id, the picture from describeItem is overwritten here, by the one for
    // UNIQUE_ID_SUPER_COLA or else by the table's. Items with a null picture in the table match no
    // branch and keep their own.
    if (reward.kind == REWARD_GACHA_TICKET) {
        content.picture = createPicture(reward.image);
    } else if (reward.id == MstLimitBreakItemModel::UNIQUE_ID_SUPER_COLA &&
               reward.kind == REWARD_SHIP_PARTS) {
        content.picture = createPicture("common_scoke_large.png");
    } else if (amount->picture) {
        content.picture = createPicture(amount->picture);
    }
}

// ---- characters, and what comes as one ----------------------------------------------------------

struct CharacterKind {
    // A pointer to a member function, so that the table can name a test and the loop can call it
    // on the character at hand.
    bool (CharacterDataLite::*isOne)() const;
    const StringResource& name;
    const StringResource& one;
    const StringResource& several;
};

// Returns two lines in every case. The text for several is used from a quantity of 2 on; 1, and
// also 0, gets the text for one.
std::vector<std::string> characterLines(const CharacterDataLite& character, int64_t quantity) {
    if (character.isNormalCharacter()) {
        std::string stars;
        // One star for each step of rarity: 3 gives three, 0 gives none.
        for (int i = 0; i < character.rarity; ++i) {
            stars += STAR.get();
        }
        return {formatText(BEEN_A_FRIEND_1.get(), character.name, stars),
                quantity > 1 ? formatText(BEEN_A_FRIEND_2_MULTI.get(), quantity)
                             : BEEN_A_FRIEND_2.get()};
    }
    using Lite = CharacterDataLite;
    // The first that fits.
    static const CharacterKind kKinds[] = {
        {&Lite::isLimitBreakStone, OBTAINED_SECRETBOOK_1, OBTAINED_LIMITBREAK_STONE_2,
         OBTAINED_LIMITBREAK_STONE_2_MULTI},
        {&Lite::isSkillBook, OBTAINED_SKILLBOOK_1, OBTAINED_SKILLBOOK_2,
         OBTAINED_SKILLBOOK_2_MULTI},
        {&Lite::isCottonCandy, OBTAINED_COTTON_CANDY_1, OBTAINED_COTTON_CANDY_2,
         OBTAINED_COTTON_CANDY_2_MULTI},
        {&Lite::isSecretBook, OBTAINED_SECRETBOOK_1, OBTAINED_SECRETBOOK_2,
         OBTAINED_SECRETBOOK_2_MULTI},
        {&Lite::isSupportMaterial, OBTAINED_SUPPORT_MATERIAL_1, OBTAINED_SUPPORT_MATERIAL_2,
         OBTAINED_SUPPORT_MATERIAL_2_MULTI},
        {&Lite::isPiratesSkillMaterial, OBTAINED_SECRETBOOK_1, OBTAINED_SECRETBOOK_2,
         OBTAINED_SECRETBOOK_2_MULTI},
    };
    // The order of the table settles it when more than one test holds, so a new kind belongs
    // before any broader one.
    for (const CharacterKind& kind : kKinds) {
        if ((character.*kind.isOne)()) {
            return {formatText(kind.name.get(), character.name),
                    quantity > 1 ? formatText(kind.several.get(), quantity) : kind.one.get()};
        }
    }
    // For what no test claims, the quantity goes into the first line beside the name, and the
    // second line stays the same.
    return {quantity > 1 ? formatText(OBTAINED_EXPITEM_1_MULTI.get(), character.name, quantity)
                         : character.name,
            OBTAINED_EXPITEM_2};
}

// The figure behind the plate's window; a book shows whose it is.
Node* createFigure(const CharacterDataLite& character) {
    constexpr float kScale = 0.55f;
    Node* masked = CCMask::createFromMiddle(
        "world_map_reward_pop_mask.png",
        UtilityForCharacter::getCharacterEntireFilename(character.getActualCharacterId()), {20, 6},
        kScale);
    // Without a masked figure there is nothing to lay on a base, so null goes back to the caller.
    // The base is for normal skill books alone.
    if (!masked || !character.isNormalSkillBook()) {
        return masked;
    }
    Sprite* base = UtilityForLayout::safeCreateForCCSprite(
        rzlayout::itemexchange::GET_ITEM_POPUP_SKILL_BOOK_BASE.getFilename());
    base->setScale(0.75f);
    base->setPosition({-4, 2});
    // A parent without a picture of its own holds both; the base goes in first to lie beneath the
    // figure.
    Node* both = Node::create();
    both->addChild(base);
    both->addChild(masked);
    return both;
}

// Takes what it can from master data, then lets the reward's own image win. With neither, only the
// ribbon is set.
void describeCharacter(const Reward& reward, RewardPopupContent& content) {
    content.ribbon = reward.isNew ? Ribbon::New : Ribbon::Get;
    const std::shared_ptr<const CharacterDataLite> character =
        CharacterDataFactory::createLiteCharacterDataFromMasterData(static_cast<int>(reward.id));
    // The server may know characters that the master data will bring only later.
    if (character) {
        content.lines = characterLines(*character, reward.quantity);
        // The function shares ownership of the character, since it may be called long after this
        // one has returned.
        content.picture = [character] { return createFigure(*character); };
        content.characterId = character->getActualCharacterId();
    }
    // Has to come after the figure, which it replaces; it also gives a picture where the character
    // is unknown.
    if (!reward.image.empty()) {
        content.picture = createPicture(reward.image, 0.8f, {-4, 5});
    }
}

// Name and subname go in before the closing line, so there are one to three lines; a ship without
// a master row has just the last.
void describeShip(const Reward& reward, RewardPopupContent& content) {
    content.titleAnimation = "worldmap_reward_logo_ship_anim.ssd";
    content.banner = "worldmap_reward_ship_logo.png";
    content.ribbon = Ribbon::New;
    // The id is padded to four digits: 12 gives ship_0012_c.png. No master row is needed, so the
    // picture is set even when the name is unknown.
    content.picture = createPicture(formatText("ship_%04d_c.png", reward.id), 0.65f, {0, 10});
    if (const auto* ship = masterRow<masterdb9::MstShip>(reward.id)) {
        content.lines.push_back(ship->name);
        // An empty subname would otherwise take up a blank line.
        if (std::string subName = textOrNothing(ship->subName); !subName.empty()) {
            content.lines.push_back(std::move(subName));
        }
    }
    content.lines.push_back(OBTAINED_SHIP);
}

}  // namespace

RewardPopupContent RewardPopupContent::of(const Reward& reward) {
    RewardPopupContent content;
    // Holds for amounts and gifts; characters, ships and bounties set their own below. A kind that
    // is not even in the table of amounts comes back with this ribbon and nothing else filled in.
    content.ribbon = Ribbon::Get;
    switch (reward.kind) {
    case REWARD_CHARACTER:
    case REWARD_CHARACTERS:
    case REWARD_CHARACTER_SET:
    case REWARD_CHARACTERS_SET: describeCharacter(reward, content); break;
    case REWARD_SHIP: describeShip(reward, content); break;
    case REWARD_BOUNTY:
        // This text takes the quantity as a string, unlike those of the amounts, which are given
        // the number.
        content.lines = {formatText(OBTAINED_BOUNTY.get(), std::to_string(reward.quantity))};
        content.picture =
            createPicture("item_Exchange_pirates_alliance_bounty.png", 0.75f, {-4, 2});
        content.ribbon = Ribbon::None;
        break;
    case REWARD_ADMIN_GIFT:
        // Name and image come with the reward itself; no master data is asked.
        content.lines = {
            formatText(rzresource::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_ADMIN_GIFT.get(),
                       reward.name, reward.quantity),
            rzresource::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_ADMIN_GIFT_SUB};
        content.picture = createPicture(reward.image, 0.8f, {-4, 4});
        break;
    default: describeAmount(reward, content); break;
    }
    return content;
}

// ---- what is unlocked ---------------------------------------------------------------------------

RewardPopupContent RewardPopupContent::nextArea(const std::function<Node*()>& thumbnail,
                                                const std::string& areaName,
                                                const std::vector<std::string>& lines) {
    // Members not named here keep their defaults, so no ribbon is chosen.
    return {.titleAnimation = "worldmap_unlock_pop_logo_anim.ssd",
            .banner = "worldmap_reward_nextarea_logo.png",
            .picture = thumbnail,
            .lines = lines,
            .areaName = areaName};
}

// Builds on nextArea and then replaces banner and picture; the title animation and the area's name
// stay as set there.
RewardPopupContent RewardPopupContent::mission(const std::function<Node*()>& thumbnail,
                                               const std::string& areaName) {
    RewardPopupContent content = nextArea(thumbnail, areaName,
                                          {rzresource::worldmap::MISSION_UNLOCK_POPUP_1,
                                           rzresource::worldmap::MISSION_UNLOCK_POPUP_2});
    content.banner = "worldmap_reward_mission_open.png";
    // Wraps a copy of the thumbnail's function, so that it outlives this call. The mark is added
    // to the node just received, so thumbnail has to hand out a new node each time, not a shared
    // one. It must also hold something to call, as an empty std::function throws.
    content.picture = [thumbnail] {
        Node* area = thumbnail();
        // Null passes through: a thumbnail that can't be made leaves the popup without a picture,
        // not with a mark alone.
        if (area) {
            Sprite* mark = UtilityForLayout::safeCreateForCCSprite("areamap_bg_mission_t.png");
            mark->setPosition(UtilityForKorvel::getNodeCenter(area->getContentSize()));
            area->addChild(mark);
        }
        return area;
    };
    return content;
}

// Needs no thumbnail from the caller: the picture is a fixed file, though its sprite is still made
// only on demand. As in nextArea, the ribbon is left at its default.
RewardPopupContent RewardPopupContent::challengeQuest(const std::string& areaName) {
    return {.titleAnimation = "adventure_clear_pop_title_finish_accept_anim.ssd",
            .banner = "worldmap_reward_unlock_challenge_logo.png",
            .picture = createPicture("worldmap_unlock_challenge.png"),
            .lines = {rzresource::worldmap::CHALLENGE_QUEST_UNLOCK_POPUP_1,
                      rzresource::worldmap::CHALLENGE_QUEST_UNLOCK_POPUP_2},
            .areaName = areaName};
}
