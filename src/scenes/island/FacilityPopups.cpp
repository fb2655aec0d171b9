/*
 * Builds the windows around facilities: one facility, its levels, the question before a raise, the
 * result after it, and the list of those that are built. Each function puts a window together from
 * FacilityData, wires its buttons to the actions it is given and returns it; what a tap leads to
 * is the caller's business. Most of the content is fixed when the window is made. The take button
 * and the stock instead look the facility up again by its id through LiveText, so they follow
 * changes while the window is open.
 */
#include "scenes/island/FacilityPopups.h"

#include <algorithm>

#include "data/arena/ArenaPlayer.h"
#include "data/island/IslandCollector.h"
#include "data/island/MiningIslandDataManager.h"
#include "data/user/HeldTickets.h"
#include "db/models/master/home/MstFacilityLevelModel.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "text/mining_island.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/arena/GradeEmblem.h"
#include "ui/elements/Parts.h"
#include "ui/island/FacilityFilm.h"
#include "ui/island/IslandWindow.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mining_island.h"
#include "ui/layout/mining_island_popup.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Size;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using namespace rzlayout::mining_island_popup;
namespace text = rzresource::mining_island;

namespace {

constexpr Point kLeft{0, 0.5F};
constexpr Point kMiddle{0.5F, 0.5F};
constexpr Point kRight{1, 0.5F};
constexpr auto kNormal = FontCodes::FONT_COLOR_NORMAL;
constexpr auto kShort = FontCodes::FONT_COLOR_RED;
constexpr auto kHighlight = FontCodes::FONT_COLOR_YELLOW;

// "name Lv.3 > 4": what it comes to stands out.
Node* createNextLevel(const FacilityData& facility, FontCodes::FONT_PATTERN pattern,
                      const std::string& name = {}) {
    constexpr float kSpace = 5;
    // There is no next level to name here, so the sign stands alone and even the name is left out.
    if (facility.isMaxLevel()) {
        return RZLabelTTF::createWithColor(text::LEVEL_LABEL_MAX, pattern, kHighlight);
    }
    Node* const line = Node::create();
    line->addChild(RZLabelTTF::createNormalFont(
        name + formatText(text::EFFECT_LEVEL.get(), facility.level), pattern));
    line->addChild(safeCreateForCCSprite(REINFORCE_LEVEL_ARROW.getFilename()));
    line->addChild(
        RZLabelTTF::createWithColor(std::to_string(facility.level + 1), pattern, kHighlight));
    // Lays the parts out from left to right in the order in which they were added, 5 apart.
    UtilityForLayout::alignChildren(line, {1, 0}, kLeft, kSpace);
    return line;
}

std::string timeLeft(int64_t seconds) {
    // 3725 seconds give 1, 2 and 5. Hours aren't wrapped into days: 90000 seconds give 25, 0 and
    // 0.
    return formatText(text::RECIEVE_REMAIN_TIME_FORMAT.get(), static_cast<int>(seconds / 3600),
                      static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60));
}

// The greyed button opens the question as well, which then tells what is missing.
const Layout& raisePictureOf(const FacilityData& facility) {
    return IslandCollector::canLevelUp(facility) ? REINFORCE_BTN_LEFT : REINFORCE_BTN_DISABLE;
}

// Null at the highest level, which has a sign in its place.
Node* addRaiseButton(RZPopupWindow& window, const FacilityData& facility, const Layout& place,
                     const FacilityPopups::Action& raise) {
    // Callers pass the null on as the missing button, so it has to be checked before use.
    if (facility.isMaxLevel()) {
        addPicture(window, LISTITEM_REINFORCE_MAX.getFilename(), place.getPoint());
        return nullptr;
    }
    return IslandWindow::addPictureButton(window, raisePictureOf(facility), place, raise);
}

