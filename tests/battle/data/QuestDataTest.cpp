/*
 * Reads pieces of JSON into the records of a quest and checks the rules by which fields are
 * filled: defaults for missing or wrongly typed values, kinds derived from the parts that are
 * there, and what forms take over from their characters. One helper fills a single record, the
 * other a whole quest, which has to be accepted. Both start from a fresh record, while some cases
 * read twice into the same one to show that nothing piles up. The packing case sends a whole quest
 * through text and back and then tries texts that must be refused.
 */
#include "battle/data/QuestData.h"

#include <gtest/gtest.h>

#include "battle/data/Criteria.h"
#include "battle/data/Packing.h"
#include "framework/json/JsonTree.h"

using namespace Quest;

namespace {

template <class Record>
Record read(const std::string& json) {
    const JsonTree tree(json);
    Record record;
    // Fields that the JSON doesn't name keep the defaults of a new record.
    readValue(record, tree);
    return record;
}

QuestData quest(const std::string& json) {
    const JsonTree tree(json);
    QuestData data;
    // A refused quest marks the test as failed but is still returned, so the caller's checks go
    // on.
    EXPECT_TRUE(data.read(tree));
    return data;
}

}  // namespace

TEST(Arguments, TakeOverAllButObjectsAndNulls) {
    const auto effect = read<SkillEffect>(
        R"({"type":3, "name":"atk", "rate":1.5, "turn":2, "flag":true, "ids":[1, 2.0, false,
            [3, [4], {}], {}, null], "sub":{}, "none":null, "large":2000000.0, "tiny":1e-7})");
    EXPECT_EQ(effect.type, 3);
    // Top-level values become plain text: true turns into 1 and 1e-7 is written out. Lists keep
    // their own spelling, such as 2.0 and false, but lose objects, nulls and anything nested
    // deeper than one list, so [3, [4], {}] leaves [3].
    const Arguments::Texts expected{
        {"flag", "1"},   {"ids", "[1,2.0,false,[3]]"}, {"large", "2000000"}, {"name", "atk"},
        {"rate", "1.5"}, {"tiny", "0.0000001"},        {"turn", "2"},        {"type", "3"}};
    EXPECT_EQ(effect.args.texts(), expected);
    EXPECT_EQ(effect.args.integer("large"), 2000000);
    EXPECT_EQ(effect.args.integer("missing", 7), 7);
    EXPECT_FALSE(effect.args.has("missing"));
}

TEST(Arguments, ReadWhomAnEffectMeansOnceUntilTheyChange) {
    Arguments arguments({{"trademarks", "[2,3]"}, {"character_costs", "[10,20]"}});
    EXPECT_EQ(arguments.criteria().trademarks, (std::vector{2, 3}));
    // The same address twice means that the parsed criteria are kept. Setting an argument makes
    // them be read again, so ask anew after a change.
    EXPECT_EQ(&arguments.criteria(), &arguments.criteria());
    arguments.set("trademarks", "[4]");
    EXPECT_EQ(arguments.criteria().trademarks, std::vector{4});
}

TEST(Bounds, HoldOnlyForNumbersWithinAllThatAreThere) {
    const Arguments shares({{"greater_than", "0.25"}, {"less_than_or_equal_to", "0.5"}});
    // The bounds are above 0.25 and up to 0.5, so the lower number itself is out and the upper one
    // is in. A NaN fits no bounds here.
    const Bounds bounds = Bounds::comparisons(shares);
    EXPECT_FALSE(bounds.holds(0.25));
    EXPECT_TRUE(bounds.holds(0.5));
    EXPECT_FALSE(bounds.holds(std::nan("")));
    // No argument begins with this prefix, so there is no bound to break and even a huge number
    // holds.
    EXPECT_TRUE(Bounds::comparisons(shares, "value_").holds(1e9));
}

