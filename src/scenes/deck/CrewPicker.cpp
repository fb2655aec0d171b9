/*
 * Lets the player choose who fills one place of a crew's draft. prepare() hooks the box up to this
 * class; a tap is then refused, chosen directly or, for a supporter, first confirmed in a popup.
 * Whatever changes the place ends in finish(), which keeps the draft before it leaves the scene.
 */
#include "scenes/deck/CrewPicker.h"

#include "scenes/deck/SupporterPopup.h"
#include "text/multi_quest_event_deck.h"
#include "ui/character/PlaceFaults.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/widgets/RZPopupWindow.h"

void CrewPicker::prepare(BoxUse& use) {
    const CrewKind& kind = *m_visit.kind;
    if (kind.prepareBox) {
        kind.prepareBox(m_visit, m_page, *m_draft, m_place, use);
    }
    // Marks come from the same findFault() that tap() asks, so a marked icon is one that gets
    // refused.
    use.look = [this](RZCharacterIconSprite& icon) {
        PlaceFaults::mark(icon, m_draft->findFault(*icon.getCharacter(), m_place));
    };
    use.tap = [this](const Record& character) { tap(character); };
    if (kind.canBeEmptied(*m_draft, m_place)) {
        use.empty = [this] {
            m_draft->put(m_place, nullptr);
            finish();
        };
    }
}

const rzresource::StringResource& CrewPicker::getTitle() const {
    return m_draft->isFixed(m_place) ? rzresource::multi_quest_event_deck::FIGHT_TOGETHER_CAPTAIN
                                     : CrewBoxScene::getTitle();
}

void CrewPicker::tap(const Record& character) {
    if (isBusy()) {
        return;
    }
    const PlaceFault fault = m_draft->findFault(*character, m_place);
    if (fault != PlaceFault::None) {
        refuse(*character, fault);
    } else if (m_draft->isSupporter(m_place)) {
        showSupporter(character);
    } else {
        choose(*character, m_place, [this] { finish(); });
    }
}

void CrewPicker::showSupporter(const Record& character) {
    const auto whole = character->createFullCharacterData();
    if (!whole) {
        return;
    }
    const auto back = popups().closing();
    // The record is captured by value, as the popup stays open after this call has returned.
    const auto select =
        popups().closing([this, character] { choose(*character, m_place, [this] { finish(); }); });
    popups().show(createSupporterPopup(*whole, select, back, ScreenPopups::BUTTON_PRIORITY), back);
}

void CrewPicker::finish() {
    m_draft->keep();
    popScene();
}
