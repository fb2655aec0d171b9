#pragma once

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
    // Whether the action that is being stepped was taken off its node on the way.
    bool wasStopped() const { return m_stepping && m_stepping->m_isStopped; }

private:
    friend class Node;
    using Actions = std::vector<Ref<Action>>;

    void stepActions(Node* node, float dt);
    void take(Ref<Action>& slot);
    void forget(Node* node);

    // A gap where a node lost its last action or ended.
    std::vector<Node*> m_nodes;
    Action* m_stepping = nullptr;
    uint64_t m_pass = 0;
};

}  // namespace engine
