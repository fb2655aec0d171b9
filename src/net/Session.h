#pragma once

#include <memory>
#include <mutex>
#include <string>

namespace lussetBase::Data::LT159 {
class LussetKey;
}

// What a signed-in player's requests carry: the session's id and the key of their bodies. Requests
// read both on their own threads.
class Session {
public:
    static Session& instance();

    // Empty before the login.
    std::string id() const;
    // Null where bodies go plain.
    std::shared_ptr<const lussetBase::Data::LT159::LussetKey> bodyKey() const;

    // Back to the state before the login, in which the application's own key serves.
    void reset();
    // An empty key leaves later bodies plain.
    void open(const std::string& id, const std::string& bodyKey);

private:
    Session();

    mutable std::mutex m_mutex;
    std::string m_id;
    std::shared_ptr<const lussetBase::Data::LT159::LussetKey> m_bodyKey;
};
