/*
 * Holds what the server tells about an enemy's behaviour as plain data. EnemyAiData is the root:
 * each of its behaviors joins a trigger with conditions and a list of acts, while its own acts are
 * kept apart as the goals of redirects. Each struct pairs its members with their JSON keys in
 * fields(), for generic code such as readFields() to walk. EnemyAct needs more than that: its
 * read() settles the kind of the act once the fields are in.
 */
#pragma once

#include <string>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/MissionChat.h"
#include "battle/data/SkillData.h"

namespace Quest {

// What makes an enemy act.
struct EnemyTrigger {
    BehaviorTrigger type = BehaviorTrigger::Turn;
    std::string message;
    std::string voice;
    std::vector<int> triggerSkillTypes;
    std::vector<int> abnormalStates;
    // It answers the end of the states.
    bool isObliterate = false;

    // Self is deduced, so that one list can serve const and changeable objects alike. A new member
    // has to be added here too, or field never sees it.
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.type, "type");
        field(self.message, "message");
        field(self.voice, "voice");
        // The key is singular although it fills a list.
        field(self.triggerSkillTypes, "trigger_skill_type");
        field(self.abnormalStates, "abnormal_states");
        field(self.isObliterate, "is_obliterate");
    }
};

// One thing that an enemy does.
struct EnemyAct {
    int actId = 0;
    // read() replaces the kind that the server sent when the act's contents decide it; otherwise
    // the sent one stays.
    ActKind behaviorType = ActKind::None;
    std::string message;
    std::string voice;
    std::vector<SkillCondition> conditions;
    // Without a targetTag, an array under "effects" makes the act a Skill even when it is empty,
    // as read() looks at the JSON and not at this vector.
    std::vector<SkillEffect> effects;
    // Redirect: one of these acts takes its place.
    std::vector<int> behaviorOpts;
    std::string name;
    bool unique = false;
    bool cutinSkip = false;
    float coefficient = 0;
    int posX = 0;
    int posY = 0;
    int wait = 0;
    int motionTarget = 0;
    int motionType = 0;
    int motionTurn = 0;
    int frameNum = 0;
    // Any number but 0 makes the act a Talk before effects and message are looked at: with tag 3
    // and a message it is Talk, not Speech.
    int targetTag = 0;
    int characterId = 0;
    std::string spriteName;
    bool isOnlyTap = false;
    int balloonType = 0;

    // Calling readFields() alone instead would leave behaviorType as it was sent.
    void read(yajl_val object);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.message, "message");
        field(self.conditions, "conditions");
        field(self.effects, "effects");
        field(self.behaviorOpts, "behavior_opts");
        field(self.name, "name");
        field(self.unique, "unique");
        field(self.behaviorType, "behavior_type");
        field(self.coefficient, "coefficient");
        field(self.posX, "pos_x");
        field(self.posY, "pos_y");
        field(self.wait, "wait");
        field(self.motionTarget, "motion_target");
        field(self.motionType, "motion_type");
        field(self.motionTurn, "motion_turn");
        field(self.frameNum, "frame_num");
        field(self.voice, "voice");
        field(self.actId, "act_id");
        field(self.targetTag, "target_tag");
        field(self.characterId, "character_id");
        field(self.spriteName, "sprite_name");
        field(self.isOnlyTap, "is_only_tap");
        field(self.balloonType, "balloon_type");
        field(self.cutinSkip, "cutin_skip");
    }
};

// Acts that follow each other whenever the trigger comes.
struct EnemyBehavior {
    EnemyTrigger trigger;
    // Unlike the conditions of an act, which have the same key, these are SkillEffect entries.
    std::vector<SkillEffect> conditions;
    std::vector<EnemyAct> acts;
    bool actFinish = false;
    int count = 0;
    bool reset = false;
    bool fallThrough = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.trigger, "trigger");
        field(self.conditions, "conditions");
        field(self.acts, "acts");
        field(self.actFinish, "act_finish");
        field(self.count, "count");
        field(self.reset, "reset");
        field(self.fallThrough, "fall_through");
    }
};

// Both type and args stay bare numbers here; fields() passes them on without checking them.
struct EnemyRoutine {
    int type = 0;
    std::vector<int> args;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.type, "type");
        field(self.args, "args");
    }
};

struct EnemyAiData {
    int attackInterval = 0;
    int startAt = 0;
    std::vector<EnemyRoutine> routines;
    std::vector<EnemyBehavior> behaviors;
    // Those that a redirect can lead to.
    std::vector<EnemyAct> acts;
    // 0: it begins with all its health.
    int64_t initHealth = 0;
    MissionChat talkContents;
    std::vector<SkillEffect> dyingEffects;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.attackInterval, "attack_interval");
        field(self.startAt, "start_at");
        field(self.routines, "routines");
        field(self.behaviors, "behaviors");
        field(self.acts, "acts");
        field(self.initHealth, "init_health");
        field(self.talkContents, "talk_contents");
        field(self.dyingEffects, "dying_effects");
    }
};

}  // namespace Quest
