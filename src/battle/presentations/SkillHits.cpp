/*
 * Turns the effects of a skill, or one effect that came about without a skill, into the list of
 * hits to be shown. hitsOf passes the acting effects to Hits::add, which makes a hit of each and
 * lets one of the aim methods or addBarrage find its animation and targets. Hits::take then
 * merges, sorts and thins out what was gathered. Effects must be added in the skill's order,
 * because a blow delays those added after it. take comes last and once, as it moves the hits out.
 */
#include "battle/presentations/SkillHits.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/passives/Resists.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Outcome.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/Reach.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

// The effect table has one way of being seen for the party and one for everybody else. A damage
// cut that names no team is taken as meant for the user's own side.
SeenOn seenOn(const SkillEffect& effect) {
    const EffectInfo& info = infoOf(static_cast<EffectType>(effect.type));
    const auto team = static_cast<Team>(effect.args.integer("target_team"));
    return team == Team::Allies                                       ? info.hit.ofParty
           : info.type == EffectType::DamageCut && team == Team::None ? SeenOn::OwnSide
                                                                      : info.hit.ofOthers;
}

// Whether a hit is also seen on those whom the effect can't touch now.
bool strikesAnybody(SeenOn on, EffectType type) {
    return on == SeenOn::Blow || on == SeenOn::User || type == EffectType::OwnBind;
}

// Enemies' hindrances don't touch who is out of reach.
bool sparesAvoiding(EffectType type) {
    return type == EffectType::Bind || type == EffectType::SkillBind ||
           type == EffectType::Paralyse || type == EffectType::OwnSkillBind ||
           type == EffectType::SkillTurnsUp || type == EffectType::Faint;
}

// These burden whoever uses them.
bool isOwnBurden(EffectType type) {
    return type == EffectType::OwnBind || type == EffectType::OwnLeaderSkillBind ||
           type == EffectType::OwnSkillBind || type == EffectType::MaxHpDown;
}

// Goes by the rule in the effect table, not by a list of types, so a new type marked "=attack"
// counts as a blow at once.
bool isBlow(EffectType type) {
    return infoOf(type).animation == "=attack";
}

// Builds the hits of one skill, or of an effect that has come without one.
class Hits {
public:
    // The battle, the user and what came are referred to and not copied, so they must outlive this
    // object.
    Hits(Battle& battle, Actor& user, HitForm form, const Came* came = nullptr, int delay = 0)
        : m_battle(battle), m_user(user), m_form(form), m_came(came), m_delay(delay) {}

    void add(size_t place, const SkillEffect& effect);
    std::vector<SkillHit> take();

private:
    bool isLost(const SkillEffect& effect) const;
    bool isTouched(const SkillEffect& effect, Actor& actor) const;
    std::string animationOf(const SkillEffect& effect, bool isAtOne) const;
    bool hasStruck(const SkillHit& hit, const SkillEffect& effect) const;
    void aimAtOne(SkillHit& hit, const SkillEffect& effect, SeenOn on);
    void aimAtAll(SkillHit& hit, const SkillEffect& effect, SeenOn on);
    void aimAtHurt(SkillHit& hit, const SkillEffect& effect) const;
    void addBarrage(SkillHit hit, const SkillEffect& effect);
    bool resists(Actor& actor, const SkillEffect& effect) const;
    void strike(SkillHit& hit, const SkillEffect& effect, Actor& actor) const;
    Team sideOf(SeenOn on, EffectType type) const;

    Battle& m_battle;
    Actor& m_user;
    HitForm m_form;
    // An effect that has acted already: whom it could touch can't be asked any more. Or null.
    const Came* m_came;
    // After a large blow the others wait a little.
    int m_delay;
    // m_shared holds indices into this list, so nothing may be reordered or removed before take
    // has used them.
    std::vector<SkillHit> m_hits;
    // Places of hits that are shown once for the whole skill.
    std::vector<size_t> m_shared;
};

