/*
 * Keeps the player in one room of the realtime database and holds that room's messages for the
 * listeners. Signing in and entering may happen in either order: both end in observe(), which
 * opens the room once there is an id and a signed-in user. From then on each change arrives as
 * text in read(), which rebuilds the list and tells the listeners. Writing goes straight to the
 * database and does not touch the list.
 */
#include "data/social/LiveRoom.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "data/user/UserDataManager.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "framework/core/TextTools.h"
#include "framework/json/MemberTexts.h"
#include "framework/json/ServerObject.h"
#include "framework/net/HKURL.h"
#include "framework/platform/RealtimeDatabase.h"
#include "net/http/HttpStatus.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

// The most tokens that one sign-in asks for.
constexpr int kTries = 6;

// Where a kind of room lies, and what the others hear when the player has gone.
struct KindRow {
    RoomKind kind;
    const char* category;
    // One value in place of messages; the database alone writes it.
    bool isSingle = false;
    const char* gone = "";
    bool tellsQuest = false;
};
// Every RoomKind needs a row here, since rowOf() dereferences what it finds without a check.
constexpr KindRow kKinds[]{
    {RoomKind::AllianceChat, "posts"},
    {RoomKind::Matching, "coop_matching", true, "coop_matching_disconnected", true},
    {RoomKind::TrialMatching, "posts"},
    {RoomKind::Battle, "posts"},
    {RoomKind::CoopRoom, "room_status", true, "coop_room_disconnected"},
};

const KindRow& rowOf(RoomKind kind) {
    return *std::ranges::find(kKinds, kind, &KindRow::kind);
}

// Each game server has a tree of its own.
std::string space() {
    // The database allows no dots in a key, so a host a.b.c becomes a_b_c.
    lussetBase::Net::HKURL server;
    server.parse(KorvelCommon::m_host_app);
    std::string name = server.host;
    std::ranges::replace(name, '.', '_');
    return name;
}

}  // namespace

LiveRoom& LiveRoom::getInstance() {
    static LiveRoom room;
    return room;
}

void LiveRoom::empty() {
    // The next player must not read the last one's chat.
    m_home.clear();
    // The home is already gone here, so a listener that calls leave() when it is told can't get
    // back into the old chat. The observer is removed while the user is still signed in.
    leaveRoom();
    RealtimeDatabase::signOut();
}

bool LiveRoom::isSignedIn() const {
    return RealtimeDatabase::isSignedIn();
}

// Callers queue up, and only the first in the queue starts an attempt: three calls in a row make
// one attempt and three answers.
void LiveRoom::signIn(std::function<void(bool isSignedIn)> done) {
    m_signedIn.push_back(std::move(done));
    // Earlier versions signed everybody in with one account.
    const std::string& shared = KorvelCommon::m_firebase_auth_id;
    // A session of the shared account would count as signed in below, and the player would never
    // get one of his own.
    if (!shared.empty() && isSignedIn() && RealtimeDatabase::getCurrentUserEmail() == shared) {
        if (RealtimeDatabase::isObserving()) {
            RealtimeDatabase::removeObserver();  // it begins anew with the player's own
        }
        RealtimeDatabase::signOut();
    }
    if (isSignedIn()) {
        // In this case the callbacks run before signIn() returns.
        endSignIn();
    } else if (m_signedIn.size() == 1) {
        m_triesLeft = kTries;
        fetchToken();
    }
}

