/*
 * Answers what screens ask about the player from one copy of his row, so later changes of the row
 * don't reach it. Data comes in through create(), and setUserDataJSON() lays a quest's figures
 * over it. Stamina is worked out from the server's time when asked, and the schedules of draws
 * stay JSON text that is parsed again for each question. Characters and friends are counted in
 * their tables instead, and during the tutorial some figures come from TutorialProgress. with()
 * and without() return a changed copy.
 */
#include "data/user/UserDataObject.h"

#include <algorithm>

#include "data/tutorial/TutorialProgress.h"
#include "data/user/Login.h"
#include "db/models/Rows.h"
#include "db/models/master/shop/MstGashaModel.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserFigures.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "text/RZLanguage.h"

namespace {

// What the first schedule of that id has left; 0 when there is none.
int64_t remainingDraws(const std::string& json, const char* idName, int64_t scheduleId) {
    const JsonTree tree(json);
    for (const yajl_val entry : arrayItems(tree)) {
        const ServerObject schedule(entry);
        if (schedule.integer(idName, -1) == scheduleId) {
            return schedule.integer("remain_draw_count");
        }
    }
    return 0;
}

struct BeginnerSchedule {
    int64_t id = -1;
    int64_t draws = 0;
};

BeginnerSchedule readBeginnerSchedule(const std::string& json, const std::string& term) {
    const JsonTree tree(json);
    const ServerObject schedule = ServerObject(tree).object(term.c_str());
    return {schedule.integer("gacha_free_schedule_id", -1), schedule.integer("remain_draw_count")};
}

}  // namespace

int Stamina::current() const {
    // A surplus, such as 120 of 100, stays and doesn't heal. Below the maximum, 90 stored with an
    // interval of 180 and 400 seconds gone heals 400 / 180 = 2 points and gives 92.
    if (stored >= maximum) {
        return stored;
    }
    // Nothing is lost when the phone's clock goes back.
    const int64_t healed =
        interval > 0 ? std::max<int64_t>(secondsSinceLastHeal() / interval, 0) : 0;
    // The sum is still 64 bits wide, so a very long absence is cut to the maximum before it
    // becomes an int.
    return static_cast<int>(std::clamp<int64_t>(stored + healed, 0, maximum));
}

int64_t Stamina::secondsSinceLastHeal() const {
    return Login::getServerTime() - healedAt;
}

int Stamina::secondsToNextHeal() const {
    // The remainder drops the points already healed: with an interval of 180 and 400 seconds gone,
    // 180 - 40 leaves 140. The maximum isn't looked at; isMax() tells whether a point is still to
    // come.
    return interval > 0 ? static_cast<int>(interval - secondsSinceLastHeal() % interval) : 0;
}

UserDataObject::UserDataObject() : m_user(nullptr) {}

UserDataObject UserDataObject::create(const UserModel& user) {
    return UserDataObject(user);
}

UserDataObject UserDataObject::create(yajl_val user) {
    const ServerObject json(user);
    UserDataObject object;
    object.m_user.setData(user);
    object.m_user.unlockApplicable = json.flag("unlock_applicable", true);
    if (RZLanguage::getCurrentLanguage() != RZLanguage::LANGUAGE_JAPANESE) {
        object.m_user.displayLocale = json.text("display_locale");
        object.m_user.displayLocaleRemainChangeCount =
            static_cast<int>(json.integer("display_locale_remain_change_count"));
    }
    return object;
}

Stamina UserDataObject::getStamina() const {
    // The values go by position, in the order of Stamina's fields. Swapping the first two would
    // still compile.
    return {m_user.maxStamina, m_user.stamina, m_user.staminaRecoverySecond,
            m_user.staminaRecoveredAt->timeStamp()};
}

Stamina UserDataObject::getMapStamina() const {
    return {m_user.mapGameMaxStamina, m_user.mapGameStamina, m_user.mapGameStaminaRecoverySecond,
            m_user.mapGameStaminaRecoveredAt->timeStamp()};
}

Stamina UserDataObject::getVinclaStamina() const {
    return {m_user.vinclaMaxStamina, m_user.vinclaStamina, m_user.vinclaStaminaRecoverySecond,
            m_user.vinclaStaminaRecoveredAt->timeStamp()};
}

