/*
 * Works out the name and the icon file of a reward from its type and id. The getters reduce the
 * type to a kind, and a title or picture of the reward's own goes before all else. Characters are
 * settled in a branch of their own. For the rest the item row of the master data is asked, and the
 * table of kinds counts only when that row has nothing to show, so the order of these steps
 * decides what the player sees.
 */
#include "ui/util/RewardContent.h"

#include <algorithm>

#include "data/user/Goods.h"
#include "db/models/MissingText.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "framework/core/TextFormat.h"
#include "text/gasha_scene.h"
#include "text/login_stamp.h"
#include "text/shop.h"
#include "text/tobble_errand.h"
#include "text/vinclabattle_gasha.h"
#include "ui/layout/area_map.h"
#include "ui/layout/mapgame_ranking.h"
#include "ui/layout/message_list.h"
#include "ui/layout/tobble_errand.h"
#include "ui/layout/zurovez_eraro_reward.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"

using rzlayout::Layout;
using rzresource::StringResource;

namespace {

constexpr int kStatusPlusGroup = 100100;

// Items that are known by their numbers alone.
MstLimitBreakItemModel findItem(const std::string& kind, int64_t id) {
    // The second search below ignores the kind and takes whatever row has the id, so only these
    // kinds, and those that begin with GreatFeastStone, may use it.
    constexpr const char* kKinds[] = {"LimitBreak",   "Proficiency", "LimitBreakExtension",
                                      "EffectPencil", "LuckDrop",    "StaminaRecoverMeat",
                                      "CoopBook"};
    const MstLimitBreakItemModel item = MstLimitBreakItemModel::getItemModel("Item::" + kind, id);
    const bool isKnownByNumber =
        std::ranges::find(kKinds, kind) != std::end(kKinds) || kind.starts_with("GreatFeastStone");
    // A name is the sign that the first search found something.
    if (!item.name->empty() || !isKnownByNumber) {
        return item;
    }
    const auto other =
        findRows<MstLimitBreakItemModel>(MstLimitBreakItemModel::UniqueId == id).first();
    // With no second match the nameless item goes back, and the callers take its empty fields as
    // the sign to ask findKind.
    return other ? *other : item;
}

// What needs no id, or has one that isn't known yet.
struct Kind {
    std::string_view kind;
    // Each of these pointers may be null, but a row needs either an icon or a file:
    // getIconFilename reads the icon unchecked when there is no file.
    const StringResource* name;
    const StringResource* amount;  // with the quantity
    const Layout* icon;
    const char* file = nullptr;  // in place of the icon
};

// Answers a row of a static table, so the pointer stays valid after the call, or null for a kind
// that isn't listed.
const Kind* findKind(const std::string& kind) {
    using namespace rzlayout::message_list;
    using namespace rzlayout::tobble_errand;
    using namespace rzresource::login_stamp;
    using namespace rzresource::shop;
    namespace errand = rzresource::tobble_errand;
    static const Kind kinds[] = {
        {"Jewel", &JEWEL, &LOGIN_STAMP_BONUS_JEWEL, &TOBBLE_ERRAND_BONUS_ICON_JEWEL},
        {"SuperJewel", &SUPER_JEWEL, &LOGIN_STAMP_BONUS_SUPER_JEWEL,
         &TOBBLE_ERRAND_BONUS_ICON_SUPER_JEWEL},
        {"Money", &MONEY, &LOGIN_STAMP_BONUS_CRELL, &TOBBLE_ERRAND_BONUS_ICON_CRELL},
        {"ExchangePoint", &EXCHANGE_POINT, &LOGIN_STAMP_BONUS_EXCHANGE_POINT,
         &TOBBLE_ERRAND_BONUS_ICON_EXCHANGE_POINT},
        {"FellowshipPoint", &FELLOWSHIP_POINT, &LOGIN_STAMP_BONUS_FRIEND_POINT,
         &TOBBLE_ERRAND_BONUS_ICON_FRIEND_POINT},
        {"QuestKey", &ITEM_QUEST_KEY, &LOGIN_STAMP_BONUS_KEY, &TOBBLE_ERRAND_BONUS_ICON_KEY},
        {"ShipEnhance", &ITEM_SHIP_ENHANCE, &LOGIN_STAMP_BONUS_COLA,
         &TOBBLE_ERRAND_BONUS_ICON_COLA},
        {"CoopMedal", &ITEM_COOP_MEDAL, nullptr, nullptr, "item_t_CoopMedal.png"},
        {"LimitedGachaMedal", nullptr, &LOGIN_STAMP_LIMITED_GASHA_MEDAL,
         &TOBBLE_ERRAND_BONUS_ICON_LIMITED_GASHA_MEDAL},
        {"VinclaBattleStaminaRecover", &ITEM_VINCLA_BATTLE_STAMINA_RECOVER,
         &LOGIN_STAMP_BONUS_VINCLA_STAMINA,
         &TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_STAMINA_RECOVER},
        {"EventOpenPointRecover", &ITEM_EVENT_OPEN_POINT_RECOVER,
         &LOGIN_STAMP_BONUS_EVENT_OPEN_POINT_RECOVER,
         &TOBBLE_ERRAND_BONUS_ICON_REPRINT_POINT_RECOVER},
        {"VinclaProof", nullptr, &errand::TOBBLE_ERRAND_BONUS_ICON_VINCLA_PROOF,
         &TOBBLE_ERRAND_BONUS_ICON_VINCLA_PROOF},
        {"VinclaBossLevelUp", &VINCLA_BOSS_LEVELUP,
         &errand::TOBBLE_ERRAND_BONUS_ICON_VINCLA_LEVELTURBO,
         &TOBBLE_ERRAND_BONUS_ICON_VINCLA_LEVEL_UP},
        {"TreasureTicket", &TREASURE_TICKET, &errand::TOBBLE_ERRAND_BONUS_ICON_TREASURE_TICKET,
         &TOBBLE_ERRAND_BONUS_ICON_TREASURE_TICKET},
        {"PiratesTicket", nullptr, &errand::TOBBLE_ERRAND_BONUS_ICON_PIRATES_TICKET,
         &rzlayout::zurovez_eraro_reward::ICON_PIRATES_TICKET},
        {"TrailTicket", nullptr, &errand::TOBBLE_ERRAND_BONUS_ICON_TRAIL_TICKET,
         &ICON_TRAIL_TICKET},
        {"GachaTicket", nullptr, &rzresource::gasha_scene::RARE_GASHA,
         &rzlayout::mapgame_ranking::RANKING_REWARD_GACHA_TICKET_NORMAL},
        {"Bounty", nullptr, nullptr, &ICON_BOUNTY},
        {"GachaCoinRed", nullptr, nullptr, &ICON_GACHA_COIN_RED},
        {"GachaCoinSilver", nullptr, nullptr, &ICON_GACHA_COIN_SILVER},
        {"VinclaBossTicket", nullptr, nullptr,
         &TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_BOSS_COIN_V2},
        {"VinclaSuperBossTicket", nullptr, nullptr, &ICON_VINCLA_SUPER_BOSS_TICKET},
        {"VinclaEventGachaTicket", nullptr, nullptr,
         &TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_TREASURE_TICKET_V2},
        {"Achievement", nullptr, nullptr, &ICON_ACHIEVEMENT_TITLE},
        {"AdminGift", nullptr, nullptr, &TOBBLE_ERRAND_BONUS_ICON_ADMIN_GIFT},
    };
    // Matches the whole word, case included, so the type must already have been through
    // Goods::kindOf.
    const Kind* const found = std::ranges::find(kinds, kind, &Kind::kind);
    return found == std::end(kinds) ? nullptr : found;
}

// An empty name stays empty, so an unknown reward doesn't show a bare quantity.
std::string amountOf(const std::string& name, int quantity) {
    return name.empty() ? ""
                        : formatText(rzresource::login_stamp::LOGIN_STAMP_BONUS_CHARACTER.get(),
                                     name, quantity);
}

// Empty when the master data has no such character, which amountOf then keeps empty.
std::string characterName(const RewardContent& content) {
    const auto character = MstCharacterModel::createModel(static_cast<int>(content.id));
    if (!character) {
        return "";
    }
    const std::string subName = textOrNothing(character->subName);
    const std::string name =
        subName.empty() ? character->name.value() : character->name.value() + " " + subName;
    // Both conditions count: a plus value on a character of another group is left out, and a zero
    // is not shown.
    return character->groupId == kStatusPlusGroup && content.plusValue != 0
               ? formatText(rzresource::vinclabattle_gasha::COTTON_CANDY_TITLE.get(), name,
                            content.plusValue)
               : name;
}

}  // namespace

