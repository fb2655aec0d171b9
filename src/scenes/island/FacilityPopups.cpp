#include "scenes/island/FacilityPopups.h"

#include "data/arena/ArenaPlayer.h"
#include "data/island/IslandCollector.h"
#include "data/island/MiningIslandDataManager.h"
#include "db/models/master/home/MstFacilityLevelModel.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/mining_island.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/arena/GradeEmblem.h"
#include "ui/island/FacilityFilm.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mining_island.h"
#include "ui/layout/mining_island_popup.h"
#include "ui/popup/Popup.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Size;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using namespace rzlayout::mining_island_popup;
namespace text = rzresource::mining_island;

namespace {

constexpr float kWidth = 250;
constexpr int kGap = 8;
constexpr auto kHighlight = FontCodes::FONT_COLOR_YELLOW;

std::string levelOf(const FacilityData& facility) {
    return facility.isMaxLevel() ? text::LEVEL_LABEL_MAX.get()
                                 : formatText(text::LEVEL_LABEL_FORMAT.get(), facility.level,
                                              FacilityData::MAX_LEVEL);
}

// What it has come to stands out.
Node* createNextLevel(const FacilityData& facility, FontCodes::FONT_PATTERN pattern,
                      const std::string& name = {}) {
    constexpr float kSpace = 4;
    if (facility.isMaxLevel()) {
        return RZLabelTTF::createWithColor(text::LEVEL_LABEL_MAX, pattern, kHighlight);
    }
    Node* const line = Node::create();
    line->addChild(RZLabelTTF::createNormalFont(
        name + formatText(text::EFFECT_LEVEL.get(), facility.level), pattern));
    line->addChild(safeCreateForCCSprite(REINFORCE_LEVEL_ARROW.getFilename()));
    line->addChild(
        RZLabelTTF::createWithColor(std::to_string(facility.level + 1), pattern, kHighlight));
    UtilityForLayout::alignChildren(line, {1, 0}, {0, 0.5F}, kSpace);
    return line;
}

std::string timeLeft(int64_t seconds) {
    return formatText(text::RECIEVE_REMAIN_TIME_FORMAT.get(), static_cast<int>(seconds / 3600),
                      static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60));
}

Node* createPicture(const FacilityData& facility, int level, const Size& size = {110, 80}) {
    Node* const place = Node::create();
    place->setContentSize(size);
    const Point middle{size.width / 2, size.height / 2};
    if (RZSSPlayer* const picture = FacilityPopups::createFigure(facility, level)) {
        addChildAt(place, picture, middle);
        if (!facility.isBuilt()) {
            const auto& lock = rzlayout::mining_island::FACILITY_ICON_LOCK;
            addChildAt(place, safeCreateForCCSprite(lock.getFilename()), middle);
        }
    }
    return place;
}

RZPopupWindow* createWindow() {
    return RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
}

RZPopupWindow* finish(RZPopupWindow* window, const std::string& title) {
    window->addHeight(kGap);
    window->addTitle(title);
    window->resizeHeight();
    return window;
}

RZCommonButton* createButton(const rzlayout::Layout& picture, bool isEnabled,
                             const FacilityPopups::Action& action) {
    return RZPopupWindow::createButton({.isEnabled = isEnabled, .imageFile = picture.getFilename()},
                                       action);
}

PopupRow levelsButton(const FacilityPopups::Action& levels) {
    return PopupRow::buttons(
        {{.label = text::EFFECT_LEVEL_LIST, .then = levels, .size = RZCommonButton::BUTTON_LONG}});
}

// The greyed one opens the question, too, which tells what is missing.
const rzlayout::Layout& raisePictureOf(const FacilityData& facility) {
    return IslandCollector::canLevelUp(facility) ? REINFORCE_BTN_LEFT : REINFORCE_BTN_DISABLE;
}

