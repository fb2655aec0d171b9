/*
 * Builds the two popups of a raid's boxes: the scrolled list of what a box holds, with a tab for
 * each box, and the question before the next box comes. The list starts with the player's own box;
 * a tap on a later tab closes the popup and runs showBox again for that box. The state and the
 * closing callback travel along in a BoxList that the tab callbacks copy. Both popups dereference
 * state.box and read the last of state.boxes, so the state has to hold a current box and at least
 * one box in its list.
 */
#include "scenes/raid/BoxPopups.h"

#include <algorithm>

#include "db/models/MissingText.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/vinclabattle_gasha.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/vinclabattle_gasha.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::vinclabattle_gasha;
namespace text = rzresource::vinclabattle_gasha;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;
constexpr float kWidth = 250;

// The last box has a text of its own and is found by comparing ids with the end of the list. An
// empty list is not allowed here, because back() has nothing to return then.
std::string nameOf(const BoxState& state, const BoxState::Box& box) {
    const bool isLast = box.serverId == state.boxes.back().serverId;
    return formatText((isLast ? text::BOX_LIST_TAB_LAST : text::BOX_LIST_TAB).get(),
                      box.sequence.value());
}

// ---- rows of the list ---------------------------------------------------------------------------

void attach(Node* row, Node* part, const Point& place, const Point& anchor) {
    part->setAnchorPoint(anchor);
    part->setPosition(place);
    row->addChild(part, 1);
}

// One row of icons from left to right, without the contents that are not featured. The size is set
// by hand at the end, since the column that takes the row needs it for its layout.
Node* createFeatured(const std::vector<BoxState::Content>& contents) {
    constexpr float kGap = 5;
    Node* row = Node::create();
    float x = 0;
    float height = 0;
    for (const BoxState::Content& content : contents) {
        if (!content.featured) {
            continue;
        }
        Node* icon = nullptr;
        if (content.getContentType() == REWARD_CONTENT_CHARACTER) {
            icon = UtilityForCharacter::createIconWithVersusMark(content.contentId);
        }
        // Two cases come here without an icon: contents that are no characters, and characters for
        // which no icon could be made. Both get the picture of the reward instead.
        if (!icon) {
            icon = safeCreateForCCSprite(BoxPopups::contentOf(content).getIconFilename());
        }
        attach(row, icon, {x, 0}, {0, 0});
        x += icon->getContentSize().width + kGap;
        height = std::max(height, icon->getContentSize().height);
    }
    // The gap after the last icon does not count: two icons 40 wide leave x at 90, and the row is
    // 85 wide. Without any icon x is 0, and max keeps the width from becoming -5.
    row->setContentSize({std::max(x - kGap, 0.0f), height});
    return row;
}

Node* createHead() {
    Sprite* head = safeCreateForCCSprite(BOX_LIST_POPUP_ITEM_DESCRIPTION_BG.getFilename());
    const std::pair<const rzresource::StringResource&, const rzlayout::Layout&> words[] = {
        {text::BOX_LIST_DESCRIPTION_TREASURE, BOX_LIST_POPUP_ITEM_DESCRIPTION_TITLE},
        {text::BOX_LIST_DESCRIPTION_REMAIN, BOX_LIST_POPUP_ITEM_DESCRIPTION_REMAIN}};
    for (const auto& [word, layout] : words) {
        attach(head, RZLabelTTF::createNormalFont(word, FontCodes::FONT_PATTERN_11),
               layout.getPoint(), {0, 0});
    }
    return head;
}

