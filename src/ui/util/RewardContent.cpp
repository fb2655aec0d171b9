#include "ui/util/RewardContent.h"

#include <algorithm>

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
constexpr const char* kTicket = "GiftItem::GachaTicket";

// "GiftItem::ItemQuestKey" and "item_quest_key" are "Item::QuestKey".
std::string usualType(std::string type) {
    const auto replaceStart = [&type](std::string_view start, std::string_view with) {
        const bool fits = type.starts_with(start);
        if (fits) {
            type.replace(0, start.size(), with);
        }
        return fits;
    };
    // Gifts of the inbox have names of their own, and so has one of the arena's challenges.
    constexpr std::pair<std::string_view, const char*> kGifts[] = {
        {"CHARACTERS", "Character"},
        {"dpoint", "Jewel"},
        {"user_character", "Character"},
        {"user_achievement", "Achievement"},
        {"gacha_ticket", kTicket},
        {"treasure_ticket_point", "GiftItem::TreasureTicket"},
        {"GiftItem::Achievement", "Achievement"},
        {"GiftItem::ItemAdminGift", "AdminGift"},
    };
    if (const auto* const gift =
            std::ranges::find(kGifts, type, &std::pair<std::string_view, const char*>::first);
        gift != std::end(kGifts)) {
        return gift->second;
    }
    for (const char* const plain : {"money", "fellowship_point", "exchange_point", "coop_medal",
                                    "limited_gacha_medal", "bounty"}) {
        if (type == plain) {
            type.insert(0, "gift_item_");
        }
    }
    if (!type.empty() && type[0] >= 'a' && type[0] <= 'z') {
        replaceStart("gift_item_", "GiftItem::_") || replaceStart("item_", "Item::_") ||
            replaceStart("", "_");
        for (size_t at; (at = type.find('_')) != std::string::npos;) {
            type.erase(at, 1);
            type[at] = static_cast<char>(std::toupper(static_cast<unsigned char>(type[at])));
        }
        replaceStart("Item::GreatFeastStone", "Item::GreatFeastStone::");
    }
    if (type == "Item::SuperJewel") {
        return "GiftItem::ItemSuperJewel";
    }
    if (type != "GiftItem::ItemSuperJewel") {
        replaceStart("GiftItem::Item", "Item::") ||
            replaceStart("GiftItem::Character", "Character") ||
            replaceStart("GiftItem::Jewel", "Jewel");
    }
    return type;
}

// Items that are known by their numbers alone.
MstLimitBreakItemModel findItem(const std::string& type, int64_t id) {
    constexpr const char* kTypes[] = {"Item::LimitBreak",       "Item::Proficiency",
                                      "Item::EffectPencil",     "Item::LimitBreakExtension",
                                      "Item::LuckDrop",         "Item::StaminaRecoverMeat",
                                      "Item::CoopBook",         "Item::GreatFeastStone",
                                      "Item::GreatFeastStone::"};
    const MstLimitBreakItemModel item = MstLimitBreakItemModel::getItemModel(type, id);
    if (!item.name->empty() || std::ranges::find(kTypes, type) == std::end(kTypes)) {
        return item;
    }
    const auto other =
        findRows<MstLimitBreakItemModel>(MstLimitBreakItemModel::UniqueId == id).first();
    return other ? *other : item;
}

// What needs no id, or has one that isn't known yet.
struct Kind {
    const char* type;
    const Layout* icon;
    const StringResource* name;
    const char* file = nullptr;  // in place of the icon
};

