/*
 * Holds the part of an actor's state that is written out, in a form that can be stored field by
 * field. It is built from an actor, passed through fields, and laid over an actor again with
 * copyTo.
 */
#pragma once

#include <string>
#include <vector>

#include "battle/actors/Actor.h"

namespace Quest {

// A character as saves and the partner's log hold it. Its other skills are filled anew from its
// record.
struct SavedActor {
    CharacterParameter parameter;
    CharacterUniqueParameter uniqueParameter;
    CharacterStatus status;
    CharacterAbnormalState abnormalState;
    // Taken from the actor's transform.
    CharacterPlace place;
    Skill skill;
    PassiveSkillState leaderSkill;
    // Both lists end with the last skill that isn't empty, so they may be shorter than the actor's
    // arrays.
    std::vector<PassiveSkillState> memberSkills;
    std::vector<PassiveSkillState> potentialSkills;
    // Always empty: the actor gets his own from his record.
    PassiveSkillState changeSkill;
    PassiveSkillState supportSkill;
    CharacterDrop drop;
    EnemyAI enemyAI;
    Skill actSkill;
    std::vector<int> chanceSlotResults;
    Skill exceedAttributeSkill;
    // This is the actor's uniqueAbnormalState.
    CharacterForm form;
    VersusSkill versusSkill;
    PassiveSkillState superChangeSkill;
    Skill lastTapSkill;
    Skill exceedTypeSkill;
    Skill exceedMultipleSkill;
    Skill coopAction;
    // Held whole, but only useLimit, uses and leaderShifted go back to the actor.
    LeaderShift leaderShift;

    SavedActor() = default;
    explicit SavedActor(const Actor& actor);
    void copyTo(Actor& actor) const;
    // Nobody stood there.
    bool isEmpty() const { return parameter.characterId == -1; }

    // Self may be const or not, so one list serves for reading and for writing. A new member has
    // to be added here, in the constructor and in copyTo.
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.parameter, self.uniqueParameter, self.status, self.abnormalState,
                   self.place, self.skill, self.leaderSkill, self.memberSkills,
                   self.potentialSkills, self.changeSkill, self.supportSkill, self.drop,
                   self.enemyAI, self.actSkill, self.chanceSlotResults, self.exceedAttributeSkill,
                   self.form, self.versusSkill, self.superChangeSkill, self.lastTapSkill,
                   self.exceedTypeSkill, self.exceedMultipleSkill, self.coopAction,
                   self.leaderShift);
    }
};

}  // namespace Quest
