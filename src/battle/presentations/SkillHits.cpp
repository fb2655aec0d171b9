#include "battle/presentations/SkillHits.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/passives/Resists.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/rules/Outcome.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/Reach.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

enum class Whom { Nobody, User, OwnSide, OtherSide, Allies, Enemies };
enum class Where {
    Nowhere,
    OnEach,
    ForAll,
    // Once, if there is anybody to strike.
    ForAny,
};

// Kinds of hits that need a word of their own; the others are only rows of the table.
enum Kind : int {
    UNSEEN = 0,
    DAMAGE = 1,
    CURE = 2,
    OWN_BIND = 4,
    DEADLY_POISON = 6,
    BARRAGE = 8,
    SLOT_BLOW = 9,
    SKILL_BIND_ENDS = 11,
    NEW_FORM = 12,
    NEW_CHARACTER = 13,
    NEW_TOYS = 14,
    EXCHANGE = 15,
    SOUND = 22,
    CHANGE = 24,
    HURTS_ITSELF = 25,
    EXCEED_ALL = 28,
    LAST = 35,
};

// These don't wait for the blow before them.
constexpr std::array kPrompt{NEW_FORM, NEW_CHARACTER, CHANGE};
// Nothing of these is seen in the middle.
constexpr std::array kOnlyAtOne{DEADLY_POISON, NEW_TOYS, CHANGE};

// The ship's own animation is all that is seen of these, also on single characters.
bool isShownByShip(int kind) {
    constexpr std::array kKinds{DAMAGE, BARRAGE, SLOT_BLOW, EXCHANGE, LAST};
    return contains(kKinds, kind) || (kind >= CHANGE && kind <= EXCEED_ALL);
}

// Enemies' hindrances don't touch who is out of reach.
bool sparesAvoiding(EffectType type) {
    return type == EffectType::Bind || type == EffectType::SkillBind ||
           type == EffectType::Paralyse || type == EffectType::OwnSkillBind;
}

struct Rule {
    Whom whom = Whom::Nobody;
    Where where = Where::Nowhere;
    // Only those whom the effect can touch now.
    bool isTested = true;
    // All it does is to set states, but for a few effects.
    bool setsStates = false;
};

// By the numbers in the column "hit" of the table of effects.
constexpr std::array<Rule, 36> kRules{{
    {},
    {Whom::OtherSide, Where::ForAll, false},
    {Whom::Nobody, Where::ForAll},
    {Whom::OtherSide, Where::OnEach},
    {Whom::OwnSide, Where::OnEach, false},
    {Whom::OwnSide, Where::OnEach},
    {Whom::OtherSide, Where::Nowhere},
    {Whom::User, Where::OnEach, false},
    {Whom::OtherSide, Where::OnEach, false},
    {Whom::OtherSide, Where::ForAll, false},
    {Whom::OtherSide, Where::OnEach, true, true},
    {Whom::OwnSide, Where::OnEach},
    {Whom::User, Where::OnEach, false},
    {Whom::User, Where::OnEach, false},
    {},
    {},
    {Whom::Nobody, Where::ForAll},
    {Whom::Allies, Where::OnEach, true, true},
    {Whom::Enemies, Where::OnEach},
    {Whom::OwnSide, Where::OnEach, true, true},
    {Whom::OwnSide, Where::OnEach, true, true},
    {Whom::OtherSide, Where::OnEach, true, true},
    {},
    {Whom::OtherSide, Where::ForAny},
    {},
    {Whom::User, Where::OnEach, false},
    {Whom::Nobody, Where::ForAll},
    {},
    {Whom::OwnSide, Where::OnEach},
    {Whom::Enemies, Where::ForAny},
    {Whom::Enemies, Where::ForAny},
    {Whom::Enemies, Where::OnEach},
    {Whom::Enemies, Where::OnEach},
    {Whom::Enemies, Where::ForAny},
    {Whom::Enemies, Where::ForAny},
    {Whom::Allies, Where::OnEach, true, true},
}};

