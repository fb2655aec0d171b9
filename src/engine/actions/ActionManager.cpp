/*
 * Runs the actions of nodes, one pass for each step(). A node has an action list just while it
 * stands in m_nodes. Actions that stop or finish leave an empty slot, so indexes hold while a list
 * is being walked; step() sweeps the slots out afterwards and drops nodes with nothing left.
 */
#include "engine/actions/ActionManager.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/Node.h"
#include "framework/core/Log.h"

namespace engine {

ActionManager& ActionManager::instance() {
    static auto& manager = *new ActionManager();
    return manager;
}

void ActionManager::run(Node* node, Action* action) {
    if (action->getTarget()) {
        logMessage(LogLevel::Error, "Action", "it runs already; a copy can run beside it");
        return;
    }
    if (!node->m_actions) {
        node->m_actions = std::make_unique<Actions>();
        m_nodes.push_back(node);
    }
    node->m_actions->push_back(action);
    action->m_isStopped = false;
    // An action started during pass 7 gets 8 and waits for the next pass, even if its node is
    // still being stepped.
    action->m_firstPass = m_pass + 1;
    action->startWithTarget(node);
}

void ActionManager::stop(Node* node, Action* action) {
    const auto slot = std::find(node->m_actions->begin(), node->m_actions->end(), action);
    if (slot != node->m_actions->end()) {
        take(*slot);
    }
}

void ActionManager::stopAll(Node* node) {
    // An action may be all that holds the node.
    const Ref<Node> kept = node;
    for (size_t i = 0; i < node->m_actions->size(); ++i) {
        take((*node->m_actions)[i]);
    }
}

void ActionManager::take(Ref<Action>& slot) {
    // Empties the slot before stop() is called, since that may start actions and so move the
    // list's storage.
    const Ref<Action> action = std::move(slot);
    if (!action) {
        return;
    }
    if (action == m_stepping) {
        // The action finishes what it is doing first.
        action->m_isStopped = true;
    } else {
        action->stop();
    }
}

void ActionManager::forget(Node* node) {
    std::replace(m_nodes.begin(), m_nodes.end(), node, static_cast<Node*>(nullptr));
}

void ActionManager::stepActions(Node* node, float dt) {
    const Ref<Node> kept = node;
    Actions& actions = *node->m_actions;
    const size_t count = actions.size();
    for (size_t i = 0; i < count && node->isRunning(); ++i) {
        // Held here because the step may empty the slot.
        const Ref<Action> action = actions[i];
        if (!action || action->m_firstPass > m_pass) {
            continue;
        }
        m_stepping = action;
        action->step(dt);
        m_stepping = nullptr;
        // take() has already emptied the slot and left the stop() call to this place.
        if (action->m_isStopped) {
            action->stop();
        } else if (action->isDone()) {
            actions[i] = nullptr;
            action->stop();
        }
    }
}

void ActionManager::step(float dt) {
    ++m_pass;
    const size_t count = m_nodes.size();
    // Nothing runs on for a screen that is being left.
    for (size_t i = 0; i < count && !Director::instance().getNextScene(); ++i) {
        if (m_nodes[i] && m_nodes[i]->isRunning()) {
            stepActions(m_nodes[i], dt);
        }
        // Read again, as forget() may have cleared the entry during the step.
        Node* node = m_nodes[i];
        if (node && std::erase(*node->m_actions, nullptr) && node->m_actions->empty()) {
            node->m_actions.reset();
            m_nodes[i] = nullptr;
        }
    }
    std::erase(m_nodes, nullptr);
}

}  // namespace engine
