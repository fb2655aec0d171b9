/*
 * Shows groups of rewards as a scrolling list, a row for each group with its condition, some icons
 * and how far the player is. The list keeps the groups, and the view asks for a row by its index
 * whenever it needs one, so rows are built anew and hold no state. A tap looks up the same index
 * and opens a popup with all gifts of that group, which createRewardDetails() can also build
 * without a list.
 */
#include "ui/reward/RewardGroups.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "sound/SoundManager.h"
#include "text/mapgame_ranking.h"
#include "text/reward.h"
#include "text/zurovez_eraro_reward.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/layout/mapgame_ranking.h"
#include "ui/popup/Popup.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/Ground.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// A group with more gifts gets a sign for the rest in its row; the details list them all.
constexpr size_t kShownIcons = 4;
constexpr float kGroupMargin = 8;

RZSlideText* createLine(const std::string& text, float width, FontCodes::FONT_PATTERN pattern) {
    RZSlideText* line = RZSlideText::create(
        text, {.width = static_cast<int>(width), .height = 16, .pattern = pattern});
    line->startInnerScheduler();
    return line;
}

// The balloon grows with its number.
Node* createBalloon(int64_t points) {
    RZSlideText* text =
        createLine(formatText(rzresource::zurovez_eraro_reward::NEXT_CONDITION_POINT_FORMAT.get(),
                              UtilityForKorvel::integerToZenkakuString(points)),
                   140, FontCodes::FONT_PATTERN_10);
    const float width = text->getDisplaySentenceWidth();
    Node* balloon = Node::create();
    float right = 0;
    for (const char* const piece : {"left", "center", "right"}) {
        Sprite* sprite = safeCreateForCCSprite(
            formatText("ZurovezEraro_Ranking_Reward_bubble_now_%s.png", std::string(piece)));
        sprite->setAnchorPoint({0, 0});
        sprite->setPosition({right, 0});
        engine::Size size = sprite->getContentSize();
        // Only the middle piece stretches, to the width of the text. With pieces 10, 20 and 10
        // wide and a text of 60 it is scaled by 3, and the balloon is 80 wide. The check keeps an
        // empty picture from dividing by zero.
        if (std::string_view(piece) == "center" && size.width > 0) {
            sprite->setScaleX(width / size.width);
            size.width = width;
        }
        right += size.width;
        balloon->addChild(sprite);
        // Ends as the full width with the height of the last piece; the text below and createRow()
        // place things by it.
        balloon->setContentSize({right, size.height});
    }
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPosition({right / 2, balloon->getContentSize().height / 2 + 2});
    balloon->addChild(text);
    return balloon;
}

// At the row's top.
Sprite* addBand(Node& row, const std::string& file) {
    Sprite* const band = safeCreateForCCSprite(file);
    const engine::Size size = row.getContentSize();
    UtilityForKorvel::addChildAt(&row, band, {size.width / 2, size.height}, {0.5f, 1});
    return band;
}

// The gift's own words, or its name with the quantity, which some names have in them.
std::string describe(const RewardGroup::Gift& gift) {
    if (!gift.description.empty()) {
        return gift.description;
    }
    const std::string name = gift.content.getPlainName();
    // Only a plain name that is not an amount gets the quantity appended; otherwise getName()
    // gives the whole text.
    return name.empty() || gift.content.isAmount()
               ? gift.content.getName()
               : name + formatText(rzresource::reward::REWARD_DETAIL_POPUP_AMOUNT_FORMAT.get(),
                                   gift.content.quantity);
}

}  // namespace

RewardGroupList* RewardGroupList::create(const RewardListLook& look,
                                         std::vector<RewardGroup> groups, const engine::Rect& area,
                                         ScreenPopups& popups) {
    return engine::make<RewardGroupList>(look, std::move(groups), area, popups);
}

