#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "db/models/AccountCache.h"
#include "framework/core/ListenerList.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"

// What a room of the realtime database is for.
enum class RoomKind {
    AllianceChat,
    // Tells once who was found for a battle.
    Matching,
    TrialMatching,
    Battle,
    // Where two players prepare their battle.
    CoopRoom,
};

// Something that was written into a room. It never changes, so that screens may keep it.
struct RoomMessage {
    // In a room that holds a single value it is the room's id.
    std::string key;
    int64_t userId = 0;
    // Milliseconds since 1970.
    int64_t createdAt = 0;
    std::string appVersion;
    bool isMine = false;
    // The whole message, for whoever knows its kind.
    JsonTree json;
};

class LiveRoomListener {
public:
    virtual ~LiveRoomListener() = default;
    // Something has come, or the room was left.
    virtual void roomChanged() = 0;
};

// The room of the realtime database that the player is in. He is in one at a time.
class LiveRoom final : public WeakTarget, AccountCache {
public:
    using Messages = std::vector<std::shared_ptr<const RoomMessage>>;

    static LiveRoom& getInstance();

    // All who ask meanwhile hear of the same attempt.
    void signIn(std::function<void(bool isSignedIn)> done);
    bool isSignedIn() const;

    // The room is read as soon as the player is signed in. One that he is in already stays. The
    // quest is for the notice that he has gone.
    void enter(RoomKind kind, const std::string& databaseUrl, const std::string& id,
               int questId = 0);
    // Back to the chat of his own alliance, if he has one. There it does nothing.
    void leave();
    // The room of the player's alliance, empty without one. He is in it whenever he isn't in
    // another.
    void setHome(const std::string& id);
    // It is read, and can be written.
    bool isOpen() const;
    RoomKind getKind() const { return m_kind; }

    // The oldest first.
    const Messages& messages() const { return m_messages; }
    void addListener(const WeakPointer<LiveRoomListener>& listener) { m_listeners.add(listener); }

    // Refused where the room is of another kind.
    void post(RoomKind kind, std::vector<rizud::alt_json::JsonMember> members,
              std::function<void(bool isPosted)> done = {});
    // The same for a number of a room that holds one value.
    void writeNumber(RoomKind kind, const std::string& name, int64_t value,
                     std::function<void(bool isWritten)> done);
    // Deletes a message in this room; also when somebody else has deleted it already.
    void erase(const std::string& key);
    // The others in the room hear of it when this phone loses its connection.
    void tellWhenGone();
    void cancelTellWhenGone();

private:
    LiveRoom() = default;
    void empty() override;

    bool isAtHome() const { return !m_id.empty() && m_kind == RoomKind::AllianceChat; }
    void leaveRoom();
    void fetchToken();
    void endSignIn();
    void observe();
    void read(const std::string& json);
    std::shared_ptr<const RoomMessage> messageOf(std::string key, JsonTree json) const;

    std::vector<std::function<void(bool)>> m_signedIn;
    int m_triesLeft = 0;
    RoomKind m_kind = RoomKind::AllianceChat;
    std::string m_url;
    // Empty outside a room.
    std::string m_id;
    int m_questId = 0;
    std::string m_home;
    Messages m_messages;
    ListenerList<LiveRoomListener> m_listeners;
};
