#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <string>

#include "data/user/HeldBack.h"
#include "db/models/user/UserModel.h"

// One of the player's three kinds of stamina. It grows by itself up to its maximum, one point after
// each interval; what the server gave on top stays.
struct Stamina {
    int current() const;
    bool isMax() const { return current() >= maximum; }
    int64_t secondsSinceLastHeal() const;
    // Until the next point; 0 when it never comes.
    int secondsToNextHeal() const;

    int maximum = 0;
    int stored = 0;
    int64_t interval = 0;  // seconds
    int64_t healedAt = 0;
};

// The signed-in player at one moment, as screens show him. Whoever holds one takes a new one when
// the player's data has changed.
class UserDataObject {
public:
    static constexpr int STAMINA_LIMIT = 9999;

    UserDataObject();
    // From the player's row, or from the "current_user" of a reply.
    static UserDataObject create(const UserModel& user);
    static UserDataObject create(yajl_val user);

    int64_t getUserId() const { return m_user.userId; }
    const std::string& getFriendCode() const { return m_user.code; }
    const std::string& getTitle() const { return m_user.achievement; }
    const std::string& getUserName() const { return m_user.nickname; }
    int getAttributeId() const { return m_user.attributeId; }
    int getRank() const { return m_user.level; }
    const std::string& getBounty() const { return m_user.currentBounty; }
    int64_t getStartExperience() const { return m_user.minExp; }
    int64_t getCurrentExperience() const { return m_user.exp; }
    int64_t getNextExperience() const { return m_user.maxExp + 1; }

    // For quests, for the board game and for the alliance's raids.
    Stamina getStamina() const;
    Stamina getMapStamina() const;
    Stamina getVinclaStamina() const;
    int getCurrentStamina() const { return getStamina().current(); }
    int getCurrentMapStamina() const { return getMapStamina().current(); }
    int getCurrentVinclaStamina() const { return getVinclaStamina().current(); }
    int getMaxStamina() const { return m_user.maxStamina; }
    int getMaxMapStamina() const { return m_user.mapGameMaxStamina; }
    int getMaxVinclaStamina() const { return m_user.vinclaMaxStamina; }

    int64_t getCoin() const { return m_user.currentMoney; }
    int64_t getExchangePoint() const { return m_user.currentExchangePoint; }
    int getMagicStone() const;
    int getSuperJewel() const { return m_user.currentSuperJewel; }
    int getAdventureKey() const { return m_user.adventureKey; }
    int getFriendPoint() const { return m_user.currentFellowshipPoint; }
    int getVinclaStaminaRecoveryItemNum() const { return m_user.vinclaStaminaRecoveryItemNum; }
    int getLimitedGashaMedal() const { return m_user.limitedGashaMedal; }

    int getMaxDeckNum() const { return m_user.maxDeckTotal; }
    int getMaxDeckCost() const { return m_user.maxDeckCost; }
    int getMaxHoldCardNum() const { return m_user.maxCharacterTotal; }
    int getMaxHoldCardNumUpperLimit() const { return m_user.maxCharacterTotalUpperLimit; }
    int getAllowableMaxCharacterNumUpperLimit() const {
        return m_user.allowableMaxCharacterTotalUpperLimit;
    }
    // How many characters there are beyond that; negative while there is room.
    int getOverCapacity() const;
    int getMaxFriendNum() const { return m_user.maxFellow; }
    int getFriendNum() const;
    bool isMaxFriend() const { return getFriendNum() >= getMaxFriendNum(); }
    // Draws that the friend points pay for, at a price or in the gacha that is open for them.
    int countFriendDraws(int64_t price) const;
    int getCanFriendGashaNum() const;

    bool isTutorialCleared() const { return !m_user.tutee; }
    bool isNeedFullSync() const { return m_user.fullSync; }
    bool isNeedCharacterSync() const { return m_user.characterSync; }
    const std::string& getDisplayLocale() const { return m_user.displayLocale; }
    int getDisplayLocaleRemainChangeCount() const { return m_user.displayLocaleRemainChangeCount; }
    bool getOnSale() const { return m_user.onSale; }
    int64_t getSaleStartAt() const { return m_user.saleStartAt->timeStamp(); }
    int64_t getJewelConstraintStartAt() const { return m_user.jewelConstraintStartAt->timeStamp(); }
    int getMapGameResultLeague() const { return m_user.mapGameResultLeague; }
    int getMapGameResultRank() const { return m_user.mapGameResultRank; }
    bool getPiratesDefenseBattleWinAttention() const {
        return m_user.piratesDefenseBattleWinAttention;
    }
    bool getUnlockApplicable() const { return m_user.unlockApplicable; }

    int getMaxPlusStamina() const { return m_user.maxPlusStamina; }
    int getMaxPlusAttack() const { return m_user.maxPlusAttack; }
    int getMaxPlusHealing() const { return m_user.maxPlusHealing; }
    int getMaxPlusValue() const {
        return getMaxPlusStamina() + getMaxPlusAttack() + getMaxPlusHealing();
    }
    int getStockPlusAttack() const { return m_user.stockPlusAttack; }
    int getStockPlusStamina() const { return m_user.stockPlusStamina; }
    int getStockPlusHealing() const { return m_user.stockPlusHealing; }
    const std::string& getUserCharactersJson() const { return m_user.userCharactersJson; }

    // Draws left of a schedule; a term is "current_term" or "next_term".
    int64_t getFreeGachaRemainCount(int64_t scheduleId) const;
    int64_t getDiscountGashaRemainCount(int64_t scheduleId) const;
    int getBeginnerFreeGachaRemainCount(const std::string& term, int64_t scheduleId) const;
    // -1 when the term has none.
    int64_t getBeginnerFreeGashaScheduleId(const std::string& term) const;
    void setFreeGachaSchedules(const std::string& json) { m_user.limitedFreeGachaRemain = json; }
    void setDiscountGashaSchedules(const std::string& json) {
        m_user.limitedDiscountGachaRemain = json;
    }
    void setBeginnerFreeGachaSchedules(const std::string& json) {
        m_user.beginnerFreeGachaSchedules = json;
    }

    // A step of a quest's result; what it lacks is taken from the last one.
    void setUserDataJSON(yajl_val step, yajl_val last);
    // Results count the figures up; nothing is stored.
    void setCurrentExperience_ResultOnly(int64_t experience) { m_user.exp = experience; }
    void setCoin_ResultOnly(int64_t coin) { m_user.currentMoney = coin; }
    void setMagicStone_ResultOnly(int stones) { m_user.dpoint = stones; }
    // As he is with more or less of these, but never below nothing.
    UserDataObject with(const HeldBack::Figures& figures) const;
    UserDataObject without(const HeldBack::Figures& figures) const;

private:
    explicit UserDataObject(const UserModel& user) : m_user(user) {}

    UserModel m_user;
};
