/*
 * Shows the blows that fall outside the party's own taps, and lets them do their harm when they
 * are seen to hit. The entry points gather Strike records in the order they are to be seen and
 * hand them to show(), which turns each into a StrikeEffect with its delay, its message to the
 * partner and its harm. Since a strike may wait while others change the field, targets and harm
 * are worked out late, not when the list is made. An ally's payment doesn't pass through show()
 * but has an effect of its own, which waits for other things to finish.
 */
#include "battle/effects/TurnEndStrikes.h"

#include <algorithm>
#include <array>
#include <functional>
#include <iterator>
#include <memory>
#include <ranges>
#include <utility>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/EarnedHealing.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerLog.h"
#include "battle/passives/CaptainBlows.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/presentations/HitEffect.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/LastingHarm.h"
#include "battle/run/BattleRun.h"
#include "battle/taps/Targets.h"
#include "framework/core/FileName.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

constexpr int kFirstDelay = 10;
constexpr int kTicksBetween = 50;
constexpr const char* kLoss = "lite_hp_down.ssd";
// The frame at which kLoss counts as hitting, used where the animation carries no "knockback"
// mark.
constexpr int kLossHits = 15;

// The enemy whom a blow is for, or null for all.
using Aim = std::function<Actor*()>;

// One animation with those it hits and what it does to them. The lists below name its fields in
// their initializers, and C++ wants those in the order of declaration, so moving a field here
// breaks them.
struct Strike {
    std::string file;
    engine::Point place;
    SkillHit::Actors struck = {};
    // Without one it stays where it is.
    Aim aim = {};
    // Where no mark tells; -1: at its end.
    int hitFrame = -1;
    bool isMirrored = false;
    // It comes with the one before it.
    bool isTogether = false;
    FieldDepth depth = FieldDepth::Hit;
    int firstFrame = 0;
    // The field shakes with it; what only wears somebody down throws him back.
    bool shakes = false;
    // It strikes nobody, but without enemies there is nothing to see.
    bool needsEnemies = false;
    // It has hurt already, and may have felled whom it is seen to hit.
    bool hasHurt = false;
    // What it does as it hits, where the director doesn't see to that.
    std::function<void(Battle&, Outcome&)> harm = {};
};

// This goes by isOnField(), not by the isStanding() with which StrikeEffect decides whether a blow
// is in vain.
SkillHit::Actors standing(BattleRun& run, Team team) {
    SkillHit::Actors actors;
    run.battle->field.party(team).each([&actors](Actor& actor) {
        if (actor.isOnField()) {
            actors.emplace_back(&actor);
        }
    });
    return actors;
}

// At one enemy, or in the middle for all.
void takeAim(BattleRun& run, Strike& strike) {
    if (!strike.aim) {
        return;
    }
    // Null means all enemies, so a blow at the marked enemy falls on everybody, from the middle,
    // when none is marked. Place and targets are both replaced; whatever was set before is lost.
    Actor* const single = strike.aim();
    strike.place = single ? standOf(*single) : UtilityForKorvel::getGameWindowCenter();
    strike.struck =
        single ? SkillHit::Actors{engine::Ref<Actor>(single)} : standing(run, Team::Enemies);
}

// While it waits for its turn, those before it may fell whom it was for, and others may come.
class StrikeEffect : public Effect {
public:
    StrikeEffect(BattleRun& run, const Strike& strike)
        : Effect(run, strike.file, strike.place, strike.depth), m_strike(strike) {}

    void tick() override {
        // Until it appears it aims afresh each tick. Once visible, it keeps the place and the
        // targets it had last.
        if (!isVisible()) {
            takeAim(m_run, m_strike);
            player()->setPosition(m_strike.place);
        }
        // A strike with an aim that finds nobody is in vain. One with neither aim nor targets
        // isn't meant for anybody and plays regardless, unless it needs enemies.
        const bool isForAnybody = m_strike.aim || !m_strike.struck.empty();
        const auto stands = [](const engine::Ref<Actor>& actor) { return actor->isStanding(); };
        const bool isInVain =
            !m_strike.hasHurt &&
            ((isForAnybody && std::ranges::none_of(m_strike.struck, stands)) ||
             (m_strike.needsEnemies && !m_run.battle->field.enemies.find(&Actor::isStanding)));
        // Only a strike that hasn't appeared yet is dropped. One that has begun plays to its end,
        // even if its targets fall meanwhile.
        if (!isVisible() && isInVain) {
            end();
        } else {
            Effect::tick();
        }
    }
    const SkillHit::Actors& struck() const { return m_strike.struck; }

private:
    Strike m_strike;
};

