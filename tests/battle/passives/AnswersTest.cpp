#include <gtest/gtest.h>

#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainBlows.h"
#include "battle/passives/EffectChanges.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Health.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/rules/Turns.h"
#include "battle/skills/Answers.h"
#include "battle/skills/SkillEngine.h"
#include "tests/battle/InForce.h"
#include "tests/battle/passives/Crew.h"

// What captains and members do because of something that has happened.
namespace Quest {
namespace {

using enum Whose;

constexpr const char* kBlow = R"([{"type":2,"value":500,"location":"single"}])";

template <class Entry>
int count(const Outcome& outcome, const std::function<bool(const Entry&)>& isMeant) {
    return static_cast<int>(
        std::ranges::count_if(outcome.entries, [&isMeant](const Outcome::Entry& entry) {
            const auto* const found = std::get_if<Entry>(&entry);
            return found && isMeant(*found);
        }));
}

// Nobody has aimed when an effect comes without a skill.
TEST(Answers, StrikeTheMarkedEnemy) {
    struct Case {
        const char* name;
        Whose whose;
        SkillEffect effect;
        void (*happen)(Crew& crew, Outcome& outcome);
    };
    const auto answerTo = []<CaptainTrigger TRIGGER>() {
        return [](Crew& crew, Outcome& outcome) { answer(crew.battle, {TRIGGER}, outcome); };
    };
    const Case cases[]{
        {"after the attacks", Captain,
         effect(54, {{"skill_type", "2"}, {"value", "500"}, {"location", "single"}}),
         [](Crew& crew, Outcome& outcome) {
             strikeBySkills(crew.battle, CaptainTrigger::AfterAttack, outcome);
         }},
        {"as a wave opens", Captain, effect(80, {{"wave_count", "1"}, {"effects", kBlow}}),
         answerTo.operator()<CaptainTrigger::AutoActivateInWave>()},
        {"to a tapped slot", Captain, effect(83, {{"slots", "[1]"}, {"effects", kBlow}}),
         [](Crew& crew, Outcome& outcome) {
             passivesAt(crew.battle, Moment::Tapped, {.actor = crew.member.get()}, outcome);
         }},
        {"of a member to a tapped slot", Member, effect(20, {{"slots", "[1]"}, {"effects", kBlow}}),
         [](Crew& crew, Outcome& outcome) {
             passivesAt(crew.battle, Moment::Tapped, {.actor = crew.member.get()}, outcome);
         }},
        {"to a skill", Captain, effect(85, {{"effects", kBlow}}),
         [](Crew& crew, Outcome& outcome) {
             bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
             answer(crew.battle, {CaptainTrigger::MemberUsedSkill}, outcome);
         }},
        {"to the party's health", Captain, effect(102, {{"effects", kBlow}}),
         answerTo.operator()<CaptainTrigger::InHpBand>()},
        {"to a state", Captain, effect(104, {{"abnormal_types", "[1]"}, {"effects", kBlow}}),
         [](Crew& crew, Outcome& outcome) {
             setState(crew.battle, *crew.member, effect(8, {{"turn", "2"}, {"coefficient", "2"}}),
                      outcome);
             answer(crew.battle, {CaptainTrigger::OnState}, outcome);
         }},
        {"that was put off", Member, effect(0, {}),
         [](Crew& crew, Outcome& outcome) {
             putOffForTurns(crew.battle, *crew.member,
                            effect(163, {{"specified_turn", "1"}, {"effects", kBlow}}), outcome);
             countDownStates(crew.battle, outcome);
             applyLaterEffects(crew.battle, outcome);
         }},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        const engine::Ref<Actor> marked = fighter(Team::Enemies, 1);
        marked->parameter.health = marked->parameter.maxHealth = 1'000'000;
        crew.battle.field.enemies.set(1, marked);
        crew.battle.taps.targetActor = marked.get();
        crew.member->status.chanceSlot = Slot::Power;
        // An attack on another one may go on.
        for (Actor* const ally : {crew.captain.get(), crew.member.get()}) {
            ally->target = crew.enemy.get();
        }
        crew.give(each.whose, {each.effect});
        Outcome outcome;
        each.happen(crew, outcome);
        EXPECT_EQ(marked->parameter.health, 999'500);
        EXPECT_EQ(crew.enemy->parameter.health, crew.enemy->parameter.maxHealth);
        EXPECT_EQ(crew.member->target.get(), crew.enemy.get());
        EXPECT_EQ(
            count<Came>(outcome, [&](const Came& came) { return came.target.get() == marked; }), 1);
    }
}

// Its own aim is only chosen when it acts.
TEST(Answers, OfAnEnemyFindTheParty) {
    Crew crew;
    Outcome outcome;
    EXPECT_TRUE(applyEffects(crew.battle, *crew.enemy,
                             {effect(2, {{"value", "500"}, {"location", "single"}})}, outcome));
    EXPECT_EQ(crew.battle.field.status.teamHp, 19'500);
    EXPECT_EQ(crew.enemy->target.get(), nullptr);
}

// Only a fall of the share is an occasion, also when the most health has risen.
TEST(Answers, WaitForTheNextFallOfTheHealth) {
    Crew crew;
    crew.give(Captain, {effect(74, {{"condition_type", "4"}, {"rate", "0.5"}})});
    TeamStatus& party = crew.battle.field.status;
    party.totalMaxHpBefore = party.totalMaxHp;
    const PassiveSkillState& skill = crew.captain->leaderSkill;
    Outcome outcome;
    const auto isOccasion = [&](const auto& happen) {
        crew.captain->leaderSkill.satisfySpecificConditionCountFlag = 0;
        happen();
        passivesAt(crew.battle, Moment::PartyHealed, {}, outcome);
        return skill.satisfySpecificConditionCountFlag > 0;
    };
    const auto hurtBy = [&](int64_t amount) {
        return [&, amount] {
            hurt(crew.battle, {.attacker = crew.enemy, .target = crew.member, .amount = amount},
                 outcome);
        };
    };
    EXPECT_FALSE(isOccasion(hurtBy(9'000)));
    EXPECT_TRUE(isOccasion(hurtBy(2'000)));
    EXPECT_TRUE(skill.stockValueConditionSatisfied) << "the player is called to look at him";
    EXPECT_FALSE(isOccasion([] {})) << "nothing has fallen since";
    party.teamHp = 15'000;
    EXPECT_FALSE(isOccasion([] {}));
    EXPECT_TRUE(isOccasion([&] { party.totalMaxHp = 40'000; }));
}

// Versus skills and their kin are what they are.
TEST(Answers, ChangeOnlyOrdinarySkills) {
    for (const int type : {75, 93}) {
        for (const auto& [kind, isChanged] : {std::pair{SkillKind::Skill, true},
                                              {SkillKind::Versus, false},
                                              {SkillKind::LastTap, false},
                                              {SkillKind::Initial, false}}) {
            Crew crew;
            crew.give(
                Captain,
                {effect(type, {{"replace_target_types", "[8]"},
                               {"replace_effect", R"([{"type":10,"coefficient":2,"turn":3}])"}})});
            const SkillEffect strength = effect(8, {{"coefficient", "2"}, {"turn", "3"}});
            Outcome outcome;
            SkillEngine(crew.battle)
                .use(*crew.member, {.kind = kind, .effects = std::span(&strength, 1)}, outcome);
            const TeamStatus& party = crew.battle.field.status;
            EXPECT_EQ(party.isInForce(StateKind::HealingUp), isChanged);
            EXPECT_EQ(party.isInForce(StateKind::AttackUp), !isChanged);
        }
    }
}

// What the player has picked is as good as all else that the skill gives.
TEST(Answers, LengthenWhatThePlayerPicks) {
    Crew crew;
    crew.give(Captain, {effect(84, {{"target_abnormal_types", "[1]"}, {"turn", "1"}})});
    const SkillEffect choosing = effect(
        260,
        {{"select_limit", "1"}, {"abnormal_effects", R"([{"type":8,"coefficient":2,"turn":2}])"}});
    Outcome outcome;
    SkillEngine(crew.battle).use(*crew.member, {.effects = std::span(&choosing, 1)}, outcome);
    const auto choice = std::ranges::find_if(outcome.entries, [](const Outcome::Entry& entry) {
        return std::holds_alternative<Choice>(entry);
    });
    ASSERT_NE(choice, outcome.entries.end());
    const Choice asked = std::get<Choice>(*choice);
    pickStates(crew.battle, asked, offersOf(crew.battle, asked), {0}, outcome);
    EXPECT_EQ(crew.battle.field.status.state(StateKind::AttackUp).left(), 3);
}

TEST(Answers, FillGaugesWhenThePartyIsHurt) {
    const struct {
        DamageKind kind;
        Team by;
        bool fills;
    } cases[]{
        {DamageKind::Attack, Team::Enemies, true},    {DamageKind::Skill, Team::Enemies, true},
        {DamageKind::OverTime, Team::None, true},     {DamageKind::Map, Team::None, false},
        {DamageKind::Exempt, Team::Enemies, false},   {DamageKind::Skill, Team::Allies, false},
        {DamageKind::AfterAttack, Team::None, false},
    };
    for (const auto& each : cases) {
        Crew crew;
        crew.give(Captain, {effect(91, {{"count", "3"}})});
        crew.member->hasSuperChangeSkill = true;
        Outcome outcome;
        // What the party does to the enemies fills nothing.
        hurt(crew.battle, {.attacker = crew.member, .target = crew.enemy, .amount = 10}, outcome);
        Actor* const attacker = each.by == Team::Enemies  ? crew.enemy.get()
                                : each.by == Team::Allies ? crew.member.get()
                                                          : nullptr;
        hurt(crew.battle,
             {.attacker = attacker, .target = crew.member, .amount = 10, .kind = each.kind},
             outcome);
        passivesAt(crew.battle, Moment::TurnBegins, {}, outcome);
        EXPECT_EQ(crew.member->superChangeSkill.superChangeGauge, each.fills ? 3 : 0)
            << static_cast<int>(each.kind);
    }
}

// The first effect that reaches the attacker decides whether anything happens; then each ends what
// it names.
TEST(Answers, EndAllThatProtectsTheStruckEnemy) {
    const SkillEffect evasion = effect(86, {{"badstates", "[22]"}});
    const SkillEffect cut = effect(86, {{"badstates", "[25]"}, {"tap_timing", "3"}});
    const struct {
        const char* name;
        std::vector<SkillEffect> effects;
        Timing timing;
        bool keepsEvasion;
        bool keepsCut;
    } cases[]{
        {"both", {evasion, cut}, Timing::Perfect, false, false},
        {"the second was timed badly", {evasion, cut}, Timing::Early, false, true},
        {"so was the first", {cut, evasion}, Timing::Early, true, true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        crew.give(Captain, each.effects);
        putInForce(crew.battle, StateKind::EnemyEvasion, 3);
        putInForce(crew.battle, StateKind::EnemyDamageCut, 3);
        Outcome outcome;
        passivesAt(crew.battle, Moment::Tapped, {.other = crew.member.get(), .timing = each.timing},
                   outcome);
        const TeamStatus& party = crew.battle.field.status;
        EXPECT_EQ(party.isInForce(StateKind::EnemyEvasion), each.keepsEvasion);
        EXPECT_EQ(party.isInForce(StateKind::EnemyDamageCut), each.keepsCut);
    }
}

// Whoever resists for all does so for those behind him, too, although he is hindered himself.
TEST(Answers, ResistForAllBeforeAnybodyIsHindered) {
    const struct {
        const char* name;
        Whose whose;
        SkillEffect resist;
        SkillEffect hindrance;
        int CharacterAbnormalState::*turns;
    } cases[]{
        {"a member", Member, effect(static_cast<int>(MemberEffect::Bind), {{"turn", "2"}}),
         effect(static_cast<int>(EffectType::Bind), {{"turn", "3"}, {"location", "all"}}),
         &CharacterAbnormalState::bindTurns},
        {"a captain", Captain, effect(61, {{"resist_skill_types", "[1]"}, {"turn", "2"}}),
         effect(static_cast<int>(EffectType::LeaderSkillBind),
                {{"turn", "3"}, {"location", "all"}}),
         &CharacterAbnormalState::leaderSkillBindTurns},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        const engine::Ref<Actor> last = fighter(Team::Allies, 2);
        crew.battle.field.allies.set(2, last);
        crew.give(each.whose, {each.resist});
        Outcome outcome;
        SkillEngine(crew.battle).apply(*crew.enemy, each.hindrance, outcome);
        for (const Actor* const ally : {crew.captain.get(), crew.member.get(), last.get()}) {
            EXPECT_EQ(ally->abnormalState.*each.turns, 1) << ally->slotIndex;
        }
    }
}

TEST(Answers, TurnTheSlotsThatAreThereWhenAStateDoes) {
    for (const Team by : {Team::Allies, Team::Enemies}) {
        for (const bool isBarred : {false, true}) {
            Crew crew;
            for (Actor* const ally : {crew.captain.get(), crew.member.get()}) {
                ally->status.chanceSlot = ally == crew.captain.get() ? Slot::Power : Slot::Speed;
                ally->status.hasChanceSlot = true;
            }
            if (isBarred) {
                putInForce(crew.battle, StateKind::KeptSlots, 3).slots = {1};
            }
            Outcome outcome;
            SkillEngine(crew.battle)
                .apply(by == Team::Allies ? *crew.member : *crew.enemy,
                       effect(174, {{"turn", "3"}, {"from", "[1]"}, {"to", "[5]"}}), outcome);
            EXPECT_EQ(crew.captain->status.chanceSlot, isBarred ? Slot::Power : Slot::Intellect);
            EXPECT_EQ(crew.member->status.chanceSlot, Slot::Speed);
        }
    }
}

}  // namespace
}  // namespace Quest
