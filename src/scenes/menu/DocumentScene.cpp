/*
 * Shows one document, chosen by the constructor's argument, in one of four ways: a text file that
 * comes with the game, a text downloaded from the server, a consent form, or a plain image for the
 * credits. Both kinds of text end in show, which builds a scrolling area and registers this scene
 * for its touches. The download and the consent form work through callbacks, so initAppearance
 * returns before their content is there.
 */
#include "scenes/menu/DocumentScene.h"

#include <algorithm>
#include <cmath>

#include "framework/platform/AppBridge.h"
#include "net/session/Consent.h"
#include "sound/SoundManager.h"
#include "text/initialize.h"
#include "text/misc_menu.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/app_info.h"
#include "ui/layout/help_detail.h"
#include "ui/popup/Popup.h"
#include "ui/popup/RZConsentModulePopup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/TextAreaImageObject.h"
#include "ui/scene/AskServer.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using namespace rzresource::misc_menu;

namespace {

const engine::Rect kTextArea{12, 50, 293, 325};

struct Page {
    Document document;
    const rzresource::StringResource& title;
    const char* file;  // null for what is no text that comes with the game
};

// Supplies the title and the file for each document. Where the file is null, initAppearance picks
// the content by the Document itself, and whatever it doesn't name there gets the image.
const Page kPages[] = {
    {Document::AboutCheating, ABOUT_CHEATING, nullptr},
    {Document::Copyright, COPYRIGHT, "copy_right.txt"},
    {Document::Consent, PRIVACY_OPTIONS, nullptr},
    {Document::Credits, CREDIT, nullptr},
    {Document::FundSettlement, ACT_ON_SETTLEMENT, "fundsettlement_android.txt"},
    {Document::CommercialTransactions, ACT_ON_SPECIFIED_COMMERCIAL_TRANSACTIONS,
     "specified_commercial_transactions_android.txt"},
    {Document::EnabledDevices, ENABLED_DEVICE, "enabled_device_android.txt"},
};

}  // namespace

void DocumentScene::initAppearance() {
    // The table must have a row for every Document that this scene is opened with, since the
    // search result is used directly.
    const Page& page = *std::ranges::find(kPages, m_document, &Page::document);
    setDimBackground();
    setSceneLongTitleWithBackButton(page.title, true);
    if (page.file) {
        show(UtilityForFile::getFileContents(page.file));
    } else if (m_document == Document::AboutCheating) {
        download();
    } else if (m_document == Document::Consent) {
        askForConsent();
    } else {
        getBaseLayer()->addChild(
            UtilityForLayout::createSpriteFromRZLayout(rzlayout::app_info::WENARA_LOGO_BACKGROUND));
    }
}

void DocumentScene::show(const std::string& text) {
    // A download calls this at least twice, first with the loading text and then with the real
    // one. The old container goes with its scroll view and scroll bar, so texts don't pile up.
    if (m_view) {
        m_view->removeFromParent();
    }
    m_view = engine::Node::create();
    getBaseLayer()->addChild(m_view);
    const rzlayout::Layout& look = rzlayout::help_detail::HELP_TEXT;
    m_text = RZTextArea::createTextAreaAutoResizeHeight(
        text, kTextArea.width,
        {.pattern = look.getFontPattern(), .alignment = look.getAlignment()});
    LTScrollView* view = UtilityForScroll::createScrollView(kTextArea.size(), m_text);
    view->setAnchorPoint({});
    view->setPosition(kTextArea.origin());
    view->registerEventHandler(this);
    m_view->addChild(view);
    UtilityForList::addVerticalScrollBar(m_view, view);
}

// ---- the text that the server keeps -------------------------------------------------------------

void DocumentScene::download() {
    show(LOADING);
    m_documents.startAboutCheatingDocumentResources({this, &DocumentScene::downloaded});
}

void DocumentScene::downloaded(ServerDocuments::DownloadDocumentCallbackMessage* message) {
    const std::string text =
        message->success ? UtilityForFile::getFileContents(message->fileName) : std::string();
    // A download that succeeded but left an empty file counts as failed, and the player is asked
    // to retry.
    if (!text.empty()) {
        show(text);
        return;
    }
    using namespace rzresource::initialize;
    // Retrying goes through download again, which also puts the loading text back.
    popups().show({.rows = {RETRY_UNDER_GOOD_NETWORK_CONDITION},
                   .buttons = {{RETRY, [this] { download(); }},
                               {.label = rzresource::initialize::CANCEL,
                                .then = [this] { popScene(); },
                                .isBack = true}}});
}

// ---- the privacy options ------------------------------------------------------------------------

void DocumentScene::askForConsent() {
    // Runs when the player has answered the form. The choices are captured by value because they
    // are posted later, from within askServer. The scene closes after the post whatever its result
    // was.
    const auto answered = [this](const ConsentChoices& choices) {
        const auto post = [choices](RZHttpAgent& agent, auto done) {
            Consent::instance().postConsentModuleInfos(agent, choices, std::move(done));
        };
        askServer(this, post, [this](ASYNC_RESULT) { popScene(); });
    };
    const auto fetch = [](RZHttpAgent& agent, auto done) {
        Consent::instance().syncConsentModuleInfos(agent, std::move(done));
    };
    askServer(this, fetch, [this, answered](ASYNC_RESULT result) {
        // Without the current settings there is nothing to build the form from, so the scene
        // closes.
        if (result != ASYNC_RESULT_SUCCESS) {
            popScene();
            return;
        }
        constexpr float kBelowTitle = 41;
        m_view = RZConsentModulePopup::create(Consent::instance().getGDPRSignSetting(), answered);
        m_view->setPositionY(m_view->getPositionY() - kBelowTitle);
        getBaseLayer()->addChild(m_view);
        UIAnimation::slidIn(m_view);
    });
}

// ---- touches ------------------------------------------------------------------------------------

void DocumentScene::scrollViewTouchBegan(engine::Touch* touch) {
    // Kept so that the end of the touch can tell a tap from a scroll.
    m_touchStart = touch->getLocation();
}

void DocumentScene::scrollViewTouchEnded(engine::Touch* touch) {
    constexpr float kRange = 10;
    const engine::Point way = touch->getLocation() - m_touchStart;
    // Only a finger that moved at most 10 in each direction counts as a tap. From (100, 200) to
    // (108, 195) it moved 8 and 5, so a link is looked up; to (100, 215) it moved 15, which is a
    // scroll. m_text is set by then, since these events come from the view that show registers.
    const TextAreaImageObject* link = std::abs(way.x) <= kRange && std::abs(way.y) <= kRange
                                          ? m_text->findImageObject(touch->getLocation())
                                          : nullptr;
    if (link && link->kind == TextAreaImageObject::URL) {
        execUrlScheme(link->target.c_str());
    }
}

void DocumentScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}
