/*
 * A popup with two views that take turns: rows of rewards with buttons to claim them, and a grid
 * of characters under headings. init builds the frame, the count, the menu and the rewards; the
 * grid is made at the first turn. A claim runs from take through two requests to taken, which
 * rebuilds the rows and shows the gain in jewels, and ends in showJewels when the player confirms.
 * Meanwhile m_unseen holds the gain.
 */
#include "scenes/character/CollectionRewardWindow.h"

#include <algorithm>

#include "data/character/CharacterLogbook.h"
#include "data/user/UserDataManager.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/collection.h"
#include "ui/character/CharacterGrid.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/collection_reward.h"
#include "ui/reward/Reward.h"
#include "ui/reward/RewardPopupLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::collection;
namespace layout = rzlayout::collection_reward;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;
const engine::Rect kListArea{24, 74, 276, 312};

// The rows, from the top.
struct Row {
    CollectionReward::Type type;
    const rzresource::StringResource& name;
    const Layout* icon = nullptr;
};
// The order here is the order on screen, and a reward whose type is not listed gets no row. OTHERS
// has no icon, which also makes createRow choose another place for its name.
const Row kRows[] = {
    {CollectionReward::STR, text::COLLECTION_REWARD_TYPE_STR,
     &layout::COLLECTION_REWARD_LIST_STR_ICON},
    {CollectionReward::DEX, text::COLLECTION_REWARD_TYPE_DEX,
     &layout::COLLECTION_REWARD_LIST_DEX_ICON},
    {CollectionReward::QCK, text::COLLECTION_REWARD_TYPE_QCK,
     &layout::COLLECTION_REWARD_LIST_QCK_ICON},
    {CollectionReward::PSY, text::COLLECTION_REWARD_TYPE_PSY,
     &layout::COLLECTION_REWARD_LIST_PSY_ICON},
    {CollectionReward::INT, text::COLLECTION_REWARD_TYPE_INT,
     &layout::COLLECTION_REWARD_LIST_INT_ICON},
    {CollectionReward::OTHERS, text::COLLECTION_REWARD_TYPE_OTHERS},
    {CollectionReward::LEVEL, text::COLLECTION_REWARD_TYPE_LEVEL,
     &layout::COLLECTION_REWARD_LIST_LEVEL_ICON},
};

// How special characters were to be had, in the order of their headings. The others come last.
const struct {
    int category;
    const Layout& heading;
} kHeadings[] = {
    {2, layout::COLLECTION_CHOVANTRA_LIST_INSERT_FES},
    {3, layout::COLLECTION_CHOVANTRA_LIST_INSERT_ANNIVERSARY},
    {6, layout::COLLECTION_CHOVANTRA_LIST_INSERT_ZUROVEZ_ERARO},
    {4, layout::COLLECTION_CHOVANTRA_LIST_INSERT_TREASURE},
    {5, layout::COLLECTION_CHOVANTRA_LIST_INSERT_VINCLA},
    {8, layout::COLLECTION_CHOVANTRA_LIST_INSERT_EXCHANGE},
    {1, layout::COLLECTION_CHOVANTRA_LIST_INSERT_NORMAL},
};

// The returned pointer serves both as sort key and as the heading to show. Category 2 gives the
// first entry and category 6 the third; an unlisted one such as 7 gives the end pointer, which
// sorts after all entries.
auto findHeading(int category) {
    return std::ranges::find(kHeadings, category, [](const auto& row) { return row.category; });
}

int jewelsOfPlayer() {
    return UserDataManager::getInstance().createUserData().getMagicStone();
}

// Adds words that end before the row's button.
void addWords(Node* row, const std::string& words, const Layout& place,
              FontCodes::FONT_PATTERN pattern) {
    constexpr float kRoom = 186;
    const engine::Rect rect = place.getRect();
    // Words may reach x = 186 at most: a place at x = 60 that is 150 wide is cut to 126. The place
    // has to start left of 186, or no width remains.
    const float width = std::min(rect.width, kRoom - rect.x);
    constexpr int kHeight = 16;
    RZSlideText* const label = RZSlideText::create(
        words, {.width = static_cast<int>(width), .height = kHeight, .pattern = pattern});
    addChildAt(row, label, rect.origin(), {0, 0});
    label->startInnerScheduler();
}

}  // namespace

CollectionRewardWindow* CollectionRewardWindow::create(RZNormalScene& screen,
                                                       std::vector<CollectionReward> rewards,
                                                       const TapAction& close) {
    return engine::make<CollectionRewardWindow>(screen, std::move(rewards), close);
}