bool RewardGroupList::init(const RewardListLook& look, std::vector<RewardGroup> groups,
                           const engine::Rect& area, ScreenPopups& popups) {
    if (!Layer::init()) {
        return false;
    }
    m_look = look;
    m_groups = std::move(groups);
    // Kept as a pointer for later taps, so the popups must outlive the list.
    m_popups = &popups;
    // An empty list is valid: the layer exists, but without a view or scroll bar.
    if (m_groups.empty()) {
        return true;
    }
    // Three more than fit, for rows partly visible at the edges. An area 400 high with rows of 90
    // and a gap of 10 gives 4 + 3 = 7. Height and gap together must be more than 0.
    const auto holders = static_cast<unsigned>(area.height / (look.size.height + look.gap)) + 3;
    WNVirtualListView* view =
        WNVirtualListView::create(area.size(), holders,
                                  {.direction = WNScrollView::VERTICAL,
                                   .rowSpacing = look.gap,
                                   .itemCount = static_cast<unsigned>(m_groups.size()),
                                   .itemSize = look.size,
                                   .columnCount = 1,
                                   .marginTop = 10,
                                   .marginBottom = 22},
                                  this);
    view->setPosition(area.origin());
    view->setTouchPriority(look.touchPriority);
    addChild(view);
    if (const size_t start = findStart(m_groups); start > 0) {
        view->showItem(static_cast<unsigned>(start));
    }
    view->start();
    // Beside the rows, which in a popup are narrower than the screen.
    constexpr float kBeside = 8;
    // The bar's distance from the area's right edge, not below 0. With the usual place at 310, an
    // area ending at 280 gives 22, and one ending at 305 gives 0.
    const float usual = rzlayout::common::SCROLL_BAR.getCenterPoint().x;
    UtilityForList::addVerticalScrollBar(this, view, kNoTag,
                                         std::max(usual - area.maxX() - kBeside, 0.0F));
    return true;
}

size_t RewardGroupList::findStart(const std::vector<RewardGroup>& groups) {
    // Gives the number of groups when nothing fits, so each result has to be compared with it
    // before it serves as an index.
    const auto find = [&groups](auto fits) -> size_t {
        const auto found = std::ranges::find_if(groups, fits);
        return found == groups.end() ? groups.size() : static_cast<size_t>(found - groups.begin());
    };
    if (const size_t named = find(&RewardGroup::isStart); named < groups.size()) {
        return named;
    }
    // Above the first one that is reached lies the next goal; without any it is the last.
    if (!groups.empty() && groups.front().isGoal) {
        // Expects reached goals after the open ones. If the first reached is at 3, the list starts
        // at 2; if none of five is, at 4. The maximum keeps a reached goal at 0 from wrapping
        // below zero.
        return std::max<size_t>(find(&RewardGroup::isReached), 1) - 1;
    }
    // Other lists start at the first group that still lacks points, then at the player's own, and
    // at the top if there is neither.
    const size_t balloon = find([](const RewardGroup& group) { return group.missingPoints > 0; });
    const size_t start = balloon < groups.size() ? balloon : find(&RewardGroup::isOwn);
    return start < groups.size() ? start : 0;
}

void RewardGroupList::addToBand(Node& band, const RewardGroup& group) const {
    constexpr float kDigitsEnd = 150;
    constexpr float kMissing = 220;
    const float middle = band.getContentSize().height / 2;
    if (RZLabelAtlas* const digits =
            group.digits.empty()
                ? nullptr
                : RZLabelAtlas::create(group.digits, RZLabelAtlas::FONT_TYPE_NUMBER_20)) {
        UtilityForKorvel::addChildAt(&band, digits, {kDigitsEnd, middle}, {1, 0.5f});
    }
    // A look without a plate has the missing points in a balloon instead, which createRow() adds;
    // so they appear in one of the two places.
    if (group.missingPoints > 0 && !m_look.missingPlate.empty()) {
        UtilityForKorvel::addChildAt(&band, safeCreateForCCSprite(m_look.missingPlate),
                                     {kMissing, middle});
        UtilityForKorvel::addChildAt(
            &band,
            RZLabelTTF::createNormalFont(
                formatText(rzresource::mapgame_ranking::RANKING_NEXT_POINT_FORMAT.get(),
                           group.missingPoints),
                rzlayout::mapgame_ranking::RANKING_REWARD_NEXT_RANGE_LABEL.getFontPattern()),
            {kMissing, middle});
    }
}