void LiveRoom::fetchToken() {
    // Counted before the request, so tryAgain sees what is left: the first call leaves 5, the
    // sixth 0, and then the attempt ends.
    --m_triesLeft;
    const auto tryAgain = [this] { m_triesLeft > 0 && !isSignedIn() ? fetchToken() : endSignIn(); };
    const auto request =
        RZHttpConnector::create(KorvelCommon::m_host_app + "/firebase/custom_token");
    request->setAsyncCallback(whileAlive(this, [this, tryAgain](const RZHttpResponse& response) {
        const std::string token = ServerObject(response.json()).text("custom_token");
        // A good status without a token counts as a failure, too.
        if (response.getStatusCode() != HTTP_STATUS_OK || token.empty()) {
            tryAgain();
            return;
        }
        // Nobody waits longer for an answer, but if it comes the room opens.
        RealtimeDatabase::signInWithCustomToken(token,
                                                whileAlive(this, [this, tryAgain](bool isAnswered) {
                                                    // An answer may be a success or a refusal. After a
                                                    // success tryAgain finds the user signed in and
                                                    // ends; after a refusal it fetches a new token if
                                                    // tries are left. Without an answer the attempt ends
                                                    // at once.
                                                    isAnswered ? tryAgain() : endSignIn();
                                                }));
    }));
    request->setAsyncErrorCallback(
        whileAlive(this, [tryAgain](const RZHttpError&) { tryAgain(); }));
    request->connect();
}

void LiveRoom::endSignIn() {
    // Comes before the callbacks, so that they find the room already being observed.
    observe();
    // The queue is emptied first: a callback may call signIn() again, which then starts a new
    // attempt and doesn't change the list being walked.
    for (const auto& done : std::exchange(m_signedIn, {})) {
        if (done) {
            done(isSignedIn());
        }
    }
}

void LiveRoom::enter(RoomKind kind, const std::string& databaseUrl, const std::string& id,
                     int questId) {
    if (kind == m_kind && databaseUrl == m_url && id == m_id) {
        return;
    }
    // Has to run before the new values are set, because it clears m_id and ends the observation of
    // the old room.
    leaveRoom();
    m_kind = kind;
    m_url = databaseUrl;
    m_id = id;
    m_questId = questId;
    RealtimeDatabase::setDatabaseURL(databaseUrl);
    // Does nothing yet if nobody is signed in; endSignIn() makes up for it.
    observe();
}

void LiveRoom::observe() {
    // Makes repeated calls harmless: a second observer is not added while one is running.
    if (m_id.empty() || isOpen() || !isSignedIn()) {
        return;
    }
    RealtimeDatabase::addObserver(
        RealtimeDatabase::createPath(space(), rowOf(m_kind).category, m_id),
        whileAlive(this, [this](const std::string& json) { read(json); }));
}

void LiveRoom::leave() {
    if (m_home.empty()) {
        leaveRoom();
    } else if (!isAtHome()) {
        enter(RoomKind::AllianceChat, "", m_home);
    }
}

void LiveRoom::setHome(const std::string& id) {
    // Both flags compare with the old state, so they must be worked out before m_home changes.
    const bool isElsewhere = !m_id.empty() && !isAtHome();
    const bool hasMoved = m_home != id;
    m_home = id;
    // Another room, such as a battle, isn't interrupted. The new home is only remembered until
    // leave() goes there.
    if (isElsewhere) {
        return;
    }
    if (!id.empty()) {
        enter(RoomKind::AllianceChat, "", id);
        // The empty callback is skipped in endSignIn().
        signIn({});  // an earlier attempt may have failed
    } else if (hasMoved) {
        // Reached only when a home was lost, not when there was none before.
        leaveRoom();
        RealtimeDatabase::signOut();
    }
}

void LiveRoom::leaveRoom() {
    if (RealtimeDatabase::isObserving()) {
        RealtimeDatabase::removeObserver();
    }
    // Remembered before clearing, as listeners hear only of a real change and must then see the
    // empty list. The kind stays as it was; the empty id alone marks that he is outside.
    const bool hadMessages = !m_messages.empty();
    m_id.clear();
    m_messages.clear();
    if (hadMessages) {
        m_listeners.tell([](LiveRoomListener& listener) { listener.roomChanged(); });
    }
}

bool LiveRoom::isOpen() const {
    return isSignedIn() && RealtimeDatabase::isObserving();
}

std::shared_ptr<const RoomMessage> LiveRoom::messageOf(std::string key, JsonTree json) const {
    const ServerObject object(json);
    auto message = std::make_shared<RoomMessage>();
    message->key = std::move(key);
    message->userId = object.integer("user_id");
    message->createdAt = object.integer("created_at");
    message->appVersion = object.text("app_version");
    // A single value is written by the database, so it is nobody's own message.
    message->isMine =
        !rowOf(m_kind).isSingle &&
        message->userId == UserDataManager::getInstance().createUserData().getUserId();
    // Moved last, after all fields have been read from it.
    message->json = std::move(json);
    return message;
}

