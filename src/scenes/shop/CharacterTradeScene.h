#pragma once

#include "framework/core/AsyncResult.h"
#include "scenes/shop/CharacterTrade.h"
#include "ui/scene/RZNormalScene.h"

class RZLabelAtlas;

// Ten places for characters whom the player trades in for points of the exchange.
class CharacterTradeScene : public RZNormalScene {
public:
    CharacterTradeScene() : CharacterTradeScene(CharacterTrade()) {}
    // After a trade the new, empty screen replaces the old one without a fade.
    explicit CharacterTradeScene(CharacterTrade trade, bool isAfterTrade = false)
        : m_trade(std::move(trade)), m_isAfterTrade(isAfterTrade) {}

    void initAppearance() override;
    void backButtonPressed() override;
    void update(float dt) override;

private:
    void addPlaces();
    void addPlace(size_t index);
    void askForTrade();
    void trade();
    void traded(ASYNC_RESULT result);
    void tellOfBonusEnd();

    CharacterTrade m_trade;
    const bool m_isAfterTrade;
    bool m_hasToldEnd = false;
    engine::Node* m_places = nullptr;     // a child
    std::vector<engine::Node*> m_chosen;  // in their places
    RZLabelAtlas* m_sum = nullptr;        // below it
};
