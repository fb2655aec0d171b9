/*
 * Turns the notices into a list of what is held now and shows that list in a popup.
 * getCurrentEvents finds each notice's destination code in kDestinations, lets that entry work out
 * the end, and keeps what ends later than now. createCurrentEventListPopup puts the picked errands
 * above one row for each event, whose buttons hand the event to the callbacks in taps. All ends
 * are on one scale: 0 for what isn't held, ENDLESS for what has no end, otherwise seconds of the
 * phone's clock.
 */
#include "scenes/home/CurrentEvents.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "data/quest/RunningEvents.h"
#include "data/user/Login.h"
#include "db/models/Period.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/boardgame/MstMapGameEventModel.h"
#include "db/models/master/coop/MstCoopAdventureModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventScheduleModel.h"
#include "db/models/master/raid/MstVinclaBattleEventModel.h"
#include "db/models/master/trail/MstTrailEventModel.h"
#include "db/models/user/AppInformationModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/ui/list/WNListView.h"
#include "resources/TinyResourceController.h"
#include "scenes/home/PickedErrands.h"
#include "text/common.h"
#include "text/mypage.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Sprite;

namespace {

constexpr engine::Size kListSize{270, 340};
constexpr float kFooting = 24;

int64_t endOf(int64_t seconds) {
    // The unset time stands for a period without an end. As the greatest int64_t, ENDLESS counts
    // as later than now and sorts behind every real end.
    return seconds == UtilityForDateTime::getUnsetTime() ? CurrentEvent::ENDLESS : seconds;
}

template <class Record>
int64_t endOf(const std::optional<Record>& record) {
    // Without a record the end is 0, which getCurrentEvents takes as over, so the notice is left
    // out.
    return record ? endOf(secondsOf(record->endAt.value())) : 0;
}

// The arena goes by the server's clock, this list by the phone's.
template <class Record>
int64_t endOfArena(const std::optional<Record>& record) {
    const int64_t end = endOf(record);
    // 0 and ENDLESS are marks, not times, and must stay as they are: adding a positive gap to
    // ENDLESS would overflow. A real end of 1000 with a gap of 5 becomes 1005.
    return end == 0 || end == CurrentEvent::ENDLESS ? end : end + Login::getLoginTimeGap();
}

// endAt is a plain function pointer, so the lambdas in the table can't capture anything and get
// what they need from the notice.
struct Destination {
    int code;
    WayOut way;
    // 0 when it isn't held.
    int64_t (*endAt)(const AppInformationModel& notice);
};

// 102, 104, 105 and 106 ask only what is available at this time and ignore the notice; the others
// use an id that the notice carries. A code that isn't listed here keeps its notice out of the
// list.
const Destination kDestinations[] = {
    {102, WayOut::Trail,
     [](const AppInformationModel&) {
         return endOf(MstTrailEventModel::createNormalModelByTime(Clock::wallSeconds()));
     }},
    {103, WayOut::QuestMap,
     [](const AppInformationModel& notice) {
         // An event may be held again: the running schedule counts.
         const auto running = getRunningSchedules({static_cast<int>(notice.eventId)});
         // With no schedule running, the one stored for the event is taken; its end then decides
         // whether the notice still counts.
         const auto schedule = running.empty() ? MstEventScheduleModel::getModel(notice.eventId)
                                               : std::optional(running.front());
         const int64_t finish = schedule ? schedule->getFinishTime() : 0;
         // A finish of 0 means two things here: with a schedule it is an event without an end,
         // without one it is an event that isn't held. So the schedule has to be tested along with
         // the number.
         return schedule && finish <= 0 ? CurrentEvent::ENDLESS : finish;
     }},
    {104, WayOut::CoopTop,
     [](const AppInformationModel&) {
         return endOf(MstCoopAdventureModel::getAvailableModel(Clock::wallSeconds()));
     }},
    {105, WayOut::BoardGame,
     [](const AppInformationModel&) {
         return endOf(MstMapGameEventModel::getAvailableModel(Clock::wallSeconds()));
     }},
    {106, WayOut::AllianceRaid,
     [](const AppInformationModel&) {
         return endOf(MstVinclaBattleEventModel::getAvailableModel(Clock::wallSeconds()));
     }},
    {107, WayOut::Arena,
     [](const AppInformationModel& notice) {
         return endOfArena(MstZurovezEraroModel::loadZurovezEraro(notice.zurovezEraroId));
     }},
    {108, WayOut::ArenaGrandParty,
     [](const AppInformationModel& notice) {
         return endOfArena(
             MstZurovezEraroGpModel::createZurovezEraroGpModel(notice.zurovezEraroGpId));
     }},
    {109, WayOut::AllianceArenaEvent,
     [](const AppInformationModel& notice) {
         return endOfArena(
             MstAssaultRumbleEventModel::loadAssaultRumbleEvent(notice.assaultRumbleEventId));
     }},
    {110, WayOut::RunGame,
     [](const AppInformationModel& notice) {
         // The end is taken from the notice itself, not from a record of the game. An id of 0 or
         // less means that the notice has no such event.
         return notice.runGameEventId > 0 ? endOf(notice.eventEndAt->timeStamp()) : 0;
     }},
};

// At the event's first quest.
MapGoal goalOf(int eventId) {
    const std::vector<QuestInfo> quests = QuestDataManager::getEventQuests(eventId);
    // An event without quests still gets a goal: the special area, with -1 as the quest.
    const QuestInfo* first = quests.empty() ? nullptr : &quests.front();
    return {.areaId = first ? first->areaId : int{MstAreaModel::SPECIAL_AREA_ID},
            .questId = first ? first->questId : -1,
            .category = 0,
            .isEventGroupOpen = MstEventModel::getEventGroupId(eventId) != -1};
}

// Banners come with the notices; they can be read as long as it lives.
struct Banners : Node {
    Banners() {
        m_pictures.attachCacheDirectry(KorvelCommon::m_appinfo_cache_dir);
        m_pictures.activateResources();
    }

private:
    TinyResourceController m_pictures;
};

Node* createRow(const CurrentEvent& event, int64_t now, const CurrentEventTaps& taps) {
    Node* row = Node::create();
    Node* banner = Sprite::create(event.banner);
    // If the picture can't be loaded, the title stands in for it as text, and the row is measured
    // by that instead.
    if (!banner) {
        banner = RZLabelTTF::createNormalFont(event.title, FontCodes::FONT_PATTERN_12);
    }
    // The row is as high as the banner plus the footing below it, which holds the time and the
    // buttons. A banner 80 high makes a row of 104 and has its centre at 24 + 40 = 64.
    const float height = banner->getContentSize().height;
    row->setContentSize({kListSize.width, height + kFooting});
    banner->setPosition({kListSize.width / 2, kFooting + height / 2});
    row->addChild(banner);

    if (event.endAt != CurrentEvent::ENDLESS) {
        RZLabelTTF* left =
            RZLabelTTF::createWithColor(std::string(rzresource::common::REMAINING_FOR_DAY) + " " +
                                            UtilityForDateTime::aboutLeftTimeStr(now, event.endAt),
                                        FontCodes::FONT_PATTERN_12, FontCodes::FONT_COLOR_ORANGE);
        left->setAnchorPoint({0, 0.5f});
        left->setPosition({30, kFooting / 2});
        row->addChild(left);
    }

    RZMenuItemSprite* more =
        RZMenuItemSprite::createWithFileName("UI_MiningIsland_dialog_icon_info.png");
    more->setPosition({more->getContentSize().width / 2 + 2, kFooting / 2});
    // The callbacks hold copies of taps and event, since a tap may come long after the caller's
    // list is gone.
    more->setCallback([taps, event] { taps.explained(event); });
    RZMenuItemSprite* button =
        RZMenuItemSprite::createWithFileName("common_event_btn_to_event.png");
    button->setPosition({kListSize.width - button->getContentSize().width / 2 - 4, kFooting / 2});
    button->setCallback([taps, event] { taps.chosen(event); });
    row->addChild(packageListButtons({more, button}, taps.priority));
    return row;
}

Node* createLine() {
    Sprite* line = UtilityForLayout::safeCreateForCCSprite("quest_ui_pop_line_captain.png");
    const engine::Size size = line->getContentSize();
    // The picture is stretched to the width of the list: one 54 wide is scaled by 5 to reach 270.
    line->setScaleX(kListSize.width / size.width);
    line->setPosition({kListSize.width / 2, size.height / 2});
    Node* row = Node::create();
    row->setContentSize({kListSize.width, size.height});
    row->addChild(line);
    return row;
}

}  // namespace