std::string RewardContent::getName() const {
    const std::string kind = Goods::kindOf(type);
    if (!title.empty()) {
        return amountOf(title, quantity);
    }
    if (kind == "Character") {
        return amountOf(characterName(*this), quantity);
    }
    const std::string item = findItem(kind, id).name;
    // The table is asked only if the item has no name, so a name in the master data wins over the
    // general one.
    const Kind* const usual = item.empty() ? findKind(kind) : nullptr;
    // An amount text brings its own wording and needs just the quantity; otherwise the name goes
    // through amountOf. With no item row, QuestKey uses its amount text, CoopMedal has only a
    // name, and Bounty has neither and stays empty.
    return usual && usual->amount
               ? formatText(usual->amount->get(), quantity)
               : amountOf(usual && usual->name ? usual->name->get() : item, quantity);
}

std::string RewardContent::getPlainName() const {
    const std::string kind = Goods::kindOf(type);
    if (!title.empty()) {
        return title;
    }
    if (kind == "Character") {
        return characterName(*this);
    }
    const std::string item = findItem(kind, id).name;
    const Kind* const usual = item.empty() ? findKind(kind) : nullptr;
    // For the kinds of isAmount the name text is itself a format that takes the quantity; the
    // others are used as they stand. Without a name in the table the item's own goes back, which
    // may be empty.
    return !usual || !usual->name ? item
           : isAmount()           ? formatText(usual->name->get(), quantity)
                                  : usual->name->get();
}

