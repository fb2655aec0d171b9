/*
 * Fills a popup with the territories in force, a help text and a title, and closes it again. The
 * constructor does the building: createGrid lays out an entry for each territory, addDescription
 * picks the form of the text, and the window is sized and placed only when its parts are in. The
 * button leads to goBack, which gives the menu's answer once.
 */
#include "battle/signs/TerritoryMenu.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/signs/TerritorySign.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "sound/SoundManager.h"
#include "text/character_detail.h"
#include "text/quest.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

constexpr float kTerritoryWidth = 250;
// The window's middle, and its lower end.
constexpr engine::Point kPlace{163, 60};
constexpr int kTerritoryColumns = 2;
constexpr engine::Size kEntry{110, 26};

// The middle is that of the whole entry, in the grid's coordinates.
void addEntry(engine::Node& grid, const Territory& territory, const engine::Point& middle) {
    addPicture(grid, "common_skillhelp2_icon_base.png", middle, 0);
    addPicture(grid, pictureOf(territory), middle - engine::Point{30, 0}, 1);
    auto* turns = RZLabelTTF::createNormalFont(
        formatText(rzresource::character_detail::SKILL_STEP_TURN.get(), territory.turn),
        FontCodes::FONT_PATTERN_10);
    turns->setPosition(middle + engine::Point{14, 0});
    grid.addChild(turns, 1);
}

// Those that end first stand first, in two columns.
engine::Node* createGrid(std::vector<Territory> ground) {
    // Sorts its own copy, so the battle's list keeps its order; entries with equal turns stay as
    // they were.
    std::ranges::stable_sort(ground, {}, &Territory::turn);
    // Rounds up: 5 territories give (5 + 2 - 1) / 2 = 3 rows, the last one half full.
    const auto rows =
        static_cast<float>((ground.size() + kTerritoryColumns - 1) / kTerritoryColumns);
    auto* grid = engine::Node::create();
    grid->setContentSize({kEntry.width * kTerritoryColumns, kEntry.height * rows});
    for (size_t i = 0; i < ground.size(); ++i) {
        const auto column = static_cast<float>(i % kTerritoryColumns);
        const auto row = static_cast<float>(i / kTerritoryColumns);
        // Heights count from the bottom, so row 0 must come out highest: with 3 rows it lies at 26
        // * 2.5 = 65 and row 2 at 13.
        addEntry(*grid, ground[i],
                 {kEntry.width * (column + 0.5f), kEntry.height * (rows - row - 0.5f)});
    }
    return grid;
}

// In the middle if it fits into one line.
void addDescription(RZPopupWindow& popup, const std::string& text) {
    constexpr float kMargin = 25;
    constexpr float kSize = 10;
    // The limit is 250 - 25 = 225, so a length of 22 still makes a label and 23 a text area.
    if (UtilityForKorvel::getUTF8StrLenSingleByte(text) * kSize <= kTerritoryWidth - kMargin) {
        popup.addLabel(text, FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_10);
    } else {
        popup.addTextAreaLeft(text, FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_10);
    }
}

}  // namespace

TerritoryMenu::TerritoryMenu(BattleRun& run)
    : BattleMenu(run),
      m_popup(RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY,
                                                {kTerritoryWidth, 0})) {
    using namespace rzresource::quest;
    m_popup->addButton(OK, [this] { goBack(); });
    m_popup->addHeight(RZPopupWindow::MARGIN);
    m_popup->addItem(createGrid(run.battle->field.territories));
    m_popup->addHeight(RZPopupWindow::MARGIN / 2);
    m_popup->addItem(UtilityForLayout::safeCreateForCCSprite("common_line_rope_l.png"));
    m_popup->addHeight(RZPopupWindow::MARGIN / 2);
    addDescription(*m_popup, QUEST_TERRITORY_HELP_INFO_DESCRIPTION);
    m_popup->addHeight(RZPopupWindow::MARGIN / 2);
    m_popup->addItem(UtilityForLayout::safeCreateForCCSprite("common_line_rope_l.png"));
    m_popup->addHeight(RZPopupWindow::MARGIN / 2);
    m_popup->addLabel(QUEST_TERRITORY_HELP_INFO_TITLE, FontCodes::FONT_COLOR_NORMAL,
                      FontCodes::FONT_PATTERN_10);
    m_popup->addHeight(RZPopupWindow::MARGIN / 2);
    m_popup->addItem(UtilityForLayout::safeCreateForCCSprite("common_line_rope_l.png"));
    m_popup->resizeHeight();
    // The popup was made with height 0, so its height is read only after resizeHeight(). Half of
    // it is added to keep the lower end at 60: a window 200 high gets its middle at 160.
    m_popup->setPosition(kPlace + engine::Point{0, m_popup->getContentSize().height / 2});
    SoundManager::playTapSE();
    m_node->addChild(m_popup);
    UIAnimation::showPopup(m_popup);
}

void TerritoryMenu::goBack() {
    // A second call, such as another tap while the popup closes, must not answer again.
    if (!hasAnswered()) {
        UIAnimation::closePopup(m_popup);
        answer({});
    }
}

}  // namespace Quest
