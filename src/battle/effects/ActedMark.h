#pragma once

namespace Quest {

struct Acted;
class BattleRun;

// Whose passive skill has just acted: a shine on his chip, on the ship,
// or on the sign of the crew. It may come some ticks later.
void showActed(BattleRun& run, const Acted& acted, int delay = 0);

}  // namespace Quest
