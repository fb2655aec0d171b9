/*
 * Leads from the type of an effect to the function that carries it out. The rows pair types with
 * handlers in an order made for reading, and a lambda run by the compiler spreads them over an
 * array indexed by the type's number. handlerOf first asks the type's info how the given side uses
 * the effect, and reads the array when the answer is Own. What it returns takes an EffectRun and
 * serves two calls: with isAsked set it is asked whether it would do anything, otherwise it acts.
 */
#include "battle/skills/EffectTable.h"

#include <array>

#include "battle/data/EffectTypes.h"
#include "battle/rules/LaterEffects.h"
#include "battle/skills/EffectHandlers.h"

namespace Quest {
namespace {

// Several types may name the same handler, which can still tell them apart by run.type(), as
// blowAway does for its four kinds. A type without a row is no mistake in itself: handlerOf then
// falls back on giveState.
struct Row {
    // Its number is the index into kTable, so it must be below EFFECT_COUNT. As the table is built
    // in a constant expression, a greater one stops the build instead of writing past the end.
    EffectType type;
    EffectHandler handler;
};

// Effects that only set a state need no row.
constexpr std::array kRows{
    Row{EffectType::Damage, strike},
    Row{EffectType::FixedDamage, strike},
    Row{EffectType::RandomDamage, strike},
    Row{EffectType::DamageByHp, strike},
    Row{EffectType::FixedDamageByHp, strike},
    Row{EffectType::DamageByWait, strike},
    Row{EffectType::FixedDamageByWait, strike},
    Row{EffectType::RevengeDamage, strike},
    Row{EffectType::LastTurnDamage, strike},
    Row{EffectType::OverkillDamage, strike},
    Row{EffectType::OverHealDamage, strike},
    Row{EffectType::StockedDamage, strike},
    Row{EffectType::SlotCountDamage, strikeWithSlots},
    Row{EffectType::CounterDamage, strike},
    Row{EffectType::Barrage, strike},
    Row{EffectType::FixedBarrage, strike},
    Row{EffectType::RandomBarrage, strike},
    Row{EffectType::UnhinderedDamage, strike},
    Row{EffectType::PiercingDamage, strike},
    Row{EffectType::FixedPiercingDamage, strike},
    Row{EffectType::EnemyDamage,
        [](EffectRun& run) {
            // The arguments choose the formula here, not the type: with a percent_coefficient it
            // goes the way of PercentDamage, without one the way of Damage. An asked run takes the
            // same branch, so question and deed agree on the handler.
            return run.arguments.has("percent_coefficient") ? strikeShare(run) : strike(run);
        }},
    Row{EffectType::PercentDamage, strikeShare},
    Row{EffectType::PercentPiercingDamage, strikeShare},
    Row{EffectType::DamageForHp, strikeForHealth},
    Row{EffectType::FixedDamageForHp, strikeForHealth},
    Row{EffectType::ConsumedHpDamage, strikeForHealth},
    Row{EffectType::HurtSelf, hurtOwnSide},
    Row{EffectType::EnemyHurtsSelf, hurtEnemies},
    Row{EffectType::HurtSelfByMaxHp, hurtOwnSideByMost},
    Row{EffectType::InstantDeath, killAtOnce},
    Row{EffectType::InstantDeathDamage, killAtOnce},
    Row{EffectType::RandomInstantDeath, killAtOnce},
    Row{EffectType::Guts, giveGuts},

    Row{EffectType::Heal, heal},
    Row{EffectType::FixedHeal, heal},
    Row{EffectType::RandomHeal, heal},
    Row{EffectType::HealUpTo, heal},
    Row{EffectType::HealShare, heal},
    Row{EffectType::EnemyHealsParty, heal},
    Row{EffectType::Absorb, heal},

    Row{EffectType::OwnBind, hinderByEffect},
    Row{EffectType::OwnLeaderSkillBind, hinderByEffect},
    Row{EffectType::OwnSkillBind, hinderByEffect},
    Row{EffectType::LeaderSkillBind, hinderByEffect},
    Row{EffectType::SkillBind, hinderByEffect},
    Row{EffectType::MemberSkillBind, hinderByEffect},
    Row{EffectType::Silence, hinderByEffect},
    Row{EffectType::DisableSlot, hinderByEffect},
    Row{EffectType::FixSkillTurns, fixSkillTurns},
    Row{EffectType::Charm, charmEnemies},
    Row{EffectType::LockCharm, charmEnemies},
    Row{EffectType::Formidable, makeFormidable},
    // For allies it delays, for enemies it binds.
    Row{EffectType::Bind,
        [](EffectRun& run) { return run.isAllys() ? delayEnemies(run) : hinderByEffect(run); }},
    Row{EffectType::ForcedDelay, delayEnemies},
    Row{EffectType::ParalyseEnemy, paralyseEnemies},
    Row{EffectType::ForcedParalysis, paralyseEnemies},
    Row{EffectType::Paralyse, paralyseAllies},
    Row{EffectType::Faint, faintAllies},
    Row{EffectType::EndBind, endHindrance},
    Row{EffectType::EndLeaderSkillBind, endHindrance},
    Row{EffectType::EndSkillBind, endHindrance},
    Row{EffectType::EndMemberSkillBind, endHindrance},
    Row{EffectType::EndSilence, endHindrance},
    Row{EffectType::EndParalysis, endHindrance},
    Row{EffectType::EndBlow, endHindrance},
    Row{EffectType::EndDisabledSlot, endHindrance},
    Row{EffectType::EndLockedSlot, endHindrance},
    Row{EffectType::EndFaint, endFaint},

    Row{EffectType::ChangeSlot, changeSlots},
    Row{EffectType::ChangeAnySlot, changeSlotsAnyhow},
    Row{EffectType::OwnSlot, giveOwnSlot},
    Row{EffectType::PredictSlot, predictSlots},
    Row{EffectType::RedrawSlot, redrawChosenSlots},
    Row{EffectType::ChangeObstacleSlot, changeObstacles},
    Row{EffectType::ChangeBadSlot, giveBadSlots},
    Row{EffectType::StockSlots, stockSlots},
    Row{EffectType::KeepSlot, keepSlots},
    Row{EffectType::LockSlot, lockSlots},

    Row{EffectType::SkillTurnsDown, shortenSkillTurns},
    Row{EffectType::SkillTurnsDownWithSelf, shortenAllSkillTurns},
    Row{EffectType::SkillTurnsDownWithSelfToo, shortenAllSkillTurns},
    Row{EffectType::SkillTurnsUp, lengthenSkillTurns},
    Row{EffectType::EnhanceLeaderSkill, strengthenCaptain},
    Row{EffectType::ShipTurnsDown, shortenShipTurns},
    Row{EffectType::EndShipBind, endShipBind},
    Row{EffectType::Interval, changeInterval},
    Row{EffectType::Berserk, changeInterval},
    Row{EffectType::VersusUp, fillVersusGauge},
    Row{EffectType::FillVersus, fillVersusGauge},
    Row{EffectType::SuperChangeUp, fillSuperChange},
    Row{EffectType::FillSuperChange, fillSuperChange},

    Row{EffectType::CancelStates, cancelStates},
    Row{EffectType::SuperCancel, cancelStates},
    Row{EffectType::CancelEnemyStates, cancelEnemyStates},
    Row{EffectType::CancelEnemyAdvantages, cancelEnemyAdvantages},
    Row{EffectType::CancelPartyDisadvantages, cancelPartyDisadvantages},
    Row{EffectType::CancelListed, cancelListedStates},
    Row{EffectType::CancelListedToo, cancelListedStates},
    Row{EffectType::ExtendStates, extendListedStates},
    Row{EffectType::ExtendGoodStates, extendGoodStates},
    Row{EffectType::ExtendAll, extendGoodStates},
    Row{EffectType::CurePoison, curePoison},
    Row{EffectType::NoAdvantages, forbidAdvantages},
    Row{EffectType::IncreaseBuff, increaseBuffs},
    Row{EffectType::DoubleBuff, doubleBuffs},
    Row{EffectType::ExpandBuff, expandBuffs},
    Row{EffectType::WeakenDamageCut, weakenCuts},
    Row{EffectType::LastTapEnhance, strengthenStoredTap},
    Row{EffectType::CountDown, startCountDown},

    Row{EffectType::MaxHpUp, raiseMaxHp},
    Row{EffectType::MaxHpDown, lowerMaxHp},
    Row{EffectType::SlotRateUp, changeSlotRates},
    Row{EffectType::SlotRateDown, changeSlotRates},
    Row{EffectType::OwnSlotRateUp, changeOwnSlotRate},
    Row{EffectType::OwnSlotRateDown, changeOwnSlotRate},
    Row{EffectType::LosingSlotRate, changeOwnSlotRate},
    Row{EffectType::Fortress, becomeFortress},
    Row{EffectType::DelayedSkill, delaySkills},
    Row{EffectType::NoToluRevival, forbidRevival},
    Row{EffectType::BountyHead, putPriceOnHeads},
    Row{EffectType::ExtendDelay, extendDelay},
    Row{EffectType::Territory, layTerritory},
    Row{EffectType::SkillCooperation, joinBySkill},
    Row{EffectType::KeepState, keepState},
    Row{EffectType::SuperCooperationBoost, boostCooperations},

    Row{EffectType::Transform, transform},
    Row{EffectType::TransformWithEnd, transformWithEnd},
    Row{EffectType::GenericTransform, transformGenerically},
    Row{EffectType::ChooseTransform, chooseForm},
    Row{EffectType::ChangeCharacter, changeCharacter},
    Row{EffectType::TransformToy, makeToys},
    Row{EffectType::ExchangeCaptain, exchangeByEffect},
    Row{EffectType::SwitchChangeSkill, switchSkillSide},
    Row{EffectType::ChooseNewCaptain, chooseCaptain},
    Row{EffectType::ChooseCaptainAgain, chooseCaptain},
    Row{EffectType::ChooseCaptainFromMembers, chooseCaptainFromMembers},
    Row{EffectType::ChooseCancelled, chooseCancelled},
    Row{EffectType::ChooseIncreased, chooseRaised},
    Row{EffectType::ChooseBuffs, chooseBuffs},
    Row{EffectType::ChooseAttributeAndTypes, chooseAttributeAndTypes},
    Row{EffectType::ReplaceSlots, replaceSlots},

    Row{EffectType::DeadlyPoison, poisonDeadly},
    Row{EffectType::CurePoisonWithDamage, curePoisonWithDamage},
    Row{EffectType::ComboBarrier, raiseBarrier},
    Row{EffectType::Counter, strikeBack},
    Row{EffectType::AttributeChange, changeAttribute},
    Row{EffectType::Taunt, taunt},
    Row{EffectType::ShipBind, giveState},
    Row{EffectType::Blow, blowAway},
    Row{EffectType::RandomBlow, blowAway},
    Row{EffectType::TimedBlow, blowAway},
    Row{EffectType::RandomTimedBlow, blowAway},
    Row{EffectType::CallHelp, callHelp},
    Row{EffectType::CallRandomHelp, callHelp},
    Row{EffectType::ExceedAttribute, exceedAll},
    Row{EffectType::RewindSuperChange, rewindSuperChange},
    Row{EffectType::RewindVersus, rewindVersus},
    Row{EffectType::TypeResistance, resistTypes},
    Row{EffectType::NextTurn, storeForNextTurn},
    Row{EffectType::SpecifiedTurnBuff,
        [](EffectRun& run) {
            // Neither function is given the run, so neither can see isAsked, and the split has to
            // happen here. Without it a mere question would already put the effect off, in a
            // battle that the asker holds as const.
            return run.isAsked ? canPutOffForTurns(run.battle)
                               : putOffForTurns(run.battle, run.user, run.effect, run.outcome);
        }},
    Row{EffectType::NextTurnChain,
        [](EffectRun& run) {
            return carryChainOver(run.battle, run.user, run.effect, run.outcome);
        }},
};

using Table = std::array<EffectHandler, EFFECT_COUNT>;

// A lambda called on the spot, because filling by index needs a loop and a constant needs one
// initialiser. The table is thus ready before the program runs and doesn't depend on the order in
// which files are initialised.
constexpr Table kTable = [] {
    // The empty braces set all places to null. That null is what handlerOf reads as having no row.
    Table table{};
    for (const Row& row : kRows) {
        // The type's number is the place, so a lookup is one read and no search through the rows.
        // Their order doesn't matter, except that of two rows with the same type the later would
        // silently win.
        table[static_cast<size_t>(row.type)] = row.handler;
    }
    return table;
}();

}  // namespace

// Null means that this side has no use for the effect, so callers check the result before they
// call it, as wouldTakeHold does. If, for example, the info of Bind says Own for both sides, both
// get the same lambda, and that lambda parts them by run.isAllys().
EffectHandler handlerOf(EffectType type, Team side) {
    const EffectInfo& info = infoOf(type);
    // The two sides have separate entries, so one type can be a plain state for the one and have a
    // handler of its own for the other. Any side but Enemies is read as the allies.
    switch (side == Team::Enemies ? info.enemies : info.allies) {
    case EffectUse::None: return nullptr;
    case EffectUse::State: return giveState;
    // Without a row the effect gives a state, and only how that is kept is its own.
    case EffectUse::Own:
        // The index is info.type, not the type passed in. A type marked Own but absent from the
        // rows gets giveState and no error, so a forgotten row shows as an effect that merely
        // gives a state.
        return kTable[static_cast<size_t>(info.type)] ? kTable[static_cast<size_t>(info.type)]
                                                      : giveState;
    }
    // Reached when the entry holds none of the three values. The switch has no default, so
    // compilers can warn if EffectUse grows and a case is lacking here.
    return nullptr;
}

}  // namespace Quest
