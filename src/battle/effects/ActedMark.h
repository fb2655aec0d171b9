#pragma once

namespace Quest {

struct Acted;
class BattleRun;

// Whose passive skill has just acted: a shine on his chip, on the ship,
// or on the sign of the crew.
void showActed(BattleRun& run, const Acted& acted);

}  // namespace Quest
