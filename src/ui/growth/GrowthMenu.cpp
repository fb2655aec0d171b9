/*
 * Opens the growth popup for a character the player holds and turns the chosen way into the next
 * step. Every way but Coop ends in lead, which replaces the screen, while Coop stays over it. The
 * callbacks keep a plain reference to the screen, which must outlive them, but share ownership of
 * the character record.
 */
#include "ui/growth/GrowthMenu.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/HighestForm.h"
#include "engine/MenuItem.h"
#include "ui/character/CharacterVisit.h"
#include "ui/growth/ReinforceMenuLayer.h"
#include "ui/layout/common.h"
#include "ui/popup/ChildCharacterSelectPopup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/UtilityForLayout.h"

namespace {

using Record = std::shared_ptr<const CharacterDataDetail>;

void openCoopPage(RZNormalScene& screen, const CharacterDataDetail& character) {
    CharacterVisit visit = CharacterVisit::box();
    visit.from = CharacterVisit::From::Coop;
    // Without child characters the page opens at once. Otherwise a choice comes first, and the tag
    // of the tapped item becomes the childIndex of a copied record.
    if (!character.hasVersusChildCharacters) {
        visit.of(character).open(screen);
        return;
    }
    const auto choose = [&screen, visit, character](engine::MenuItem* item) {
        CharacterDataDetail form = character;
        form.childIndex = item->getTag();
        visit.of(form).open(screen);
    };
    if (engine::Layer* const choice = UtilityForPopup::createVersusChildCharacterSelectLayer(
            {.character = character,
             .chosen = choose,
             .backButton = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
                 rzlayout::common::TITLE_BACK_BUTTON)})) {
        screen.addLayerAboveSceneTitle(choice);
    }
}

void lead(RZNormalScene& screen, const Record& character, GrowthOrigin origin,
          const std::shared_ptr<ReinforceContext>& before, GrowthWay way) {
    // A context from before is reused, so its other contents survive, while its origin and base
    // character are set anew.
    const auto context = before ? before : std::make_shared<ReinforceContext>();
    context->origin = origin;
    context->selection.addBaseCharacter(character,
                                        createCharacterFinalReinforce(character->characterId));
    // When no screen could be made, the present one stays.
    if (RZSceneBase* const next = ScreenEntries::growth.create(way, context)) {
        screen.replaceScene(next);
    }
}

}  // namespace

void openGrowthMenu(RZNormalScene& screen, uint64_t userCharacterId, GrowthOrigin origin,
                    const std::shared_ptr<ReinforceContext>& before,
                    const std::function<void()>& showCoop,
                    const std::function<void(std::function<void()> goOn)>& prepare) {
    const Record character = CharacterDataFactory::createHoldCharacter(userCharacterId);
    // Without a record for this id no menu opens.
    if (character) {
        screen.popups().add(ReinforceMenuLayer::create(
            character, [&screen, character, origin, before, showCoop, prepare](GrowthWay way) {
                if (way != GrowthWay::Coop) {
                    const auto leave = [&screen, character, origin, before, way] {
                        lead(screen, character, origin, before, way);
                    };
                    // prepare may keep leave and call it later, which is why leave copies all it
                    // needs except the screen.
                    prepare ? prepare(leave) : leave();
                } else if (showCoop) {
                    showCoop();
                } else {
                    openCoopPage(screen, *character);
                }
            }));
    }
}
