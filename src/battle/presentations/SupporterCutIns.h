#pragma once

#include <string>
#include <vector>

#include "battle/presentations/CutInLook.h"

// What is seen when somebody comes to help who doesn't belong to the crew.
namespace Quest {

class Actor;
struct Battle;
struct PlayerSupportBuff;
struct SupportBuff;

// A member's own supporter.
CutInLook supporterCutIn(const Battle& battle, const Actor& member, const Actor& supporter);
// The supporters of several at once; the first one speaks. Only five find room in the picture.
CutInLook supportersCutIn(const Battle& battle, const std::vector<const Actor*>& members);
// Another player, who says what he does, and an alliance.
CutInLook playerSupportCutIn(const PlayerSupportBuff& buff);
CutInLook allianceSupportCutIn(const SupportBuff& buff);

}  // namespace Quest
