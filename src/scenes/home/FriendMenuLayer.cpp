/*
 * Builds the footer's menu for friends: the ways to their screens, two badges with counts and,
 * while invitations are open, a button for them with two signs. The signs follow the state of
 * Invitations whenever refreshInvitations is called.
 */
#include "scenes/home/FriendMenuLayer.h"

#include "data/social/Invitations.h"
#include "db/models/user/FriendNewModel.h"
#include "db/models/user/MessageModel.h"
#include "engine/Sprite.h"
#include "ui/frame/FooterMenu.h"
#include "ui/layout/attention_badge.h"
#include "ui/layout/friend_menu.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/social/InviteesPopup.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::friend_menu;

FooterOverlay* FriendMenuLayer::create(FooterMenu& footer) {
    return engine::make<FriendMenuLayer>(footer);
}

bool FriendMenuLayer::init(FooterMenu& footer) {
    if (!FooterPanel::init(FOOTER_OVERLAY_FRIENDS, footer)) {
        return false;
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(FRIEND_MENU_POPUP));
    addWay(FRIEND_MENU_KEY_LIST, WayOut::Friends);
    addWay(FRIEND_MENU_KEY_ACCEPT, WayOut::FriendRequests);
    addWay(FRIEND_MENU_KEY_SEARCH, WayOut::FriendSearch);
    addCloseButton(FRIEND_MENU_KEY_CLOSE);
    addBadge(FriendNewModel::getNewFriendNum(), rzlayout::attention_badge::POP_FRIENDLIST);
    addBadge(MessageModel::getUnapprovedFriendRequestCount(),
             rzlayout::attention_badge::POP_FRIENDACCEPT);
    // This is asked only while the menu is built; a menu made without the invitations doesn't get
    // them later.
    if (Invitations::getInstance().isOpen()) {
        addInvitations();
    }
    return true;
}

void FriendMenuLayer::addInvitations() {
    addButton(FRIEND_MENU_KEY_INVITE, [this] {
        // The popup needs an RZNormalScene, so on another kind of scene a tap does nothing.
        if (auto* const screen = dynamic_cast<RZNormalScene*>(&getFooter().getScene())) {
            // The menu closes before the popup opens. screen is a local, so nothing of this layer
            // is needed after that.
            getFooter().getOverlays().close();
            InviteesPopup::open(*screen, [] {});
        }
    });
    const auto addSign = [this](const rzlayout::Layout& layout) {
        engine::Node* const sign = UtilityForLayout::createSpriteFromRZLayout(layout);
        addChild(sign, 2);
        return sign;
    };
    m_newInvitee = addSign(rzlayout::attention_badge::POP_FRIEND_INVITE);
    m_invitationTask = addSign(rzlayout::attention_badge::POP_FRIEND_INVITE_FACILITATE);
    refreshInvitations();
}

void FriendMenuLayer::refreshInvitations() {
    // Both signs are made together, so testing one is enough for both.
    if (m_newInvitee) {
        const Invitations& invitations = Invitations::getInstance();
        m_newInvitee->setVisible(invitations.hasNewInvitee());
        m_invitationTask->setVisible(invitations.hasSomethingToDo());
    }
}
