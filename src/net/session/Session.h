#pragma once

#include <memory>
#include <mutex>
#include <string>

namespace lussetBase::Data::LT159 {
class LussetKey;
}

// What the requests of a signed-in player carry: the session's id and the key of their bodies.
class Session {
public:
    using Key = std::shared_ptr<const lussetBase::Data::LT159::LussetKey>;

    static Session& instance();

    // An empty key leaves later bodies plain.
    void open(const std::string& id, const std::string& bodyKey);
    // Back to the state before the login, in which the application's own key serves.
    void close() { open({}, loginKey()); }
    // A new login begins; the old session is named in it.
    void resetBodyKey() { open(id(), loginKey()); }

    // Empty before the login.
    std::string id() const;
    // Null where bodies go plain.
    Key bodyKey() const;

private:
    Session() { close(); }
    static const std::string& loginKey();

    mutable std::mutex m_mutex;
    std::string m_id;
    Key m_bodyKey;
};
