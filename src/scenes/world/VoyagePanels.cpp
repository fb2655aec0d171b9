#include "scenes/world/VoyagePanels.h"

#include <algorithm>
#include <map>

#include "data/quest/QuestDataManager.h"
#include "db/models/Rows.h"
#include "db/models/master/voyage/MstVoyagePointRewardModel.h"
#include "db/models/master/voyage/MstVoyageQuestMissionRewardModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/ShownFlags.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/map/QuestInformationLayer.h"
#include "scenes/world/VoyageQuestRow.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/reward.h"
#include "text/worldmap.h"
#include "ui/elements/Parts.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/world_map_voyage.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/PictureWindow.h"
#include "ui/popup/Popup.h"
#include "ui/reward/RewardGift.h"
#include "ui/reward/RewardGroups.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/voyage/VoyageLevelRow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using masterdb3::MstQuest;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::worldmap;

namespace {

constexpr engine::Size kRow{260, 81};
constexpr engine::Size kLevels{260, 262};

// All points that there are, and how many of them the player has.
Node* createTotal() {
    Sprite* const box = safeCreateForCCSprite("grandvoyage_box_wheel_total.png");
    const engine::Size size = box->getContentSize();
    const auto points = MstAreaModel::calculateTotalVoyagePoint(MstAreaModel::getVoyageAreaIds());
    addNumber(*box, formatText("%d/%d", points.current, points.max),
              RZLabelAtlas::FONT_TYPE_NUMBER_16, {size.width - 8, size.height / 2}, {1, 0.5F});
    return box;
}

// On which the island's quests and the points' rewards lie.
RZPopupWindow* createWindow(const std::string& title, const std::function<void()>& close) {
    constexpr engine::Size kSize{300, 400};
    RZPopupWindow* const window =
        createPictureWindow("grandvoyage_base_window.png", kSize, ScreenPopups::BUTTON_PRIORITY);
    window->addHeight(8);
    window->addButton(rzresource::common::CLOSE, close, Node::kNoTag, RZCommonButton::BUTTON_SMALL);
    const engine::Size size = window->getContentSize();
    UtilityForKorvel::addChildAt(window, UtilityForHelp::createListTitle(title),
                                 {size.width / 2, size.height});
    return window;
}

template <class Reward>
std::vector<RewardGroup::Gift> giftsOf(const std::vector<Reward>& rewards) {
    std::vector<RewardGroup::Gift> gifts;
    for (const Reward& reward : rewards) {
        RewardGroup::Gift gift = getRewardGift(reward);
        if (!gift.description.empty()) {
            gift.description += formatText(
                rzresource::reward::REWARD_DETAIL_POPUP_AMOUNT_FORMAT.get(), gift.content.quantity);
        }
        gifts.push_back(std::move(gift));
    }
    return gifts;
}

// On a black ground. It opens at the first that is still to be reached.
Node* createRewardList(std::vector<RewardGroup> groups, const engine::Size& size,
                       ScreenPopups& popups) {
    const auto next = std::ranges::find(groups, false, &RewardGroup::isReached);
    (next == groups.end() ? groups.back() : *next).isStart = true;
    Node* const list = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    list->setAnchorIgnored(false);
    list->addChild(RewardGroupList::create({.ground = "grandvoyage_base_list_common.png",
                                            .size = kRow,
                                            .gap = 4,
                                            .icon = 43,
                                            .first = 10,
                                            .step = 49,
                                            .count = RewardCount::Digits,
                                            .more = "grandvoyage_btn_detail_reward.png",
                                            .reached = "grandvoyage_cover_get_reward.png",
                                            .touchPriority = ScreenPopups::BUTTON_PRIORITY},
                                           std::move(groups), {0, 0, kRow.width, size.height},
                                           popups));
    return list;
}

Node* createLevelPlate(int difficulty, int level, int highest) {
    Sprite* const plate = safeCreateForCCSprite("grandvoyage_base_difficulty_l.png");
    const engine::Size size = plate->getContentSize();
    RZSlideText* const stars =
        RZSlideText::create(formatText(text::AREA_DIFFICULT_RANGE_OR_MORE.get(), difficulty),
                            rzlayout::world_map_voyage::QUEST_MISSION_DIFFICULTY);
    stars->startInnerScheduler();
    UtilityForKorvel::addChildAt(plate, stars, {104, size.height / 2}, {1, 0.5F});
    if (RZLabelAtlas* const digits = addNumber(*plate, formatText("%d/%d", level, highest),
                                               RZLabelAtlas::FONT_TYPE_NUMBER_20,
                                               {size.width - 10, size.height / 2}, {1, 0.5F})) {
        digits->setColor(RZLabelTTF::getColorFromPattern(VoyageLevelRow::colorOf(level)));
    }
    return plate;
}

// What clearing the levels up to the chosen one brings.
Node* createGain(const VoyageQuest& quest, size_t chosen) {
    const int points = quest.getPointsUpTo(chosen);
    if (points <= 0) {
        return quest.isComplete() ? safeCreateForCCSprite("grandvoyage_badge_complete_wheel.png")
                                  : nullptr;
    }
    Sprite* const badge = safeCreateForCCSprite("grandvoyage_badge_get_wheel.png");
    const float end = rzlayout::world_map_voyage::VOYAGE_QUEST_MISSION_POINT_POS.getPoint().x;
    addNumber(*badge, std::to_string(points), RZLabelAtlas::FONT_TYPE_NUMBER_12_2,
              {end, badge->getContentSize().height / 2}, {1, 0.5F});
    return badge;
}

}  // namespace

