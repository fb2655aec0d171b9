/*
 * Leads from the code to the inbox in steps, each started by the end of the one before: enter the
 * code, send it, fetch the mails, show the server's message, open the inbox. A refused code goes
 * back to the first step with the text still in the box. A failure to fetch the mails doesn't stop
 * the rest.
 */
#include "scenes/menu/SerialCodeScene.h"

#include "data/account/AccountRequests.h"
#include "data/social/MessageDataManager.h"
#include "sound/SoundManager.h"
#include "text/serial_code_scene.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/serial_code_scene.h"
#include "ui/popup/InputPopup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/TapAction.h"

namespace text = rzresource::serial_code_scene;

void SerialCodeScene::initAppearance() {
    using namespace rzlayout::serial_code_scene;
    addFrame();
    setSceneTitleWithBackButton(text::SCENE_TITLE, true);
    setInformationBarText(text::INFORMATION_BAR);
    getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(BACKGROUND));
    getBaseLayer()->addChild(RZTextArea::createTextArea(text::TEXT, TEXT));
    askForCode("");
    startFade();
}

// Opens a new popup for each try: empty at first, later with the code that failed, so the player
// can correct it.
void SerialCodeScene::askForCode(const std::string& code) {
    constexpr int kLongest = 20;
    CodeEnterPopup* popup = CodeEnterPopup::create();
    const auto enter = [this, popup] {
        SoundManager::playTapSE();
        // Copied out first, because the popup may not outlive its removal.
        const std::string entered = popup->getEditBoxText();
        popup->removeFromParent();
        send(entered);
    };
    popup->setup(text::ENTER_CODE_TEXT, kLongest, enter);
    popup->setEditBoxText(code);
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    getBaseLayer()->addChild(popup);
    UIAnimation::showPopup(popup);
}

void SerialCodeScene::send(const std::string& code) {
    const auto request = [code](RZHttpAgent& agent, auto done) {
        AccountRequests::useCode(code, agent, done);
    };
    // The code is captured along with the scene, since the popup that held it is gone when the
    // answer comes.
    askServer(this, request, [this, code](ASYNC_RESULT result, const std::string& message) {
        result == ASYNC_RESULT_SUCCESS ? fetchMails(message) : askForCode(code);
    });
}

// The player is told also if the mails can't be fetched: the inbox asks again.
void SerialCodeScene::fetchMails(const std::string& message) {
    // Where no messages can be received at the moment, the fetching is skipped and the player is
    // told straight away.
    if (!MessageDataManager::isMessageReceivable()) {
        tell(message);
        return;
    }
    askServer(this, MessageDataManager::syncMessages,
              [this, message](ASYNC_RESULT) { tell(message); });
}

void SerialCodeScene::tell(const std::string& message) {
    // Without a message there is no notice to close, so the inbox opens at once.
    if (message.empty()) {
        openMails();
    } else {
        popups().showNotice(message, [this] { openMails(); });
    }
}

void SerialCodeScene::openMails() {
    replaceScene(ScreenEntries::messages.create());
}
