#pragma once

#include <string>
#include <vector>

#include "battle/data/Arguments.h"
#include "battle/data/FieldLists.h"

namespace Quest {

// One thing that a skill, state, map or supporter does.
struct SkillEffect {
    int type = 0;
    std::string name;
    Arguments args;

    // By the types of effects or conditions that its owner knows.
    template <class Type>
    bool is(Type kind) const {
        return type == static_cast<int>(kind);
    }

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.type, "type");
        field(self.name, "name");
        field(self.args);
    }
};

struct SkillCondition : SkillEffect {
    // Which side of a skill with two sides it belongs to.
    int changeSwitch = -1;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        SkillEffect::fields(self, field);
        field(self.changeSwitch, "change_switch", -1);
    }
};

struct SkillConfig {
    Arguments args;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.args);
    }
};

// A skill with its two stages.
struct SkillData {
    // There is no such skill.
    bool isEmpty = true;
    int interval = 0;
    int sub1Interval = 0;
    int sub2Interval = 0;
    int startAt = 0;
    std::vector<SkillCondition> conditions;
    std::vector<SkillCondition> sub1Conditions;
    std::vector<SkillCondition> sub2Conditions;
    std::vector<SkillEffect> effects;
    std::vector<SkillEffect> sub1Effects;
    std::vector<SkillEffect> sub2Effects;
    std::vector<SkillConfig> config;
    int level = 0;
    std::string termType;
    // Some effect asks how far it was charged beyond its full charge.
    bool chargesBeyondFull = false;

    void read(yajl_val object);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.isEmpty);
        field(self.interval, "interval");
        field(self.sub1Interval, "sub_1_interval");
        field(self.sub2Interval, "sub_2_interval");
        field(self.startAt, "start_at");
        field(self.conditions, "conditions");
        field(self.sub1Conditions, "sub_1_conditions");
        field(self.sub2Conditions, "sub_2_conditions");
        field(self.effects, "effects");
        field(self.sub1Effects, "sub_1_effects");
        field(self.sub2Effects, "sub_2_effects");
        field(self.config, "config");
        field(self.level, "level");
        field(self.termType, "term_type");
        field(self.chargesBeyondFull);
    }
};

// How a captain hands his place over.
struct LeaderShiftData {
    std::vector<SkillEffect> effects;
    std::vector<int> positions;
    int useLimit = 0;
    int abnormalStateTurn = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.effects, "effects");
        field(self.positions, "positions");
        field(self.useLimit, "use_limit");
        field(self.abnormalStateTurn, "abnormal_state_turn");
    }
};

struct ShipReinforcement {
    int staminaBuff = 0;
    int attackBuff = 0;
    int healingBuff = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.staminaBuff, "stamina_buff");
        field(self.attackBuff, "attack_buff");
        field(self.healingBuff, "healing_buff");
    }
};

}  // namespace Quest
