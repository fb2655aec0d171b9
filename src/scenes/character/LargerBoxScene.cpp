#include "scenes/character/LargerBoxScene.h"

#include <algorithm>

#include "data/user/ConfirmAndExecute.h"
#include "data/user/UserDataManager.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "net/http/HttpStatus.h"
#include "sound/SoundManager.h"
#include "text/chara_box_expand.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/chara_box_expand.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/MagicStoneEmptyWindow.h"
#include "ui/stamina/ValueChangeRow.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZSliderPopupItem.h"

namespace text = rzresource::chara_box_expand;

namespace {

constexpr int kPlacesForJewel = 5;
constexpr int kMostJewels = 999;

UserDataObject user() {
    return UserDataManager::getInstance().createUserData();
}

int missingPlaces() {
    return user().getMaxHoldCardNumUpperLimit() - user().getMaxHoldCardNum();
}

ValueChangeRow* addSize(RZPopupWindow* popup) {
    using namespace rzlayout::chara_box_expand;
    auto* row = ValueChangeRow::create(
        "", {BOXEXPAND_POPUP_BASE_VALUE_LABEL, BOXEXPAND_POPUP_BASE_VALUE_LABEL,
             BOXEXPAND_POPUP_ARROW, BOXEXPAND_POPUP_VALUE_LABEL});
    popup->addItem(row);
    popup->addLabel(
        formatText(text::CHARA_BOX_SIZE_WITH_MAX.get(), user().getMaxHoldCardNumUpperLimit()));
    popup->addHeight(RZPopupWindow::MARGIN);
    return row;
}

}  // namespace

void LargerBoxScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_GASHA);
    setSceneTitleWithBackButton(text::TITLE);
    setInformationBarText(text::BOTTOM_INFO);
    startFade();
    m_isBackKeyEnabled = true;
    start();
}

void LargerBoxScene::start() {
    const auto away = popups().closing([this] { leave(); });
    if (missingPlaces() < kPlacesForJewel) {
        RZPopupWindow* popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
        popup->addYesButton(away);
        popup->addHeight(RZPopupWindow::MARGIN);
        popup->addLabel(formatText(text::LINE_4.get(), user().getMaxHoldCardNum()));
        popup->addHeight(RZPopupWindow::MARGIN);
        popup->addLabel(text::BOX_MAX_2);
        popup->addLabel(text::BOX_MAX_1);
        popup->addTitle(text::LINE_1);
        popup->resizeHeight();
        popups().show(popup, away);
    } else if (user().getMagicStone() == 0) {
        popups().show(MagicStoneEmptyWindow::create(*this, {this, &LargerBoxScene::returnFromShop},
                                                    ScreenPopups::BUTTON_PRIORITY),
                      away);
    } else {
        choose();
    }
}

void LargerBoxScene::returnFromShop() {
    popups().close([this] { start(); });
}

// ---- how many -----------------------------------------------------------------------------------

void LargerBoxScene::choose() {
    const auto no = popups().closing([this] {
        unschedule(&LargerBoxScene::showSize);
        leave();
    });
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesNoButton(popups().closing([this] { confirm(); }), no);
    popup->addHeight(12);
    popup->addLabel(text::CONFIRM_TEXT);
    popup->addHeight(RZPopupWindow::MARGIN);
    m_size = addSize(popup);
    m_slider = RZSliderPopupItem::create(
        UtilityForLayout::safeCreateForCCSprite("common_jewele_t.png"), text::MAGIC_JEWEL,
        {.value = 1,
         .minimum = 1,
         .maximum =
             std::min({user().getMagicStone(), missingPlaces() / kPlacesForJewel, kMostJewels}),
         .digits = 3});
    const engine::Size size = m_slider->getContentSize();
    auto* ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    UtilityForKorvel::addChildAt(ground, m_slider, {size.width / 2, 0}, {0.5f, 0});
    popup->addItem(ground);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(text::LINE_3);
    popup->addLabel(text::LINE_2);
    popup->addTitle(text::LINE_1);
    popup->resizeHeight();
    popups().show(popup, no);
    schedule(&LargerBoxScene::showSize);
    showSize(0);
}

void LargerBoxScene::showSize(float) {
    m_jewels = m_slider->getSettingQuantity();
    const int now = user().getMaxHoldCardNum();
    const int then = now + kPlacesForJewel * m_jewels;
    m_size->show(now, then,
                 then < user().getMaxHoldCardNumUpperLimit() ? FontCodes::FONT_COLOR_NORMAL
                                                             : FontCodes::FONT_COLOR_RED);
}

void LargerBoxScene::confirm() {
    unschedule(&LargerBoxScene::showSize);
    const int places = kPlacesForJewel * m_jewels;
    const auto no = popups().closing([this] { choose(); });
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesNoButton(popups().closing([this] { pay(); }), no);
    popup->addHeight(12);
    addSize(popup)->show(user().getMaxHoldCardNum(), user().getMaxHoldCardNum() + places,
                         FontCodes::FONT_COLOR_RED);
    popup->addTextArea(text::CONFIRM_LINE_4, FontCodes::FONT_COLOR_NORMAL,
                       FontCodes::FONT_PATTERN_10);
    popup->addTextArea(formatText(text::CONFIRM_LINE_3.get(), places), FontCodes::FONT_COLOR_NORMAL,
                       FontCodes::FONT_PATTERN_10);
    popup->addColorLabel(formatText(text::CONFIRM_LINE_2.get(), m_jewels),
                         FontCodes::FONT_PATTERN_10);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(text::CONFIRM_LINE_1);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    popups().show(popup, no);
}

// ---- paying -------------------------------------------------------------------------------------

void LargerBoxScene::pay() {
    const int before = user().getMaxHoldCardNum();
    const std::string increment = std::to_string(kPlacesForJewel * m_jewels);
    const auto request = [increment](RZHttpAgent& agent, auto done) {
        confirmAndExecute(
            agent,
            {.confirm = {.path = "/increase_max_character_totals/confirm?increment=" + increment,
                         .judge = judgeNews},
             .execute = {.path = "/increase_max_character_totals/execute.json",
                         .errorHandling = HTTPERROR_HANDLING_RETRY,
                         .statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_GO_TITLE},
                                            {HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}}}},
            done);
    };
    askServer(this, request, [this, before](ASYNC_RESULT result) { paid(result, before); });
}

void LargerBoxScene::paid(ASYNC_RESULT result, int placesBefore) {
    // The player's own figures tell, also when the answer couldn't be read.
    if (user().getMaxHoldCardNum() > placesBefore) {
        showResult();
        return;
    }
    const FastDelegate0 read(this, &LargerBoxScene::confirm);
    if (result != ASYNC_RESULT_IMPORTANT_NEWS ||
        !pushScene(ScreenEntries::importantNews.create(read))) {
        confirm();
    }
}

void LargerBoxScene::showResult() {
    const auto away = popups().closing([this] { leave(); });
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesButton(away);
    popup->addHeight(12);
    popup->addLabel(formatText(text::EXPANDED_LINE_2.get(), user().getMaxHoldCardNum()));
    popup->addLabel(text::EXPANDED_LINE_1);
    popup->addTitle(text::LINE_1);
    popup->resizeHeight();
    popups().show(popup, away);
}

void LargerBoxScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}

void LargerBoxScene::leave() {
    topScene(m_comeBack());
}
