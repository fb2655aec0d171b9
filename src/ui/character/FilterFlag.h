#pragma once

#include "engine/Node.h"

class RZLabelTTF;

// Says beside a list's title whether the player filters it.
class FilterFlag : public engine::Node {
public:
    static FilterFlag* create();
    bool init() override;

    void show(bool isFiltering);

private:
    // Children.
    RZLabelTTF* m_head = nullptr;
    RZLabelTTF* m_state = nullptr;
};

// In place of a list that has nothing to show: why, on a plate.
engine::Node* createEmptyNotice(const std::string& words);
