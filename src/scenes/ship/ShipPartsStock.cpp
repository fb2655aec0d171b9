/*
 * Describes the normal and the super parts, and shows the player's stock of each. The counts are
 * read through each kind's getStock whenever refresh runs, so the owner has to call it after the
 * stock has changed.
 */
#include "scenes/ship/ShipPartsStock.h"

#include <algorithm>

#include "data/user/UserCurrencies.h"
#include "engine/Sprite.h"
#include "text/dockyard.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/dockyard.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::dockyard;

const ShipPartsKind ShipPartsKind::NORMAL{
    PARTS_STOCK_NUMBER_BACKBROUND, PARTS_STOCK_NUMBER, "dockyard_icon_coke.png",
    rzresource::dockyard::SHIP_PARTS_1, UserCurrencies::getNormalShipPartsNum};
const ShipPartsKind ShipPartsKind::SUPER{
    SUPER_PARTS_STOCK_NUMBER_BACKBROUND, SUPER_PARTS_STOCK_NUMBER, "dockyard_icon_super_coke.png",
    rzresource::dockyard::SHIP_PARTS_2, UserCurrencies::getSuperShipPartsNum};

int ShipPartsKind::getShownStock() const {
    // A stock of 120,000 is shown as 99,999, and a negative one as 0.
    return std::clamp(getStock(), 0, MOST);
}

ShipPartsStock* ShipPartsStock::create() {
    return engine::make<ShipPartsStock>();
}

bool ShipPartsStock::init() {
    if (!Node::init()) {
        return false;
    }
    int i = 0;
    // The order has to be the same as in refresh, which finds the labels by their index.
    for (const ShipPartsKind* const kind : {&ShipPartsKind::NORMAL, &ShipPartsKind::SUPER}) {
        addChild(UtilityForLayout::createSpriteFromRZLayout(kind->frame));
        RZLabelAtlas* number = UtilityForLayout::createNumberFromRZLayout(
            "*0", RZLabelAtlas::FONT_TYPE_NUMBER_SKILLBOOKS, kind->number);
        addChild(number, 1);
        m_numbers[i++] = number;
    }
    // It needs both labels, so it comes last.
    refresh();
    return true;
}

void ShipPartsStock::refresh() {
    int i = 0;
    for (const ShipPartsKind* const kind : {&ShipPartsKind::NORMAL, &ShipPartsKind::SUPER}) {
        // Only normal parts are held back. With 120 in stock and 50 held back the label reads
        // "*70", and it never goes below 0.
        const int hidden = kind == &ShipPartsKind::NORMAL ? m_heldBack : 0;
        m_numbers[i++]->setString("*" +
                                  std::to_string(std::max(0, kind->getShownStock() - hidden)));
    }
}

void ShipPartsStock::holdBack(int parts) {
    // The number replaces the earlier one and isn't added to it; 0 shows the full stock again.
    m_heldBack = parts;
    refresh();
}
