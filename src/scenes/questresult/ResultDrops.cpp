/*
 * Shows the drops of a quest in a list and opens them one by one. The caller calls open() once per
 * frame: it starts the drop at m_index and waits until the next one may start, then goOn() adds
 * the marks and advances. A new character interrupts this, and the caller calls goOn() itself
 * after presenting it. The animation players are made when the list asks for a cell and are kept
 * by drop, so a cell can be emptied and filled again without losing them.
 */
#include "scenes/questresult/ResultDrops.h"

#include "data/character/CharacterDataFactory.h"
#include "scenes/questresult/DropAnimation.h"
#include "scenes/questresult/FinishReply.h"
#include "text/quest_result.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/questresult.h"
#include "ui/scroll/RZTouchScrollBar.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using engine::Node;
using engine::Point;
using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewLayoutParam;
using namespace QuestResult;

namespace {

constexpr size_t kFew = 10;
constexpr size_t kColumns = 5;
constexpr size_t kRowsInSight = 3;
constexpr float kCell = 56;
constexpr Point kCellMiddle{28, 28};
// Frames before the drops that didn't come from the quest itself.
constexpr int kPause = 16;
// Drops of an event follow each other quicker once the player has tapped.
constexpr int kHurry = 26;

struct ListSize {
    engine::Size size;
    Point place;
    unsigned cells;
};
// Two full rows of 56 fit into the height of 120 and three into 180. The cells are two rows more
// than that, 20 and 25 at five to a row.
constexpr ListSize kShortList{{280, 120}, {20, 55}, 20};
constexpr ListSize kLongList{{280, 180}, {20, 10}, 25};

}  // namespace

ResultDrops* ResultDrops::create(const FinishReply& result,
                                 std::function<bool(const DropItem&)> isPresented) {
    return engine::make<ResultDrops>(result, std::move(isPresented));
}

ResultDrops::~ResultDrops() = default;

bool ResultDrops::init(const FinishReply& result,
                       std::function<bool(const DropItem&)> isPresented) {
    if (!Layer::init()) {
        return false;
    }
    // Only the pointer is kept, so the reply has to outlive this layer. The players get their
    // number before the caption and the list are added, since both go by it.
    m_result = &result;
    m_isPresented = std::move(isPresented);
    m_players.resize(result.drops.size());
    addCaption();
    if (!result.drops.empty()) {
        addList();
    }
    return true;
}

void ResultDrops::addCaption() {
    using namespace rzlayout::questresult;
    const bool isLong = m_players.size() > kFew;
    engine::Sprite* background =
        UtilityForLayout::createSpriteFromRZLayout(isLong ? CAPTION_BG_OVER_10 : CAPTION_BG);
    addChild(background);
    if (m_players.empty()) {
        RZLabelTTF* nothing = RZLabelTTF::createNormalFont(rzresource::quest_result::NO_REWARDS,
                                                           RZLabelTTF::FONT_PATTERN_16_B);
        nothing->setPosition({30, background->getContentSize().height - 40});
        background->addChild(nothing);
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(isLong ? CAPTION_OVER_10 : CAPTION));
}

void ResultDrops::addList() {
    const ListSize& look = m_players.size() > kFew ? kLongList : kShortList;
    WNVirtualListViewLayoutParam param;
    param.direction = WNScrollView::VERTICAL;
    param.itemCount = static_cast<unsigned>(m_players.size());
    param.itemSize = {kCell, kCell};
    param.columnCount = kColumns;
    m_list = WNVirtualListView::create(look.size, look.cells, param,
                                       WeakPointer<WNVirtualListViewEventListener>(this));
    m_list->setPosition(look.place);
    addChild(m_list);
    m_list->start();
    // No scrolling by hand while goOn() moves the list; letScroll() allows it later.
    m_list->getScrollView()->setTouchEnabled(false);
    m_scrollBar = UtilityForList::addVerticalScrollBar(this, m_list);
    if (m_scrollBar) {
        m_scrollBar->setTouchEnabled(false);
    }
}

void ResultDrops::letScroll() {
    // Fifteen drops fit into the three rows in sight, so it takes a sixteenth to need scrolling.
    // This also makes sure that the list exists.
    if (m_players.size() > kColumns * kRowsInSight) {
        m_list->getScrollView()->setTouchEnabled(true);
        if (m_scrollBar) {
            m_scrollBar->setTouchEnabled(true);
        }
    }
}

void ResultDrops::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* cell) {
    // A cell may still hold what it showed before. The players taken out of it live on in
    // m_players.
    cell->removeAllChildren(false);
    if (index >= m_players.size()) {
        return;
    }
    engine::Ref<RZSSPlayer>& player = m_players[index];
    if (!player) {
        player = createDropAnimation(m_result->drops[index]);
        // The entry stays null, so the next request for this drop tries again.
        if (!player) {
            return;
        }
        player->stop();
        player->setPosition(kCellMiddle);
    }
    cell->addChild(player);
    // The marks went away with the children of the cell, so a drop that is already open gets them
    // anew.
    if (index < m_index) {
        addMarks(index);
    }
}

