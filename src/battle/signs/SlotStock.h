#pragma once

namespace engine {
class Node;
}

namespace Quest {

class Actor;
class Party;

// The slots that a member has put by for his fellows, each where the fellow stands.
engine::Node* createSlotStock(const Party& allies, const Actor& member);

}  // namespace Quest