// ---- around the sea -----------------------------------------------------------------------------

std::function<void()> VoyagePanels::atRest(void (VoyagePanels::*action)()) {
    return [this, action] {
        if (!m_screen.isBusy() && !m_screen.isUnderWay()) {
            SoundManager::playTapSE();
            (this->*action)();
        }
    };
}

void VoyagePanels::addHeader() {
    constexpr Point kTop{-16, 480};
    constexpr Point kBadge{104, 134};
    constexpr Point kHelp{176, 76};
    Sprite* const logo = safeCreateForCCSprite("grandvoyage_top_logo.png");
    const Point corner = kTop - Point{0, logo->getContentSize().height};
    UtilityForKorvel::addChildAt(m_screen.getBaseLayer(), logo, corner, {0, 0});
    UtilityForKorvel::addChildAt(
        logo, UtilityForLayout::safeCreateForSSPlayer("world_map_grandvoyage_btn.ssd"), kBadge);
    addPictureButton(*m_screen.getBaseLayer(), "common_help_btn_simple.png", corner + kHelp, 1,
                     atRest(&VoyagePanels::showHelp));
}

void VoyagePanels::addPoints() {
    constexpr float kHeight = 80;
    constexpr float kEdge = 8;
    Node& frame = *m_screen.getCommonMenu()->getFooter().showVoyageFooter();
    addPictureButton(frame, "grandvoyage_btn_reward.png",
                     {UtilityForKorvel::getWinSize().width - kEdge, kHeight}, 1,
                     atRest(&VoyagePanels::showPointRewards), TouchPriority::LIST, {1, 0.5F});
    UtilityForKorvel::addChildAt(&frame, createTotal(), {kEdge, kHeight}, {0, 0.5F});
}

void VoyagePanels::showHelp() {
    showHelpPictures(m_screen, {"grandvoyage_help.png"}, 240,
                     [] { ShownFlags::updateShowedVoyageHelpFlag(); });
}

std::vector<int64_t> VoyagePanels::findBosses() {
    return findRows<MstQuest>(MstQuest::AreaId.in(MstAreaModel::getVoyageAreaIds()) &&
                              MstQuest::Enable == 1 && MstQuest::BossCharacterId > 0)
        .all(&MstQuest::bossCharacterId);
}

// ---- the islands --------------------------------------------------------------------------------

Node* VoyagePanels::createSummary(int areaId) const {
    const std::optional<VoyageArea> area = VoyageArea::load(areaId, m_openedAt);
    if (!area || area->quests.empty()) {
        return nullptr;
    }
    Sprite* const panel = safeCreateForCCSprite("grandvoyage_base_info_area.png");
    const engine::Size size = panel->getContentSize();
    const auto points = MstAreaModel::calculateTotalVoyagePoint({areaId});
    if (RZLabelAtlas* const label = RZLabelAtlas::create(
            formatText(text::QUEST_CLEAR_STATUS.get(), points.current, points.max),
            RZLabelAtlas::FONT_TYPE_NUMBER_16)) {
        UtilityForKorvel::addChildAt(panel, label, {size.width / 2 + 38, size.height - 12},
                                     {1, 0.5F});
    }
    if (area->difficulty > 0) {
        addText(*panel, formatText(text::AREA_DIFFICULT_RANGE_OR_MORE.get(), area->difficulty),
                {size.width * 2 / 3, 18});
    }
    return panel;
}

