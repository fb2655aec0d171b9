#include "scenes/island/MiningIslandScene.h"

#include <algorithm>

#include "data/arena/ArenaLessons.h"
#include "data/arena/ArenaPlayer.h"
#include "data/island/MiningIslandDataManager.h"
#include "db/models/master/home/MstFacilityLevelModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/mining_island.h"
#include "text/zurovez_eraro_tutorial_3.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/island/FacilityFilm.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mining_island.h"
#include "ui/layout/mining_island_popup.h"
#include "ui/layout/tutorial.h"
#include "ui/popup/HelpPopups.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
using Aim = IslandCollector::Aim;
namespace text = rzresource::mining_island;
namespace layout = rzlayout::mining_island;

namespace {

constexpr const char* kMusic = "bgm_gatheringIsland_top.awb";
constexpr float kWidth = 250;
constexpr float kHeight = 260;
constexpr int64_t kFirstFacility = 1;

MiningIslandDataManager& island() {
    return MiningIslandDataManager::getInstance();
}

// It grows with its level.
std::string pictureOf(const FacilityData& facility) {
    const int version = facility.level <= 4    ? 1
                        : facility.level <= 19 ? 2
                        : facility.level <= 34 ? 3
                                               : 4;
    return formatText("saisyujima_facility_icon_%03d_v%d.ssd",
                      static_cast<int>(facility.facilityId), version);
}

std::string levelOf(const FacilityData& facility) {
    return facility.isMaxLevel() ? text::LEVEL_LABEL_MAX.get()
                                 : formatText(text::LEVEL_LABEL_FORMAT.get(), facility.level,
                                              FacilityData::MAX_LEVEL);
}

std::string timeLeft(int64_t seconds) {
    return formatText(text::RECIEVE_REMAIN_TIME_FORMAT.get(), static_cast<int>(seconds / 3600),
                      static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60));
}

}  // namespace

void MiningIslandScene::initAppearance() {
    LastPlace::set([] { return WaysOut::entry(WayOut::MiningIsland).create(); });
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    setSceneTitleWithBackButton(text::SCENE_TITLE);
    startFade();
    SoundManager::playBGM(kMusic);
    const auto fetchLessons = [](RZHttpAgent& agent, AsyncCallback done) {
        ArenaLessons::areAllDone() ? done(agent, ASYNC_RESULT_SUCCESS)
                                   : ArenaLessons::getInstance().fetch(agent, std::move(done));
    };
    askServer(this, fetchLessons, [this](ASYNC_RESULT result) {
        result == ASYNC_RESULT_SUCCESS ? fetch([this] { arrive(); }) : goHome();
    });
}

void MiningIslandScene::arrive() {
    showIsland();
    m_isBackKeyEnabled = true;
    ArenaLessons::getInstance().waitsOnIsland() ? teach() : showGifts();
}

// Without an answer there is nothing to do here.
void MiningIslandScene::fetch(std::function<void()> then) {
    askServer(
        this,
        [](RZHttpAgent& agent, AsyncCallback done) {
            island().syncUserFacilities(agent, false, std::move(done));
        },
        [this, then = std::move(then)](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                then();
            } else if (result != ASYNC_RESULT_IMPORTANT_NEWS ||
                       !showNews({this, &MiningIslandScene::goHome})) {
                goHome();
            }
        });
}

bool MiningIslandScene::showNews(const FastDelegate0& read) {
    RZSceneBase* const news = ScreenEntries::importantNews.create(read);
    return news && pushScene(news);
}

