/*
 * Keeps the session's id and body key behind one mutex, for threads that read them while another
 * opens or resets the session.
 */
#include "net/Session.h"

#include "framework/archive/LussetKey.h"
#include "framework/core/KorvelCommon.h"

using lussetBase::Data::LT159::LussetKey;

namespace {

std::shared_ptr<const LussetKey> makeKey(const std::string& text) {
    auto key = std::make_shared<LussetKey>(text);
    // A text that yields no context gives null, which makes later bodies plain.
    return key->context ? key : nullptr;
}

}  // namespace

Session& Session::instance() {
    static Session session;
    return session;
}

Session::Session() {
    reset();
}

std::string Session::id() const {
    std::lock_guard lock(m_mutex);
    return m_id;
}

std::shared_ptr<const LussetKey> Session::bodyKey() const {
    std::lock_guard lock(m_mutex);
    // The caller shares the key, which stays alive for it when open() puts another in its place.
    return m_bodyKey;
}

void Session::reset() {
    open({}, KorvelCommon::m_app_secreta_init_key);
}

void Session::open(const std::string& id, const std::string& bodyKey) {
    // Made before the lock is taken, so readers don't wait for it.
    auto key = makeKey(bodyKey);
    std::lock_guard lock(m_mutex);
    m_id = id;
    m_bodyKey = std::move(key);
}