// The partner sees those that come together at once, and without the harm, which he is told of when
// it comes.
void tell(BattleRun& run, const std::vector<Strike>& together) {
    // The list must not be empty. File, place and team are read from the first strike alone, so
    // strikes told together have to be of one kind and against one team.
    const Strike& first = together.front();
    const bool isOnEnemies = first.struck.empty() || first.struck.front()->team == Team::Enemies;
    LogEntry entry{.kind = LogKind::DamagedWithEffect,
                   .text = first.file,
                   .actor = -1,
                   .team = isOnEnemies ? Team::Enemies : Team::Allies,
                   .source = isOnEnemies ? Team::Allies : Team::Enemies,
                   .effectDepth = static_cast<int>(first.depth),
                   .effectX = first.place.x,
                   .effectY = first.place.y,
                   .isMirrored = first.isMirrored};
    for (const Strike& strike : together) {
        // Three burning enemies come as three strikes with one enemy each, and make one entry with
        // three slots and three zero amounts. Both lists must grow together.
        if (isOnEnemies && strike.struck.size() == 1) {
            entry.kind = LogKind::AllDamagedWithEffect;
            entry.targets.push_back(strike.struck.front()->originalSlotIndex);
            entry.amounts.push_back(0);
        }
    }
    tellPartner(run, std::move(entry));
}

// One after the other.
void show(BattleRun& run, const std::vector<Strike>& strikes) {
    const auto turns = std::ranges::count(strikes, false, &Strike::isTogether);
    // This is the delay of the last turn, as the loop runs backwards: three turns start at 10, 60
    // and 110. For an empty list the value is negative, but the loop doesn't run.
    int delay = kFirstDelay + kTicksBetween * (static_cast<int>(turns) - 1);
    std::shared_ptr<std::vector<Strike>> together;
    // The newest element acts first, which counts where animations are missing.
    for (const Strike& strike : std::views::reverse(strikes)) {
        // The effect keeps its own copy of the strike and aims that one, so later changes have to
        // be read from the effect, not from this list.
        auto* const effect = run.elements->add<StrikeEffect>(strike);
        effect->hold(Wait::TurnDamage);
        effect->setMirrored(strike.isMirrored);
        effect->setDelay(delay);
        effect->startAt(strike.firstFrame);
        // Those that strike nobody are told one by one.
        if (!together || strike.struck.empty()) {
            together = std::make_shared<std::vector<Strike>>();
        }
        // Putting it in front undoes the backward walk, so that tell() finds the first strike of
        // the turn at the front.
        together->insert(together->begin(), strike);
        // One that nobody is left for isn't told, either.
        effect->atFrame(0, [&run, untold = together] {
            // The effects of one turn share this list. The first to reach the frame tells it whole
            // and leaves it empty, and the others then have nothing to tell.
            if (!untold->empty()) {
                // The copy in the list hasn't followed the effect's aiming, so it is aimed once
                // more before it is told.
                takeAim(run, untold->front());
                tell(run, std::exchange(*untold, {}));
            }
        });
        // The targets are asked for at the moment of the hit, so that those thrown back are the
        // ones it was last aimed at.
        const auto hit = [&run, effect, shakes = strike.shakes] {
            recoil(run, nullptr, effect->struck());
            if (shakes) {
                run.elements->shakeScreen(ScreenShake::Fall);
            }
        };
        // An animation may have several marks: the targets recoil at each, but the harm comes
        // once, with the last. Without a mark the strike's hitFrame serves for both.
        const int lastMark = effect->lastFrameOf("knockback");
        if (lastMark >= 0) {
            effect->onEachMark("knockback", hit);
        } else {
            effect->atFrame(strike.hitFrame, hit);
        }
        const int lastHit = lastMark >= 0 ? lastMark : strike.hitFrame;
        if (strike.harm) {
            effect->atFrame(lastHit, [&run, harm = strike.harm] {
                // The harm is worked out now, so it reckons with what the earlier strikes have
                // left. Its outcome is shown, and the logic delayed by what show() returns, before
                // the beaten fall and the cursor is seen to.
                Outcome outcome;
                harm(*run.battle, outcome);
                run.logic->delay(run.logic->show(outcome));
                fellTheBeaten(run, nullptr, true);
                keepCursor(*run.battle);
            });
        }
        // The hold on Wait::TurnDamage goes with the last hit; the rest of the animation plays
        // without keeping the battle waiting.
        effect->letGoAt(lastHit);
        // Seen backwards, the strike that opens a turn comes last in it. So those that come
        // together with it have already been given the same delay, and only now does the next turn
        // get an earlier one.
        if (!strike.isTogether) {
            delay -= kTicksBetween;
            together.reset();
        }
    }
}

