#pragma once

#include <functional>
#include <string>

#include "data/social/LiveRoom.h"
#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// The chat of the player's alliance: what is unread there, and what he may write.
class AllianceChat final : public WeakTarget, AccountCache {
public:
    static AllianceChat& getInstance();

    // Whenever the server tells of the player's alliance; 0 for none.
    void setHome(int64_t allianceId);

    bool hasUnread() const;
    // The player sees all that is there.
    void noteShown();

    enum class Refusal { None, Restricted, TooLong, Forbidden };
    // "lines" is how many lines the text takes on the screen.
    static Refusal check(const std::string& text, int lines, bool isReadOnly);

    // Who the player is there, and his stamps; before he opens the chat.
    void prepare(RZHttpAgent& agent, AsyncCallback done);
    void postText(const std::string& text, std::function<void(bool isPosted)> done);
    void postStamp(int stampId, std::function<void(bool isPosted)> done);

private:
    AllianceChat() = default;
    void empty() override;
    void post(rizud::alt_json::JsonMember content, std::function<void(bool isPosted)> done);
    static void deleteOldest();

    int m_characterId = 0;
};