const StringResource* findPlainName(const std::string& type) {
    using namespace rzresource::shop;
    static const std::pair<const char*, const StringResource*> kNames[] = {
        {"Jewel", &JEWEL},
        {"GiftItem::ItemSuperJewel", &SUPER_JEWEL},
        {"GiftItem::Money", &MONEY},
        {"GiftItem::ExchangePoint", &EXCHANGE_POINT},
        {"GiftItem::FellowshipPoint", &FELLOWSHIP_POINT},
        {"GiftItem::TreasureTicket", &TREASURE_TICKET},
        {"Item::TreasureTicket", &TREASURE_TICKET},
        {"GiftItem::CoopMedal", &ITEM_COOP_MEDAL},
        {"Item::QuestKey", &ITEM_QUEST_KEY},
        {"Item::ShipEnhance", &ITEM_SHIP_ENHANCE},
        {"Item::VinclaBattleStaminaRecover", &ITEM_VINCLA_BATTLE_STAMINA_RECOVER},
        {"Item::VinclaBossLevelUp", &VINCLA_BOSS_LEVELUP},
        {"Item::EventOpenPointRecover", &ITEM_EVENT_OPEN_POINT_RECOVER},
    };
    const auto found = std::ranges::find(
        kNames, type, [](const auto& name) { return std::string_view(name.first); });
    return found == std::end(kNames) ? nullptr : found->second;
}

const Kind* findKind(const std::string& type) {
    using namespace rzlayout::tobble_errand;
    using namespace rzresource::login_stamp;
    static const Kind kinds[] = {
        {"Jewel", &TOBBLE_ERRAND_BONUS_ICON_JEWEL, &LOGIN_STAMP_BONUS_JEWEL},
        {"GiftItem::ExchangePoint", &TOBBLE_ERRAND_BONUS_ICON_EXCHANGE_POINT,
         &LOGIN_STAMP_BONUS_EXCHANGE_POINT},
        {"Item::QuestKey", &TOBBLE_ERRAND_BONUS_ICON_KEY, &LOGIN_STAMP_BONUS_KEY},
        {"Item::ShipEnhance", &TOBBLE_ERRAND_BONUS_ICON_COLA, &LOGIN_STAMP_BONUS_COLA},
        {"GiftItem::FellowshipPoint", &TOBBLE_ERRAND_BONUS_ICON_FRIEND_POINT,
         &LOGIN_STAMP_BONUS_FRIEND_POINT},
        {"GiftItem::Money", &TOBBLE_ERRAND_BONUS_ICON_CRELL, &LOGIN_STAMP_BONUS_CRELL},
        {"GiftItem::ItemSuperJewel", &TOBBLE_ERRAND_BONUS_ICON_SUPER_JEWEL,
         &LOGIN_STAMP_BONUS_SUPER_JEWEL},
        {"GiftItem::LimitedGachaMedal", &TOBBLE_ERRAND_BONUS_ICON_LIMITED_GASHA_MEDAL,
         &LOGIN_STAMP_LIMITED_GASHA_MEDAL},
        {"Item::VinclaBattleStaminaRecover",
         &TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_STAMINA_RECOVER,
         &LOGIN_STAMP_BONUS_VINCLA_STAMINA},
        {"Item::EventOpenPointRecover", &TOBBLE_ERRAND_BONUS_ICON_REPRINT_POINT_RECOVER,
         &LOGIN_STAMP_BONUS_EVENT_OPEN_POINT_RECOVER},
        {"Item::VinclaProof", &TOBBLE_ERRAND_BONUS_ICON_VINCLA_PROOF,
         &rzresource::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_VINCLA_PROOF},
        {"Item::VinclaBossLevelUp", &TOBBLE_ERRAND_BONUS_ICON_VINCLA_LEVEL_UP,
         &rzresource::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_VINCLA_LEVELTURBO},
        {"Item::TreasureTicket", &TOBBLE_ERRAND_BONUS_ICON_TREASURE_TICKET,
         &rzresource::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_TREASURE_TICKET},
        {"GiftItem::TreasureTicket", &TOBBLE_ERRAND_BONUS_ICON_TREASURE_TICKET,
         &rzresource::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_TREASURE_TICKET},
        {"Item::PiratesTicket", &rzlayout::zurovez_eraro_reward::ICON_PIRATES_TICKET,
         &rzresource::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_PIRATES_TICKET},
        {"Item::TrailTicket", &rzlayout::message_list::ICON_TRAIL_TICKET,
         &rzresource::tobble_errand::TOBBLE_ERRAND_BONUS_ICON_TRAIL_TICKET},
        {"GiftItem::Bounty", &rzlayout::message_list::ICON_BOUNTY, nullptr},
        {"Item::GachaCoinRed", &rzlayout::message_list::ICON_GACHA_COIN_RED, nullptr},
        {"Item::GachaCoinSilver", &rzlayout::message_list::ICON_GACHA_COIN_SILVER, nullptr},
        {"Item::VinclaBossTicket", &TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_BOSS_COIN_V2, nullptr},
        {"Item::VinclaSuperBossTicket", &rzlayout::message_list::ICON_VINCLA_SUPER_BOSS_TICKET,
         nullptr},
        {"Item::VinclaEventGachaTicket", &TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_TREASURE_TICKET_V2,
         nullptr},
        {"Achievement", &rzlayout::message_list::ICON_ACHIEVEMENT_TITLE, nullptr},
        {"AdminGift", &TOBBLE_ERRAND_BONUS_ICON_ADMIN_GIFT, nullptr},
        {"GiftItem::CoopMedal", nullptr, nullptr, "item_t_CoopMedal.png"},
    };
    const Kind* const found = std::ranges::find(kinds, type, &Kind::type);
    return found == std::end(kinds) ? nullptr : found;
}

