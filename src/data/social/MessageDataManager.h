#pragma once

#include "net/http/ServerCall.h"

// Brings the player's messages from the server into the inbox, which has room for only so many.
class MessageDataManager {
public:
    static void syncMessages(RZHttpAgent& agent, AsyncCallback done);
    // Only those that the player has to read; some fit in beyond the usual.
    static void syncImportantMessages(RZHttpAgent& agent, AsyncCallback done);

    static bool isMessageBoxFull();
    static bool isMessageReceivable() { return !isMessageBoxFull(); }
};
