/*
 * Paints the icons of a selling list and turns taps into changes of a CharacterSelection. Both
 * functions ask the selection first, so somebody already chosen shows his number and can be taken
 * out again before the sale rules are looked at. A stack is added only once its popup has been
 * answered.
 */
#include "ui/character/SaleChoice.h"

#include "data/character/CharacterSale.h"
#include "text/character_sell.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/scene/RZNormalScene.h"

namespace text = rzresource::character_sell;

void SaleChoice::look(RZCharacterIconSprite& icon, const CharacterSelection& selection) {
    const CharacterDataLite& character = *icon.getCharacter();
    if (const int number = selection.getNumber(character)) {
        // Numbers begin at 1, and 0 means not chosen: number 3 reads entry 2.
        icon.selected(number, selection.getEntries()[number - 1].quantity);
    } else if (isInUse(character)) {
        icon.used();
    } else if (!isExpendable(character)) {
        icon.blackOutCantEvolution();
    }
}

void SaleChoice::tap(RZNormalScene& screen, CharacterSelection& selection,
                     const CharacterSelection::Record& character, CharacterQuantityPopup stack,
                     const std::function<void()>& changed) {
    if (screen.isBusy()) {
        return;
    }
    if (selection.getNumber(*character) > 0) {
        selection.remove(*character);
    } else if (!isExpendable(*character) || selection.getEntries().size() >= selection.getLimit()) {
        return;
    } else if (character->quantity > 1) {
        stack.title = text::MULT_SELL_TITLE;
        stack.yes = text::MULT_POPUP_YES_BTN;
        stack.no = text::MULT_POPUP_NO_BTN;
        stack.maximum = character->quantity;
        // Runs after tap() has returned. The selection is held by reference and must outlive the
        // popup; "changed" is copied.
        stack.chosen = [&selection, character, changed](int quantity) {
            selection.add(character, quantity);
            changed();
        };
        screen.popups().show(stack.create(*character));
        return;
    } else {
        selection.add(character, 1);
    }
    changed();
}
