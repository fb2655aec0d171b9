#include "battle/characters/SpecialStep.h"

#include <algorithm>
#include <functional>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/CooperationHit.h"
#include "battle/presentations/FieldShade.h"
#include "battle/presentations/JointCutIns.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/SpecialMarks.h"
#include "battle/special/Cooperations.h"
#include "battle/special/SpecialSkills.h"

namespace Quest {

SpecialStep::SpecialStep(CharacterScElm& character, const orders::Attack& attack)
    : m_character(character), m_attack(attack) {}

void SpecialStep::start() {
    Battle& battle = m_character.battle();
    Actor& actor = m_character.actor();
    const bool isVain = battle.field.enemies.all(std::not_fn(&Actor::isAlive));
    if (isVain || battle.field.status.teamHp <= 0) {
        return;
    }
    m_owner = m_attack.member ? m_attack.member : engine::Ref<Actor>(&actor);
    if (m_attack.kind == orders::AttackKind::SuperCooperation) {
        const std::vector<Actor*> fellows = fellowsOf(battle, *m_owner);
        tellPartner(m_character.run(), m_owner.get(),
                    {m_attack.partners.begin(), m_attack.partners.end()});
        tellPartner(m_character.run(), nullptr, {fellows.begin(), fellows.end()});
    } else if (!isJoined()) {
        tellPartner(m_character.run(), *m_owner, SkillKind::LastTap);
    }
    m_cutIn = playCutIns(m_character.run(), cutIns());
}

std::vector<CutInLook> SpecialStep::cutIns() const {
    const Battle& battle = m_character.battle();
    const Joining members(m_attack.partners.begin(), m_attack.partners.end());
    switch (m_attack.kind) {
    case orders::AttackKind::Cooperation:
        return {cooperationCutIn(
            battle, battle.quest.cooperations[static_cast<size_t>(m_attack.cooperation)], members)};
    case orders::AttackKind::SuperCooperation: {
        const std::vector<Actor*> fellows = fellowsOf(m_character.battle(), *m_owner);
        std::vector looks = fellowCutIns(battle, {fellows.begin(), fellows.end()});
        looks.insert(looks.begin(), superCooperationCutIn(battle, *m_owner, members));
        return looks;
    }
    case orders::AttackKind::SkillCooperation: {
        const auto& effects = m_owner->skill.effects;
        const auto joining = std::ranges::find(
            effects, static_cast<int>(EffectType::SkillCooperation), &SkillEffect::type);
        return {skillCooperationCutIn(battle, joining == effects.end() ? SkillEffect() : *joining,
                                      members)};
    }
    default: return {cutInOf(m_character.run(), *m_owner, CutInKind::LastTap).look};
    }
}

bool SpecialStep::tick() {
    if (m_cutIn && !m_cutIn->hasEnded()) {
        return true;
    }
    if (m_owner) {
        if (isJoined()) {
            m_character.run().elements->add<AfterSpeed>();
        }
        takeEffect();
        callPartners();
    }
    return false;
}

void SpecialStep::takeEffect() {
    if (m_attack.kind == orders::AttackKind::SkillCooperation) {
        return;
    }
    Battle& battle = m_character.battle();
    if (m_attack.kind == orders::AttackKind::Cooperation) {
        const auto& effects =
            battle.quest.cooperations[static_cast<size_t>(m_attack.cooperation)].effects;
        showCooperationHit(m_character.run(),
                           effects.empty() ? "" : effects.front().args.text("location"));
    }
    const Special special = isJoined() ? Special::SuperCooperation : Special::LastTap;
    Outcome outcome;
    useSpecial(battle, *m_owner, m_character.actor(), special, outcome);
    m_character.run().logic->show(outcome);
    showSpecialMarks(m_character.run(), m_character.actor(),
                     isJoined() ? m_owner->superCooperation : m_owner->lastTapSkill);
}

void SpecialStep::callPartners() {
    for (const engine::Ref<Actor>& partner : m_attack.partners) {
        CharacterScElm* const character = m_character.run().elements->character(*partner);
        if (character && character != &m_character) {
            partner->status.waitMark = -1;
            orders::Attack joined{.tap = m_attack.tap};
            joined.tap.attacker = partner.get();
            character->order(joined);
        }
    }
}

}  // namespace Quest