TEST(SkillData, IsThereWithItsListOfEffects) {
    struct Case {
        const char* json;
        bool isEmpty;
        size_t configs;
        bool chargesBeyondFull;
    };
    // A skill counts as there as soon as it has a list of effects, even an empty one; conditions
    // alone don't suffice. There is at least one config, also when none is given. Type 25 is found
    // among the further conditions too, and 2.5 isn't taken for it.
    for (const Case& expected : {
             Case{R"({})", true, 1, false},
             Case{R"({"effects":[]})", false, 1, false},
             Case{R"({"effects":[{}], "config":[{}, {}]})", false, 2, false},
             Case{R"({"conditions":[{"type":2.5}], "sub_2_conditions":[{"type":25}]})", true, 1,
                  true},
         }) {
        const auto skill = read<SkillData>(expected.json);
        EXPECT_EQ(skill.isEmpty, expected.isEmpty) << expected.json;
        EXPECT_EQ(skill.config.size(), expected.configs) << expected.json;
        EXPECT_EQ(skill.chargesBeyondFull, expected.chargesBeyondFull) << expected.json;
    }
    const auto skill =
        read<SkillData>(R"({"conditions":[{"change_switch":"1"}, {"change_switch":1}, 7]})");
    // The 7 is no object but still keeps its place with default values, so indexes match those in
    // the JSON. A switch given as text counts as not given.
    ASSERT_EQ(skill.conditions.size(), 3u);
    EXPECT_EQ(skill.conditions[0].changeSwitch, -1);
    EXPECT_EQ(skill.conditions[1].changeSwitch, 1);
    EXPECT_EQ(skill.conditions[2].changeSwitch, -1);
}

TEST(EnemyAct, IsOfTheKindThatItsPartsTell) {
    // The parts outrank the number: a message with effects is a skill, with a target tag added it
    // is talk, and without effects it is speech, even beside a behavior type of 6. That number
    // decides only when it stands alone.
    const std::pair<const char*, ActKind> cases[] = {
        {R"({"message":"Ho!", "effects":[], "target_tag":3})", ActKind::Talk},
        {R"({"message":"Ho!", "effects":[]})", ActKind::Skill},
        {R"({"message":"Ho!", "behavior_type":6})", ActKind::Speech},
        {R"({"behavior_type":6})", ActKind::RunAway},
        {R"({})", ActKind::None},
    };
    for (const auto& [json, kind] : cases) {
        EXPECT_EQ(read<EnemyAct>(json).behaviorType, kind) << json;
    }
}

TEST(MissionMessage, NamesWhoSpeaks) {
    // A group outranks the single character. A group number of 0 means no group, as the next
    // record shows.
    const auto member =
        read<MissionMessage>(R"({"is_ally":true, "character_group_id":12, "character_id":5})");
    EXPECT_TRUE(member.isGroup);
    EXPECT_EQ(member.id, 12);
    const auto single =
        read<MissionMessage>(R"({"is_ally":true, "character_group_id":0, "character_id":5})");
    EXPECT_FALSE(single.isGroup);
    EXPECT_EQ(single.id, 5);
    // With is_ally given as 1 instead of true, the number still comes from the enemy's field.
    EXPECT_EQ(read<MissionMessage>(R"({"is_ally":1, "enemy_id":8})").id, 8);
}

TEST(MapEffect, NamesItsFilesAndWhatItShows) {
    const auto map = read<MapEffect>(R"({"map_type":2,
        "loop":{"ssd_name":"rain", "ssd_idx":"2", "shake":{"type":1, "fade":true}},
        "turn":{"shake":{"type":0, "fade":1}, "effects":[{"type":1}, {"type":4}]}})");
    // The name is put together from the given name, the section it stands in and the index, which
    // may be text.
    EXPECT_EQ(map.loop.ssdFileName, "mapeffect_rain_loop_2.ssd");
    // The loop has a file and a shake of type 1 and gets 3. The turn has no file, a shake of type
    // 0 and two effects, and gets 0, so these effects set no flag.
    EXPECT_EQ(map.loop.effectFlags, 3);
    // Fading is read as a number: true doesn't switch it on, 1 does.
    EXPECT_FALSE(map.loop.shake.fade);
    // The map type stands only at the top and is handed down to the sections.
    EXPECT_EQ(map.turn.mapType, 2);
    EXPECT_EQ(map.turn.effectFlags, 0);
    EXPECT_TRUE(map.turn.shake.fade);
    EXPECT_EQ(map.turn.effects.size(), 2u);
}

