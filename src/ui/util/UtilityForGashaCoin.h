#pragma once

namespace engine {
class Node;
class Sprite;
}  // namespace engine

// The coins that some gachas give, of type 1 or 2.
namespace UtilityForGashaCoin {

// Null for other types.
engine::Sprite* createGashaCoinIcon(int type);
// The coin with "*3" beside it.
engine::Node* createCoinAndQuantityNode(int type, int quantity);

}  // namespace UtilityForGashaCoin
