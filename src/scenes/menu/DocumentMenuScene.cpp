/*
 * Shows a list of six buttons and opens what the tapped one stands for. The integer tag of a
 * button is all that itemTouchSelected has to go by: two tags lead to web pages, the others are
 * cast back to a Document and pushed as a scene of their own.
 */
#include "scenes/menu/DocumentMenuScene.h"

#include "framework/core/KorvelCommon.h"
#include "framework/platform/AppBridge.h"
#include "framework/ui/list/WNListViewItem.h"
#include "scenes/menu/DocumentScene.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"

namespace {

constexpr float kDocumentsHeight = 310;

// These two are web pages. The others are tagged with their Document.
enum DocumentEntry { TERMS = 100, PRIVACY };

}  // namespace

void DocumentMenuScene::initAppearance() {
    using namespace rzresource::misc_menu;
    addFrame();
    setSceneTitleWithBackButton(ACCEPTABLE_USER_POLICY_ETC, true);
    addScrollView({{ACCEPTABLE_USER_POLICY, TERMS},
                   {PRIVACY_POLICY, PRIVACY},
                   {ABOUT_CHEATING, static_cast<int>(Document::AboutCheating)},
                   {COPYRIGHT, static_cast<int>(Document::Copyright)},
                   {PRIVACY_OPTIONS, static_cast<int>(Document::Consent)},
                   {CREDIT, static_cast<int>(Document::Credits)}},
                  kDocumentsHeight);
    setInformationBarText(CONFIRM_ACCEPTABLE_POLICY_ETC);
    startFade();
}

void DocumentMenuScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                          lussetApp::ui::WNListViewEventArgs* args) {
    SoundManager::playTapSE();
    const int entry = args->item->getNode()->getTag();
    switch (entry) {
    case TERMS: execUrlScheme(KorvelCommon::m_terms_of_service_url.c_str()); break;
    case PRIVACY: execUrlScheme(KorvelCommon::m_privacy_policy_url.c_str()); break;
    // A further web page needs its own case, or its tag would be taken for a Document. The values
    // of Document must stay clear of 100 and 101, which the two web pages use.
    default: pushScene(new DocumentScene(static_cast<Document>(entry)));
    }
}

void DocumentMenuScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}
