/*
 * Builds the address of an invitation from the player's own friend code and the given code, both
 * URL-encoded as query values.
 */
#include "ui/social/InvitationLink.h"

#include "data/user/UserDataManager.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/UrlEncode.h"

std::string createInvitationLink(const std::string& code) {
    const std::string own = UserDataManager::getInstance().createUserData().getFriendCode();
    return KorvelCommon::m_invitation_url + "?id=" + urlEncode(own) + "&code=" + urlEncode(code);
}
