#pragma once

#include <functional>
#include <string>

#include "engine/Node.h"
#include "text/FontCodes.h"

// What is known of an opponent of the arena, or of the player beside him: two to four lines, added
// from the lowest on.
class OpponentPlate : public engine::Node, public FontCodes {
public:
    static OpponentPlate* create(int lines);
    bool init(int lines);
    using Node::init;

    void addName(const std::string& name);
    // A rank below 1 means that there is none.
    void addRank(int rank);
    void addPower(int power, FONT_COLOR color = FONT_COLOR_YELLOW);
    void addHiddenPower();
    void addWins(int wins);
    // Name and rank take turns.
    void addNameAndRank(const std::string& name, int rank);
    void addStakes(int pointsOfWin, int pointsOfLoss);

    // "３位", or that he has none.
    static std::string tellRank(int rank);

private:
    engine::Point nextLine();
    void addPowerText(const std::string& text, FONT_COLOR color);
    void addTurns(engine::Node* first, engine::Node* second);

    int m_lines = 0;
    int m_used = 0;
};

// "＋30" or "−30".
std::string signedFullWidth(int value);
