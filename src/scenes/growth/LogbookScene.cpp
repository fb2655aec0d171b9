/*
 * Shows three screens that replace one another: a menu of two logbooks, a box of characters and a
 * tree of story folders. The menu tells its rows apart by tag, and the way back from either
 * logbook ends at a new menu. The story screen must load its maps first; then showFolder fills
 * m_items and the list together, and a touch finds its item there by tag. While a story plays,
 * m_stage is set and locks the list and the back button beneath.
 */
#include "scenes/growth/LogbookScene.h"

#include <algorithm>
#include <utility>

#include "data/character/CharacterLogbook.h"
#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "engine/Sprite.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/story/AdvLayer.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/logbook.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/character/RZCharacterIconSpriteForLogBook.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/WaysOut.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using engine::Node;
using lussetApp::ui::WNListView;
using lussetApp::ui::WNListViewEventArgs;
namespace text = rzresource::logbook;

namespace {

enum Book { CHARACTERS, STORIES };

constexpr float kListHeight = 305;
constexpr int kSlidingRows = 30;

}  // namespace

// ---- both ---------------------------------------------------------------------------------------

void LogbookScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    setSceneTitleWithBackButton(text::LOG_BOOK, true);
    setInformationBarText(text::LOG_BOOK_DESCRIPTION);
    addScrollView({{text::SENARIO_LOG_BOOK, STORIES}, {text::CHARACTER_LOG_BOOK, CHARACTERS}},
                  kListHeight);
    startFade();
    m_isBackKeyEnabled = true;
}

void LogbookScene::itemTouchSelected(WNListView*, WNListViewEventArgs* args) {
    SoundManager::playTapSE();
    // Whatever isn't tagged CHARACTERS goes to the stories, so a third book would need a test of
    // its own.
    args->item->getNode()->getTag() == CHARACTERS ? replaceScene(new CharacterLogbookScene)
                                                  : replaceScene(new StoryLogbookScene);
}

void LogbookScene::backButtonPressed() {
    SoundManager::playTapSE();
    WaysOut::leave(*this, WayOut::Menu);
}

// ---- characters ---------------------------------------------------------------------------------

void CharacterLogbookScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    setSceneTitleWithBackButton(text::CHARACTER_LOG_BOOK, true,
                                {.text = UtilityForScene::title::MINI});
    setInformationBarText(text::CHARACTER_LOG_BOOK_DESCRIPTION);
    // Tap and hold share this, so the test for a busy scene stands here once for both.
    const auto open = [this](const CharacterListing::Record& character) {
        if (!isBusy()) {
            CharacterVisit::lineUp().ofKind(character->characterId).open(*this);
        }
    };
    m_box = CharacterBoxLayer::addTo(
        *this,
        {.list = ListConditionModel::CHARACTER_LOGBOOK_NEW,
         .light = BoxLight::Nobody,
         .orders = {17, 20, 11, 9, 10},
         .characters = getCharacterLogbook,
         .createIcon = [](const CharacterListing::Record& character) -> RZCharacterIconSprite* {
             return RZCharacterIconSpriteForLogBook::createNormalSizeWithLazyLoad(character);
         },
         .tap = open,
         .canTap = [](const CharacterDataLite& character) { return character.isGet(); },
         .hold =
             [open](const CharacterListing::Record& character) {
                 if (character->isGet()) {
                     SoundManager::playTapSE();
                     open(character);
                 }
             }});
    startFade();
    m_isBackKeyEnabled = true;
}

void CharacterLogbookScene::callbackFromPopScene() {
    m_box->refresh();
}

void CharacterLogbookScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The box gets the first chance to step back within itself; the scene is left once goBack
    // returns false.
    if (!m_box->goBack()) {
        replaceScene(new LogbookScene);
    }
}

// ---- stories ------------------------------------------------------------------------------------

void StoryLogbookScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    setSceneTitleWithBackButton(text::SENARIO_LOG_BOOK, true);
    setInformationBarText(text::LOG_BOOK_DESCRIPTION);
    m_maps.add(RESOURCE_AREA_MAP);
    // The list, the fade and the back key all wait for this callback; before it m_list and m_rows
    // are null.
    m_maps.load({this, &StoryLogbookScene::open});
}

void StoryLogbookScene::open() {
    showFolder(kTop);
    startFade();
    m_isBackKeyEnabled = true;
}