// Something may become ripe while the player looks.
Node* addTakeButton(RZPopupWindow& window, const FacilityData& facility,
                    const FacilityPopups::Action& take) {
    const bool isDaily = facility.type == MstFacilityModel::FACILITY_TYPE_DAILY;
    // Both names refer to constants of the layout, not to locals, which is why the function that
    // draws the button may keep them by reference after this one has returned.
    const Layout& ready = isDaily ? GET_ITEM_DAILY_BTN : GET_ITEM_BTN;
    const Layout& empty = isDaily ? GET_ITEM_DAILY_BTN_DEACTIVE : GET_ITEM_BTN_DEACTIVE;
    // The daily button takes the same place as the other; only its pictures differ.
    RZCommonButton* const button =
        IslandWindow::addPictureButton(window, empty, GET_ITEM_BTN, take);
    // Begins greyed and disabled, and is enabled only once a stock has been seen.
    button->setEnabled(false);
    // The first function puts the state into a word, and the second draws it. A stock of 1 gives
    // "ready"; a stock of 0 or a facility that can't be found gives an empty string, which greys
    // the button. The id is copied because the facility passed in may be gone by the time this
    // runs.
    LiveText::keep(
        button,
        [id = facility.facilityId]() -> std::string {
            const FacilityData* const now =
                MiningIslandDataManager::getInstance().getFacilityData(id);
            return now && now->getNowStockCount() > 0 ? "ready" : "";
        },
        [button, &ready, &empty](const std::string& state) {
            const bool isReady = !state.empty();
            button->setNormalImage(safeCreateForCCSprite((isReady ? ready : empty).getFilename()));
            button->setEnabled(isReady);
        });
    return button;
}

// A bubble that grows with the time that it tells.
Node* createBubble(float width) {
    constexpr float kHeight = 25;
    constexpr float kFixed = 50;
    const auto piece = [](const char* name) {
        return formatText("UI_MiningIsland_bubble_var_%s.png", std::string(name));
    };
    const auto connect = [&]() -> Node* {
        Node* const line =
            engine::NineSlice::create(piece("connect"), {0, 0, 2, kHeight}, {0, 0, 2, kHeight});
        // The two connecting pieces share what exceeds the 50 kept for the other three: a width of
        // 90 gives each of them 20. At 50 or less they shrink to 0 instead of becoming negative.
        line->setContentSize({std::max(width - kFixed, 0.0F) / 2, kHeight});
        return line;
    };
    Node* const bubble = Node::create();
    // The order here is the order on the screen, from left to right.
    for (Node* const part : {static_cast<Node*>(safeCreateForCCSprite(piece("left"))), connect(),
                             static_cast<Node*>(safeCreateForCCSprite(piece("center"))), connect(),
                             static_cast<Node*>(safeCreateForCCSprite(piece("right")))}) {
        bubble->addChild(part);
    }
    // No space between the pieces, so that they join into one shape.
    UtilityForLayout::alignChildren(bubble, {1, 0}, {0, 0}, 0);
    return bubble;
}