// The usual blow of a fighter, by his type; the ship has one, too.
std::string blowOf(CharacterType type, bool isPursuit) {
    // Both tables are read with the same index and must stay equally long.
    constexpr std::array kBlows{"ship_1",  "fight",    "slash",    "blow",  "shot",
                                "freedom", "ambition", "polymath", "strong"};
    constexpr std::array kPursuits{"",        "blow",     "slash",    "pile",  "shot",
                                   "freedom", "ambition", "polymath", "strong"};
    const auto own = static_cast<size_t>(typeIndex(type));
    // An index outside the table, also a negative one, which becomes huge in the cast, falls back
    // to the ship.
    const size_t index = own < kBlows.size() ? own : 0;
    // The ship has no pursuit picture, so it gets its usual blow there, too. Index 3 gives "blow"
    // as a final blow and "pile" as a pursuit.
    return isPursuit && index > 0
               ? std::string("leader_skill_pursuit_damage_") + kPursuits[index] + ".ssd"
               : std::string("quest_effect_leader_skill_finalblow_") + kBlows[index] + ".ssd";
}

// The one that the server names, if it's there.
std::string fileOr(const std::string& named, const std::string& usual) {
    // The name is checked before the file system is asked about it. The usual name is returned
    // unchecked, and may be empty where the caller wants to know that there is nothing.
    return !named.empty() && isSafeFileName(named) && UtilityForFile::isExistFile(named) ? named
                                                                                         : usual;
}

Aim atAll() {
    // An aim that answers null isn't the same as no aim: this one still has the middle and the
    // list of enemies renewed, while without one takeAim() changes nothing.
    return [] { return nullptr; };
}

Aim atMarked(BattleRun& run) {
    // The target is looked up at each call, as the mark may have moved on since the strike was
    // made.
    return [&run] { return run.battle->taps.targetActor.get(); };
}

Strike against(BattleRun& run, const std::string& file, const Aim& aim) {
    Strike strike{.file = file, .aim = aim, .shakes = true};
    // Aimed once right away, as the effect is created with the strike's place.
    takeAim(run, strike);
    return strike;
}

// The captain strikes as it is seen to hit.
std::function<void(Battle&, Outcome&)> blowBy(const PassiveSkill& skill,
                                              const PassiveEffect& effect) {
    // The function runs many ticks later, when the references may no longer hold, so the effect is
    // copied. Of the skill only the owner is taken along.
    PassiveSkill striking;
    striking.owner = skill.owner;
    return [striking, effect](Battle& battle, Outcome& outcome) {
        strikeAsSeen(battle, striking, effect, outcome);
    };
}

Strike strikeOf(BattleRun& run, const PassiveSkill& skill, const PassiveEffect& effect,
                bool isSingle) {
    const CharacterType type =
        skill.owner ? skill.owner->parameter.characterType : CharacterType::None;
    // isSingle decides both the aim and the kind of usual blow. The server's file, where there is
    // one, comes before either.
    Strike strike =
        against(run, fileOr(effect.source.args.text("file_name"), blowOf(type, isSingle)),
                isSingle ? atMarked(run) : atAll());
    strike.harm = blowBy(skill, effect);
    return strike;
}

