#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "battle/data/Arguments.h"
#include "battle/data/Criteria.h"

namespace arenafight {

struct Skill;

constexpr int TICKS_PER_SECOND = 40;
constexpr int MOST_SECONDS = 50'000'000;

// A team as an effect names it, seen from whoever uses it.
enum class Side : uint8_t { Either, Ally, Enemy };

// What is asked about characters. An empty list asks nothing.
struct Traits {
    std::vector<int> attributes;
    std::vector<int> types;
    std::vector<int> groups;
    std::vector<int> styles;
    std::vector<int> tags;
    bool oneIsEnough = false;

    Traits() = default;
    explicit Traits(const Quest::Arguments& arguments);
};

// Numbers of the server, as all enumerations below.
enum class Status { None, Health, Attack, Restoration, Armour, Speed, Gauge };

struct Whom {
    Side side = Side::Either;
    bool isSelf = false;
    bool isNotSelf = false;
    // Without it a stage's effect on a team means the fighters, not their captain.
    bool isWholeTeam = false;
    Traits traits;
    Status status = Status::None;
    Quest::Limits limits;
    // So many of them: at random, or those with the highest or lowest status.
    std::optional<int> random;
    std::optional<int> highest;
    std::optional<int> lowest;

    Whom() = default;
    explicit Whom(const Quest::Arguments& arguments);
};

enum class Shape { All, Circle, Ahead, Aside };

struct Range {
    int shape = 0;
    float reach = 0;
    // Harm and healing still do something beyond their reach.
    float stretch = 1;

    bool is(Shape kind) const { return shape == static_cast<int>(kind); }
};

// When an effect acts, or a skill is ready.
struct Trigger {
    int type = 0;
    std::optional<Side> side;
    Traits traits;
    Quest::Limits limits;
    int state = 0;
    int seconds = 0;
    // The number that makes a skill ready.
    std::optional<int> goal;
    // How many copies there may be of an effect that answers to events.
    std::optional<int> mostCopies;

    Trigger() = default;
    explicit Trigger(const Quest::Arguments& arguments);
};

// One thing that a skill does, worked out when the description is read.
struct Effect {
    int kind = 0;
    Trigger trigger;
    std::vector<Trigger> moreTriggers;
    bool oneTriggerIsEnough = false;
    Whom whom;
    Range range;

    float coefficient = 0;
    // Gauges are reckoned more exactly than harm.
    double gaugeShare = 0;
    int value = 0;
    std::optional<float> rate;
    // For abilities whose chance goes by health: at its last point, and at all of it.
    float rateWhenWeak = 0;
    float rateWhenHealthy = 0;
    int ticks = 0;
    int periodTicks = 0;
    int count = 1;
    // Two numbers between which one is drawn, or nothing.
    std::vector<int> span;
    int healthKept = 0;
    float healthShareKept = 0;
    std::vector<int> statuses;
    std::vector<int> raises;
    bool isUnattributed = false;
    // Against whom an ability helps.
    Traits against;
    // What a stage gives to fighters.
    std::shared_ptr<const Skill> ability;

    explicit Effect(yajl_val entry);
};

struct Skill {
    int id = 0;  // of the skill at its level
    int interval = 0;
    int uses = 0;
    int usesLook = 0;  // the colour of their number
    std::vector<Effect> effects;
    std::optional<Trigger> condition;
};

// Null when there is none, whatever its id.
std::shared_ptr<const Skill> readSkill(yajl_val object);
std::vector<Effect> readEffects(yajl_val list);

// Numbers of arguments, within 32 bits.
int wholeNumber(const Quest::Arguments& arguments, const char* key, int fallback = 0);
// Seconds without their fraction.
int ticksOf(const Quest::Arguments& arguments, const char* key);

}  // namespace arenafight
