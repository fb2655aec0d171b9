#include "tests/kit/TestLink.h"

#include <algorithm>

#include "framework/json/JsonTree.h"

namespace {

constexpr uint64_t kRoom = 1;
constexpr const char* kPath = "posts/1";

}  // namespace

void TestLink::post(const Quest::RoomPost& post) {
    auto members = post.members();
    members.emplace_back("user_id", m_player);
    m_room.database.post(kPath, rizud::alt_json::jsonObject(members));
}

std::vector<Quest::RoomPost> TestLink::takePosts() {
    const SharedDatabase::Snapshot snapshot = m_room.database.read(kPath);
    std::vector<Quest::RoomPost> posts;
    if (snapshot.version == m_version) {
        return posts;
    }
    m_version = snapshot.version;
    const JsonTree tree(snapshot.json);
    for (const auto& [key, message] : objectMembers(tree)) {
        if (std::ranges::find(m_seen, key) == m_seen.end()) {
            m_seen.emplace_back(key);
            posts.emplace_back().read(message);
        }
    }
    return posts;
}

bool TestLink::fails() {
    return ++m_room.requests * 37 % 100 < m_room.failures;
}

void TestLink::sendTurn(const std::string& turn, bool, Answer answer) {
    if (m_room.server.isClosed(kRoom)) {
        answer(End::Gone, {});
    } else if (fails()) {
        answer(End::Failed, {});
    } else {
        answer(End::Done,
               JsonTree("{\"digest\":\"" + m_room.server.store(kRoom, turn) + "\"}"));
    }
}

void TestLink::fetchTurn(bool, const std::string& digest, bool, Answer answer) {
    if (m_room.server.isClosed(kRoom)) {
        answer(End::Gone, {});
    } else if (fails()) {
        answer(End::Failed, {});
    } else {
        answer(End::Done, JsonTree(m_room.server.fetch(kRoom, digest)));
    }
}
