/*
 * Ties each type name that the server uses to the database table behind it, so that other code can
 * clear, fill and count a table without knowing its class. The template typeOf() makes an entry
 * out of a model class, and the constant array holds the entries for as long as the program runs.
 * Callers either walk through the whole array or look up one entry by name and then call its
 * function pointers. Nothing here changes after compilation, so lookups need no lock and no
 * set-up. Only the functions in an entry touch a database.
 */
#include "resources/MasterDataTypes.h"

#include <algorithm>

#include "db/master/MstAbility.h"
#include "db/master/MstAchievement.h"
#include "db/master/MstAchievementCategory.h"
#include "db/master/MstAchievementConjunction.h"
#include "db/master/MstArea.h"
#include "db/master/MstAreaBonus.h"
#include "db/master/MstAreaMapObject.h"
#include "db/master/MstAreaMapScenario.h"
#include "db/master/MstBonusEvent.h"
#include "db/master/MstBonusEventSchedule.h"
#include "db/master/MstBonusMapGameEventSchedule.h"
#include "db/master/MstBonusSchedule.h"
#include "db/master/MstChangeSkill.h"
#include "db/master/MstCharacterGroup.h"
#include "db/master/MstCharacterGroupMapping.h"
#include "db/master/MstCharacterSpeech.h"
#include "db/master/MstColosseumGroup.h"
#include "db/master/MstColosseumGroupBoss.h"
#include "db/master/MstColosseumQuestBonus.h"
#include "db/master/MstColosseumSchedule.h"
#include "db/master/MstColosseumScheduleBoss.h"
#include "db/master/MstCompositionRateSchedule.h"
#include "db/master/MstCooperation.h"
#include "db/master/MstCooperationMember.h"
#include "db/master/MstEffectPencilRecipe.h"
#include "db/master/MstErrand.h"
#include "db/master/MstErrandBonus.h"
#include "db/master/MstErrandGroup.h"
#include "db/master/MstEvent.h"
#include "db/master/MstEventCharacterBoost.h"
#include "db/master/MstEventGroup.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/master/MstEventSchedule.h"
#include "db/master/MstEventSign.h"
#include "db/master/MstEvolution.h"
#include "db/master/MstEvolutionMaterial.h"
#include "db/master/MstExtraSkillUpCharacter.h"
#include "db/master/MstExtraditionRateSchedule.h"
#include "db/master/MstFellowRank.h"
#include "db/master/MstFellowRankScore.h"
#include "db/master/MstFreeGashaSchedule.h"
#include "db/master/MstFriendTime.h"
#include "db/master/MstGasha.h"
#include "db/master/MstGashaDiscountSchedule.h"
#include "db/master/MstGashaGroup.h"
#include "db/master/MstJewelEvent.h"
#include "db/master/MstJewelEventSchedule.h"
#include "db/master/MstLeaderSkill.h"
#include "db/master/MstLimitBreak.h"
#include "db/master/MstLimitBreakItem.h"
#include "db/master/MstLimitBreakMaterial.h"
#include "db/master/MstLimitBreakRecipe.h"
#include "db/master/MstMapGame.h"
#include "db/master/MstMapGameBadge.h"
#include "db/master/MstMapGameBoss.h"
#include "db/master/MstMapGameEvent.h"
#include "db/master/MstMapGameEventMapGame.h"
#include "db/master/MstMapGameExpedition.h"
#include "db/master/MstMapGameInformation.h"
#include "db/master/MstMapGameIntrusionEnemy.h"
#include "db/master/MstMapGameLeague.h"
#include "db/master/MstMapGameLeagueRankRewards.h"
#include "db/master/MstMapGameOpen.h"
#include "db/master/MstMapGamePoint.h"
#include "db/master/MstMapGamePointBonus.h"
#include "db/master/MstMapType.h"
#include "db/master/MstMemberSkill.h"
#include "db/master/MstPotentialSkill.h"
#include "db/master/MstPotentialSkillEffect.h"
#include "db/master/MstPotentialSkillGroup.h"
#include "db/master/MstPrizeExchange.h"
#include "db/master/MstPrizeExchangeConstraint.h"
#include "db/master/MstPrizeExchangeInformation.h"
#include "db/master/MstQuest.h"
#include "db/master/MstQuestIcon.h"
#include "db/master/MstQuestInformation.h"
#include "db/master/MstQuestMap.h"
#include "db/master/MstQuestOpen.h"
#include "db/master/MstRecommendedGachaCharacter.h"
#include "db/master/MstScenario.h"
#include "db/master/MstScenarioLogbook.h"
#include "db/master/MstShip.h"
#include "db/master/MstShipEffectSchedule.h"
#include "db/master/MstShipLevel.h"
#include "db/master/MstShipLevelBoost.h"
#include "db/master/MstSkillFilterCategoryMenu.h"
#include "db/master/MstSkillFilterMainMenu.h"
#include "db/master/MstSkillFilterSubMenu.h"
#include "db/master/MstSnsCampaignPost.h"
#include "db/master/MstSnsCampaignPostPosition.h"
#include "db/master/MstSupportSkill.h"
#include "db/master/MstSupportSkillEffect.h"
#include "db/master/MstTeamSkill.h"
#include "db/master/MstTrialDeck.h"
#include "db/master/MstVinclaBattleEvent.h"
#include "db/master/MstVinclaBattleEventQuest.h"
#include "db/master/MstVinclaGasha.h"
#include "db/master/MstVinclaGashaBox.h"
#include "db/master/MstVinclaGashaContent.h"
#include "db/master/MstWarpMenu.h"
#include "db/master/MstWarpMenuTitle.h"
#include "db/master/MstWorldMapObject.h"
#include "db/master/MstWorldMapPath.h"
#include "db/master/MstWorldMapPathScenario.h"
#include "db/master/MstWorldMapPosition.h"
#include "db/master/MstWorldMapScenario.h"
#include "db/models/RowImport.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/quest/MstTrialCharacterModel.h"

