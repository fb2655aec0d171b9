#pragma once

#include "resources/ResourceRemoval.h"

// What a player who saves space keeps: the characters of his crews, materials, and what appears in
// the quests that change all the time. Asks for the crews, which must be loaded by then.
NeededResources findNeededResources();
