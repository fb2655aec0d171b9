#pragma once

#include "scenes/deck/CrewSaving.h"
#include "scenes/deck/CrewVisit.h"
#include "ui/scene/RZNormalScene.h"

class DeckManager;
class ShipSelectLayer;

// Picks the ship of a crew, from whose editor the player comes.
class DeckShipScene : public RZNormalScene {
public:
    DeckShipScene(const CrewVisit& visit, DeckManager& crews, size_t number)
        : m_visit(visit), m_crews(crews), m_number(number) {}

    void initAppearance() override;
    void callbackFromPopScene() override;

protected:
    void backButtonPressed() override;

private:
    void take();
    void learn(float);

    const CrewVisit& m_visit;
    CrewSaving m_saving;
    DeckManager& m_crews;
    const size_t m_number;
    ShipSelectLayer* m_ships = nullptr;  // a child
};
