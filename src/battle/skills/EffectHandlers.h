#pragma once

#include "battle/skills/EffectRun.h"

// What the effects of skills do, by kind. A handler answers whether it has taken hold.
namespace Quest {

// ---- DamageEffects.cpp, HealingEffects.cpp ----
bool strike(EffectRun& run);
bool strikeForHealth(EffectRun& run);
bool strikeShare(EffectRun& run);
bool hurtOwnSide(EffectRun& run);
bool hurtOwnSideByMost(EffectRun& run);
bool heal(EffectRun& run);
bool killAtOnce(EffectRun& run);

// ---- HindranceEffects.cpp ----
bool hinderByEffect(EffectRun& run);
bool endHindrance(EffectRun& run);
bool delayEnemies(EffectRun& run);
bool paralyseEnemies(EffectRun& run);
bool paralyseAllies(EffectRun& run);
bool faintUser(EffectRun& run);
bool endFaint(EffectRun& run);

// ---- SlotEffects.cpp ----
bool changeSlots(EffectRun& run);
bool changeSlotsAnyhow(EffectRun& run);
bool giveOwnSlot(EffectRun& run);
bool redrawChosenSlots(EffectRun& run);
bool changeObstacles(EffectRun& run);
bool giveBadSlots(EffectRun& run);
bool stockSlots(EffectRun& run);
bool keepSlots(EffectRun& run);
bool lockSlots(EffectRun& run);

// ---- TurnEffects.cpp ----
bool shortenSkillTurns(EffectRun& run);
bool shortenAllSkillTurns(EffectRun& run);
bool lengthenSkillTurns(EffectRun& run);
bool strengthenCaptain(EffectRun& run);
bool shortenShipTurns(EffectRun& run);
bool endShipBind(EffectRun& run);
bool changeInterval(EffectRun& run);
bool fillVersusGauge(EffectRun& run);
bool fillSuperChange(EffectRun& run);

// ---- StateEffects.cpp ----
bool giveState(EffectRun& run);
bool cancelStates(EffectRun& run);
bool cancelEnemyStates(EffectRun& run);
bool cancelBadStates(EffectRun& run);
bool cancelListedStates(EffectRun& run);
bool extendListedStates(EffectRun& run);
bool extendGoodStates(EffectRun& run);
bool curePoison(EffectRun& run);
bool forbidAdvantages(EffectRun& run);
bool giveGuts(EffectRun& run);

}  // namespace Quest
