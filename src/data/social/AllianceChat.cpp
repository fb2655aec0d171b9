/*
 * Decides what the player may post in the alliance's chat and what he hasn't seen yet. LiveRoom
 * holds the messages; kept here are the character id that goes into each posted line and the
 * stored time of the last line shown. prepare fetches that id, so it has to end before the first
 * post. After a successful post the oldest lines beyond the limit are erased.
 */
#include "data/social/AllianceChat.h"

#include <algorithm>
#include <cstdlib>

#include "data/social/ChatStamps.h"
#include "data/social/TabooWordValidator.h"
#include "data/social/TabooWords.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/models/StoredValue.h"
#include "framework/core/Utf8.h"

using rizud::alt_json::JsonMember;

namespace {

constexpr size_t kMostLines = 1000;
constexpr size_t kMostCharacters = 256;
constexpr int kMostRows = 16;
const StoredValue<std::string> kLastShown("alliance_chat_last_showed_message_time", {},
                                          Store::Main);

// Lines carry the time of the phone that wrote them. What lies far ahead comes from a wrong clock,
// and would hide all later lines.
int64_t getLatestCredible() {
    // An hour of tolerance. The server's time is in seconds but createdAt in milliseconds, hence
    // the factor 1000.
    constexpr int64_t kHour = 3600;
    return (Login::getServerTime() + kHour) * 1000;
}

// The newest credible time, or 0 when there is none. Lines from too far ahead are skipped, not cut
// to the limit.
int64_t findLastTime(const LiveRoom::Messages& messages) {
    const int64_t latest = getLatestCredible();
    int64_t last = 0;
    for (const auto& line : messages) {
        if (line->createdAt <= latest) {
            last = std::max(last, line->createdAt);
        }
    }
    return last;
}

int64_t getLastShown() {
    // An empty value reads as 0. So does a mark from too far ahead, which would otherwise keep new
    // lines from counting as unread.
    const int64_t time = std::atoll(kLastShown().c_str());
    return time <= getLatestCredible() ? time : 0;
}

}  // namespace

AllianceChat& AllianceChat::getInstance() {
    static AllianceChat chat;
    return chat;
}

void AllianceChat::empty() {
    m_characterId = 0;
}

void AllianceChat::setHome(int64_t allianceId) {
    LiveRoom::getInstance().setHome(allianceId == 0 ? "" : std::to_string(allianceId));
    // Without an alliance the mark goes too, so that it can't hide older lines of the next one.
    if (allianceId == 0 && !kLastShown().empty()) {
        kLastShown.set("");
    }
}

bool AllianceChat::hasUnread() const {
    const LiveRoom& room = LiveRoom::getInstance();
    // The room may be open for another kind of chat, whose lines mustn't be compared with this
    // mark.
    return room.getKind() == RoomKind::AllianceChat && !room.messages().empty() &&
           findLastTime(room.messages()) > getLastShown();
}

void AllianceChat::noteShown() {
    if (hasUnread()) {
        kLastShown.set(std::to_string(findLastTime(LiveRoom::getInstance().messages())));
    }
}

AllianceChat::Refusal AllianceChat::check(const std::string& text, int lines, bool isReadOnly) {
    static const TabooWordValidator words(TabooWords::all());
    if (isReadOnly) {
        return Refusal::Restricted;
    }
    // Counts characters, not bytes; exactly 256 characters on 16 rows still pass.
    if (utf8Length(text) > kMostCharacters || lines > kMostRows) {
        return Refusal::TooLong;
    }
    return words.validate(text) ? Refusal::None : Refusal::Forbidden;
}

void AllianceChat::prepare(RZHttpAgent& agent, AsyncCallback done) {
    const AsyncCallback end = inOneBracket(agent, std::move(done));
    const std::string code = UserDataManager::getInstance().createUserData().getFriendCode();
    UserDataManager::syncProfile(
        code, agent,
        [this, end](RZHttpAgent& same, ASYNC_RESULT result,
                    const std::optional<UserProfileData>& profile) {
            if (!profile) {
                // A reply without a profile counts as a failure even if the call succeeded, as the
                // character id would be missing.
                end(same, result == ASYNC_RESULT_SUCCESS ? ASYNC_RESULT_FAILURE : result);
                return;
            }
            m_characterId = std::max(profile->characterId, 0);
            ChatStamps::syncAvailable(same, end);
        });
}

void AllianceChat::postText(const std::string& text, std::function<void(bool)> done) {
    post({"text", text}, std::move(done));
}

void AllianceChat::postStamp(int stampId, std::function<void(bool)> done) {
    post({"stamp_id", stampId}, std::move(done));
}

void AllianceChat::post(JsonMember content, std::function<void(bool)> done) {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const auto end = [done = std::move(done)](bool isPosted) {
        if (isPosted) {
            deleteOldest();
        }
        done(isPosted);
    };
    LiveRoom::getInstance().post(RoomKind::AllianceChat,
                                 {{"character_id", m_characterId},
                                  {"user_name", user.getUserName()},
                                  {"user_code", user.getFriendCode()},
                                  std::move(content)},
                                 end);
}

void AllianceChat::deleteOldest() {
    LiveRoom& room = LiveRoom::getInstance();
    std::vector<std::string> keys;
    for (const auto& line : room.messages()) {
        // Takes keys from the front, so it relies on the oldest lines coming first: of 1003 lines
        // the first 3 go. Erasing waits for the second loop, so that this one doesn't walk a list
        // that changes.
        if (keys.size() + kMostLines < room.messages().size()) {
            keys.push_back(line->key);
        }
    }
    for (const std::string& key : keys) {
        room.erase(key);
    }
}