int kindOf(const SkillEffect& effect) {
    const EffectInfo& info = infoOf(static_cast<EffectType>(effect.type));
    // Where it has two, the first is for effects that name the party.
    constexpr int kOwnSide = 19;
    const auto team = static_cast<Team>(effect.args.integer("target_team"));
    if (info.allyHit == info.enemyHit || team == Team::Allies) {
        return info.allyHit;
    }
    return info.type == EffectType::DamageCut && team == Team::None ? kOwnSide : info.enemyHit;
}

bool setsState(int kind, EffectType type) {
    using E = EffectType;
    constexpr std::array kOthers{
        E::SkillTurnsDown,         E::SkillTurnsUp,     E::Paralyse,
        E::SkillPenetration,       E::AdditionalDamage, E::AttackPenetration,
        E::StockedAdditionalDamage};
    return kRules[static_cast<size_t>(kind)].setsStates && !contains(kOthers, type);
}

// These burden whoever uses them.
bool isOwnBurden(EffectType type) {
    return type == EffectType::OwnBind || type == EffectType::OwnLeaderSkillBind ||
           type == EffectType::OwnSkillBind || type == EffectType::MaxHpDown;
}

bool isBlow(const SkillHit& hit) {
    return infoOf(hit.type).animation == "=attack";
}

// Builds the hits of one skill, or of an effect that has come without one.
class Hits {
public:
    Hits(Battle& battle, Actor& user, HitForm form, const Came* came = nullptr)
        : m_battle(battle), m_user(user), m_form(form), m_came(came) {}

    void add(size_t place, const SkillEffect& effect);
    std::vector<SkillHit> take();

private:
    bool isLost(const SkillEffect& effect) const;
    bool isTouched(const SkillEffect& effect, Actor& actor) const;
    std::string animationOf(const SkillEffect& effect, bool isAtOne) const;
    bool hasStruck(const SkillHit& hit, const SkillEffect& effect) const;
    void aimAtOne(SkillHit& hit, const SkillEffect& effect, int kind);
    void aimAtAll(SkillHit& hit, const SkillEffect& effect, int kind);
    void addBarrage(SkillHit hit, const SkillEffect& effect);
    bool resists(Actor& actor, const SkillEffect& effect) const;
    void strike(SkillHit& hit, const SkillEffect& effect, Actor& actor) const;
    Team sideOf(Whom whom, EffectType type) const;

    Battle& m_battle;
    Actor& m_user;
    HitForm m_form;
    // It has acted already, so whom it touches can't be asked any more.
    const Came* m_came;
    // After a large blow the others wait a little.
    int m_delay = 0;
    std::vector<SkillHit> m_hits;
    // Places of hits that are shown once for the whole skill.
    std::vector<size_t> m_shared;
};

bool Hits::isTouched(const SkillEffect& effect, Actor& actor) const {
    return m_came ? std::ranges::find(m_came->touched, &actor, &engine::Ref<Actor>::get) !=
                        m_came->touched.end()
                  : mayTouch(m_battle, m_user, effect, actor);
}

std::string Hits::animationOf(const SkillEffect& effect, bool isAtOne) const {
    // The partner sees none of our own blows at one.
    const bool isOwn = m_form == HitForm::Own && !(isAtOne && m_battle.isCoop());
    const std::string shared = effectAnimation(m_user, effect);
    const std::string own = isOwn ? ownEffectAnimation(m_user, effect) : shared;
    return own != shared || !isAtOne || shared.empty() ? own : shared + "_single";
}

// The skill's own animation was the blow, unless the character has another one for it.
bool Hits::hasStruck(const SkillHit& hit, const SkillEffect& effect) const {
    return m_form == HitForm::Own && isBlow(hit) &&
           ownEffectAnimation(m_user, effect) == effectAnimation(m_user, effect);
}

bool Hits::isLost(const SkillEffect& effect) const {
    const CharacterForm& form = m_user.uniqueAbnormalState;
    switch (static_cast<EffectType>(effect.type)) {
    case EffectType::ChangeCharacter:
        return m_battle.field.isCombined() || form.changeCharacterTurns > 0;
    case EffectType::GenericTransform: return form.transformTurns > 0;
    default: return false;
    }
}

