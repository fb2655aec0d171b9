/*
 * Builds one row for a voyage level: plate, wheel, level number, up to three lines of description
 * and, depending on the use, a button. Everything is made once in init, and the use settles the
 * plate, the darkening and the button. The row does not handle touches here; it hands out the
 * button through getButton.
 */
#include "ui/voyage/VoyageLevelRow.h"

#include <algorithm>
#include <sstream>

#include "data/voyage/VoyageArea.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/world_map_voyage.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using UtilityForLayout::safeCreateForCCSprite;

FontCodes::FONT_COLOR VoyageLevelRow::colorOf(int level) {
    // Ordered from mild to severe. The level is clamped to the table: 0 and below are white, 3 is
    // orange, 5 and above are purple.
    constexpr FontCodes::FONT_COLOR kColors[] = {
        FontCodes::FONT_COLOR_WHITE,  FontCodes::FONT_COLOR_GREEN, FontCodes::FONT_COLOR_YELLOW,
        FontCodes::FONT_COLOR_ORANGE, FontCodes::FONT_COLOR_RED,   FontCodes::FONT_COLOR_PURPLE};
    return kColors[std::clamp(level, 0, static_cast<int>(std::size(kColors)) - 1)];
}

VoyageLevelRow* VoyageLevelRow::create(const VoyageLevel& level, Use use) {
    return engine::make<VoyageLevelRow>(level, use);
}

bool VoyageLevelRow::init(const VoyageLevel& level, Use use) {
    setContentSize(SIZE);
    const engine::Point middle{SIZE.width / 2, SIZE.height / 2};
    UtilityForKorvel::addChildAt(
        this,
        safeCreateForCCSprite(use == Use::Result ? "grandvoyage_base_list_mission_s.png"
                                                 : "grandvoyage_base_list_mission_l.png"),
        middle);
    UtilityForKorvel::addChildAt(
        this,
        safeCreateForCCSprite(level.isCleared ? "grandvoyage_frame_wheel_on.png"
                                              : "grandvoyage_frame_wheel.png"),
        {20, middle.y});
    // The number may be missing, so it is coloured only if it was made.
    if (RZLabelAtlas* const digits =
            addNumber(*this, std::to_string(level.level), RZLabelAtlas::FONT_TYPE_NUMBER_14,
                      {72, SIZE.height - 10}, {1, 0.5F})) {
        digits->setColor(RZLabelTTF::getColorFromPattern(colorOf(level.level)));
    }
    constexpr float kFirstLine = 29;
    constexpr float kLine = 12;
    constexpr int kLines = 3;
    std::istringstream lines(level.description);
    std::string line;
    // The lines stand at heights 29, 17 and 5. A fourth is dropped, and an empty description adds
    // none.
    for (int i = 0; i < kLines && std::getline(lines, line); ++i) {
        RZSlideText* const text = RZSlideText::create(
            line, rzlayout::world_map_voyage::QUEST_MISSION_LIST_ITEM_DESCRIPTION);
        text->setAnchorPoint({0, 0});
        text->setPosition({42, kFirstLine - kLine * static_cast<float>(i)});
        text->startInnerScheduler();
        addChild(text);
    }
    // An offered row is darkened after its plate, wheel and texts are in place but before the
    // button is added, so the button keeps its full brightness. Parts added further up are dimmed
    // with the rest.
    if (use == Use::Offered) {
        constexpr float kDark = 0.5F;
        UtilityForKorvel::multiplicationColorRecursive(this, kDark);
    }
    // First and Result get no button, so m_button stays null for them and getButton() has to be
    // checked.
    if (use == Use::Chosen || use == Use::Offered) {
        const bool isChosen = use == Use::Chosen;
        if (isChosen) {
            // A chosen row hangs on the one above.
            UtilityForKorvel::addChildAt(this,
                                         safeCreateForCCSprite("grandvoyage_connecter_mission.png"),
                                         {middle.x, SIZE.height});
        }
        // The pointer is kept for getButton(); the row holds the sprite as its child.
        m_button = safeCreateForCCSprite(isChosen ? "grandvoyage_btn_deselect_mission.png"
                                                  : "grandvoyage_btn_select_mission.png");
        UtilityForKorvel::addChildAt(this, m_button, {SIZE.width - 24, middle.y});
    }
    return true;
}