namespace {

// Makes the entry for one model class at compile time. The class must have a nested Database type
// with a static "current", and RowImport.h must be able to import it. The name is given separately
// because it often differs from the class: "skill" fills MstAbility, "item" fills
// MstLimitBreakItem and "event_folder" fills MstEventGroup. MasterDataDelivery also builds its
// file names from it, so after a renaming a container that was kept under the old name is no
// longer found. It must be a string literal or live as long as one, since the entry only keeps a
// view of it.
template <class Model>
constexpr MasterDataType typeOf(const char* name) {
    // The values follow the order of the fields in MasterDataType: name, clear, importRow,
    // countRows, getDatabase. The lambdas capture nothing, as only such lambdas turn into plain
    // function pointers. The return type of the last one is written out because a function pointer
    // must match it exactly, even if get() returns a pointer to a derived class. It reads
    // "current" anew with each call, so it follows a database that is opened or replaced later,
    // and it gives null while there is none. Callers have to check for that, as
    // MasterDataDelivery::import() does before it opens its transaction.
    return {name, [] { litesql::deleteFrom<Model>(); }, importRow<Model>,
            [] { return litesql::select<Model>().count(); },
            []() -> litesql::Database* { return Model::Database::current.get(); }};
}

// In the order in which the server numbers them; characters, who take longest, come first.
constexpr MasterDataType kTypes[] = {
    typeOf<MstCharacterModel>("character"),
    typeOf<masterdb::MstCharacterSpeech>("quest_speech"),
    typeOf<masterdb9::MstCharacterGroupMapping>("character_group_mapping"),
    typeOf<masterdb::MstAbility>("skill"),
    typeOf<masterdb::MstLeaderSkill>("leader_skill"),
    typeOf<masterdb2::MstMemberSkill>("member_skill"),
    typeOf<masterdb9::MstCooperation>("cooperation_skill"),
    typeOf<masterdb9::MstCooperationMember>("cooperation_member"),
    typeOf<masterdb2::MstEvolution>("evolution_recipe"),
    typeOf<masterdb2::MstEvolutionMaterial>("evolution_material"),
    typeOf<masterdb9::MstMapType>("world_map_type"),
    typeOf<masterdb9::MstWorldMapObject>("world_map_object"),
    typeOf<masterdb9::MstWorldMapPosition>("world_map_position"),
    typeOf<masterdb9::MstWorldMapPath>("world_map_path"),
    typeOf<masterdb9::MstWorldMapScenario>("world_map_scenario"),
    typeOf<masterdb9::MstWorldMapPathScenario>("world_map_path_scenario"),
    typeOf<masterdb9::MstWarpMenuTitle>("warp_menu_title"),
    typeOf<masterdb9::MstWarpMenu>("warp_menu"),
    typeOf<masterdb9::MstArea>("area"),
    typeOf<masterdb4::MstAreaMapObject>("area_map_object"),
    typeOf<masterdb9::MstAreaBonus>("area_bonus"),
    typeOf<masterdb9::MstBonusEvent>("bonus_event"),
    typeOf<masterdb4::MstBonusEventSchedule>("bonus_event_schedule"),
    typeOf<masterdb3::MstEvent>("event"),
    typeOf<masterdb9::MstEventSign>("event_sign"),
    typeOf<masterdb3::MstEventQuestRelation>("event_quest"),
    typeOf<masterdb4::MstEventSchedule>("event_schedule"),
    typeOf<masterdb9::MstScenario>("scenario"),
    typeOf<masterdb9::MstScenarioLogbook>("scenario_logbook"),
    typeOf<masterdb8::MstAreaMapScenario>("area_map_scenario"),
    typeOf<masterdb3::MstQuest>("quest"),
    typeOf<masterdb9::MstQuestIcon>("quest_icon"),
    typeOf<masterdb3::MstQuestOpen>("quest_open"),
    typeOf<MstQuestConditionModel>("quest_condition"),
    typeOf<masterdb9::MstFriendTime>("fellow_condition_time"),
    typeOf<masterdb9::MstShip>("ship"),
    typeOf<masterdb9::MstShipLevel>("ship_level"),
    typeOf<masterdb9::MstShipLevelBoost>("ship_level_boost"),
    typeOf<masterdb9::MstShipEffectSchedule>("ship_effect_schedule"),
    typeOf<masterdb6::MstGasha>("gacha"),
    typeOf<masterdb6::MstGashaGroup>("gacha_group"),
    typeOf<masterdb4::MstAchievement>("achievement"),
    typeOf<masterdb9::MstAchievementConjunction>("achievement_conjunction"),
    typeOf<masterdb9::MstAchievementCategory>("achievement_category"),
    typeOf<masterdb6::MstCompositionRateSchedule>("composition_rate_schedule"),
    typeOf<masterdb9::MstSnsCampaignPost>("sns_campaign_post"),
    typeOf<masterdb9::MstSnsCampaignPostPosition>("sns_campaign_post_position"),
    typeOf<masterdb7::MstErrand>("errand"),
    typeOf<masterdb7::MstErrandGroup>("errand_group"),
    typeOf<masterdb7::MstErrandBonus>("errand_bonus"),
    typeOf<masterdb9::MstFellowRank>("fellow_rank"),
    typeOf<masterdb9::MstFellowRankScore>("fellow_rank_score"),
    typeOf<masterdb9::MstTeamSkill>("option_skill_effect"),
    typeOf<masterdb9::MstBonusSchedule>("bonus_schedule"),
    typeOf<masterdb8::MstColosseumGroup>("colosseum_group"),
    typeOf<masterdb8::MstColosseumGroupBoss>("colosseum_group_boss"),
    typeOf<masterdb8::MstColosseumSchedule>("colosseum_schedule"),
    typeOf<masterdb8::MstColosseumScheduleBoss>("colosseum_schedule_boss"),
    typeOf<masterdb8::MstColosseumQuestBonus>("colosseum_quest_bonus"),
    typeOf<masterdb3::MstQuestInformation>("quest_information"),
    typeOf<masterdb6::MstFreeGashaSchedule>("gacha_free_schedule"),
    typeOf<masterdb8::MstPrizeExchange>("prize_exchange"),
    typeOf<masterdb9::MstExtraditionRateSchedule>("extradition_rate_schedule"),
    typeOf<masterdb8::MstPrizeExchangeInformation>("prize_exchange_information"),
    typeOf<masterdb8::MstPrizeExchangeConstraint>("prize_exchange_constraint"),
    typeOf<masterdb8::MstExtraSkillUpCharacter>("extra_skill_up_character"),
    typeOf<masterdb8::MstJewelEvent>("jewel_event"),
    typeOf<masterdb8::MstJewelEventSchedule>("jewel_event_schedule"),
    typeOf<masterdb6::MstRecommendedGachaCharacter>("recommend_gacha_character"),
    typeOf<masterdb3::MstQuestMap>("quest_map"),
    typeOf<masterdb9::MstEventGroup>("event_folder"),
    typeOf<masterdb2::MstLimitBreak>("limit_break"),
    typeOf<masterdb8::MstLimitBreakItem>("item"),
    typeOf<masterdb2::MstLimitBreakMaterial>("limit_break_material"),
    typeOf<masterdb2::MstLimitBreakRecipe>("limit_break_recipe"),
    typeOf<masterdb2::MstPotentialSkill>("potential_skill"),
    typeOf<masterdb9::MstPotentialSkillGroup>("potential_skill_group"),
    typeOf<masterdb2::MstPotentialSkillEffect>("potential_skill_effect"),
    typeOf<masterdb5::MstMapGame>("map_game"),
    typeOf<masterdb5::MstMapGameBoss>("map_game_boss"),
    typeOf<masterdb5::MstMapGameLeague>("map_game_league"),
    typeOf<masterdb5::MstMapGameEvent>("map_game_event"),
    typeOf<masterdb5::MstMapGameEventMapGame>("map_game_league_map_game"),
    typeOf<masterdb5::MstMapGamePointBonus>("map_game_total_point_bonus"),
    typeOf<masterdb5::MstMapGamePoint>("map_game_total_point"),
    typeOf<masterdb5::MstMapGameLeagueRankRewards>("map_game_league_rank_reward"),
    typeOf<masterdb5::MstMapGameOpen>("map_game_open"),
    typeOf<masterdb5::MstBonusMapGameEventSchedule>("bonus_map_game_event_schedule"),
    typeOf<masterdb5::MstMapGameInformation>("map_game_information"),
    typeOf<masterdb5::MstMapGameIntrusionEnemy>("map_game_intrusion_enemy"),
    typeOf<masterdb5::MstMapGameExpedition>("map_game_expedition"),
    typeOf<masterdb5::MstMapGameBadge>("map_game_badge"),
    typeOf<masterdb4::MstEventCharacterBoost>("event_character_boost"),
    typeOf<masterdb6::MstGashaDiscountSchedule>("gacha_discount_schedule"),
    typeOf<masterdb9::MstChangeSkill>("change_skill"),
    typeOf<masterdb::MstSupportSkill>("support_skill"),
    typeOf<masterdb::MstSupportSkillEffect>("support_skill_effect"),
    typeOf<masterdb8::MstTrialDeck>("trial_deck"),
    typeOf<MstTrialCharacterModel>("trial_deck_character"),
    typeOf<masterdb9::MstSkillFilterSubMenu>("skill_filter_sub_menu"),
    typeOf<masterdb9::MstSkillFilterMainMenu>("skill_filter_main_menu"),
    typeOf<masterdb9::MstSkillFilterCategoryMenu>("skill_filter_category_menu"),
    typeOf<masterdb9::MstVinclaBattleEvent>("vincla_battle_event"),
    typeOf<masterdb9::MstVinclaBattleEventQuest>("vincla_battle_event_quest"),
    typeOf<masterdb9::MstVinclaGasha>("vincla_gacha"),
    typeOf<masterdb9::MstVinclaGashaBox>("vincla_gacha_box"),
    typeOf<masterdb9::MstVinclaGashaContent>("vincla_gacha_content"),
    typeOf<masterdb9::MstCharacterGroup>("character_group"),
    typeOf<masterdb2::MstEffectPencilRecipe>("effect_pencil_recipe"),
};

}  // namespace

