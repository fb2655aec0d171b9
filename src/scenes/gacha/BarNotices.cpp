/*
 * Tells the player the news one after the other: first a lesson about the shop, if there is
 * something new, then a lasting sign at the shop's button, then a popup about medals that expire.
 * Without news of the shop the lesson is left out and the rest follows at once. The later steps
 * run from a callback that holds a reference to the bar, so the bar must outlive the lesson.
 */
#include "scenes/gacha/BarNotices.h"

#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "data/shop/ShopNews.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/models/UtilityForKVS.h"
#include "db/models/user/UserShopNoticeModel.h"
#include "scenes/gacha/MedalList.h"
#include "text/bar.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/bar.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/tutorial/Lesson.h"

namespace {

constexpr const char* kMedalsToldAt = "limitedGashaMedal_alertBar";
constexpr int kIcons = 8;

enum class ShopNews { None, Goods, Sale };

// What is new in the shop. It counts as told from then on.
ShopNews takeShopNews() {
    using Notice = UserShopNoticeModel;
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // Both answers are taken before the records are written below, so the writing can't change
    // them.
    const bool hasSale = isSaleNew(user);
    const bool hasGoods = areGoodsNew(user);
    if (hasSale) {
        Notice::updateShopNoticeMyPageSaleIcon(true);
        Notice::updateShopNoticeSaleStartAt(user.getSaleStartAt());
    }
    Notice::updateShopNoticeJewelConstraintStartAt(user.getJewelConstraintStartAt());
    // A new sale comes before new goods. New goods during a sale that is already known give None:
    // the sale's sign is shown then, and no lesson.
    return hasSale                         ? ShopNews::Sale
           : hasGoods && !user.getOnSale() ? ShopNews::Goods
                                           : ShopNews::None;
}

// The sign at the shop's button.
RZSSPlayer* createSign(bool isSale) {
    RZSSPlayer* const sign = RZSSPlayer::create(
        isSale ? "gasha_top_btn_sale_icon_effect.ssd" : "gasha_top_btn_new_icon_effect.ssd", 0);
    if (sign) {
        using namespace rzlayout::bar;
        sign->setPosition(
            (isSale ? SELECTABLE_GASHA_SALE : SELECTABLE_GASHA_NEW_ICON).getCenterPoint());
    }
    return sign;
}

// The shop's button with a light and its sign, while the player is told of the news.
engine::Node* createNewsLight(bool isSale) {
    engine::Node* const light = engine::Node::create();
    if (RZSSPlayer* const button = RZSSPlayer::create("gasha_top_btn_jem_effect.ssd", 0)) {
        button->setPosition(rzlayout::bar::SELECTABLE_GASHA_BTN_SHOP.getCenterPoint());
        light->addChild(button);
    }
    // Order 1 keeps the sign above the shining button.
    if (RZSSPlayer* const sign = createSign(isSale)) {
        light->addChild(sign, 1);
    }
    return light;
}

void addIcon(RZNormalScene& bar) {
    using Notice = UserShopNoticeModel;
    const bool isSale = UserDataManager::getInstance().createUserData().getOnSale();
    // A running sale shows its own sign and drops the stored wish for the sign of new goods, so
    // that this wish doesn't outlast the sale. Without a sale the stored wish alone decides.
    if (isSale) {
        Notice::updateShopNoticeNeedsNewGoodsIcon(false);
    } else if (!Notice::getShopNoticeNeedsNewGoodsIcon()) {
        return;
    }
    if (RZSSPlayer* const sign = createSign(isSale)) {
        bar.getBaseLayer()->addChild(sign, kIcons);
    }
}

void tellOfMedals(RZNormalScene& bar) {
    const auto& medals = LimitedGashaMedalDataManager::getInstance();
    const int64_t now = Login::getServerTime();
    // The popup comes once a day at most. The time is stored only when it is really shown, so a
    // day on which no medal is about to expire doesn't use it up.
    if (!medals.hasNearingExpirationLimitedGashaMedal() ||
        !UtilityForKVS::checkIsDayChangedValueFromKVS(kMedalsToldAt, now, Store::Alternate)) {
        return;
    }
    UtilityForKVS::setTimeToKVS(kMedalsToldAt, now, Store::Alternate);
    bar.popups().show({.rows = {{rzresource::bar::LIMITED_GASHA_MEDAL_EXPIRATION_INFO_NOTE_B,
                                 PopupRow::FONT_COLOR_NORMAL, PopupRow::FONT_PATTERN_16_B},
                                MedalList::createAvailable(medals.getAvailableMedals())},
                       .buttons = {Popup::ok()}});
}

}  // namespace

void BarNotices::show(RZNormalScene& bar) {
    const auto goOn = [&bar] {
        addIcon(bar);
        tellOfMedals(bar);
    };
    const ShopNews news = takeShopNews();
    if (news == ShopNews::None) {
        goOn();
        return;
    }
    if (news == ShopNews::Goods) {
        // Must be stored before goOn runs, because addIcon reads it to decide on the lasting sign.
        UserShopNoticeModel::updateShopNoticeNeedsNewGoodsIcon(true);
    }
    const bool isSale = news == ShopNews::Sale;
    engine::Node* const light = createNewsLight(isSale);
    bar.getBaseLayer()->addChild(light, kIcons);
    LessonStep step{.words = {rzresource::bar::NOTICE_NEW_GOODS},
                    .lifted = {[light] { return light; }}};
    if (isSale) {
        // The words leave room for a jewel.
        step.words = {rzresource::bar::NOTICE_START_SALE};
        step.picture = &rzlayout::bar::SHOP_NOTICE_GEM_ICON;
        step.isPictureInWords = true;
    }
    const auto told = [light, goOn] {
        // The light goes first, since addIcon puts the lasting sign at the same place as the one
        // in the light.
        light->removeFromParent();
        goOn();
    };
    Lesson::show(bar, {step}, told, Lesson::BackKey::Taps);
}
