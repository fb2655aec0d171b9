#pragma once

namespace Quest {

class BattleRun;

// Announces all whose exceed skills have just become ready. False when there is nobody new.
bool showExceedReady(BattleRun& run);

}  // namespace Quest