bool Hits::isTouched(const SkillEffect& effect, Actor& actor) const {
    // While the last tap may be kept back, this effect counts as touching nobody, even if it has
    // acted already.
    if (effect.is(EffectType::LastTapEnhance) && mayKeepBack(m_battle)) {
        return false;
    }
    // What has acted is looked up in its list of those touched. What is still to come is asked of
    // the rules.
    return m_came ? std::ranges::find(m_came->touched, &actor, &engine::Ref<Actor>::get) !=
                        m_came->touched.end()
                  : mayTouch(m_battle, m_user, effect, actor);
}

std::string Hits::animationOf(const SkillEffect& effect, bool isAtOne) const {
    // In a battle for two a blow at one target is seen as the partner sees it, too.
    const bool isOwn = m_form == HitForm::Own && !(isAtOne && m_battle.isCoop());
    const std::string shared = effectAnimation(m_user, effect);
    const std::string own = isOwn ? ownEffectAnimation(m_user, effect) : shared;
    // An own animation is used as it stands. A shared one at a single target gets the short form:
    // "lite_attack_slash" becomes "lite_attack_slash_single". An empty name stays empty, as the
    // suffix alone would name a file.
    return own != shared || !isAtOne || shared.empty() ? own : shared + "_single";
}

// The skill's own animation was the blow, unless the character has another one for it.
bool Hits::hasStruck(const SkillHit& hit, const SkillEffect& effect) const {
    // Equal names mean that ownEffectAnimation found no file of the character's own. The aim
    // methods then leave the hit without animation and targets, so that the blow isn't seen twice.
    return m_form == HitForm::Own && isBlow(hit.type) &&
           ownEffectAnimation(m_user, effect) == effectAnimation(m_user, effect);
}

// Somebody who is changed already can't be changed again for now, so add drops such an effect
// without making a hit.
bool Hits::isLost(const SkillEffect& effect) const {
    const CharacterForm& form = m_user.uniqueAbnormalState;
    switch (static_cast<EffectType>(effect.type)) {
    case EffectType::ChangeCharacter:
        return m_battle.field.isCombined() || form.changeCharacterTurns > 0;
    case EffectType::GenericTransform: return form.transformTurns > 0;
    default: return false;
    }
}

// The first branch that fits decides how the hit is aimed. A hit with nothing to show is still
// added, so its type, place in the skill and state mark reach the caller.
void Hits::add(size_t place, const SkillEffect& effect) {
    if (isLost(effect)) {
        return;
    }
    const auto type = static_cast<EffectType>(effect.type);
    const HitLook& look = infoOf(type).hit;
    const SeenOn on = seenOn(effect);
    // For an effect without a skill the table's own mark is passed over: blows and binds come at
    // once, the rest wait.
    const bool isPrompt = m_came ? isBlow(type) || type == EffectType::Bind : look.isPrompt;
    SkillHit hit{.effect = place,
                 .type = type,
                 .location = effect.args.text("location"),
                 .delay = isPrompt || effect.args.text("location") == "single" ? 0 : m_delay,
                 .isState = look.isState};
    if (type == EffectType::SlotCountDamage) {
        // This replaces whatever delay was worked out above, even the 0 for a single target.
        hit.delay = m_form == HitForm::Own ? 40 : 35;
    }
    // Those touched are known already, so they are taken over as they are and no aiming takes
    // place.
    if (m_came && m_came->look == Came::Look::OnEach) {
        hit.animation = on == SeenOn::None ? "" : effectAnimation(m_user, effect);
        hit.targets = m_came->touched;
    } else if (effect.args.has("select") || effect.args.has("unselect")) {
        // The player chooses whom it is for.
    } else if (on == SeenOn::None) {
        // Only what comes of it is seen.
    } else if (isBarrage(type)) {
        // A barrage adds its own hits, one for each blow, and so must leave before the steps
        // below, which deal with a single hit.
        addBarrage(std::move(hit), effect);
        return;
    } else if (on == SeenOn::Sound) {
        hit.sound = "se_status_defense_down.ogg";
    } else if (hit.location == "single") {
        aimAtOne(hit, effect, on);
    } else {
        aimAtAll(hit, effect, on);
    }
    // Quiet takes away just the animation that plays once for all. One that plays on each target
    // stays.
    if (m_came && m_came->look == Came::Look::Quiet && hit.isForAll) {
        hit.animation.clear();
    }
    // The hit keeps its targets and loses only its animation. One with the location "single" is
    // still seen after the ship.
    if (m_form == HitForm::Ship && hit.location != "single" &&
        (on == SeenOn::Blow || look.isShownByShip)) {
        hit.animation.clear();
    }
    // The size before the push is the index the hit is about to get. This comes after the clearing
    // above, so that a hidden hit isn't given the common animation in take.
    if (look.isForced && !hit.animation.empty()) {
        m_shared.push_back(m_hits.size());
    }
    // The blow's own delay was set further up, so this holds for the effects after it: a later one
    // that is neither prompt nor "single" waits 30.
    if (m_form == HitForm::Own && isBlow(hit.type)) {
        constexpr int kAfterBlow = 30;
        m_delay = kAfterBlow;
    }
    m_hits.push_back(std::move(hit));
}

