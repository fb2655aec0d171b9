/*
 * A store in memory in which each path has a list of messages or a single text, and a version that
 * rises with each change. Writers change it under m_mutex; read() waits there until a path is
 * newer than what its caller knows. post() can delay, lose or double messages as setTrouble()
 * says. Clients may also leave a text that is written to a path once they have been silent for too
 * long.
 */
#include "sample/server/SharedDatabase.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "framework/core/Clock.h"

using std::chrono::milliseconds;
using std::chrono::steady_clock;

void SharedDatabase::setTrouble(const Trouble& trouble) {
    const std::lock_guard lock(m_mutex);
    m_trouble = trouble;
}

// Moves m_dice on, so the caller must hold the lock. The lowest bits of such a generator repeat
// after few steps, which is why 8 of them are dropped.
bool SharedDatabase::happens(int percent) {
    m_dice = m_dice * 1'664'525 + 1'013'904'223;
    return static_cast<int>(m_dice >> 8) % 100 < percent;
}

void SharedDatabase::add(Value& value, const std::string& json, milliseconds delay) {
    const std::string time = std::to_string(Clock::wallMicroseconds() / 1000);
    // Counting up from a million keeps the keys equally long, so their order as text is the order
    // in which they came. The counter is shared by all paths.
    const std::string key = "m" + std::to_string(1'000'000 + ++m_lastKey);
    // Without a colon the object has no members and needs no comma: "{}" becomes {"created_at":…},
    // while {"a":1} becomes {"a":1,"created_at":…}.
    const bool isEmpty = json.find(':') == std::string::npos;
    value.messages.push_back(
        {key,
         json.substr(0, json.rfind('}')) + (isEmpty ? "" : ",") + "\"created_at\":" + time + "}",
         Clock::monotonicMilliseconds() + delay.count()});
    ++value.version;
    m_changed.notify_all();
}

std::string SharedDatabase::post(const std::string& path, const std::string& json) {
    const std::lock_guard lock(m_mutex);
    Value& value = m_values[path];
    constexpr milliseconds kLate{400};
    // Up to three throws of the dice are independent: a message can be late as well as doubled,
    // and one both lost and doubled arrives once.
    const milliseconds delay = m_trouble.delay + (happens(m_trouble.late) ? kLate : milliseconds());
    // It is lost on its way to the others; who has sent it doesn't know.
    if (!happens(m_trouble.lost)) {
        add(value, json, delay);
    }
    if (happens(m_trouble.doubled)) {
        add(value, json, delay);
    }
    return value.messages.empty() ? "" : value.messages.back().key;
}

void SharedDatabase::write(const std::string& path, const std::string& json) {
    change(path, [&json](const std::string&) { return json; });
}

void SharedDatabase::change(const std::string& path,
                            const std::function<std::string(const std::string&)>& change) {
    // The lock is held while the callback runs, so nobody writes between the old text and the new
    // one. It should be quick, as all other paths wait too.
    const std::lock_guard lock(m_mutex);
    Value& value = m_values[path];
    value.single = change(value.single);
    ++value.version;
    m_changed.notify_all();
}

void SharedDatabase::remove(const std::string& path, const std::string& key) {
    const std::lock_guard lock(m_mutex);
    Value& value = m_values[path];
    std::erase_if(value.messages, [&key](const Message& message) { return message.key == key; });
    // The version rises by a whole step, which outweighs the message that look() no longer counts.
    ++value.version;
    m_changed.notify_all();
}

std::map<std::string, std::string> SharedDatabase::latestMessages() {
    constexpr size_t kMost = 100;
    const std::lock_guard lock(m_mutex);
    std::map<std::string, std::string> paths;
    for (const auto& [path, value] : m_values) {
        const size_t count = value.messages.size();
        // Of 250 messages those from 150 on are taken. Some may still be on their way to readers;
        // they are included.
        for (size_t i = count > kMost ? count - kMost : 0; i < count; ++i) {
            std::string& json = paths[path];
            json += (json.empty() ? "[" : ",") + value.messages[i].json;
        }
    }
    for (auto& [path, json] : paths) {
        json += "]";
    }
    return paths;
}