std::vector<CurrentEvent> getCurrentEvents(int64_t now) {
    std::vector<CurrentEvent> events;
    for (const AppInformationModel& notice : AppInformationModel::getAppInformations()) {
        const auto* const found =
            std::ranges::find(kDestinations, notice.destination.value(), &Destination::code);
        // For an unknown code found is the end of the table and must not be dereferenced.
        const int64_t endAt = found != std::end(kDestinations) ? found->endAt(notice) : 0;
        // The end itself no longer counts: with now at 1000, an event that ends at 1000 is left
        // out and one that ends at 1001 stays.
        if (endAt > now) {
            events.push_back({notice.title, notice.bannerName, endAt, found->way,
                              found->way == WayOut::QuestMap ? goalOf(notice.eventId) : MapGoal(),
                              notice.inforamtionId});
        }
    }
    // Being stable, the sort keeps events with the same end in the order of their notices.
    std::ranges::stable_sort(events, {}, &CurrentEvent::endAt);
    return events;
}

RZPopupWindow* createCurrentEventListPopup(const std::vector<CurrentEvent>& events,
                                           size_t firstErrand, const CurrentEventTaps& taps) {
    RZPopupWindow* popup = RZPopupWindow::createDecorationPopup({290, 320});
    popup->setMenuButtonPriority(taps.priority);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addYesButton(taps.close);
    popup->addHeight(RZPopupWindow::MARGIN);
    PickedErrands* errands = PickedErrands::create(ErrandBook::getInstance().getPicks(),
                                                   firstErrand, taps.challenged, taps.priority);
    // errands may be null, and the list is then made of events alone. The message that nothing is
    // held appears only when both are missing.
    if (events.empty() && !errands) {
        popup->addLabel(rzresource::mypage::CURRENT_EVENTS_NO_EVENT);
    } else {
        // The pictures have to be available before createRow makes the banners. As a child of the
        // popup, this node lasts as long as the rows do.
        popup->addChild(engine::make<Banners>());
        auto* list = lussetApp::ui::WNListView::createVertical(kListSize);
        list->setSpaces({.row = 5});
        list->setTouchPriority(taps.priority);
        if (errands) {
            list->addItem(errands);
        }
        const int64_t now = Clock::wallSeconds();
        for (const CurrentEvent& event : events) {
            // Lines stand only between entries. The errands count as an entry too, so the first
            // event gets a line above it when they are there.
            if (!list->getItems().empty()) {
                list->addItem(createLine());
            }
            list->addItem(createRow(event, now, taps));
        }
        // The ground holds both the list and its scroll bar, so the popup can take them as one
        // item.
        engine::ColorLayer* ground = engine::ColorLayer::create({0, 0, 0, 255});
        ground->setContentSize(kListSize);
        ground->addChild(list);
        UtilityForList::addVerticalScrollBar(ground, list->getScrollView());
        popup->addItem(ground);
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    // The height must be settled before the title is added, because the title is placed by the
    // popup's final size.
    popup->resizeHeight();
    Sprite* title = UtilityForLayout::safeCreateForCCSprite("common_event_label.png");
    title->setPosition({popup->getContentSize().width / 2, popup->getContentSize().height - 2});
    popup->addChild(title, 1);
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    return popup;
}
