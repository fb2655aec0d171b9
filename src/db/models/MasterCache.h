#pragma once

#include "db/models/RowCache.h"

// Keeps master data. These are emptied whenever the master databases are opened or deleted.
using MasterCache = RowCache<struct MasterData>;
