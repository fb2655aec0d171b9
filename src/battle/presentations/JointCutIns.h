#pragma once

#include <vector>

#include "battle/presentations/CutInLook.h"

// What is seen before allies strike together.
namespace Quest {

class Actor;
struct Battle;
struct AbnormalState;
struct Cooperation;

// In the order of their taps. Only five find room in the picture; all strike.
using Joining = std::vector<const Actor*>;

// For a cooperation that the quest names.
CutInLook cooperationCutIn(const Battle& battle, const Cooperation& cooperation,
                           const Joining& members);
// For one that a skill has opened; its user comes last. Each who joins makes it stronger.
CutInLook skillCooperationCutIn(const Battle& battle, const AbnormalState& state,
                                const Joining& members);
CutInLook superCooperationCutIn(const Battle& battle, const Actor& owner, const Joining& members);
// Fellows who strengthen a super cooperation: all of them, and then the one with an animation of
// his own.
std::vector<CutInLook> fellowCutIns(const Battle& battle, const Joining& fellows);

}  // namespace Quest
