#pragma once

#include "db/models/StoredValue.h"

// Whether the arena's shop still has to explain itself.
inline constexpr StoredValue<bool> isArenaShopLessonDue{"zurovez_eraro_shop_tutorial", true};
