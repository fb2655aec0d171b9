#pragma once

// What a grown character can do next.
enum class GrowthGuide { Evolution, SuperEvolution, LimitBreak, LevelReinforce };
