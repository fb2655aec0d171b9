#include "battle/presentations/HitEffect.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/StateEffects.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/passives/MemberSkills.h"
#include "battle/presentations/SkillFiles.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

engine::Point placeOf(const BattleRun& run, const Actor* actor) {
    if (!actor) {
        return UtilityForKorvel::getGameWindowCenter();
    }
    // The fortress takes what is meant for its crew.
    const BattleField& field = run.battle->field;
    const Actor* const fortress = field.fortressActor();
    const Actor& struck = actor->team == Team::Allies && fortress ? *fortress : *actor;
    return standOf(struck);
}

}  // namespace

HitEffect::HitEffect(BattleRun& run, const engine::Ref<Actor>& user, const Look& look,
                     Report report)
    : Effect(run, look.animation.empty() ? "" : look.animation + ".ssd",
             placeOf(run, look.at.get()), FieldDepth::Hit, look.pictures),
      m_user(user),
      m_struck(look.struck),
      m_delay(look.delay),
      m_victim(look.endsWithVictim ? look.at : engine::Ref<Actor>()),
      m_report(std::move(report)) {
    if (!player()) {
        return;
    }
    player()->setNoCache(true);
    constexpr int kTicksOfFall = 60;
    // It can be seen once the fortress has fallen.
    m_delay += run.waits->any({Wait::Fortress}) ? kTicksOfFall : 0;
    setVisible(m_delay <= 0);
    if (lastFrameOf("bg_effect") >= 0) {
        run.elements->add<Effect>(motionFile(*user, "skill_effect_bg"), player()->getPosition(),
                                  FieldDepth::AttackBackdrop);
    }
    run.events->addListener<AnimationSkip>(this);
    onEachMark("knockback", [this] { strike(); });
    if (const int last = lastFrameOf("knockback"); last >= 0) {
        onEachMark("knockback", [this, last] {
            if (player()->getCurrentFrame() >= last) {
                m_report.reset();
            }
        });
    }
    onEachMark("knockout", [this] { m_report.reset(); });
}

void HitEffect::tick() {
    if (m_delay > 0) {
        --m_delay;
        setVisible(m_delay == 0);
        return;
    }
    if (!player()) {
        strike();
    } else if (m_victim && !m_victim->isStanding()) {
        player()->tail();
    }
    Effect::tick();
    if (hasEnded()) {
        m_report.reset();
    }
}

void HitEffect::strike() {
    recoil(m_run, m_user, m_struck);
}

void HitEffect::hear(const AnimationSkip& event) {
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
    if (!struck.empty()) {
        run.elements->shakeScreen(ScreenShake::EnemyHit);
    }
}

void showHit(BattleRun& run, Actor& user, const SkillHit& hit, const Report& report) {
    if (!hit.sound.empty()) {
        playBattleSE(hit.sound);
    }
    const engine::Ref<Actor> from(&user);
    const auto add = [&](const std::string& animation, const engine::Ref<Actor>& at,
                         const SkillHit::Actors& struck) {
        const bool endsWithVictim =
            hit.type == EffectType::ParalyseEnemy || hit.type == EffectType::BountyHead;
        run.elements->add<HitEffect>(
            from, HitEffect::Look{animation, at, struck, hit.pictures, hit.delay, endsWithVictim},
            report);
    };
    // Only blows throw anybody back.
    const bool isBlow = infoOf(hit.type).animation == "=attack";
    for (const engine::Ref<Actor>& actor : hit.resisting) {
        add("team_skill_bind_cancel", actor, {});
    }
    if (hit.isForAll) {
        add(hit.animation, {}, isBlow ? hit.targets : SkillHit::Actors());
        return;
    }
    if (hit.type == EffectType::EndSkillBind) {
        for (const engine::Ref<Actor>& actor : hit.targets) {
            showResist(run, actor.get(), Hindrance::SkillBind);
        }
        return;
    }
    for (const engine::Ref<Actor>& actor : hit.targets) {
        add(hit.animation, actor, isBlow ? SkillHit::Actors{actor} : SkillHit::Actors());
    }
}

int showEffect(BattleRun& run, const Came& came, int delay) {
    int ticks = 0;
    for (SkillHit& hit : hitsOf(*run.battle, came)) {
        hit.delay += delay;
        showHit(run, *came.user, hit, {});
        if (!hit.animation.empty()) {
            const RZSSPlayer* const player = RZSSPlayer::create(hit.animation + ".ssd", 1);
            ticks = std::max(ticks, player ? player->getTotalFrame() : 0);
        }
    }
    return ticks;
}

}  // namespace Quest