void MiningIslandScene::goHome() {
    replaceScene(ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
}

void MiningIslandScene::backButtonPressed() {
    m_isBackKeyEnabled = true;
    if (!isBusy()) {
        SoundManager::playTapSE();
        goHome();
    }
}

void MiningIslandScene::showGifts() {
    GiftsLayer::show(*this, island().takeGifts(), [this] { refresh(); });
}

// ---- the island ---------------------------------------------------------------------------------

void MiningIslandScene::showIsland() {
    refresh();
    addButton(layout::GET_ALL_BUTTON.getFilename(), layout::GET_ALL_BUTTON.getPoint(),
              [this] { m_harvest.collect(Aim::All, 0); });
    addButton(layout::FACILITY_LIST_BUTTON.getFilename(), layout::FACILITY_LIST_BUTTON.getPoint(),
              [this] { showList(); });
    addButton(layout::ARENA_TOP_BUTTON.getFilename(), layout::ARENA_TOP_BUTTON.getPoint(),
              [this] { WaysOut::leave(*this, WayOut::Arena); });
    addButton(layout::HELP_BUTTON.getFilename(), layout::HELP_BUTTON.getPoint(),
              [this] { showHelp(); });
    Sprite* const plate = safeCreateForCCSprite(layout::PIRATE_TICKET_BG.getFilename());
    UtilityForKorvel::addChildAt(getBaseLayer(), plate, layout::PIRATE_TICKET_BG.getPoint());
    plate->setZOrder(2);
    UtilityForKorvel::addChildAt(plate, safeCreateForCCSprite(layout::MEDAL_ICON.getFilename()),
                                 layout::MEDAL_ICON.getPoint());
    m_tickets = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_12);
    m_tickets->setAnchorPoint({1, 0.5F});
    m_tickets->setPosition(layout::TICKET_COUNT_LABEL.getPoint());
    plate->addChild(m_tickets);
    LiveText::keep(m_tickets,
                   [] { return std::to_string(ArenaPlayer::getInstance().getTickets()); });
}

void MiningIslandScene::addButton(const char* picture, const Point& place,
                                  std::function<void()> action) {
    RZMenuItemSprite* const button = RZMenuItemSprite::create(safeCreateForCCSprite(picture));
    button->enableTapAnimation();
    button->setPosition(place);
    button->setCallback([this, action = std::move(action)] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            action();
        }
    });
    RZMenu* const menu = RZMenu::createWithItem(button);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    getBaseLayer()->addChild(menu, 2);
}

void MiningIslandScene::refresh() {
    const float place = m_view ? m_view->getScrollPerX() : 0.5F;
    if (m_view) {
        m_view->removeFromParent();
    }
    constexpr engine::Size kSeen{320, 480};
    Sprite* const ground = safeCreateForCCSprite(layout::ISLAND_BG.getFilename());
    m_view = UtilityForScroll::createScrollView(kSeen, ground);
    m_view->setDirection(LTScrollView::HORIZONTAL);
    m_view->setAnchorPoint({0, 0});
    m_view->setTouchPriority(TouchPriority::LIST);
    m_view->setScrollPerX(place);
    getBaseLayer()->addChild(m_view, 1);
    addFacilities(*ground);
}

void MiningIslandScene::addFacilities(Node& ground) {
    constexpr float kSize = 0.7F;
    constexpr engine::Size kTouch{100, 100};
    const Point middle{ground.getContentSize().width / 2, ground.getContentSize().height / 2};
    std::vector<ScrolledTaps::Area> taps;
    for (const FacilityData& facility : island().getFacilities()) {
        Node* const place = Node::create();
        place->setContentSize(kTouch);
        place->setAnchorPoint({0.5F, 0.5F});
        place->setScale(kSize);
        const Point center{kTouch.width / 2, kTouch.height / 2};
        if (RZSSPlayer* const picture = RZSSPlayer::create(pictureOf(facility), 0)) {
            if (!facility.isBuilt()) {
                picture->stop();
            }
            UtilityForKorvel::addChildAt(place, picture, center);
        }
        if (!facility.isBuilt()) {
            UtilityForKorvel::addChildAt(
                place, safeCreateForCCSprite(layout::FACILITY_ICON_LOCK.getFilename()), center);
        } else if (const int stock = facility.getNowStockCount(); stock > 0) {
            Sprite* const bubble = safeCreateForCCSprite(layout::NOTIFICATION_ITEM.getFilename());
            const engine::Size size = bubble->getContentSize();
            UtilityForKorvel::addChildAt(
                bubble,
                RZLabelTTF::createNormalFont(std::to_string(stock), FontCodes::FONT_PATTERN_12),
                {size.width / 2, size.height / 2});
            UtilityForKorvel::addChildAt(place, bubble, {kTouch.width - 8, kTouch.height - 8});
        }
        UtilityForKorvel::addChildAt(
            &ground, place,
            middle + Point{static_cast<float>(facility.x), static_cast<float>(facility.y)});
        taps.push_back({place, [this, id = facility.facilityId] {
                            if (!isBusy()) {
                                SoundManager::playTapSE();
                                open(id);
                            }
                        }});
    }
    ScrolledTaps::addTo(*m_view, std::move(taps));
}

