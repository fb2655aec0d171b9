/*
 * Turns the events of the fight into pictures, sounds, voices and waits. show() takes the events
 * of one tick in their order and sends each to the method for its kind, which looks up the
 * fighters in the view's state and adds elements to the view. That state is the one after the
 * whole tick, so a motion may be over by the time its event is shown. Waits are set with hold();
 * as long as holds() is true the scene doesn't tick the fight, while tick() counts the wait down
 * and closes a skill at its end.
 */
#include "scenes/arenafight/FightShow.h"

#include <algorithm>
#include <utility>

#include "arenafight/data/SkillKinds.h"
#include "arenafight/rules/Kinds.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterVoices.h"
#include "scenes/arenafight/AttackSigns.h"
#include "scenes/arenafight/ChipFlashes.h"
#include "scenes/arenafight/CutIns.h"
#include "scenes/arenafight/EffectLabel.h"
#include "scenes/arenafight/EffectPlates.h"
#include "scenes/arenafight/FightEffect.h"
#include "scenes/arenafight/FightFilm.h"
#include "scenes/arenafight/FightFilms.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/Figure.h"
#include "scenes/arenafight/HarmLook.h"
#include "scenes/arenafight/HitEffects.h"
#include "scenes/arenafight/KindLook.h"
#include "scenes/arenafight/Numbers.h"
#include "scenes/arenafight/PassiveSign.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_battle_scene.h"
#include "ui/util/UtilityForFile.h"

