#pragma once

#include "scenes/shop/StoreLook.h"
#include "ui/scene/RZNormalScene.h"

// The port of the exchange: doors to its stores and to where characters are traded in, and one
// prize that it advertises.
class ExchangeEntranceScene : public RZNormalScene {
public:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void addDoors();
    void addDoor(const char* door, const char* sign, const engine::Point& place,
                 const engine::Size& size, const std::function<RZSceneBase*()>& next);
    void addPeople();
    void addTradeBonus();
    void greet();
    void showHelp();
};

// What the player trades with.
engine::Node* createExchangePoints();
