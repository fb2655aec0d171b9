/*
 * Builds one page of the friend rankings, with two boards laid over each other of which one is
 * visible at a time. init copies the ranking, loads its steps and the players' entries, and then
 * builds both boards from these through createBoard, which takes a BoardLook for what differs
 * between them. The short board carries a virtual list that calls back with an index into
 * m_entries whenever it needs a row, while the long board shows the player's own standing and the
 * conditions. Taps aren't handled here but passed on through m_events, so that the owner can
 * switch or turn all its pages together.
 */
#include "scenes/ranking/FriendRankingPage.h"

#include "data/character/CharacterDataDetail.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserFellowRankModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "text/RZLanguage.h"
#include "text/friend_ranking.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/friend_ranking.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/social/FriendRow.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Node;
using lussetApp::ui::WNVirtualListView;
using rzlayout::Layout;
using namespace rzlayout::friend_ranking;
namespace text = rzresource::friend_ranking;

// What differs between the two boards, so that createBoard can serve both. Layouts are held by
// reference or pointer, not copied, and must outlive the looks. The entries of switches are
// invisible areas that each switch the board when tapped.
struct FriendRankingPage::BoardLook {
    const Layout& board;
    const Layout& bestTitle;
    const Layout& title;
    const Layout& term;
    const Layout& number;
    const Layout& left;
    const Layout& right;
    std::vector<const Layout*> switches;
    const char* strings;
    int priority;
};

// Places are those on the board.
const FriendRankingPage::BoardLook FriendRankingPage::kShort{
    SHORT_RANK_BOARD,           TITLE_BACKGROUND_BEST_SCORE_SHORT,
    SHORT_TITLE_LABEL,          SHORT_TERM_LABEL,
    SHORT_NUMBER_SPRITE,        SHORT_LEFT_ARROW,
    SHORT_RIGHT_ARROW,          {&SHORT_DOWN_ARROW},
    "pull_down_arrow_anim.ssd", TouchPriority::LIST - 1};
// Three areas switch this board, against one on the short board. Its menu uses LIST - 3, and the
// quest button and the scrolled conditions take one less, LIST - 4.
const FriendRankingPage::BoardLook FriendRankingPage::kLong{
    LARGE_RANK_BOARD,
    TITLE_BACKGROUND_BEST_SCORE_LONG,
    LARGE_TITLE_LABEL,
    LARGE_TERM_LABEL,
    LARGE_NUMBER_SPRITE,
    LARGE_LEFT_ARROW,
    LARGE_RIGHT_ARROW,
    {&LARGE_DOWN_ARROW, &UPPER_LARGE_DOWN_ARROW_TOUCH_RECT, &DOWNER_LARGE_DOWN_ARROW_TOUCH_RECT},
    "pull_down_arrow_under_anim.ssd",
    TouchPriority::LIST - 3};

namespace {

constexpr int kHighestScore = 1;  // the category; others add scores up
constexpr int kListTag = 101;
// The list is 220 high and a row 60, so three rows and two thirds of a fourth fit.
const engine::Rect kList{0, 85, 320, 220};
constexpr engine::Size kRow{320, 60};

// By the step's rank.
constexpr const char* kBadges[] = {"ranking_badge_gold.png", "ranking_badge_silver.png",
                                   "ranking_badge_bronz.png"};
// Kept in the same order as kBadges, since pictureOf indexes both with the same rank.
constexpr const char* kConditions[] = {"ranking_list_conditional_gold.png",
                                       "ranking_list_conditional_silver.png",
                                       "ranking_list_conditional_bronz.png"};

// Ranks count from 1 and the array from 0: rank 1 gives pictures[0] and rank 3 gives pictures[2].
// No step, a rank below 1 or one past the end gives null, which the callers take as "draw nothing"
// or "skip this step".
const char* pictureOf(const MstFellowRankScoreModel* step, std::span<const char* const> pictures) {
    const int64_t rank = step ? step->bonusRank.value() : 0;
    return rank >= 1 && size_t(rank) <= pictures.size() ? pictures[rank - 1] : nullptr;
}

void putText(Node* parent, const std::string& words, const Layout& place) {
    parent->addChild(RZLabelTTF::createWithLayout(words, place));
}

}  // namespace

FriendRankingPage* FriendRankingPage::create(const Content& content, Events events) {
    return engine::make<FriendRankingPage>(content, std::move(events));
}