// How long until the facility brings its next item, and how many there are.
void addStock(RZPopupWindow& window, int64_t facilityId) {
    // Looks the facility up anew at each call and may answer null. The functions given to LiveText
    // hold copies of this one, and with it the id, not the pointer it finds.
    const auto find = [facilityId] {
        return MiningIslandDataManager::getInstance().getFacilityData(facilityId);
    };
    // A stock above the maximum counts as full too; an unknown facility doesn't.
    const auto isFull = [find] {
        const FacilityData* const now = find();
        return now && now->getNowStockCount() >= now->maxStock;
    };
    // Made with a sample time of 9:59:59 so that the label has a width to measure. The bubble is
    // built to that width plus 15 and isn't resized when the time changes.
    RZLabelTTF* const time = RZLabelTTF::createWithColor(
        timeLeft(9 * 3600 + 59 * 60 + 59), FontCodes::FONT_PATTERN_10, FontCodes::FONT_COLOR_BLACK);
    constexpr float kSides = 15;
    constexpr Point kInBubble{0, 10};
    Node* const bubble = createBubble(time->getContentSize().width + kSides);
    addChildAt(&window, bubble, STACK_BUBBLE.getPoint(), {0.5F, 0});
    addChildAt(&window, time, STACK_BUBBLE.getPoint() + kInBubble, {0.5F, 0});
    // The sample has served its purpose after the measuring. The label is emptied and the bubble
    // hidden until there is a time to tell.
    time->setString("");
    bubble->setVisible(false);
    LiveText::keep(
        time,
        [find, isFull] {
            // A full stock waits for nothing, so it yields an empty string, as does an unknown
            // facility. The function below then hides the bubble along with the words.
            const FacilityData* const now = find();
            return now && !isFull() ? timeLeft(now->getRemainSecondToRecieve()) : std::string();
        },
        [time, bubble](const std::string& words) {
            time->setString(words);
            bubble->setVisible(!words.empty());
        });
    RZLabelTTF* const stock = addText(window, " ", BTN_RIGHT_LABEL.getPoint(), kMiddle,
                                      FontCodes::FONT_PATTERN_12, kNormal);
    LiveText::keep(
        stock,
        [find] {
            const FacilityData* const now = find();
            return now ? formatText(text::STOCK_COUNT_FORMAT.get(), now->getNowStockCount(),
                                    now->maxStock)
                       : std::string();
        },
        [stock, isFull](const std::string& words) {
            stock->setString(words);
            // The colour is decided together with the words: 4 of 5 is normal, 5 of 5 is
            // highlighted.
            stock->setColor(isFull() ? kHighlight : kNormal);
        });
}

// Tells who has to be beaten to unlock the facility.
void addLock(RZPopupWindow& window, const FacilityData& facility) {
    constexpr Size kPlate{240, 100};
    constexpr Point kPlace{0, 95};
    constexpr float kWidth = 220;
    Node* const plate = IslandWindow::createPlate(kPlate);
    // Centred in the window's width, whatever the kind of window.
    addChildAt(&window, plate, kPlace + Point{window.getContentSize().width / 2, 0});
    addChildAt(plate, IslandWindow::createTitle(text::RELEASE_CONDITION), {kPlate.width / 2, 83});
    addChildAt(
        plate,
        RZTextArea::createTextAreaAutoResizeHeight(
            formatText(text::LOCK_CPU_NAME_FORMAT.get(), facility.lockCpuNickname.c_str()), kWidth,
            {.pattern = FontCodes::FONT_PATTERN_11, .alignment = FontCodes::FONT_ALIGNMENT_CENTER}),
        {kPlate.width / 2, 35});
}

void addLevel(RZPopupWindow& window, const FacilityData& facility, const Layout& place) {
    // The highest level is set in red and in another font pattern, and the numbers are dropped.
    // Below it the level is shown against MAX_LEVEL.
    const bool isHighest = facility.isMaxLevel();
    addText(window,
            isHighest ? text::LEVEL_LABEL_MAX.get()
                      : formatText(text::LEVEL_LABEL_FORMAT.get(), facility.level,
                                   FacilityData::MAX_LEVEL),
            place.getPoint(), kMiddle,
            isHighest ? FontCodes::FONT_PATTERN_13 : FontCodes::FONT_PATTERN_12,
            isHighest ? kShort : kNormal);
}

// The button for what each level brings.
void addInformation(RZPopupWindow& window, const FacilityPopups::Action& levels) {
    // The y of this layout counts down from the top edge: 20 in a window 300 high puts the button
    // at 280. The button is first added at the raw place and then moved, because the height is
    // known only from the window.
    const Point place = INFO_BTN_POSX_OFFSETY.getPoint();
    IslandWindow::addPictureButton(window, INFO_BTN_POSX_OFFSETY, INFO_BTN_POSX_OFFSETY, levels)
        ->setPosition({place.x, window.getContentSize().height - place.y});
}