// There may come to be something while the player looks.
RZCommonButton* createTakeButton(const FacilityData& facility, const FacilityPopups::Action& take) {
    const bool isDaily = facility.type == MstFacilityModel::FACILITY_TYPE_DAILY;
    const rzlayout::Layout& ready = isDaily ? GET_ITEM_DAILY_BTN : GET_ITEM_BTN;
    const rzlayout::Layout& empty = isDaily ? GET_ITEM_DAILY_BTN_DEACTIVE : GET_ITEM_BTN_DEACTIVE;
    RZCommonButton* const button = createButton(empty, false, take);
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

void addStock(RZPopupWindow* window, int64_t facilityId) {
    const auto find = [facilityId] {
        return MiningIslandDataManager::getInstance().getFacilityData(facilityId);
    };
    const auto isFull = [find] {
        const FacilityData* const now = find();
        return now && now->getNowStockCount() >= now->maxStock;
    };
    const auto addLabel = [window] {
        RZLabelTTF* const label = RZLabelTTF::createNormalFont(" ", FontCodes::FONT_PATTERN_12);
        window->addItem(label);
        return label;
    };
    LiveText::keep(addLabel(), [find, isFull] {
        const FacilityData* const now = find();
        return now && !isFull() ? timeLeft(now->getRemainSecondToRecieve()) : std::string();
    });
    window->addHeight(4);
    RZLabelTTF* const stock = addLabel();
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
            stock->setColor(isFull() ? kHighlight : FontCodes::FONT_COLOR_NORMAL);
        });
}

struct Amount {
    const rzresource::Resource& word;
    Node* value;
};

// What the next level takes, beside what the player has.
Node* createCondition(Node* sign, const rzresource::Resource& name, const Amount& needed,
                      const Amount& owned, bool isShort) {
    constexpr Size kSize{240, 44};
    constexpr float kWord = 162;
    constexpr float kValue = 205;
    Node* const row = Node::create();
    row->setContentSize(kSize);
    addChildAt(row, sign, {14, kSize.height / 2});
    const auto addWord = [row](const std::string& word, const Point& place, const Point& anchor,
                               FontCodes::FONT_COLOR color) {
        addChildAt(row, RZLabelTTF::createWithColor(word, FontCodes::FONT_PATTERN_12, color), place,
                   anchor);
    };
    addWord(name, {30, kSize.height / 2}, {0, 0.5F}, FontCodes::FONT_COLOR_NORMAL);
    float y = kSize.height * 0.75F;
    for (const Amount* const amount : {&needed, &owned}) {
        addWord(amount->word, {kWord, y}, {1, 0.5F},
                isShort && amount == &needed ? FontCodes::FONT_COLOR_RED
                                             : FontCodes::FONT_COLOR_NORMAL);
        if (amount->value) {
            addChildAt(row, amount->value, {kValue, y});
        }
        y -= kSize.height / 2;
    }
    return row;
}

Node* createNumber(int number, bool isShort) {
    return RZLabelTTF::createWithColor(
        std::to_string(number), FontCodes::FONT_PATTERN_12,
        isShort ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_NORMAL);
}

Node* createEmblem(int64_t grade) {
    constexpr float kSize = 0.65F;
    Node* const emblem = GradeEmblem::create(static_cast<int>(grade));
    if (emblem) {
        emblem->setScale(kSize);
    }
    return emblem;
}

Node* createMedal() {
    return safeCreateForCCSprite(rzlayout::mining_island::MEDAL_ICON.getFilename());
}

}  // namespace

RZSSPlayer* FacilityPopups::createFigure(const FacilityData& facility, int level) {
    RZSSPlayer* const figure = RZSSPlayer::create(facility.getPicture(level), 0);
    if (figure && facility.isBuilt()) {
        FacilityFilm::beginAt(*figure, {"normal_head"});
    } else if (figure) {
        figure->stop();
    }
    return figure;
}