namespace arenafight {
namespace {

// What is seen and heard of a motion besides the figure itself.
struct MotionLook {
    MotionKind kind;
    const char* overlay = "";
    const char* sound = "";
    int shakeTicks = 0;
};

constexpr const char* kPain = "se_pirates_battle_continuous_damage_active.ogg";

// A kind without a row here gets nothing from the table; showMotion() handles some of those by
// themselves. Fields left out of a row mean no sound and no shaking.
constexpr MotionLook kMotions[]{
    {MotionKind::Counter, "zurovez_eraro_Character_effect_counter_damage.ssd", kPain, 30},
    {MotionKind::Poison, "zurovez_eraro_Character_effect_continue_damage_loop.ssd", kPain, 30},
    {MotionKind::Paralysed, "zurovez_eraro_effect_paralysis_chara.ssd", "", 60},
    {MotionKind::Fail, "zurovez_eraro_Character_effect_confusion_skill_waste.ssd"}};

bool isOwn(const Fighter& fighter) {
    return fighter.team == Team::Own;
}

template <class Element>
void endAll(const FightView& view) {
    for (Element* const element : view.all<Element>()) {
        element->end();
    }
}

bool isDoing(const Fighter& fighter, MotionKind kind) {
    // The first motion in the list is the one being done; an empty list means he does nothing.
    return !fighter.motions.empty() && fighter.motions.front().kind == kind;
}

}  // namespace

void FightShow::hold(int ticks) {
    // Waits don't add up, the longest wins: 16 and then 30 give 30, and a shorter one or 0 changes
    // nothing.
    m_held = std::max(m_held, ticks);
}

bool FightShow::holds() const {
    // Three things can stop the fight: a wait set here, the view itself, and any figure still on
    // its way to its place.
    return m_held > 0 || m_view.holdsFight() ||
           std::ranges::any_of(m_view.all<Figure>(),
                               [](const Figure* figure) { return !figure->hasArrived(); });
}

void FightShow::tick() {
    // This also runs in the tick that set the wait. hold(16) is at 15 when that tick is over, and
    // the fight's next tick comes 16 ticks after the one that asked for it.
    m_held = std::max(0, m_held - 1);
    // The skill is closed in the tick in which the wait reaches 0, so before the fight can move
    // on. The flag is cleared first, so it happens once for each SkillEnds.
    if (m_isSkillEnding && m_held == 0) {
        m_isSkillEnding = false;
        endSkill();
    }
}

void FightShow::endSkill() {
    // The voice of a skill has turned the music down, and a skill may end without an effect having
    // turned it up again.
    SoundManager::setVolumeBGM(SoundManager::STANDARD_VOLUME);
    m_view.endSkill();
}

void FightShow::playOutSkill() {
    for (FightFilm* const film : m_view.all<FightFilm>()) {
        film->playOut();
    }
}

void FightShow::catchUp() {
    // The skipped ticks sent no events here, so the screen still shows the moment when skipping
    // began. Waits, an open skill and its films are dropped, and the figures are then matched to
    // the state.
    m_held = 0;
    if (m_view.isSkillShown()) {
        endSkill();
    }
    endAll<FightFilm>(m_view);
    endAll<PassiveSign>(m_view);
    endAll<EffectPlate>(m_view);
    // Before the loop, so that whoever came in during the skipped ticks has a figure too and is
    // treated like the others.
    m_view.addFigures();
    // Nobody saw them fly away.
    for (Figure* const figure : m_view.all<Figure>()) {
        figure->setDimmed(false);
        if (!figure->fighter().stands()) {
            figure->end();
        }
    }
}

void FightShow::show(const std::vector<FightEvent>& events) {
    // Both are counted afresh for each tick: the places of those who enter together, and whether
    // healing has been heard.
    m_entered = 0;
    m_isHealingHeard = false;
    for (const FightEvent& event : events) {
        show(event);
    }
}

void FightShow::show(const FightEvent& event) {
    constexpr int kCameraTicks = 16;
    constexpr int kSkillEndTicks = 30;
    // Done for every event, even for kinds that the switch passes over.
    flashChips(m_view, event);
    switch (event.kind) {
    case EventKind::Begins: showBeginning(m_view, m_powers); break;
    case EventKind::EffectsBegin: showOpeningEffects(m_view, event); break;
    case EventKind::Board: showFallen(m_view, event); break;
    case EventKind::LastSeconds: showLastSeconds(m_view); break;
    case EventKind::Decided: showEnd(m_view); break;
    case EventKind::MotionBegins: showMotion(event); break;
    case EventKind::Voice: speak(event); break;
    case EventKind::Struck: showStrike(event); break;
    case EventKind::Harm: showHarm(event); break;
    case EventKind::Missed:
        m_view.add<AttackWordSign>(event.who, event.by, AttackWord::Miss);
        SoundManager::playSE("se_zurovez_eraro_miss.ogg");
        break;
    case EventKind::Healed: showHealing(event); break;
    case EventKind::StateBegins: hearPoison(event); break;
    case EventKind::Resisted: showResistance(m_view, event.who, event.value); break;
    case EventKind::Avoided: showAvoidance(m_view, event.who, event.value); break;
    case EventKind::RaiseBegins: m_view.add<PassiveSign>(event); break;
    // Only a raise that was lost is told; other endings pass without a sign.
    case EventKind::RaiseEnds:
        if (static_cast<RaiseEnd>(event.cause) == RaiseEnd::Lost) {
            showPassiveBalloon(m_view, event.by, "lost");
        }
        break;
    // The view opens the skill before the cut-in is added, and the fight waits while the camera
    // moves.
    case EventKind::SkillBegins:
        m_view.beginSkill(m_view.fight()[event.by]);
        hold(kCameraTicks);
        showCutIn(m_view, event);
        break;
    case EventKind::EffectChosen:
    case EventKind::EffectDone: showEffect(event); break;
    // Films are asked to play out, but the skill stays open on the view until the wait has run
    // down; tick() closes it then. Closing it here would cut the last 30 ticks off.
    case EventKind::SkillEnds:
        playOutSkill();
        m_isSkillEnding = true;
        hold(kSkillEndTicks);
        break;
    // One fighter may send both events; showFall() lets only the first of them count.
    case EventKind::Falls:
    case EventKind::FliesOut: showFall(event); break;
    case EventKind::Held: showSaviour(event); break;
    case EventKind::Revives:
        showSaviour(event);
        m_view.add<FightEffect>(
            event.who, EffectLook{.file = "zurovez_eraro_cure_single.ssd", .depth = depth::EFFECT});
        m_view.add<HealingNumber>(event);
        SoundManager::playSE("se_status_attack_up.ogg");
        break;
    case EventKind::Enters: showEntry(event); break;
    default: break;
    }
}

void FightShow::showMotion(const FightEvent& event) {
    const Fighter& fighter = m_view.fight()[event.who];
    Figure* const figure = m_view.figure(event.who);
    if (!figure || fighter.motions.empty()) {
        return;
    }
    // The event names the motion that began, while the fighter's list holds the one he is doing
    // now. Attack, Act and Walk read details from that motion and so need the two to agree. Revive
    // and KnockBack need only the event and are shown in any case.
    const auto kind = static_cast<MotionKind>(event.value);
    const Motion& motion = fighter.motions.front();
    // Somebody may have stopped him since, in the same tick.
    const bool isUnderWay = motion.kind == kind;
    for (const MotionLook& look : kMotions) {
        // What is over at once, as a blow back at nobody, can't be seen.
        if (look.kind == kind && event.detail > 1) {
            constexpr int kWidth = 2;
            figure->shake(look.shakeTicks, kWidth);
            m_view.add<FightEffect>(event.who, EffectLook{.file = look.overlay,
                                                          .depth = depth::EFFECT,
                                                          .isMirrored = !isOwn(fighter)});
            if (*look.sound) {
                SoundManager::playSE(look.sound);
            }
        }
    }
    if (kind == MotionKind::Attack && isUnderWay) {
        showAttack(fighter, motion);
    } else if (kind == MotionKind::Act && isUnderWay) {
        showAct(fighter, motion);
    } else if (kind == MotionKind::Revive) {
        m_view.add<ActBalloon>(event.who,
                               rzresource::zurovez_eraro_battle_scene::RESURRECTION_STR.get());
    } else if (kind == MotionKind::KnockBack) {
        m_view.add<FightEffect>(
            event.who,
            EffectLook{.file = isOwn(fighter) ? "zurovez_eraro_effect_knockback_chara_reverse.ssd"
                                              : "zurovez_eraro_effect_knockback_chara.ssd",
                       .depth = depth::BEHIND_FIGURES,
                       .follows = false});
        m_view.shake();
        SoundManager::playSE("v10_se_pirates_knockback.ogg");
    } else if (kind == MotionKind::Walk && isUnderWay && motion.startsRun) {
        m_view.add<FightEffect>(event.who, EffectLook{.file = "zurovez_eraro_chara_dash_effect.ssd",
                                                      .besideFigure = 1,
                                                      .isMirrored = motion.facing == Facing::Left});
    }
}

void FightShow::showAttack(const Fighter& fighter, const Motion& motion) {
    constexpr engine::Point kAnger{30, -8};
    const FighterDescription& described = *fighter.description;
    m_view.add<AttackLight>(fighter.id, motion.target);
    // The sign stands over the attacker, not over the one who taunts. Its offset is turned with
    // the side: 30 for the own team, -30 for the others.
    if (m_view.fight()[motion.target].has(State::Taunting)) {
        m_view.add<FightEffect>(
            fighter.id, EffectLook{.file = "zurovez_eraro_Character_effect_taunt_enemy.ssd",
                                   .depth = depth::SIGN,
                                   .height = EffectLook::Height::Bar,
                                   .offset = {isOwn(fighter) ? kAnger.x : -kAnger.x, kAnger.y}});
    }
    // Both files are needed, since the texture is put into the effect in place of its own. If
    // either is missing, the blow is shown without the spark.
    if (UtilityForFile::isExistFile(described.hitEffect) &&
        UtilityForFile::isExistFile(described.hitTexture)) {
        m_view.add<FightEffect>(motion.target,
                                EffectLook{.file = described.hitEffect,
                                           .depth = depth::SPARK,
                                           .isMirrored = fighter.facing == Facing::Left,
                                           .height = EffectLook::Height::Middle,
                                           .changes = {{"", described.hitTexture}},
                                           .follows = false});
    }
    const std::string behind =
        figureFile(described, Picture::AttackBack, fighter.facing == Facing::Left).name;
    if (!behind.empty()) {
        m_view.add<FightEffect>(fighter.id,
                                EffectLook{.file = behind,
                                           .depth = depth::BEHIND_FIGURES,
                                           .isMirrored = fighter.facing == Facing::Left});
    }
    // A strengthened attack is also announced like an act. showAct() sees that the motion is an
    // attack and leaves the icon out.
    if (motion.factor > 1) {
        showAct(fighter, motion);
    }
}

void FightShow::showAct(const Fighter& fighter, const Motion& motion) {
    // The motion carries an index into the fighter's own behaviours, so it has to be one that was
    // set for this very fighter.
    const Behaviour& behaviour = fighter.description->behaviours[motion.behaviour];
    m_view.add<FightEffect>(fighter.id,
                            EffectLook{.file = "quest_effect_enemy_skill.ssd", .besideFigure = -1});
    // Without a name only the light is shown. With one, an attack gets no icon, an act gets its
    // own, and an act without its own gets one chosen by its effects.
    if (!behaviour.name.empty()) {
        m_view.add<ActBalloon>(fighter.id, behaviour.name,
                               motion.kind != MotionKind::Act ? ""
                               : behaviour.icon.empty()       ? actIcon(behaviour.effects)
                                                              : behaviour.icon);
    }
}

void FightShow::showStrike(const FightEvent& event) {
    constexpr int kSteps = 3;
    // By the kind of the hit.
    constexpr int kWidths[]{5, 2, 16, 10};
    // The same value serves as the kind and as the index into the widths, so each kind of hit
    // needs its entry there: value 2 shakes by 16. A new kind without one would read past the end.
    const auto kind = static_cast<HitKind>(event.value);
    if (Figure* const figure = m_view.figure(event.who)) {
        figure->shake(kSteps, kWidths[event.value]);
    }
    if (kind == HitKind::Guarded || kind == HitKind::CriticalGuarded) {
        m_view.add<FightEffect>(event.who,
                                EffectLook{.file = "zurovez_eraro_effect_guard_chara.ssd",
                                           .depth = depth::GUARD,
                                           .isMirrored = !isOwn(m_view.fight()[event.who]),
                                           .height = EffectLook::Height::Middle,
                                           .follows = false});
        SoundManager::playSE("se_skill_pellamskill_cooking_a.ogg");
    }
}

// Blows have shaken him already, and so has what comes by itself.
void FightShow::showPain(const FightEvent& event) {
    constexpr int kSteps = 3;
    constexpr int kWidth = 10;
    // Must come before the lookup below, because NOBODY is no fighter.
    if (event.by == NOBODY || event.by == event.who) {
        return;
    }
    const Fighter& causer = m_view.fight()[event.by];
    Figure* const figure = m_view.figure(event.who);
    // Harm from a skill or an act shakes the figure here, as no Struck event need have done so. In
    // a plain attack that is countered, only the one being attacked gets the counter effect.
    if (figure && (m_view.isSkillShown() || isDoing(causer, MotionKind::Act))) {
        figure->shake(kSteps, kWidth);
    } else if (causer.isCountered && isDoing(causer, MotionKind::Attack) &&
               causer.motions.front().target == event.who) {
        m_view.add<FightEffect>(
            event.who, EffectLook{.file = "zurovez_eraro_Character_effect_counter_attack.ssd",
                                  .depth = depth::EFFECT});
    }
}

void FightShow::showHarm(const FightEvent& event) {
    showPain(event);
    m_view.add<HarmNumber>(event);
    // The detail is a set of flags, so one harm can bring several signs. A critical blow that was
    // guarded shows Critical at the attacker and Guard at the one he hit.
    if (event.detail & HARM_CRITICAL) {
        m_view.add<AttackWordSign>(event.by, event.by, AttackWord::Critical);
        SoundManager::playSE("v10_se_pirates_critical.ogg");
    }
    if (event.detail & HARM_GUARDED) {
        m_view.add<AttackWordSign>(event.who, event.by, AttackWord::Guard);
    }
    // Each change gets a sign of its own, so harm that was both reduced and raised shows two. The
    // look is given the whole detail as well as the one change.
    for (const HarmChange change : {HARM_REDUCED, HARM_TAKEN_RAISED}) {
        if (event.detail & change) {
            const ChangeLook look = changeLook(event.detail, change);
            m_view.add<FightEffect>(event.who, EffectLook{.file = look.file,
                                                          .depth = depth::SIGN,
                                                          .height = EffectLook::Height::Middle,
                                                          .changes = look.icon,
                                                          .isOfSkill = m_view.isSkillShown()});
        }
    }
}

// Whoever is out isn't seen to heal over time.
void FightShow::showHealing(const FightEvent& event) {
    // No healer means healing over time, which makes its sound here. Healing that somebody gives
    // is heard through showEffect() instead, and both end in the same sign.
    if (event.by == NOBODY) {
        if (m_view.fight()[event.who].isOut()) {
            return;
        }
        showHealingOverTime(m_view, event.who);
        hearHealing();
    }
    m_view.add<PassiveSign>(event);
}

void FightShow::hearHealing(FighterId by, const Effect& effect) {
    const FightState& fight = m_view.fight();
    // The look of the effect decides, so an effect that heals at once stays silent here.
    if (kindLook(fight, fight[by], effect).hit == HitLook::HealingOverTime) {
        hearHealing();
    }
}

// Once for all who are healed together.
void FightShow::hearHealing() {
    // exchange() gives back the old value while setting the new one: the first call in a tick gets
    // false and plays, later ones get true. show() resets it with the next events.
    if (!std::exchange(m_isHealingHeard, true)) {
        SoundManager::playSE("se_pirates_battle_continuous_recovery.ogg");
    }
}

void FightShow::hearPoison(const FightEvent& event) {
    // Only the first poisoning is heard, not one that renews or adds to it, and an enemy's only
    // while the enemies are on the screen.
    const bool isNew = static_cast<State>(event.value) == State::Poisoned &&
                       static_cast<Poisoning>(event.cause) == Poisoning::First;
    if (isNew && (isOwn(m_view.fight()[event.who]) || m_view.areEnemiesShown())) {
        SoundManager::playSE("se_pirates_battle_continuous_damage_effect.ogg");
    }
}

// Shows whose passive skill has kept somebody from falling; the stage's is seen on himself.
void FightShow::showSaviour(const FightEvent& event) {
    // The light goes to whoever has the skill, and to the saved one himself if nobody is named.
    const FighterId id = event.by == NOBODY ? event.who : event.by;
    showPassiveBalloon(m_view, event.by, "exert");
    m_view.add<FightEffect>(id,
                            EffectLook{.file = "zurovez_eraro_Character_special_aciton_light.ssd",
                                       .depth = depth::EFFECT});
}

// Whoever was thrown out before flies only once.
void FightShow::showFall(const FightEvent& event) {
    Figure* const figure = m_view.figure(event.who);
    // flyAway() marks the figure as flying, so a second event for the same fighter finds it so and
    // brings no second voice, effect or sound.
    if (figure && !figure->isFlying()) {
        figure->flyAway();
        // An event made up for speak() alone. The detail is left out, as only attack voices read
        // it.
        speak({.who = event.who, .value = static_cast<int>(VoiceKind::Defeat)});
        m_view.add<FightEffect>(event.who,
                                EffectLook{.file = "zurovez_eraro_effect_death.ssd",
                                           .depth = depth::FALL,
                                           .isMirrored = isOwn(m_view.fight()[event.who]),
                                           .isOfSkill = true,
                                           .follows = false});
        SoundManager::playSE("se_pirates_blow_off.ogg");
    }
}

void FightShow::showEntry(const FightEvent& event) {
    // A fighter from the reserves has no figure before this, and without one nothing of his entry
    // would be shown.
    m_view.addFigures();
    if (Figure* const figure = m_view.figure(event.who)) {
        figure->enter(m_entered);
        // The figure and the entry get the same number, which goes up only afterwards: 0 for the
        // first who enters in this tick, 1 for the second. The namespace is written out because
        // the plain name would find this class's own method.
        arenafight::showEntry(m_view, event, m_entered++);
    }
}

void FightShow::showEffect(const FightEvent& event) {
    constexpr int kHarmTicks = 5;
    const FightState& fight = m_view.fight();
    const auto index = static_cast<size_t>(event.value);
    // A skill begins to take effect in the tick after it was opened. It isn't shown as one where
    // the player has skipped its beginning.
    const bool isOfSkill = fight.run && fight.run->openedAt != event.tick;
    // For a skill the hits are shown when the effect is chosen, and the wait for the label lets
    // them be seen before the effect is done. The music comes back here after the skill's voice.
    if (event.kind == EventKind::EffectChosen && fight.run) {
        const Effect& effect = fight.run->skill->effects[index];
        SoundManager::setVolumeBGM(SoundManager::STANDARD_VOLUME);
        m_view.pickOut(event.targets);
        showHits(m_view, event.by, effect, event.targets);
        if (effect.kind == SkillKinds::Poison) {
            SoundManager::playSE(kPain);
        }
        hearHealing(event.by, effect);
        m_view.add<EffectLabel>(event);
        hold(EffectLabel::TICKS);
    } else if (event.kind == EventKind::EffectDone && isOfSkill) {
        // Harm stays for 5 ticks before the fight goes on. The 0 for other effects adds no wait
        // but doesn't shorten one either.
        hold(isHarm(event.detail) ? kHarmTicks : 0);
    } else if (event.kind == EventKind::EffectDone) {
        // The effect is one of an act, whose effects all come at once.
        const Behaviour& act =
            fight[event.by].description->behaviours[static_cast<size_t>(event.cause)];
        showHits(m_view, event.by, act.effects[index], event.targets);
        hearHealing(event.by, act.effects[index]);
    }
}

const FightShow::Voices& FightShow::voicesOf(const Fighter& fighter) {
    // Voices are looked up once for each fighter and kept for the rest of the fight.
    const auto known = m_voices.find(fighter.id);
    if (known != m_voices.end()) {
        return known->second;
    }
    // This already puts an empty entry in place. If no data is found for the character it stays
    // so, and the fighter is silent from then on without another search.
    Voices& voices = m_voices[fighter.id];
    const FighterDescription& described = *fighter.description;
    if (const auto character =
            CharacterDataFactory::createCharacterDataFromMasterData(described.characterId)) {
        // A form counts only if it has a prefix; otherwise -1 is asked for.
        const int form = described.formPrefix.empty() ? -1 : described.form;
        const CharacterVoices all(*character);
        voices = {all.getArenaAttackVoices(form), all.getArenaKnockbackVoice(form),
                  all.getArenaDyingVoice(), all.getArenaSkillVoice()};
    }
    return voices;
}

void FightShow::speak(const FightEvent& event) {
    const FightState& fight = m_view.fight();
    const bool isOfSkill = static_cast<VoiceKind>(event.value) == VoiceKind::Skill;
    // Leaves before the music is turned down, so a super skill without a portrait has neither the
    // voice nor the quieter music.
    if (isOfSkill && fight.run && fight.run->kind == SkillKind::Super &&
        findPortrait(fight[event.who].description->characterId).empty()) {
        return;
    }
    const Voices& voices = voicesOf(fight[event.who]);
    const auto attack = static_cast<size_t>(event.detail);
    std::string voice;
    switch (static_cast<VoiceKind>(event.value)) {
    case VoiceKind::Attack:
        // The event says which of the attack voices to take. With two voices, 0 and 1 are heard
        // and 2 stays silent.
        voice = attack < voices.attack.size() ? voices.attack[attack] : "";
        break;
    case VoiceKind::Damage: voice = voices.damage; break;
    case VoiceKind::Defeat: voice = voices.defeat; break;
    case VoiceKind::Skill: voice = voices.skill; break;
    }
    if (!voice.empty()) {
        // Only when there really is a voice to hear. The music comes back with the next chosen
        // effect or at the end of the skill.
        if (isOfSkill) {
            constexpr float kBehindVoice = 0.2f;
            SoundManager::setVolumeBGM(kBehindVoice);
        }
        SoundManager::playVOICE(voice);
    }
}

}  // namespace arenafight