TEST(Deck, GivesFormsWhatTheyDontTellThemselves) {
    const QuestData data = quest(R"({"allies":[{"column":1, "row":2, "character_id":7, "gender":1,
        "rarity":5, "stamina_gauge_width":4, "option_skill_1_id":7, "option_skill_2_id":0, "option_skill_3_id":9,
        "ability":{"interval":9, "conditions":[{"type":1}], "effects":[{"type":1}]},
        "stamina_trademarks":[{"trademark_id":1}],
        "sub_statuses":[{"gender":0, "rarity":0, "stamina_gauge_width":0}, 5,
                        {"ability":{"effects":[]}, "stamina_trademarks":[{"trademark_id":2}]}]}]})");
    ASSERT_EQ(data.allyDeck.members.size(), 1u);
    // The count includes the 5, which is no form and gets no record. So two records are kept, and
    // the last one still has index 2, its place in the list.
    EXPECT_EQ(data.allyDeck.members[0].subStatusCount, 3);
    // The ids are 7, 0 and 9: the 0 ends the list, so the 9 behind it is not taken.
    EXPECT_EQ(data.allyDeck.members[0].alliesSkill.optionSkillIds, std::vector{7});
    ASSERT_EQ(data.allyDeck.subStatuses.size(), 2u);
    const CharacterRecord& first = data.allyDeck.subStatuses[0];
    EXPECT_EQ(std::tuple(first.parentIndex, first.subStatusIndex, first.characterId),
              std::tuple(0, 0, 7));
    // A 0 means not told for the gender and the gauge width, which come from the parent as 1 and
    // 4. For the rarity the 0 stands.
    EXPECT_EQ(std::tuple(first.gender, first.rarity, first.staminaGaugeWidth), std::tuple(1, 0, 4));
    EXPECT_EQ(first.alliesSkill.ability.interval, 9);
    const CharacterRecord& last = data.allyDeck.subStatuses[1];
    EXPECT_EQ(last.subStatusIndex, 2);
    // A skill of its own has nothing of the other's, and lists don't grow.
    EXPECT_TRUE(last.alliesSkill.ability.conditions.empty());
    ASSERT_EQ(last.staminaTrademarks.size(), 1u);
    EXPECT_EQ(last.staminaTrademarks[0].trademarkId, 2);
}

TEST(Deck, PutsTheDefaultOfSeveralCharactersInThePlace) {
    const QuestData data = quest(R"({"allies":[{"character_id":1, "character_tags":[4],
        "child_characters":[
            {"character_id":2, "ability_id":20, "ability":{"effects":[]}},
            {"character_id":3, "ability_id":30, "ability":{"effects":[]}, "is_default":true}]}]})");
    const Deck& deck = data.allyDeck;
    // The default child moves into the place, and the original goes to the end of the children,
    // marked as such. Its tags stay with it, so the new member has none.
    EXPECT_EQ(deck.members[0].characterId, 3);
    EXPECT_TRUE(deck.members[0].characterTags.empty());
    EXPECT_TRUE(deck.members[0].hasDifferentChildAbility);
    ASSERT_EQ(deck.childCharacters.size(), 2u);
    EXPECT_EQ(deck.childCharacters[0].characterId, 2);
    EXPECT_TRUE(deck.childCharacters[0].hasDifferentChildAbility);
    EXPECT_EQ(deck.childCharacters[1].characterId, 1);
    EXPECT_TRUE(deck.childCharacters[1].isOriginalForm);
}

TEST(CharacterRecord, SharesOutTheBandsOfARaidBoss) {
    const auto boss = read<CharacterRecord>(R"({"vincla_boss_max_stamina":1000, "health":400,
        "stamina_trademarks":[{"trademark_id":1, "rate_bottom":0.2, "rate_top":0.5},
                              {"trademark_id":2, "rate_bottom":0.5, "rate_top":0.8}]})");
    ASSERT_EQ(boss.staminaTrademarks.size(), 1u);
    // This boss has 400 of 1000 in all. The first band covers 200 to 500 of the whole; cut off at
    // 400 and taken as a share of 400, that is 0.5 to 1.0. The second begins at 500, above this
    // boss, and is dropped.
    EXPECT_DOUBLE_EQ(boss.staminaTrademarks[0].rateBottom, 0.5);
    EXPECT_DOUBLE_EQ(boss.staminaTrademarks[0].rateTop, 1.0);
}

