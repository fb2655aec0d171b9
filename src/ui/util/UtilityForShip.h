#pragma once

#include <string>

#include "data/ship/ShipData.h"
#include "engine/Geometry.h"

namespace engine {
class Sprite;
}
namespace rzlayout {
class Layout;
}

// Pictures of ships. A missing one is logged and stood in for by an empty one.
namespace UtilityForShip {

enum PICTURE { PICTURE_ENTIRE, PICTURE_ICON, PICTURE_BOW, PICTURE_SIDE_BOW };

std::string getShipFilename(int shipId, PICTURE picture);
engine::Sprite* createShipSprite(const ShipData& ship, PICTURE picture);
// At the layout's centre, in a parent that lies at the origin.
engine::Sprite* createShipSprite(const ShipData& ship, PICTURE picture,
                                 const rzlayout::Layout& layout, const engine::Point& origin = {});

// What its skill does, and until when, if that is limited. "isHighest" is that of its highest
// level.
std::string getEffectText(const ShipData& ship, bool isHighest = false);

// For lists: with stars, level and what is new about it.
engine::Sprite* createShipIconSprite(const ShipData& ship);
void removeShipNew(engine::Sprite* icon);

// The medal of a modification with what it adds; null without one.
engine::Sprite* createModStatusMedal(ShipData::STATUS status,
                                     const ShipData::Modification& modification);
engine::Sprite* createShipLevelBoostIcon(bool isUnlocked);

}  // namespace UtilityForShip
