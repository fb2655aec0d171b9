/*
 * Draws one combination of characters as a row: its members with their costs, its names, the total
 * cost and its effect. Everything is placed by layouts relative to one origin, the point of the
 * background. How a member looks depends on whether the player has him, once had him or never did,
 * and on request those in the crew are marked.
 */
#include "scenes/deck/CombinationRow.h"

#include <algorithm>

#include "data/character/CooperationSearch.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewParts.h"
#include "text/combination.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/combination.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::combination;
using engine::Point;
namespace text = rzresource::combination;

namespace {

// The layouts for one member's slot. They are references, so the layouts themselves must live as
// long as the table.
struct Place {
    const rzlayout::Layout& icon;
    const rzlayout::Layout& costFrame;
    const rzlayout::Layout& cost;
    const rzlayout::Layout& blackNumber;
    const rzlayout::Layout& whiteNumber;
};
// The index is the member's position in the combination. The length of this table also limits how
// many are drawn.
const Place kPlaces[] = {
    {CHARA_1_ICON, CHARA_1_COST_BG, CHARA_1_COST_NUM, CHARA_1_NUMBER_BLACK, CHARA_1_NUMBER_WHITE},
    {CHARA_2_ICON, CHARA_2_COST_BG, CHARA_2_COST_NUM, CHARA_2_NUMBER_BLACK, CHARA_2_NUMBER_WHITE},
    {CHARA_3_ICON, CHARA_3_COST_BG, CHARA_3_COST_NUM, CHARA_3_NUMBER_BLACK, CHARA_3_NUMBER_WHITE},
    {CHARA_4_ICON, CHARA_4_COST_BG, CHARA_4_COST_NUM, CHARA_4_NUMBER_BLACK, CHARA_4_NUMBER_WHITE},
    {CHARA_5_ICON, CHARA_5_COST_BG, CHARA_5_COST_NUM, CHARA_5_NUMBER_BLACK, CHARA_5_NUMBER_WHITE},
};

// Passed along with each layout of the row. A part placed without it would be out of line with the
// background.
Point origin() {
    return SHOW_BACKGROUND.getPoint();
}

}  // namespace

CombinationRow* CombinationRow::create(const CooperationPattern& pattern, bool marksCrew) {
    return engine::make<CombinationRow>(pattern, marksCrew);
}

bool CombinationRow::init(const CooperationPattern& pattern, bool marksCrew) {
    if (!Node::init()) {
        return false;
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(SHOW_BACKGROUND, origin()));
    addMembers(pattern, marksCrew);
    addChild(RZLabelTTF::createWithLayout(pattern.name, NAME, origin()));
    addChild(RZLabelTTF::createWithLayout(pattern.subName, KANA, origin()));
    addChild(RZLabelTTF::createWithLayout(
        formatText(text::TOTAL_COST.get(), pattern.getTotalCost()), COST, origin()));
    addEffect(pattern.description);
    return true;
}

// There is room for five members; a few combinations have six.
void CombinationRow::addMembers(const CooperationPattern& pattern, bool marksCrew) {
    // Stops at the shorter of the two: three members leave two slots empty, and of six the last
    // isn't drawn. Without the limit the sixth would read past the end of kPlaces.
    for (size_t i = 0; i < std::min(pattern.characters.size(), std::size(kPlaces)); ++i) {
        const CooperationCharacter& member = pattern.characters[i];
        const Place& place = kPlaces[i];
        // A character whom the player never had stays unknown.
        RZCharacterIconSprite* icon = UtilityForCharacter::createNormalCharacterIconSprite(
            member.isRegistCharacterDictionary ? member.characterId : -1, place.icon, origin());
        addChild(icon);
        addChild(UtilityForLayout::createSpriteFromRZLayout(place.costFrame, origin()));
        addChild(RZLabelTTF::createWithLayout(formatText(text::COST.get(), member.cost), place.cost,
                                              origin()));
        // Membership counts only if the caller wants the crew marked. Otherwise a member of the
        // crew is treated like any other.
        const bool isInCrew = marksCrew && member.isInDeck;
        if (isInCrew) {
            icon->used();
        }
        // White stands for a member in the marked crew or in the player's possession, black for
        // one who is only registered in the dictionary, and an unknown one gets no number. A
        // character once had and since given away is therefore black. The number is added at 1 to
        // lie above icon and frame.
        if (isInCrew || member.isHold || member.isRegistCharacterDictionary) {
            addChild(
                UtilityForLayout::createSpriteFromRZLayout(
                    isInCrew || member.isHold ? place.whiteNumber : place.blackNumber, origin()),
                1);
        }
    }
}

// The text moves where it is too high for its box.
void CombinationRow::addEffect(const std::string& description) {
    // Laid out at the width of the box with free height, so that its height tells whether the text
    // fits.
    RZTextArea* words = RZTextArea::createTextAreaAutoResizeHeight(
        description, EFFECT.getRect().width,
        {.pattern = EFFECT.getFontPattern(), .alignment = EFFECT.getAlignment()});
    // A text exactly as high as the box still counts as fitting. A higher one is made anew as a
    // moving text in a layout of its own, and the measured one is never added.
    if (words->getContentSize().height > EFFECT.getRect().height) {
        RZSlideText* line = RZSlideText::create(description, EFFECT_SLIDE, origin());
        line->startInnerScheduler();
        addChild(line);
        return;
    }
    // The position below is the centre of the box, so the anchor must be the middle of the text. A
    // short effect then stands centred in height.
    words->setAnchorPoint({0.5f, 0.5f});
    words->setPosition(EFFECT.getRelativeCoordinateCenterPoint(origin()));
    addChild(words);
}