// The order matters. The boards read m_ranking, m_steps and m_entries while they are built, so the
// data comes first; addList needs m_shortBoard, and showLongBoard touches both boards and so comes
// after addLongBoard.
bool FriendRankingPage::init(const Content& content, Events events) {
    m_ranking = content.ranking;
    m_players = &content.players;
    m_ownId = content.ownId;
    m_events = std::move(events);
    m_steps = MstFellowRankScoreModel::queryExceptBonuskById(m_ranking.serverId);
    // Who is no friend any more leaves no gap.
    std::vector<FellowRank> entries =
        UserFellowRankModel::getFellowRanks(m_ranking.serverId).ranks();
    // Whatever stays has its player in m_players. The row and touch callbacks depend on that, as
    // they use std::map::at, which throws for an id that isn't there.
    std::erase_if(entries,
                  [this](const FellowRank& entry) { return !m_players->contains(entry.userId); });
    m_entries = FellowRankList(m_ranking.serverId, std::move(entries)).ranks();

    addChild(m_shortBoard = Node::create());
    m_shortBoard->addChild(createBoard(content, kShort));
    addList();
    addLongBoard(content);
    showLongBoard(false);
    return Node::init();
}

// Both boards stay built and just change visibility, so the list keeps its nodes and its place
// while the long board is up.
void FriendRankingPage::showLongBoard(bool isLong) {
    m_shortBoard->setVisible(!isLong);
    m_longBoard->setVisible(isLong);
}

// Goes through all steps and keeps the hardest one reached, so their order doesn't matter.
// Descending, a score of 250 with targets 100, 200 and 300 reaches 100 and 200 and yields 200.
// Ascending, where less is better, a score of 80 with targets 60, 90 and 120 reaches 90 and 120
// and yields 90. A target met exactly counts as reached, and of equal targets the first one wins.
// The result points into steps, so it lasts no longer than that vector stays unchanged.
const MstFellowRankScoreModel* FriendRankingPage::findReached(
    int64_t score, bool isAscending, const std::vector<MstFellowRankScoreModel>& steps) {
    const MstFellowRankScoreModel* best = nullptr;
    for (const MstFellowRankScoreModel& step : steps) {
        const int64_t target = step.targetScore;
        const bool isReached = isAscending ? score <= target : score >= target;
        if (isReached && (!best || (isAscending ? target < best->targetScore.value()
                                                : target > best->targetScore.value()))) {
            best = &step;
        }
    }
    return best;
}

