/*
 * Holds the one session of the process. A mutex guards its id and key, and bodyKey() hands out a
 * shared pointer, so a key in use outlives a change of session.
 */
#include "net/session/Session.h"

#include "framework/archive/LussetKey.h"
#include "framework/core/KorvelCommon.h"

Session& Session::instance() {
    static Session session;
    return session;
}

void Session::open(const std::string& id, const std::string& bodyKey) {
    // Made before the lock is taken, so readers don't wait for it.
    auto key = std::make_shared<const lussetBase::Data::LT159::LussetKey>(bodyKey);
    const std::lock_guard lock(m_mutex);
    m_id = id;
    m_bodyKey = key->context ? std::move(key) : nullptr;
}

const std::string& Session::loginKey() {
    return KorvelCommon::m_app_secreta_init_key;
}

std::string Session::id() const {
    const std::lock_guard lock(m_mutex);
    return m_id;
}

Session::Key Session::bodyKey() const {
    const std::lock_guard lock(m_mutex);
    return m_bodyKey;
}
