#pragma once

#include <array>
#include <climits>
#include <memory>
#include <optional>
#include <vector>

#include "arenafight/data/FightFacts.h"
#include "arenafight/state/FightEvent.h"
#include "arenafight/state/FightRandom.h"
#include "arenafight/state/Fighter.h"

namespace arenafight {

enum class FightPhase { Opening, Battle, Finish, Ended };

// A claim to act.
struct Turn {
    FighterId who = NOBODY;
    size_t timer = 0;
};

enum class Source : uint8_t { Stage, PassiveSkill, ActiveSkill };

// A raise, shield, revival or the like that holds for a time.
struct RunningEffect {
    const Effect* effect = nullptr;
    int kind = 0;
    Source source = Source::Stage;
    // Nobody for the stage and for active skills, which outlast their users.
    FighterId owner = NOBODY;
    std::optional<Team> ownerTeam;
    // Set if the effect was meant for a whole team.
    std::optional<Team> team;
    FighterList targets;

    int value = 0;
    // 0 and less is without end.
    int ticks = 0;
    int used = 0;
    bool isOn = false;
    bool holds = false;
    bool isCancelled = false;
    bool hasBegun = false;
    // It has acted once, and never will again.
    bool isDone = false;
    // The one shield of its source that protects.
    bool isArmed = false;
    // Never acts itself: each event makes a copy of it.
    bool isPattern = false;
    bool isCopy = false;
    int copies = 0;
    // How many of the events have been answered; they may be counted anew.
    int seen = 0;

    bool counts() const { return isOn && holds && !isCancelled; }
    bool concerns(FighterId id) const { return targets.contains(id); }
    bool is(Raise raise) const { return kind == static_cast<int>(raise); }
};

// How a skill found the fight when it began.
struct SkillNotes {
    int health = 0;
    int greatestHealth = 0;
    PerTeam<int> remaining;
};

// A skill that takes effect, step by step.
struct SkillRun {
    FighterId user = NOBODY;
    std::shared_ptr<const Skill> skill;
    SkillKind kind = SkillKind::Active;
    SkillNotes notes;
    int openedAt = 0;
    bool hasBegun = false;
    bool isOver = false;
    size_t next = 0;
    bool isChosen = false;
    FighterList chosen;
    // One draw decides for everybody whose raises it would cancel.
    bool cancels = false;
    FighterList touched;
};

// A board that announces who has fallen.
struct Board {
    Team team = Team::Own;
    FighterList fallen;
    int ticks = 0;
};

// How the use of a captain's skill is decided.
struct CaptainPlan {
    bool isReserved = false;
    bool isRunning = false;
    bool hasSeenFull = false;
    int reservedAt = 0;
    PerTeam<int> seen;
};

// All that a fight is at one moment: plain values, whose copies go on alike.
struct FightState {
    std::shared_ptr<const FightDescription> description;
    std::shared_ptr<const FightFacts> facts;
    FightMode mode;
    FightRandom random;

    FightPhase phase = FightPhase::Opening;
    int ticks = 0;
    std::array<Fighter, FIGHTER_IDS> fighters;
    // Places change hands, and are never emptied.
    PerTeam<FighterList> field;
    PerTeam<FighterList> reserves;
    // In the order in which they move: the newest first.
    FighterList actors;
    std::vector<Turn> order;
    int window = 59;

    // A fight without a limit has a long one, which nobody is told of.
    bool hasLimit = false;
    int limit = 0;
    int startLimit = 0;
    int warning = 0;
    bool isWarned = false;
    PerTeam<int> remaining;
    PerTeam<int> shown;
    PerTeam<int> superLeft{3, 3};
    // Harm that a team has taken.
    PerTeam<int64_t> totalDamage;
    int survivedSeconds = 0;
    int falls = 0;
    int priorities = 0;
    int serials = 0;

    std::vector<RunningEffect> effects;
    FighterId skillUser = NOBODY;
    std::optional<SkillRun> run;
    PerTeam<CaptainPlan> plans;
    // Of several hits or healings that count as one, how many are still to be counted.
    int hitsToCount = INT_MAX;
    int healingsToCount = INT_MAX;

    PerTeam<FighterList> fallen;
    std::optional<Board> board;
    PerTeam<FighterList> toReplace;
    bool isEntering = false;
    std::optional<Team> winner;
    bool isDecidedByTime = false;
    int finishTicks = 0;

    std::vector<FightEvent> events;

    Fighter& operator[](FighterId id) { return fighters[static_cast<size_t>(id)]; }
    const Fighter& operator[](FighterId id) const { return fighters[static_cast<size_t>(id)]; }
    const StageDescription& stage() const { return description->stage; }
    bool isGrandParty() const { return mode.game == GameMode::GrandParty; }
    bool hasCaptain(Team team) const { return (*this)[CAPTAINS[team]].description; }
    bool isOnField(FighterId id) const { return field[(*this)[id].team].contains(id); }
    // Gauges, timers, states and the limit move only while it doesn't.
    bool isClockStanding() const {
        return phase != FightPhase::Battle || skillUser != NOBODY || isEntering;
    }
    bool isTimeUp() const { return limit <= 0; }
    int secondsLeft() const { return (limit + TICKS_PER_SECOND - 1) / TICKS_PER_SECOND; }
    int secondsGone() const { return (startLimit - limit) / TICKS_PER_SECOND; }

    void tell(FightEvent event) {
        event.tick = ticks;
        events.push_back(event);
    }
    // Adds to a count of the fighter's, and to his captain's if that is one for captains.
    void count(FighterId who, FighterCount count, int amount = 1);

    template <class Work>
    void eachOnField(Work&& work) {
        for (const Team team : kTeams) {
            for (const FighterId id : FighterList(field[team])) {
                work((*this)[id]);
            }
        }
    }
    template <class Test>
    bool anyOnField(Test&& test) const {
        for (const Team team : kTeams) {
            for (const FighterId id : field[team]) {
                if (test((*this)[id])) {
                    return true;
                }
            }
        }
        return false;
    }
    // Whoever belongs to a team, reserves last.
    FighterList everybody(Team team) const;
};

// A fight before its first tick.
FightState createState(std::shared_ptr<const FightDescription> description,
                       std::shared_ptr<const FightFacts> facts, const FightMode& mode);

}  // namespace arenafight
