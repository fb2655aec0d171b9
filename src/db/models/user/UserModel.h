#pragma once

#include <yajl/yajl_tree.h>

#include <atomic>
#include <cstdint>
#include <type_traits>
#include <vector>

#include "db/models/SyncState.h"
#include "db/models/user/SnsSignIn.h"
#include "db/user/User.h"
#include "litesql/Errors.h"

// The player's own record. getSelf() reads it anew at each call.
class UserModel : public korveldb::User, public SnsSignIn, public Synchronised<korveldb::User> {
public:
    using User::User;

    static UserModel getSelf();
    // The player's code, for what has to open whatever happens; empty when it can't be read.
    static std::string getCode();
    static void change(auto column, const auto& value) {
        UserModel self = getSelf();
        self.*column = value;
        self.update();
    }
    // Grows with each write, so that whoever shows the player knows when to look again.
    static int getRevision() { return s_revision; }
    void update() override {
        User::update();
        ++s_revision;
        noteId();
    }
    // From any thread: the id in the row as it was last read or stored; -1 while there is none.
    static int64_t getKnownId() { return s_knownId; }
    static void forgetKnownId() { s_knownId = -1; }
    // Takes over the server's object of the player; the caller saves it.
    void setData(yajl_val user);
    // Where the player has already posted today.
    std::vector<int> getsnsCampaignDailyFinishedPositionIds() const;

    // What the server wants to be downloaded again.
    static bool isFullSync() { return getSelf().fullSync; }
    static bool isCharacterSync() { return getSelf().characterSync; }
    static bool isQuestSync() { return getSelf().questSync; }
    static bool isMapGameSync() { return getSelf().mapGameSync; }
    static bool isScenarioSync() { return getSelf().scenarioSync; }
    static void setFullSync(bool isOn) { save(&User::fullSync, isOn); }
    static void setCharacterSync(bool isOn) { save(&User::characterSync, isOn); }
    static void setQuestSync(bool isOn) { save(&User::questSync, isOn); }
    static void setMapGameSync(bool isOn) { save(&User::mapGameSync, isOn); }
    static void setScenarioSync(bool isOn) { save(&User::scenarioSync, isOn); }

    // The deck of each kind that is in use, counted from 1.
    static int getActiveDeckNo() { return getSelf().activeDeckNo; }
    static int getActiveMapGameDeckNo() { return getSelf().activeMapGameDeckNo; }
    static int getActiveVinclaDeckNo() { return getSelf().activeVinclaDeckNo; }
    static int getActiveMultiQuestDeckNo() { return getSelf().activeMultiQuestDeckNo; }
    static int getPAAtkActiveDeckNo() { return getSelf().paAtkActiveDeckNo; }
    static int getPADefActiveDeckNo() { return getSelf().paDefActiveDeckNo; }
    static int getPAGPActiveDeckNo() { return getSelf().paGpActiveDeckNo; }
    static int getPAARActiveDeckNo() { return getSelf().paArActiveDeckNo; }
    static void setActiveDeckNo(int no) { save(&User::activeDeckNo, no); }
    static void setActiveMapGameDeckNo(int no) { save(&User::activeMapGameDeckNo, no); }
    static void setActiveVinclaDeckNo(int no) { save(&User::activeVinclaDeckNo, no); }
    static void setActiveMultiQuestDeckNo(int no) { save(&User::activeMultiQuestDeckNo, no); }
    static void setPAAtkActiveDeckNo(int no) { save(&User::paAtkActiveDeckNo, no); }
    static void setPADefActiveDeckNo(int no) { save(&User::paDefActiveDeckNo, no); }
    static void setPAGPActiveDeckNo(int no) { save(&User::paGpActiveDeckNo, no); }
    static void setPAARActiveDeckNo(int no) { save(&User::paArActiveDeckNo, no); }

    static int getMaxDeckCost() { return getSelf().maxDeckCost; }
    static int getEventGroup() { return getSelf().eventGroup; }
    static int64_t getPrevLoginTime() { return getSelf().prevLoginTimestamp->timeStamp(); }
    static void setPrevLoginTime(int64_t time) { save(&User::prevLoginTimestamp, time); }
    static void disablePiratesDefenseBattleWinAttention() {
        save(&User::piratesDefenseBattleWinAttention, 0);
    }

private:
    // For settings that the server sends again: an error is only logged.
    static void save(auto column, const auto& value) {
        try {
            change(column, value);
        } catch (const litesql::Except& error) {
            logFailure(error);
        }
    }
    static void logFailure(const litesql::Except& error);
    void noteId() const { s_knownId = userId > 0 ? int64_t{userId} : -1; }

    static inline int s_revision = 0;
    static inline std::atomic<int64_t> s_knownId = -1;
};
