#include "scenes/map/JewelSale.h"

#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "text/areamap.h"
#include "text/initialize.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/stamina/MagicStoneEmptyWindow.h"
#include "ui/util/RewardContent.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::areamap;

void JewelSale::offer(const JewelOffer& offer, Outcomes outcomes) {
    m_offer = offer;
    m_outcomes = std::move(outcomes);
    if (UserDataManager::getInstance().createUserData().getMagicStone() < offer.price) {
        askForShop();
    } else {
        askToOpen();
    }
}

void JewelSale::askForShop() {
    const auto cancel = m_screen.popups().closing(m_outcomes.ended);
    const auto buy = m_screen.popups().closing([this] {
        m_outcomes.ended();
        MagicStoneEmptyWindow::openShop(m_screen, {});
    });
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addTwoButton(text::JEWEL_EVENT_PURCHASE, buy, text::JEWEL_EVENT_CANCEL, cancel);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(text::JEWEL_EVENT_JEWELS_NOT_ENOUGH);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    m_screen.popups().show(popup, cancel);
}

void JewelSale::askToOpen() {
    const int minutes = m_offer.seconds / 60;
    const auto no = m_screen.popups().closing(m_outcomes.ended);
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesNoButton(m_screen.popups().closing([this] { open(); }), no);
    popup->addHeight(RZPopupWindow::MARGIN);
    const std::string notes[] = {
        text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_4,
        text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_3,
        formatText(text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_2.get(), minutes),
        text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_1, m_offer.warning};
    for (const std::string& note : notes) {
        if (!note.empty()) {
            popup->addTextAreaLeft(note, FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_10);
        }
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(RewardContent{.type = "Jewel", .quantity = m_offer.price}.getName());
    popup->addTextArea(formatText(text::JEWEL_EVENT_CONFIRMATION_POPUP_TITLE.get(), minutes));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    m_screen.popups().show(popup, no);
}

void JewelSale::open() {
    const auto end = [this](JewelRelease result) {
        if (result == JewelRelease::Done) {
            m_outcomes.opened();
            m_screen.popups().showNotice(text::JEWEL_EVENT_RELEASED, m_outcomes.ended);
        } else if (result == JewelRelease::ClockIsWrong) {
            m_screen.popups().showNotice(rzresource::initialize::MSG_SET_CORRECT_TIME,
                                         m_outcomes.ended);
        } else {
            m_outcomes.ended();
        }
    };
    askServer(
        &m_screen,
        [this](RZHttpAgent& agent, auto done) { releaseJewelOffer(agent, m_offer, done); }, end);
}
