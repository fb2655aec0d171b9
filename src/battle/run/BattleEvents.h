#pragma once

#include <cstdint>

#include "battle/actors/Actor.h"
#include "battle/rules/Outcome.h"

// What the battle tells many by way of the EventManager. All are sent with the next tick, but for
// AnimationSkip. An actor may be none.
namespace Quest {

// A side's turn is over.
struct TurnEnd {
    Team team = Team::None;
};

// The last enemy of a wave has fallen, and the allies stand.
struct WaveClear {};

// The fallen party stands up again.
struct Revival {
    // Freed from all that hindered it, or just as it was.
    enum class Way { Anew, AsItWas };
    Way way = Way::Anew;
};

struct StartAttack {
    engine::Ref<Actor> attacker;
};

// Also of an enemy who doesn't attack.
struct FinishAttack {
    engine::Ref<Actor> attacker;
};

// A skill has been played and its effects have been applied.
struct FinishSkill {
    engine::Ref<Actor> user;
    SkillKind kind = SkillKind::None;
};

// A blow that is to be seen. The health has fallen already.
struct CommitDamage : Blow {};

struct Healing : Cure {};

// A barrier or the fortress has taken a blow, or stands again.
struct BarrierDamage {
    engine::Ref<Actor> attacker;
    engine::Ref<Actor> bearer;
    int64_t amount = 0;
    CueKind kind = CueKind::BarrierWeakened;
};

// The party runs on to the next wave.
struct SetBGScroll {
    float distance = 0;
    int ticks = 0;
};

// The player has skipped a presentation; what plays with it jumps to the frame. Told at once.
struct AnimationSkip {
    int frame = 0;
};

// Help windows and guides close.
struct HideHelp {};

}  // namespace Quest
