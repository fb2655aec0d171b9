#pragma once

#include "sample/server/Request.h"

namespace sample {

class World;

// The pictures that characters uncover, and the jewels for those of the special class.
class Collections {
public:
    explicit Collections(World& world);
};

}  // namespace sample
