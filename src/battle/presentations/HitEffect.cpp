/*
 * Turns the hits of a skill or of a stored effect into animations on the field and lets the marks
 * in those animations drive what happens. showHit decides how many HitEffects a hit needs and
 * gives each a copy of the same report. A HitEffect waits out its delay, takes its place, makes
 * the struck recoil at its marks and then lets go of the report. Whoever waits for the hit can go
 * on once all copies are gone.
 */
#include "battle/presentations/HitEffect.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/FortressWays.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/rules/HitDamage.h"
#include "battle/run/BattleRun.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// Its party stands as one: combined, or in a fortress.
bool isOneOfAll(const BattleRun& run, const Actor& actor) {
    const BattleField& field = run.battle->fieldOf(actor);
    return actor.team == Team::Allies && (field.fortressActor() || field.isCombined());
}

engine::Point placeOf(const BattleRun& run, const HitEffect::Look& look) {
    if (!look.at) {
        return UtilityForKorvel::getGameWindowCenter();
    }
    if (!isOneOfAll(run, *look.at)) {
        return standOf(*look.at);
    }
    const Actor* const fortress = run.battle->fieldOf(*look.at).fortressActor();
    // Of a party that stands as one, each member has a mark above it. What is done to the member is
    // seen there; the figure takes the rest.
    const CharacterPlace& place = look.at->transform;
    // The marks follow the member's place in the party: column 1 and row 2 give x = 50 - 21 = 29
    // and y = 279 - 46 = 233.
    return look.isState ? engine::Point{50 - 21 * static_cast<float>(place.column),
                                        279 - 23 * static_cast<float>(place.row)}
                        : standOf(fortress ? *fortress : *look.at);
}

}  // namespace

// The base class is built before the members, so it can still read look before that is moved into
// m_look; the body has to use m_look. Without a player no mark is listened to, and tick() makes a
// blow recoil instead.
HitEffect::HitEffect(BattleRun& run, const engine::Ref<Actor>& user, Look look, Report report)
    : Effect(run, look.animation.empty() ? "" : look.animation + ".ssd", {}, FieldDepth::Hit,
             look.pictures),
      m_user(user),
      m_look(std::move(look)),
      m_report(std::move(report)) {
    if (!player()) {
        return;
    }
    player()->setNoCache(true);
    // What has no place lies over the chips, too, where slots change. A character's own blow stays
    // in the field.
    if (!m_look.at && m_look.animation.find("skill_effect") == std::string::npos) {
        place(player(), ScreenDepth::CutIn);
    }
    constexpr int kTicksOfFall = 60;
    // Nothing can be seen before the fortress has fallen.
    m_look.delay += run.waits->any({Wait::Fortress}) ? kTicksOfFall : 0;
    // With a delay of 3 the third tick calls begin() and returns, and Effect::tick is first
    // reached in the fourth. A delay of 0 begins right here, which is why the fall of the fortress
    // must be added before this.
    setVisible(false);
    if (m_look.delay <= 0) {
        begin();
    }
    run.events->addListener<AnimationSkip>(this);
    onEachMark("knockback", [this] { strike(); });
    if (m_look.strikeBlow) {
        onEachMark("add_damage", [this] { strikeBlow(); });
    }
    // The same mark may stand in several frames, and each makes the struck recoil. With marks at
    // 12, 20 and 31 the report is held until 31.
    if (const int last = lastFrameOf("knockback"); last >= 0) {
        onEachMark("knockback", [this, last] {
            if (player()->getCurrentFrame() >= last) {
                m_report.reset();
            }
        });
    }
    onEachMark("knockout", [this] { m_report.reset(); });
}

void HitEffect::begin() {
    if (!player()) {
        return;
    }
    setVisible(true);
    player()->setPosition(placeOf(m_run, m_look) + m_look.offset);
    // The background copies the player's position, so this has to come after the position is set.
    if (lastFrameOf("bg_effect") >= 0) {
        m_run.elements->add<Effect>(motionFile(*m_user, "skill_effect_bg"), player()->getPosition(),
                                    FieldDepth::AttackBackdrop);
    }
}

void HitEffect::tick() {
    if (m_look.delay > 0) {
        if (--m_look.delay == 0) {
            begin();
        }
        return;
    }
    if (!player()) {
        if (m_look.isBlow) {
            strike();
        }
    } else if (m_look.endsWithVictim && m_look.at && !m_look.at->isStanding()) {
        player()->tail();
    }
    // The fade only lowers the opacity and doesn't end the element. It stays at 0 once half a
    // second has passed, while the animation runs on to its end.
    if (player() && m_ticksFaded >= 0) {
        constexpr int kTicks = BattleRun::TICKS_PER_SECOND / 2;
        const int left = std::max(0, kTicks - ++m_ticksFaded);
        player()->setOpacity(static_cast<uint8_t>(255 * left / kTicks));
    }
    if (player() && m_look.isState) {
        // Whoever has got the state may be on his way.
        player()->setPosition(placeOf(m_run, m_look) + m_look.offset);
    }
    Effect::tick();
    // An animation without any of the marks gives up its report here. After an earlier reset this
    // does nothing.
    if (hasEnded()) {
        m_report.reset();
    }
}

