#include "scenes/world/VoyagePanels.h"

#include <algorithm>
#include <map>

#include "data/character/CharacterDataFactory.h"
#include "data/quest/QuestDataManager.h"
#include "db/models/Rows.h"
#include "db/models/master/voyage/MstVoyagePointRewardModel.h"
#include "db/models/master/voyage/MstVoyageQuestMissionRewardModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/ShownFlags.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/map/QuestInformationLayer.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/reward.h"
#include "text/worldmap.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/reward/RewardGift.h"
#include "ui/reward/RewardGroups.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/voyage/VoyageLevelRow.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using masterdb3::MstQuest;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::worldmap;

namespace {

constexpr float kWidth = 262;
constexpr float kHeight = 262;
constexpr engine::Size kRow{260, 81};

RZLabelTTF* addLabel(Node* parent, const std::string& words, const Point& place,
                     FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_10,
                     const Point& anchor = {0, 0.5F}) {
    RZLabelTTF* const label = RZLabelTTF::createNormalFont(words, pattern);
    label->setAnchorPoint(anchor);
    label->setPosition(place);
    parent->addChild(label);
    return label;
}

Node* createRow() {
    Node* const row = Node::create();
    row->setContentSize(kRow);
    row->setAnchorPoint({0.5F, 0.5F});
    UtilityForKorvel::addChildAt(row, safeCreateForCCSprite("grandvoyage_base_list_common.png"),
                                 {kRow.width / 2, kRow.height / 2});
    return row;
}

// In a window at the row's left; small where his picture hasn't come.
void addBoss(Node* row, int characterId) {
    constexpr Point kInMask{-80, 21};
    if (Node* const figure = CCMask::createFromCorner(
            "grandvoyage_mask_character_quest.png",
            UtilityForCharacter::getCharacterLiteSkillFilename(characterId), kInMask, 1, {0, 0})) {
        UtilityForKorvel::addChildAt(row, figure, {0, 0}, {0, 0});
    } else if (Node* const icon =
                   UtilityForCharacter::createNormalCharacterIconSprite(characterId)) {
        UtilityForKorvel::addChildAt(row, icon, {34, kRow.height / 2});
    }
}

struct QuestRow {
    Node* row;
    Node* button;
};

QuestRow createQuestRow(const VoyageQuest& quest, const std::string& questBefore) {
    constexpr float kText = 66;
    Node* const row = createRow();
    if (quest.bossCharacterId > 0) {
        addBoss(row, static_cast<int>(quest.bossCharacterId));
        const auto data = CharacterDataFactory::createLiteCharacterDataFromMasterData(
            static_cast<int>(quest.bossCharacterId));
        Sprite* const attribute =
            data ? UtilityForCharacter::createCharacterAttributeIcon(data->attribute) : nullptr;
        if (attribute) {
            Sprite* const frame = safeCreateForCCSprite("grandvoyage_frame_boss_attribute.png");
            const engine::Size size = frame->getContentSize();
            UtilityForKorvel::addChildAt(frame, attribute, {size.width / 2, size.height / 2});
            UtilityForKorvel::addChildAt(row, frame, {12, 56}, {0.5F, 0});
        }
    }
    addLabel(row, quest.name, {kText, 66}, FontCodes::FONT_PATTERN_12);
    addLabel(
        row,
        text::VOYAGE_QUEST_LIST_MISSION_COUNT.get() + std::string() + std::to_string(quest.battles),
        {kText, 46});
    addLabel(row, formatText(text::AREA_DIFFICULT_RANGE_OR_MORE.get(), quest.difficulty),
             {kText + 60, 46});
    if (!quest.isOpen) {
        constexpr float kDark = 0.4F;
        UtilityForKorvel::multiplicationColorRecursive(row, kDark);
        UtilityForKorvel::addChildAt(row, safeCreateForCCSprite("lock_unlock_icon.png"),
                                     {kRow.width / 2, kRow.height / 2 + 12});
        addLabel(row,
                 formatText(text::VOYAGE_QUEST_LIST_LOCK_DESCRIPTION.get(), questBefore.c_str()),
                 {kRow.width / 2, 16}, FontCodes::FONT_PATTERN_12, {0.5F, 0.5F});
        return {row, nullptr};
    }
    Sprite* const points = safeCreateForCCSprite("grandvoyage_box_wheel_quest.png");
    UtilityForKorvel::addChildAt(row, points, {kText + 30, 22});
    UtilityForKorvel::addChildAt(points, safeCreateForCCSprite("grandvoyage_icon_wheel.png"),
                                 {9, points->getContentSize().height / 2});
    addLabel(points,
             formatText(text::QUEST_CLEAR_STATUS.get(), quest.getPoints(),
                        static_cast<int>(quest.levels.size())),
             {points->getContentSize().width - 6, points->getContentSize().height / 2},
             FontCodes::FONT_PATTERN_10, {1, 0.5F});
    if (quest.isComplete()) {
        constexpr float kSize = 0.8F;
        Sprite* const mark = safeCreateForCCSprite("worldmap_sub_complete.png");
        mark->setScale(kSize);
        UtilityForKorvel::addChildAt(
            points, mark, {points->getContentSize().width + 4, points->getContentSize().height / 2},
            {0, 0.5F});
    }
    Sprite* const button = safeCreateForCCSprite("grandvoyage_btn_challenge_quest.png");
    UtilityForKorvel::addChildAt(row, button, {kRow.width - 40, 26});
    addLabel(row, "-" + std::to_string(quest.stamina), {kRow.width - 40, 50},
             FontCodes::FONT_PATTERN_10, {0.5F, 0.5F});
    if (quest.tryCount == 0) {
        UtilityForKorvel::addChildAt(row, safeCreateForCCSprite("grandvoyage_badge_new.png"),
                                     {kRow.width - 18, kRow.height - 8});
    }
    return {row, button};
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

// Opens at the first that is still to be reached.
Node* createRewardList(std::vector<RewardGroup> groups, ScreenPopups& popups) {
    const auto next = std::ranges::find(groups, false, &RewardGroup::isReached);
    (next == groups.end() ? groups.back() : *next).isStart = true;
    Node* const list = Node::create();
    list->setContentSize({kRow.width, kHeight});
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
                                           std::move(groups), {0, 0, kRow.width, kHeight}, popups));
    return list;
}

