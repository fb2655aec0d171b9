/*
 * Builds the voyage parts of the sea screen: a header and point totals that stay on it, and popups
 * for an island's quests, one quest's levels and the point rewards. A tap on a row of showQuests
 * leads to showMissions and on to showLevels, whose challenge button hands quest, area and level
 * to m_start, while its cancel button returns to showQuests. Each popup looks up its data afresh,
 * judging the season by the fixed m_openedAt. Between them m_fought carries the level fought last,
 * until the quest list is closed.
 */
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
#include "scenes/world/VoyageLevels.h"
#include "scenes/world/VoyageQuestRow.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/reward.h"
#include "text/worldmap.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/PictureWindow.h"
#include "ui/popup/Popup.h"
#include "ui/reward/RewardGift.h"
#include "ui/reward/RewardGroups.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using masterdb3::MstQuest;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::worldmap;

namespace {

// Quest rows and reward rows share this size. VoyageQuestRow::create gives its node the same 260
// by 81 from a constant of its own, so the two must change together.
constexpr engine::Size kRow{260, 81};

// All points that there are, and how many of them the player has.
Node* createTotal() {
    Sprite* const box = safeCreateForCCSprite("grandvoyage_box_wheel_total.png");
    const engine::Size size = box->getContentSize();
    // Sums over the ids of all voyage areas, where createSummary passes the id of just one.
    const auto points = MstAreaModel::calculateTotalVoyagePoint(MstAreaModel::getVoyageAreaIds());
    addNumber(*box, formatText("%d/%d", points.current, points.max),
              RZLabelAtlas::FONT_TYPE_NUMBER_16, {size.width - 8, size.height / 2}, {1, 0.5F});
    return box;
}

// On which the island's quests and the points' rewards lie.
RZPopupWindow* createWindow(const std::string& title, const std::function<void()>& close) {
    constexpr engine::Size kSize{300, 400};
    // The window is only built here. Both callers fill it first and then pass it to show() with
    // the same closure that its button got.
    RZPopupWindow* const window =
        createPictureWindow("grandvoyage_base_window.png", kSize, ScreenPopups::BUTTON_PRIORITY);
    window->addHeight(8);
    window->addButton(rzresource::common::CLOSE, close, Node::kNoTag, RZCommonButton::BUTTON_SMALL);
    const engine::Size size = window->getContentSize();
    UtilityForKorvel::addChildAt(window, UtilityForHelp::createListTitle(title),
                                 {size.width / 2, size.height});
    return window;
}

// Serves both kinds of reward rows, those of a quest's level and those of the point steps. The
// gifts keep the order of the rewards, one for each.
template <class Reward>
std::vector<RewardGroup::Gift> giftsOf(const std::vector<Reward>& rewards) {
    std::vector<RewardGroup::Gift> gifts;
    for (const Reward& reward : rewards) {
        RewardGroup::Gift gift = getRewardGift(reward);
        // The amount is appended only to a description that has words, so an empty one stays empty
        // instead of turning into a bare number.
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
    // Needs at least one group, since back() has nothing to return on an empty vector;
    // showMissions and showPointRewards both return early to ensure it. With reached flags true,
    // true, false the third group becomes the start; when all are reached, the last one does.
    const auto next = std::ranges::find(groups, false, &RewardGroup::isReached);
    (next == groups.end() ? groups.back() : *next).isStart = true;
    Node* const list = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    // Makes the anchor count in placing the ground, which showPointRewards needs when it hangs the
    // list by the middle of its top edge.
    list->setAnchorIgnored(false);
    // The rows take kRow.width, not the width of the ground. In the point rewards the ground is
    // 264 wide and the rows 260, which leaves a black strip of 4 at the right.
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

}  // namespace

// ---- around the sea -----------------------------------------------------------------------------

std::function<void()> VoyagePanels::atRest(void (VoyagePanels::*action)()) {
    // Whether the screen is at rest is asked at each tap, not when the button is made. A refused
    // tap makes no sound either. The closure keeps a bare this, so the panels have to outlive the
    // buttons that hold it.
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
    // The logo is anchored at its lower left, so its height is taken off to keep its top at 480.
    // With a logo 100 high the corner is (-16, 380), and the help button, placed from the same
    // corner, lands at (160, 456).
    const Point corner = kTop - Point{0, logo->getContentSize().height};
    UtilityForKorvel::addChildAt(m_screen.getBaseLayer(), logo, corner, {0, 0});
    RZSSPlayer* const badge =
        UtilityForLayout::safeCreateForSSPlayer("world_map_grandvoyage_btn.ssd");
    badge->setLoop(1);
    UtilityForKorvel::addChildAt(logo, badge, kBadge);
    addPictureButton(*m_screen.getBaseLayer(), "common_help_btn_simple.png", corner + kHelp, 1,
                     atRest(&VoyagePanels::showHelp));
}

void VoyagePanels::addPoints() {
    constexpr float kHeight = 80;
    constexpr float kEdge = 8;
    // The total and the reward button share one height and keep 8 from the window's left and right
    // edges. Each is anchored at its outer side, so wider contents grow inwards.
    Node& frame = *m_screen.getCommonMenu()->getFooter().showVoyageFooter();
    addPictureButton(frame, "grandvoyage_btn_reward.png",
                     {UtilityForKorvel::getWinSize().width - kEdge, kHeight}, 1,
                     atRest(&VoyagePanels::showPointRewards), TouchPriority::LIST, {1, 0.5F});
    UtilityForKorvel::addChildAt(&frame, createTotal(), {kEdge, kHeight}, {0, 0.5F});
}

void VoyagePanels::showHelp() {
    // The flag is updated by the callback handed over, not by opening the help itself.
    showHelpPictures(m_screen, {"grandvoyage_help.png"}, 240,
                     [] { ShownFlags::updateShowedVoyageHelpFlag(); });
}

std::vector<int64_t> VoyagePanels::findBosses() {
    // The test for an id above 0 is the one VoyageQuestRow::create uses before it draws a boss.
    // Being static, this has no m_openedAt to go by and takes enabled quests of all voyage areas
    // without asking for the season.
    return findRows<MstQuest>(MstQuest::AreaId.in(MstAreaModel::getVoyageAreaIds()) &&
                              MstQuest::Enable == 1 && MstQuest::BossCharacterId > 0)
        .all(&MstQuest::bossCharacterId);
}

// ---- the islands --------------------------------------------------------------------------------

Node* VoyagePanels::createSummary(int areaId) const {
    const std::optional<VoyageArea> area = VoyageArea::load(areaId, m_openedAt);
    // An area that loads but has no quests gives null as well, so callers have to expect null for
    // both cases.
    if (!area || area->quests.empty()) {
        return nullptr;
    }
    Sprite* const panel = safeCreateForCCSprite("grandvoyage_base_info_area.png");
    const engine::Size size = panel->getContentSize();
    const auto points = MstAreaModel::calculateTotalVoyagePoint({areaId});
    RZLabelAtlas* const label =
        RZLabelAtlas::create(formatText(text::QUEST_CLEAR_STATUS.get(), points.current, points.max),
                             RZLabelAtlas::FONT_TYPE_NUMBER_16);
    UtilityForKorvel::addChildAt(panel, label, {size.width / 2 + 38, size.height - 12}, {1, 0.5F});
    // A difficulty of 0 leaves the line out.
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
    // Name of the quest one row up, which a locked row shows as the one to clear. The first row
    // gets an empty string; with quests A and B, the row of B gets A. It must be set after the row
    // is made, or each row would name itself.
    std::string before;
    for (const VoyageQuest& quest : area->quests) {
        const auto [row, button] = VoyageQuestRow::create(quest, before);
        column.addNode(row, 0);
        // Locked rows come back without a button, and so get no tap area.
        if (button) {
            // The quest's id is copied because area is gone by the time of the tap. This closure
            // leaves m_fought alone, unlike the one that closes the list.
            taps.push_back({button, m_screen.popups().closing([this, areaId, id = quest.questId] {
                                showMissions(areaId, id);
                            })});
        }
        before = quest.name;
    }
    // Forgets the fought level, so the next visit opens each quest at its next level again.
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
    // Points into area, which therefore has to stay alive to the end of this method. showLevels
    // copies the quest into its closures for the same reason.
    const VoyageQuest* const quest = area ? area->find(questId) : nullptr;
    if (!quest || quest->levels.empty()) {
        return;
    }
    // A tap in the quest list passes no level, and the 0 then keeps what an earlier battle left in
    // m_fought.
    if (level > 0) {
        m_fought = {questId, level};
    }
    // After level 3 of quest 7, with levels 1 to 5, opening quest 7 finds index 2. Another quest
    // searches for level 0 and, finding none, falls back to getNextLevel(), as does a fought level
    // that is no longer in the list.
    const auto fought = std::ranges::find(
        quest->levels, m_fought.questId == questId ? m_fought.level : 0, &VoyageLevel::level);
    showLevels(*quest, fought == quest->levels.end()
                           ? quest->getNextLevel()
                           : static_cast<size_t>(fought - quest->levels.begin()));
}

void VoyagePanels::showLevels(const VoyageQuest& quest, size_t chosen) {
    // Takes its own copy of the quest, since the popup calls it after showLevels has returned.
    const auto inform = [this, quest] {
        m_screen.popups().add(QuestInformationLayer::create(
            m_screen, QuestDataManager::getQuestInfo(quest.areaId, quest.questId), {},
            ScreenPopups::BUTTON_PRIORITY - 1));
    };
    // The reference is shared with the closure below, which keeps the node alive for as long as
    // the button may ask it for the level.
    const engine::Ref levels = VoyageLevels::create(
        quest, chosen,
        {.createRewards = [this, quest] { return createRewards(quest); }, .inform = inform});
    // Reads the level when the button is pressed. The argument chosen is only the level at
    // opening, and the player may have picked another since.
    const auto start = [this, quest, levels] {
        m_start({.questId = quest.questId,
                 .areaId = quest.areaId,
                 .voyageQuestMissionLevel = levels->getLevel()});
    };
    // Cancel opens the quest list anew without clearing m_fought, so a return to the fought quest
    // still finds its level.
    m_screen.popups().show(
        {.title = quest.name,
         .isTitleOnBand = true,
         .rows = {4, PopupRow(levels), 0},
         .buttons = {{.label = rzresource::common::CHALLENGE_STR,
                      .then = start,
                      .size = RZCommonButton::BUTTON_SMALL},
                     {.label = rzresource::common::CANCEL_STR,
                      .then = [this, areaId = quest.areaId] { showQuests(areaId); },
                      .isBack = true,
                      .size = RZCommonButton::BUTTON_SMALL}}});
}

Node* VoyagePanels::createRewards(const VoyageQuest& quest) const {
    // One group for each level, in the order of the levels, with the level's number as its digits.
    // The list takes the size of VoyageLevels::LIST because it is shown within that node.
    std::vector<RewardGroup> groups;
    for (const VoyageLevel& level : quest.levels) {
        groups.push_back(
            {.band = "grandvoyage_title_mission_reward.png",
             .digits = std::to_string(level.level),
             .gifts = giftsOf(MstVoyageQuestMissionRewardModel::getVoyageQuestMissionRewardModels(
                 quest.questId, level.level)),
             .isReached = level.isCleared});
    }
    return createRewardList(std::move(groups), VoyageLevels::LIST, m_screen.popups());
}

// ---- points -------------------------------------------------------------------------------------

void VoyagePanels::showPointRewards() {
    constexpr engine::Size kList{264, 302};
    // The map sorts the steps by points, so the first unreached group in createRewardList is also
    // the nearest. Rewards for the same total share a group: totals 10, 5, 10 give a group for 5
    // with one gift and one for 10 with two.
    std::map<int, std::vector<MstVoyagePointRewardModel>> steps;
    for (const auto& reward : MstVoyagePointRewardModel::getVoyagePointRewardModels()) {
        if (UtilityForDateTime::inPeriodTimeStamp(m_openedAt, reward.startAt->timeStamp(),
                                                  reward.endAt->timeStamp())) {
            steps[reward.totalPoints].push_back(reward);
        }
    }
    // Opens nothing when no reward is in season, and keeps an empty vector from createRewardList.
    if (steps.empty()) {
        return;
    }
    const auto points = MstAreaModel::calculateTotalVoyagePoint(MstAreaModel::getVoyageAreaIds());
    std::vector<RewardGroup> groups;
    for (const auto& [total, rewards] : steps) {
        // Meeting the total exactly is enough. With 7 points the step of 5 is reached and the step
        // of 10 becomes the start of the list.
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