void addBlowsOfCaptains(BattleRun& run, std::vector<Strike>& strikes) {
    const Battle& battle = *run.battle;
    // One perfect tap in the turn is enough for the pursuits.
    const bool isPerfect = contains(battle.taps.tapResults, Timing::Perfect);
    eachSkill(battle, CaptainEffect::None, [&](const PassiveSkill& skill) {
        for (const PassiveEffect& effect : skill.effects) {
            const auto kind = static_cast<CaptainEffect>(effect.type);
            const bool isPursuit = effect.trigger == CaptainTrigger::AfterPerfect;
            if (!isSeenAhead(effect) || (isPursuit && !isPerfect) ||
                !isActing(battle, skill, effect, kind)) {
                continue;
            }
            // The location counts for pursuits alone; any other blow of a captain is aimed at all
            // enemies, whatever its arguments say.
            const bool isSingle = isPursuit && effect.source.args.text("location") == "single";
            strikes.push_back(strikeOf(run, skill, effect, isSingle));
        }
    });
}

// Captains throw back what the party has suffered: it gathers above all of them, and then strikes.
std::vector<Strike> revenges(BattleRun& run) {
    constexpr int kFirstFrame = 32;
    constexpr float kAbove = 83;
    constexpr int kUsualSize = 3;
    constexpr int kPerSize = 15;
    const Battle& battle = *run.battle;
    const TeamStatus& party = battle.field.status;
    std::vector<Strike> strikes;
    // Not in a turn that has lost the party's own attacks.
    if (party.enemyTurnLeaderSkillFlag || party.damageSinceAfterAttack <= 0) {
        return strikes;
    }
    // The blows are kept apart so that all the lights come first. Two captains with lights give
    // light, light, blow, blow, which start at 10, 10, 60 and 110.
    std::vector<Strike> blows;
    eachSkill(battle, CaptainEffect::Revenge, [&](const PassiveSkill& skill) {
        for (const PassiveEffect& effect : skill.effects) {
            if (effect.type != static_cast<int>(CaptainEffect::Revenge) ||
                !isActing(battle, skill, effect, CaptainEffect::Revenge)) {
                continue;
            }
            const Arguments& arguments = effect.source.args;
            const Actor* const captain = skill.owner.get();
            // The ship has no light, and a figure that stands for all isn't the captain.
            if (captain && !battle.field.isCombined() && !battle.field.fortressActor()) {
                const int unitSize = captain->parameter.unitSize;
                // A size of zero or less counts as 3, which shifts nothing. Size 5 lifts the light
                // by 2 * 15 = 30, to 113 above the captain before the offsets; size 2 lowers it by
                // 15.
                const int size = unitSize > 0 ? unitSize : kUsualSize;
                const auto x = static_cast<float>(arguments.integer("offset_x"));
                const auto y = static_cast<float>(arguments.integer("offset_y") +
                                                  (size - kUsualSize) * kPerSize);
                strikes.push_back({.file = fileOr(arguments.text("affect_file_name"),
                                                  "lite_stand_light_damage_reflection_yellow.ssd"),
                                   .place = standOf(*captain) + engine::Point{x, kAbove + y},
                                   .isTogether = !strikes.empty(),
                                   .firstFrame = kFirstFrame,
                                   .needsEnemies = true});
            }
            // The blow is added whether or not there was a light for it.
            blows.push_back(strikeOf(run, skill, effect, false));
        }
    });
    std::ranges::move(blows, std::back_inserter(strikes));
    if (!strikes.empty()) {
        // Played once for all captains, and at once, without waiting for the first delay.
        playBattleSE("se_quest_combo_success.ogg");
    }
    return strikes;
}

std::string fileOf(const Battle& battle, const AbnormalState& state, bool isPursuit) {
    // The caster may be gone from his place; then the usual blow is the one for no type.
    const Actor* const caster = battle.field.party(state.casterTeam).at(state.casterIndex);
    return fileOr(
        state.effectFileName,
        blowOf(caster ? caster->parameter.characterType : CharacterType::None, isPursuit));
}