// The number left comes from the caller, because the content alone does not tell what has been
// drawn. Featured contents differ by the yellow of their name and number.
Node* createRow(const BoxState::Content& content, int left) {
    constexpr float kHeight = 30;
    constexpr float kIcon = 22;
    constexpr float kCountWidth = 32;
    const auto color =
        content.featured ? FontCodes::FONT_COLOR_YELLOW : FontCodes::FONT_COLOR_NORMAL;
    Node* row = Node::create();
    row->setContentSize({kWidth, kHeight});
    // The border is centred on the lower edge of the row, so it marks the seam to the row below.
    attach(row, safeCreateForCCSprite(BOX_LIST_POPUP_ITEM_BORDER.getFilename()), {kWidth / 2, 0},
           {0.5f, 0.5f});
    // Levels 2 and 1 have their own chests; any other level gets the normal one.
    Sprite* chest =
        safeCreateForCCSprite((content.effectLevel == 2   ? BOX_LIST_POPUP_ITEM_ICON_RAINBOW
                               : content.effectLevel == 1 ? BOX_LIST_POPUP_ITEM_ICON_GOLD
                                                          : BOX_LIST_POPUP_ITEM_ICON_NORMAL)
                                  .getFilename());
    // A picture that is 44 wide is scaled by 0.5 to the 22 of kIcon. An empty sprite has the width
    // 0 and would make this a division by zero.
    if (chest->getContentSize().width > 0) {
        chest->setScale(kIcon / chest->getContentSize().width);
    }
    attach(row, chest, {BOX_LIST_POPUP_ITEM_TREASURE.getPoint().x, kHeight / 2}, {0, 0.5f});
    RZSlideText* name =
        RZSlideText::create(BoxPopups::contentOf(content).getName(),
                            {.width = static_cast<int>(BOX_LIST_POPUP_ITEM_TITLE.getRect().width),
                             .height = static_cast<int>(kHeight),
                             .pattern = FontCodes::FONT_PATTERN_12,
                             .color = color});
    name->startInnerScheduler();
    attach(row, name, {BOX_LIST_POPUP_ITEM_TITLE.getPoint().x, kHeight / 2}, {0, 0.5f});
    // Anchored at its right end, so that numbers with one digit and with three end at the same
    // place. The line stands kCountWidth to the left of that end.
    attach(row,
           RZLabelTTF::createWithColor(std::to_string(left), FontCodes::FONT_PATTERN_12, color),
           {BOX_LIST_POPUP_ITEM_REMAIN.getPoint().x, kHeight / 2}, {1, 0.5f});
    attach(row, safeCreateForCCSprite(BOX_LIST_POPUP_ITEM_VERTICAL_LINE.getFilename()),
           {BOX_LIST_POPUP_ITEM_REMAIN.getPoint().x - kCountWidth, kHeight / 2}, {0.5f, 0.5f});
    return row;
}