// Builds what both boards share: title, term, page number, arrows and the menu that takes the
// taps. The picture files are the short board's in both cases; it is the places that come from the
// look. The caller has to add the returned board to a parent.
Node* FriendRankingPage::createBoard(const Content& content, const BoardLook& look) {
    Node* board = UtilityForLayout::createSpriteFromRZLayout(look.board);
    const bool isHighest = m_ranking.scoreCategory == kHighestScore;
    addPicture(*board,
               (isHighest ? TITLE_BACKGROUND_BEST_SCORE_SHORT : TITLE_BACKGROUND_TOTAL_SCORE_SHORT)
                   .getFilename(),
               look.bestTitle.getCenterPoint(), 0);
    // Takes just the centre of the layout; the font comes from the caller.
    const auto addLabel = [board](const std::string& words, FontCodes::FONT_PATTERN pattern,
                                  const Layout& place) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(words, pattern);
        label->setPosition(place.getCenterPoint());
        board->addChild(label);
    };
    RZSlideText* const title =
        RZSlideText::create(m_ranking.title.value(),
                            {.width = 230, .height = 14, .pattern = FontCodes::FONT_PATTERN_16_B});
    title->startInnerScheduler();
    title->setAnchorPoint({0.5f, 0.5f});
    title->setPosition(look.title.getCenterPoint());
    board->addChild(title);
    const std::string format = text::TERM_FORMAT.get();
    addLabel(UtilityForDateTime::dateStr(m_ranking.startAt->timeStamp(), format) +
                 text::TERM_CONJUNCTION.get() +
                 UtilityForDateTime::dateStr(m_ranking.endAt->timeStamp(), format),
             FontCodes::FONT_PATTERN_12, look.term);
    // The number is a child of its background and is centred on that. content.number counts from
    // 0, so the first of three pages reads "1/3".
    Node* pager =
        addPicture(*board, SHORT_NUMBER_SPRITE.getFilename(), look.number.getCenterPoint(), 0);
    RZLabelAtlas* number =
        RZLabelAtlas::create(formatText("%d/%d", content.number + 1, content.count),
                             RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S);
    number->setPosition({pager->getContentSize().width / 2, pager->getContentSize().height / 2});
    number->setAnchorPoint({0.5f, 0.5f});
    pager->addChild(number);

    Node* strings = UtilityForLayout::safeCreateForSSPlayer(look.strings);
    // The animation belongs at the middle of the game window, but its parent is the board, so the
    // board's own origin is taken off. For a board at 10, 20, a window point 160, 240 becomes 150,
    // 220.
    strings->setPosition(UtilityForKorvel::getGameWindowCenter() - look.board.getRect().origin());
    board->addChild(strings);

    std::vector<engine::MenuItem*> items;
    const auto addArrow = [&](const Layout& place, const char* animation, int direction) {
        // The touch area is half as large again as the layout's: 40 by 40 becomes 60 by 60. The
        // arrow is centred in the enlarged size, not in the original one.
        constexpr float kReach = 1.5f;  // of a finger
        RZMenuItemSprite* item = UtilityForLayout::createBlankRZMenuItemFromRZLayout(place);
        const engine::Size size = place.getRect().size() * kReach;
        item->setContentSize(size);
        Node* arrow = UtilityForLayout::safeCreateForSSPlayer(animation);
        arrow->setPosition(UtilityForKorvel::getNodeCenter(size));
        item->addChild(arrow);
        // The direction is copied into the callback: -1 for left, 1 for right. The wrap at either
        // end is left to whoever handles turned.
        item->setCallback([this, direction] { m_events.turned(direction); });
        items.push_back(item);
    };
    // They come first, since they lie on a part of what switches the board.
    if (content.count > 1) {
        addArrow(look.left, "select_left_arrow_key_anim.ssd", -1);
        addArrow(look.right, "select_right_arrow_key_anim.ssd", 1);
    }
    for (const Layout* place : look.switches) {
        RZMenuItemSprite* item = UtilityForLayout::createBlankRZMenuItemFromRZLayout(*place);
        item->setCallback([this] { m_events.boardTapped(); });
        items.push_back(item);
    }
    RZMenu* menu = RZMenu::create(items);
    // The menu sits at the board's origin, so the items' layout places count from the board's
    // corner.
    menu->setPosition({});
    menu->setTouchPriority(look.priority);
    board->addChild(menu);
    return board;
}

// ---- the players --------------------------------------------------------------------------------

void FriendRankingPage::addList() {
    // The page is passed as the listener, so rows are asked for through reuquestedShowItem by
    // index. The item count is fixed here from m_entries, which therefore must not change in size
    // afterwards.
    WNVirtualListView* list =
        WNVirtualListView::create(kList.size(), 10,
                                  {.direction = lussetApp::ui::WNScrollView::VERTICAL,
                                   .itemCount = static_cast<unsigned>(m_entries.size()),
                                   .itemSize = kRow},
                                  this);
    list->setPosition(kList.origin());
    list->setTouchPriority(TouchPriority::LIST);
    list->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    m_shortBoard->addChild(list);
    UtilityForList::addVerticalScrollBar(m_shortBoard, list, kListTag);
    // Looks for the player's own row so that the list can open at it. An own entry that is missing
    // is no error: the list then stays where it starts. showItem comes after start.
    const auto own = std::ranges::find(m_entries, m_ownId, &FellowRank::userId);
    list->start();
    if (own != m_entries.end()) {
        list->showItem(static_cast<unsigned>(own - m_entries.begin()));
    }
}

// Draws two independent things: the place among the players, and the badge of the step their score
// has reached. Someone in 7th place can thus still carry a gold badge, and the first may have
// none.
Node* FriendRankingPage::createRank(const FellowRank& entry) const {
    constexpr int kWithPicture = 3;
    const bool hasPicture = entry.rank >= 1 && entry.rank <= kWithPicture;
    // Places 1 to 3 have a picture of their own, such as "ranking_rank_002.png" for 2. All others
    // share one picture, and the number is written on it below.
    engine::Sprite* mark = UtilityForLayout::safeCreateForCCSprite(
        hasPicture ? formatText("ranking_rank_%03d.png", entry.rank) : "ranking_rank_under4.png");
    const engine::Size size = mark->getContentSize();
    const MstFellowRankScoreModel* step = findReached(entry.score, m_ranking.ascSort, m_steps);
    if (const char* badge = pictureOf(step, kBadges)) {
        addPicture(*mark, badge, {size.width / 2, size.height / 2}, 0);
    }
    if (!hasPicture) {
        // The more digits, the other the font: 9 uses the first, 10 to 99 the second, and 100 and
        // up the third.
        const Layout& font = entry.rank < 10    ? list_rank_1_digit
                             : entry.rank < 100 ? list_rank_2_digit
                                                : list_rank_3_digit;
        RZLabelTTF* number =
            RZLabelTTF::createNormalFont(std::to_string(entry.rank), font.getFontPattern());
        number->setPosition({size.width / 2, 19});
        mark->addChild(number);
    }
    return mark;
}