void Hits::add(size_t place, const SkillEffect& effect) {
    if (isLost(effect)) {
        return;
    }
    const int kind = kindOf(effect);
    SkillHit hit{
        .effect = place,
        .type = static_cast<EffectType>(effect.type),
        .location = effect.args.text("location"),
        .delay = contains(kPrompt, kind) || effect.args.text("location") == "single" ? 0 : m_delay,
        .isState = setsState(kind, static_cast<EffectType>(effect.type))};
    if (kind == SLOT_BLOW) {
        hit.delay = m_form == HitForm::Own ? 40 : 35;
    }
    if (m_came && m_came->look == Came::Look::OnEach) {
        hit.animation = kind == 0 ? "" : effectAnimation(m_user, effect);
        hit.targets = m_came->touched;
    } else if (effect.args.has("select") || effect.args.has("unselect")) {
        // The player says who it is.
    } else if (kind == UNSEEN) {
        // Only what comes of it is seen.
    } else if (kind == BARRAGE) {
        addBarrage(std::move(hit), effect);
        return;
    } else if (kind == SOUND) {
        hit.sound = "se_status_defense_down.ogg";
    } else if (hit.location == "single") {
        aimAtOne(hit, effect, kind);
    } else {
        aimAtAll(hit, effect, kind);
    }
    if (m_came && m_came->look == Came::Look::Quiet && hit.isForAll) {
        hit.animation.clear();
    }
    if (m_form == HitForm::Ship && (hit.location != "single" || isShownByShip(kind))) {
        hit.animation.clear();
    }
    if (kRules[static_cast<size_t>(kind)].where == Where::ForAny && !hit.animation.empty()) {
        m_shared.push_back(m_hits.size());
    }
    if (m_form == HitForm::Own && isBlow(hit)) {
        constexpr int kAfterBlow = 30;
        m_delay = kAfterBlow;
    }
    m_hits.push_back(std::move(hit));
}

Team Hits::sideOf(Whom whom, EffectType type) const {
    switch (whom) {
    case Whom::Allies: return Team::Allies;
    case Whom::Enemies: return Team::Enemies;
    case Whom::OtherSide: return isOwnBurden(type) ? m_user.team : otherTeam(m_user.team);
    default: return m_user.team;
    }
}

// Shakes a bind off altogether.
bool Hits::resists(Actor& actor, const SkillEffect& effect) const {
    const auto type = static_cast<EffectType>(effect.type);
    const EffectType bind = m_user.team == Team::Allies ? EffectType::OwnBind : EffectType::Bind;
    if (type != bind || actor.team != Team::Allies) {
        return false;
    }
    Outcome unseen;
    const auto turns = static_cast<int>(effect.args.integer("turn"));
    return turns > 0 && turnsAfterResists(m_battle, &actor, Hindrance::Bind, turns, unseen) <= 0;
}

void Hits::strike(SkillHit& hit, const SkillEffect& effect, Actor& actor) const {
    (resists(actor, effect) ? hit.resisting : hit.targets).emplace_back(&actor);
}

void Hits::aimAtOne(SkillHit& hit, const SkillEffect& effect, int kind) {
    if (!m_battle.isCoop() && hasStruck(hit, effect)) {
        return;
    }
    const Rule& rule = kRules[static_cast<size_t>(kind)];
    // A blow at one and a cure have an animation of their own.
    hit.animation = isBlow(hit)    ? animationOf(effect, true)
                    : kind == CURE ? effectAnimation(m_user, effect) + "_single"
                                   : effectAnimation(m_user, effect);
    const bool isOwn = rule.whom == Whom::Nobody || rule.whom == Whom::User ||
                       isOwnBurden(hit.type) || kind == SKILL_BIND_ENDS;
    Actor* const target = isOwn ? &m_user : m_user.target.get();
    const bool isTested = sideOf(rule.whom, hit.type) == Team::Enemies && rule.isTested;
    if (!target || (isTested && !isTouched(effect, *target))) {
        hit.animation.clear();
        return;
    }
    strike(hit, effect, *target);
}

