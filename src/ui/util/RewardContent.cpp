#include "ui/util/RewardContent.h"

#include <algorithm>

#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "framework/core/TextFormat.h"
#include "text/gasha_scene.h"
#include "text/login_stamp.h"
#include "text/tobble_errand.h"
#include "text/vinclabattle_gasha.h"
#include "ui/layout/mapgame_ranking.h"
#include "ui/layout/tobble_errand.h"
#include "ui/util/UtilityForCharacter.h"

using rzlayout::Layout;
using rzresource::StringResource;

namespace {

constexpr int kStatusPlusGroup = 100100;
constexpr const char* kTicket = "GiftItem::GachaTicket";

// What needs no id. Ship items have one when they are more than cola.
struct Kind {
    const char* type;
    const Layout* icon;
    const StringResource* name;
};

const Kind* findKind(const std::string& type, int64_t id) {
    if (type == "Item::ShipEnhance" && id > 0) {
        return nullptr;
    }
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
    const std::string name = character->subName->empty()
                                 ? character->name.value()
                                 : character->name.value() + " " + character->subName.value();
    return character->groupId == kStatusPlusGroup && content.plusValue != 0
               ? formatText(rzresource::vinclabattle_gasha::COTTON_CANDY_TITLE.get(), name,
                            content.plusValue)
               : name;
}

}  // namespace

std::string RewardContent::getName() const {
    if (type == "Character") {
        return amountOf(characterName(*this), quantity);
    }
    if (type == kTicket) {
        return title.empty() ? rzresource::gasha_scene::RARE_GASHA.get()
                             : amountOf(title, quantity);
    }
    const std::string item =
        amountOf(MstLimitBreakItemModel::getItemModel(type, id).name, quantity);
    const Kind* const kind = item.empty() ? findKind(type, id) : nullptr;
    return kind ? formatText(kind->name->get(), quantity) : item;
}

std::string RewardContent::getIconFilename() const {
    if (type == "Character") {
        return UtilityForCharacter::getCharacterIconFilename(static_cast<int>(id));
    }
    if (type == kTicket) {
        return rzlayout::mapgame_ranking::RANKING_REWARD_GACHA_TICKET_NORMAL.getFilename();
    }
    const std::string item = MstLimitBreakItemModel::getItemModel(type, id).thumbnailImageFileName;
    const Kind* const kind = item.empty() ? findKind(type, id) : nullptr;
    return kind ? kind->icon->getFilename() : item;
}