bool CollectionRewardWindow::init(RZNormalScene& screen, std::vector<CollectionReward> rewards,
                                  const TapAction& close) {
    if (!Node::init()) {
        return false;
    }
    // Kept as a bare pointer, so the screen must outlive the window. Popups, the header's
    // animation and the characters' pages are reached through it.
    m_screen = &screen;
    // Has to be set before addHeld and showRewards, which both read it.
    m_rewards = std::move(rewards);
    Sprite* const ground = safeCreateForCCSprite("collection_dialog_window.png");
    setContentSize(ground->getContentSize());
    setAnchorPoint({0.5f, 0.5f});
    setPosition(UtilityForKorvel::getGameWindowCenter());
    addChildAt(this, ground, {0, 0}, {0, 0});
    addChild(UtilityForLayout::createSpriteFromRZLayout(layout::COLLECTION_BOUNTIES_IMAGE));
    addHeld();
    addMenu(close);
    showRewards();
    return true;
}

void CollectionRewardWindow::addHeld() {
    int held = 0;
    for (const CollectionReward& reward : m_rewards) {
        // LEVEL does not count characters towards the total: 3 held for STR, 2 for DEX and 40 for
        // LEVEL make 5.
        held += reward.type == CollectionReward::LEVEL ? 0 : reward.held;
    }
    constexpr float kGap = 8;
    const engine::Rect place = layout::COLLECTION_CHOVANTRA_COUNT_TEXT.getRect();
    // The total comes from the same list that fills the grid, taken at the current time.
    const auto all = getCharacterCollection(Clock::wallSeconds()).size();
    RZSlideText* const count = RZSlideText::create(
        formatText(text::COLLECTION_CHOVANTRA_COUNT.get(), held, all),
        {.width = static_cast<int>(place.width), .height = static_cast<int>(place.height)});
    addChildAt(this, count, place.origin() - engine::Point{kGap, 0}, {1, 0.5f});
    count->startInnerScheduler();
}

void CollectionRewardWindow::addMenu(const TapAction& close) {
    const auto create = [](const Layout& place, const TapAction& action) {
        auto* const item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(place);
        item->enableTapAnimation();
        item->setCallback(action);
        return item;
    };
    m_toCharacters =
        create(layout::COLLECTION_CHOVANTRA_CHANGE_BUTTON, {this, &CollectionRewardWindow::turn});
    m_toRewards =
        create(layout::COLLECTION_REWARD_CHANGE_BUTTON, {this, &CollectionRewardWindow::turn});
    // The window opens with the rewards, so only the button to the characters is visible. turn
    // tells the current view from this visibility, so exactly one of the two buttons may be
    // visible.
    m_toRewards->setVisible(false);
    RZMenu* const menu = RZMenu::create(
        {create(layout::COLLECTION_REWARD_CLOSE_BUTTON, close), m_toCharacters, m_toRewards});
    menu->setPosition({0, 0});
    menu->setTouchPriority(kPriority);
    addChild(menu, 2);
}

void CollectionRewardWindow::turn() {
    SoundManager::playTapSE();
    // True when the characters are about to be shown: their button is visible only while the
    // rewards are on screen.
    const bool showsCharacters = m_toCharacters->isVisible();
    m_toCharacters->setVisible(!showsCharacters);
    m_toRewards->setVisible(showsCharacters);
    // The first turn leads to the characters, so the grid exists before it is needed. Later turns
    // use the same one.
    if (!m_characters) {
        m_characters = createCharacters();
    }
    // A hidden list would still take touches.
    (showsCharacters ? m_list : m_characters)->removeFromParent(false);
    // Both views are held by Ref members, so the one taken off the window stays alive for the next
    // turn.
    addChild(showsCharacters ? m_characters : m_list);
}

// ---- rewards ------------------------------------------------------------------------------------

