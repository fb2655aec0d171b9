/*
 * Runs the queued commands one after the other. executeCommandEnd() only notes that the current
 * command is over, and the next checkPopupExecuteEnd() replaces it, so a command is not destroyed
 * inside its own call.
 */
#include "ui/popup/RZMultiPopupHelper.h"

#include <algorithm>

#include "ui/popup/RZPopupHelperPopupInterface.h"

RZMultiPopupHelper::~RZMultiPopupHelper() {
    // The popups' buttons call the commands, which end with the queue.
    removeAllPopup();
}

void RZMultiPopupHelper::addCommand(std::unique_ptr<RZMultiPopupCommand> command) {
    command->setHelper(this);
    // Finds the place behind equal priorities: a new 2 in a queue of 1, 2, 3 goes between 2 and 3.
    const auto place = std::upper_bound(
        m_commands.begin(), m_commands.end(), command->getPriority(),
        [](int priority, const auto& other) { return priority < other->getPriority(); });
    m_commands.insert(place, std::move(command));
}

void RZMultiPopupHelper::showNextPopup() {
    m_current.reset();
    m_hasCurrentEnded = false;
    if (m_commands.empty()) {
        if (m_listener) {
            m_listener->showPopupEnd();
        }
        return;
    }
    // Taken out of the queue before it runs, so execute() may add further commands.
    m_current = std::move(m_commands.front());
    m_commands.erase(m_commands.begin());
    m_current->execute();
}

void RZMultiPopupHelper::checkPopupExecuteEnd() {
    if (!m_current || !m_hasCurrentEnded) {
        return;
    }
    if (m_current->isShowNextPopup()) {
        showNextPopup();
    } else {
        // The queue stops here with its remaining commands kept; another showNextPopup() would
        // resume it.
        m_current.reset();
        m_hasCurrentEnded = false;
    }
}

void RZMultiPopupHelper::executeCommandEnd(RZMultiPopupCommand* command) {
    if (command == m_current.get()) {
        m_hasCurrentEnded = true;
    }
}

bool RZMultiPopupHelper::addNewPopup(RZPopupHelperPopupInterface* popup,
                                     std::optional<int> zOrder) {
    if (!m_listener) {
        return false;
    }
    m_listener->addPopup(popup->getCCNode(), zOrder);
    showPopup(popup);
    return true;
}
