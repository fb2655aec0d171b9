/*
 * Uses hindering effects of an enemy on three allies and counts how many are touched. The fixture
 * gives the allies different attributes and the enemy a target; an effect first gets its missing
 * arguments and its drawn targets and is then used through the skill engine. The tests go through
 * the choice of targets, resistance, allies who are away, immunity and hiding. Between rounds the
 * allies' abnormal states are cleared, since the count reads what has piled up on them.
 */
#include "battle/data/EffectTypes.h"
#include "battle/passives/Bonuses.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/SkillEngine.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

// Whom enemies hinder.
namespace Quest {
namespace {

using Texts = Arguments::Texts;

struct Hindrances : TwoParties {
    Hindrances() {
        for (int place = 0; place < 3; ++place) {
            // The places 0, 1 and 2 get the attributes 1, 2 and 3, so a condition on attribute 2
            // means the second ally alone.
            ally(place).parameter.attribute = static_cast<Attribute>(1 + place);
            ally(place).hasSkill = true;
            ally(place).skill.interval = 10;
        }
        // Effects with location "single" go to this target. As he has attribute 1, fixing skill
        // turns on a single target of attribute 2 touches nobody.
        enemy(0).target = &ally(0);
    }
    SkillEffect hindrance(EffectType type, Texts texts) {
        // Inserting leaves keys alone that are already there, so a test can override any of these
        // defaults. The texts are taken by value, and the table of cases stays as it was.
        texts.insert({{"turn", "3"}, {"count", "3"}, {"value", "3"}, {"coefficient", "1"}});
        // Random targets are settled here, before the skill is used, so the effect that is
        // returned already carries them.
        return withDrawnTargets(battle, enemy(0), effect(type, std::move(texts)));
    }
    void use(const SkillEffect& effect) {
        SkillEngine(battle).use(enemy(0), {.effects = std::span(&effect, 1)}, outcome);
    }
    // An ally counts once, however many hindrances he has: the turns are added up and only
    // compared with 0. The remaining turns of his skill count too, so they have to be 0 at the
    // start.
    int countHindered() {
        return battle.field.allies.count([](const Actor& ally) {
            const CharacterAbnormalState& own = ally.abnormalState;
            return own.fainted || own.blownTurns + own.bindTurns + own.leaderSkillBindTurns +
                                          own.memberSkillBindTurns + own.skillBindTurns +
                                          own.silenceTurns + own.paralyzeTurns +
                                          own.slotDisabledTurns + own.skillTurnFixedTurns +
                                          own.tapTimingLockSlotTurns + ally.skill.remainingTurns >
                                      0;
        });
    }
};

// Two stand in front, and each ally has an attribute of his own.
TEST_F(Hindrances, TouchWhomTheirEffectMeans) {
    // Not every type heeds the location. Bind in front touches two, but SkillBind in front touches
    // all three, and Silence on a single one does so as well unless attributes are given.
    const struct {
        EffectType type;
        Texts texts;
        int hindered;
    } cases[]{
        {EffectType::Bind, {{"location", "front"}}, 2},
        {EffectType::Bind, {{"location", "random"}}, 1},
        {EffectType::LeaderSkillBind, {{"location", "front"}}, 2},
        {EffectType::LeaderSkillBind, {{"location", "random"}}, 3},
        {EffectType::MemberSkillBind, {{"location", "random"}}, 3},
        {EffectType::SkillBind, {{"location", "front"}}, 3},
        {EffectType::SkillBind, {{"location", "single"}}, 1},
        {EffectType::Paralyse, {{"location", "front"}}, 3},
        {EffectType::DisableSlot, {{"location", "single"}}, 1},
        {EffectType::LockSlot, {{"location", "front"}}, 3},
        {EffectType::LockSlot, {{"location", "single"}}, 1},
        {EffectType::Silence, {{"location", "single"}}, 3},
        {EffectType::Silence, {{"trademarks", "[2]"}}, 1},
        {EffectType::FixSkillTurns, {{"location", "single"}}, 1},
        {EffectType::FixSkillTurns, {{"location", "single"}, {"trademarks", "[2]"}}, 0},
    };
    for (const auto& each : cases) {
        // This clears the abnormal states only. Remaining skill turns, which are counted too,
        // would carry over if a case raised them.
        battle.field.allies.each([](Actor& ally) { ally.abnormalState = {}; });
        use(hindrance(each.type, each.texts));
        EXPECT_EQ(countHindered(), each.hindered)
            << static_cast<int>(each.type) << " " << each.texts.begin()->second;
    }
}

// He helps another one, and is blown away himself.
TEST_F(Hindrances, AreResistedByWhoeverSuffersThemAtOnce) {
    ally(0).memberSkillEnabled = true;
    // The resistance is for attribute 2 and so protects the second ally, not its owner. The
    // positions are given in both orders, because it has to hold even if the owner is blown away
    // first.
    ally(0).memberSkills[0].setEffects({effect(MemberEffect::Blow, {{"trademarks", "[2]"}})});
    setUpPassives(battle);
    for (const char* const positions : {"[1,1,1,2]", "[1,2,1,1]"}) {
        battle.field.allies.each([](Actor& ally) { ally.abnormalState = {}; });
        use(hindrance(EffectType::TimedBlow, {{"positions", positions}}));
        EXPECT_TRUE(ally(0).isBlownAway()) << positions;
        EXPECT_FALSE(ally(1).isBlownAway()) << positions;
    }
}

// He would come back with a skill that stands still.
TEST_F(Hindrances, SpareTheSkillOfWhomAnEnemyHasBlownAway) {
    use(hindrance(EffectType::TimedBlow, {{"positions", "[1,1]"}}));
    ASSERT_TRUE(ally(0).isBlownAway());
    // A single target would be the first ally, who is away by now, so his skill must not be
    // touched.
    use(hindrance(EffectType::FixSkillTurns, {{"location", "single"}}));
    EXPECT_EQ(ally(0).abnormalState.skillTurnFixedTurns, 0);
}

TEST_F(Hindrances, ArePartlyKeptOffByAnImmunity) {
    // Three states are listed but only two are kept off: Faint, and Bind by way of Delay.
    // Paralysis is listed as well and still reaches all three.
    putInForce(battle, StateKind::PartyImmunity, 3).badStates = {
        static_cast<int>(StateKind::Faint), static_cast<int>(StateKind::Delay),
        static_cast<int>(StateKind::Paralysis)};
    for (const auto& [type, isKeptOff] : {std::pair{EffectType::Faint, true},
                                          {EffectType::Bind, true},
                                          {EffectType::Paralyse, false}}) {
        battle.field.allies.each([](Actor& ally) { ally.abnormalState = {}; });
        use(hindrance(type, {{"location", "all"}}));
        EXPECT_EQ(countHindered(), isKeptOff ? 0 : 3) << static_cast<int>(type);
    }
}

// That is what hiding is for: an enemy wastes his act.
TEST_F(Hindrances, AreUsedUpInVainOnWhoHides) {
    battle.field.allies.each([](Actor& ally) { ally.uniqueParameter.stealthTurns = 2; });
    for (const EffectType type : {EffectType::Bind, EffectType::Paralyse, EffectType::TimedBlow,
                                  EffectType::SkillTurnsUp}) {
        // Location and positions are both given because the types choose their targets
        // differently. The three pairs cover the places of all the allies.
        const SkillEffect effect =
            hindrance(type, {{"location", "all"}, {"positions", "[1,1,1,2,2,1]"}});
        // A target has to be found although nobody is touched afterwards; otherwise the enemy
        // would not spend his act on it.
        EXPECT_TRUE(findsTarget(battle, enemy(0), effect)) << static_cast<int>(type);
        use(effect);
        EXPECT_EQ(countHindered(), 0) << static_cast<int>(type);
    }
    // But at one of them he aims, where nobody else is left.
    for (const EffectType type :
         {EffectType::Bind, EffectType::LeaderSkillBind, EffectType::MemberSkillBind,
          EffectType::SkillBind, EffectType::Paralyse, EffectType::DisableSlot}) {
        battle.field.allies.each([](Actor& ally) { ally.abnormalState = {}; });
        // Everybody still hides here, and yet exactly one is hit: hiding doesn't help against a
        // single aim when there is no one else to choose.
        use(hindrance(type, {{"location", "single"}}));
        EXPECT_EQ(countHindered(), 1) << static_cast<int>(type);
    }
}

}  // namespace
}  // namespace Quest
