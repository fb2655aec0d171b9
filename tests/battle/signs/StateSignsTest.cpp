/*
 * Checks the signs of the states in force and the windows that explain them. Texts are asked for
 * directly with helpTextOf, while signs and windows are seen on the opened battle screen. States
 * are put in force through begin or through the skill engine, and the phone has to run before
 * signs or animations show. Animations are counted by the names of their files, so a test can tell
 * both that one plays and which variant it is.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <set>

#include "battle/elements/ScreenElementManager.h"
#include "battle/signs/SideStates.h"
#include "battle/signs/StateHelp.h"
#include "battle/signs/StateHelpText.h"
#include "battle/skills/SkillEngine.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/Tidiness.h"

namespace Quest {
namespace {

using testing::IsEmpty;
using K = StateKind;

class StateSignsTest : public BattleScreen {
protected:
    StateSignsTest() {
        // The rows have to be in the databases before the battle opens. m_master, as a member, is
        // already there when this body runs.
        addSampleRows();
        open(battleAnswer());
        phone.run(1);
    }
    AbnormalState& begin(K kind, int turns = 3) { return putInForce(battle(), kind, turns); }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("signs-" + name)));
    }

    const MasterDatabases m_master;
};

// With values for all that a state can have.
AbnormalState exampleOf(K kind) {
    AbnormalState state;
    state.abnormalState = kind;
    state.turn = 12;
    state.coefficient = 1.25;
    state.plusCoefficient = 0.5;
    state.count = 3;
    state.chainRateLimit = 2.5;
    state.badStates = state.targetAbnormalTypes = {5, 23, 164, 7, 14};
    state.slots = {1, 95, 98};
    // Only the three kinds that change slot factors get a list; for the others it stays empty.
    state.coefficients =
        kind == K::SlotFactorChange || kind == K::SlotFactorUp || kind == K::SecondSlotFactorUp
            ? std::vector<float>{1.5f, 1, 0.5f}
            : std::vector<float>();
    state.plusAttribute = state.plusType = {0.5f, 1, 1.5f};
    state.mainFrom = {1, 2, 3, 4, 5};
    state.mainTo = 3;
    state.subTo = 4;
    return state;
}

TEST_F(StateSignsTest, ExplainEveryStateInsideTheirWindows) {
    enemy(0).abnormalState.barrier = {
        .turns = 3, .count = 70'000, .startCount = 90'000, .kind = Barrier::Kind::Durability};
    enemy(0).enemyAI.attackTurns = 2;
    for (const StateInfo& info : STATES) {
        // States without a side are left out, as there is no party to show them under.
        if (info.side == StateSide::None) {
            continue;
        }
        SCOPED_TRACE(static_cast<int>(info.kind));
        AbnormalState state = exampleOf(info.kind);
        const Team side = info.side == StateSide::Party ? Team::Allies : Team::Enemies;
        const std::string text = helpTextOf(state, battle().field.status, &enemy(0));
        EXPECT_THAT(text, testing::Not(IsEmpty()));
        // Finds placeholders that were never filled in, such as %d or %.1f. A percent sign that
        // isn't followed by a letter passes, so a share like 50% is fine.
        EXPECT_THAT(text, testing::Not(testing::ContainsRegex("%[0-9.]*[a-z]")));
        // Set only after the text was checked, so the window has a large number to find room for
        // on top of the other values.
        state.hpCondition = 1'234'567;
        auto* const window =
            run().elements->add<StateHelp>(state, battle().field.status, side, &enemy(0));
        phone.run(0.15);
        EXPECT_THAT(untidyTexts(&run().elements->screenLayer()), IsEmpty());
        const bool isPictured =
            std::set{K::AttackUp,    K::ComboBarrier, K::SpecificIcon,       K::SlotFactorUp,
                     K::GainedTypes, K::CharmLock,    K::NextTurnByGoodCount}
                .contains(info.kind);
        if (isPictured) {
            look("help-" + std::to_string(static_cast<int>(info.kind)));
        }
        // The window has to be gone before the next state, or the layout check would see two of
        // them.
        window->end();
        phone.run(0.05);
    }
}

TEST_F(StateSignsTest, ThreeFactorsAreToldOrNone) {
    AbnormalState state = exampleOf(K::SlotFactorChange);
    // The lambda holds the state by reference, so each call tells the coefficients as they are by
    // then.
    const auto text = [&] { return helpTextOf(state, battle().field.status, nullptr); };
    EXPECT_THAT(text(), testing::HasSubstr("1.5"));
    // Below 0 a factor doesn't count.
    state.coefficients = {1.2f, -1, 1.5f};
    EXPECT_THAT(text(), IsEmpty());
    // Without the -1 there are three factors left, 1.2, 1.5 and 2, so the text is back. Before,
    // only two were left.
    state.coefficients = {1.2f, -1, 1.5f, 2};
    EXPECT_THAT(text(), testing::HasSubstr("1.2"));
}

// 0.57 times 100 is a little less than 57.
TEST_F(StateSignsTest, RoundShares) {
    AbnormalState state = exampleOf(K::PercentDamageCut);
    // Cutting off the fraction would show 56.
    state.coefficient = 0.57;
    EXPECT_THAT(helpTextOf(state, battle().field.status, nullptr), testing::HasSubstr("57"));
}

TEST_F(StateSignsTest, ShowWhatBothSidesAreUnder) {
    begin(K::AttackUp).whom.trademarks = {1};
    begin(K::DamageCut, 2);
    // 120 turns give the sign a number of three digits to fit in.
    begin(K::Poison, 120);
    begin(K::Regeneration);
    begin(K::MeatStepUp);
    begin(K::ChainAddition).isBattle = true;
    begin(K::EnemyPoison);
    begin(K::DefenseDown);
    begin(K::NoPoison);
    begin(K::NoDeadlyPoison);
    // These turns are kept with the single enemy and not in the status of the field, so begin
    // can't set them.
    enemy(0).abnormalState.deadlyPoisonTurns = 3;
    enemy(0).abnormalState.gutsTurns = 2;
    enemy(1).abnormalState.amoramTurns = 4;
    // The first picture catches the signs while they come in, the second after they have settled.
    phone.run(0.15);
    look("coming");
    phone.run(1);
    look("staying");
}

// Its sign comes once, and doesn't say that it was doubled.
TEST_F(StateSignsTest, AStateThatComesStrengthenedSaysSoOnce) {
    begin(K::AttackUp).coefficient = 2;
    // Adds 0.5 to the coefficient of the AttackUp in force, which is 2 already. The plain
    // overwrite animation has to play once, and the one for doubling not at all.
    const SkillEffect raise = effect(
        EffectType::IncreaseBuff, {{"target_abnormal_types", "[1]"}, {"plus_coefficient", "0.5"}});
    Outcome outcome;
    ASSERT_TRUE(SkillEngine(battle()).apply(ally(0), raise, outcome));
    phone.run(0.1);
    EXPECT_EQ(countPlaying("state_icon_overwrite.ssd"), 1);
    EXPECT_EQ(countPlaying("state_icon_overwrite_double_0.ssd"), 0);
}

// Two immunities take turns at one place.
TEST_F(StateSignsTest, AnExplanationClosesAfterItsSignHasGivenWay) {
    begin(K::NoPoison);
    begin(K::NoDeadlyPoison);
    phone.run(0.5);
    const std::vector<SideStates*> sides = run().elements->all<SideStates>();
    const auto states = std::ranges::find(sides, Team::Enemies, &SideStates::side);
    // The sign is looked up before it is dereferenced below, so a missing one ends the test here
    // and not in a crash.
    ASSERT_TRUE(states != sides.end() && (*states)->findSign(K::NoPoison));
    const engine::Node& sign = *(*states)->findSign(K::NoPoison);
    // The other immunity may have the place just now, so the test waits until this sign can be
    // seen before touching it.
    ASSERT_TRUE(phone.runUntil([&] { return sign.isVisible(); }, 5));
    const engine::Size& size = sign.getContentSize();
    const engine::Point place = sign.convertToWorldSpace({size.width / 2, size.height / 2});
    const auto isExplained = [&] { return run().elements->find<StateHelp>() != nullptr; };
    phone.touchBegan(0, place.x, place.y);
    ASSERT_TRUE(phone.runUntil(isExplained, 3));
    // The finger stays down until the sign is hidden. Lifting it then must still close the window,
    // though the sign that opened it is no longer visible.
    ASSERT_TRUE(phone.runUntil([&] { return !sign.isVisible(); }, 5));
    phone.touchEnded(0, place.x, place.y);
    phone.run(0.2);
    EXPECT_FALSE(isExplained());
}

TEST_F(StateSignsTest, AStrongWaveTakesStatesInRed) {
    const auto red = [&] { return countPlaying("state_icon_effect_cancel_red.ssd"); };
    // Counts both variants, so the waits below work for either wave and red() alone tells which
    // one it was.
    const auto all = [&] { return red() + countPlaying("state_icon_effect_cancel.ssd"); };
    for (const EffectType type : {EffectType::CancelStates, EffectType::SuperCancel}) {
        // The wave of the round before has taken the state, so each round needs a new one.
        begin(K::AttackUp);
        phone.run(0.2);
        Outcome outcome;
        const SkillEffect wave = effect(type);
        ASSERT_TRUE(SkillEngine(battle()).apply(enemy(0), wave, outcome));
        // Applying the effect only fills the outcome; the animation plays when the logic shows it.
        run().logic->show(outcome);
        ASSERT_TRUE(phone.runUntil([&] { return all() == 1; }, 3));
        EXPECT_EQ(red(), type == EffectType::SuperCancel);
        // Waits for the animation to end, since otherwise the next round would count it as its
        // own.
        ASSERT_TRUE(phone.runUntil([&] { return all() == 0; }, 10));
    }
}

}  // namespace
}  // namespace Quest