// Holds references, so it is meant to live just for the call of addCondition(). It is filled by
// position, and name, needed and owned have the same type: the compiler won't notice if they are
// swapped.
struct Condition {
    const Layout& place;
    const Layout& sign;
    const rzresource::Resource& name;
    const rzresource::Resource& needed;
    const rzresource::Resource& owned;
    bool isShort;
};

// What the next level takes, and what the player has. Answers the row, for the values.
Node* addCondition(RZPopupWindow& window, const Condition& condition) {
    // Takes its size from the layout and is anchored at its lower left corner, so sign, labels and
    // values are all placed relative to the row.
    Node* const row = Node::create();
    row->setContentSize(condition.place.getRect().size());
    addChildAt(&window, row, condition.place.getPoint(), {0, 0});
    addPicture(*row, condition.sign.getFilename(), REINFORCE_CONDITION_ICON.getPoint());
    const auto add = [row](const rzresource::Resource& words, const Layout& place,
                           const Point& anchor, FontCodes::FONT_COLOR color) {
        addText(*row, words, place.getPoint(), anchor, FontCodes::FONT_PATTERN_11, color);
    };
    add(condition.name, REINFORCE_CONDITION_LABEL, kLeft, kNormal);
    // Only the needed side turns red when something is short; what the player owns keeps its
    // colour.
    add(condition.needed, REINFORCE_NEED_LABEL, kRight, condition.isShort ? kShort : kNormal);
    add(condition.owned, REINFORCE_HAVE_LABEL, kRight, kNormal);
    return row;
}

void addEmblem(Node& row, int64_t grade, const Point& place) {
    constexpr float kSize = 0.65F;
    // Where there is no emblem for the grade, the place stays empty.
    if (Node* const emblem = GradeEmblem::create(static_cast<int>(grade))) {
        emblem->setScale(kSize);
        addChildAt(&row, emblem, place);
    }
}

}  // namespace

FacilityPopups::Facility FacilityPopups::createFacility(const FacilityData& facility,
                                                        const Buttons& buttons, bool isLesson) {
    using IslandWindow::Kind;
    // The kind of window depends on whether the facility is built, and the rest of this function
    // follows the same split.
    Facility popup{IslandWindow::create(facility.isBuilt() ? Kind::Medium : Kind::Large)};
    RZPopupWindow& window = *popup.window;
    IslandWindow::addTitle(window, facility.name);
    IslandWindow::addView(window,
                          IslandWindow::createView(facility, facility.level, facility.description));
    addInformation(window, buttons.levels);
    IslandWindow::addCloseButton(window, buttons.close);
    const bool fills = facility.type == MstFacilityModel::FACILITY_TYPE_ITEM;
    const bool isDaily = facility.type == MstFacilityModel::FACILITY_TYPE_DAILY;
    // A facility that isn't built shows its lock and ends here, without buttons to raise or take.
    if (!facility.isBuilt()) {
        addLock(window, facility);
        return popup;
    }
    // A facility of neither type has nothing to collect, so its level gets the whole width and
    // there is no take button.
    if (!fills && !isDaily) {
        IslandWindow::addPlate(window, BTN_WIDE_BG);
        addLevel(window, facility, BTN_WIDE_LABEL);
        popup.raise = addRaiseButton(window, facility, REINFORCE_BTN_CENTER, buttons.raise);
        return popup;
    }
    IslandWindow::addPlate(window, BTN_LEFT_BG);
    IslandWindow::addPlate(window, BTN_RIGHT_BG);
    addLevel(window, facility, BTN_LEFT_LABEL);
    popup.raise = addRaiseButton(window, facility, REINFORCE_BTN_LEFT, buttons.raise);
    popup.take = addTakeButton(window, facility, buttons.take);
    // The running stock is shown only for the item type and outside a lesson. Otherwise a fixed
    // label takes its place: the daily one for a daily facility, and the other for an item
    // facility in a lesson. The take button isn't affected by isLesson and still goes by the real
    // stock.
    if (fills && !isLesson) {
        addStock(window, facility.facilityId);
    } else {
        addText(window, isDaily ? text::DAILY_RECIEVE_LABEL : text::CAN_RECEIVE,
                BTN_RIGHT_LABEL.getPoint(), kMiddle, FontCodes::FONT_PATTERN_12, kHighlight);
    }
    return popup;
}

