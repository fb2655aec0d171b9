#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "battle/actors/AbnormalState.h"
#include "battle/actors/ActorState.h"
#include "battle/actors/Territory.h"

namespace Quest {

// What the partner can be told. The numbers are on the wire; 26 only names the list of the tired in
// the settings that switch kinds off, and 33 is free. How each is filled: LogRecorder.cpp.
enum class LogKind : int32_t {
    None = 0,
    Tap = 1,
    Skill = 2,
    EnemyAttack = 3,
    EnemySkill = 4,
    EnemySpeech = 5,
    EnemyMessage = 6,
    HitEffect = 7,
    DamagedWithEffect = 8,
    HealingWithEffect = 9,
    StateTurnsElapse = 10,
    CountEnemyTurns = 11,
    ChangeSkill = 12,
    MovieSkillStart = 13,
    MovieSkillStartWithoutMovie = 14,
    MovieSkillSkip = 15,
    MovieSkillTap = 16,
    MovieSkillResult = 17,
    ExceedSkill = 18,
    VersusSkill = 19,
    LastTapSkill = 20,
    RushAttackCutIn = 21,
    CommitDamage = 22,
    SuperCooperation = 23,
    AllDamagedWithEffect = 24,
    CurrentCount = 25,
    TiredList = 26,
    ClearBlown = 27,
    CoopAction = 28,
    ShipSkill = 29,
    GutsResurrection = 30,
    EnemyRunsAway = 31,
    CaptainAction = 32,
    FellowEffect = 34,
};

// The operators can switch single kinds off.
bool isSwitchedOff(LogKind kind);

// What an enemy's barrier has taken from one blow.
struct BarrierBlow {
    int64_t damage = 0;
    // It adds to what the barrier has absorbed.
    bool isAbsorbed = false;
    bool isBarrage = false;
    bool isRaised = false;
    bool isFromAll = false;
    int attacker = -1;
    Attribute attribute = Attribute::None;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.damage, self.isAbsorbed, self.isBarrage, self.isRaised,
                   self.isFromAll, self.attacker, self.attribute);
    }
};

struct BarrierRecord {
    int turns = 0;
    int64_t count = 0;
    int64_t startCount = 0;
    Barrier::Kind kind = Barrier::Kind::None;
    int tapTiming = 0;
    // A JSON list.
    std::string slots;
    std::vector<BarrierBlow> blows;

    BarrierRecord() = default;
    explicit BarrierRecord(const Barrier& barrier);
    void copyTo(Barrier& barrier) const;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.turns, self.count, self.startCount, self.kind, self.tapTiming,
                   self.slots, self.blows);
    }
};

// The "act" of a ChangeSkill that only says who has gone into a fortress or comes out of it.
constexpr int OF_FORTRESS = -1;

// One thing that the partner has to see. Characters are named by their places (originalSlotIndex);
// -1 is nobody.
struct LogEntry {
    int isShort = 0;
    LogKind kind = LogKind::None;
    // An animation; of ChangeSkill the packed character.
    std::string text;
    int actor = 0;
    std::vector<int> attackers;
    // Who looks tired: six allies, then six enemies.
    std::vector<int> tired;
    std::vector<int> targets;
    // How well a tap was timed; of movie skills how it was judged.
    int timing = 0;
    int64_t amount = 0;
    bool isGuts = false;
    bool isLastTap = false;
    int64_t limitedDamageCount = 0;
    int64_t overLimitDamage = 0;
    bool breaksForm = false;
    bool isSpecialPerfect = false;
    bool isParalyzed = false;

    // One for each hit of a rush, each enemy that attacks, each target.
    std::vector<int64_t> amounts;
    std::vector<int> guts;
    std::vector<int> timings;
    std::vector<int> lastTaps;
    std::vector<int64_t> limitedDamageCounts;
    std::vector<int> breakingForm;
    std::vector<int> specialPerfects;
    std::vector<int64_t> overLimitDamages;
    std::map<int, bool> withoutAttribute;
    bool isRush = false;

    // Which act of an enemy.
    int behavior = 0;
    // Also the kind of an exceed skill or a change, and what a tap in a movie says besides.
    int act = 0;
    int randomValue = 0;

    // Whose characters "actor" and "targets" are, and whose doing it was.
    Team team = Team::None;
    Team source = Team::None;
    int effectDepth = 0;
    float effectX = 0;
    float effectY = 0;
    // Of ChangeSkill: it has changed its form.
    bool isMirrored = false;
    // Two flags of StateTurnsElapse; of ChangeSkill: it is another character now, and it fades
    // over.
    bool isWaveChange = false;
    bool isTurnContinued = false;

    int movieStep = 0;
    std::vector<int> exceedValues;
    std::vector<int> exceedMoreValues;
    // By the enemies' places.
    std::map<int, BarrierRecord> barriers;
    std::map<int, int> currentCounts;

    // Only HitEffect has these: what a skill has done.
    std::vector<int> hitKinds;
    std::vector<int> stateIds;
    std::map<int, AbnormalState> states;
    // By state and enemy.
    std::map<int, std::map<int, int>> iconTurns;
    // By kind of hit and place.
    std::map<int, std::map<int, int64_t>> hitResults;
    bool areHitsSkipped = false;
    std::vector<Territory> territories;

    bool hasNoAttribute(int place) const;

    // The whole entry. The short one has the same fields but for what only HitEffect needs.
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        common(self, field);
        listFields(field, self.hitKinds, self.stateIds, self.states, self.iconTurns,
                   self.hitResults, self.barriers, self.areHitsSkipped);
        effect(self, field);
        listFields(field, self.isRush, self.currentCounts);
        hits(self, field);
        field(self.territories);
    }
    template <class Self, class Field>
    static void shortFields(Self& self, Field&& field) {
        common(self, field);
        effect(self, field);
        listFields(field, self.barriers, self.isRush, self.currentCounts);
        hits(self, field);
    }

private:
    template <class Self, class Field>
    static void common(Self& self, Field& field) {
        listFields(field, self.isShort, self.kind, self.text, self.actor, self.attackers,
                   self.tired, self.targets, self.timing, self.amount, self.amounts, self.isGuts,
                   self.guts, self.isLastTap, self.limitedDamageCount, self.overLimitDamage,
                   self.breaksForm, self.isSpecialPerfect, self.isParalyzed, self.behavior,
                   self.act, self.randomValue, self.team);
    }
    template <class Self, class Field>
    static void effect(Self& self, Field& field) {
        listFields(field, self.effectDepth, self.effectX, self.effectY, self.isMirrored,
                   self.source, self.isWaveChange, self.isTurnContinued, self.movieStep,
                   self.exceedValues, self.exceedMoreValues);
    }
    template <class Self, class Field>
    static void hits(Self& self, Field& field) {
        listFields(field, self.withoutAttribute, self.timings, self.lastTaps,
                   self.limitedDamageCounts, self.breakingForm, self.specialPerfects,
                   self.overLimitDamages);
    }
};

// The entry as the text that is sent. Only a HitEffect needs the whole form.
std::string packEntry(LogEntry entry);
// Nothing for what isn't whole or makes no sense: an unknown kind, a file name that leaves its
// folder. Places are 0 to 5 or -1 then, and lists that belong together are equally long.
std::optional<LogEntry> readWholeEntry(const std::string& text);
std::optional<LogEntry> readShortEntry(const std::string& text);

}  // namespace Quest
