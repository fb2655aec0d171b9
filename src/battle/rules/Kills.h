#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// How an enemy goes. What the partner has felled brings what it leaves, but nobody here has beaten
// it; one that runs away is gone, not felled.
enum class Going { ByAttack, BySkill, ByPartner, OnFoot };

// An enemy has no health left. It may still do something before it falls; who has beaten it is
// rewarded now. The killer may be none.
void bookKill(Battle& battle, Actor& enemy, Actor* killer, Going how, Outcome& outcome);
// It still has something to do, and nothing that it was under hinders it.
void beginLastAct(Battle& battle, Actor& enemy, Outcome& outcome);
// Its last act has healed it: it can be beaten once more.
void standUp(Actor& enemy);
// What its death does to the others.
void useLastEffects(Battle& battle, Actor& enemy, Outcome& outcome);
// It has fallen for good, and leaves what it carried.
void takeSpoils(Battle& battle, Actor& enemy, Outcome& outcome);
// The player had left the battle while some were falling.
void takeLateSpoils(Battle& battle, Outcome& outcome);

}  // namespace Quest