// The spelling of the name has to stay, since it overrides the listener's method. It fills the
// holder for the entry at index, and the index is used unchecked.
void FriendRankingPage::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    constexpr float kScale = 0.9f;
    const FellowRank& entry = m_entries[index];
    // The holder may still carry the row of an earlier call; without this, the new one would be
    // laid over it.
    holder->removeAllChildren();
    FriendRow* row = FriendRow::createForRanking(m_players->at(entry.userId), entry.score,
                                                 entry.userId == m_ownId);
    if (RZCharacterIconSprite* const icon = row->getIcon()) {
        icon->updateDisplayStyle(DISPLAY_STYLE_DEFAULT, true);
    }
    row->setScale(kScale);
    row->setAnchorPoint({0.5f, 0.5f});
    row->setPosition({170, 30});
    holder->addChild(row);
    Node* rank = createRank(entry);
    rank->setPosition({23, 32});
    holder->addChild(rank);
}

void FriendRankingPage::itemTouchSelected(WNVirtualListView*,
                                          lussetApp::ui::WNVirtualListViewEventArgs* args) {
    // A tap on one's own row switches the board; taps on other players' rows do nothing.
    if (m_entries[args->itemIndex].userId == m_ownId) {
        m_events.boardTapped();
    }
}

void FriendRankingPage::itemLongTouched(WNVirtualListView*,
                                        lussetApp::ui::WNVirtualListViewEventArgs* args) {
    // Hands out a reference into the shared player map, not a copy. The own row isn't excluded
    // here, so the handler can also receive the player.
    m_events.playerHeld(m_players->at(m_entries[args->itemIndex].userId));
}

// ---- the long board -----------------------------------------------------------------------------

void FriendRankingPage::addLongBoard(const Content& content) {
    addChild(m_longBoard = Node::create());
    Node* board = createBoard(content, kLong);
    m_longBoard->addChild(board);
    addStanding(board, content);
    addConditions(board);
    const int quest = static_cast<int>(m_ranking.questId);
    // Checked once, when the page is built. If the quest opens or closes while the page is up, the
    // button doesn't follow.
    if (MstFellowRankModel::isRankingOpenQuest(quest, Clock::wallSeconds())) {
        board->addChild(UtilityForLayout::createCCMenuFromRZLayout(
            QUEST_BUTTON, [this, quest] { m_events.questTapped(quest); }, quest,
            kLong.priority - 1));
    }
}

