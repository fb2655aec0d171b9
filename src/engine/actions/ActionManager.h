#pragma once

#include <memory>
#include <vector>

#include "engine/actions/Action.h"

namespace engine {

// Steps the actions of all nodes, in the order in which the nodes got their first one.
class ActionManager {
public:
    static ActionManager& instance();

    void run(Node* node, Action* action);
    void stop(Node* node, Action* action);
    void stopAll(Node* node);

    void step(float dt);

private:
    void forget(Node* node);

    std::vector<Node*> m_nodes;
    bool m_hasGaps = false;
};

}  // namespace engine
