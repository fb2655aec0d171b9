#pragma once

#include "data/ship/ShipData.h"
#include "engine/Node.h"

// What a ship does now and at its highest level, and what it is like; a tap turns to the next text.
// It stands in a parent at the screen's origin.
class ShipInformationBoard : public engine::Node {
public:
    static ShipInformationBoard* create();
    bool init() override;

    void show(const ShipData& ship);
    // Words about what has just changed, until the next tap.
    void showResult(const std::string& text);

private:
    enum class Kind { Now, Highest, Description };

    void turn();
    void showText(const std::string& text);
    void addMedals();

    ShipData m_ship;
    Kind m_kind = Kind::Now;
    bool m_isResult = false;
    // A child.
    engine::Node* m_content = nullptr;
};