RZTextArea* createLine(const std::string& line) {
    return RZTextArea::createTextAreaAutoResizeHeight(
        line, kWidth,
        {.pattern = FontCodes::FONT_PATTERN_12, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
}

// ---- the list -----------------------------------------------------------------------------------

struct BoxList {
    // The screen is only referred to, and copies of this struct live on in the callbacks of the
    // tabs, so the screen has to outlive the popup. The state is a copy and stays as it was when
    // the list was opened.
    RZNormalScene& screen;
    BoxState state;
    std::function<void()> closed;
};

// Declared ahead because createTabs and showBox need each other: the popup contains the tabs, and
// a tab opens the popup anew.
void showBox(const BoxList& list, const BoxState::Box& box);

// The boxes before the player's own are gone.
Node* createTabs(const BoxList& list, const BoxState::Box& shown) {
    constexpr float kGap = 5;
    Node* tabs = Node::create();
    RZMenu* menu = RZMenu::create();
    menu->setPosition({0, 0});
    menu->setTouchPriority(kPriority);
    const engine::Size size =
        safeCreateForCCSprite(BOX_LIST_POPUP_TAB_ON.getFilename())->getContentSize();
    // The last tab of a row needs no gap after it, hence kGap on both sides of the division: tabs
    // 80 wide give 255 / 85 = 3. At least 1 is kept, since the next line divides by it.
    const auto inRow = static_cast<size_t>(std::max((kWidth + kGap) / (size.width + kGap), 1.0f));
    // Rounded up: seven boxes with three in a row need (7 + 2) / 3 = 3 rows.
    const size_t rows = (list.state.boxes.size() + inRow - 1) / inRow;
    const float height = (size.height + kGap) * static_cast<float>(rows);
    const auto widest = static_cast<float>(std::min(inRow, list.state.boxes.size()));
    // As even as it goes: seven stand as three, two and two.
    std::vector<std::pair<float, size_t>> places;  // column and row
    for (size_t row = 0; row < rows; ++row) {
        const size_t left = list.state.boxes.size() - places.size();
        // What is left is shared among the rows still to come, rounded up. With seven boxes in
        // three rows: (7 + 2) / 3 = 3, then (4 + 1) / 2 = 2, then (2 + 0) / 1 = 2.
        const size_t count = (left + rows - row - 1) / (rows - row);
        for (size_t column = 0; column < count; ++column) {
            // A shorter row is centred under the widest one: two tabs below three get the columns
            // 0.5 and 1.5.
            places.emplace_back(
                static_cast<float>(column) + (widest - static_cast<float>(count)) / 2, row);
        }
    }
    for (size_t i = 0; i < list.state.boxes.size(); ++i) {
        const BoxState::Box& box = list.state.boxes[i];
        // Measured against the player's own box and not the one shown, so the same tabs stay
        // disabled while he looks at later boxes.
        const bool isGone = box.sequence < list.state.box->sequence;
        const bool isShown = box.serverId == shown.serverId;
        auto* tab =
            RZMenuItemSprite::create(safeCreateForCCSprite((isGone    ? BOX_LIST_POPUP_TAB_DISABLE
                                                            : isShown ? BOX_LIST_POPUP_TAB_ON
                                                                      : BOX_LIST_POPUP_TAB_OFF)
                                                               .getFilename()));
        attach(tab,
               RZLabelTTF::createNormalFont(nameOf(list.state, box), FontCodes::FONT_PATTERN_11),
               {size.width / 2, size.height / 2 + 2}, {0.5f, 0.5f});
        const auto [column, row] = places[i];
        // Tabs are placed by their centres, and row 0 is the top one. With a pitch of 85 the first
        // column is centred at 42.5.
        tab->setPosition({(size.width + kGap) * (column + 0.5f),
                          height - (size.height + kGap) * (static_cast<float>(row) + 0.5f)});
        // Neither a box that is gone nor the one on display reacts to a tap.
        if (!isGone && !isShown) {
            // The list and the box are captured by value, because both are references here that
            // need not live until the tap. The closed callback is not run by a change of tabs; it
            // goes along to the next popup and waits for its OK button.
            tab->setCallback([list, box] {
                list.screen.popups().closing([list, box] { showBox(list, box); })();
            });
        }
        menu->addChild(tab);
    }
    tabs->setContentSize({(size.width + kGap) * widest, height});
    tabs->addChild(menu);
    return tabs;
}

void showBox(const BoxList& list, const BoxState::Box& box) {
    // Changed on a copy: the tabs and the title still need the player's own box from list.state.
    BoxState shown = list.state;
    // Only later boxes can be tapped, and nothing has been drawn from them. With their own
    // contents and an empty drawn list, the counts below are those of a full box.
    if (box.serverId != list.state.box->serverId) {
        shown.contents = BoxState::Content::getContentsFromBoxId(box.serverId, true);
        shown.drawn.clear();
    }
    InfoColumn column(kWidth);
    // Without this check a box with no featured content would show the heading above an empty row.
    if (std::ranges::any_of(shown.contents, [](const auto& one) { return one.featured.value(); })) {
        constexpr float kGap = 5;
        column.addNode(createLine(text::BOX_LIST_FEATURE_TITLE), kGap);
        column.addNode(createFeatured(shown.contents), kGap);
    }
    column.addNode(createHead(), 0);
    for (const BoxState::Content& content : shown.contents) {
        column.addNode(createRow(content, shown.countLeft(content)), 0);
    }
    // Both numbers come from the copy, so they belong to the box on display.
    const std::string count =
        formatText(text::BOX_LIST_POPUP_REMAIN_PER_MAX.get(), shown.countLeft(), shown.countAll());
    // Beside the button.
    const auto addCount = [count](RZPopupWindow& popup) {
        // The text is captured by value, so this does not depend on the locals of showBox when the
        // popup calls it.
        attach(&popup, RZLabelTTF::createNormalFont(count, FontCodes::FONT_PATTERN_12),
               BOX_LIST_POPUP_REMAIN_PER_MAX.getPoint(), {0, 0.5f});
    };
    // The title names the player's own box whichever tab is shown; the box on display is marked by
    // its tab alone.
    list.screen.popups().show(
        {.rows = {8,
                  lines(
                      {formatText(text::BOX_LIST_TITLE.get(), nameOf(list.state, *list.state.box)),
                       createTabs(list, box)}),
                  8,
                  lines({PopupRow::scrolled(column.build(),
                                            BOX_LIST_POPUP_SCROLL_SIZE.getRect().height),
                         addCount}),
                  8},
         .width = BOX_LIST_POPUP_SIZE.getRect().width,
         .buttons = {Popup::ok(list.closed)}});
}

// ---- the question before the next box -----------------------------------------------------------

std::string resetText(const BoxState& state, BoxRest rest) {
    // The body depends on what is left in the box, and mostly the step to the next box is added to
    // it. For box 3 with featured contents left, the body gets 3, 4 and 3, and the added text 3
    // and 4. An emptied last box gets no such addition, and neither does the default case.
    const int number = state.box->sequence;
    const std::string name = nameOf(state, *state.box);
    const std::string next =
        state.isLastBox() && rest == BoxRest::Nothing
            ? ""
            : formatText(text::RESET_CONFIRM_CURRENT_TO_NEXT.get(), number, number + 1);
    switch (rest) {
    case BoxRest::Nothing:
        return formatText(text::RESET_CONFIRM_ALL_DISCHARGED_BODY.get(), name) + next;
    case BoxRest::Featured:
        return formatText(text::RESET_CONFIRM_WARNING_BODY.get(), number, number + 1, number) +
               next;
    case BoxRest::WithoutFeatured: return formatText(text::RESET_CONFIRM_BODY.get(), number) + next;
    default: return formatText(text::RESET_CONFIRM_LAST_BOX_BODY.get(), name);
    }
}

// Makes the whole board with its count the button. The holder takes over the size of the board,
// because the popup lays out its rows by size.
Node* createListButton(const BoxState& state, const std::function<void()>& tap) {
    Sprite* board = safeCreateForCCSprite(LIST_BUTTON.getFilename());
    auto* count = RZLabelAtlas::create(
        formatText(text::REMAIN_COUNT_IN_BOX.get(), state.countLeft(), state.countAll()),
        RZLabelAtlas::FONT_TYPE_ITEM_EXCHANGE_TIME);
    attach(board, count,
           {RESET_CONFITM_BOX_LIST_BUTTON_REMAIN_COUNT_AREA.getPoint().x,
            board->getContentSize().height / 2},
           {0, 0.5f});
    const engine::Size size = board->getContentSize();
    auto* button = RZMenuItemSprite::create(board);
    button->setCallback(tap);
    // Placed by its centre, so that the button fills the holder from its lower left corner.
    button->setPosition({size.width / 2, size.height / 2});
    Node* holder = Node::create();
    holder->setContentSize(size);
    holder->addChild(UtilityForLayout::packageCommonButton(button, kPriority));
    return holder;
}

}  // namespace

// Turns a content into the general form of a reward, which knows its name and icon. The rows of
// the list use it, and so do the chests and rows of BoxShow.
RewardContent BoxPopups::contentOf(const BoxState::Content& content) {
    const bool isTicket = content.getContentType() == REWARD_CONTENT_GACHA_TICKET;
    return {.type = content.contentType,
            .id = content.contentId,
            .quantity = content.quantity,
            .plusValue = content.getPlusValue(),
            // Tickets have no other name.
            .title = isTicket ? textOrNothing(content.messageTitle) : std::string()};
}

void BoxPopups::showList(RZNormalScene& screen, const BoxState& state,
                         std::function<void()> closed) {
    // The state is copied into the BoxList, so the caller's may change or go while the popup is
    // open.
    showBox({screen, state, std::move(closed)}, *state.box);
}

Popup BoxPopups::createReset(const BoxState& state, bool isLate, const ResetTaps& taps) {
    // The rest decides two things: the body, and whether this is a warning. Only featured contents
    // that would be left behind make it one, with another title.
    const BoxRest rest = judgeRest(state);
    const bool isWarning = rest == BoxRest::Featured;
    PopupButton yes = Popup::yes(taps.yes);
    // Only the yes has to wait; the no and the button to the list can be tapped at once.
    yes.isLate = isLate;
    return {.title = isWarning ? text::RESET_CONFIRM_WARNING_TITLE : text::RESET_CONFIRM_TITLE,
            .isWarning = isWarning,
            .rows = {8, resetText(state, rest), 8, createListButton(state, taps.list), 8},
            .buttons = {yes, Popup::no(taps.no)}};
}