void StoryLogbookScene::showFolder(int id) {
    constexpr float kTopEdge = 380;
    constexpr engine::Size kText{280, 20};
    if (m_list) {
        m_list->removeFromParent();
    }
    m_folder = id;
    // Replaced along with the rows, since each row's tag is looked up in this vector when it is
    // touched.
    m_items = MstScenarioLogbookModel::getScenarioLogbookItem(id, false);
    WNListView* list = WNListView::createVertical({320, kListHeight});
    // The list hangs from its top edge: 380 - 305 puts its origin at 75, so a change of
    // kListHeight moves the bottom and not the top.
    list->setPosition({0, kTopEdge - kListHeight});
    list->setSpaces({.row = 2, .column = 2, .left = 12});
    list->registerEventListener(this);
    for (const ScenarioLogbookItem& item : m_items) {
        // A closed item still takes a row, but with the disabled picture and text::QUESTION in
        // place of its name, and itemTouchSelected ignores it.
        engine::Sprite* button = UtilityForLayout::safeCreateForCCSprite(
            item.isOpen ? rzresource::common::BUTTON_WIDE_ENABLED
                        : rzresource::common::BUTTON_WIDE_DISABLED);
        button->setTag(item.logbookId);
        RZSlideText* words = RZSlideText::create(item.isOpen ? item.text : text::QUESTION.get(),
                                                 {.width = static_cast<int>(kText.width),
                                                  .height = static_cast<int>(kText.height),
                                                  .pattern = FontCodes::FONT_PATTERN_16});
        const engine::Size size = button->getContentSize();
        UtilityForKorvel::addChildAt(button, words, {size.width / 2, size.height / 2});
        words->startInnerScheduler();
        list->addItem(button);
    }
    // One parent for the rows and their scroll bar, so that the next showFolder removes both at
    // once.
    m_list = Node::create();
    m_list->addChild(list);
    UtilityForList::addVerticalScrollBar(m_list, list);
    getBaseLayer()->addChild(m_list);
    m_rows = list;
    UtilityForList::setListViewSlidein(m_rows, kSlidingRows);
}

void StoryLogbookScene::itemTouchSelected(WNListView*, WNListViewEventArgs* args) {
    Node* const button = args->item->getNode();
    const auto found =
        std::ranges::find(m_items, button->getTag(), &ScenarioLogbookItem::logbookId);
    // The list stays in place under a playing story, hence the test of m_stage. The comparison
    // with end must come before found is read.
    if (isBusy() || m_stage || found == m_items.end() || !found->isOpen) {
        return;
    }
    SoundManager::playTapSE();
    constexpr float kPressedScale = 1.1f;
    UIAnimation::buttonPushActionWithScale(button, kPressedScale);
    // A copy, because showFolder assigns m_items anew and found would then point into the old
    // contents.
    const ScenarioLogbookItem item = *found;
    // A negative scenarioId marks a folder: with -1 the item's logbookId is opened as the next
    // folder, while 0 or more is played.
    item.scenarioId < 0 ? showFolder(item.logbookId) : play(item);
}

void StoryLogbookScene::play(const ScenarioLogbookItem& item) {
    AdvLayer* story =
        AdvLayer::create(item.scenarioId, item.scenarioName, item.isTransparentBackground,
                         MstAreaMapScenarioModel::getAreaIdByScenarioId(item.scenarioId));
    if (!story) {
        return;
    }
    // Holds the background and the story added after it, so that the finish callback clears both
    // with one removal.
    engine::Layer* stage = engine::Layer::create();
    if (!item.backgroundFileName.empty()) {
        UtilityForKorvel::addChildAt(
            stage, UtilityForLayout::safeCreateForCCSprite(item.backgroundFileName), {}, {0, 0});
    }
    stage->addChild(story);
    story->setFinishCallback([this] {
        // Setting m_stage to null is what lets the list and the back button answer again.
        std::exchange(m_stage, nullptr)->removeFromParent();
        UtilityForList::setListViewSlidein(m_rows, kSlidingRows);
    });
    m_stage = stage;
    addLayerAboveAllFront(stage);
}

void StoryLogbookScene::backButtonPressed() {
    if (m_stage) {
        return;
    }
    SoundManager::playTapSE();
    if (m_folder == kTop) {
        replaceScene(new LogbookScene);
    } else {
        // Goes up one level by the parent's id; once that is kTop, which is -1, the next press
        // leaves for the menu.
        showFolder(MstScenarioLogbookModel::getParentScenarioLogbookId(m_folder));
    }
}
