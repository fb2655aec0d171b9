/*
 * Fills a list view with the rows of one errand tab or of one errand group. A table maps each tab
 * to its fill function and to the test for news, so fill and hasNews share one definition. The
 * fill functions read groups from ErrandBook, turn them into banners, strips and errand rows, and
 * attach the caller's callbacks from Taps. SeenTimes decides what is marked as new. Times of a
 * visit are written only after the marks were worked out, as writing them sooner would wipe out
 * the marks of that very visit.
 */
#include "scenes/errand/ErrandLists.h"

#include <algorithm>

#include "data/errand/ErrandLesson.h"
#include "data/user/Login.h"
#include "db/models/master/home/MstErrandModel.h"
#include "db/models/user/SeenTimes.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/errand/ErrandPanel.h"
#include "sound/SoundManager.h"
#include "text/tobble_errand.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/errand/ErrandRow.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/tobble_errand.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using lussetApp::ui::WNListView;
using UtilityForLayout::safeCreateForCCSprite;
using Group = MstErrandGroupModel;
using namespace rzlayout::tobble_errand;

namespace ErrandLists {
namespace {

constexpr float kWidth = 290;
constexpr int kPanelSize = 10;  // nine parts, and the panel's end

int idOf(const ErrandGroup& group) {
    return static_cast<int>(group.id);
}

// The place is where the part's anchor comes to lie in the parent; with the default anchor that is
// the part's lower left corner.
void addAt(Node* parent, Node* part, const Point& place, const Point& anchor = {}) {
    part->setAnchorPoint(anchor);
    part->setPosition(place);
    parent->addChild(part);
}

void addNumber(Node* parent, const std::string& number, int font, const Point& place,
               const Point& anchor) {
    RZLabelAtlas* const label = RZLabelAtlas::create(number, font);
    addAt(parent, label, place, anchor);
}

void addNewMark(Node* parent, const Point& place) {
    addAt(parent, safeCreateForCCSprite(TOBBLE_ERRAND_PERIOD_NEW.getFilename()), place,
          {0.5f, 0.5f});
}

RZLabelTTF* createTimeLeft(const ErrandGroup& group, bool isSentence,
                           FontCodes::FONT_PATTERN pattern) {
    RZLabelTTF* label = RZLabelTTF::createNormalFont("", pattern);
    // The label starts empty and gets its text from this function. The end time is captured by
    // value, so the label doesn't depend on how long the group lives.
    LiveText::keep(label, [end = group.period.end, isSentence] {
        return ErrandRow::timeLeftOf(end, isSentence);
    });
    return label;
}

// Adds a strip that tells how long the group's errands are there.
void addPeriod(WNListView& list, const ErrandGroup& group, bool isNew) {
    Sprite* strip = safeCreateForCCSprite(TOBBLE_ERRAND_PERIOD_BG.getFilename());
    const engine::Size size = strip->getContentSize();
    addAt(strip, createTimeLeft(group, true, FontCodes::FONT_PATTERN_12),
          UtilityForKorvel::getNodeCenter(size), {0.5f, 0.5f});
    if (isNew) {
        addNewMark(strip, {30, size.height / 2 - 1});
    }
    Node* row = Node::create();
    row->setContentSize({kWidth, size.height});
    // The row has the full list width, and the strip lies 6 left of its centre. A strip 270 wide
    // would start at (290 - 270) / 2 - 6 = 4.
    addAt(row, strip, {(kWidth - size.width) / 2 - 6, 0});
    list.addItem(row);
}

void addErrands(WNListView& list, const ErrandGroup& group, ErrandRow::List look,
                const Taps& taps) {
    for (const Errand& errand : group.errands) {
        // The callback holds its own copies of taps and errand, so it stays valid when the group
        // passed in is gone.
        list.addItem(ErrandRow::asButton(ErrandRow::create(errand, look), taps.priority,
                                         [taps, errand] { taps.errand(errand); }));
    }
}

// ---- banners of groups --------------------------------------------------------------------------

struct Progress {
    int finished = 0;
    int all = 0;
    bool isComplete = false;
};

// What a banner counts. Ordinary groups count their errands; a panel is always counted out of
// kPanelSize, and it is complete only when its gift was taken as well.
Progress progressOf(const ErrandGroup& group) {
    const auto finished =
        static_cast<int>(std::ranges::count_if(group.errands, &Errand::isFinished));
    if (group.type != Group::TYPE_PANEL) {
        return {finished, static_cast<int>(group.errands.size()), group.isComplete()};
    }
    // Position 0 marks the errand that stands for the whole panel. A group without one can't
    // become complete here, as isReceived stays false.
    const auto end = std::ranges::find(group.errands, 0, &Errand::panelPosition);
    const bool isReceived = end != group.errands.end() && end->isBonusReceived;
    // The last errand is the panel itself, which doesn't count before its gift was taken.
    return {std::min(finished, kPanelSize - 1), kPanelSize, finished >= kPanelSize && isReceived};
}

// True while the gift of a finished panel is waiting. The group's type isn't tested here, so ask
// this only about panels: createBanner checks the type first, and the table of tabs passes only
// panel groups.
bool mayReceive(const ErrandGroup& group) {
    return group.isComplete() && std::ranges::any_of(group.errands, [](const Errand& errand) {
               return errand.panelPosition == 0 && !errand.isBonusReceived;
           });
}

// The file is named without its ending, because a complete group uses the picture with "_complete"
// in its name. That one carries neither the time left nor the count.
Sprite* createStrip(const ErrandGroup& group, const std::string& file) {
    const Progress progress = progressOf(group);
    Sprite* strip =
        safeCreateForCCSprite(progress.isComplete ? file + "_complete.png" : file + ".png");
    if (!progress.isComplete) {
        addAt(strip, createTimeLeft(group, false, FontCodes::FONT_PATTERN_10), {90, 10}, {0.5f, 0});
        addNumber(strip, formatText("%d/%d", progress.finished, progress.all),
                  RZLabelAtlas::FONT_TYPE_NUMBER_16_ACHIVEMENT, {212, 10}, {0.5f, 0});
    }
    return strip;
}

// Puts the group's picture above its strip. isOpen is for the group's own list, where the sign
// that leads to the details would be pointless.
Node* createBanner(const ErrandGroup& group, bool isOpen, bool isNew) {
    Sprite* strip = createStrip(group, "tobbleman_banner_achievement_time");
    Sprite* picture = safeCreateForCCSprite(group.banner);
    const engine::Size below = strip->getContentSize();
    const engine::Size above = picture->getContentSize();
    if (!isOpen) {
        addAt(picture, safeCreateForCCSprite("tobbleman_banner_detail.png"), {above.width - 5, 1},
              {1, 0});
    }
    if (isNew) {
        addNewMark(picture, {20, above.height - 10});
    }
    if (group.type == Group::TYPE_PANEL && mayReceive(group)) {
        addAt(picture, safeCreateForCCSprite(TOBBLE_ERRAND_NEW.getFilename()),
              {above.width - 10, above.height - 15}, {0.5f, 0.5f});
    }
    Node* row = Node::create();
    row->setContentSize({std::max(below.width, above.width), below.height + above.height});
    addAt(row, strip, {});
    // The picture overlaps the strip by 4 and is added later, so it covers the edge. With a strip
    // 40 high and a picture 80 high, the picture reaches from 36 to 116 in a row of 120.
    addAt(row, picture, {0, below.height - 4});
    return row;
}

void addBanner(WNListView& list, const ErrandGroup& group, bool isNew, const Taps& taps) {
    Node* row = ErrandRow::asButton(createBanner(group, false, isNew), taps.priority,
                                    [taps, id = group.id] { taps.group(id); });
    // The tag makes the row of a group findable in the list by the group's id.
    row->setTag(idOf(group));
    list.addItem(row);
}

// ---- the lists ----------------------------------------------------------------------------------

void addRate(WNListView& list, ERRAND_GRADE grade) {
    const int rate = ErrandBook::getInstance().getRate(grade);
    // From 100 on, a picture of its own replaces the number; a rate of 99 is still written on the
    // picture of the grade.
    const bool isWhole = rate > 99;
    Sprite* picture = safeCreateForCCSprite(
        isWhole ? TOBBLE_ERRAND_ACHIEVEMENT_RATE_MAX.getFilename()
                : formatText("tobbleman_achievement_bg_%d.png", static_cast<int>(grade)));
    if (!isWhole) {
        const engine::Rect place = TOBBLE_ERRAND_ROOKIE_ACHIEVEMENT_RATE_TEXT.getRect();
        // Anchored at the middle of its right edge, the number grows to the left as it gets more
        // digits.
        addNumber(picture, std::to_string(rate),
                  RZLabelAtlas::FONT_TYPE_NUMBER_DAILYMISSION_ACHIEVEMENT,
                  {place.x + place.width, place.y + place.height / 2}, {1, 0.5f});
    }
    list.addItem(picture);
}

// Gathers the errands of the player's grade into five parts, then adds banner, rate and rows in
// that order. The parts hold pointers into the book's groups, so the book must not change before
// the rows are built.
void fillGrade(WNListView& list, const Taps& taps) {
    ErrandBook& book = ErrandBook::getInstance();
    const ERRAND_GRADE grade = book.getGrade();
    static const std::map<ERRAND_GRADE, const char*> kTypes{
        {ERRAND_GRADE_ROOKIE, Group::TYPE_ROOKIE_NORMAL},
        {ERRAND_GRADE_MIDDLE, Group::TYPE_MIDDLE},
        {ERRAND_GRADE_MASTER, Group::TYPE_MASTER},
        {ERRAND_GRADE_CHALLENGE, Group::TYPE_CHALLENGE}};
    // Steady errands, those that open others, the rest; then finished ones, the steady first.
    std::vector<const Errand*> rows[5];
    std::string banner;
    // The lesson speaks of the banner, which is there then even if no errand is open.
    const bool isLessonDue = isErrandLessonDue();
    // Sorts the errands of one type into the parts. Finished ones go to 3 if steady, otherwise to
    // 4. Open steady ones go to 0, and the others to 1 if they have children or to 2 if not.
    const auto take = [&](const char* type, bool areSteady) {
        for (const ErrandGroup& group : book.getGroups(type)) {
            bool isWorkedOn = false;
            for (const Errand& errand : group.errands) {
                if (errand.isFinished) {
                    rows[areSteady ? 3 : 4].push_back(&errand);
                } else if (areSteady || book.isUnlocked(errand)) {
                    // Steady errands are listed without a question about locks; any other errand
                    // that is still locked gets no row at all.
                    rows[areSteady ? 0 : errand.hasChildren ? 1 : 2].push_back(&errand);
                    isWorkedOn = true;
                }
            }
            // The last group with an open errand decides the banner. While the lesson is due, the
            // first group that has a banner supplies one in advance, and a group that is worked on
            // can still replace it.
            if (!group.banner.empty() && (isWorkedOn || (banner.empty() && isLessonDue))) {
                banner = group.banner;
            }
        }
    };
    // at() throws for a grade that isn't in the map, so a new grade needs an entry there.
    take(kTypes.at(grade), false);
    if (grade == ERRAND_GRADE_ROOKIE) {
        // Taken second, so for rookies the banner of a steady group with open errands wins over
        // that of a normal group.
        take(Group::TYPE_ROOKIE_STEADY, true);
    }
    if (!banner.empty()) {
        list.addItem(safeCreateForCCSprite(banner));
    }
    addRate(list, grade);
    const int opened = UserErrandDataManager::getInstance().getErrandGroupProgress();
    const bool isNews = SeenTimes::wasChangedGradeErrandProgress(opened);
    // The errands that share a parent with the latest progress count as new. -1 stands for no
    // news, and then no row is marked.
    const int64_t newParent = isNews ? MstErrandModel::getErrandParentId(opened) : -1;
    for (const auto& part : rows) {
        for (const Errand* errand : part) {
            const bool isNew = newParent != -1 && errand->parentId == newParent;
            list.addItem(
                ErrandRow::asButton(ErrandRow::create(*errand, ErrandRow::listOf(grade), isNew),
                                    taps.priority, [taps, copy = *errand] { taps.errand(copy); }));
        }
    }
    // Has to come after wasChangedGradeErrandProgress was asked above, since it records this
    // progress as seen.
    SeenTimes::updateGradeErrandProgress(opened);
    const int64_t now = Clock::wallSeconds();
    switch (grade) {
    case ERRAND_GRADE_MIDDLE: SeenTimes::updateMiddleErrandStartTime(now); break;
    case ERRAND_GRADE_MASTER: SeenTimes::updateMasterErrandStartTime(now); break;
    default: SeenTimes::updateRookieErrandStartTime(now); break;
    }
}

void fillDaily(WNListView& list, const Taps& taps) {
    for (const ErrandGroup* group : ErrandBook::getInstance().getTodaysGroups()) {
        addPeriod(list, *group, SeenTimes::wasChangedDailyErrand(group->period.start));
        addErrands(list, *group, ErrandRow::List::Daily, taps);
    }
    // Written after the loop, because the strips' new marks depend on the time of the last visit.
    SeenTimes::updateDailyErrandStartTime(Clock::wallSeconds());
}

void fillSpecial(WNListView& list, const Taps& taps) {
    const auto& groups = ErrandBook::getInstance().getGroups(Group::TYPE_SPECIAL);
    for (const ErrandGroup& group : groups) {
        // Groups with a banner come first and show only that; a tap leads on to their errands. The
        // second loop adds the groups without a banner, whose errands stand directly in this list.
        if (!group.banner.empty()) {
            addBanner(list, group,
                      SeenTimes::wasChangedSpecialErrandGroup(idOf(group), group.period.start),
                      taps);
        }
    }
    for (const ErrandGroup& group : groups) {
        if (group.banner.empty()) {
            addPeriod(list, group, SeenTimes::wasChangedSpecialErrand(group.period.start));
            addErrands(list, group, ErrandRow::List::Special, taps);
        }
    }
    // Covers the groups without a banner. Those with one keep a time for each group, which is
    // written when the group itself is opened.
    SeenTimes::updateSpecialErrandStartTime(Clock::wallSeconds());
}

void fillPanels(WNListView& list, const Taps& taps) {
    // The book's groups are const, so pointers to them are reordered instead.
    std::vector<const ErrandGroup*> groups;
    for (const ErrandGroup& group : ErrandBook::getInstance().getGroups(Group::TYPE_PANEL)) {
        groups.push_back(&group);
    }
    // Moves complete panels to the end and keeps the book's order within both halves. Opening this
    // tab writes no time, so a panel stays marked until it is opened itself.
    std::ranges::stable_partition(
        groups, [](const ErrandGroup* group) { return !progressOf(*group).isComplete; });
    for (const ErrandGroup* group : groups) {
        addBanner(list, *group, SeenTimes::wasChangedPanelErrand(idOf(*group), group->period.start),
                  taps);
    }
}

void fillPremium(WNListView& list, const Taps& taps) {
    list.addItem(safeCreateForCCSprite("tobbleman_achievement_banner_5.png"));
    for (const ErrandGroup& group : ErrandBook::getInstance().getGroups(Group::TYPE_PREMIUM)) {
        for (const Errand& errand : group.errands) {
            list.addItem(ErrandRow::asButton(ErrandRow::createPremium(errand, group), taps.priority,
                                             [taps, errand] { taps.errand(errand); }));
        }
    }
    SeenTimes::updatePremiumErrandStartTime(Clock::wallSeconds());
}

// Adds the picture of a panel, with its finished parts uncovered, as one row. The rows of the
// errands must follow directly after it, because taps on the panel lead to them by index.
void addPanel(WNListView& list, const ErrandGroup& group, const Taps& taps) {
    std::vector<int> open;
    for (const Errand& errand : group.errands) {
        // The errand at position 0 is the panel as a whole and uncovers no part.
        if (errand.isFinished && errand.panelPosition > 0) {
            open.push_back(errand.panelPosition);
        }
    }
    const auto end = std::ranges::find(group.errands, 0, &Errand::panelPosition);
    const bool isWhole = end != group.errands.end() && group.isComplete();
    // The panel will take the next index, so the first errand comes one after it. With only the
    // strip in the list, size is 1, the panel becomes item 1 and the errands start at 2; with the
    // day notice in front they start at 3. Group and last errand are copied, but the list is held
    // by reference and must outlive the panel.
    const auto tapped = [&list, group, taps, isWhole, first = list.getItems().size() + 1,
                         last = isWhole ? *end : Errand()](int place) {
        // Once all is finished and the gift still waits, a tap on any place leads to the gift. The
        // tap sound below isn't played then.
        if (isWhole && !last.isBonusReceived) {
            taps.wholePanel(last);
            return;
        }
        SoundManager::playTapSE();
        // With the gift taken, the panel has nowhere left to lead.
        if (isWhole) {
            return;
        }
        const auto errand = std::ranges::find(group.errands, place, &Errand::panelPosition);
        if (errand != group.errands.end()) {
            // The errand's offset in the group equals its offset among the rows, as addErrands
            // adds one row per errand in the same order. With first = 2, the errand at index 3 is
            // item 5.
            list.showItem(static_cast<unsigned>(first + (errand - group.errands.begin())), true);
        }
    };
    Node* panel =
        createErrandPanel(group.panelBefore, group.panelAfter, open, taps.priority, tapped);
    // The effect lies over the panel only as long as the gift can be taken. isWhole also
    // guarantees that end points to an errand.
    if (isWhole && !end->isBonusReceived) {
        RZSSPlayer* shine =
            UtilityForLayout::safeCreateForSSPlayer("dailymission_panel_complete.ssd");
        shine->setPosition(UtilityForKorvel::getNodeCenter(panel->getContentSize()));
        shine->play();
        panel->addChild(shine);
    }
    Node* row = Node::create();
    row->setContentSize({kWidth, panel->getContentSize().height});
    addAt(row, panel, {kWidth / 2, 0}, {0.5f, 0});
    list.addItem(row);
}

// Ties a tab to its groups and functions. Where isNew is null, hasNews asks for the progress of
// the grade instead and doesn't read groups.
struct TabRow {
    Tab tab;
    const char* groups;
    void (*fill)(WNListView& list, const Taps& taps);
    bool (*isNew)(const ErrandGroup& group);
};

const TabRow kTabs[] = {
    {Tab::Grade, "", fillGrade, nullptr},
    {Tab::Daily, Group::TYPE_DAILY, fillDaily,
     [](const ErrandGroup& group) { return SeenTimes::wasChangedDailyErrand(group.period.start); }},
    {Tab::Special, Group::TYPE_SPECIAL, fillSpecial,
     [](const ErrandGroup& group) {
         // Draws the same line as fillSpecial: a group without a banner goes by the tab's time,
         // one with a banner by its own.
         return group.banner.empty()
                    ? SeenTimes::wasChangedSpecialErrand(group.period.start)
                    : SeenTimes::wasChangedSpecialErrandGroup(idOf(group), group.period.start);
     }},
    {Tab::Panel, Group::TYPE_PANEL, fillPanels,
     [](const ErrandGroup& group) {
         // A waiting gift counts as news even if the panel was opened before.
         return mayReceive(group) ||
                SeenTimes::wasChangedPanelErrand(idOf(group), group.period.start);
     }},
    {Tab::Premium, Group::TYPE_PREMIUM, fillPremium,
     [](const ErrandGroup& group) {
         return SeenTimes::wasChangedPremiumErrand(group.period.start);
     }},
};

const TabRow& rowOf(Tab tab) {
    // The result is dereferenced without a test, so each value of Tab needs a row in kTabs.
    return *std::ranges::find(kTabs, tab, &TabRow::tab);
}

// Adds a row that says that new errands are on their way.
void addNotice(WNListView& list) {
    constexpr engine::Size kRow{290, 40};
    engine::Node* const row = engine::Node::create();
    row->setContentSize(kRow);
    UtilityForKorvel::addChildAt(
        row,
        RZTextArea::createTextAreaAutoResizeHeight(
            rzresource::tobble_errand::TOBBLE_ERRAND_TIME_GAP_TEXT, 236,
            {.pattern = FontCodes::FONT_PATTERN_12, .alignment = FontCodes::FONT_ALIGNMENT_CENTER}),
        {kRow.width / 2, kRow.height / 2});
    list.addItem(row);
}

// Errands that were fetched at the login may have ended with the day, by the clock that they go by.
void addDayNotice(WNListView& list) {
    if (UtilityForDateTime::isDayChanged(Login::getCurrentLoginTime(), Clock::wallSeconds())) {
        addNotice(list);
    }
}

}  // namespace

// Only reads the seen times, so asking for news doesn't use it up; filling the lists is what
// records a visit.
bool hasNews(Tab tab) {
    const TabRow& row = rowOf(tab);
    return row.isNew
               ? std::ranges::any_of(ErrandBook::getInstance().getGroups(row.groups), row.isNew)
               : SeenTimes::wasChangedGradeErrandProgress(
                     UserErrandDataManager::getInstance().getErrandGroupProgress());
}

void fill(WNListView& list, Tab tab, const Taps& taps) {
    addDayNotice(list);
    rowOf(tab).fill(list, taps);
    // If the day notice was added, the list isn't empty any more, so the same notice doesn't
    // appear twice.
    if (list.getItems().empty()) {
        addNotice(list);
    }
}

// Shows the inside of a single group, as opposed to a tab. The time is recorded under the group's
// id, which clears the new mark of this group's banner alone.
void fill(WNListView& list, const ErrandGroup& group, const Taps& taps) {
    addDayNotice(list);
    const int64_t now = Clock::wallSeconds();
    if (group.type == Group::TYPE_PANEL) {
        list.addItem(createStrip(group, "tobbleman_achievement_time"));
        // Must stand between strip and errands: addPanel works out the index of the first errand
        // from the rows that are already there.
        addPanel(list, group, taps);
        addErrands(list, group, ErrandRow::List::Panel, taps);
        SeenTimes::updatePanelErrandStartTime(idOf(group), now);
    } else {
        list.addItem(createBanner(group, true, false));
        addErrands(list, group, ErrandRow::List::Special, taps);
        SeenTimes::updateSpecialErrandGroupStartTime(idOf(group), now);
    }
}

}  // namespace ErrandLists