int UserDataObject::getMagicStone() const {
    // During the tutorial dpoint is passed over, so changes by with(), without() or
    // setMagicStone_ResultOnly() don't show in this number then.
    return TutorialProgress::isInTutorial() ? TutorialProgress::getCurrentMagicStoneCount()
                                            : int{m_user.dpoint};
}

int UserDataObject::getOverCapacity() const {
    const int held = TutorialProgress::isInTutorial()
                         ? TutorialProgress::getCurrentHoldCharacterCount()
                         : findRows<UserCharacterModel>().count();
    return held - getMaxHoldCardNum();
}

int UserDataObject::getFriendNum() const {
    return findRows<FriendModel>().count();
}

int UserDataObject::countFriendDraws(int64_t price) const {
    // Whole draws: 450 points at a price of 200 pay for 2. The test of the price also keeps a zero
    // out of the division.
    return price > 0 ? static_cast<int>(std::max(getFriendPoint(), 0) / price) : 0;
}

int UserDataObject::getCanFriendGashaNum() const {
    const auto gacha = MstGashaModel::createCurrentFriendGasha(true, Login::getServerTime());
    return gacha ? countFriendDraws(gacha->requiredPoint) : 0;
}

int64_t UserDataObject::getFreeGachaRemainCount(int64_t scheduleId) const {
    return remainingDraws(m_user.limitedFreeGachaRemain, "gacha_free_schedule_id", scheduleId);
}

int64_t UserDataObject::getDiscountGashaRemainCount(int64_t scheduleId) const {
    return remainingDraws(m_user.limitedDiscountGachaRemain, "gacha_discount_schedule_id",
                          scheduleId);
}

int UserDataObject::getBeginnerFreeGachaRemainCount(const std::string& term,
                                                    int64_t scheduleId) const {
    const auto schedule = readBeginnerSchedule(m_user.beginnerFreeGachaSchedules, term);
    return schedule.id == scheduleId ? static_cast<int>(schedule.draws) : 0;
}

int64_t UserDataObject::getBeginnerFreeGashaScheduleId(const std::string& term) const {
    return readBeginnerSchedule(m_user.beginnerFreeGachaSchedules, term).id;
}

UserDataObject UserDataObject::with(const HeldBack::Figures& figures) const {
    UserDataObject user = *this;
    // Negative figures take away. The stamina goes to the stored points, so getMapStamina() still
    // adds healed ones while these are below the maximum.
    user.m_user.currentMoney = user.m_user.currentMoney + figures.coins;
    user.m_user.dpoint = user.m_user.dpoint + static_cast<int>(figures.jewels);
    user.m_user.mapGameStamina = user.m_user.mapGameStamina + static_cast<int>(figures.stamina);
    return user;
}

UserDataObject UserDataObject::without(const HeldBack::Figures& figures) const {
    // Amounts are cut to what is there: 500 coins off 300 become -300 and leave 0, and a negative
    // figure becomes 0 instead of a gain. Jewels are measured by dpoint, not by getMagicStone(),
    // because with() changes that field.
    return with({.coins = -std::clamp<int64_t>(figures.coins, 0, getCoin()),
                 .jewels = -std::clamp<int64_t>(figures.jewels, 0, int{m_user.dpoint}),
                 .stamina = -std::clamp<int64_t>(figures.stamina, 0, int{m_user.mapGameStamina})});
}

void UserDataObject::setUserDataJSON(yajl_val step, yajl_val last) {
    const ServerObject first(step);
    const ServerObject second(last);
    // The choice is made for each member by itself, and a 0 in the step still beats the last one's
    // value. For max_character_total, a step's 60 wins over 55, a step without it gives 55, and
    // when both lack it 50 is used.
    const auto number = [&](const char* name, int64_t fallback = 0) {
        return (first.has(name) ? first : second).integer(name, fallback);
    };
    readFigures(m_user, number);
    m_user.staminaRecoveredAt = number("stamina_recovered_at_sec");
    m_user.mapGameStaminaRecoveredAt = number("map_game_stamina_recovered_at_sec");
    m_user.vinclaStaminaRecoveredAt = number("vincla_battle_stamina_recovered_at_sec");
    m_user.currentBounty =
        (first.has("current_bounty") ? first : second).text("current_bounty", "0");
    m_user.maxCharacterTotal = number("max_character_total", 50);
}
