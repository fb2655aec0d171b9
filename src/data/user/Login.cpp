/*
 * Turns the device's stored key into a session and keeps the server's clock. A login registers
 * with a new key or opens a session with the stored one, then reports the store's country if that
 * is still open, and at last syncs the player's data, whose end reaches the caller. Each step
 * starts from the callback of the one before. The time is kept as a pair, what the server told and
 * when, and logout drops it together with the session and the account's caches.
 */
#include "data/user/Login.h"

#include "db/models/AccountCache.h"
#include "db/models/RZAppConfig.h"
#include "db/models/StoredValue.h"
#include "db/models/user/UserFellowRankModel.h"
#include "framework/core/Clock.h"
#include "framework/core/Log.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/Attribution.h"
#include "framework/platform/LTAppPlatform.h"
#include "net/http/HttpStatus.h"
#include "net/payment/PaymentProcessManager.h"
#include "net/session/DeviceUniqueKey.h"
#include "net/session/Session.h"
#include "text/RZLanguage.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

constexpr int kRetries = 3;
// The server wants to know once which country the phone's store sells in.
constexpr StoredValue<bool> kHasSentStoreInfo("v15.0.0_sent_store_info");

std::string makeBody(const std::string& key, bool isFirst) {
    const auto* const phone = lussetBase::LTAppPlatform::instance();
    const std::string& advertisingId = UserDataManager::getInstance().advertisingId;
    std::vector<JsonMember> members{{"uuid", key},
                                    {"udid", phone->androidId},
                                    {"country_code", phone->countryCode},
                                    {"currency_unit", phone->currencyCode}};
    // Without an advertising id the member is left out of the body instead of being sent empty.
    if (!advertisingId.empty()) {
        members.emplace_back("idfa", advertisingId);
    }
    members.emplace_back("adid", Attribution::getDeviceId());
    if (isFirst) {
        members.emplace_back("locale", RZLanguage::getLanguageCode());
    }
    return jsonObject(members);
}

// Whatever comes of it, the login goes on.
void reportStoreCountry(RZHttpAgent& agent, std::function<void()> done) {
    if (kHasSentStoreInfo()) {
        done();
        return;
    }
    // The answer may come after the screen has gone. The closure holds agent only by reference, so
    // it asks the screen's handle first, and with the screen gone not even done is called.
    dal::payment::PaymentProcessManager::getInstance().requestBillingConfig(
        [&agent, screen = agent.screenHandle(), done](const std::optional<std::string>& country) {
            if (screen.expired()) {
                return;
            }
            if (!country || country->empty()) {
                done();
                return;
            }
            // The flag is set by the reader of the reply, while done runs with whatever result. A
            // report that fails leaves the flag unset, and the next login tries again.
            callServer(
                agent,
                {.path = "/store_infos",
                 .body = jsonObject({{"country_code", *country}}),
                 .needsReply = false},
                [](yajl_val) { kHasSentStoreInfo.set(true); },
                [done](RZHttpAgent&, ASYNC_RESULT) { done(); });
        });
}

}  // namespace

void Login::login(RZHttpAgent& agent, UserDataManager::UserCallback done) {
    Session::instance().resetBodyKey();
    const std::optional<std::string> stored = DeviceUniqueKey::get();
    if (!stored) {
        // The key can't be read, and to register anew would cost the player his account. If it is
        // really damaged, the next start of the application finds that.
        done(agent, ASYNC_RESULT_FAILURE, nullptr);
        return;
    }
    std::string key = *stored;
    // The key has three states: no value means it can't be read and was handled above, an empty
    // one means this device has not registered, and any other one opens a session.
    const bool isFirst = key.empty();
    if (isFirst) {
        key = DeviceUniqueKey::generate();
    }
    ServerCall call{.path = isFirst ? "/users/register" : "/users/sessions",
                    .body = makeBody(key, isFirst),
                    .retries = kRetries};
    if (isFirst) {
        // Only a registration gets its own handling of this status; a session call keeps the
        // default.
        call.statusHandling[HTTP_STATUS_REFUSED] = HTTPERROR_HANDLING_CALLBACK;
    }
    const auto read = [key, isFirst](yajl_val reply) {
        const ServerObject answer(reply);
        const std::string session = answer.text("session_id");
        // A new key lives only in this closure until the server has accepted it. It must be stored
        // before the session opens: if storing fails, the login fails too, because the next start
        // would find no key and register another account.
        if (session.empty() || (isFirst && !DeviceUniqueKey::store(key))) {
            return ASYNC_RESULT_FAILURE;
        }
        Session::instance().open(session, answer.text("lt159_key"));
        // A reply without the time falls back to the device's clock, which makes the gap between
        // the two clocks zero.
        m_loginTime = answer.integer("current", Clock::wallSeconds());
        setServerTime(m_loginTime);
        return ASYNC_RESULT_SUCCESS;
    };
    const UserDataManager::UserCallback end = inOneBracket(agent, std::move(done));
    callServer(agent, call, read, [end](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            end(same, result, nullptr);
            return;
        }
        reportStoreCountry(
            same, [&same, end] { UserDataManager::getInstance().syncUserData(same, end, true); });
    });
}

int64_t Login::getServerTime() {
    // Whole seconds since the server told its time are added to it: told 1000 at 5,000,000
    // microseconds and asked at 8,500,000, it gives 1003. Changing the device's wall clock has no
    // influence as long as a told time is there.
    return m_toldTime ? *m_toldTime + (Clock::sleeplessMicroseconds() - m_toldAt) / 1'000'000
                      : Clock::wallSeconds();
}

void Login::setServerTime(int64_t time) {
    m_toldTime = time;
    // Both values belong together: a new time with an old moment would count the seconds between
    // them twice.
    m_toldAt = Clock::sleeplessMicroseconds();
}

void Login::takeServerTime(const ServerObject& reply) {
    const int64_t time = reply.time("server_time");
    // A reply whose time is not above the unset value changes nothing, and the clock runs on from
    // what was told before.
    if (time > UtilityForDateTime::getUnsetTime()) {
        setServerTime(time);
    }
}

void Login::logout() {
    Session::instance().close();
    // From here getServerTime() answers with the device's clock until a server time is set again.
    // The time of the last login stays.
    m_toldTime.reset();
    // Among others this sets the counts of HeldTickets back to 0.
    AccountCache::emptyAll();
    RZAppConfig::dispose();
    UserFellowRankModel::setSyncState(UserFellowRankModel::SYNC_STATE_NOT_SYNCED);
}
