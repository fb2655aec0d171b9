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
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using ColosseumTimetable::Event;
using ColosseumTimetable::Group;

namespace {

constexpr float kDimming = 0.6f;
constexpr int kListPriority = -200;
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
    RZCommunicationLayer::overwrapLayer(this);
    ColosseumTimetable::request(
        RZCommunicationLayer::agent(),
        [this](RZHttpAgent&, ASYNC_RESULT result, std::vector<Event> events) {
            RZCommunicationLayer::unoverwrapLayer(this);
            m_isBackKeyEnabled = true;
            m_events = std::move(events);
            result == ASYNC_RESULT_SUCCESS ? loadChampions() : popScene();
        });
}

void ColosseumScheduleScene::loadChampions() {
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
    list->setTouchPriority(kListPriority);
    for (const Event& event : m_events) {
        list->addItem(SchedulePlates::createPeriods(event));
        for (const Group& group : event.groups) {
            list->addItem(SchedulePlates::createGroup(
                group, [this, &group] { showDetails(group); }, kListPriority - 1));
        }
        list->addItem(SchedulePlates::createEnd());
    }
    getBaseLayer()->addChild(list);
    UtilityForList::addVerticalScrollBar(getBaseLayer(), list);
    UIAnimation::fadeInAll(list);
}

void ColosseumScheduleScene::showDetails(const Group& group) {
    constexpr float kHighest = 260;
    if (m_popups.isShown()) {
        return;
    }
    SoundManager::playTapSE();
    const auto close = m_popups.closing({});
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(MapPopups::BUTTON_PRIORITY);
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    LTScrollView* view = popup->buildScrollView(SchedulePlates::createChampions(group), kHighest);
    popup->addChild(view);
    UtilityForList::addVerticalScrollBar(popup, view);
    popup->addHeight(static_cast<int>(view->getContentSize().height));
    popup->addTitle(rzresource::colosseum::COLOSSEUM_SCHEDULE_DETAIL_POPUP_TITLE);
    popup->resizeHeight();
    m_popups.show(popup, close);
}

void ColosseumScheduleScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}

void ColosseumScheduleScene::keyBackClickedForScene() {
    if (m_popups.isShown()) {
        BackKeyExecuteStatus::instance()->setIsDone(true);
        m_popups.backKeyPressed();
        return;
    }
    RZNormalScene::keyBackClickedForScene();
}