// ---- one after the other ------------------------------------------------------------------------

ResultDrops::State ResultDrops::open(bool isTapped) {
    if (m_pause > 0) {
        --m_pause;
        return State::Opening;
    }
    if (m_index >= m_players.size()) {
        return State::Over;
    }
    const DropItem& drop = m_result->drops[m_index];
    // The start, and with it the answer NewCharacter, happens once per drop; goOn() resets this
    // for the next one.
    if (!m_hasBegun) {
        m_hasBegun = true;
        play();
        if (drop.type == DROP_CHARACTER && drop.isNew() && m_isPresented(drop)) {
            return State::NewCharacter;
        }
    }
    if (openOne(isTapped)) {
        goOn();
    }
    return State::Opening;
}

void ResultDrops::play() {
    m_nextDropFrame = -1;
    if (RZSSPlayer* const player = m_players[m_index].get()) {
        m_nextDropFrame = player->getFrameNoOfTag("next_drop");
        player->play();
    }
}

bool ResultDrops::openOne(bool isTapped) {
    RZSSPlayer* const player = m_players[m_index].get();
    // A drop without a player, such as one whose cell was never asked for, counts as open at once
    // and doesn't stop the queue.
    if (!player || player->isEndOfAnimation()) {
        return true;
    }
    // With the tag at frame 40, the drop after this one starts at frame 14 if this is a hurried
    // event drop, else at 40.
    const bool isShort = m_isHurried && m_result->drops[m_index].source == DROP_SOURCE_EVENT;
    if (m_nextDropFrame >= 0 &&
        player->getCurrentFrame() >= m_nextDropFrame - (isShort ? kHurry : 0)) {
        return true;
    }
    // The frame was compared above, so the hurry counts from the next call on.
    if (isTapped) {
        player->touchEnded();
        m_isHurried = true;
    }
    return false;
}

void ResultDrops::goOn() {
    // Has to come before m_index moves on, and m_index has to name a drop here.
    addMarks(m_index);
    ++m_index;
    m_hasBegun = false;
    if (m_index >= m_players.size()) {
        return;
    }
    // The next row comes into sight.
    if (m_index >= kColumns * kRowsInSight && m_index % kColumns == 0) {
        // The offset falls towards 0 at the end of the list. Drop 15 begins the fourth row and
        // takes 56 off.
        WNScrollView& view = *m_list->getScrollView();
        view.setScrollOffsetY(std::max(view.getScrollOffsetY() - kCell, 0.f));
    }
    const DROP_SOURCE next = m_result->drops[m_index].source;
    if (m_result->drops[m_index - 1].source == DROP_SOURCE_QUEST &&
        (next == DROP_SOURCE_CAPTAIN || next == DROP_SOURCE_FRIEND)) {
        m_pause = kPause;
    }
}

uint64_t ResultDrops::getUserCharacterId() const {
    return m_index < m_players.size() ? m_result->drops[m_index].getUserCharacterId() : 0;
}

void ResultDrops::addMarks(size_t index) {
    const Node* const player = m_players[index].get();
    // A drop without a cell can't be marked now; reuquestedShowItem() does it when the cell is
    // filled.
    Node* const cell = player ? player->getParent() : nullptr;
    if (!cell) {
        return;
    }
    const DropItem& drop = m_result->drops[index];
    const auto add = [cell](Node* mark, const Point& anchor, const Point& place) {
        if (mark) {
            mark->setAnchorPoint(anchor);
            mark->setPosition(place);
            cell->addChild(mark);
        }
    };
    if (drop.type == DROP_CHARACTER) {
        const auto data = CharacterDataFactory::createLiteCharacterDataFromMasterData(
            static_cast<int>(drop.getItemId()));
        // Skill books show no plus number. If the data of the character are lacking, the number is
        // shown.
        if (drop.getTotalPlus() > 0 && !(data && data->isSkillBook())) {
            add(RZCharacterIconSprite::createPlusNumberLabel(drop.getTotalPlus()), {0.5f, 0.5f},
                {kCellMiddle.x, kCellMiddle.y + 19});
        }
    } else if (drop.getItemQuantity() > 1) {
        add(RZLabelAtlas::create("*" + std::to_string(drop.getItemQuantity()),
                                 RZLabelAtlas::FONT_TYPE_NUMBER_16),
            {0.5f, 1}, {28, 53});
    }
    if (m_result->increasedStaminaRate > 1 && drop.source == DROP_SOURCE_QUEST) {
        // A rate above 2 gets the triple picture, whatever it is.
        add(UtilityForLayout::safeCreateForCCSprite(m_result->increasedStaminaRate == 2
                                                        ? "questResult_chara_double.png"
                                                        : "questResult_chara_triple.png"),
            {0.5f, 0.5f}, {kCellMiddle.x, kCellMiddle.y - 21});
    }
}
