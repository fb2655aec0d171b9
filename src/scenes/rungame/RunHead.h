#pragma once

#include <array>

#include "data/rungame/Run.h"
#include "engine/Node.h"

namespace engine {
class ProgressTimer;
}
class RZLabelAtlas;
class RZSSPlayer;

// The figures over a run: the time that is left, points, blows in a row, and what comes next.
class RunHead : public engine::Node {
public:
    static RunHead* create(const RunCourse& course, int best);
    bool init(const RunCourse& course, int best);
    using Node::init;

    // After each step.
    void show(const Run& run);
    void hideAlerts();

private:
    engine::ProgressTimer* addGauge(const char* file);
    RZLabelAtlas* addScore(float height, const char* shadow, const char* caption);
    void showTime(const RunField& field, const RunCourse& course);
    void showCombo(int combo, const RunCourse& course);
    void showWarning(const RunField::Warning& warning);

    int m_score = -1;
    int m_combo = 0;
    bool m_isHurried = false;
    // Children; those that are missing aren't shown.
    engine::ProgressTimer* m_gauge = nullptr;
    engine::ProgressTimer* m_lastSeconds = nullptr;
    RZLabelAtlas* m_points = nullptr;
    std::array<RZSSPlayer*, 2> m_alerts{};
    std::array<RZSSPlayer*, 3> m_combos{};  // by their digits
    std::vector<RZSSPlayer*> m_bonuses;     // by the course's rates
    std::array<RZSSPlayer*, 3> m_warnings{};
};
