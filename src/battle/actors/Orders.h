#pragma once

#include <string>
#include <variant>
#include <vector>

#include "battle/actors/Actor.h"
#include "battle/actors/TapTurn.h"

// What a character on the screen can be told to do. It takes up one order after another when it is
// idle. Rules give orders, too, so they are plain data.
namespace Quest::orders {

enum class AttackKind {
    Plain,
    Cooperation,
    SkillCooperation,
    SuperCooperation,
    LastTap,
    Rush,
    // Strikes along with who has completed a cooperation, and adds nothing to his hits.
    Joined
};

struct Attack {
    AttackKind kind = AttackKind::Plain;
    Tap tap;
    // Of a combined party: whose attack it is. Of a joint one: whose skill it is; attacks of kind
    // Joined know him in a super cooperation only.
    engine::Ref<Actor> member;
    // Who strikes along.
    std::vector<engine::Ref<Actor>> partners;
    // Which of the quest's cooperations it is.
    int cooperation = -1;
};

// Lost when the character is busy.
struct KnockBack {
    engine::Ref<Actor> attacker;
    DamageKind kind = DamageKind::Attack;
    // For how long he winces; 0: as after any blow.
    int ticks = 0;
};

// Fall, Pull and LetGo act at once, and a fall drops all else that the character was about to do.
enum class FallKind { Dying, Custom, Blown };
struct Fall {
    engine::Ref<Actor> killer;
    FallKind kind = FallKind::Dying;
    bool isBySkill = false;
    // An animation that takes the place of the usual flight.
    std::string effectFile;
    int effectFrame = 0;
    float effectX = 0;
    float effectY = 0;
    // Ticks until it begins.
    int delay = 0;
};
struct Pull {
    engine::Ref<Actor> puller;
};
struct LetGo {};

// Back from where a blow has carried it.
struct ComeBack {};
struct ScrollOn {
    int ticks = 0;
};

enum class ChangeKind {
    Transform,
    // Another character comes in its place: by a skill, and back again, or since the player wants
    // it.
    Replace,
    ReplaceBack,
    Swap,
    Exchange,
    Combine,
    BreakUp
};
// What announces it: a toy that is freed never has a sign of its own, and a fortress that falls is
// seen to do so. Whoever keeps his look doesn't even fade.
enum class ChangeSign { Usual, OfToy, None, Unseen };
struct Change {
    ChangeKind kind = ChangeKind::Transform;
    engine::Ref<Actor> partner;
    ChangeSign sign = ChangeSign::Usual;
};

struct Jump {};
struct JumpReturn {};

// The fortress makes room for the crew's attacks, and comes forward again.
struct FortressMove {
    bool isBack = false;
};
// It has fallen: who was in it, or was it, stands at his place again.
struct LeaveFortress {};

struct RunAway {
    int x = 0;
    int y = 0;
    int ticks = 0;
};

using Any = std::variant<Attack, KnockBack, Fall, Pull, LetGo, ComeBack, ScrollOn, Change, Jump,
                         JumpReturn, FortressMove, LeaveFortress, RunAway>;

}  // namespace Quest::orders