// For effects on the other side, a burden of the user's own turns the direction round: OwnBind
// used by an ally is seen on the allies. What isn't listed stays on the user's side.
Team Hits::sideOf(SeenOn on, EffectType type) const {
    switch (on) {
    case SeenOn::Party: return Team::Allies;
    case SeenOn::Enemies: return Team::Enemies;
    case SeenOn::Blow:
    case SeenOn::OtherSide: return isOwnBurden(type) ? m_user.team : otherTeam(m_user.team);
    default: return m_user.team;
    }
}

// Whether the actor shakes a bind off altogether.
bool Hits::resists(Actor& actor, const SkillEffect& effect) const {
    const auto type = static_cast<EffectType>(effect.type);
    // The party can be bound by its own skills through one type and by enemies through another.
    // Which one counts depends on who uses it, and only allies are asked.
    const EffectType bind = m_user.team == Team::Allies ? EffectType::OwnBind : EffectType::Bind;
    if (type != bind || actor.team != Team::Allies) {
        return false;
    }
    // The rule wants somewhere to write what it does. Here just the turns left matter, so this is
    // thrown away.
    Outcome unseen;
    const auto turns = static_cast<int>(effect.args.integer("turn"));
    // An effect of no turns isn't counted as shaken off. With 3 turns, an actor left with 0
    // resists, while one left with 1 is struck.
    return turns > 0 && turnsAfterResists(m_battle, &actor, Hindrance::Bind, turns, unseen) <= 0;
}

// An actor goes into one of the two lists and not both, so whoever resists doesn't also show the
// hit.
void Hits::strike(SkillHit& hit, const SkillEffect& effect, Actor& actor) const {
    (resists(actor, effect) ? hit.resisting : hit.targets).emplace_back(&actor);
}

void Hits::aimAtOne(SkillHit& hit, const SkillEffect& effect, SeenOn on) {
    // In a battle for two the blow is shown even if the skill's animation was the blow, since
    // animationOf then picks the shared short form.
    if (!m_battle.isCoop() && hasStruck(hit, effect)) {
        return;
    }
    const bool isCure = infoOf(hit.type).animation == "=cure";
    // A blow at one and a cure have an animation of their own.
    hit.animation = isBlow(hit.type) ? animationOf(effect, true)
                                     : effectAnimation(m_user, effect) + (isCure ? "_single" : "");
    // These fall on the user, whatever target has been chosen.
    const bool isOwn = on == SeenOn::Field || on == SeenOn::User || isOwnBurden(hit.type);
    // An effect without a skill brings its own target, since the user may be aiming at somebody
    // else by now.
    Actor* const target = isOwn ? &m_user : m_came ? m_came->target.get() : m_user.target.get();
    // Only hits on enemies are tested. One on the party is shown even if it can't touch its
    // target.
    const bool isTested = sideOf(on, hit.type) == Team::Enemies && !strikesAnybody(on, hit.type);
    // With no target, or one that can't be touched, the name set above has to go, or the animation
    // would be left with nobody to play on.
    if (!target || (isTested && !isTouched(effect, *target))) {
        hit.animation.clear();
        return;
    }
    strike(hit, effect, *target);
}

