#pragma once

#include <cstdint>
#include <string>

#include "engine/Node.h"
#include "text/FontCodes.h"

class RZLabelTTF;

// What a choice brings: a name and a number, which take turns with how much of it would be lost.
class GainRow : public engine::Node {
public:
    struct Look {
        std::string name;
        std::string lossName = {};
        FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_12;
    };
    static GainRow* create(const engine::Size& size, const Look& look);
    bool init(const engine::Size& size, const Look& look);
    using Node::init;

    void show(int64_t gain, int64_t loss = 0);
    // A value that is too small is red.
    void showShort(int64_t value, bool isShort);

    void update(float dt) override;

private:
    void write();

    Look m_look;
    int64_t m_gain = 0;
    int64_t m_loss = 0;
    bool m_isShort = false;
    float m_time = 0;
    bool m_isLossShown = false;
    // Children.
    RZLabelTTF* m_name = nullptr;
    RZLabelTTF* m_value = nullptr;
};
