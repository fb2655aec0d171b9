/*
 * Connects a queued command to its helper: the helper shows and closes the popup, and the command
 * reports its end once the popup has closed or could not be shown.
 */
#include "ui/popup/RZMultiPopupCommand.h"

#include "sound/SoundManager.h"
#include "ui/popup/RZMultiPopupHelper.h"

void RZMultiPopupCommand::showPopup(RZPopupHelperPopupInterface* popup, std::optional<int> zOrder) {
    if (!m_helper || !popup || !m_helper->addNewPopup(popup, zOrder)) {
        showNextPopup();
    }
}

void RZMultiPopupCommand::closePopup() {
    if (m_helper) {
        // The helper keeps the command until its popup has closed.
        m_helper->closePopup(false, [this] { showNextPopup(); });
    }
}

void RZMultiPopupCommand::closePopupByTap() {
    SoundManager::playTapSE();
    closePopup();
}

// Only reports the end; the helper moves on at its next check.
void RZMultiPopupCommand::showNextPopup() {
    if (m_helper) {
        m_helper->executeCommandEnd(this);
    }
}
