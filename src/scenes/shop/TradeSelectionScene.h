/*
 * Declares the selection screen, which receives a trade, edits its selection and passes it on.
 */
#pragma once

#include "scenes/shop/CharacterTrade.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

class RZLabelTTF;

// Where the player picks whom he trades in.
class TradeSelectionScene : public RZNormalScene {
public:
    // Taken by value and moved, so the caller's own trade isn't touched by what is chosen here.
    explicit TradeSelectionScene(CharacterTrade trade) : m_trade(std::move(trade)) {}

    void initAppearance() override;
    void callbackFromPopScene() override;
    void backButtonPressed() override;

private:
    void addFrame();
    void showSums();
    void choose(const CharacterSelection::Record& character);
    void changed();
    void explainStacks();

    // Holds the choice itself; the labels below only mirror it.
    CharacterTrade m_trade;
    // Children.
    CharacterBoxLayer* m_box = nullptr;
    engine::Node* m_frame = nullptr;
    RZLabelTTF* m_points = nullptr;
    RZLabelTTF* m_count = nullptr;
};
