#pragma once

#include <memory>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/elements/BaseScreenElement.h"

namespace Quest {

class HelpSign;
class StateIcon;

// The icons of the states that a whole side is under, in rows of five. Held, each explains itself.
class SideStates : public BaseScreenElement {
public:
    static constexpr float ROW = 25;

    // The partner's side is another field.
    SideStates(BattleRun& run, Team side, BattleField Battle::*field = &Battle::field);
    ~SideStates() override;

    Team side() const { return m_side; }
    bool isOf(BattleField Battle::*field) const { return m_field == field; }
    // How many rows lie under the first one.
    int furtherRows() const;
    // Something was ended, and is seen before what has come in its place.
    bool showsEnd() const { return m_ticksOfEnd > 0; }
    // Null while there is none.
    const engine::Node* findSign(StateKind kind) const;
    void tick() override;
    bool message(const Message& message) override;

private:
    struct Shown {
        std::unique_ptr<StateIcon> icon;
        std::unique_ptr<HelpSign> help;
        // The icon's place, counted row by row.
        int number = 0;
    };
    TeamStatus& status() const;
    void add(StateKind kind);
    void removeEnded();
    void line();

    Team m_side;
    BattleField Battle::*m_field;
    std::vector<StateKind> m_kinds;
    std::vector<Shown> m_shown;
    int m_ticks = 0;
    // What was ended is seen first, then what has come in its place.
    int m_ticksOfEnd = 0;
};

}  // namespace Quest