// What clearing the levels up to the chosen one brings.
Node* createGain(const VoyageQuest& quest, size_t chosen) {
    const int points = quest.getPointsUpTo(chosen);
    if (points <= 0) {
        return quest.isComplete() ? safeCreateForCCSprite("grandvoyage_badge_complete_wheel.png")
                                  : nullptr;
    }
    Sprite* const badge = safeCreateForCCSprite("grandvoyage_badge_get_wheel.png");
    const engine::Size size = badge->getContentSize();
    addLabel(badge, "+" + std::to_string(points), {size.width / 2, size.height / 2},
             FontCodes::FONT_PATTERN_10, {0.5F, 0.5F});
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
    Sprite* const box = safeCreateForCCSprite("grandvoyage_box_wheel_total.png");
    const engine::Size size = box->getContentSize();
    const auto points = MstAreaModel::calculateTotalVoyagePoint(MstAreaModel::getVoyageAreaIds());
    if (auto* const sum = RZLabelAtlas::create(formatText("%d/%d", points.current, points.max),
                                               RZLabelAtlas::FONT_TYPE_NUMBER_16)) {
        UtilityForKorvel::addChildAt(box, sum, {size.width - kEdge, size.height / 2}, {1, 0.5F});
    }
    UtilityForKorvel::addChildAt(&frame, box, {kEdge + size.width / 2, kHeight});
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
        addLabel(panel, formatText(text::AREA_DIFFICULT_RANGE_OR_MORE.get(), area->difficulty),
                 {size.width * 2 / 3, 18}, FontCodes::FONT_PATTERN_10, {0.5F, 0.5F});
    }
    return panel;
}

