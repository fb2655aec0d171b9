/*
 * Lists the player's characters in a box layer and opens the details of the one that is tapped.
 * initAppearance() does the work for both scenes and asks virtual functions for the title and the
 * use of the box, so the co-op scene changes only these and its way out. The back key goes to the
 * layer first, and the scene is left only when the layer has nothing to go back from.
 */
#include "scenes/character/CharacterBoxScene.h"

#include "sound/SoundManager.h"
#include "text/character_box.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/WaysOut.h"

namespace text = rzresource::character_box;

void CharacterBoxScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(getTitle(), true);
    setInformationBarText(text::CHARACTER_LIST_DESCRIPTION);
    BoxUse use = getUse();
    // Copied before use is moved into the layer; the tap keeps this copy.
    const CharacterVisit visit = use.visit;
    use.tap = [this, visit](const CharacterListing::Record& character) {
        visit.of(*character).open(*this);
    };
    // In co-op both forms count as one, so that a long touch opens the same page as a tap.
    if (visit.from == CharacterVisit::From::Coop) {
        use.hold = use.tap;
    }
    m_box = CharacterBoxLayer::addTo(*this, std::move(use));
    startFade();
    // Comes after the layer is added, as backButtonPressed() uses m_box unchecked.
    m_isBackKeyEnabled = true;
}

std::string CharacterBoxScene::getTitle() const {
    return text::CHARACTER_LIST;
}

BoxUse CharacterBoxScene::getUse() const {
    return {.light = BoxLight::EventAndArena, .visit = CharacterVisit::box()};
}

void CharacterBoxScene::backButtonPressed() {
    SoundManager::playTapSE();
    if (!m_box->goBack()) {
        leave();
    }
}

void CharacterBoxScene::leave() {
    getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_CHARACTER);
}

// ---- of the co-op event -------------------------------------------------------------------------

std::string CoopCaptainsScene::getTitle() const {
    return text::MULTI_QUEST_CAPTAIN_LIST;
}

BoxUse CoopCaptainsScene::getUse() const {
    CharacterVisit visit = CharacterVisit::box();
    visit.from = CharacterVisit::From::Coop;
    const auto adjust = [](SortFilterCondition& condition) {
        constexpr int kNoAttribute = 0x20;
        // One of the co-op's own sort orders is kept, along with the player's filter. Another
        // order is replaced, and the filter then becomes all attributes without the bit 0x20.
        if (condition.sortOrder < SORT_ORDER_COOP_UNLOCKED ||
            condition.sortOrder > SORT_ORDER_COOP_SKILL) {
            condition.sortOrder = SORT_ORDER_COOP_UNLOCKED;
            condition.attributeFilter = SortFilterCondition::ALL_ATTRIBUTES & ~kNoAttribute;
        }
    };
    return {.list = ListConditionModel::MULTI_QUEST_CAPTAIN,
            .light = BoxLight::EventAndArena,
            .adjust = adjust,
            .visit = visit};
}

void CoopCaptainsScene::leave() {
    WaysOut::leave(*this, WayOut::CoopTop);
}
