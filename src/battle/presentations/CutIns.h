#pragma once

#include "battle/presentations/CutInLook.h"

namespace Quest {

class Actor;
class BattleRun;
struct Battle;

// What a cut-in belongs to; CutIns.cpp has a row for each.
enum class CutInKind {
    Skill,
    // Before the movie that the partner taps.
    ActionSkill,
    Versus,
    Exceed,
    Change,
    Ship,
    LastTap,
    CaptainAction,
    // He begins the battle in another form.
    FirstForm,
    // A captain keeps an enemy from taking the party's good states.
    KeptStates,
    // A captain has kept the party from falling.
    StoodIn,
    CoopAction,
    ReleasedToy,
    Cooperation,
    StartRush,
    Rush,
};

// The character's own animation, or the one that all share, with its picture.
struct CutInChoice {
    CutInLook look;
    bool isOwn = false;
};
// A short one is always the shared one.
CutInChoice cutInOf(const BattleRun& run, const Actor& user, CutInKind kind, bool isShort = false);
// Some skills show large pictures of their own in the shared cut-in.
bool hasLargePictures(const Battle& battle, const Actor& user);

}  // namespace Quest
