/*
 * Leads from a list of topics to a list of articles and on to the text of one article, each scene
 * pushed over the one before. Each list scene keeps the entries it has read, and a button's tag is
 * the index of its entry there. The two inner scenes go back by popScene, while the topic list
 * inherits the way back to the menu.
 */
#include "scenes/menu/HelpScenes.h"

#include "framework/platform/AppBridge.h"
#include "framework/ui/list/WNListView.h"
#include "sound/SoundManager.h"
#include "text/help_list.h"
#include "ui/animation/UIAnimation.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr float kHelpHeight = 310;

// Serves topics and articles alike, as it needs nothing but a title.
template <class Entry>
std::vector<MiscMenuBaseScene::MiscButton> buttonsOf(const std::vector<Entry>& entries) {
    std::vector<MiscMenuBaseScene::MiscButton> buttons;
    for (const Entry& entry : entries) {
        // The size is read before the button is added, so the first entry gets tag 0 and the third
        // gets 2.
        buttons.push_back({entry.title, static_cast<int>(buttons.size())});
    }
    return buttons;
}

}  // namespace

void HelpIndexListScene::initAppearance() {
    addFrame();
    setSceneLongTitleWithBackButton(rzresource::help_list::SCENE_TITLE, true);
    setInformationBarText(rzresource::help_list::INFORMATION_BAR);
    m_topics = HelpBook::readTopics();
    m_list = addScrollView(buttonsOf(m_topics), kHelpHeight);
}

void HelpIndexListScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                           lussetApp::ui::WNListViewEventArgs* args) {
    SoundManager::playTapSE();
    // The tag is used as an index without a further check, so m_topics must keep the order it had
    // when the buttons were made.
    const HelpBook::Topic& topic = m_topics[args->item->getNode()->getTag()];
    if (topic.url.empty()) {
        // The new scene takes the topic by value and so doesn't depend on m_topics.
        pushScene(new HelpDataListScene(topic));
    } else {
        execUrlScheme(topic.url.c_str());
    }
}

void HelpIndexListScene::callbackFromPopScene() {
    // Repeats the entrance of the list when the scene above has closed; the list itself is not
    // rebuilt.
    UtilityForList::setListViewSlidein(m_list);
}

void HelpDataListScene::initAppearance() {
    addFrame();
    setSceneLongTitleWithBackButton(m_topic.title);
    setInformationBarText(rzresource::help_list::INFORMATION_BAR);
    m_articles = HelpBook::readArticles(m_topic.id);
    m_list = addScrollView(buttonsOf(m_articles), kHelpHeight);
}

void HelpDataListScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                          lussetApp::ui::WNListViewEventArgs* args) {
    SoundManager::playTapSE();
    // Hands over the whole article, so the detail scene needn't read the file again.
    pushScene(new HelpDetailScene(m_articles[args->item->getNode()->getTag()]));
}

void HelpDataListScene::callbackFromPopScene() {
    UtilityForList::setListViewSlidein(m_list);
}

void HelpDataListScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}

void HelpDetailScene::initAppearance() {
    constexpr float kHighestText = 120;
    constexpr engine::Point kBelowTitle{0, -16};
    addFrame();
    setDimBackground();
    setSceneLongTitleWithBackButton(m_article.title, true);
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(TouchPriority::LIST);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addScrollText(m_article.body, kHighestText);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addNaviCharacter();
    popup->resizeHeight();
    popup->setPosition(UtilityForKorvel::getGameWindowCenter() + kBelowTitle);
    getBaseLayer()->addChild(popup);
    UIAnimation::showPopup(popup);
}

void HelpDetailScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}
