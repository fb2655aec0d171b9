/*
 * Names the stored yes-or-no records of what the player has been shown. A Flag ties a record to
 * its key and reads it, and the Update made from that Flag writes the same record, so reader and
 * writer cannot drift apart in key or store. Flags are independent of each other: one help page
 * seen leaves the rest as they were. A Flag has to be declared above its Update, because the
 * constant initialiser of the Update uses it.
 */
#pragma once

#include "db/models/StoredValue.h"

// What the player was shown on this device: help pages, tips and small tutorials. The keys are
// those under which devices have stored them.
class ShownFlags {
    using Flag = StoredValue<bool>;
    using Update = StoredUpdate<bool>;

public:
    // Help of the power-up, evolution and sale screens.
    static constexpr Flag isShowedTeamskillHelp{"reinforce_teamskill_help_showed_key"};
    // Built from the Flag and not from a second copy of the key, so a changed key or store reaches
    // both sides. The new value is an argument, which lets the same object set a record to true or
    // back to false.
    static constexpr Update updateShowedTeamskillHelpFlag{isShowedTeamskillHelp};
    static constexpr Flag isShowedZurovezEraroPointHelp{"zurovez_eraro_point_help_showed_key"};
    static constexpr Update updateShowedZurovezEraroPointHelpFlag{isShowedZurovezEraroPointHelp};
    // The limit break further down has a key that differs only by its missing prefix. They are two
    // records, and mixing them up would hide one page once the other was seen.
    static constexpr Flag isShowedLevelLimitBreakHelp{"level_limit_break_help_showed_key"};
    static constexpr Update updateShowedLevelLimitBreakHelpFlag{isShowedLevelLimitBreakHelp};
    static constexpr Flag isShowedSuperEvolutionHelp{"super_evolution_help_showed_key"};
    static constexpr Update updateShowedSuperEvolutionHelpFlag{isShowedSuperEvolutionHelp};
    static constexpr Flag isShowedEffectPencilHelpFlag{"effect_pencil_help_showed_key"};
    static constexpr Update updateShowedEffectPencilHelpFlag{isShowedEffectPencilHelpFlag};
    // The spelling of the key is part of the record. With another spelling the stored value would
    // not be found, and the tip would count as not shown again.
    static constexpr Flag isShowedSkillBookTip{"skillbook_tip_showd_key"};
    static constexpr Update updateShowedSkillBookTipFlag{isShowedSkillBookTip};
    static constexpr Flag isShowedStatusPlusHelpFlag{"status_plus_help_showed_key"};
    static constexpr Update updateShowedStatusPlusHelpFlag{isShowedStatusPlusHelpFlag};

    // Of the limit break.
    static constexpr Flag isShowedLimitBreakHelp{"limit_break_help_showed_key"};
    static constexpr Update updateShowedLimitBreakHelpFlag{isShowedLimitBreakHelp};
    // Separate from the limit break help above, so a player who has seen that one still gets this
    // one.
    static constexpr Flag isShowedLimitBreakExtensionHelp{"limit_break_extension_help_showed_key"};
    static constexpr Update updateShowedLimitBreakExtensionHelpFlag{
        isShowedLimitBreakExtensionHelp};

    // Of a character's details.
    static constexpr Flag isShowedMultipleCharacterHelp{"multiple_character_showed_key"};
    static constexpr Update updateShowedMultipleCharacterHelpFlag{isShowedMultipleCharacterHelp};
    // The keys of the three Exceed pages begin with texceed while the members don't. Search for
    // the key, not the member's name, when looking for a stored value.
    static constexpr Flag isShowedExceedAttributeHelp{"texceed_attribute_help_showed_key"};
    static constexpr Update updateShowedExceedAttributeHelpFlag{isShowedExceedAttributeHelp};
    static constexpr Flag isShowedExceedTypeHelp{"texceed_type_help_showed_key"};
    static constexpr Update updateShowedExceedTypeHelpFlag{isShowedExceedTypeHelp};
    static constexpr Flag isShowedExceedMultipleHelp{"texceed_multiple_help_showed_key"};
    static constexpr Update updateShowedExceedMultipleHelpFlag{isShowedExceedMultipleHelp};
    static constexpr Flag isShowedVersusSkillHelp{"versus_skill_help_showed_key"};
    static constexpr Update updateShowedVersusSkillHelpFlag{isShowedVersusSkillHelp};
    static constexpr Flag isShowedZurovezEraroStatusHelp{"zurovez_eraro_status_help_showed_key"};
    static constexpr Update updateShowedZurovezEraroStatusHelpFlag{isShowedZurovezEraroStatusHelp};

