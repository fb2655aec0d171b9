/*
 * Lists the collections in three columns and opens their pictures, the rewards and the help. After
 * the resources have loaded, fetchMore asks m_book for entries and showList builds the list anew
 * from all it has; update calls fetchMore again when the player pulls the list past its end.
 * Rewards are fetched at each tap on their button and shown in a CollectionRewardWindow. Fetches
 * by pulling, pictures and rewards are not started while the scene is busy.
 */
#include "scenes/character/CollectionScene.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/character/CollectionPictureScene.h"
#include "scenes/character/CollectionRewardWindow.h"
#include "sound/SoundManager.h"
#include "text/collection.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/collection.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/LoadingShip.h"
#include "ui/scene/AskServer.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::collection;
namespace layout = rzlayout::collection;

namespace {

constexpr engine::Size kItem{100, 150};
const engine::Rect kListArea{0, 76, 320, 304};

}  // namespace

void CollectionScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(text::COLLECTION_TITLE, true);
    setInformationBarText(text::COLLECTION_FOOTER_TEXT);
    startFade();
    // The first fetch waits for the resources, so the list is built only once they are loaded.
    loadResources(this, m_pictures, RESOURCE_COLLECTION_BASE, {},
                  {this, &CollectionScene::fetchMore});
}

void CollectionScene::fetchMore() {
    askServer(
        this, [this](RZHttpAgent& agent, auto done) { m_book.fetchMore(agent, done); },
        [this](ASYNC_RESULT result) {
            // Any failed fetch leads home, also one for further entries when a list is already on
            // screen.
            if (result != ASYNC_RESULT_SUCCESS) {
                goHome();
                return;
            }
            // m_list is null only until the first success, so the buttons are added and updates
            // scheduled once. showList follows in the same call, so update finds both m_rewardSign
            // and m_list set.
            if (!m_list) {
                addButtons();
                m_isBackKeyEnabled = true;
                scheduleUpdate();
            }
            showList();
        });
}

void CollectionScene::backButtonPressed() {
    SoundManager::playTapSE();
    // Going back opens the footer's overlay for characters; the scene does not pop itself.
    getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_CHARACTER);
}

// ---- the pictures -------------------------------------------------------------------------------

void CollectionScene::showList() {
    constexpr unsigned kColumns = 3;
    constexpr unsigned kHolders = 12;
    // Scroll offsets count from the bottom, so the distance from the top is what stays the same
    // when rows are added below. It must be read before the old list is removed.
    const float fromTop = m_list ? m_list->getScrollView()->getMaxOffset().y -
                                       m_list->getScrollView()->getScrollOffsetY()
                                 : 0;
    Node* const area = Node::create();
    // Starts at the bottom of the screen and reaches up to the list's top, 76 + 304 = 380, so the
    // list can be placed by its screen coordinates.
    area->setContentSize({kListArea.width, kListArea.maxY()});
    if (m_list) {
        // The parent is the area made by the last call, so its scroll bar goes along with the old
        // list.
        m_list->getParent()->removeFromParent();
    }
    m_list = WNVirtualListView::create(
        kListArea.size(), kHolders,
        {.direction = lussetApp::ui::WNScrollView::VERTICAL,
         .rowSpacing = 8,
         .columnSpacing = 0,
         .itemCount = static_cast<unsigned>(m_book.getCollections().size()),
         .itemSize = kItem,
         .columnCount = kColumns,
         .marginLeft = 4},
        this);
    m_list->setPosition(kListArea.origin());
    area->addChild(m_list);
    getBaseLayer()->addChild(area);
    // With a maximum of 500 and an offset of 0, the distance is 500; if the maximum grows to 900,
    // the new offset is 400 and the same rows stay in view. A list pulled to -12 that did not grow
    // would return to -12, which the lower bound turns into 0.
    m_list->getScrollView()->setScrollOffsetY(
        std::max(m_list->getScrollView()->getMaxOffset().y - fromTop, 0.0f));
    m_list->start();
    UtilityForList::addVerticalScrollBar(area, m_list);
}

// When the list is pulled beyond its end, more is fetched.
void CollectionScene::update(float) {
    // Set on each update, since a claim in the reward window can change the flag while this scene
    // lies beneath it.
    m_rewardSign->setVisible(CollectionRewards::isAnyOpen);
    constexpr float kPulled = -10;
    // The list must be held by a finger and pulled more than 10 past its end, so swinging beyond
    // the end by itself fetches nothing. Once the book is whole, pulling has no effect.
    if (!m_book.isWhole() && !isBusy() && m_list->getScrollView()->isTouched() &&
        m_list->getScrollView()->getScrollOffsetY() < kPulled) {
        fetchMore();
    }
}