void Hits::aimAtAll(SkillHit& hit, const SkillEffect& effect, int kind) {
    if (contains(kOnlyAtOne, kind) || hasStruck(hit, effect)) {
        return;
    }
    const Rule& rule = kRules[static_cast<size_t>(kind)];
    hit.animation = animationOf(effect, false);
    hit.isForAll = rule.where != Where::OnEach;
    if (kind == EXCEED_ALL) {
        if (effect.args.integer("need_cutin") != 0) {
            hit.isForAll = true;
            hit.animation = "attribute_supernaturalization_standby_cutin_enemy";
            hit.pictures = {{"attribute_supernaturalization_standby_cutin_r_dummy.png",
                             "character_" + m_user.fileKey() + "_r.png"}};
        }
        return;
    }
    if (rule.whom == Whom::Nobody) {
        return;
    }
    const std::vector<uint64_t> ids = effect.args.ids("enemy_id");
    if (kind == HURTS_ITSELF && ids.empty() && hit.location == "all") {
        hit.isForAll = true;
        return;
    }
    hit.animation += kind == HURTS_ITSELF && !hit.animation.empty() ? "_single" : "";
    if (kind == HURTS_ITSELF && !ids.empty()) {
        m_battle.field.enemies.each([&](Actor& enemy) {
            if (enemy.isStanding() && contains(ids, enemy.parameter.userCharacterId)) {
                strike(hit, effect, enemy);
            }
        });
        return;
    }
    if (rule.whom == Whom::User) {
        strike(hit, effect, m_user);
        return;
    }
    m_battle.field.party(sideOf(rule.whom, hit.type)).each([&](Actor& actor) {
        const bool isThere =
            actor.isOnField() && !(sparesAvoiding(hit.type) && actor.avoidsStates());
        const bool isBeside = kind != OWN_BIND || hit.location != "self_and_neighbor" ||
                              &actor == &m_user || areNeighbours(actor, m_user);
        const bool isBound = kind != SKILL_BIND_ENDS || actor.abnormalState.skillBindTurns > 0;
        if (isThere && isBeside && isBound && (!rule.isTested || isTouched(effect, actor))) {
            strike(hit, effect, actor);
        }
    });
    if (rule.where == Where::ForAny && hit.targets.empty()) {
        hit.animation.clear();
    }
}

// Each blow strikes somebody by chance, or all. Whoever has an animation of his own for it begins
// with that.
void Hits::addBarrage(SkillHit hit, const SkillEffect& effect) {
    constexpr int kMostBlows = 99;
    const bool isAtOne = hit.location == "single" || hit.location == "random";
    const Team side = otherTeam(m_user.team);
    hit.isOfBarrage = true;
    hit.isForAll = !isAtOne;
    hit.animation = m_form == HitForm::Ship ? "" : animationOf(effect, isAtOne);
    if (m_form != HitForm::Ship && isAtOne &&
        animationOf(effect, false) != effectAnimation(m_user, effect)) {
        SkillHit first = hit;
        first.isForAll = true;
        m_hits.push_back(std::move(first));
    }
    if (isAtOne && !hit.animation.empty() &&
        UtilityForFile::isExistFile(hit.animation + "_single.ssd")) {
        hit.animation += "_single";
    }
    const auto blows = std::clamp<int64_t>(effect.args.integer("hit"), 0, kMostBlows);
    for (int64_t i = 0; i < blows; ++i) {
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
        if (!hit.targets.empty()) {
            m_hits.push_back(hit);
        }
    }
}

std::vector<SkillHit> Hits::take() {
    // Several that force the enemies look like one.
    for (size_t i = 0; m_shared.size() > 1 && i < m_shared.size(); ++i) {
        m_hits[m_shared[i]].animation = i == 0 ? "lite_force_compulsion" : "";
    }
    std::ranges::stable_sort(m_hits, {},
                             [](const SkillHit& hit) { return infoOf(hit.type).order; });
    // What looks the same is shown once.
    std::vector<SkillHit> hits;
    for (SkillHit& hit : m_hits) {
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
            hits.add(i, effects[i]);
        }
    }
    return hits.take();
}

std::vector<SkillHit> hitsOf(Battle& battle, const Came& came) {
    Hits hits(battle, *came.user, HitForm::Shared, &came);
    hits.add(0, came.effect);
    return hits.take();
}

}  // namespace Quest