// ---- the island's quests ------------------------------------------------------------------------

void VoyagePanels::showQuests(int areaId) {
    const std::optional<VoyageArea> area = VoyageArea::load(areaId, m_openedAt);
    if (!area) {
        return;
    }
    constexpr engine::Size kList{272, 330};
    constexpr int kFoot = 46;
    constexpr Point kRaised{0, 10};
    InfoColumn column(kRow.width);
    std::vector<ScrolledTaps::Area> taps;
    std::string before;
    for (const VoyageQuest& quest : area->quests) {
        const auto [row, button] = VoyageQuestRow::create(quest, before);
        column.addNode(row, 0);
        if (button) {
            taps.push_back({button, m_screen.popups().closing([this, areaId, id = quest.questId] {
                                showMissions(areaId, id);
                            })});
        }
        before = quest.name;
    }
    const auto close = m_screen.popups().closing([this] { m_fought = {}; });
    RZPopupWindow* const window = createWindow(area->name, close);
    window->setPosition(window->getPosition() + kRaised);
    window->addHeight(kFoot - window->getHeight());
    ScrolledTaps::addTo(*UtilityForHelp::addOnGround(*window, column.build(), kList),
                        std::move(taps));
    m_screen.popups().show(window, close);
}

// ---- a quest's levels ---------------------------------------------------------------------------

void VoyagePanels::showMissions(int areaId, int questId, int level) {
    const std::optional<VoyageArea> area = VoyageArea::load(areaId, m_openedAt);
    const VoyageQuest* const quest = area ? area->find(questId) : nullptr;
    if (!quest || quest->levels.empty()) {
        return;
    }
    if (level > 0) {
        m_fought = {questId, level};
    }
    const auto fought = std::ranges::find(
        quest->levels, m_fought.questId == questId ? m_fought.level : 0, &VoyageLevel::level);
    showLevels(*quest,
               fought == quest->levels.end() ? quest->getNextLevel()
                                             : static_cast<size_t>(fought - quest->levels.begin()),
               Tab::Missions);
}

void VoyagePanels::showLevels(const VoyageQuest& quest, size_t chosen, Tab tab, float place) {
    const auto createTab = [tab](int number, Tab own, std::function<void()> open) {
        const bool isOn = tab == own;
        return PopupButton{.then = isOn ? nullptr : std::move(open),
                           .stays = isOn,
                           .picture = formatText(isOn ? "grandvoyage_btn_tab_mission_%02d.png"
                                                      : "grandvoyage_btn_tab_mission_%02d_off.png",
                                                 number)};
    };
    const auto inform = [this, quest] {
        m_screen.popups().add(QuestInformationLayer::create(
            m_screen, QuestDataManager::getQuestInfo(quest.areaId, quest.questId), {},
            ScreenPopups::BUTTON_PRIORITY - 1));
    };
    const auto start = [this, quest, chosen] {
        m_start({.questId = quest.questId,
                 .areaId = quest.areaId,
                 .voyageQuestMissionLevel = quest.levels[chosen].level});
    };
    const auto addList = [this, quest, chosen, place](RZPopupWindow& window) {
        addLevels(window, quest, chosen, place);
    };
    // Above the way on.
    const auto addGain = [quest, chosen](RZPopupWindow& window) {
        constexpr int kHeight = 20;
        if (Node* const gain = createGain(quest, chosen)) {
            UtilityForKorvel::addChildAt(
                &window, gain,
                {window.getContentSize().width / 3, static_cast<float>(window.getHeight())},
                {0.5F, 0});
        }
        window.addHeight(kHeight);
    };
    m_screen.popups().show(
        {.title = quest.name,
         .isTitleOnBand = true,
         .rows = {4,
                  createLevelPlate(quest.difficulty, quest.levels[chosen].level,
                                   quest.levels.back().level),
                  6,
                  PopupRow::buttons(
                      {createTab(1, Tab::Missions,
                                 [=, this] { showLevels(quest, chosen, Tab::Missions); }),
                       createTab(2, Tab::Rewards,
                                 [=, this] { showLevels(quest, chosen, Tab::Rewards); }),
                       {.then = inform,
                        .stays = true,
                        .picture = formatText("grandvoyage_btn_tab_mission_%02d_off.png", 3)}}),
                  6, tab == Tab::Rewards ? PopupRow(createRewards(quest)) : PopupRow(addList), 0,
                  addGain, 0},
         .buttons = {{.label = rzresource::common::CHALLENGE_STR,
                      .then = start,
                      .size = RZCommonButton::BUTTON_SMALL},
                     {.label = rzresource::common::CANCEL_STR,
                      .then = [this, areaId = quest.areaId] { showQuests(areaId); },
                      .isBack = true,
                      .size = RZCommonButton::BUTTON_SMALL}}});
}

