/*
 * Shows the timetable of the colosseum as a list whose groups open a popup with their champions.
 * The work is a chain in which each step starts the next when it is done: ask fetches the events,
 * loadChampions loads the resources of their characters, and showList builds the rows. The events
 * stay in m_events, which the rows refer to for as long as they can be tapped.
 */
#include "scenes/colosseum/ColosseumScheduleScene.h"

#include <set>

#include "db/models/master/world/MstAreaModel.h"
#include "engine/ColorLayer.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/colosseum/SchedulePlates.h"
#include "scenes/map/AreaMapBgSprite.h"
#include "sound/SoundManager.h"
#include "text/colosseum.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/util/UtilityForList.h"

using ColosseumTimetable::Event;
using ColosseumTimetable::Group;

namespace {

constexpr float kDimming = 0.6f;
const engine::Rect kListArea{5, 55, SchedulePlates::WIDTH, 325};

}  // namespace

void ColosseumScheduleScene::initAppearance() {
    getBaseLayer()->addChild(AreaMapBgSprite::create(MstAreaModel::COLOSSEUM_EXHIBITION_ID));
    getBaseLayer()->addChild(UtilityForScene::createBlackBackground(kDimming));
    setSceneTitleWithBackButton(rzresource::colosseum::COLOSSEUM_SCHEDULE_SCENE_TITLE, true);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setEnabled(false);
    ask();
}

void ColosseumScheduleScene::ask() {
    askServer(this, ColosseumTimetable::request,
              [this](ASYNC_RESULT result, std::vector<Event> events) {
                  // Set before the result is looked at, so it holds after a failure too.
                  m_isBackKeyEnabled = true;
                  // Has to come before the branch, since loadChampions reads m_events. A failed
                  // request leaves the scene instead.
                  m_events = std::move(events);
                  result == ASYNC_RESULT_SUCCESS ? loadChampions() : popScene();
              });
}

void ColosseumScheduleScene::loadChampions() {
    // A champion may appear in several groups; the set asks for each character only once.
    std::set<int64_t> ids;
    for (const Event& event : m_events) {
        for (const Group& group : event.groups) {
            for (const ColosseumTimetable::Champion& champion : group.champions) {
                ids.insert(champion.characterId);
            }
        }
    }
    loadResources(this, m_resources, RESOURCE_CHARACTERS, {ids.begin(), ids.end()},
                  {this, &ColosseumScheduleScene::showList});
}

void ColosseumScheduleScene::showList() {
    auto* list = lussetApp::ui::WNListView::createVertical(kListArea.size());
    list->setPosition(kListArea.origin());
    list->setTouchPriority(TouchPriority::LIST);
    for (const Event& event : m_events) {
        list->addItem(SchedulePlates::createPeriods(event));
        for (const Group& group : event.groups) {
            // The callback keeps a reference into m_events and not a copy, so the events mustn't
            // be changed or replaced while the list exists. An event with 2 groups makes 4 rows:
            // its periods, the groups and an end.
            list->addItem(SchedulePlates::createGroup(
                group, [this, &group] { showDetails(group); }, TouchPriority::LIST));
        }
        list->addItem(SchedulePlates::createEnd());
    }
    getBaseLayer()->addChild(list);
    UtilityForList::addVerticalScrollBar(getBaseLayer(), list);
    UIAnimation::fadeInAll(list);
}

void ColosseumScheduleScene::showDetails(const Group& group) {
    constexpr float kHighest = 260;
    // A tap while the scene is busy is dropped before the sound, so it opens no popup and gives no
    // false answer.
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    popups().show({.title = rzresource::colosseum::COLOSSEUM_SCHEDULE_DETAIL_POPUP_TITLE,
                   .rows = {PopupRow::scrolled(SchedulePlates::createChampions(group), kHighest)},
                   .buttons = {Popup::ok()}});
}

void ColosseumScheduleScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}