RZPopupWindow* FacilityPopups::createLevels(const FacilityData& facility, const Action& close) {
    constexpr Size kList{265, 260};
    constexpr float kWords = 225;
    constexpr int kFoot = 50;
    InfoColumn column(kList.width);
    column.addNode(IslandWindow::createView(facility, facility.level, facility.description), 4);
    column.addNode(IslandWindow::createTitle(text::EFFECT_LEVEL_LIST), 4);
    for (const auto& level : MstFacilityLevelModel::getFacilityAllLevel(facility.facilityId)) {
        // The level the facility has now is highlighted, both in its band and in the description
        // under it.
        const auto color = level.level == facility.level ? kHighlight : kNormal;
        Sprite* const band = safeCreateForCCSprite(EFFECT_LEVEL_BG.getFilename());
        addText(*band, formatText(text::EFFECT_LEVEL.get(), level.level.value()),
                EFFECT_LEVEL_LABEL.getPoint(), kLeft, EFFECT_LEVEL_LABEL.getFontPattern(), color);
        // The first level came with the facility.
        if (level.level > 1) {
            // Levels without a required grade show just their tickets.
            if (level.requiredPiratesGradeId > 0) {
                addEmblem(*band, level.requiredPiratesGradeId,
                          {band->getContentSize().width / 2, GRADE_IMG.getPoint().y});
            }
            addPicture(*band, TICKET_ICON.getFilename(), TICKET_ICON.getPoint());
            addText(*band, std::to_string(level.requiredZurovezEraroTicket),
                    TICKET_COUNT_LABEL.getPoint(), kLeft, TICKET_COUNT_LABEL.getFontPattern());
        }
        column.addNode(band, 4);
        column.addNode(
            RZTextArea::createTextAreaAutoResizeHeight(level.description, kWords, {.color = color}),
            16);
    }
    RZPopupWindow* const window = IslandWindow::create(IslandWindow::Kind::Large);
    // A facility that isn't built has no level worth naming, so its title is the bare name.
    IslandWindow::addTitle(*window, facility.isBuilt()
                                        ? formatText(text::EFFECT_LIST_TITLE_FORMAT.get(),
                                                     facility.name, facility.level)
                                        : facility.name);
    window->addHeight(kFoot);
    UtilityForHelp::addOnGround(*window, column.build(), kList);
    IslandWindow::addCloseButton(*window, close);
    return window;
}

