#pragma once

namespace TutorialLog {

// Tells the server that a new player has come so far, if it counts that step. Nobody waits for it.
void report(int progress);

}  // namespace TutorialLog
