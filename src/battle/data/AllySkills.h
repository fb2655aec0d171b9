/*
 * Gathers the skills of one character, filled from a server object in one of two ways. Ordinary
 * characters go through read, which runs the list in fields and then settles by hand what one key
 * can't express; a partner's captain goes through readAsPartnersCaptain, which skips that list.
 * Both write over what is already there, so a copy of another character keeps whatever the new
 * object doesn't replace.
 */
#pragma once

#include <vector>

#include "battle/data/SkillData.h"

namespace Quest {

// All skills of a character, each with its id in the master data.
struct AllySkills {
    int abilityId = 0;
    SkillData ability;
    int leaderSkillId = 0;
    // Read from the server for ordinary characters, but simply set to true for a partner's
    // captain.
    bool leaderSkillActive = false;
    SkillData leaderSkill;
    // Lies inside the leader skill's own object and has no id of its own here.
    SkillData extraLeaderSkill;
    int memberSkill1Id = 0;
    SkillData memberSkill1;
    int memberSkill2Id = 0;
    SkillData memberSkill2;
    bool memberSkillActive = false;
    SkillData potentialSkill1;
    int potentialSkill1Id = 0;
    SkillData potentialSkill2;
    int potentialSkill2Id = 0;
    SkillData potentialSkill3;
    int potentialSkill3Id = 0;
    bool potentialSkillActive = false;
    // Runs parallel to optionSkillPlusValues: the same index in both belongs to one skill, so
    // change them together.
    std::vector<int> optionSkillIds;
    std::vector<int> optionSkillPlusValues;
    SkillData changeSkill;
    int changeSkillId = 0;
    bool changeSkillActive = false;
    SkillData supportSkill;
    int supportSkillId = 0;
    SkillData exceedTrademarkSkill;
    int exceedTrademarkSkillId = 0;
    SkillData versusSkill;
    int versusSkillId = 0;
    SkillData lastTapSkill;
    int lastTapSkillId = 0;
    SkillData superCooperation;
    int superCooperationId = 0;
    // Has no id beside it, and neither has leaderChangeSkill.
    SkillData superChangeSkill;
    LeaderShiftData leaderChangeSkill;
    SkillData exceedCharacterTypeSkill;
    int exceedCharacterTypeSkillId = 0;
    int exceedCharacterType = 0;
    SkillData rushAttack;
    int rushAttackId = 0;
    SkillData extraExceedSkill;
    int extraExceedSkillId = 0;
    std::vector<int> extraExceedCharacterTrademarks;
    std::vector<int> extraExceedCharacterTypes;
    // This and the three ids after it are filled by readAsPartnersCaptain alone. The id of the
    // action comes from within the coop_action object.
    SkillData coopAction;
    int coopActionId = 0;
    int coopAbilityId = 0;
    int coopLeaderSkillId = 0;
    // Takes the place of ability when the object marks its skill as an action skill. An object
    // that brings an ability empties both pairs first, so only one of them is filled afterwards.
    SkillData actionAbility;
    int actionAbilityId = 0;
    SkillData superCooperationBoost;
    int superCooperationBoostId = 0;

    // Runs fields first, then the ability and the option skills. Option skills are taken from slot
    // 1 up to the first id of 0, at most five: ids 7, 9, 0, 4 give 7 and 9. The old lists are
    // cleared only once slot 1 has an id, so a form without option skills keeps those it was
    // copied with.
    void read(yajl_val object);
    // In a battle for two the partner's captain has skills of another kind, and no others.
    void readAsPartnersCaptain(yajl_val object);

    // Self can also be deduced as const, so one list can serve visitors that write and visitors
    // that only look. A new member has to be added here too, or readFields passes it by.
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        // No key here, because read must first find out whether the skill belongs in ability or in
        // actionAbility.
        field(self.abilityId);
        field(self.ability);
        field(self.leaderSkillId, "leader_skill_id");
        field(self.leaderSkillActive, "leader_skill_active");
        field(self.leaderSkill, "leader_skill");
        field(self.extraLeaderSkill, "leader_skill/extra_leader_skill");
        field(self.memberSkill1Id, "member_skill_1_id");
        field(self.memberSkill1, "member_skill_1");
        field(self.memberSkill2Id, "member_skill_2_id");
        field(self.memberSkill2, "member_skill_2");
        field(self.memberSkillActive, "member_skill_active");
        field(self.potentialSkill1, "potential_skill_1");
        field(self.potentialSkill1Id, "potential_skill_1_id");
        field(self.potentialSkill2, "potential_skill_2");
        field(self.potentialSkill2Id, "potential_skill_2_id");
        field(self.potentialSkill3, "potential_skill_3");
        field(self.potentialSkill3Id, "potential_skill_3_id");
        field(self.potentialSkillActive, "potential_skill_active");
        // Without a key, since read collects both lists from numbered keys such as
        // option_skill_1_id and option_skill_1_plus.
        field(self.optionSkillIds);
        field(self.optionSkillPlusValues);
        field(self.changeSkill, "change_skill");
        field(self.changeSkillId, "change_skill_id");
        field(self.changeSkillActive, "change_skill_active");
        field(self.supportSkill, "support_skill");
        field(self.supportSkillId, "support_skill_id");
        field(self.exceedTrademarkSkill, "exceed_trademark_skill");
        field(self.exceedTrademarkSkillId, "exceed_trademark_skill_id");
        field(self.versusSkill, "versus_skill");
        field(self.versusSkillId, "versus_skill_id");
        field(self.lastTapSkill, "last_tap_skill");
        field(self.lastTapSkillId, "last_tap_skill_id");
        field(self.superCooperation, "super_cooperation");
        field(self.superCooperationId, "super_cooperation_id");
        field(self.superChangeSkill, "super_change_skill");
        field(self.leaderChangeSkill, "leader_change_skill");
        field(self.exceedCharacterTypeSkill, "exceed_character_type_skill");
        field(self.exceedCharacterTypeSkillId, "exceed_character_type_skill_id");
        field(self.exceedCharacterType, "exceed_character_type");
        field(self.rushAttack, "rush_attack");
        field(self.rushAttackId, "rush_attack_id");
        field(self.extraExceedSkill, "extra_exceed_skill");
        field(self.extraExceedSkillId, "extra_exceed_skill_id");
        field(self.extraExceedCharacterTrademarks, "extra_exceed_character_trademarks");
        field(self.extraExceedCharacterTypes, "extra_exceed_character_types");
        // The members of a partner's captain carry no key, so an ordinary read doesn't look for
        // them.
        field(self.coopAction);
        field(self.coopActionId);
        field(self.coopAbilityId);
        field(self.coopLeaderSkillId);
        field(self.actionAbility);
        field(self.actionAbilityId);
        field(self.superCooperationBoost, "super_cooperation_boost");
        field(self.superCooperationBoostId, "super_cooperation_boost_id");
    }
};

}  // namespace Quest
