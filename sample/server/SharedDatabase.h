#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

// The realtime database of a try-out and of tests, for as many phones as there are. Each path holds
// one value or a map of messages. It can be told to be as unreliable as a real one on a bad day.
class SharedDatabase {
public:
    struct Trouble {
        // Until others see a message.
        std::chrono::milliseconds delay{0};
        // Of a hundred messages so many get lost, come twice, or come after the next one.
        int lost = 0;
        int doubled = 0;
        int late = 0;
    };
    void setTrouble(const Trouble& trouble);

    // A new message, a JSON object; answers its key. It gets its time, "created_at".
    std::string post(const std::string& path, const std::string& json);
    void write(const std::string& path, const std::string& json);
    // From what is there to what shall be, while nobody else writes.
    void change(const std::string& path,
                const std::function<std::string(const std::string& before)>& change);
    void remove(const std::string& path, const std::string& key);

    struct Snapshot {
        // Rises with each change.
        int64_t version = 0;
        std::string json;
    };
    // Waits so long for anything newer than that version.
    Snapshot read(const std::string& path, int64_t after = -1,
                  std::chrono::milliseconds patience = {});

    // The latest messages of each path, as a JSON array, for another start of the server.
    std::map<std::string, std::string> latestMessages();
    void restore(const std::string& path, const std::string& messages);

    // Written there once that phone hasn't asked for anything for a while.
    void writeWhenGone(const std::string& client, const std::string& path, const std::string& json);
    void hearOf(const std::string& client);

    struct Notice {
        std::string path;
        std::string json;
    };
    // Those that wait for their phones to go, and those that have come since the last time.
    std::vector<Notice> notices();
    std::vector<Notice> takeGone();

private:
    struct Message {
        std::string key;
        std::string json;
        // Milliseconds of the running clock, which tests may hold.
        int64_t seenFrom = 0;
    };
    struct Value {
        int64_t version = 0;
        std::string single;
        std::vector<Message> messages;
    };

    struct Client {
        std::chrono::steady_clock::time_point heard;
        std::string path;
        std::string json;
    };

    void missClients();
    bool happens(int percent);
    void add(Value& value, const std::string& json, std::chrono::milliseconds delay);
    static Snapshot look(const Value& value);

    std::mutex m_mutex;  // guards what follows
    std::condition_variable m_changed;
    std::map<std::string, Value> m_values;
    std::map<std::string, Client> m_clients;
    std::vector<Notice> m_gone;
    Trouble m_trouble;
    int64_t m_lastKey = 0;
    uint32_t m_dice = 1;
};