// A map that was laid over the field acts as its turn begins and ends.
void addMapBlow(const AbnormalState& map, std::string AbnormalState::*file,
                std::vector<Strike>& strikes) {
    // The caller chooses by the member pointer whether the map's start or end file is meant. There
    // is no usual file here: a map that names none, or one that isn't there, adds nothing.
    if (const std::string named = fileOr(map.*file, {}); map.isInForce() && !named.empty()) {
        strikes.push_back({.file = named,
                           .place = UtilityForKorvel::getGameWindowCenter(),
                           .shakes = true,
                           .needsEnemies = true});
    }
}

void addToEachEnemy(BattleRun& run, StateKind kind, const char* file,
                    std::vector<Strike>& strikes) {
    bool isFirst = true;
    for (const engine::Ref<Actor>& enemy : run.battle->field.status.isInForce(kind)
                                               ? standing(run, Team::Enemies)
                                               : SkillHit::Actors()) {
        // The first enemy opens a turn and the others join it, so the flags for three enemies are
        // false, true, true. Each strike has just one enemy, which is what lets tell() list them.
        strikes.push_back({.file = file,
                           .place = homeOf(*enemy),
                           .struck = {enemy},
                           .isTogether = !std::exchange(isFirst, false),
                           .depth = FieldDepth::TurnEndDamage});
    }
}

// The great burn: all burn together, but nobody for having opened the wave.
void addBurns(BattleRun& run, std::vector<Strike>& strikes) {
    if (run.battle->progress.waveTurns == 0) {
        return;
    }
    // The list may already hold strikes of captains, whose own harm must not be replaced below.
    const size_t first = strikes.size();
    addToEachEnemy(run, StateKind::EnemyBurn, "lite_burn_large_damage_effect.ssd", strikes);
    // Each strike gets a copy of this function, and a flag kept inside it would be separate in
    // each. The shared one lets burnEnemies() run a single time for the whole group.
    const auto burn = [isDone = std::make_shared<bool>()](Battle& battle, Outcome& outcome) {
        if (!std::exchange(*isDone, true)) {
            burnEnemies(battle, outcome);
        }
    };
    // The first that is seen to hit burns all of them: some may fall before their own.
    for (size_t i = first; i < strikes.size(); ++i) {
        strikes[i].harm = burn;
    }
}

void showAnswersToEnemies(BattleRun& run) {
    std::vector<Strike> strikes = revenges(run);
    // Added after the captains' revenge, so the burns are seen once that has had its turns.
    addBurns(run, strikes);
    show(run, strikes);
}

void addStrikesOfStates(BattleRun& run, std::vector<Strike>& strikes) {
    const Battle& battle = *run.battle;
    const TeamStatus& status = battle.field.status;
    // Enemies may end the state while they are struck.
    const auto add = [&](const AbnormalState& state, bool isPursuit) {
        // The state is captured by value, and whom it means is asked again whenever the strike
        // takes aim.
        strikes.push_back(against(run, fileOf(battle, state, isPursuit),
                                  [&run, state] { return meantBy(*run.battle, state); }));
        strikes.back().harm = [state](Battle& struck, Outcome& outcome) {
            strikeAfterAttacks(struck, state, outcome);
        };
    };
    if (const AbnormalState& state = status.state(StateKind::TurnDamage); state.isInForce()) {
        add(state, state.location == "single");
        // A doubled state strikes a second time, in a turn of its own and with the data kept for
        // it. Its usual picture is that of a final blow, even if the first was single.
        const AbnormalState& again = status.nextAfterAttackInfo;
        if (state.isDuplication && again.effectType != EffectType::None) {
            add(again, false);
        }
    }
    addMapBlow(status.state(StateKind::TurnDamageMap), &AbnormalState::endFileName, strikes);
    addToEachEnemy(run, StateKind::MaxHpPoison, "lite_behavior_poison_damage_effect.ssd", strikes);
}