void CollectionRewardWindow::showRewards() {
    // Buttons of the former rows must go before new ones are added, since a rebuild replaces the
    // rows they belong to.
    m_buttons.clear();
    std::vector<Node*> rows;
    float height = 0;
    for (const Row& row : kRows) {
        const auto reward = std::ranges::find(m_rewards, row.type, &CollectionReward::type);
        if (reward != m_rewards.end()) {
            rows.push_back(createRow(*reward));
            // Each row takes its own height and a gap of 4, and the sum becomes the height of the
            // content.
            height += rows.back()->getContentSize().height + 4;
        }
    }
    Node* const content = Node::create();
    content->setContentSize({kListArea.width, height});
    // Rows are placed from the top while y counts from the bottom. Two rows 50 high make a content
    // of 108 with their tops at 108 and 54, and a gap of 4 remains below the last.
    for (Node* const row : rows) {
        addChildAt(content, row, {2, height}, {0, 1});
        height -= row->getContentSize().height + 4;
    }
    m_view = UtilityForScroll::createScrollView(kListArea.size(), content);
    m_view->setAnchorPoint({0, 0});
    m_view->setTouchPriority(kPriority);
    // The buttons in the rows are plain sprites. Touches reach them through the window's scroll
    // events, which it passes on to m_buttons.
    m_view->registerEventHandler(this);
    // The view and its scroll bar share this node, so that turn and taken can move or drop them
    // together.
    m_list = Node::create();
    m_list->setContentSize(kListArea.size());
    m_list->addChild(m_view);
    UtilityForList::addVerticalScrollBar(m_list, m_view, kNoTag, {.rightInset = 2});
    // The new list goes straight onto the window, so this must run while the rewards are the view
    // on show, not the grid.
    addChildAt(this, m_list, kListArea.origin(), {0, 0});
}

Node* CollectionRewardWindow::createRow(const CollectionReward& reward) {
    // The result of the search is used unchecked: showRewards passes only rewards that it found by
    // a type from kRows.
    const auto& kind = *std::ranges::find(kRows, reward.type, &Row::type);
    Sprite* const row = safeCreateForCCSprite("collection_dialog_list.png");
    row->addChild(UtilityForLayout::createSpriteFromRZLayout(layout::COLLECTION_REWARD_LIST_INNER));
    if (kind.icon) {
        row->addChild(UtilityForLayout::createSpriteFromRZLayout(*kind.icon));
    }
    constexpr auto kLarge = FontCodes::FONT_PATTERN_13;
    constexpr auto kSmall = FontCodes::FONT_PATTERN_11;
    addWords(row, kind.name,
             kind.icon ? layout::COLLECTION_REWARD_LIST_REWARD_TYPE_TEXT
                       : layout::COLLECTION_REWARD_LIST_REWARD_TYPE_TEXT_OTHERS,
             kLarge);
    const engine::Rect count = layout::COLLECTION_REWARD_LIST_HOLD_COUNT_TEXT.getRect();
    addChildAt(row,
               RZLabelTTF::createNormalFont(
                   formatText(text::COLLECTION_HOLD_CHARACTER_COUNT.get(), reward.held), kSmall),
               {count.midX(), count.midY()}, {0.5f, 0});
    // An open reward names the jewels that can be taken now; otherwise the text tells how many are
    // missing and what they will bring.
    addWords(row,
             reward.open > 0
                 ? formatText(text::COLLECTION_GET_REWARD_TEXT.get(), reward.getOpenJewels())
                 : formatText(text::COLLECTION_NEXT_REWARD_TEXT.get(), reward.getMissing(),
                              reward.jewels),
             layout::COLLECTION_REWARD_LIST_NEXT_REWARD_TEXT, kSmall);
    Sprite* const button = UtilityForLayout::createSpriteFromRZLayout(
        reward.open > 0 ? layout::COLLECTION_REWARD_LIST_RECIEVE_BUTTON
                        : layout::COLLECTION_REWARD_LIST_RECIEVE_BUTTON_OFF);
    row->addChild(button);
    // Without an open reward the button is only a picture. The reward is captured by value because
    // m_rewards is replaced after a claim.
    if (reward.open > 0) {
        m_buttons.add(button, [this, reward] { take(reward); });
    }
    return row;
}

void CollectionRewardWindow::scrollViewTouchEnded(engine::Touch* touch) {
    // Keeps the window alive until the call returns, even if the tapped button's action has it
    // removed.
    const engine::Ref<CollectionRewardWindow> self = this;
    m_buttons.touchEnded(*touch);
}

void CollectionRewardWindow::take(const CollectionReward& reward) {
    SoundManager::playTapSE();
    // Has to be read before the request, as everything shown later is the difference from this
    // balance.
    const int before = jewelsOfPlayer();
    const auto request = [type = reward.type](RZHttpAgent& agent, auto done) {
        CollectionRewards::take(type, agent, done);
    };
    // The player's jewels are counted, which tell what came also when the answer was lost.
    askServer(this, request, [this, before](ASYNC_RESULT) {
        // The result is ignored, and the rewards are fetched anew whatever it was. With 120 jewels
        // before and 170 now, 50 are held from here until showJewels.
        m_unseen.hold({.jewels = jewelsOfPlayer() - before});
        askServer(this, CollectionRewards::fetch,
                  [this, before](ASYNC_RESULT result, std::vector<CollectionReward> rewards) {
                      // If the fetch fails, the former rewards stay, and taken still runs so that
                      // a gain is not passed over.
                      if (result == ASYNC_RESULT_SUCCESS) {
                          m_rewards = std::move(rewards);
                      }
                      taken(before);
                  });
    });
}

