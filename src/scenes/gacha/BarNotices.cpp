#include "scenes/gacha/BarNotices.h"

#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "data/start/Login.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/UtilityForKVS.h"
#include "db/models/user/UserShopNoticeModel.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/gacha/MedalList.h"
#include "text/bar.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/bar.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/tutorial/Lesson.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr const char* kMedalsToldAt = "limitedGashaMedal_alertBar";
constexpr int kIcons = 8;

enum class ShopNews { None, Goods, Sale };

// Each is news once, when the player is told of it.
ShopNews takeShopNews() {
    using Notice = UserShopNoticeModel;
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const int64_t unset = UtilityForDateTime::getUnsetTime();
    const int64_t sale = user.getSaleStartAt();
    const int64_t goods = user.getJewelConstraintStartAt();
    const bool hasSale = sale != unset && sale > Notice::getShopNoticeSaleStartAt();
    const bool hasGoods = goods != unset && goods > Notice::getShopNoticeJewelConstraintStartAt();
    if (hasSale) {
        Notice::updateShopNoticeMyPageSaleIcon(true);
    }
    Notice::updateShopNoticeSaleStartAt(sale);
    Notice::updateShopNoticeJewelConstraintStartAt(goods);
    return hasSale                         ? ShopNews::Sale
           : hasGoods && !user.getOnSale() ? ShopNews::Goods
                                           : ShopNews::None;
}

void addIcon(RZNormalScene& bar) {
    using Notice = UserShopNoticeModel;
    const bool isSale = UserDataManager::getInstance().createUserData().getOnSale();
    if (isSale) {
        Notice::updateShopNoticeNeedsNewGoodsIcon(false);
    } else if (!Notice::getShopNoticeNeedsNewGoodsIcon()) {
        return;
    }
    const rzlayout::Layout& place =
        isSale ? rzlayout::bar::SELECTABLE_GASHA_SALE : rzlayout::bar::SELECTABLE_GASHA_NEW_ICON;
    if (RZSSPlayer* icon = RZSSPlayer::create(
            isSale ? "gasha_top_btn_sale_icon_effect.ssd" : "gasha_top_btn_new_icon_effect.ssd",
            0)) {
        icon->setPosition(place.getCenterPoint());
        bar.getBaseLayer()->addChild(icon, kIcons);
    }
}

void tellOfMedals(RZNormalScene& bar) {
    const auto& medals = LimitedGashaMedalDataManager::getInstance();
    const int64_t now = Login::getServerTime();
    if (!medals.hasNearingExpirationLimitedGashaMedal() ||
        !UtilityForKVS::checkIsDayChangedValueFromKVS(kMedalsToldAt, now)) {
        return;
    }
    UtilityForKVS::setTimeToKVS(kMedalsToldAt, now);
    const auto close = bar.popups().closing();
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addItem(MedalList::createAvailable(medals.getAvailableMedals()));
    popup->addTextAreaTitle(rzresource::bar::LIMITED_GASHA_MEDAL_EXPIRATION_INFO_NOTE_B);
    popup->resizeHeight();
    bar.popups().show(popup, close);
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
        UserShopNoticeModel::updateShopNoticeNeedsNewGoodsIcon(true);
    }
    LessonStep step{.words = {rzresource::bar::NOTICE_NEW_GOODS}};
    if (news == ShopNews::Sale) {
        // The words leave room for a jewel.
        step = {.words = {rzresource::bar::NOTICE_START_SALE},
                .picture = &rzlayout::bar::SHOP_NOTICE_GEM_ICON};
    }
    Lesson::show(bar, {step}, goOn, Lesson::BackKey::Taps);
}