// What the party owes to its taps, its states and its healing.
void addOwnHarm(BattleRun& run, std::vector<Strike>& strikes, bool bringsHarm) {
    const TeamStatus& party = run.battle->field.status;
    const SkillHit::Actors allies = standing(run, Team::Allies);
    const engine::Point middle = UtilityForKorvel::getGameWindowCenter();
    // Burning alone isn't enough, it takes perfect taps as well. This strike names no targets, so
    // nobody recoils.
    if (party.isInForce(StateKind::Burn) && party.burnTapPerfectCount > 0) {
        strikes.push_back({.file = "lite_burn_anime_1.ssd",
                           .place = middle * (2.0f / 3),
                           .depth = FieldDepth::TurnEndDamage,
                           .harm = bringsHarm ? burnParty : nullptr});
    }
    // Bleeding is judged by the turns it has left, not by isInForce() as the burn is.
    if (party.state(StateKind::Bleeding).turn > 0) {
        strikes.push_back({.file = kLoss,
                           .place = middle,
                           .struck = allies,
                           .hitFrame = kLossHits,
                           .depth = FieldDepth::TurnEndDamage,
                           .harm = bringsHarm ? bleed : nullptr});
    }
    if (party.cureSlotConversionAmount > 0) {
        strikes.push_back({.file = "lite_cure_to_damage_effect.ssd",
                           .place = {166, 244},
                           .struck = allies,
                           .depth = FieldDepth::DamageNumber,
                           .harm = bringsHarm ? payForHealing : nullptr});
    }
}

// It waits until what is paid for has been seen, and for what that asks the player. While others
// still strike no question is opened, and they go on only when this is paid.
class Payment : public Effect {
public:
    explicit Payment(BattleRun& run)
        : Effect(run, kLoss, UtilityForKorvel::getGameWindowCenter(), FieldDepth::TurnEndDamage) {
        hold(Wait::Clash);
        setVisible(false);
    }

    void tick() override {
        // A choice holds it back only once all allies have stopped; while one of them still
        // strikes, it goes on. Its frames don't advance while it waits, so the hit comes the full
        // number of frames after it appears.
        const bool mustWait =
            m_run.waits->any({Wait::Skill, Wait::Change, Wait::Exchange, Wait::Supporter}) ||
            (m_run.waits->any({Wait::Choice}) && m_run.battle->allStopped(Team::Allies));
        setVisible(!mustWait);
        if (mustWait) {
            return;
        }
        // What is paid for may have ended the battle's price.
        if (m_run.battle->field.status.isInForce(StateKind::FierceBattle)) {
            // The state is asked for each tick, not just at the start. If it ends before the frame
            // of the hit, nothing is paid.
            Effect::tick();
        } else {
            end();
        }
    }
};

}  // namespace

void showBlowsAfterAttacks(BattleRun& run) {
    std::vector<Strike> strikes;
    // Whoever is only there for his last act isn't struck any more.
    if (run.battle->field.enemies.find(&Actor::isStanding)) {
        addBlowsOfCaptains(run, strikes);
        addStrikesOfStates(run, strikes);
    }
    // Without a standing enemy the list is empty and show() does nothing, but the earned healing
    // is still shown.
    show(run, strikes);
    showEarnedHealing(run);
}

void showFirstStrike(BattleRun& run, const Actor& captain) {
    std::vector<Strike> strikes;
    eachActing(*run.battle, CaptainEffect::Preemptive,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   // The walk goes through the skills of all captains, but the caller asks for one
                   // of them.
                   if (skill.owner.get() == &captain) {
                       strikes.push_back(strikeOf(run, skill, effect, false));
                   }
               });
    show(run, strikes);
}