void LiveRoom::read(const std::string& text) {
    Messages messages;
    const auto add = [&](std::string key, JsonTree json) {
        // Drops whatever isn't an object, such as the null of an empty room.
        if (YAJL_IS_OBJECT(json.operator yajl_val())) {
            messages.push_back(messageOf(std::move(key), std::move(json)));
        }
    };
    if (rowOf(m_kind).isSingle) {
        add(m_id, JsonTree(text));
    } else {
        // Each change brings the whole room, which may be long; only what is new in it is read.
        std::unordered_map<std::string_view, std::shared_ptr<const RoomMessage>> known;
        // The keys are views into the old messages, so m_messages may be replaced only after the
        // loop below.
        for (const auto& message : m_messages) {
            known.emplace(message->key, message);
        }
        for (const auto& [key, json] : memberTexts(text)) {
            if (const auto found = known.find(key); found != known.end()) {
                // A known key keeps its old object, so a later change under the same key is not
                // noticed.
                messages.push_back(found->second);
            } else {
                add(std::string(key), JsonTree(std::string(json)));
            }
        }
        // The key decides between equal times, which keeps the order stable: (5, b), (5, a), (4,
        // c) becomes c, a, b.
        std::ranges::sort(messages, [](const auto& one, const auto& other) {
            return std::tie(one->createdAt, one->key) < std::tie(other->createdAt, other->key);
        });
    }
    // Replaced as a whole, so messages deleted in the database vanish here as well.
    m_messages = std::move(messages);
    m_listeners.tell([](LiveRoomListener& listener) { listener.roomChanged(); });
}

void LiveRoom::post(RoomKind kind, std::vector<JsonMember> members,
                    std::function<void(bool isPosted)> done) {
    if (kind != m_kind || !isOpen() || rowOf(kind).isSingle) {
        logMessage(LogLevel::Warning, "LiveRoom", "nobody is there to read a message");
        if (done) {
            done(false);
        }
        return;
    }
    const int64_t self = UserDataManager::getInstance().createUserData().getUserId();
    // These are the members that messageOf() reads back to tell whose message it is and which
    // version wrote it.
    members.insert(members.begin(),
                   {{"user_id", self}, {"app_version", KorvelCommon::m_application_version}});
    RealtimeDatabase::post(jsonObject(members), std::move(done));
}

void LiveRoom::writeNumber(RoomKind kind, const std::string& name, int64_t value,
                           std::function<void(bool isWritten)> done) {
    // Unlike in post(), the callback is called without a test, so it must not be empty.
    if (kind != m_kind || !isOpen() || !rowOf(kind).isSingle) {
        done(false);
        return;
    }
    RealtimeDatabase::postNumber(name, value, std::move(done));
}

void LiveRoom::erase(const std::string& key) {
    if (isOpen() && !rowOf(m_kind).isSingle) {
        RealtimeDatabase::deleteMessage(key);
    }
}

void LiveRoom::tellWhenGone() {
    const KindRow& row = rowOf(m_kind);
    // Only the kinds that name a place for the notice have one; in the others nothing is
    // registered.
    if (!isOpen() || *row.gone == '\0') {
        return;
    }
    const std::string code = UserDataManager::getInstance().createUserData().getFriendCode();
    std::vector<JsonMember> notice{{"userCode", code}};
    if (row.tellsQuest) {
        notice.emplace_back("questId", m_questId);
    }
    // The database holds the notice and writes it itself when the connection breaks. For Matching
    // it has userCode and questId, for CoopRoom only userCode.
    RealtimeDatabase::setOnDisconnect(RealtimeDatabase::createPath(space(), row.gone, m_id),
                                      jsonObject(notice));
}

void LiveRoom::cancelTellWhenGone() {
    // Asks only for the sign-in, not for an open room, so a notice can be withdrawn after leaving,
    // too.
    if (isSignedIn()) {
        RealtimeDatabase::cancelOnDisconnect();
    }
}
