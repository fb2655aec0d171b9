/*
 * Lays effects on the quest's map or on its alliance support and reads what they do to the
 * characters. The functions withMapAdded, withMapMultiplied and withEventEffects return a changed
 * strength, while applyMapEffect takes health from the party or its fortress. How strongly a map
 * is felt comes from the character's mapEffectResistances, which are keyed by the map's type as
 * text.
 */
#include "battle/rules/QuestEffects.h"

#include "battle/rules/TurnEndHarm.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

using QuestEffectsTest = TwoParties;

Arguments said(Arguments::Texts texts) {
    return Arguments(std::move(texts));
}

TEST_F(QuestEffectsTest, AMapIsFeltAsTheCharacterOfTheMomentResistsIt) {
    MapEffect& map = battle.quest.mapEffect;
    map.mapType = 3;
    map.loop.effects = {effect(7, {{"only_character_ids", "[5]"}, {"value", "-40"}}),
                        effect(7, {{"only_character_ids", "[5]"}, {"coefficient", "0.5"}})};
    ally(0).parameter.characterId = 5;
    const struct {
        const char* name;
        Arguments resistances;
        int64_t added;
        // The resistance is a factor on the effect. At 0.5 the -40 becomes -20 and leaves 80,
        // while the coefficient becomes 0.5 * 0.5 = 0.25 and leaves 25. At 0 the map does nothing,
        // so both results stay at 100.
        int64_t multiplied;
    } kForms[]{{"none", {}, 60, 50},
               {"half", said({{"3", "0.5"}}), 80, 25},
               {"of another map", said({{"4", "0.5"}}), 60, 50},
               {"wholly", said({{"3", "0"}}), 100, 100}};
    for (const auto& form : kForms) {
        SCOPED_TRACE(form.name);
        ally(0).parameter.mapEffectResistances = form.resistances;
        EXPECT_EQ(withMapAdded(battle, ally(0), Strength::Attack, 100), form.added);
        EXPECT_EQ(withMapMultiplied(battle, ally(0), Strength::Attack, 100), form.multiplied);
        // The map's effects name character 5 only, so another ally's attack is untouched; so is
        // the healing of character 5.
        EXPECT_EQ(withMapAdded(battle, ally(1), Strength::Attack, 100), 100);
        EXPECT_EQ(withMapAdded(battle, ally(0), Strength::Healing, 100), 100);
    }
}

TEST_F(QuestEffectsTest, ACombinedPartyFeelsAMapAsTheLastOfItDoes) {
    battle.quest.mapEffect.mapType = 3;
    battle.quest.mapEffect.turn.effects = {effect(1, {{"value", "100"}, {"location", "ally"}})};
    TeamStatus& party = battle.field.status;
    ally(0).uniqueAbnormalState.combineTurns = 1;
    // If the first ally's factor of 2 counted, the party would lose more than the expected 50 and
    // 0, which follow from the third ally's 0.5 and 0 alone.
    ally(0).parameter.mapEffectResistances = said({{"3", "2"}});
    for (const auto& [felt, lost] : {std::pair{"0.5", 50}, {"0", 0}}) {
        ally(2).parameter.mapEffectResistances = said({{"3", felt}});
        party.teamHp = party.totalMaxHp = 1000;
        applyMapEffect(battle, outcome);
        EXPECT_EQ(1000 - party.teamHp, lost);
    }
}

// Three allies, of whom somebody has fainted.
TEST_F(QuestEffectsTest, WhoHasFaintedRaisesOneAllysPartOfAMapsHarm) {
    battle.quest.mapEffect.mapType = 3;
    battle.quest.mapEffect.turn.effects = {effect(1, {{"value", "100"}, {"location", "ally"}})};
    TeamStatus& party = battle.field.status;
    // Apart, the allies take 100 + 2 * 100 + 100 = 400, as the fainted one's share is doubled.
    // Combined, they take a single 100 and the faint factor doesn't count.
    for (const auto& [isCombined, lost] : {std::pair{false, 400}, {true, 100}}) {
        ally(0).uniqueAbnormalState.combineTurns = isCombined;
        party.fortressActive = !isCombined;
        party.fortressHealth = party.teamHp = party.totalMaxHp = 1000;
        ally(1).abnormalState.fainted = true;
        ally(1).abnormalState.faintFactor = 2;
        applyMapEffect(battle, outcome);
        // An active fortress takes the harm in place of the party, so the loss is read from
        // whichever of the two was hit.
        EXPECT_EQ(1000 - (isCombined ? party.teamHp : party.fortressHealth), lost);
    }
}

TEST_F(QuestEffectsTest, SupportersStrengthenEverybodyUnlessTheyNameSomebody) {
    const struct {
        const char* name;
        Arguments::Texts whom;
        // A missing list leaves the effect open to everybody, but an empty one names nobody, so
        // the strength stays at 100.
        int64_t strength;
    } kCases[]{{"everybody", {}, 200},
               {"his attribute", {{"trademarks", "[1]"}}, 200},
               {"another attribute", {{"trademarks", "[2]"}}, 100},
               {"nobody", {{"trademarks", "[]"}}, 100}};
    for (const auto& each : kCases) {
        SCOPED_TRACE(each.name);
        Arguments::Texts arguments = each.whom;
        arguments["coefficient"] = "2";
        // The list is replaced on each pass, so the coefficients of earlier cases don't pile up.
        battle.quest.allianceSupportEffect.effects = {effect(1, arguments)};
        EXPECT_EQ(withEventEffects(battle, ally(0), Strength::Attack, 100), each.strength);
    }
}

}  // namespace
}  // namespace Quest