void showLuckyStrike(BattleRun& run, const Actor& captain, const Actor* target) {
    const PassiveEffect* const effect =
        ownEffect(*run.battle, captain, CaptainEffect::AfterAttackEffect);
    if (!effect) {
        return;
    }
    const Arguments& arguments = effect->source.args;
    // Without a target the blow is for all, even if the arguments say "single".
    const bool isSingle = target && arguments.text("location") == "single";
    SkillHit::Actors struck = standing(run, Team::Enemies);
    std::erase_if(struck, [&](const auto& enemy) { return isSingle && enemy.get() != target; });
    // The strike has no aim, so place and targets stay as they are now. It has hurt already: it
    // plays even if they have all fallen, and brings no harm.
    show(run, {{.file = fileOr(arguments.text("file_name"),
                               blowOf(captain.parameter.characterType, isSingle)),
                .place = isSingle ? standOf(*target) : UtilityForKorvel::getGameWindowCenter(),
                .struck = struck,
                .shakes = true,
                .hasHurt = true}});
}

void showBlowOfMap(BattleRun& run) {
    std::vector<Strike> strikes;
    addMapBlow(run.battle->field.status.state(StateKind::TurnDamageMap),
               &AbnormalState::startFileName, strikes);
    show(run, strikes);
}

void showBlowsAfterEnemies(BattleRun& run) {
    const Battle& battle = *run.battle;
    const AbnormalState& state = battle.field.status.state(StateKind::EnemyTurnDamage);
    if (!state.isInForce()) {
        // With no blow to wait for, the enemies heal at once and the captains answer right after.
        run.logic->apply(healEnemies);
        showAnswersToEnemies(run);
        return;
    }
    show(run, {{.file = fileOf(battle, state, state.location == "single"),
                .place = {160, 160},
                .struck = standing(run, Team::Allies),
                .isMirrored = true,
                .shakes = true,
                .harm = [&run](Battle& struck, Outcome& outcome) {
                    // The order matters: revenges() looks at the damage the party has suffered, so
                    // the answers may be gathered only after this blow has been reckoned. They
                    // make a new list, whose delays count from this moment.
                    strikePartyAfterAttacks(struck, outcome);
                    healEnemies(struck, outcome);
                    // Captains give back what this has cost, too.
                    showAnswersToEnemies(run);
                }}});
}

void showHarmToParty(BattleRun& run) {
    std::vector<Strike> strikes;
    // Only the pictures; bringHarmAfterWave() shows the same list and has it do its harm.
    addOwnHarm(run, strikes, false);
    show(run, strikes);
}

void bringHarmAfterWave(BattleRun& run) {
    std::vector<Strike> strikes;
    addOwnHarm(run, strikes, true);
    show(run, strikes);
}

void showHunger(BattleRun& run) {
    // Neither this nor showSelfHarm() carries harm: the allies are just seen to be thrown back.
    show(run, {{.file = "lite_special_ziridadu_gion.ssd",
                .place = UtilityForKorvel::getGameWindowCenter(),
                .struck = standing(run, Team::Allies),
                .shakes = true}});
}

void showSelfHarm(BattleRun& run) {
    show(run, {{.file = kLoss,
                .place = UtilityForKorvel::getGameWindowCenter(),
                .struck = standing(run, Team::Allies),
                .hitFrame = kLossHits,
                .depth = FieldDepth::TurnEndDamage}});
}

void showPayment(BattleRun& run, Actor& ally) {
    if (!run.battle->field.status.isInForce(StateKind::FierceBattle)) {
        return;
    }
    constexpr int kHit = 5;
    constexpr int kOver = 10;
    auto* const effect = run.elements->add<Payment>();
    // The counted reference keeps the ally alive until the hit, which may be long in coming while
    // the effect waits.
    effect->atFrame(kHit, [&run, payer = engine::Ref<Actor>(&ally)] {
        tell(run, {{.file = kLoss,
                    .place = UtilityForKorvel::getGameWindowCenter(),
                    .struck = {payer},
                    .depth = FieldDepth::TurnEndDamage}});
        // Paid when it is seen to hit. Unlike in show(), the logic isn't delayed by the outcome
        // and fellTheBeaten() isn't called here.
        Outcome outcome;
        payForAttack(*run.battle, *payer, outcome);
        run.logic->show(outcome);
        recoil(run, nullptr, {payer});
        run.elements->shakeScreen(ScreenShake::Fall);
    });
    // Five frames after the hit the battle may go on, while the animation plays to its end.
    effect->letGoAt(kOver);
}

}  // namespace Quest
