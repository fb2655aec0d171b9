/*
 * Carries posts and turns between players of one process through the sample server, and spoils
 * some requests as the TestRoom says. Posts go through the shared database, turns through
 * CoopRooms. The room counts the requests of all its links together, so the same order of requests
 * meets the same faults.
 */
#include "tests/kit/TestLink.h"

#include <algorithm>
#include <utility>

#include "framework/json/JsonTree.h"

void TestLink::post(const Quest::RoomPost& post) {
    auto members = post.members();
    members.emplace_back("user_id", m_player);
    m_room.world.database.post(m_room.path, rizud::alt_json::jsonObject(members));
}

std::vector<Quest::RoomPost> TestLink::takePosts() {
    const SharedDatabase::Snapshot snapshot = m_room.world.database.read(m_room.path);
    std::vector<Quest::RoomPost> posts;
    // A silent room leaves m_version as it is, so what was posted meanwhile is still found
    // afterwards.
    if (snapshot.version == m_version || m_room.isSilent) {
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
    // 37 shares no factor with 100, so of any hundred requests in a row exactly the set number
    // fail, well spread. With failures at 10, request 19 gives 703 % 100 = 3 and fails.
    return ++m_room.requests * 37 % 100 < m_room.failures;
}

void TestLink::sendTurn(const std::string& turn, bool, Answer answer) {
    if (m_room.rooms().isClosed(m_room.id)) {
        answer(End::Gone, {});
    } else if (std::exchange(m_room.keepsNextAnswer, false)) {
        m_room.rooms().store(m_room.id, turn);
        m_room.keptAnswer = std::move(answer);
    } else if (fails()) {
        answer(End::Failed, {});
    } else if (m_room.requests * 53 % 100 < m_room.unanswered) {
        m_room.waiting = m_player;
        // The answer is dropped either way; only at even counts has the turn been stored.
        if (m_room.requests % 2 == 0) {
            m_room.rooms().store(m_room.id, turn);
        }
    } else {
        answer(End::Done,
               JsonTree("{\"digest\":\"" + m_room.rooms().store(m_room.id, turn) + "\"}"));
    }
}

void TestLink::fetchTurn(bool, const std::string& digest, bool, Answer answer) {
    if (m_room.rooms().isClosed(m_room.id)) {
        answer(End::Gone, {});
    } else if (fails()) {
        answer(End::Failed, {});
    } else if (m_room.unreadable > 0) {
        --m_room.unreadable;
        answer(End::Done, JsonTree("<html>"));
    } else {
        std::string turn = m_room.rooms().fetch(m_room.id, digest);
        const size_t part = turn.find("\"SaveData\"");
        if (part != std::string::npos && m_room.halves > 0) {
            --m_room.halves;
            // Turns the key into "xaveData": the JSON stays readable, but the part can't be found
            // by its name.
            turn[part + 1] = 'x';
        }
        answer(End::Done, JsonTree(turn));
    }
}
