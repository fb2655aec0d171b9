#pragma once

#include "scenes/deck/CrewVisit.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

class DeckCharacters;

// Who shall lead a party that makes itself up. With him the three crews are there, and the player
// is back in the editor.
class PartyLeaderScene : public RZNormalScene {
public:
    PartyLeaderScene(const CrewVisit& visit, size_t party) : m_visit(visit), m_party(party) {}

    void initAppearance() override;
    void callbackFromPopScene() override;

private:
    void backButtonPressed() override;
    void choose(const CharacterDataLite& character);
    void chooseForm(const CharacterDataDetail& whole, DeckCharacters& characters);
    void build(const DeckCharacter& leader);

    const CrewVisit m_visit;
    const size_t m_party;
    CharacterBoxLayer* m_box = nullptr;  // a child
};