TEST(QuestData, ReadsTheReplyIntoAFreshRecord) {
    QuestData data;
    data.questId = 12;
    data.helper.userId = 99;
    const JsonTree first(R"({"user_quest_id":18446744073709551615, "continue_limit":2.5,
        "turn_limit":30, "force_gameover":1, "enemies":[{"wave":1, "is_boss":true,
            "characters":[{"character_id":5, "drop":{"type":3}}]}, 7],
        "chance_slot_rate":[{"type":3,"frequency":10}, {"type":3,"frequency":20}],
        "super_cooperation_boost_levels":[{"level":1,"coefficient":1.5}, {"level":1,"coefficient":2},
                                          {"level":0,"coefficient":9}],
        "damage_limit_breaks":[{"level_limit_break_deck_total_max":100, "coefficient":"1.25"}],
        "trail":{"trademark_buffs":{"str":1, "int":5}},
        "speech":{"begin":{"character_id":5, "text":"Aye"},
                  "finish":[{"character_id":1, "text":"Won"}]},
        "allies":[{"character_id":1}],
        "vincla":{"buff":{"user_name":"Ann", "effects":[]}}})");
    ASSERT_TRUE(data.read(first));
    // Reading the same reply again must replace the lists: two waves and one drop are expected
    // below, not twice as many. Values set beforehand that the reply doesn't name stay as they
    // are.
    ASSERT_TRUE(data.read(first));
    EXPECT_EQ(data.questId, 12);
    EXPECT_EQ(data.helper.userId, 99);
    // The largest unsigned 64-bit number has to arrive exactly, which a detour through a double
    // would not allow.
    EXPECT_EQ(data.userQuestId, UINT64_MAX);
    // A limit of 2.5 is no whole number, so it counts as not given and leaves -1.
    EXPECT_EQ(std::tuple(data.continueLimit, data.turnLimit, data.questData2.forceGameOver),
              std::tuple(-1, 30, 1));
    ASSERT_EQ(data.waves.size(), 2u);
    EXPECT_TRUE(data.waves[0].isBoss);
    // The 7 in the list is no wave but still takes a place, with nobody in it.
    EXPECT_TRUE(data.waves[1].characters.empty());
    EXPECT_EQ(data.drops.size(), 1u);
    // Of two entries for one slot type the later wins. Among the boost levels below it is the
    // earlier one, and level 0 is left out.
    EXPECT_EQ(data.chanceSlotRates, (std::map<int, int>{{3, 20}}));
    EXPECT_EQ(data.superCoopActivationCoefficients, (std::map<int, double>{{1, 1.5}}));
    EXPECT_DOUBLE_EQ(data.oneTrillionPenetrates.at(0).coefficient, 1.25);
    // Each attribute has a fixed place in six: str is at index 1, int at 5, and those not named
    // are 0.
    EXPECT_EQ(data.trademarkBuffs, (std::vector{0, 1, 0, 0, 0, 5}));
    EXPECT_EQ(data.beginSpeechText, "Aye");
    // The closing words go to the member with the same character id, so the speakers are matched
    // with the deck.
    EXPECT_EQ(data.allyDeck.members.at(0).finishSpeechText, "Won");
    // The reply names no character here, so reading itself supplies this number.
    EXPECT_EQ(data.vinclaSupportEffect.characterId, 1523);
    EXPECT_EQ(data.vinclaSupportEffect.userName, "Ann");

    // A reply that isn't an object is refused, and what was read before stays.
    EXPECT_FALSE(data.read(JsonTree("[]")));
    EXPECT_EQ(data.waves.size(), 2u);
}