// Fills the long board with the player's own icon, scores, rank and bounties. It reads the
// filtered m_entries, so the rank agrees with the one in the list.
void FriendRankingPage::addStanding(Node* board, const Content& content) {
    // at() throws when the player isn't in the map, so the owner has to put them there before it
    // creates a page. The leader may be absent, and then no icon is drawn.
    const auto leader = content.players.at(m_ownId).leader;
    if (RZCharacterIconSprite* icon = leader ? RZCharacterIconSprite::create(*leader) : nullptr) {
        icon->setScale(0.9f);
        icon->setPosition({44, 295});
        icon->updateDisplayStyle(DISPLAY_STYLE_DEFAULT, true);
        icon->addPlusNumber();
        icon->addEffectPencilDeck();
        board->addChild(icon);
    }
    const auto entry = std::ranges::find(m_entries, m_ownId, &FellowRank::userId);
    // Without an own entry a default FellowRank is used, so the code below needs no second path. A
    // rank of -1 is written as "--".
    const FellowRank own = entry == m_entries.end() ? FellowRank() : *entry;
    if (m_ranking.scoreCategory == kHighestScore) {
        board->addChild(UtilityForLayout::createSpriteFromRZLayout(RANKING_BEST_SCORE_BACKGROUND));
    } else {
        board->addChild(UtilityForLayout::createSpriteFromRZLayout(RANKING_TOTAL_SCORE_BACKGROUND));
        // For rankings that add scores up, the best of today and the best of the whole term share
        // one place, and the animator is given both plates. Numbers are anchored at their right
        // edge, so longer ones grow to the left.
        const auto createBest = [](const Layout& place, int64_t score) {
            Node* plate = UtilityForLayout::createSpriteFromRZLayout(place);
            RZLabelAtlas* number =
                RZLabelAtlas::create(std::to_string(score), RZLabelAtlas::FONT_TYPE_HEADER_LV);
            number->setAnchorPoint({1, 0});
            number->setPosition({202, 3});
            plate->addChild(number);
            return plate;
        };
        RZNodeAnimator* bests = RZNodeAnimator::createWithSprites(
            createBest(TODAY_BEST_SCORE, own.getTodayHighScore(Clock::wallSeconds())),
            createBest(DURING_BEST_SCORE, own.totalHighScore));
        board->addChild(bests);
        bests->startAnimation();
    }
    constexpr engine::Point kTenDigits{100, 0};
    // The right end of the number is put 100 to the right of the layout's centre, and further
    // digits extend to the left.
    addNumber(*board, std::to_string(own.score), RZLabelAtlas::FONT_TYPE_NUMBER_20,
              MY_TOTAL_SCORE.getCenterPoint() + kTenDigits, {1, 0});
    putText(board,
            formatText(text::RANK_FORMAT.get(), own.rank == -1 ? "--" : std::to_string(own.rank)),
            MY_RANK_LABEL);

    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    const std::string money = isJapanese ? text::MONEY_STR.get() : "";
    // Looked up by the id stored with the entry, not worked out from the score with findReached,
    // so it need not be the step whose badge the list shows. Without a tier there is no stamp and
    // the bounty reads "0".
    const auto tier = MstFellowRankScoreModel::queryById(own.lastFellowRankScoreId);
    Node* medal = UtilityForLayout::createSpriteFromRZLayout(MEDAL_BASE);
    board->addChild(medal);
    if (RZSSPlayer* stamp = tier ? RZSSPlayer::create(tier->effectFileName, 1) : nullptr) {
        stamp->setScale(0.5f);
        stamp->setPosition({25.5f, 22.5f});
        stamp->tail();
        medal->addChild(stamp);
    }
    putText(board, (tier ? tier->totalBounty.value() : "0") + money, RANKING_BOUNTY);
    putText(board, UserDataManager::getInstance().createUserData().getBounty() + money,
            TOTAL_BOUNTY);
}

// Lays out a column of unknown height in two passes: the first adds up the heights, the second
// places the items downwards from the top.
void FriendRankingPage::addConditions(Node* board) {
    constexpr float kWidth = 240;
    constexpr float kGap = 3;
    const auto createText = [](const std::string& words, FontCodes::FONT_PATTERN pattern) {
        return RZTextArea::createTextAreaAutoResizeHeight(words, kWidth, {.pattern = pattern});
    };
    std::vector<std::pair<Node*, float>> items{
        {UtilityForLayout::safeCreateForCCSprite("ranking_list_conditional_ttl.png"), 0.f},
        {createText(m_ranking.descriptionDetail, FontCodes::FONT_PATTERN(1)), 5.f}};
    // Backwards, so the last step of the query comes first below the description. A step without a
    // medal picture is left out together with its text.
    for (auto step = m_steps.rbegin(); step != m_steps.rend(); ++step) {
        const char* const medal = pictureOf(&*step, kConditions);
        if (!medal) {
            continue;
        }
        items.emplace_back(UtilityForLayout::safeCreateForCCSprite(medal), 0);
        items.emplace_back(
            createText(formatText(text::CONDITION_FORMAT.get(), step->description.value(),
                                  step->bonusDescription.value()),
                       FontCodes::FONT_PATTERN(2)),
            10);
    }
    // Items of 20 and 40 give 23 + 43 = 66. The first then hangs from 66 and the second from 43,
    // ending at 3, with the last gap below it. The 5 added to the column is a margin on top.
    float height = 0;
    for (const auto& [item, x] : items) {
        height += item->getContentSize().height + kGap;
    }
    Node* column = Node::create();
    column->setContentSize({kWidth, height + 5});
    for (const auto& [item, x] : items) {
        item->setAnchorPoint({0, 1});
        item->setPosition({x, height});
        column->addChild(item);
        height -= item->getContentSize().height + kGap;
    }
    LTScrollView* view = UtilityForScroll::createScrollView({260, 155}, column);
    view->setAnchorPoint({0, 0});
    view->setPosition({23, 61});
    view->setTouchPriority(kLong.priority - 1);
    board->addChild(view);
    UtilityForList::addVerticalScrollBar(board, view);
}