void RewardGroupList::addCondition(Node* row, const RewardGroup& group) const {
    constexpr float kBetween = 4;
    // Texts sit 14 below the top edge, or higher if the icons reach far up. In a row 80 high,
    // icons of 40 give max(66, 64) = 66; icons of 56 give 72, halfway between their top at 64 and
    // the edge.
    constexpr float kBelowEdge = 14;
    constexpr float kBandMargin = 16;
    // Between the gifts and the edge where there is little room.
    const Point middle{m_look.size.width / 2,
                       std::max(m_look.size.height - kBelowEdge,
                                (m_look.size.height + kGroupMargin + m_look.icon) / 2)};
    // The anchor says which way a part grows from its point: 0 to the right, 1 to the left, 0.5 to
    // both sides.
    const auto add = [row](Node* part, const Point& at, float anchor) {
        part->setAnchorPoint({anchor, 0.5f});
        part->setPosition(at);
        row->addChild(part);
    };
    // The picture takes the place of the condition's text, so nothing else is written. If its file
    // is missing, the text is used after all.
    if (!group.picture.empty() && UtilityForFile::isExistFile(group.picture)) {
        Sprite* const picture = safeCreateForCCSprite(group.picture);
        add(picture, middle, 0.5f);
        addToBand(*picture, group);
        return;
    }
    if (group.band.empty() && group.value.empty()) {
        add(createLine(group.condition, m_look.size.width - 2 * kGroupMargin,
                       FontCodes::FONT_PATTERN_12),
            middle, 0.5f);
        if (!group.sign.empty()) {
            constexpr float kAside = 32;
            // At a fixed distance from the middle, whatever the length of the text, which stays
            // centred.
            add(safeCreateForCCSprite(group.sign), middle - Point{kAside, 0}, 0.5f);
        }
        return;
    }
    Point place{kGroupMargin, m_look.size.height - 10};
    float right = m_look.size.width - kGroupMargin;
    if (!group.band.empty()) {
        Sprite* const band = addBand(*row, group.band);
        const engine::Size size = band->getContentSize();
        // A band moves both ends inwards. One of 200 in a row of 300 gives 150 - 100 + 16 = 66 on
        // the left and 234 on the right.
        place = {middle.x - size.width / 2 + kBandMargin, m_look.size.height - size.height / 2};
        right = middle.x + size.width / 2 - kBandMargin;
        addToBand(*band, group);
    }
    if (!group.sign.empty()) {
        Sprite* sign = safeCreateForCCSprite(group.sign);
        add(sign, place, 0);
        // The condition starts after the sign: a sign 20 wide at 66 moves it to 90.
        place.x += sign->getContentSize().width + kBetween;
    }
    add(createLine(group.condition, m_look.conditionWidth, FontCodes::FONT_PATTERN_12), place, 0);
    if (!group.value.empty()) {
        // Gets the width that the condition leaves, and ends at the right edge. In a row of 300
        // with 180 for the condition that is 300 - 180 - 16 = 104.
        add(createLine(group.value, m_look.size.width - m_look.conditionWidth - 2 * kGroupMargin,
                       FontCodes::FONT_PATTERN_10),
            {right, place.y}, 1);
    }
}