    // Of decks and the dockyard.
    static constexpr Flag isShowedDeckEditHelp{"deck_edit_help_showed_key"};
    static constexpr Update updateShowedDeckEditHelpFlag{isShowedDeckEditHelp};
    static constexpr Flag isShowedDeckEditLogHelp{"deck_edit_log_help_showed_key"};
    static constexpr Update updateShowedDeckEditLogHelpFlag{isShowedDeckEditLogHelp};
    // This key and the name of its Update follow another pattern than their neighbours, so neither
    // can be derived from the usual form.
    static constexpr Flag isShowDockyardHelp{"dockyard_show_help"};
    static constexpr Update updateIsShowDockyardHelp{isShowDockyardHelp};

    // Of the quest map and the opening of events.
    static constexpr Flag isShowedTrialDeckHelpFlag{"trial_deck_help_showed_key"};
    static constexpr Update updateShowedTrialDeckHelpFlag{isShowedTrialDeckHelpFlag};
    static constexpr Flag isShowedEventOpenHelpFlag{"event_open_help_showed_key"};
    static constexpr Update updateShowedEventOpenHelpFlag{isShowedEventOpenHelpFlag};

    // Of exchange and gacha.
    static constexpr Flag isShowedItemExchangeHelp{"item_exchange_help_showed_key"};
    static constexpr Update updateShowedItemExchangeHelp{isShowedItemExchangeHelp};
    static constexpr Flag isShowedGashaCoinExchangeHelpFlag{"gasha_coin_exchange_help_showed_key"};
    static constexpr Update updateShowedGashaCoinExchangeHelpFlag{
        isShowedGashaCoinExchangeHelpFlag};

    // Of the alliance raid and the world map.
    static constexpr Flag isShowedVinclaBattleHelpFlag{"vincla_battle_help_showed_key"};
    static constexpr Update updateShowedVinclaBattleHelpFlag{isShowedVinclaBattleHelpFlag};
    static constexpr Flag isShowedVinclaBattleRescueHelpFlag{
        "vincla_battle_rescue_help_showed_key"};
    static constexpr Update updateShowedVinclaBattleRescueHelpFlag{
        isShowedVinclaBattleRescueHelpFlag};
    static constexpr Flag isShowedVinclaGashaHelpFlag{"vincla_gasha_help_showed_key"};
    static constexpr Update updateShowedVinclaGashaHelpFlag{isShowedVinclaGashaHelpFlag};
    static constexpr Flag isShowedVoyageHelpFlag{"voyage_help_showed_key"};
    static constexpr Update updateShowedVoyageHelpFlag{isShowedVoyageHelpFlag};