// ---- one facility -------------------------------------------------------------------------------

void MiningIslandScene::open(int64_t facilityId) {
    const FacilityData* const facility = island().getFacilityData(facilityId);
    if (!facility) {
        return;
    }
    const auto close = popups().closing();
    RZPopupWindow* const window = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    window->addCloseButton(close);
    window->addHeight(8);
    if (!facility->isBuilt()) {
        window->addTextArea(
            formatText(text::LOCK_CPU_NAME_FORMAT.get(), facility->lockCpuNickname.c_str()));
        window->addHeight(8);
        window->addLabel(text::RELEASE_CONDITION);
    } else {
        const bool fills = facility->type == MstFacilityModel::FACILITY_TYPE_ITEM;
        const bool isDaily = facility->type == MstFacilityModel::FACILITY_TYPE_DAILY;
        const auto raiseIt = popups().closing([this, facilityId] { askToRaise(facilityId); });
        const auto takeIt =
            popups().closing([this, facilityId] { m_harvest.collect(Aim::One, facilityId); });
        const auto create = [](const rzlayout::Layout& picture, bool isEnabled,
                               const std::function<void()>& action) {
            return RZPopupWindow::createButton(
                {.isEnabled = isEnabled, .imageFile = picture.getFilename()}, action);
        };
        using namespace rzlayout::mining_island_popup;
        RZPopupWindow::Buttons buttons;
        if (!facility->isMaxLevel()) {
            buttons.push_back(create(REINFORCE_BTN_LEFT, true, raiseIt));
            m_raiseButton = buttons.back();
        }
        if (fills || isDaily) {
            const bool isReady = facility->getNowStockCount() > 0;
            buttons.push_back(
                create(isReady ? (isDaily ? GET_ITEM_DAILY_BTN : GET_ITEM_BTN)
                               : (isDaily ? GET_ITEM_DAILY_BTN_DEACTIVE : GET_ITEM_BTN_DEACTIVE),
                       isReady, takeIt));
            m_takeButton = buttons.back();
        }
        window->addButtonRow(buttons, 8);
        window->addHeight(8);
        if (isDaily) {
            window->addLabel(text::DAILY_RECIEVE_LABEL);
        } else if (fills) {
            RZLabelTTF* const left = RZLabelTTF::createNormalFont(" ", FontCodes::FONT_PATTERN_12);
            LiveText::keep(left, [facilityId] {
                const FacilityData* const now = island().getFacilityData(facilityId);
                return now && now->getNowStockCount() < now->maxStock
                           ? timeLeft(now->getRemainSecondToRecieve())
                           : std::string(text::CAN_RECEIVE);
            });
            window->addItem(left);
            window->addHeight(4);
            window->addLabel(formatText(text::STOCK_COUNT_FORMAT.get(),
                                        facility->getNowStockCount(), facility->maxStock));
        }
        window->addHeight(8);
        window->addTextArea(facility->description);
        window->addHeight(8);
        window->addButton(text::EFFECT_LEVEL_LIST, popups().closing([this, facilityId] {
            if (const FacilityData* const shown = island().getFacilityData(facilityId)) {
                showLevels(*shown);
            }
        }),
                          kNoTag, RZCommonButton::BUTTON_LONG);
        window->addHeight(8);
        window->addLabel(levelOf(*facility));
    }
    window->addHeight(8);
    window->addTitle(facility->name);
    window->resizeHeight();
    popups().show(window, close);
}

void MiningIslandScene::showLevels(const FacilityData& facility) {
    const auto close = popups().closing([this, id = facility.facilityId] { open(id); });
    RZPopupWindow* const window = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    window->addCloseButton(close);
    window->addHeight(8);
    std::string lines;
    for (const auto& level : MstFacilityLevelModel::getFacilityAllLevel(facility.facilityId)) {
        lines += formatText(text::EFFECT_LEVEL.get(), level.level.value()) + "  " +
                 level.description.value() + "\n";
    }
    window->addScrollText(lines, kHeight);
    window->addHeight(8);
    window->addTitle(facility.name);
    window->resizeHeight();
    popups().show(window, close);
}