// Takes an array as latestMessages() makes it and adds to what is there, so calling it twice
// doubles the messages. They get new keys, can be seen at once and keep their old "created_at".
void SharedDatabase::restore(const std::string& path, const std::string& messages) {
    const std::lock_guard lock(m_mutex);
    Value& value = m_values[path];
    for (const auto& message : nlohmann::json::parse(messages)) {
        value.messages.push_back({"m" + std::to_string(1'000'000 + ++m_lastKey), message.dump(),
                                  Clock::monotonicMilliseconds()});
    }
    ++value.version;
}

void SharedDatabase::writeWhenGone(const std::string& client, const std::string& path,
                                   const std::string& json) {
    const std::lock_guard lock(m_mutex);
    // One notice for each client: a new one replaces the last, and an empty text withdraws it.
    // This counts as hearing from the client.
    m_clients[client] = {steady_clock::now(), path, json};
}

void SharedDatabase::hearOf(const std::string& client) {
    const std::lock_guard lock(m_mutex);
    if (const auto found = m_clients.find(client); found != m_clients.end()) {
        // Comes before the check below, so that a client who speaks up after a long silence isn't
        // counted as gone by his own call.
        found->second.heard = steady_clock::now();
    }
    missClients();
}

// Needs the lock. It runs only when some client is heard or takeGone() is called, so a notice can
// come later than the 8 seconds.
void SharedDatabase::missClients() {
    constexpr std::chrono::seconds kGone{8};
    for (auto& [id, client] : m_clients) {
        if (!client.json.empty() && steady_clock::now() > client.heard + kGone) {
            m_gone.push_back({client.path, client.json});
            Value& value = m_values[client.path];
            // Emptying the client's text makes it happen once; he has to leave a new notice to be
            // missed again.
            value.single = std::exchange(client.json, {});
            ++value.version;
        }
    }
}

std::vector<SharedDatabase::Notice> SharedDatabase::notices() {
    const std::lock_guard lock(m_mutex);
    std::vector<Notice> set;
    for (const auto& [id, client] : m_clients) {
        if (!client.json.empty()) {
            set.push_back({client.path, client.json});
        }
    }
    return set;
}

std::vector<SharedDatabase::Notice> SharedDatabase::takeGone() {
    const std::lock_guard lock(m_mutex);
    missClients();
    return std::exchange(m_gone, {});
}

SharedDatabase::Snapshot SharedDatabase::look(const Value& value) {
    const int64_t now = Clock::monotonicMilliseconds();
    // The version leaves room for the messages that can be seen: version 3 with 2 of them is
    // 3'000'002, and 3'000'003 when a late one arrives. The next change goes to 4'000'000 and
    // more, even if messages went away.
    Snapshot snapshot{value.version * 1'000'000, value.single};
    // Once a path has messages its single text isn't shown; if all are still on their way, the
    // answer is "{}".
    if (!value.messages.empty()) {
        snapshot.json = "{";
        for (const Message& message : value.messages) {
            if (message.seenFrom <= now) {
                snapshot.json += snapshot.json.size() > 1 ? "," : "";
                snapshot.json += '"' + message.key + "\":" + message.json;
                // What was on its way has come: that is a change, too.
                ++snapshot.version;
            }
        }
        snapshot.json += "}";
    }
    return snapshot;
}

SharedDatabase::Snapshot SharedDatabase::read(const std::string& path, int64_t after,
                                              milliseconds patience) {
    constexpr milliseconds kLook{20};
    const auto end = steady_clock::now() + patience;
    std::unique_lock lock(m_mutex);
    Snapshot snapshot = look(m_values[path]);
    // With no patience this looks once. When time runs out the caller gets the state he knows,
    // with a version not above "after".
    while (snapshot.version <= after && steady_clock::now() < end) {
        // Nobody gives a signal when a delayed message falls due, so it looks again every 20
        // milliseconds at the latest. Waiting releases the lock for the writers.
        m_changed.wait_for(lock, kLook);
        snapshot = look(m_values[path]);
    }
    return snapshot;
}
