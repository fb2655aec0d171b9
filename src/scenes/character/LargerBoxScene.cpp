/*
 * Leads the player through buying places: start() checks whether a purchase is possible, choose()
 * asks for the number of jewels, confirm() asks once more, and pay() sends the request. While the
 * slider is open, a scheduled showSize() copies its value to m_jewels, from which the later steps
 * work out price and places. The outcome is judged in paid() by the player's own number of places.
 * Success leads to the result and out of the scene; otherwise the player can come back to
 * confirm() with the same m_jewels.
 */
#include "scenes/character/LargerBoxScene.h"

#include <algorithm>

#include "data/user/ConfirmAndExecute.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "net/http/HttpStatus.h"
#include "sound/SoundManager.h"
#include "text/chara_box_expand.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/chara_box_expand.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/stamina/MagicStoneEmptyWindow.h"
#include "ui/stamina/ValueChangeRow.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZSliderPopupItem.h"

namespace text = rzresource::chara_box_expand;

namespace {

// Places are sold only in whole steps of this size, so start() refuses when fewer than five are
// missing: with 97 of 100 places, no jewel can be spent.
constexpr int kPlacesForJewel = 5;
constexpr int kMostJewels = 999;

UserDataObject user() {
    return UserDataManager::getInstance().createUserData();
}

int missingPlaces() {
    return user().getMaxHoldCardNumUpperLimit() - user().getMaxHoldCardNum();
}

ValueChangeRow* createSize() {
    using namespace rzlayout::chara_box_expand;
    return ValueChangeRow::create(
        "", {BOXEXPAND_POPUP_BASE_VALUE_LABEL, BOXEXPAND_POPUP_BASE_VALUE_LABEL,
             BOXEXPAND_POPUP_ARROW, BOXEXPAND_POPUP_VALUE_LABEL});
}

std::string mostPlaces() {
    return formatText(text::CHARA_BOX_SIZE_WITH_MAX.get(), user().getMaxHoldCardNumUpperLimit());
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

// Also handed to the shop as a callback, so it must judge the player's figures afresh each time.
// The check for places comes first: a player with a full box is told so and not sent to buy
// jewels.
void LargerBoxScene::start() {
    if (missingPlaces() < kPlacesForJewel) {
        popups().show({.title = text::LINE_1,
                       .rows = {lines({text::BOX_MAX_1, text::BOX_MAX_2}),
                                formatText(text::LINE_4.get(), user().getMaxHoldCardNum())},
                       .buttons = {Popup::ok([this] { leave(); })}});
    } else if (user().getMagicStone() == 0) {
        popups().show(MagicStoneEmptyWindow::create(
            [this] {
                MagicStoneEmptyWindow::openShop(*this, {this, &LargerBoxScene::start});
            },
            [this] { leave(); }));
    } else {
        choose();
    }
}

// ---- how many -----------------------------------------------------------------------------------

void LargerBoxScene::choose() {
    m_size = createSize();
    // The maximum is the smallest of three limits. With 12 jewels and 43 missing places, 43 / 5
    // gives 8, so the slider ends at 8. Coming from start(), it is at least 1, as no jewels and
    // fewer than five missing places were ruled out there.
    m_slider = RZSliderPopupItem::create(
        UtilityForLayout::safeCreateForCCSprite("common_jewele_t.png"), text::MAGIC_JEWEL,
        {.value = 1,
         .minimum = 1,
         .maximum =
             std::min({user().getMagicStone(), missingPlaces() / kPlacesForJewel, kMostJewels}),
         .digits = 3});
    // The slider and the size row belong to the open question, so the polling has to end with it.
    // confirm() does the same for the other answer.
    const auto giveUp = [this] {
        unschedule(&LargerBoxScene::showSize);
        leave();
    };
    popups().show({.title = text::LINE_1,
                   .rows = {lines({text::LINE_2, text::LINE_3}), PopupRow::onBlack({m_slider}),
                            lines({mostPlaces(), m_size}), text::CONFIRM_TEXT, 12},
                   .buttons = {Popup::yes([this] { confirm(); }), Popup::no(giveUp)}});
    schedule(&LargerBoxScene::showSize);
    // Fills the row at once, without waiting for the first scheduled call.
    showSize(0);
}

void LargerBoxScene::showSize(float) {
    m_jewels = m_slider->getSettingQuantity();
    const int now = user().getMaxHoldCardNum();
    // With 85 of 100 places, 3 jewels give 100, which is the limit and turns red. With 83 places
    // the slider also ends at 3, but 98 stays in the normal colour.
    const int then = now + kPlacesForJewel * m_jewels;
    m_size->show(now, then,
                 then < user().getMaxHoldCardNumUpperLimit() ? FontCodes::FONT_COLOR_NORMAL
                                                             : FontCodes::FONT_COLOR_RED);
}

void LargerBoxScene::confirm() {
    // From here m_jewels stands still, so the number confirmed is the number paid for. After a
    // failed payment this method runs again with the same value; "no" goes back to choose(), where
    // the slider starts at 1 again.
    unschedule(&LargerBoxScene::showSize);
    const int places = kPlacesForJewel * m_jewels;
    const auto small = [](const std::string& words) {
        return PopupRow(words, FontCodes::FONT_PATTERN_10);
    };
    ValueChangeRow* const size = createSize();
    size->show(user().getMaxHoldCardNum(), user().getMaxHoldCardNum() + places,
               FontCodes::FONT_COLOR_RED);
    popups().show({.rows = {text::CONFIRM_LINE_1,
                            lines({small(formatText(text::CONFIRM_LINE_2.get(), m_jewels)),
                                   small(formatText(text::CONFIRM_LINE_3.get(), places)),
                                   small(text::CONFIRM_LINE_4)}),
                            lines({mostPlaces(), size}), 12},
                   .buttons = {Popup::yes([this] { pay(); }), Popup::no([this] { choose(); })}});
}

// ---- paying -------------------------------------------------------------------------------------

void LargerBoxScene::pay() {
    // Taken before the request goes out, since paid() needs the old number to recognise a
    // purchase.
    const int before = user().getMaxHoldCardNum();
    const std::string increment = std::to_string(kPlacesForJewel * m_jewels);
    // Holds its own copy of the increment, 15 for 3 jewels, and so doesn't depend on the locals of
    // pay().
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
    if (!readNewsFirst(*this, result, {this, &LargerBoxScene::confirm})) {
        confirm();
    }
}

void LargerBoxScene::showResult() {
    popups().show({.title = text::LINE_1,
                   .rows = {lines({text::EXPANDED_LINE_1, formatText(text::EXPANDED_LINE_2.get(),
                                                                     user().getMaxHoldCardNum())}),
                            12},
                   .buttons = {Popup::ok([this] { leave(); })}});
}

void LargerBoxScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}

void LargerBoxScene::leave() {
    // The next screen is made only now, after any purchase, and not when this scene was opened.
    topScene(m_comeBack());
}
