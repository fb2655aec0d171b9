#include "data/social/Invitations.h"

#include "data/errand/ErrandBook.h"
#include "framework/json/ServerObject.h"

Invitations& Invitations::getInstance() {
    static Invitations invitations;
    return invitations;
}

void Invitations::empty() {
    m_isOpen = true;
    m_hasFriendErrands = false;
}

void Invitations::sync(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [this](yajl_val reply) {
        const ServerObject info(reply);
        m_isOpen = info.flag("enabled", true);
        m_hasFriendErrands = info.flag("friend_mission_doing");
        ErrandBook::getInstance().outdate();
    };
    callServer(agent, {.path = "/invitations/info", .batchTag = batchTag}, read, std::move(done));
}
