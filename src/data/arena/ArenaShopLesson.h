#pragma once

#include "db/models/StoredValue.h"

// Whether the arena's shop still has to explain itself.
inline constexpr StoredValue<bool> isArenaShopLessonDue{"zurovez_eraro_shop_tutorial", true};
// When the stock began that the player has seen there.
inline constexpr StoredValue<int64_t> seenArenaStock{"zurovez_eraro_shop_item_list_update"};