// Gives access to the entries in the order of the array, which starts with the characters. A
// caller that works through them one after the other therefore deals with that table first. The
// models belong to different databases, so a transaction for one entry has to be opened on that
// entry's own getDatabase() and can't be assumed to cover the next one.
std::span<const MasterDataType> masterDataTypes() {
    // The span is made from the array itself and takes its length from it, so a new entry shows up
    // here without a count to adjust. Nothing is copied, and the view stays valid until the
    // program ends.
    return kTypes;
}

// Decides which types the game knows. MasterDataDelivery asks it before it lists, saves, reads or
// imports a type, so a new type is accepted in all these places as soon as it has its entry in the
// array. The result points into the array: it needs no release, may be kept, and two lookups of
// the same name give the same pointer.
const MasterDataType* findMasterDataType(std::string_view name) {
    // The array isn't sorted by name, so this goes through it from the start. "skill" is found at
    // the fourth comparison, after "character", "quest_speech" and "character_group_mapping".
    // Names must match as a whole and in case: "quest" passes over "quest_speech", which comes
    // earlier, and "Skill" matches nothing. If a name were entered twice, the first entry would
    // hide the second.
    const auto* const found = std::ranges::find(kTypes, name, &MasterDataType::name);
    // A failed search ends one past the last entry, where nothing may be read, so it is turned
    // into null. An empty name ends up here as well, because no entry has one.
    return found == std::end(kTypes) ? nullptr : found;
}
