/*
 * Lays all members of a party's crews over the editor, each under an invisible button. A tap
 * closes the popup, writes the new leader into ArenaDecks and refreshes the editor; a long tap
 * shows the member's details. The decks are changed only by the tap, so going back leaves them as
 * they were.
 */
#include "scenes/arena/ArenaLeaderChoice.h"

#include "data/deck/ArenaDecks.h"
#include "engine/Sprite.h"
#include "scenes/arena/ArenaCrews.h"
#include "scenes/arena/ArenaMember.h"
#include "scenes/deck/CrewEditor.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/util/SceneTitle.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace {

constexpr size_t kLeaderCrews = ArenaDecks::DECKS_OF_PARTY;

// The other crews lose theirs.
void setLeader(size_t party, size_t leading, int place) {
    // A party has one leader among all its crews, so each crew is written, not just the chosen
    // one. Crews are numbered through all parties: with three to a party, crew 2 of party 1 is 1 *
    // 3 + 2 = 5.
    ArenaDecks& decks = ArenaDecks::getInstance();
    for (size_t crew = 0; crew < kLeaderCrews; ++crew) {
        const size_t number = party * kLeaderCrews + crew;
        // A copy is changed; only set() brings it back into the decks.
        ArenaDeck deck = decks.get(ArenaKind::GrandParty, number);
        deck.setLeaderPlace(crew == leading ? place : ArenaDeck::NOBODY);
        decks.set(ArenaKind::GrandParty, number, deck);
    }
}

// As large as the member's icon, and over it.
RZMenu* createButton(const RZCharacterIconSprite& icon, const std::function<void()>& tap,
                     const std::function<void()>& hold) {
    // The box counts in the member's own space, while the button goes into the layer. Both agree
    // only as long as the member stays unmoved at the layer's origin.
    const engine::Rect place = icon.getBoundingBox();
    engine::Sprite* area = engine::Sprite::create();
    area->setContentSize(place.size());
    RZMenuItemSprite* button = RZMenuItemSprite::create(area);
    button->setPosition(place.center());
    button->setCallback(tap);
    button->setLongTapTarget(hold);
    return UtilityForLayout::packageCommonButton(button, ScreenPopups::BUTTON_PRIORITY);
}

}  // namespace

void ArenaLeaderChoice::show(CrewEditor& editor, size_t party) {
    engine::Node* layer = engine::Node::create();
    const auto close = editor.popups().closing();
    layer->addChild(UtilityForScene::createTitleAndBackButtonMenu(
        rzresource::zurovez_eraro_deck_edit::DECK_TITLE_GP_EDIT, close,
        {.text = UtilityForScene::title::SLIDE}, ScreenPopups::BUTTON_PRIORITY));
    for (size_t crew = 0; crew < kLeaderCrews; ++crew) {
        const ArenaDeck& deck =
            ArenaDecks::getInstance().get(ArenaKind::GrandParty, party * kLeaderCrews + crew);
        for (int place = 0; place < ArenaDeck::PLACES; ++place) {
            const DeckCharacter& character = deck.at(place);
            // An empty place gets neither icon nor button, so nobody can't be made leader.
            if (!character) {
                continue;
            }
            const bool isLeader = deck.getLeaderPlace() == place;
            // Small places count through the whole party: with eight places to a crew, place 2 of
            // crew 1 is 1 * 8 + 2 = 10.
            ArenaMember* member = ArenaMember::createSmall(
                character, static_cast<int>(crew) * ArenaDeck::PLACES + place);
            if (isLeader) {
                member->addLeaderMark();
            }
            layer->addChild(member);
            layer->addChild(createButton(
                *member->getIcon(), editor.popups().closing([&editor, party, crew, place] {
                    // The decks must be written before the refresh, or the editor would still show
                    // the former leader.
                    setLeader(party, crew, place);
                    editor.refresh();
                }),
                [&editor, character, hasLeader = deck.getLeader() != nullptr] {
                    ArenaCrews::showDetails(editor, ArenaKind::GrandParty, character, hasLeader,
                                            true);
                }));
        }
    }
    editor.popups().show(layer, close);
}