Node* RewardGroupList::createRow(const RewardGroup& group) const {
    Node* row = Node::create();
    row->setContentSize(m_look.size);
    Node* ground = createGround(m_look.ground, m_look.size);
    ground->setAnchorPoint({0, 0});
    // Fits the ground to the row even if it came out with another height.
    ground->setScaleY(m_look.size.height / ground->getContentSize().height);
    row->addChild(ground);
    // In such looks the reached mark takes the condition's place near the top; the band stays as
    // its background.
    const bool isReplaced = group.isReached && m_look.reachedReplacesCondition;
    if (!isReplaced) {
        addCondition(row, group);
    } else if (!group.band.empty()) {
        addBand(*row, group.band);
    }
    // Numbers that hang below the icons need room there.
    const float bottom = m_look.count == RewardCount::Below ? 28 : kGroupMargin;
    size_t place = 0;
    for (const auto& [content, description] : group.gifts) {
        // Counts icons, not gifts: one without an icon leaves no gap. The sign appears only when a
        // gift follows the fourth icon.
        if (place == kShownIcons) {
            Sprite* more = safeCreateForCCSprite(m_look.more);
            more->setAnchorPoint({1, 0.5f});
            more->setPosition({m_look.size.width - kGroupMargin, bottom + m_look.icon / 2});
            row->addChild(more);
            break;
        }
        if (Sprite* icon = createRewardIcon(content, m_look.icon, m_look.count)) {
            icon->setAnchorPoint({0, 0});
            // With a first place of 10 and a step of 50 the icons stand at 10, 60, 110 and 160.
            icon->setPosition({m_look.first + static_cast<float>(place++) * m_look.step, bottom});
            row->addChild(icon);
        }
    }
    // A reached group gets no balloon, even if it has missing points.
    if (group.isReached) {
        Sprite* mark = safeCreateForCCSprite(m_look.reached);
        mark->setPosition(
            {m_look.size.width / 2, isReplaced ? m_look.size.height - 14 : m_look.size.height / 2});
        row->addChild(mark);
    } else if (group.missingPoints > 0 && m_look.missingPlate.empty()) {
        Node* balloon = createBalloon(group.missingPoints);
        // In the upper right corner, 4 from the side and 4 above the top. A balloon of 80 by 20 on
        // a row of 300 by 80 lies at (216, 64).
        balloon->setPosition({m_look.size.width - balloon->getContentSize().width - 4,
                              m_look.size.height - balloon->getContentSize().height + 4});
        row->addChild(balloon);
    }
    return row;
}

void RewardGroupList::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    // Holders are used again for other rows; without this the new row would lie over the old one.
    holder->removeAllChildren();
    holder->addChild(createRow(m_groups[index]));
}

void RewardGroupList::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    SoundManager::playTapSE();
    m_popups->show(createRewardDetails(m_groups[args->itemIndex]));
}

Popup createRewardDetails(const RewardGroup& group, std::function<void()> closed) {
    constexpr float kWidth = 248;
    constexpr float kRow = 60;
    constexpr float kIcon = 56;
    constexpr float kHeight = 250;
    // At least as high as the visible part, so that a few gifts start at its top. Three need 180
    // and get 250, with middles at 220, 160 and 100; six need 360 and scroll.
    const float height = std::max(static_cast<float>(group.gifts.size()) * kRow, kHeight);
    Node* list = Node::create();
    list->setContentSize({kWidth, height});
    float top = height;
    for (const auto& [content, description] : group.gifts) {
        const float middle = top - kRow / 2;
        top -= kRow;
        // No number on the icon, as the text beside it tells the quantity. A gift without an icon
        // still gets its line, at the same indent.
        if (Sprite* icon = createRewardIcon(content, kIcon, RewardCount::None)) {
            icon->setPosition({kIcon / 2, middle});
            list->addChild(icon);
        }
        const std::string text = describe({content, description});
        // 248 - 56 - 20 = 172 wide from 64 on, so it ends 12 before the list's edge.
        RZSlideText* line = createLine(text, kWidth - kIcon - 20, FontCodes::FONT_PATTERN_12);
        line->setAnchorPoint({0, 0.5f});
        line->setPosition({kIcon + 8, middle});
        list->addChild(line);
    }
    // The window is built later than this function returns, so the Ref has to keep the list alive
    // until then.
    const auto addList = [list = engine::Ref(list)](RZPopupWindow& window) {
        window.addItem(window.buildScrollView(list, kHeight));
    };
    return {.title = rzresource::reward::REWARD_DETAIL_POPUP_TITLE,
            .rows = {16, addList},
            .width = 280,
            .buttons = {Popup::close(std::move(closed))}};
}
