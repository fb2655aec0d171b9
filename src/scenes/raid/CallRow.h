#pragma once

#include <functional>
#include <vector>

#include "engine/Geometry.h"

namespace engine {
class Node;
}
struct RaidBond;
struct RaidCall;
class RowList;

// The rows of the popup with calls and bonds. A call that has run out is darkened.
engine::Node* createCallRow(const RaidCall& call, const std::function<void()>& showQuest);
// Where they stand in a list.
engine::Rect rowArea(const engine::Rect& list);
// In a popup; the caller shows as many rows as there are bonds.
RowList* createBondList(const std::vector<RaidBond>& bonds, const engine::Rect& area,
                        const std::function<void(const RaidBond& bond)>& tapped);