void Hits::aimAtAll(SkillHit& hit, const SkillEffect& effect, SeenOn on) {
    const HitLook& look = infoOf(hit.type).hit;
    if (look.isOnlyAtOne || hasStruck(hit, effect)) {
        return;
    }
    hit.animation = animationOf(effect, false);
    // These play once for the whole field instead of on each target.
    hit.isForAll = on == SeenOn::Field || on == SeenOn::Blow || look.isForced;
    if (hit.type == EffectType::ExceedAttribute) {
        // With a cut-in the large animation replaces the usual one, and the user's portrait takes
        // the place of its dummy. Either way the hit names no targets.
        if (effect.args.integer("need_cutin") != 0) {
            hit.isForAll = true;
            hit.animation = "attribute_supernaturalization_standby_cutin_enemy";
            hit.pictures = {{"attribute_supernaturalization_standby_cutin_r_dummy.png",
                             "character_" + m_user.fileKey() + "_r.png"}};
        }
        return;
    }
    if (hit.type == EffectType::EnemyHurtsSelf) {
        aimAtHurt(hit, effect);
        return;
    }
    if (on == SeenOn::Field) {
        // A skill may throw the other side back, but not for what is done to one's own.
        const bool isCancel =
            hit.type == EffectType::CancelStates || hit.type == EffectType::CancelEnemyStates;
        const auto meant = static_cast<Team>(effect.args.integer("target_team"));
        // An ally's CancelStates meant for the allies strikes nobody here; meant for the enemies,
        // it lists all of them on the field. Other types list the other side whichever team they
        // name. An effect that came without a skill lists nobody.
        if (!m_came && (!isCancel || meant != m_user.team)) {
            m_battle.field.party(otherTeam(m_user.team)).each([&hit](Actor& actor) {
                if (actor.isOnField()) {
                    hit.targets.emplace_back(&actor);
                }
            });
        }
        return;
    }
    if (on == SeenOn::User) {
        strike(hit, effect, m_user);
        return;
    }
    m_battle.field.party(sideOf(on, hit.type)).each([&](Actor& actor) {
        const bool isThere =
            actor.isOnField() && !(sparesAvoiding(hit.type) && actor.avoidsStates());
        // This narrows down one case only: OwnBind at "self_and_neighbor" leaves out allies who
        // don't stand next to the user. In all other cases everybody passes.
        const bool isBeside = hit.type != EffectType::OwnBind ||
                              hit.location != "self_and_neighbor" || &actor == &m_user ||
                              areNeighbours(actor, m_user);
        if (isThere && isBeside && (strikesAnybody(on, hit.type) || isTouched(effect, actor))) {
            strike(hit, effect, actor);
        }
    });
    // A forced hit plays once for all and would be seen even with nobody struck. Clearing the name
    // also keeps add from counting it among the shared ones.
    if (look.isForced && hit.targets.empty()) {
        hit.animation.clear();
    }
}

// An enemy hurts itself, or those of its side whom the effect names.
void Hits::aimAtHurt(SkillHit& hit, const SkillEffect& effect) const {
    const std::vector<uint64_t> ids = effect.args.ids("enemy_id");
    // Without names, "all" plays the full animation once, and any other location means the user
    // alone.
    if (ids.empty() && hit.location == "all") {
        hit.isForAll = true;
        return;
    }
    hit.animation += hit.animation.empty() ? "" : "_single";
    if (ids.empty()) {
        strike(hit, effect, m_user);
        return;
    }
    // Names that fit no standing enemy are passed over, so the hit may end up without targets.
    m_battle.field.enemies.each([&](Actor& enemy) {
        if (enemy.isStanding() && contains(ids, enemy.parameter.userCharacterId)) {
            strike(hit, effect, enemy);
        }
    });
}