RZPopupWindow* FacilityPopups::createRaiseQuestion(const FacilityData& facility, bool isPossible,
                                                   const Action& yes, const Action& no,
                                                   const Action& levels) {
    // Read once, when the window is made; the numbers don't change while it is open.
    const int tickets = static_cast<int>(HeldTickets::arenaTickets().count());
    const int grade = ArenaPlayer::getInstance().get().highestGrade;
    RZPopupWindow* const window = IslandWindow::create(IslandWindow::Kind::Higher);
    IslandWindow::addTitle(*window,
                           isPossible ? text::REINFORCE_AVAILABLE : text::REINFORCE_UNAVAILABLE,
                           isPossible ? kNormal : kShort);
    // Shows what the raise would bring: a facility at level 3 is pictured and described at level
    // 4. The question therefore makes sense only below the highest level.
    IslandWindow::addView(*window,
                          IslandWindow::createView(facility, facility.level + 1,
                                                   MstFacilityLevelModel::getFacilityDescription(
                                                       facility.facilityId, facility.level + 1),
                                                   kHighlight));
    IslandWindow::addPlate(*window, REINFORCE_BG);
    addInformation(*window, levels);

    // Created without words to get its band, on whose middle the line from createNextLevel() is
    // then laid.
    Node* const name = IslandWindow::createTitle("");
    const Size band = name->getContentSize();
    addChildAt(name, createNextLevel(facility, FontCodes::FONT_PATTERN_12, facility.name + " "),
               {band.width / 2, band.height / 2});
    addChildAt(window, name, REINFORCE_FACILITY_NAME.getPoint());

    // Whether the raise is possible is the caller's decision, and red only explains a refusal.
    // With 3 tickets of 5 needed and isPossible false, the need turns red; with isPossible true
    // nothing does, whatever the count.
    const bool isTicketShort = !isPossible && tickets < facility.requiredZurovezEraroTicket;
    Node* const ticketRow =
        addCondition(*window, {REINFORCE_CONDITION_TICKET, rzlayout::mining_island::MEDAL_ICON,
                               text::REINFORCE_TICKET_LABEL, text::REINFORCE_TICKET_NEED,
                               text::REINFORCE_TICKET_HAVE, isTicketShort});
    const auto addCount = [ticketRow](int count, const Layout& place, FontCodes::FONT_COLOR color) {
        addText(*ticketRow, std::to_string(count), place.getPoint(), kRight,
                FontCodes::FONT_PATTERN_13, color);
    };
    addCount(facility.requiredZurovezEraroTicket, REINFORCE_TICKET_NEED_COUNT,
             isTicketShort ? kShort : kNormal);
    addCount(tickets, REINFORCE_TICKET_HAVE_COUNT, kNormal);

    addPicture(*window, REINFORCE_CONDITIONS_BAR.getFilename(),
               REINFORCE_CONDITIONS_BAR.getPoint());
    // Grades are compared by number, so a best of 4 against a needed 6 is short. Tickets and grade
    // are judged apart, and both rows can be red at once.
    Node* const gradeRow =
        addCondition(*window, {REINFORCE_CONDITION_GRADE, rzlayout::mining_island::GRADE_ICON,
                               text::REINFORCE_GRADE_LABEL, text::REINFORCE_GRADE_NEED,
                               text::REINFORCE_GRADE_MYBEST,
                               !isPossible && grade < facility.requiredPiratesGradeId});
    // addCondition() has written only the words of the row; the two emblems are its values.
    addEmblem(*gradeRow, facility.requiredPiratesGradeId, REINFORCE_GRADE_NEED_COUNT.getPoint());
    addEmblem(*gradeRow, grade, REINFORCE_GRADE_HAVE_COUNT.getPoint());

    // A possible raise offers yes and no. An impossible one has just the close button, which runs
    // the same action as no, so the caller handles both ways of declining alike.
    if (isPossible) {
        IslandWindow::addButton(
            *window,
            RZPopupWindow::createButton(rzresource::common::YES_STR, yes, RAISE_YES,
                                        RZCommonButton::BUTTON_ORANGE),
            REINFORCE_YES);
        IslandWindow::addButton(
            *window, RZPopupWindow::createButton(rzresource::common::NO_STR, no), REINFORCE_NO);
    } else {
        IslandWindow::addCloseButton(*window, no);
    }
    return window;
}

RZPopupWindow* FacilityPopups::createRisen(const FacilityData& facility, const Action& close) {
    RZPopupWindow* const window = IslandWindow::create(IslandWindow::Kind::Small);
    // Title and view both read the level as it stands, unlike in the question. The facility passed
    // in must already have been raised, or the old level would be reported.
    addChildAt(window,
               IslandWindow::createTitle(
                   formatText(text::EFFECT_LIST_TITLE_FORMAT.get(), facility.name, facility.level)),
               REINFORCE_DONE_FACILITY_NAME.getPoint());
    addChildAt(window, IslandWindow::createView(facility, facility.level, facility.description),
               REINFORCE_DONE_DESCRIPTION.getPoint());
    IslandWindow::addButton(*window, RZPopupWindow::createButton(rzresource::common::OK_STR, close),
                            CLOSE_BTN);
    constexpr int kEndless = 0;
    // The title's film is played with a loop count of 0, the effect's with 1. A film that can't be
    // created is skipped, and the window appears without it.
    for (const auto& [film, loops] :
         {std::pair(&REINFORCE_DONE_TITLE, kEndless), std::pair(&REINFORCE_DONE_EFFECT, 1)}) {
        if (RZSSPlayer* const player = RZSSPlayer::create(film->getFilename(), loops)) {
            addChildAt(window, player, film->getPoint());
        }
    }
    return window;
}

