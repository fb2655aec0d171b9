#pragma once

#include <optional>
#include <random>
#include <span>
#include <vector>

#include "data/rungame/RunCourse.h"

// A place on a screen of 320 to 480 points, upwards.
struct RunPlace {
    float x = 0;
    float y = 0;

    RunPlace operator+(const RunPlace& other) const { return {x + other.x, y + other.y}; }
    RunPlace operator*(float factor) const { return {x * factor, y * factor}; }
    float distanceTo(const RunPlace& other) const;
};

// What there is to see of a run. Things keep their number as long as they are there.
struct RunField {
    enum class Pose {
        Run,
        Landing,
        Ready,  // an enemy is in reach
        Strike,
        Jump,
        DoubleJump,
        ReadyInAir,
        StrikeInAir,
        Hurt,
        Fallen,
    };
    struct Runner {
        RunPlace place;
        Pose pose = Pose::Run;
        int poses = 0;  // counts them, also when one begins anew
        bool isVisible = true;
    };
    struct Enemy {
        int number = 0;
        const RunCourse::Enemy* kind = nullptr;
        int row = 1;
        RunPlace ground;
        RunPlace place;

        bool isInAir() const { return (row != 1) != kind->changesLane; }
    };
    struct Hole {
        int number = 0;
        RunPlace place;
        bool isWide = false;
    };
    struct Item {
        int number = 0;
        RunPlace place;
        int kind = RunCourse::Coin;
        int row = 1;
    };
    // What comes from the right in a moment.
    struct Warning {
        enum Kind { None, Enemy, Boss, Meat } kind = None;
        int row = 0;
    };

    Runner runner;
    std::vector<Enemy> enemies;
    std::vector<Hole> holes;
    std::vector<Item> items;
    RunPlace strip;  // the ground
    Warning warning;
    double time = 0;
    int score = 0;
    int combo = 0;
    int difficulty = 1;
    bool isStanding = false;  // for some steps after a strike
};

struct RunEvent {
    enum Kind { Struck, Hurt, Fallen, Taken, Jumped, JumpedTwice, Over } kind;
    enum Judgement { Perfect, Great, Good };

    RunPlace place = {};
    int points = 0;
    Judgement judgement = Good;
    int thing = 0;  // the character that was struck, or what was taken
};

struct RunResult {
    int score = 0;
    int combo = 0;  // the highest
    int difficulty = 1;
    std::vector<int64_t> patterns = {};
};

// A run, from its course, its chance and the player's taps. The same ones give the same run.
class Run {
public:
    Run(RunCourse course, uint32_t seed);

    // Goes on by one picture. A tap is heard once the strike before it has been seen.
    void step(double seconds, bool isTapped);
    const RunCourse& getCourse() const { return m_course; }
    const RunField& field() const { return m_field; }
    // Of the last step.
    std::span<const RunEvent> events() const { return m_events; }
    RunResult result() const;
    bool isOver() const { return m_isOver; }

private:
    enum class State { Run, Jump, DoubleJump, Strike, StrikeInAir };
    enum class Turn { Nothing, Strike, StrikeInAir, Jump, Hurt, Fall, Over };

    Turn judge() const;
    bool isInReach(const RunField::Enemy& enemy) const;
    bool hasInReach(bool isInAir) const;
    float getPace() const;
    float getRate() const;
    void addPoints(double points);

    void suffer();
    void moveStrip(const RunPlace& way);
    void clearEnemies(bool isStruck);
    void beat(const RunField::Enemy& enemy);
    void takeItems(const RunPlace& way, float frames);
    void take(const RunField::Item& item);
    void moveThings(const RunPlace& way);
    void warn();

    void addPattern(double seconds);
    const RunCourse::Pattern* choosePattern();
    std::vector<const RunCourse::Pattern*> findPatterns(int category) const;
    int roll(int below);
    void place(const RunCourse::Group::Place& part, int column);

    void moveRunner(Turn turn, bool isStopped, float frames);
    void setPose(RunField::Pose pose);
    void updatePose();
    RunField::Pose getPoseInAir() const;
    void jump();

    const RunCourse m_course;
    std::mt19937 m_chance;
    RunField m_field;
    std::vector<RunEvent> m_events;
    RunResult m_result;
    bool m_isOver = false;

    bool m_isTapped = false;
    int m_numbers = 0;
    int m_hitStop = 0;
    float m_freeze = 0;
    float m_shield = 0;
    float m_pause = 0;  // until the next pattern
    double m_sinceMeat = 0;
    int m_meats = 0;
    int m_defeats = 0;  // since the last boss
    int m_bosses = 0;

    State m_state = State::Run;
    State m_stateBefore = State::Jump;  // to which a strike in the air returns
    float m_rising = 0;
    int m_strikeSteps = 0;
    int m_landingSteps = 0;
    int m_fallSteps = 0;
    int m_blinks = 0;
};