void CollectionRewardWindow::taken(int jewelsBefore) {
    // A shared flag that CollectionScene::update reads for the sign on its button, so the sign
    // follows a claim without a call to that scene.
    CollectionRewards::isAnyOpen =
        std::ranges::any_of(m_rewards, [](const auto& reward) { return reward.open > 0; });
    // Must be read before the list is removed: showRewards points m_view at a new view, which
    // starts without the player's scroll position.
    const float offset = m_view->getScrollOffsetY();
    m_list->removeFromParent();
    showRewards();
    m_view->setScrollOffsetY(offset);
    // Computed anew from the balance: 120 before and 170 now give 50. Without a gain there is no
    // popup, and the rebuilt rows are all that the player sees.
    const int jewels = jewelsOfPlayer() - jewelsBefore;
    if (jewels <= 0) {
        return;
    }
    RewardPopupContent content = RewardPopupContent::of(Reward(QuestResult::REWARD_JEWEL, jewels));
    content.titleAnimation = "saisyujima_pop_title_finish_accept.ssd";
    content.banner.clear();
    content.ribbon = RewardPopupContent::Ribbon::Get;
    RewardPopupLayer* const popup = RewardPopupLayer::create(content);
    popup->setOkButtonDelegate({this, &CollectionRewardWindow::showJewels});
    m_popup = popup;
    // The popup belongs to the screen's popups and is no child of the window, so showJewels has to
    // remove it through m_popup.
    m_screen->popups().add(popup);
    popup->showPopup(nullptr);
}

void CollectionRewardWindow::showJewels() {
    SoundManager::playTapSE();
    m_popup->removeFromParent();
    m_popup = nullptr;
    // The gain is let go only after the player has confirmed the popup, and before the header
    // plays its animation.
    m_unseen.letGo();
    m_screen->getCommonMenu()->getHeader().playMagicStoneAnimation();
}

// ---- who they are -------------------------------------------------------------------------------

Node* CollectionRewardWindow::createCharacters() {
    constexpr float kGap = 8;
    LiteCharacterList characters = getCharacterCollection(Clock::wallSeconds());
    // Sorts by heading first, then by logbookId. Characters under one heading must stand together,
    // because the loop below starts a new heading whenever it changes.
    std::ranges::sort(characters, {}, [](const auto& character) {
        return std::pair(findHeading(character->getRouteCategoryId), character->logbookId);
    });
    // Read once and copied into the closure, which outlives this method. As the grid is kept
    // between turns, its marks stay those of the moment it was made.
    const ObtainedCharacters obtained(ObtainedCharacters::SPECIAL_CLASS);
    CharacterGrid::Options options{
        .area = kListArea,
        .columns = 4,
        .touchPriority = kPriority,
        .fill =
            [obtained](RZCharacterIconSprite& icon) {
                icon.lazyLoad();
                icon.removeSupportSkillIcon();
                icon.setMark(IconMark::NotHad,
                             !obtained.contains(icon.getCharacter()->characterId));
            },
        .tap =
            [this](const CharacterGrid::Record& character) {
                SoundManager::playTapSE();
                CharacterVisit::highest().ofKind(character->characterId).open(*m_screen);
            }};
    // Starting from the end pointer means that unlisted characters at the front would get no
    // heading either.
    const auto* last = std::end(kHeadings);
    for (size_t i = 0; i < characters.size(); ++i) {
        const auto* const heading = findHeading(characters[i]->getRouteCategoryId);
        // exchange remembers this heading and returns the one before. Categories 2, 2, 3, 7 put
        // headings at indexes 0 and 2; the change at index 3 leads to the end pointer, so category
        // 7 follows without a heading.
        if (heading != std::exchange(last, heading) && heading != std::end(kHeadings)) {
            options.rows.push_back({.insertIndex = static_cast<unsigned>(i),
                                    .node = safeCreateForCCSprite(heading->heading.getFilename()),
                                    .marginTop = kGap,
                                    .marginBottom = kGap,
                                    .align = CharacterGrid::Row::LEFT});
        }
    }
    // The characters are moved away only here, after the loop has read their categories.
    return CharacterGrid::create(std::move(characters), std::move(options));
}