RZPopupWindow* FacilityPopups::createList(const Choice& levels, const Choice& raise,
                                          const Action& close) {
    constexpr float kIcon = 0.6F;
    constexpr float kSides = 20;
    constexpr int kFoot = 50;
    const Size seen = rzlayout::mining_island::LISTLAYER_VIEW_SIZE.getRect().size();
    InfoColumn column(seen.width);
    // Filled row by row and handed over at the end, when the scrolled ground exists.
    std::vector<ScrolledTaps::Area> taps;
    for (const FacilityData& facility : MiningIslandDataManager::getInstance().getFacilities()) {
        // Facilities that aren't built are left out, so the list can come out empty.
        if (!facility.isBuilt()) {
            continue;
        }
        // The taps carry this number rather than a reference to the facility, since they run long
        // after the loop.
        const int64_t id = facility.facilityId;
        Node* const row =
            safeCreateForCCSprite(rzlayout::mining_island::LIST_ITEM_BG.getFilename());
        addText(*row, facility.name, LISTITEM_TITLE.getPoint(), {0, 0}, FontCodes::FONT_PATTERN_12);
        addChildAt(row, IslandWindow::createPlate(LISTITEM_LEVEL_BG.getRect().size()),
                   LISTITEM_LEVEL.getPoint());
        addChildAt(row, createNextLevel(facility, FontCodes::FONT_PATTERN_10),
                   LISTITEM_LEVEL.getPoint());
        // A facility without a figure still gets its row.
        if (Node* const icon = FacilityFilm::createFigure(facility, facility.level)) {
            icon->setScale(kIcon);
            addChildAt(row, icon, LISTITEM_ICON.getPoint());
        }
        // The buttons of a row are plain pictures. Each is noted together with its action, and
        // ScrolledTaps takes care of the taps on them.
        const auto addButton = [&](const Layout& picture, const Layout& place,
                                   const Choice& action) {
            // The action and the id are copied, because what this helper captures by reference
            // ends with the loop.
            taps.push_back({addPicture(*row, picture.getFilename(), place.getPoint()),
                            [action, id] { action(id); }});
        };
        addButton(INFO_BTN_POSX_OFFSETY, LISTITEM_INFO, levels);
        // The sign of the highest level isn't added to the taps, so touching it does nothing.
        // Below that level even the greyed picture runs raise.
        if (facility.isMaxLevel()) {
            addPicture(*row, LISTITEM_REINFORCE_MAX.getFilename(),
                       LISTITEM_REINFORCE_MAX.getPoint());
        } else {
            addButton(raisePictureOf(facility), LISTITEM_REINFORCE, raise);
        }
        column.addNode(row, 4);
    }
    RZPopupWindow* const window = IslandWindow::create(IslandWindow::Kind::Highest);
    const Size size = window->getContentSize();
    addPicture(*window, "UI_MiningIsland_dialog_title_facilities.png",
               {size.width / 2, size.height - 17});
    window->addHeight(kFoot);
    // The ground is 20 wider than the column on it. It has to be in the window first, since the
    // taps are attached to the node that addOnGround() returns.
    ScrolledTaps::addTo(
        *UtilityForHelp::addOnGround(*window, column.build(), {seen.width + kSides, seen.height}),
        std::move(taps));
    IslandWindow::addCloseButton(*window, close);
    return window;
}
