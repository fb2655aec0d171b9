/*
 * Builds the lists of a player's limited medals, one for those still valid and one for those
 * expired. Each public function turns its medals into rows of finished text and picks titles and
 * column positions; the shared create() makes of these a title strip, a scrolling frame and a box
 * with the number held. Only the valid list depends on the present time.
 */
#include "scenes/gacha/MedalList.h"

#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "text/RZLanguage.h"
#include "text/bar.h"
#include "text/common.h"
#include "text/message_list.h"
#include "text/misc_menu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/limited_gasha_medal.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using engine::Node;
using engine::Sprite;
namespace place = rzlayout::limited_gasha_medal;
namespace text = rzresource::bar;

namespace {

// In seconds, like the server time and expireAt with which it is compared.
constexpr int64_t kDay = 86400;

// Holds finished text, so the drawing code knows nothing of medals. It carries the titles as well,
// for which isUrgent isn't read.
struct Row {
    std::string quantity;
    std::string time;
    bool isUrgent = false;
};

// Positions within the node that holds the labels. Titles and rows lie in different nodes, so each
// has columns of its own.
struct Columns {
    float quantity;  // its right edge
    float time;      // its left edge
};

RZLabelTTF* label(const std::string& words, bool isUrgent = false) {
    return RZLabelTTF::createWithColor(
        words, FontCodes::FONT_PATTERN_12,
        isUrgent ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_NORMAL);
}

bool isJapanese() {
    return RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
}

std::string amount(int64_t quantity) {
    return formatText(rzresource::misc_menu::AMOUNT.get(), static_cast<int>(quantity));
}

Node* createRow(float width, const Columns& columns, const Row& row) {
    constexpr float kHeight = 18;
    Node* node = Node::create();
    node->setContentSize({width, kHeight});
    // Anchored at the right, so that quantities of different length end at the same edge. At 18
    // high the text stands at 10, one above the middle, as the dividing line takes the bottom.
    UtilityForKorvel::addChildAt(node, label(row.quantity), {columns.quantity, kHeight / 2 + 1},
                                 {1, 0.5f});
    UtilityForKorvel::addChildAt(node, label(row.time, row.isUrgent),
                                 {columns.time, kHeight / 2 + 1}, {0, 0.5f});
    UtilityForKorvel::addChildAt(
        node, UtilityForLayout::safeCreateForCCSprite("common_member_skill_line.png"),
        {width / 2, 0});
    return node;
}

Node* create(const Row& titles, const Columns& titleColumns, const std::vector<Row>& rows,
             const Columns& columns) {
    Sprite* title = UtilityForLayout::safeCreateForCCSprite("gasha_limited_medal_list_line.png");
    const float middle = title->getContentSize().height / 2;
    UtilityForKorvel::addChildAt(title, label(titles.quantity), {titleColumns.quantity, middle},
                                 {1, 0.5f});
    UtilityForKorvel::addChildAt(title, label(titles.time), {titleColumns.time, middle}, {0, 0.5f});

    Sprite* frame = UtilityForLayout::safeCreateForCCSprite("gasha_limited_medal_list_frame.png");
    const engine::Size size = frame->getContentSize();
    // Leaves 4 free at the top and at the bottom: in a frame 200 high the list is 192 high and
    // runs from 4 to 196.
    auto* list = lussetApp::ui::WNListView::createVertical({size.width, size.height - 8});
    list->setPosition({0, 4});
    list->setTouchPriority(TouchPriority::POPUP - 4);
    // Without rows the list is empty, but titles, frame and box are built all the same.
    for (const Row& row : rows) {
        list->addItem(createRow(size.width, columns, row));
    }
    frame->addChild(list);
    UtilityForList::addVerticalScrollBar(list, list->getScrollView(), Node::kNoTag,
                                         {.rightInset = 5});

    // Taken from the user's data and not added up from the rows, so the expired list shows the
    // number held now as well.
    const int64_t held = UserDataManager::getInstance().createUserData().getLimitedGashaMedal();
    Sprite* box = UtilityForLayout::safeCreateForCCSprite("gasha_limited_medal_count_box.png");
    const engine::Size boxSize = box->getContentSize();
    constexpr float kFromRight = 78;
    // Japanese shows the number in the AMOUNT text, other languages the bare number. The label
    // begins 78 from the right edge and grows from there to the right: in a box 200 wide it starts
    // at 122.
    UtilityForKorvel::addChildAt(box, label(isJapanese() ? amount(held) : std::to_string(held)),
                                 {boxSize.width - kFromRight, boxSize.height / 2}, {0, 0.5f});
    // The frame joins the title strip without a gap, and the box follows at a distance of 5.
    return UtilityForLayout::alignPartsHorizontal(
        UtilityForLayout::alignPartsHorizontal(title, frame, 0), box, 5);
}

}  // namespace

Node* MedalList::createAvailable(const Medals& medals) {
    // Read once, so that all rows are measured from the same moment.
    const int64_t now = Login::getServerTime();
    const bool isFrench = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_FRENCH;
    std::vector<Row> rows;
    for (const auto& medal : medals) {
        // A medal with 86399 seconds left is shown in red, one with exactly 86400 isn't yet. One
        // that has run out since the list was fetched gives a negative rest and is red too. French
        // shows the time without the words before it.
        rows.push_back({amount(medal.quantity),
                        (isFrench ? "" : rzresource::message_list::REMAINING_TIME.get()) +
                            UtilityForDateTime::aboutLeftTimeStrDetail(now, medal.expireAt),
                        medal.expireAt - now < kDay});
    }
    return create({text::LIMITED_GASHA_MEDAL_QUANTITY, text::LIMITED_GASHA_MEDAL_EXPIRATION_DATE},
                  {place::LIMITED_GASHA_MEDAL_POSSESSION_LIST_COLUMN_0_TITLE.getPoint().x,
                   place::LIMITED_GASHA_MEDAL_POSSESSION_LIST_COLUMN_1_TITLE.getPoint().x},
                  rows,
                  {place::LIMITED_GASHA_MEDAL_POSSESSION_LIST_COLUMN_0_ELM.getPoint().x,
                   place::LIMITED_GASHA_MEDAL_POSSESSION_LIST_COLUMN_1_ELM.getPoint().x});
}

Node* MedalList::createExpired(const Medals& medals) {
    std::vector<Row> rows;
    for (const auto& medal : medals) {
        // An expired medal shows the date it ran out instead of a time left, and isUrgent keeps
        // its false, so no row is red.
        rows.push_back({amount(medal.quantity),
                        UtilityForDateTime::secondToTimeStr(
                            medal.expireAt, text::LIMITED_GASHA_MEDAL_EXPIRED_DATE_FORMAT)});
    }
    // The title of the date column names the time zone in every language but Japanese, since the
    // rows give only the formatted date.
    return create(
        {text::LIMITED_GASHA_MEDAL_EXPIRED_QUANTITY,
         text::LIMITED_GASHA_MEDAL_EXPIRED_DATE.get() +
             std::string(isJapanese() ? "" : rzresource::common::PST_WITH_PARENTHESES.get())},
        {place::LIMITED_GASHA_MEDAL_EXPIRED_LIST_COLUMN_0_TITLE.getPoint().x,
         place::LIMITED_GASHA_MEDAL_EXPIRED_LIST_COLUMN_1_TITLE.getPoint().x},
        rows,
        {place::LIMITED_GASHA_MEDAL_EXPIRED_LIST_COLUMN_0_ELM.getPoint().x,
         place::LIMITED_GASHA_MEDAL_EXPIRED_LIST_COLUMN_1_ELM.getPoint().x});
}