FacilityPopups::Facility FacilityPopups::createFacility(const FacilityData& facility,
                                                        const Buttons& buttons, bool isLesson) {
    Facility popup{createWindow()};
    RZPopupWindow* const window = popup.window;
    window->addCloseButton(buttons.close);
    window->addHeight(kGap);
    if (!facility.isBuilt()) {
        window->addTextArea(
            formatText(text::LOCK_CPU_NAME_FORMAT.get(), facility.lockCpuNickname.c_str()));
        window->addHeight(kGap);
        window->addLabel(text::RELEASE_CONDITION);
    } else {
        const bool fills = facility.type == MstFacilityModel::FACILITY_TYPE_ITEM;
        const bool isDaily = facility.type == MstFacilityModel::FACILITY_TYPE_DAILY;
        RZPopupWindow::Buttons row;
        if (facility.isMaxLevel()) {
            row.push_back(createButton(LISTITEM_REINFORCE_MAX, true, {}));
            row.back()->setEnabled(true, false);
        } else {
            row.push_back(createButton(raisePictureOf(facility), true, buttons.raise));
            popup.raise = row.back();
        }
        if (fills || isDaily) {
            row.push_back(createTakeButton(facility, buttons.take));
            popup.take = row.back();
        }
        window->addButtonRow(row, kGap);
        window->addHeight(kGap);
        if (isDaily) {
            window->addLabel(text::DAILY_RECIEVE_LABEL, kHighlight);
        } else if (fills && isLesson) {
            window->addLabel(text::CAN_RECEIVE, kHighlight);
        } else if (fills) {
            addStock(window, facility.facilityId);
        }
        window->addHeight(kGap);
        window->addLabel(levelOf(facility), facility.isMaxLevel() ? FontCodes::FONT_COLOR_RED
                                                                  : FontCodes::FONT_COLOR_NORMAL);
    }
    window->addHeight(kGap);
    window->addButton(text::EFFECT_LEVEL_LIST, buttons.levels, Node::kNoTag,
                      RZCommonButton::BUTTON_LONG);
    window->addHeight(kGap);
    window->addTextArea(facility.description);
    window->addItem(createPicture(facility, facility.level));
    finish(window, facility.name);
    return popup;
}

Popup FacilityPopups::createLevels(const FacilityData& facility, const Action& closed) {
    constexpr Size kRow{236, 24};
    InfoColumn column(kWidth);
    for (const auto& level : MstFacilityLevelModel::getFacilityAllLevel(facility.facilityId)) {
        const auto color =
            level.level == facility.level ? kHighlight : FontCodes::FONT_COLOR_NORMAL;
        Node* const row = Node::create();
        row->setContentSize(kRow);
        addChildAt(
            row,
            RZLabelTTF::createWithColor(formatText(text::EFFECT_LEVEL.get(), level.level.value()),
                                        FontCodes::FONT_PATTERN_12, color),
            {4, kRow.height / 2}, {0, 0.5F});
        // The first one came with the facility.
        if (level.level > 1) {
            Node* const grade = level.requiredPiratesGradeId > 0
                                    ? createEmblem(level.requiredPiratesGradeId)
                                    : nullptr;
            if (grade) {
                addChildAt(row, grade, {kRow.width / 2, kRow.height / 2});
            }
            addChildAt(row, createMedal(), {kRow.width - 46, kRow.height / 2});
            addChildAt(row, createNumber(level.requiredZurovezEraroTicket, false),
                       {kRow.width - 32, kRow.height / 2}, {0, 0.5F});
        }
        column.addNode(row, 0);
        column.addText(level.description, FontCodes::FONT_PATTERN_12, color);
        column.addGap(kGap);
    }
    return {
        .title = facility.isBuilt() ? formatText(text::EFFECT_LIST_TITLE_FORMAT.get(),
                                                 facility.name, facility.level)
                                    : facility.name,
        .rows = {kGap, lines({createPicture(facility, facility.level), facility.description}), kGap,
                 text::EFFECT_LEVEL_LIST, kGap, PopupRow::scrolled(column.build(), 170), kGap},
        .buttons = {Popup::close(closed)}};
}