    // Tips in a battle.
    static constexpr Flag isShowedLeaderActionTip{"leader_action_tip_showd_key_v8_1_1"};
    static constexpr Update updateShowedLeaderActionTipFlag{isShowedLeaderActionTip};
    // Writes false over the record instead of removing it, after which the tip counts as not
    // shown.
    static void resetShowedLeaderActionTipFlag() { updateShowedLeaderActionTipFlag(false); }
    // The InQuest flags have keys of their own beside those of the character's details. Help seen
    // on one side is therefore still offered on the other, and an Update for one must not be used
    // for both.
    static constexpr Flag isShowedExceedAttributeHelpInQuest{
        "texceed_attribute_help_showed_in_quest_key"};
    static constexpr Update updateShowedExceedAttributeHelpFlagInQuest{
        isShowedExceedAttributeHelpInQuest};
    static constexpr Flag isShowedExceedTypeHelpInQuest{"texceed_type_help_showed_in_quest_key"};
    static constexpr Update updateShowedExceedTypeHelpFlagInQuest{isShowedExceedTypeHelpInQuest};
    static constexpr Flag isShowedExceedMultipleHelpInQuest{
        "texceed_multiple_help_showed_in_quest_key"};
    static constexpr Update updateShowedExceedMultipleHelpFlagInQuest{
        isShowedExceedMultipleHelpInQuest};
    // The key speaks of a special skill where the member says skill action; the two belong
    // together all the same.
    static constexpr Flag isShowedSkillActionHelpInQuest{"special_skill_help_showed_in_quest_key"};
    static constexpr Update updateShowedSkillActionHelpFlagInQuest{isShowedSkillActionHelpInQuest};
    static constexpr Flag isShowedVersusSkillHelpInQuest{"versus_skill_help_showed_in_quest_key"};
    static constexpr Update updateShowedVersusSkillHelpFlagInQuest{isShowedVersusSkillHelpInQuest};

    // Tutorials, notices and the consent to the terms of use.
    static constexpr Flag isShowTobbleErrandTutorial{"tobble_errand_tutorial_play_flg"};
    static constexpr Update updateShowTobbleErrandTutorialFlag{isShowTobbleErrandTutorial};
    static constexpr Flag isAlreadyShowedTobbleErrandTutorial{"tobble_errand_tutorial_finish_flg"};
    static constexpr Update updateAlreadyShowedTobbleErrandTutorialFlag{
        isAlreadyShowedTobbleErrandTutorial};
    static constexpr Flag isShowedSupportOKTutorial{"support_tutorial_ok_showed_key"};
    static constexpr Update updateShowedSupportOKTutorial{isShowedSupportOKTutorial};
    static constexpr Flag isShowedMapGameDeckTutorial{"map_game_deck_tutorial_showed_key"};
    static constexpr Update updateShowedMapGameDeckTutorial{isShowedMapGameDeckTutorial};
    // Unlike its neighbours this one can go back to false through the reset below. It is kept
    // apart from the record that the tutorial was shown, so clearing it does not make the tutorial
    // count as unseen.
    static constexpr Flag needContinuedMapGameDeckTutorial{"map_game_deck_tutorial_continued_key"};
    static constexpr Update updateContinuedMapGameDeckTutorial{needContinuedMapGameDeckTutorial};
    // Leaves isShowedMapGameDeckTutorial untouched.
    static void resetContinuedMapGameDeckTutorialFlag() {
        updateContinuedMapGameDeckTutorial(false);
    }
    static constexpr Flag isShowedVinclaDeckEditTutorial{"vincla_deck_edit_tutorial"};
    static constexpr Update updateShowedVinclaDeckEditTutorial{isShowedVinclaDeckEditTutorial};
    static constexpr Flag isShowedAllianceChatDisclaimerNoticeFlag{
        "alliance_chat_notice_showed_key"};
    static constexpr Update updateShowedAllianceChatDisclaimerNoticeFlag{
        isShowedAllianceChatDisclaimerNoticeFlag};
    static constexpr Flag isShowBountyRankingAttentionFlag{"bounty_ranking_attention_key"};
    static constexpr Update updateShowBountyRankingAttentionFlag{isShowBountyRankingAttentionFlag};
    // The only flag here that names its store: the main one, with false as the value when nothing
    // is recorded. The others take both from the defaults of StoredValue. Moving this flag to
    // another store would lose sight of the consent already recorded.
    static constexpr Flag isShowedRiyoukiyaku{"riyoukiyaku_showed_key", false, Store::Main};
    static constexpr Update updateShowedRiyoukiyakuFlag{isShowedRiyoukiyaku};
};