TEST(CoopBattle, ReadsWhoBeginsAndThePartnersCaptain) {
    // Without a usable is_turn_first the host begins: it is missing in the first case and text in
    // the last. Only a real false overrides this. A timeout of null gives 30.
    const std::tuple<const char*, bool, int> cases[] = {
        {R"({"is_host_user":true, "timeout_sec":null})", true, 30},
        {R"({"is_host_user":true, "is_turn_first":false})", false, 30},
        {R"({"is_host_user":true, "is_turn_first":"yes", "timeout_sec":9})", true, 9},
    };
    for (const auto& [json, isFirst, timeout] : cases) {
        CoopBattle battle;
        battle.readMatch(JsonTree(json));
        EXPECT_EQ(battle.isTurnFirst, isFirst) << json;
        EXPECT_EQ(battle.timeoutSec, timeout) << json;
    }
    CoopBattle battle;
    battle.readMatch(JsonTree(R"({"coop_user":{"id":3, "nickname":"Ann"}})"));
    const JsonTree deck(R"({"coop_allies":[
        {"column":1, "row":1, "leader_skill":{"effects":[]}, "versus_skill":{"effects":[]},
         "use_transform_condition":true,
         "sub_statuses":[{"versus_skill":{"effects":[]}, "coop_ability_id":7}]},
        {"column":1, "row":2, "versus_skill":{"effects":[]}}]})");
    battle.readPartnerDeck(deck);
    // A second reading must not double the crew.
    battle.readPartnerDeck(deck);
    ASSERT_EQ(battle.partnerDeck.members.size(), 2u);
    EXPECT_TRUE(battle.partnerDeck.members[0].alliesSkill.leaderSkillActive);
    // Both members bring a versus skill, but only the second keeps his. The first also has a
    // leader skill and forms, and the form loses its versus skill as well.
    EXPECT_TRUE(battle.partnerDeck.members[0].alliesSkill.versusSkill.isEmpty);
    EXPECT_FALSE(battle.partnerDeck.members[1].alliesSkill.versusSkill.isEmpty);
    EXPECT_FALSE(battle.partnerDeck.members[0].useTransformCondition);
    ASSERT_EQ(battle.partnerDeck.subStatuses.size(), 1u);
    EXPECT_TRUE(battle.partnerDeck.subStatuses[0].alliesSkill.versusSkill.isEmpty);
    EXPECT_EQ(battle.partnerDeck.subStatuses[0].alliesSkill.coopAbilityId, 7);
    EXPECT_EQ(battle.partnerDeck.shipId, 1);
}

TEST(Deck, EachOfSeveralInOneHasHisOwnSkill) {
    Deck deck;
    deck.read(JsonTree(R"([{"ability_id":1, "ability":{"is_action_skill":true, "effects":[]},
        "child_characters":[
            {"is_default":true, "ability_id":2, "ability":{"effects":[]}},
            {"ability_id":3, "ability":{"is_action_skill":true, "effects":[]}}]}])"),
              JsonTree("{}"), false);
    ASSERT_EQ(deck.members.size(), 1u);
    EXPECT_EQ(deck.members[0].alliesSkill.abilityId, 2);
    // The original has an action skill and the default child has none, so nothing of the
    // original's may remain in the place.
    EXPECT_TRUE(deck.members[0].alliesSkill.actionAbility.isEmpty);
}

TEST(Packing, BringsBackAWholeQuestAndNothingDamaged) {
    QuestData data = quest(R"({"user_quest_id":5, "scenario":[{"id":3, "timing":[{"args":[30,1]}]}],
        "enemies":[{"wave":1, "characters":[{"character_id":5, "x":1.5, "ai":{"behaviors":[
            {"trigger":{"type":1}, "acts":[{"act_id":4, "effects":[{"type":8, "rate":0.1}]}]}]}}]}]})");
    // Set by hand, as it is a result and not part of the reply. The number doesn't fit into 32
    // bits.
    data.result.damagePerWave = {1234567890123};
    const std::string text = pack(data);
    const auto back = unpack<QuestData>(text);
    ASSERT_TRUE(back);
    // Comparing the packed texts covers all fields that are packed, without an equality for each
    // record.
    EXPECT_EQ(pack(*back), text);
    const EnemyAct& act = back->waves.at(0).characters.at(0).ai.behaviors.at(0).acts.at(0);
    EXPECT_EQ(act.actId, 4);
    EXPECT_EQ(act.effects.at(0).args.text("rate"), "0.1");

    EXPECT_FALSE(unpack<QuestData>(""));
    EXPECT_FALSE(unpack<QuestData>(text.substr(0, text.size() / 2)));
    // Sound text of another record has to be refused too, not only text that is empty or cut in
    // half.
    EXPECT_FALSE(unpack<QuestData>(pack(SkillConfig{Arguments(Arguments::Texts{{"a", "b"}})})));
    // An array of four thousand million elements, of which none is there.
    EXPECT_FALSE(unpack<QuestData>(encodeBase64("\xdd\xff\xff\xff\xff")));
}