Popup FacilityPopups::createRaiseQuestion(const FacilityData& facility, bool isPossible,
                                          const Action& yes, const Action& no,
                                          const Action& levels) {
    const ArenaPlayer& player = ArenaPlayer::getInstance();
    const int tickets = player.getTickets();
    const int grade = player.get().highestGrade;
    const bool isTicketShort = !isPossible && tickets < facility.requiredZurovezEraroTicket;
    const bool isGradeShort = !isPossible && grade < facility.requiredPiratesGradeId;
    Node* const gradeRow =
        createCondition(safeCreateForCCSprite(rzlayout::mining_island::GRADE_ICON.getFilename()),
                        text::REINFORCE_GRADE_LABEL,
                        {text::REINFORCE_GRADE_NEED, createEmblem(facility.requiredPiratesGradeId)},
                        {text::REINFORCE_GRADE_MYBEST, createEmblem(grade)}, isGradeShort);
    Node* const ticketRow =
        createCondition(createMedal(), text::REINFORCE_TICKET_LABEL,
                        {text::REINFORCE_TICKET_NEED,
                         createNumber(facility.requiredZurovezEraroTicket, isTicketShort)},
                        {text::REINFORCE_TICKET_HAVE, createNumber(tickets, false)}, isTicketShort);
    Popup popup{
        .title = isPossible ? text::REINFORCE_AVAILABLE : text::REINFORCE_UNAVAILABLE,
        .isWarning = !isPossible,
        .rows = {kGap,
                 lines({createPicture(facility, facility.level + 1),
                        {MstFacilityLevelModel::getFacilityDescription(facility.facilityId,
                                                                       facility.level + 1),
                         kHighlight}}),
                 kGap, createNextLevel(facility, FontCodes::FONT_PATTERN_12, facility.name + " "),
                 kGap, ticketRow, 4, gradeRow, kGap, levelsButton(levels), kGap}};
    if (isPossible) {
        popup.buttons = {Popup::yes(yes), Popup::no(no)};
        popup.buttons[0].tag = RAISE_YES;
    } else {
        popup.buttons = {Popup::close(no)};
    }
    return popup;
}

RZPopupWindow* FacilityPopups::createRisen(const FacilityData& facility, const Action& close) {
    RZPopupWindow* const window = createWindow();
    window->addYesButton(close);
    window->addHeight(kGap);
    window->addTextArea(facility.description);
    Node* const picture = createPicture(facility, facility.level);
    if (RZSSPlayer* const effect = RZSSPlayer::create(REINFORCE_DONE_EFFECT.getFilename(), 1)) {
        addChildAt(picture, effect,
                   {picture->getContentSize().width / 2, picture->getContentSize().height / 2});
    }
    window->addItem(picture);
    finish(window, formatText(text::EFFECT_LIST_TITLE_FORMAT.get(), facility.name, facility.level));
    FacilityFilm::addTitle(*window, {REINFORCE_DONE_TITLE.getFilename()});
    return window;
}

Popup FacilityPopups::createList(const Choice& levels, const Choice& raise) {
    constexpr float kIcon = 0.6F;
    InfoColumn column(kWidth);
    std::vector<ScrolledTaps::Area> taps;
    for (const FacilityData& facility : MiningIslandDataManager::getInstance().getFacilities()) {
        if (!facility.isBuilt()) {
            continue;
        }
        const int64_t id = facility.facilityId;
        Node* const row =
            safeCreateForCCSprite(rzlayout::mining_island::LIST_ITEM_BG.getFilename());
        addChildAt(row, RZLabelTTF::createNormalFont(facility.name, FontCodes::FONT_PATTERN_12),
                   LISTITEM_TITLE.getPoint(), {0, 0});
        if (Node* const plate =
                engine::NineSlice::create("UI_MiningIsland_dialog_bg_inner.png", {}, {})) {
            plate->setContentSize(LISTITEM_LEVEL_BG.getRect().size());
            addChildAt(row, plate, LISTITEM_LEVEL.getPoint());
        }
        addChildAt(row, createNextLevel(facility, FontCodes::FONT_PATTERN_10),
                   LISTITEM_LEVEL.getPoint());
        Node* const icon = createPicture(facility, facility.level);
        icon->setScale(kIcon);
        addChildAt(row, icon, LISTITEM_ICON.getPoint());
        const auto addButton = [&](const rzlayout::Layout& picture, const rzlayout::Layout& place,
                                   const Choice& action) {
            Node* const button =
                addChildAt(row, safeCreateForCCSprite(picture.getFilename()), place.getPoint());
            taps.push_back({button, [action, id] { action(id); }});
        };
        addButton(INFO_BTN_POSX_OFFSETY, LISTITEM_INFO, levels);
        if (facility.isMaxLevel()) {
            addChildAt(row, safeCreateForCCSprite(LISTITEM_REINFORCE_MAX.getFilename()),
                       LISTITEM_REINFORCE_MAX.getPoint());
        } else {
            addButton(raisePictureOf(facility), LISTITEM_REINFORCE, raise);
        }
        column.addNode(row, 4);
    }
    return {.rows = {0, safeCreateForCCSprite("UI_MiningIsland_dialog_title_facilities.png"), kGap,
                     PopupRow::scrolled(column.build(), 260, std::move(taps)), kGap},
            .buttons = {Popup::close()}};
}
