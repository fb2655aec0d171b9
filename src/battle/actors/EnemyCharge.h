#pragma once

namespace Quest {

class Actor;

// An enemy has struck with what it had charged.
void endEnemysCharge(Actor& enemy);

}  // namespace Quest
