#pragma once

namespace Quest {

struct Acted;
class BattleRun;

// Whose passive skill has just acted: a shine on his chip, or on the ship.
void showActed(BattleRun& run, const Acted& acted);

}  // namespace Quest