// ---- the island's quests ------------------------------------------------------------------------

void VoyagePanels::showQuests(int areaId) {
    const std::optional<VoyageArea> area = VoyageArea::load(areaId, m_openedAt);
    if (!area) {
        return;
    }
    InfoColumn column(kWidth);
    std::vector<ScrolledTaps::Area> taps;
    std::string before;
    for (const VoyageQuest& quest : area->quests) {
        const auto [row, button] = createQuestRow(quest, before);
        column.addNode(row, 4);
        if (quest.isOpen) {
            taps.push_back({button, m_screen.popups().closing([this, areaId, id = quest.questId] {
                                showMissions(areaId, id);
                            })});
        }
        before = quest.name;
    }
    m_screen.popups().show(
        {.title = area->name,
         .rows = {8, PopupRow::scrolled(column.build(), kHeight, std::move(taps))},
         .width = 300,
         .buttons = {Popup::close([this] { m_fought = {}; })}});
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
        return PopupButton{.then = std::move(open),
                           .when = [isOn] { return !isOn; },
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
    const int level = quest.levels[chosen].level;
    m_screen.popups().show(
        {.title = quest.name,
         .rows = {4,
                  formatText(text::AREA_DIFFICULT_RANGE_OR_MORE.get(), quest.difficulty) +
                      formatText("   <col=%d>Lv. %d/%d",
                                 static_cast<int>(VoyageLevelRow::colorOf(level)), level,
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
                  6, tab == Tab::Rewards ? PopupRow(createRewards(quest)) : PopupRow(addList), 4,
                  createGain(quest, chosen), 6},
         .width = 300,
         .buttons = {{rzresource::common::CHALLENGE_STR, start},
                     {.label = rzresource::common::CANCEL_STR,
                      .then = [this, areaId = quest.areaId] { showQuests(areaId); },
                      .isBack = true}}});
}

// Each choice opens the list anew, at the place where it stood.
void VoyagePanels::addLevels(RZPopupWindow& window, const VoyageQuest& quest, size_t chosen,
                             float place) {
    InfoColumn column(kWidth);
    std::vector<VoyageLevelRow*> rows;
    for (size_t i = 0; i < quest.levels.size(); ++i) {
        // Whoever chooses one has those below it, too.
        rows.push_back(VoyageLevelRow::create(quest.levels[i], i == 0 ? VoyageLevelRow::Use::First
                                                               : i <= chosen
                                                                   ? VoyageLevelRow::Use::Chosen
                                                                   : VoyageLevelRow::Use::Offered));
        rows.back()->setAnchorPoint({0.5F, 0.5F});
        column.addNode(rows.back(), 2);
    }
    LTScrollView* const view = window.buildScrollView(column.build(), kHeight);
    window.addChild(view);
    UtilityForList::addVerticalScrollBar(&window, view);
    window.addHeight(static_cast<int>(view->getContentSize().height));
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
            {.condition =
                 formatText("<col=%d>Lv.%d", static_cast<int>(VoyageLevelRow::colorOf(level.level)),
                            level.level),
             .gifts = giftsOf(MstVoyageQuestMissionRewardModel::getVoyageQuestMissionRewardModels(
                 quest.questId, level.level)),
             .isReached = level.isCleared});
    }
    return createRewardList(std::move(groups), m_screen.popups());
}

// ---- points -------------------------------------------------------------------------------------

void VoyagePanels::showPointRewards() {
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
    m_screen.popups().show(
        {.title = text::VOYAGE_POINT_REWARD_LIST_TITLE,
         .rows = {4, formatText(text::QUEST_CLEAR_STATUS.get(), points.current, points.max), 8,
                  createRewardList(std::move(groups), m_screen.popups())},
         .width = 300,
         .buttons = {Popup::close()}});
}
