#pragma once

#include "db/models/RowCache.h"

// Keeps the player's data. These are emptied when the local database was made anew (another
// account, a tutorial started over).
using AccountCache = RowCache<struct AccountData>;
