#pragma once

#include "ui/frame/FooterPanel.h"

// The home screen's menu of all that has to do with friends.
class FriendMenuLayer : public FooterPanel {
public:
    static FooterOverlay* create(FooterMenu& footer);
    bool init(FooterMenu& footer);
    using FooterPanel::init;

    void willOpen() override { refreshInvitations(); }

private:
    void addInvitations();
    void refreshInvitations();

    // Children.
    engine::Node* m_newInvitee = nullptr;
    engine::Node* m_invitationTask = nullptr;
};
