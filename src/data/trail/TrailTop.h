#pragma once

#include <optional>

#include "data/user/UserItems.h"
#include "db/models/AccountCache.h"
#include "db/models/master/trail/MstTrailEventModel.h"

// The trail event that is held, and what the player has for it: as the server told last.
class TrailTop final : AccountCache {
public:
    static constexpr int MOST_STAMINA = 9;

    static TrailTop& getInstance();

    // Failure when no event is held, too.
    void fetch(RZHttpAgent& agent, AsyncCallback done);
    // As the login tells them.
    void takeLogin(const ServerObject& user);
    // Eats meat for the trail's stamina.
    static void executeUseTrailStaminaRecoveryMeatItem(RZHttpAgent& agent,
                                                       const UserItems::Meal& meal,
                                                       AsyncCallback done);

    // The one that the server has named. Until it has, the clock says which.
    std::optional<MstTrailEventModel> findEvent() const;
    int64_t getEventId() const;

    int stamina = 0;
    int recoveredToday = 0;  // by meat
    int defeatLevel = 0;     // of the highest boss that was beaten
    bool isOnTheWay = false;

    bool canStart() const { return isOnTheWay || stamina > 0; }

private:
    void empty() override;
    void takeRecovery(const ServerObject& reply);

    int64_t m_eventId = 0;
};
