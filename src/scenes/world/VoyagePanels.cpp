#include "scenes/world/VoyagePanels.h"

#include <algorithm>
#include <map>

#include "data/character/CharacterDataFactory.h"
#include "data/quest/QuestDataManager.h"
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
#include "ui/popup/HelpPopups.h"
#include "ui/popup/Popup.h"
#include "ui/reward/RewardGroups.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/RewardContent.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/voyage/VoyageLevelRow.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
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

struct QuestRow {
    Node* row;
    Node* button;
};

QuestRow createQuestRow(const VoyageQuest& quest, const std::string& questBefore) {
    constexpr float kText = 66;
    Node* const row = createRow();
    if (quest.bossCharacterId > 0) {
        if (Node* const boss = UtilityForCharacter::createNormalCharacterIconSprite(
                static_cast<int>(quest.bossCharacterId))) {
            UtilityForKorvel::addChildAt(row, boss, {34, kRow.height / 2});
        }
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
RewardContent contentOf(const Reward& reward) {
    return {.type = reward.contentType,
            .id = reward.contentId,
            .quantity = reward.quantity,
            .image = reward.thumbnailImageFileName};
}

template <class Reward>
Node* createRewardRow(const std::string& title, FontCodes::FONT_COLOR titleColor,
                      const std::vector<Reward>& rewards, bool isTaken) {
    constexpr size_t kMost = 4;
    constexpr float kIcon = 46;
    Node* const row = createRow();
    addLabel(row, title, {10, kRow.height - 12}, FontCodes::FONT_PATTERN_12)->setColor(titleColor);
    size_t shown = 0;
    for (const Reward& reward : rewards) {
        const std::string file = contentOf(reward).getIconFilename();
        if (file.empty() || shown == kMost) {
            continue;
        }
        Sprite* const icon = safeCreateForCCSprite(file);
        const engine::Size size = icon->getContentSize();
        icon->setScale(std::min(1.0F, kIcon / std::max(size.height, 1.0F)));
        const float x = 40 + 58 * static_cast<float>(shown++);
        UtilityForKorvel::addChildAt(row, icon, {x, 32});
        addLabel(row, "x" + std::to_string(reward.quantity), {x + 24, 12},
                 FontCodes::FONT_PATTERN_10, {1, 0.5F});
    }
    if (rewards.size() > kMost) {
        UtilityForKorvel::addChildAt(row,
                                     safeCreateForCCSprite("grandvoyage_btn_detail_reward.png"),
                                     {kRow.width - 14, kRow.height - 14});
    }
    if (isTaken) {
        UtilityForKorvel::addChildAt(row, safeCreateForCCSprite("grandvoyage_cover_get_reward.png"),
                                     {kRow.width / 2, kRow.height / 2});
    }
    return row;
}

LTScrollView* addList(RZPopupWindow* window, const InfoColumn& column) {
    InfoColumn rows = column;
    LTScrollView* const view = window->buildScrollView(rows.build(), kHeight);
    window->addChild(view);
    UtilityForList::addVerticalScrollBar(window, view);
    window->addHeight(static_cast<int>(view->getContentSize().height) + 8);
    return view;
}

void scrollTo(LTScrollView& view, size_t row, size_t count) {
    if (count > 1) {
        view.setScrollPerY(1 - static_cast<float>(std::min(row, count - 1)) /
                                   static_cast<float>(count - 1));
    }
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
    constexpr Point kLogo{132, 395};
    constexpr Point kBadge{104, 134};
    constexpr Point kHelp{218, 410};
    Sprite* const logo = safeCreateForCCSprite("grandvoyage_top_logo.png");
    UtilityForKorvel::addChildAt(m_screen.getBaseLayer(), logo, kLogo);
    UtilityForKorvel::addChildAt(
        logo, UtilityForLayout::safeCreateForSSPlayer("world_map_grandvoyage_btn.ssd"), kBadge);
    addPictureButton(*m_screen.getBaseLayer(), "common_help_btn_simple.png", kHelp, 1,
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
    const auto close = m_screen.popups().closing([] { ShownFlags::updateShowedVoyageHelpFlag(); });
    m_screen.popups().show(UtilityForPopup::createVirticalScrollHelpPopup(
                               {"grandvoyage_help.png"}, close, ScreenPopups::BUTTON_PRIORITY, 240),
                           close);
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

// All that a row gives; then the list again.
template <class Reward>
std::function<void()> VoyagePanels::showDetails(const std::vector<Reward>& rewards,
                                                std::function<void()> back) {
    RewardGroup group;
    for (const Reward& reward : rewards) {
        const RewardContent content = contentOf(reward);
        std::string text = reward.description;
        if (!text.empty()) {
            text += formatText(rzresource::reward::REWARD_DETAIL_POPUP_AMOUNT_FORMAT.get(),
                               content.quantity);
        }
        group.gifts.push_back({content, text});
    }
    return m_screen.popups().closing([this, group, back = std::move(back)] {
        m_screen.popups().show(createRewardDetails(group, back));
    });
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

void VoyagePanels::showLevels(const VoyageQuest& quest, size_t chosen, Tab tab) {
    ScreenPopups& popups = m_screen.popups();
    const auto back = popups.closing([this, areaId = quest.areaId] { showQuests(areaId); });
    const auto start = popups.closing([this, quest, chosen] {
        m_start({.questId = quest.questId,
                 .areaId = quest.areaId,
                 .voyageQuestMissionLevel = quest.levels[chosen].level});
    });
    RZPopupWindow* const window =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {300, 0});
    window->addTwoButton(rzresource::common::CHALLENGE_STR, start, rzresource::common::CANCEL_STR,
                         back);
    window->addHeight(6);
    // What clearing the chosen level brings.
    if (const int points = quest.getPointsUpTo(chosen); points > 0 || quest.isComplete()) {
        Sprite* const badge =
            safeCreateForCCSprite(points > 0 ? "grandvoyage_badge_get_wheel.png"
                                             : "grandvoyage_badge_complete_wheel.png");
        if (points > 0) {
            const engine::Size size = badge->getContentSize();
            addLabel(badge, "+" + std::to_string(points), {size.width / 2, size.height / 2},
                     FontCodes::FONT_PATTERN_10, {0.5F, 0.5F});
        }
        window->addItem(badge);
        window->addHeight(4);
    }

    InfoColumn column(kWidth);
    std::vector<ScrolledTaps::Area> taps;
    const auto showAgain = [this, quest](size_t level, Tab next) {
        return m_screen.popups().closing([=, this] { showLevels(quest, level, next); });
    };
    for (size_t i = 0; i < quest.levels.size(); ++i) {
        const VoyageLevel& level = quest.levels[i];
        if (tab == Tab::Rewards) {
            const auto rewards =
                MstVoyageQuestMissionRewardModel::getVoyageQuestMissionRewardModels(quest.questId,
                                                                                    level.level);
            Node* const row =
                createRewardRow("Lv." + std::to_string(level.level),
                                VoyageLevelRow::colorOf(level.level), rewards, level.isCleared);
            column.addNode(row, 4);
            taps.push_back({row, showDetails(rewards, [this, quest, chosen] {
                                showLevels(quest, chosen, Tab::Rewards);
                            })});
            continue;
        }
        // Whoever chooses one has those below it, too; the first is always among them.
        const bool isChosen = i <= chosen;
        VoyageLevelRow* const row =
            VoyageLevelRow::create(level, i == 0     ? VoyageLevelRow::Use::Result
                                          : isChosen ? VoyageLevelRow::Use::Chosen
                                                     : VoyageLevelRow::Use::Offered);
        row->setAnchorPoint({0.5F, 0.5F});
        column.addNode(row, 2);
        if (i > 0) {
            taps.push_back({row, showAgain(isChosen ? i - 1 : i, tab)});
        }
    }
    LTScrollView* const view = addList(window, column);
    ScrolledTaps::addTo(*view, std::move(taps));
    if (tab == Tab::Rewards) {
        scrollTo(*view, quest.getNextLevel(), quest.levels.size());
    }

    const auto createTab = [&](int number, bool isOn, const std::function<void()>& open) {
        return RZPopupWindow::createButton(
            {.isEnabled = !isOn,
             .imageFile = formatText(isOn ? "grandvoyage_btn_tab_mission_%02d.png"
                                          : "grandvoyage_btn_tab_mission_%02d_off.png",
                                     number)},
            open);
    };
    const auto inform = [this, quest] {
        SoundManager::playTapSE();
        m_screen.popups().add(QuestInformationLayer::create(
            m_screen, QuestDataManager::getQuestInfo(quest.areaId, quest.questId), {},
            ScreenPopups::BUTTON_PRIORITY - 1));
    };
    window->addThreeButtons({createTab(1, tab == Tab::Missions, showAgain(chosen, Tab::Missions)),
                             createTab(2, tab == Tab::Rewards, showAgain(chosen, Tab::Rewards)),
                             createTab(3, false, inform)});
    window->addHeight(6);
    const int level = quest.levels[chosen].level;
    window->addColorLabel(formatText(text::AREA_DIFFICULT_RANGE_OR_MORE.get(), quest.difficulty) +
                          formatText("   <col=%d>Lv. %d/%d",
                                     static_cast<int>(VoyageLevelRow::colorOf(level)), level,
                                     quest.levels.back().level));
    window->addHeight(4);
    window->addTitle(quest.name);
    window->resizeHeight();
    popups.show(window, back);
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
    const auto close = m_screen.popups().closing();
    RZPopupWindow* const window =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {300, 0});
    window->addCloseButton(close);
    window->addHeight(8);
    InfoColumn column(kWidth);
    std::vector<ScrolledTaps::Area> taps;
    for (const auto& [total, rewards] : steps) {
        Node* const row = createRewardRow(
            formatText(text::QUEST_CLEAR_STATUS.get(), std::min(points.current, total), total),
            FontCodes::FONT_COLOR_WHITE, rewards, points.current >= total);
        column.addNode(row, 4);
        taps.push_back({row, showDetails(rewards, [this] { showPointRewards(); })});
    }
    LTScrollView* const view = addList(window, column);
    ScrolledTaps::addTo(*view, std::move(taps));
    // The next goal first.
    const auto reached = std::ranges::count_if(
        steps, [&](const auto& step) { return points.current >= step.first; });
    scrollTo(*view, static_cast<size_t>(reached), steps.size());
    window->addLabel(formatText(text::QUEST_CLEAR_STATUS.get(), points.current, points.max));
    window->addHeight(4);
    window->addTitle(text::VOYAGE_POINT_REWARD_LIST_TITLE);
    window->resizeHeight();
    m_screen.popups().show(window, close);
}