// Each blow strikes somebody by chance, or all. Whoever has an animation of his own for it begins
// with that.
void Hits::addBarrage(SkillHit hit, const SkillEffect& effect) {
    constexpr int kMostBlows = 99;
    const bool isAtOne = hit.location == "single" || hit.location == "random";
    const Team side = otherTeam(m_user.team);
    hit.isOfBarrage = true;
    hit.isForAll = !isAtOne;
    hit.animation = m_form == HitForm::Ship && !isAtOne ? "" : animationOf(effect, isAtOne);
    // Asked as if for all, this gives the character's own animation even in a battle for two,
    // where the name for one target is the shared one.
    const std::string own = animationOf(effect, false);
    const std::string shared = effectAnimation(m_user, effect);
    // The opening hit has no targets and plays once. It carries the barrage mark too, so take
    // doesn't drop it as a repeat.
    if (m_form != HitForm::Ship && isAtOne && own != shared) {
        SkillHit first = hit;
        first.isForAll = true;
        m_hits.push_back(std::move(first));
        // The blows after the opening use the character's short file if there is one. In a battle
        // for two the names differ, and the shared short form is taken.
        const bool hasShort = UtilityForFile::isExistFile(own + "_single.ssd");
        hit.animation = (hasShort && hit.animation == own ? own : shared) + "_single";
    }
    // Each blow becomes a hit of its own, so the number is kept within 0 and 99: 250 gives 99, and
    // a negative number gives none.
    const auto blows = std::clamp<int64_t>(effect.args.integer("hit"), 0, kMostBlows);
    for (int64_t i = 0; i < blows; ++i) {
        // The same pattern serves for all blows, so the last blow's targets must go first.
        hit.targets.clear();
        if (!isAtOne) {
            m_battle.field.party(side).each([&hit](Actor& actor) {
                if (actor.isOnField()) {
                    hit.targets.emplace_back(&actor);
                }
            });
        } else if (Actor* const target = drawTarget(m_battle, side)) {
            hit.targets.emplace_back(target);
        }
        // If nobody could be struck, the blow is left out altogether.
        if (!hit.targets.empty()) {
            m_hits.push_back(hit);
        }
    }
}

std::vector<SkillHit> Hits::take() {
    // Several effects that force the enemies are shown as one.
    for (size_t i = 0; m_shared.size() > 1 && i < m_shared.size(); ++i) {
        // The first one takes the common animation and the others lose theirs but stay in the list
        // with their targets. A single one keeps its own. The indices hold only until the sort
        // below.
        m_hits[m_shared[i]].animation = i == 0 ? "lite_force_compulsion" : "";
    }
    // It must be stable: effects of equal order stay as the skill has them, and a barrage's
    // opening stays ahead of its blows.
    std::ranges::stable_sort(m_hits, {},
                             [](const SkillHit& hit) { return infoOf(hit.type).order; });
    // What looks the same is shown once.
    std::vector<SkillHit> hits;
    for (SkillHit& hit : m_hits) {
        // Compared by type and location, so the same effect at "single" and at "all" is shown
        // twice. The first one stays, and a repeat goes together with its targets. Blows of a
        // barrage are alike by nature and are all kept.
        const bool isShown = !hit.isOfBarrage && std::ranges::any_of(hits, [&](const auto& other) {
            return other.type == hit.type && other.location == hit.location;
        });
        if (!isShown) {
            hits.push_back(std::move(hit));
        }
    }
    return hits;
}

}  // namespace

std::vector<SkillHit> hitsOf(Battle& battle, Actor& user, std::span<const SkillEffect> effects,
                             std::span<const SkillCondition> conditions, HitForm form,
                             const ConditionMoment& moment) {
    Hits hits(battle, user, form);
    for (size_t i = 0; i < effects.size(); ++i) {
        if (effectActs(battle, conditions, i, &user, moment)) {
            // The index in the skill goes along, so that if effect 0 doesn't act, the hit of
            // effect 1 still says 1.
            hits.add(i, effects[i]);
        }
    }
    return hits.take();
}

// The user must be set. The shared form means that no skill animation stands for the blow, so a
// blow is shown here. The only effect has place 0.
std::vector<SkillHit> hitsOf(Battle& battle, const Came& came, int delay) {
    Hits hits(battle, *came.user, HitForm::Shared, &came, delay);
    hits.add(0, came.effect);
    return hits.take();
}

}  // namespace Quest
