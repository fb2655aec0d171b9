#pragma once

#include "data/character/CharacterDataLite.h"
#include "data/shop/ExchangeStore.h"
#include "scenes/shop/StoreLook.h"

class RZCharacterIconSprite;
class RZLabelAtlas;

// A prize in the list of an exchange store.
class PrizeRow : public engine::Node {
public:
    // Null for a character whom the master data lack.
    static PrizeRow* create(const MstPrizeExchangeModel::Offer& offer, const PrizeRowLook& look);
    bool init(const MstPrizeExchangeModel::Offer& offer, const PrizeRowLook& look);
    using Node::init;

    const MstPrizeExchangeModel::Offer& getOffer() const { return m_offer; }
    // What a finger is on.
    bool isOnButton(const engine::Touch& touch) const;
    bool isOnCharacter(const engine::Touch& touch) const;
    void press();
    // How often it may still be bought.
    void showRemaining();

private:
    void addIcon(const PrizeRowLook& look);
    void addPrice(const PrizeRowLook& look);
    void addTimeLeft(const PrizeRowLook& look);
    void addRemaining(const PrizeRowLook& look);

    MstPrizeExchangeModel::Offer m_offer;
    // Children.
    engine::Node* m_plate = nullptr;
    engine::Node* m_character = nullptr;
    engine::Node* m_button = nullptr;
    RZLabelAtlas* m_remaining = nullptr;
};

// How prizes look in lists and questions.
namespace PrizePicture {

std::string getName(const MstPrizeExchangeModel& prize);
// The character's icon, or the item's; an empty one when it is missing.
engine::Sprite* create(const MstPrizeExchangeModel& prize);
// "*3" for several, in the place of the layout.
void addQuantity(engine::Node* picture, int quantity, const rzlayout::Layout& place);

}  // namespace PrizePicture