void MiningIslandScene::showList() {
    const auto close = popups().closing();
    RZPopupWindow* const window = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    window->addCloseButton(close);
    window->addHeight(8);
    InfoColumn column(kWidth);
    std::vector<ScrolledTaps::Area> taps;
    for (const FacilityData& facility : island().getFacilities()) {
        if (!facility.isBuilt()) {
            continue;
        }
        Node* const row = safeCreateForCCSprite(layout::LIST_ITEM_BG.getFilename());
        const engine::Size size = row->getContentSize();
        UtilityForKorvel::addChildAt(
            row, RZLabelTTF::createNormalFont(facility.name, FontCodes::FONT_PATTERN_12),
            {size.width / 2, size.height * 0.66F});
        UtilityForKorvel::addChildAt(
            row, RZLabelTTF::createNormalFont(levelOf(facility), FontCodes::FONT_PATTERN_10),
            {size.width / 2, size.height * 0.3F});
        column.addNode(row, 4);
        taps.push_back({row, popups().closing([this, id = facility.facilityId] { open(id); })});
    }
    LTScrollView* const view = window->buildScrollView(column.build(), kHeight);
    window->addChild(view);
    UtilityForList::addVerticalScrollBar(window, view);
    ScrolledTaps::addTo(*view, std::move(taps));
    window->addHeight(static_cast<int>(view->getContentSize().height) + 8);
    window->addTitle(text::SCENE_TITLE);
    window->resizeHeight();
    popups().show(window, close);
}

// ---- the first visits ---------------------------------------------------------------------------

// The facility that the arena has opened explains how the island works.
void MiningIslandScene::teach() {
    using namespace rzresource::zurovez_eraro_tutorial_3;
    switch (ArenaLessons::getInstance().get(ArenaLessons::Course::Island)) {
    case ArenaLessons::Step::ThreeFirst:
        open(kFirstFacility);
        teachRaising({{.words = {ISLAND_COMEBACK_REINFORCE_1}}});
        break;
    case ArenaLessons::Step::ThreeSecond:
        Lesson::show(*this, {{.words = {ISLAND_COMEBACK_HELP_1}}}, [this] {
            showHelp([this] {
                using namespace rzresource::zurovez_eraro_tutorial_3;
                tellOfHelp({{.words = {ISLAND_DONE_4}}, {.words = {ISLAND_DONE_5}}});
            });
        });
        break;
    default:
        Lesson::show(
            *this,
            {{.words = {ISLAND_TOP_1}}, {.words = {ISLAND_TOP_2}, .arrow = ISLAND_TOP_2_ARROW}},
            [this] { teachCollecting(); });
    }
}

void MiningIslandScene::teachCollecting() {
    using namespace rzresource::zurovez_eraro_tutorial_3;
    open(kFirstFacility);
    const auto collect = popups().closing([this] {
        m_harvest.collect(Aim::One, kFirstFacility, [this] {
            using namespace rzresource::zurovez_eraro_tutorial_3;
            open(kFirstFacility);
            teachRaising({{.words = {ISLAND_REINFORCE_1}},
                          {.words = {ISLAND_REINFORCE_2}},
                          {.words = {ISLAND_REINFORCE_3}}});
        });
    });
    Lesson::show(*this,
                 {{.words = {ISLAND_RECIEVE_1}},
                  {.words = {ISLAND_RECIEVE_2},
                   .arrow = rzlayout::tutorial::GOTO_REINFORCE_ARROW,
                   .button = [this] { return m_takeButton.get(); },
                   .act = LessonStep::goOn}},
                 collect);
}

// The last of the steps points at the button.
void MiningIslandScene::teachRaising(std::vector<LessonStep> steps) {
    steps.back().arrow = rzlayout::tutorial::GOTO_REINFORCE_ARROW;
    steps.back().button = [this] { return m_raiseButton.get(); };
    steps.back().act = LessonStep::goOn;
    Lesson::show(*this, std::move(steps), popups().closing([this] { askToRaiseInLesson(); }));
}

void MiningIslandScene::askToRaiseInLesson() {
    using namespace rzresource::zurovez_eraro_tutorial_3;
    m_afterRise = [this] {
        using namespace rzresource::zurovez_eraro_tutorial_3;
        tellOfHelp({{.words = {ISLAND_DONE_1}},
                    {.words = {ISLAND_DONE_2}},
                    {.words = {ISLAND_DONE_3}},
                    {.words = {ISLAND_DONE_4}},
                    {.words = {ISLAND_DONE_5}}});
    };
    askToRaise(kFirstFacility);
    Lesson::show(
        *this, {{.words = {ISLAND_REINFORCE_CONFIRM_1}}, {.words = {ISLAND_REINFORCE_CONFIRM_2}}});
}

