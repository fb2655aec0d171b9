#pragma once

#include <functional>

#include "engine/Sprite.h"

class RZMenu;
namespace rzlayout {
class Layout;
}

// The player's points, rank and grade in the arena, with the ways to more about them.
class PlayerBoard : public engine::Sprite {
public:
    enum class Button { Rule, Grades, Ranking, Rewards };
    using Press = std::function<void(Button)>;

    // Locked until the player has won his first rival's match.
    static PlayerBoard* create(bool isLocked, Press press);
    bool init(bool isLocked, Press press);
    using Sprite::init;

    // Shows a new grade, once the player was told of it.
    void updateGrade();
    // Shows points and rank again: the rankings fetch newer ones.
    void updateFigures();
    // Null while he has no grade yet.
    engine::Node* getGradeButton() const { return m_gradeButton; }

private:
    void addButton(const rzlayout::Layout& place, Button button);

    Press m_press;
    bool m_isLocked = false;
    // Children.
    engine::Node* m_figures = nullptr;
    engine::Node* m_grade = nullptr;
    engine::Node* m_gradeButton = nullptr;
};
