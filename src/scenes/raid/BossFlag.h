#pragma once

#include "engine/Node.h"

struct RaidEntry;

// The flag behind the strip, with the boss who stands in its frame.
class BossFlag : public engine::Node {
public:
    static BossFlag* create();
    bool init() override;

    void show(const RaidEntry& entry);

private:
    // Children.
    engine::Node* m_base = nullptr;
    engine::Node* m_figure = nullptr;
};
