#pragma once

#include <functional>

#include "data/voyage/VoyageArea.h"
#include "engine/Node.h"

class LTScrollView;

// The levels of a voyage's quest within a popup: the player chooses one, or looks at what they
// bring.
class VoyageLevels : public engine::Node {
public:
    static constexpr engine::Size LIST{260, 262};

    struct Others {
        std::function<engine::Node*()> createRewards;  // as large as the list
        std::function<void()> inform;
    };
    static VoyageLevels* create(const VoyageQuest& quest, size_t chosen, Others others);
    bool init(const VoyageQuest& quest, size_t chosen, Others others);
    using Node::init;

    int getLevel() const { return m_quest.levels[m_chosen].level; }

private:
    enum class Tab { Missions, Rewards };

    // All that hangs on the choice.
    void build(Tab tab);
    void addTabs(Tab tab, float height);
    engine::Node* createList();
    void choose(size_t level);

    VoyageQuest m_quest;
    size_t m_chosen = 0;
    Others m_others;
    float m_place = 1;               // of the list, from its foot to its top
    LTScrollView* m_view = nullptr;  // a child
};
