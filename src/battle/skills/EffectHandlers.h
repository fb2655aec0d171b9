/*
 * Lists the functions that carry out skill effects, grouped by the source that defines them.
 * Nearly all share the shape of EffectHandler, so that they can be held and called through one
 * pointer type; cureSlots also takes a Slot and needs a wrapper for that. A handler gets
 * everything through the EffectRun: the arguments to read, the battle to change and the outcome to
 * add to. Its result speaks of the effect as a whole, not of single targets.
 */
#pragma once

#include "battle/skills/EffectRun.h"

// What the effects of skills do, by kind. A handler answers whether it has taken hold; asked
// (EffectRun::isAsked), it answers whether it would, and changes nothing.
namespace Quest {

// ---- DamageEffects.cpp, HealingEffects.cpp ----
bool strike(EffectRun& run);
// Calls strike and then takes the price, so its answer is that of the strike, not of the payment.
bool strikeForHealth(EffectRun& run);
// Takes a fraction of present health instead of an amount from damageBase, so the user's attack
// doesn't count.
bool strikeShare(EffectRun& run);
// The effect names what is to remain, so the loss grows with the health that the party has. False
// if there is nothing above that to pay.
bool hurtOwnSide(EffectRun& run);
// The effect names what is to go, as a share of the maximum, so the loss is the same at any health
// that can bear it.
bool hurtOwnSideByMost(EffectRun& run);
// Meant for a user among the enemies, since without further arguments it looks for the user in
// their ranks. False if nobody there is meant.
bool hurtEnemies(EffectRun& run);
bool heal(EffectRun& run);
// Works on enemies only, whichever side the user is on.
bool killAtOnce(EffectRun& run);

// ---- HindranceEffects.cpp ----
bool hinderByEffect(EffectRun& run);
bool endHindrance(EffectRun& run);
bool delayEnemies(EffectRun& run);
bool paralyseEnemies(EffectRun& run);
bool charmEnemies(EffectRun& run);
bool makeFormidable(EffectRun& run);
bool putPriceOnHeads(EffectRun& run);
bool paralyseAllies(EffectRun& run);
bool fixSkillTurns(EffectRun& run);
bool faintAllies(EffectRun& run);
bool endFaint(EffectRun& run);

// ---- SlotEffects.cpp ----
bool changeSlots(EffectRun& run);
bool changeSlotsAnyhow(EffectRun& run);
bool predictSlots(EffectRun& run);
bool giveOwnSlot(EffectRun& run);
bool redrawChosenSlots(EffectRun& run);
bool changeObstacles(EffectRun& run);
bool giveBadSlots(EffectRun& run);
bool stockSlots(EffectRun& run);
bool strikeWithSlots(EffectRun& run);
bool keepSlots(EffectRun& run);
bool lockSlots(EffectRun& run);
// Gives allies with a slot that hurts them their own one.
bool cureSlots(EffectRun& run, Slot bad);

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
bool cancelPartyDisadvantages(EffectRun& run);
bool cancelEnemyAdvantages(EffectRun& run);
bool cancelListedStates(EffectRun& run);
bool extendListedStates(EffectRun& run);
bool extendGoodStates(EffectRun& run);
bool curePoison(EffectRun& run);
bool forbidAdvantages(EffectRun& run);
bool giveGuts(EffectRun& run);
bool startCountDown(EffectRun& run);

// ---- StrengthenEffects.cpp ----
bool increaseBuffs(EffectRun& run);
bool doubleBuffs(EffectRun& run);
bool expandBuffs(EffectRun& run);
bool weakenCuts(EffectRun& run);
bool strengthenStoredTap(EffectRun& run);

// ---- PartyEffects.cpp ----
bool raiseMaxHp(EffectRun& run);
bool lowerMaxHp(EffectRun& run);
bool changeSlotRates(EffectRun& run);
bool changeOwnSlotRate(EffectRun& run);
bool becomeFortress(EffectRun& run);
bool delaySkills(EffectRun& run);
bool forbidRevival(EffectRun& run);
bool extendDelay(EffectRun& run);
bool layTerritory(EffectRun& run);
bool joinBySkill(EffectRun& run);
bool keepState(EffectRun& run);
bool boostCooperations(EffectRun& run);

// ---- FormEffects.cpp ----
bool transform(EffectRun& run);
bool transformWithEnd(EffectRun& run);
bool transformGenerically(EffectRun& run);
bool chooseForm(EffectRun& run);
bool changeCharacter(EffectRun& run);
bool switchSkillSide(EffectRun& run);
bool makeToys(EffectRun& run);
bool exchangeByEffect(EffectRun& run);
bool chooseCaptain(EffectRun& run);
bool chooseCaptainFromMembers(EffectRun& run);
bool chooseCancelled(EffectRun& run);
bool chooseRaised(EffectRun& run);
bool chooseBuffs(EffectRun& run);
bool chooseAttributeAndTypes(EffectRun& run);
bool replaceSlots(EffectRun& run);

// ---- EnemyEffects.cpp ----
bool poisonDeadly(EffectRun& run);
bool curePoisonWithDamage(EffectRun& run);
bool raiseBarrier(EffectRun& run);
bool strikeBack(EffectRun& run);
bool changeAttribute(EffectRun& run);
bool taunt(EffectRun& run);
bool blowAway(EffectRun& run);
bool callHelp(EffectRun& run);
bool exceedAll(EffectRun& run);
bool rewindSuperChange(EffectRun& run);
bool rewindVersus(EffectRun& run);
bool resistTypes(EffectRun& run);
bool storeForNextTurn(EffectRun& run);

}  // namespace Quest