void CollectionScene::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    // The list has 12 holders for any number of items, so a holder may still contain the frame of
    // another item.
    holder->removeAllChildren();
    const CharacterCollection& collection = m_book.getCollections().at(index);
    engine::Sprite* const frame = safeCreateForCCSprite("collection_thumb_flame.png");
    const engine::Size size = frame->getContentSize();
    // The suffix tells complete from incomplete: collection 7 uses collection_thumb_007_1.png when
    // complete and collection_thumb_007_0.png before.
    const char* const face =
        collection.isComplete() ? "collection_thumb_%03d_1.png" : "collection_thumb_%03d_0.png";
    UtilityForKorvel::addChildAt(frame, safeCreateForCCSprite(formatText(face, collection.id)),
                                 {size.width / 2, size.height / 2});
    RZLabelAtlas* const count = UtilityForLayout::createNumberFromRZLayout(
        formatText(text::COLLECTION_GET_CHARACTER_COUNT.get(), collection.countObtained(),
                   collection.characterIds.size()),
        RZLabelAtlas::FONT_TYPE_NUMBER_14, layout::COLLECTION_ITEM_COUNT_LABEL);
    count->setAlignment(layout::COLLECTION_ITEM_COUNT_LABEL.getRect(),
                        RZLabelAtlas::FONT_ALIGNMENT_RIGHT);
    frame->addChild(count, 2);
    if (collection.hasEffect) {
        frame->addChild(UtilityForLayout::createSpriteFromRZLayout(layout::COLLECTION_ITEM_EFFECT),
                        2);
    }
    UtilityForKorvel::addChildAt(holder, frame, {kItem.width / 2, kItem.height / 2});
}

void CollectionScene::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    if (!isBusy()) {
        SoundManager::playTapSE();
        // The new scene takes the collection by value, so it does not refer to the book's entries.
        pushScene(new CollectionPictureScene(m_book.getCollections().at(args->itemIndex)));
    }
}

// ---- rewards and help ---------------------------------------------------------------------------

void CollectionScene::addButtons() {
    auto* const rewards =
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout::COLLECTION_REWARD_BUTTON);
    rewards->enableTapAnimation();
    rewards->setCallback({this, &CollectionScene::showRewards});
    constexpr engine::Point kHelpPlace{225, 412};
    auto* const help = RZMenuItemSprite::create(safeCreateForCCSprite("common_btn_help_small.png"));
    help->enableTapAnimation();
    help->setCallback({this, &CollectionScene::showHelp});
    help->setPosition(kHelpPlace);
    RZMenu* const menu = RZMenu::create({rewards, help});
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    addLayerAboveSceneTitle(menu);
    // update uses this sign without a check, so it has to be made before updates are scheduled, as
    // fetchMore does.
    m_rewardSign = UtilityForLayout::createSpriteFromRZLayout(layout::COLLECTION_REWARD_ATTENTION);
    menu->addChild(m_rewardSign, 1);
}

void CollectionScene::showHelp() {
    constexpr int kCategory = 2;
    SoundManager::playTapSE();
    // create may give null, in which case no popup is added.
    if (auto* const help = UtilityForHelp::HelpPopupLayer::create(kCategory, TouchPriority::POPUP,
                                                                  {}, {.size = {305, 430}})) {
        popups().add(help);
    }
}

void CollectionScene::showRewards() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    // The request below is made with Waiting::Unseen, and this layer shows the wait instead.
    Node* const loading = createLoadingLayer();
    getBaseLayer()->addChild(loading, 1);
    const auto show = [this, loading](ASYNC_RESULT result, std::vector<CollectionReward> rewards) {
        // Removed first, so that it goes on success and on failure alike.
        loading->removeFromParent();
        if (result != ASYNC_RESULT_SUCCESS) {
            goHome();
            return;
        }
        // The same action closes the window from its own button and is given to the popups along
        // with the window.
        const auto close = popups().closing();
        popups().show(CollectionRewardWindow::create(*this, std::move(rewards), close), close);
    };
    askServer(this, CollectionRewards::fetch, show, Waiting::Unseen);
}