void HitEffect::strike() {
    recoil(m_run, m_user, m_look.struck);
}

void HitEffect::strikeBlow() {
    // Once a blow has answered false, the first condition keeps later marks from dealing another,
    // though the fading animation still reaches them.
    if (m_ticksFaded < 0 && !m_look.strikeBlow()) {
        m_ticksFaded = 0;
        m_report.reset();
    }
}

void HitEffect::hear(const AnimationSkip& event) {
    // A skip only leads forward: at frame 15 an event for frame 10 changes nothing. In an
    // animation of 40 frames, one for frame 50 leads to 39, the last.
    if (player() && player()->getCurrentFrame() < event.frame) {
        player()->specifyFrame(std::min(event.frame, player()->getTotalFrame() - 1));
    }
}

void recoil(BattleRun& run, const engine::Ref<Actor>& user, const SkillHit::Actors& struck) {
    for (const engine::Ref<Actor>& actor : struck) {
        if (CharacterScElm* const character = run.elements->character(*actor)) {
            character->order(orders::KnockBack{user, DamageKind::Skill});
        }
    }
    // The screen shakes once for the whole list, even if none of the struck has a character on the
    // screen.
    if (!struck.empty()) {
        run.elements->shakeScreen(ScreenShake::EnemyHit);
    }
}

void showHit(BattleRun& run, Actor& user, const SkillHit& hit, const Report& report,
             const std::function<engine::Point(const Actor&)>& offsetAt) {
    if (!hit.sound.empty()) {
        playBattleSE(hit.sound);
    }
    const engine::Ref<Actor> from(&user);
    const bool isBlow = infoOf(hit.type).animation == "=attack";
    const bool isNewForm = infoOf(hit.type).animation == "lite_transform";
    const auto add = [&](const std::string& animation, const engine::Ref<Actor>& at,
                         const SkillHit::Actors& struck) {
        const bool endsWithVictim =
            hit.type == EffectType::ParalyseEnemy || hit.type == EffectType::BountyHead;
        const engine::Point offset = at && offsetAt ? offsetAt(*at) : engine::Point();
        // These values are matched to the fields of Look by position, so a new or moved field
        // there must be followed here.
        run.elements->add<HitEffect>(
            from,
            HitEffect::Look{animation, at, struck, hit.pictures, hit.delay, endsWithVictim,
                            hit.isState, isBlow, offset, hit.strikeBlow},
            report);
    };
    for (const engine::Ref<Actor>& actor : hit.resisting) {
        add("team_skill_bind_cancel", actor, {});
    }
    if (hit.isForAll) {
        add(hit.animation, {}, hit.targets);
        return;
    }
    // A copy, so that leaving out the sheltered doesn't change the hit itself.
    SkillHit::Actors seen = hit.targets;
    // Nobody sees into the fortress.
    std::erase_if(seen,
                  [&](const auto& actor) { return isNewForm && isSheltered(*run.battle, *actor); });
    // Only the first target is asked, so this counts on all of them belonging to the same party.
    // The one animation carries the whole list, and everybody recoils at its marks. States are
    // left out because each member has a mark of his own for them.
    if (!hit.isState && !seen.empty() && isOneOfAll(run, *seen.front())) {
        // An animation for each would lie over the others.
        add(hit.animation, seen.front(), seen);
        return;
    }
    for (const engine::Ref<Actor>& actor : seen) {
        add(hit.animation, actor, {actor});
    }
}

int showEffect(BattleRun& run, const Came& came, int delay) {
    int ticks = 0;
    // Heard, too, when the effect was put off some turns ago.
    if (came.isHeard || came.effect.args.has("is_zema_zema")) {
        playBattleSE("se_quest_coop_cutin.ogg");
    }
    for (const SkillHit& hit : hitsOf(*run.battle, came, delay)) {
        showHit(run, *came.user, hit, {});
        if (!hit.animation.empty()) {
            // This player is made only to read its length, counting one frame as one tick. Hits of
            // 40 and 65 frames give 65; the delay isn't part of the answer.
            const RZSSPlayer* const player = RZSSPlayer::create(hit.animation + ".ssd", 1);
            ticks = std::max(ticks, player ? player->getTotalFrame() : 0);
        }
    }
    return ticks;
}

}  // namespace Quest
