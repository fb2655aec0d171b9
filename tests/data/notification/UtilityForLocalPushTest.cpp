#include "data/notification/UtilityForLocalPush.h"

#include "data/user/UserDataObject.h"
#include "framework/core/Clock.h"
#include "tests/kit/NewPlayer.h"

namespace {

class UtilityForLocalPushTest : public NewPlayer {};

TEST_F(UtilityForLocalPushTest, remindsOfFullStaminaByDay) {
    constexpr int64_t now = kNoonInJapan;
    Clock::hold(now * 1'000'000);
    constexpr int kHour = 3600;
    const struct {
        const char* name;
        int stamina;
        int interval;
        int64_t time;  // 0 for no reminder
    } cases[] = {
        {"in the afternoon", 8, kHour, now + 2 * kHour},
        {"at night", 8, 7 * kHour, now + 19 * kHour},
        {"full", 10, kHour, 0},
        {"never full", 8, 0, 0},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        UserModel user(nullptr);
        user.mapGameMaxStamina = 10;
        user.mapGameStamina = row.stamina;
        user.mapGameStaminaRecoverySecond = row.interval;
        user.mapGameStaminaRecoveredAt = now;
        phone.takeRecord();
        UtilityForLocalPush::setMapGameStaminaRecover(UserDataObject::create(user));
        std::string planned;
        for (const std::string& entry : phone.takeRecord()) {
            planned += entry.starts_with("notification: ") ? entry : "";
        }
        const std::string reminder =
            "notification: mapgame-stamina-recover " + std::to_string(row.time) + " ";
        EXPECT_TRUE(row.time == 0 ? planned.empty() : planned.starts_with(reminder)) << planned;
    }
}

}  // namespace
