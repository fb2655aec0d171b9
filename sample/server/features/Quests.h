#pragma once

#include "sample/server/Request.h"

namespace sample {

class World;

// Quests from their start to what they bring.
class Quests {
public:
    explicit Quests(World& world);
};

}  // namespace sample