// What was explained can be read again; then the arena calls.
void MiningIslandScene::tellOfHelp(std::vector<LessonStep> steps) {
    const auto leave = [this] {
        askServer(
            this,
            [](RZHttpAgent& agent, AsyncCallback done) {
                ArenaLessons::getInstance().finishStep(ArenaLessons::Course::Island, agent,
                                                       std::move(done));
            },
            [this](ASYNC_RESULT) { WaysOut::leave(*this, WayOut::Arena); });
    };
    Lesson::show(*this, std::move(steps), [this, leave] {
        showHelp([this, leave] {
            using namespace rzresource::zurovez_eraro_tutorial_3;
            Lesson::show(*this,
                         {{.words = {ISLAND_DONE_6}},
                          {.words = {ISLAND_DONE_7}, .arrow = ISLAND_DONE_7_ARROW}},
                         leave);
        });
    });
}

void MiningIslandScene::showHelp(std::function<void()> closed) {
    const auto close = popups().closing(std::move(closed));
    popups().show(UtilityForPopup::createVirticalScrollHelpPopup(
                      {"miningIsland_help_02.png", "miningIsland_help_01.png"}, close,
                      ScreenPopups::BUTTON_PRIORITY, 300),
                  close);
}

// ---- raising ------------------------------------------------------------------------------------

void MiningIslandScene::askToRaise(int64_t facilityId) {
    const FacilityData* const facility = island().getFacilityData(facilityId);
    if (!facility) {
        return;
    }
    // The first time costs nothing.
    const bool isPossible = m_afterRise || IslandCollector::canLevelUp(*facility);
    const auto no = popups().closing([this] { m_afterRise = {}; });
    // Whatever is ripe would be lost.
    const auto yes = popups().closing([this, facilityId] {
        m_harvest.collect(Aim::BeforeLevelUp, facilityId,
                          [this, facilityId] { raise(facilityId); });
    });
    RZPopupWindow* const window = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    isPossible ? window->addYesNoButton(yes, no) : window->addCloseButton(no);
    window->addHeight(RZPopupWindow::MARGIN);
    const ArenaPlayer& player = ArenaPlayer::getInstance();
    window->addLabel(formatText("%s: %d / %d", text::REINFORCE_GRADE_LABEL.get(),
                                player.get().highestGrade, facility->requiredPiratesGradeId));
    window->addHeight(6);
    window->addLabel(formatText("%s: %d / %d", text::REINFORCE_TICKET_LABEL.get(),
                                player.getTickets(), facility->requiredZurovezEraroTicket));
    window->addHeight(8);
    window->addTextArea(
        MstFacilityLevelModel::getFacilityDescription(facilityId, facility->level + 1));
    window->addHeight(8);
    window->addLabel(facility->name +
                     formatText("  Lv.%d > %d", facility->level, facility->level + 1));
    window->addHeight(8);
    window->addTitle(isPossible ? text::REINFORCE_AVAILABLE : text::REINFORCE_UNAVAILABLE);
    window->resizeHeight();
    popups().show(window, no);
}

void MiningIslandScene::raise(int64_t facilityId) {
    const FacilityData before = *island().getFacilityData(facilityId);
    const auto tell = [this, facilityId] {
        refresh();
        if (const FacilityData* const facility = island().getFacilityData(facilityId)) {
            popups().showNotice(
                facility->name + "\n" + levelOf(*facility) + "\n" + facility->description, [this] {
                    const auto next = std::exchange(m_afterRise, {});
                    next ? next() : showGifts();
                });
        }
    };
    const auto risen = [this, before, tell] {
        const FacilityData* const facility = island().getFacilityData(before.facilityId);
        if (facility && facility->level > before.level) {
            FacilityFilm::showRise(*this, pictureOf(before), tell);
        } else {
            m_afterRise = {};
        }
    };
    askServer(
        this,
        [facilityId](RZHttpAgent& agent, AsyncCallback done) {
            IslandCollector::levelUp(agent, facilityId, std::move(done));
        },
        // Without an answer it may have risen all the same.
        [this, risen](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
                showNews({});
            } else {
                result == ASYNC_RESULT_SUCCESS ? risen() : fetch(risen);
            }
        });
}
