#pragma once

#include <vector>

#include "battle/data/EffectTypes.h"
#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
struct AbnormalState;
struct Battle;
struct Outcome;
struct SkillEffect;
struct TeamStatus;

// Effects that a skill puts off. One that waits keeps others of its kind out; all answer whether it
// was put off.

// The type of what comes later, where the effect that puts it off has no list of effects.
EffectType typePutOffBy(const SkillEffect& effect);

// Something waits for the next turn.
bool isPutOffToNextTurn(const TeamStatus& party);
bool canPutOffToNextTurn(const Battle& battle);
bool canPutOffForTurns(const Battle& battle);

// Until the next turn, if enough taps are timed as the state asks.
bool putOffToNextTurn(Battle& battle, Actor& user, const SkillEffect& effect, StateKind state,
                      Outcome& outcome);
// For so many turns.
bool putOffForTurns(Battle& battle, Actor& user, const SkillEffect& effect, Outcome& outcome);
// An effect of the next turn that is as strong as this turn's chain.
bool carryChainOver(Battle& battle, Actor& user, const SkillEffect& effect, Outcome& outcome);
// Some captains keep back for the last wave what would strengthen last taps now, up to a limit.
bool mayKeepBack(const Battle& battle);
bool keepBack(Battle& battle, const SkillEffect& strengthening, Outcome& outcome);
// What a captain has kept back strengthens last taps.
bool storeLastTap(Battle& battle, Actor& captain, Outcome& outcome);

// A state that counts down does its next step.
void takeCountDownStep(Battle& battle, Outcome& outcome);
// The enemies have taken it from the party: what that brings about comes when they are done.
void noteLostCountDown(Battle& battle, const AbnormalState& state);
void answerLostCountDown(Battle& battle, Outcome& outcome);

// A map that somebody has laid over the field does something as each wave opens.
bool isMapOfWaveDue(const Battle& battle);
void applyMapOfWave(Battle& battle, Outcome& outcome);

// The party's turn is over: what its taps have earned stays.
void settleLaterEffects(Battle& battle);
// Its next turn begins: a state that counts down does its next step, and all else that is due.
void applyLaterEffects(Battle& battle, Outcome& outcome);

// Effects that a character causes outside of a skill; those that nobody is meant by do nothing.
// What is for one enemy goes to the marked one, or to whom he has just struck. Whether any did
// something.
bool applyEffects(Battle& battle, Actor& user, const std::vector<SkillEffect>& effects,
                  Outcome& outcome, Actor* struck = nullptr);
// applyEffects() also with the prices of a gift, as binds of one's own side: nobody would be looked
// for who suffers them.
bool applyWhole(Battle& battle, Actor& user, const std::vector<SkillEffect>& effects,
                Outcome& outcome);
// The states that an effect lists end, or get shorter. Of what enemies keep for themselves only the
// struck one loses anything.
bool endStatesOf(Battle& battle, Actor& user, SkillEffect effect, Actor& struck, Outcome& outcome);
// applyEffects() without what covers the field, for answers that may come with each tap.
bool applyQuietly(Battle& battle, Actor& user, const std::vector<SkillEffect>& effects,
                  Outcome& outcome);
// The same as applyEffects() for whoever has given a state; nothing when he is gone.
void applyEffectsOf(Battle& battle, const AbnormalState& state,
                    const std::vector<SkillEffect>& effects, Outcome& outcome);

}  // namespace Quest