// Has to agree with the texts in findKind: getPlainName puts the quantity into the name of these
// kinds alone, so a kind added here needs a name text with a place for it.
bool RewardContent::isAmount() const {
    const std::string kind = Goods::kindOf(type);
    return kind == "Money" || kind == "ExchangePoint" || kind == "FellowshipPoint";
}

std::string RewardContent::getIconFilename() const {
    const std::string kind = Goods::kindOf(type);
    // A picture that is named but not there is passed over, and the search goes on by kind.
    if (!image.empty() && UtilityForFile::isExistFile(image)) {
        return image;
    }
    if (kind == "Character") {
        const int character = static_cast<int>(id);
        // A character that the master data doesn't have gets a fixed picture from the area map's
        // layout, instead of a file name made from an unknown id.
        return MstCharacterModel::createModel(character)
                   ? UtilityForCharacter::getCharacterIconFilename(character)
                   : rzlayout::area_map::QUEST_INFO_UNOPEN_CHARACTER_ICON_STRENGTH.getFilename();
    }
    // Here the thumbnail decides, not the name: an item that has a name but no thumbnail still
    // goes on to the table.
    const std::string item = findItem(kind, id).thumbnailImageFileName;
    constexpr int64_t kCola = 1014;
    // This one item has its own picture. The test must come before findKind, whose ShipEnhance row
    // gives the same icon for whatever id.
    if (item.empty() && kind == "ShipEnhance" && id == kCola) {
        return "item_t_scoke_04.png";
    }
    const Kind* const usual = item.empty() ? findKind(kind) : nullptr;
    // The file is tested before the icon because a row with a file, such as CoopMedal, has a null
    // icon. With no row at all the item's thumbnail goes back, empty if it had none.
    return !usual ? item : usual->file ? usual->file : usual->icon->getFilename();
}
