/*
 * Leads the player from a list of offers to an event opened with jewels. showOffers has to come
 * first, because it stores the outcomes that the later popups call. offer then keeps the chosen
 * offer in m_offer and goes on to the shop question or the confirmation, and open sends the
 * request. The callbacks hold this object by pointer, so it must live as long as its popups and
 * requests.
 */
#include "scenes/map/JewelSale.h"

#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "scenes/map/OfferList.h"
#include "scenes/map/QuestInformationLayer.h"
#include "sound/SoundManager.h"
#include "text/areamap.h"
#include "text/initialize.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/stamina/MagicStoneEmptyWindow.h"
#include "ui/util/RewardContent.h"

namespace text = rzresource::areamap;

void JewelSale::showOffers(const std::vector<MapEntry>& offers, Outcomes outcomes) {
    m_outcomes = std::move(outcomes);
    const auto showDetails = [this](const QuestInfo& quest) {
        SoundManager::playTapSE();
        m_screen.popups().add(
            QuestInformationLayer::create(m_screen, quest, {}, TouchPriority::POPUP));
    };
    m_screen.popups().show(
        createOfferList(offers, {.open = [this](const MapEntry& entry) { offer(entry.offer); },
                                 .showDetails = showDetails}));
    markJewelOffersSeen();
}

void JewelSale::offer(const JewelOffer& offer) {
    SoundManager::playTapSE();
    m_offer = offer;
    // An offer that is already being paid skips the look at the balance and can be confirmed even
    // with too few stones. Otherwise a balance equal to the price is enough.
    if (!isBeingPaid(offer) &&
        UserDataManager::getInstance().createUserData().getMagicStone() < offer.price) {
        askForShop();
    } else {
        askToOpen();
    }
}

void JewelSale::askForShop() {
    const auto buy = [this] {
        // The sale is reported as ended before the shop opens, so buying jewels does not lead back
        // to this offer by itself.
        m_outcomes.ended();
        MagicStoneEmptyWindow::openShop(m_screen, {});
    };
    m_screen.popups().show(
        {.rows = {text::JEWEL_EVENT_JEWELS_NOT_ENOUGH},
         .buttons = {
             {text::JEWEL_EVENT_PURCHASE, buy},
             {.label = text::JEWEL_EVENT_CANCEL, .then = m_outcomes.ended, .isBack = true}}});
}

void JewelSale::askToOpen() {
    const int minutes = m_offer.seconds / 60;
    const std::string notes[] = {
        m_offer.warning, text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_1,
        formatText(text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_2.get(), minutes),
        text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_3,
        text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_4};
    std::string words;
    for (const std::string& note : notes) {
        // The line break goes in front of a note only when there is text before it, so a missing
        // warning leaves no blank first line.
        words += (words.empty() ? "" : "\n") + note;
    }
    m_screen.popups().show(
        {.rows = {lines({formatText(text::JEWEL_EVENT_CONFIRMATION_POPUP_TITLE.get(), minutes),
                         RewardContent{.type = "Jewel", .quantity = m_offer.price}.getName()}),
                  PopupRow::left(words, FontCodes::FONT_PATTERN_10)},
         .buttons = {Popup::yes([this] { open(); }), Popup::no(m_outcomes.ended)}});
}

void JewelSale::open() {
    const auto end = [this](JewelRelease result) {
        if (result == JewelRelease::Done) {
            // The older popups go before the notice is shown, or it would be removed with them.
            // opened is told at once, while ended waits until the notice is closed.
            m_screen.popups().removeAll();
            m_outcomes.opened(m_offer.eventId);
            m_screen.popups().showNotice(text::JEWEL_EVENT_RELEASED, m_outcomes.ended);
        } else if (result == JewelRelease::ClockIsWrong) {
            using namespace rzresource::initialize;
            m_screen.popups().show({.title = POPUP_TITLE_ATTENTION,
                                    .rows = {PopupRow::boxed(MSG_SET_CORRECT_TIME)},
                                    .buttons = {Popup::ok(m_outcomes.ended)}});
        } else {
            m_outcomes.ended();
        }
    };
    askServer(
        &m_screen,
        [this](RZHttpAgent& agent, auto done) { releaseJewelOffer(agent, m_offer, done); }, end);
}
