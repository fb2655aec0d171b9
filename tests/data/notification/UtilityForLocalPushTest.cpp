/*
 * Checks when reminders are planned on the phone. Each test holds the clock at a moment in May
 * 2026, calls one planning function of UtilityForLocalPush and compares what the phone recorded,
 * which takePlans() turns into a key with day and time. The record is emptied before each call,
 * since leftovers would pass for new plans.
 */
#include "data/notification/UtilityForLocalPush.h"

#include <gmock/gmock.h>

#include "data/user/UserDataObject.h"
#include "db/models/user/UserConfigModel.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/TextFormat.h"
#include "tests/kit/NewPlayer.h"

namespace {

using lussetBase::util::LTDateTime;
using testing::ElementsAre;
using testing::IsEmpty;

class UtilityForLocalPushTest : public NewPlayer {
protected:
    // The held time outlasts the test, so it is put back to noon for whatever runs next.
    ~UtilityForLocalPushTest() override { Clock::hold(kNoonInJapan * 1'000'000); }

    static void setTime(int day, int hour, int minute = 0) {
        // The clock is held in microseconds, while timeStamp() counts seconds.
        Clock::hold(timeOf(day, hour, minute) * 1'000'000);
    }
    static int64_t timeOf(int day, int hour, int minute = 0) {
        return LTDateTime(2026, 5, day, hour, minute, 0).timeStamp();
    }
    // What was planned since the last call, as "2days-comeback 4 19:00".
    std::vector<std::string> takePlans() {
        std::vector<std::string> plans;
        for (const std::string& entry : phone.takeRecord()) {
            std::istringstream words(entry);
            std::string kind;
            std::string key;
            int64_t time = 0;
            // Skips other kinds of entries, those with too few words and notifications without a
            // positive time.
            if (words >> kind >> key >> time && kind == "notification:" && time > 0) {
                plans.push_back(formatText("%s %02d %02d:%02d", key, LTDateTime(time).day(),
                                           LTDateTime(time).hour(), LTDateTime(time).minute()));
            }
        }
        return plans;
    }
};

TEST_F(UtilityForLocalPushTest, invitesForTheNextEvening) {
    // The day turns at five in the morning: 4:59 on the 3rd still belongs to the 2nd, so the next
    // evening is that of the 3rd, and from 5:00 on that of the 4th.
    for (const auto& [hour, minute, plan] : {std::tuple{4, 59, "2days-comeback 03 19:00"},
                                             {5, 0, "2days-comeback 04 19:00"},
                                             {23, 0, "2days-comeback 04 19:00"}}) {
        setTime(3, hour, minute);
        phone.takeRecord();
        UtilityForLocalPush::set2DaysComeback();
        EXPECT_THAT(takePlans(), ElementsAre(plan)) << hour;
    }
}

TEST_F(UtilityForLocalPushTest, remindsOfVoyagesAndTheEndOfTheirEvent) {
    // The event reminder comes 30 minutes before the end, 14:30 for 15:00. A voyage that ends at
    // 6:30 is reported at 7:00, and one that ends after the event not at all. In the last case the
    // reminder would be due at 11:50, which is past at noon.
    const struct {
        const char* name;
        int64_t voyageEnd;
        int64_t eventEnd;
        std::vector<std::string> plans;
    } cases[] = {
        {"at noon",
         timeOf(4, 12),
         timeOf(9, 15),
         {"mapgame-auto-voyage-done 04 12:00", "mapgame-auto-voyage-not-complete 09 14:30"}},
        {"at night",
         timeOf(4, 6, 30),
         timeOf(9, 15),
         {"mapgame-auto-voyage-done 04 07:00", "mapgame-auto-voyage-not-complete 09 14:30"}},
        {"after the event",
         timeOf(10, 12),
         timeOf(9, 15),
         {"mapgame-auto-voyage-not-complete 09 14:30"}},
        {"the event ends soon", timeOf(10, 12), timeOf(3, 12, 20), {}},
    };
    setTime(3, 12);
    for (const auto& row : cases) {
        phone.takeRecord();
        UtilityForLocalPush::reserveMapGameAutoVoyageDone(row.voyageEnd, row.eventEnd);
        EXPECT_EQ(takePlans(), row.plans) << row.name;
    }
}

TEST_F(UtilityForLocalPushTest, remindsOncePerDayOfMedals) {
    setTime(3, 13);
    phone.takeRecord();
    // The reminder is due at noon on the day before. For the 4th that was an hour ago, and the two
    // times on the 6th share one reminder.
    UtilityForLocalPush::reserveLimitedGashaMedalExpirationNotice(
        {timeOf(4, 8), timeOf(6, 8), timeOf(6, 22)});
    EXPECT_THAT(takePlans(), ElementsAre("limited_gasha_medal_expiration_notice 05 12:00"));
    UserConfigModel::writeSetting("user_config_localpush", false);
    UtilityForLocalPush::reserveLimitedGashaMedalExpirationNotice({timeOf(6, 8)});
    // Looks at the whole record, so with the setting off nothing else may reach the phone either.
    EXPECT_THAT(phone.takeRecord(), IsEmpty());
}

TEST_F(UtilityForLocalPushTest, remindsOfFullStaminaByDay) {
    // Two points are missing from 10. At one hour each they are back at 14:00; at seven hours each
    // at 2:00 in the night, which is put off to 7:00. With zero hours there is no moment to plan
    // for.
    const struct {
        const char* name;
        int stamina;
        int hours;  // for each point
        std::vector<std::string> plans;
    } cases[] = {
        {"in the afternoon", 8, 1, {"mapgame-stamina-recover 03 14:00"}},
        {"at night", 8, 7, {"mapgame-stamina-recover 04 07:00"}},
        {"full", 10, 1, {}},
        {"never full", 8, 0, {}},
    };
    setTime(3, 12);
    for (const auto& row : cases) {
        UserModel user(nullptr);
        user.mapGameMaxStamina = 10;
        user.mapGameStamina = row.stamina;
        user.mapGameStaminaRecoverySecond = row.hours * 3600;
        user.mapGameStaminaRecoveredAt = timeOf(3, 12);
        phone.takeRecord();
        UtilityForLocalPush::setMapGameStaminaRecover(UserDataObject::create(user));
        EXPECT_EQ(takePlans(), row.plans) << row.name;
    }
}

}  // namespace