std::string amountOf(const std::string& name, int quantity) {
    return name.empty() ? ""
                        : formatText(rzresource::login_stamp::LOGIN_STAMP_BONUS_CHARACTER.get(),
                                     name, quantity);
}

std::string characterName(const RewardContent& content) {
    const auto character = MstCharacterModel::createModel(static_cast<int>(content.id));
    if (!character) {
        return "";
    }
    const std::string subName = textOrNothing(character->subName);
    const std::string name =
        subName.empty() ? character->name.value() : character->name.value() + " " + subName;
    return character->groupId == kStatusPlusGroup && content.plusValue != 0
               ? formatText(rzresource::vinclabattle_gasha::COTTON_CANDY_TITLE.get(), name,
                            content.plusValue)
               : name;
}

}  // namespace

std::string RewardContent::getName() const {
    const std::string usual = usualType(type);
    if (!title.empty()) {
        return amountOf(title, quantity);
    }
    if (usual == "Character") {
        return amountOf(characterName(*this), quantity);
    }
    if (usual == kTicket) {
        return rzresource::gasha_scene::RARE_GASHA.get();
    }
    if (usual == "GiftItem::CoopMedal") {
        return amountOf(rzresource::shop::ITEM_COOP_MEDAL, quantity);
    }
    const std::string item = amountOf(findItem(usual, id).name, quantity);
    const Kind* const kind = item.empty() ? findKind(usual) : nullptr;
    return kind && kind->name ? formatText(kind->name->get(), quantity) : item;
}

std::string RewardContent::getPlainName() const {
    const std::string usual = usualType(type);
    if (!title.empty()) {
        return title;
    }
    if (usual == "Character") {
        return characterName(*this);
    }
    const std::string item = findItem(usual, id).name;
    const StringResource* const name = item.empty() ? findPlainName(usual) : nullptr;
    return !name ? item : isAmount() ? formatText(name->get(), quantity) : name->get();
}

bool RewardContent::isAmount() const {
    const std::string usual = usualType(type);
    return usual == "GiftItem::Money" || usual == "GiftItem::ExchangePoint" ||
           usual == "GiftItem::FellowshipPoint";
}

std::string RewardContent::getIconFilename() const {
    const std::string usual = usualType(type);
    if (!image.empty() && UtilityForFile::isExistFile(image)) {
        return image;
    }
    if (usual == "Character") {
        const int character = static_cast<int>(id);
        return MstCharacterModel::createModel(character)
                   ? UtilityForCharacter::getCharacterIconFilename(character)
                   : rzlayout::area_map::QUEST_INFO_UNOPEN_CHARACTER_ICON_STRENGTH.getFilename();
    }
    if (usual == kTicket) {
        return rzlayout::mapgame_ranking::RANKING_REWARD_GACHA_TICKET_NORMAL.getFilename();
    }
    const std::string item = findItem(usual, id).thumbnailImageFileName;
    constexpr int64_t kCola = 1014;
    if (item.empty() && usual == "Item::ShipEnhance" && id == kCola) {
        return "item_t_scoke_04.png";
    }
    const Kind* const kind = item.empty() ? findKind(usual) : nullptr;
    return !kind ? item : kind->file ? kind->file : kind->icon->getFilename();
}
