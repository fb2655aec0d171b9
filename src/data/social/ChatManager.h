/*
 * Answers that no message is unread, without consulting any chat.
 */
#pragma once

#include "framework/core/Log.h"

// The alliance's chat.
class ChatManager {
public:
    static bool hasUnreadMessage() {
        notBuilt("chat");
        return false;
    }
};