// Each choice opens the list anew, at the place where it stood.
void VoyagePanels::addLevels(RZPopupWindow& window, const VoyageQuest& quest, size_t chosen,
                             float place) {
    InfoColumn column(VoyageLevelRow::SIZE.width);
    std::vector<VoyageLevelRow*> rows;
    for (size_t i = 0; i < quest.levels.size(); ++i) {
        // Whoever chooses one has those below it, too.
        rows.push_back(VoyageLevelRow::create(quest.levels[i], i == 0 ? VoyageLevelRow::Use::First
                                                               : i <= chosen
                                                                   ? VoyageLevelRow::Use::Chosen
                                                                   : VoyageLevelRow::Use::Offered));
        rows.back()->setAnchorPoint({0.5F, 0.5F});
        column.addNode(rows.back(), 0);
    }
    LTScrollView* const view = UtilityForHelp::addOnGround(window, column.build(), kLevels);
    view->setScrollPerY(place);
    std::vector<ScrolledTaps::Area> taps;
    for (size_t i = 1; i < rows.size(); ++i) {
        taps.push_back({rows[i], [this, quest, view, next = i <= chosen ? i - 1 : i] {
                            m_screen.popups().closing(
                                [this, quest, next, last = view->getScrollPerY()] {
                                    showLevels(quest, next, Tab::Missions, last);
                                })();
                        }});
    }
    ScrolledTaps::addTo(*view, std::move(taps));
}

Node* VoyagePanels::createRewards(const VoyageQuest& quest) const {
    std::vector<RewardGroup> groups;
    for (const VoyageLevel& level : quest.levels) {
        groups.push_back(
            {.band = "grandvoyage_title_mission_reward.png",
             .digits = std::to_string(level.level),
             .gifts = giftsOf(MstVoyageQuestMissionRewardModel::getVoyageQuestMissionRewardModels(
                 quest.questId, level.level)),
             .isReached = level.isCleared});
    }
    return createRewardList(std::move(groups), kLevels, m_screen.popups());
}

// ---- points -------------------------------------------------------------------------------------

void VoyagePanels::showPointRewards() {
    constexpr engine::Size kList{264, 302};
    std::map<int, std::vector<MstVoyagePointRewardModel>> steps;
    for (const auto& reward : MstVoyagePointRewardModel::getVoyagePointRewardModels()) {
        if (UtilityForDateTime::inPeriodTimeStamp(m_openedAt, reward.startAt->timeStamp(),
                                                  reward.endAt->timeStamp())) {
            steps[reward.totalPoints].push_back(reward);
        }
    }
    if (steps.empty()) {
        return;
    }
    const auto points = MstAreaModel::calculateTotalVoyagePoint(MstAreaModel::getVoyageAreaIds());
    std::vector<RewardGroup> groups;
    for (const auto& [total, rewards] : steps) {
        groups.push_back({.condition = "×" + std::to_string(total),
                          .sign = "grandvoyage_icon_wheel.png",
                          .gifts = giftsOf(rewards),
                          .isReached = points.current >= total});
    }
    const auto close = m_screen.popups().closing();
    RZPopupWindow* const window = createWindow(text::VOYAGE_POINT_REWARD_LIST_TITLE, close);
    const engine::Size size = window->getContentSize();
    UtilityForKorvel::addChildAt(window,
                                 createRewardList(std::move(groups), kList, m_screen.popups()),
                                 {size.width / 2, size.height - 50}, {0.5F, 1});
    UtilityForKorvel::addChildAt(window, createTotal(), {size.width / 2, size.height - 20},
                                 {0.5F, 1});
    m_screen.popups().show(window, close);
}
