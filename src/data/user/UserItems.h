#pragma once

#include <cstdint>
#include <map>

#include "net/http/ServerCall.h"

class ServerObject;

// How many items the player has: meat that restores stamina, and a few others. Known from the
// synchronisation at the start on.
class UserItems {
public:
    void syncUserStaminaRecoveryMeatItems(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);

    int getUserStaminaRecoveryMeatItem(int64_t itemId) const;
    void setUserStaminaRecoveryMeatItem(int64_t itemId, int count);
    void addUserStaminaRecoveryMeatItem(int64_t itemId, int count);
    // Of the meat that restores this share of the maximum stamina.
    int getUserStaminaRecoveryMeatItemByRate(float rate) const;

    int getUserItemQuantity(int64_t itemId) const;
    void setUserItemQuantity(int64_t itemId, int count);

    // Eats so many of each; the counts here change with the next synchronisation.
    using Meal = std::map<int64_t, int>;
    static void executeUseUserStaminaRecoveryMeatItem(RZHttpAgent& agent, const Meal& meal,
                                                      AsyncCallback done);
    // Which stamina the meat goes to: the request for that, and what to read from its reply.
    struct Table {
        const char* path;
        void (*read)(const ServerObject& reply);
        // Asks the server what it gave, when the reply was lost.
        void (*ask)(RZHttpAgent& agent, AsyncCallback done);
    };
    static void eat(RZHttpAgent& agent, const Table& table, const Meal& meal, AsyncCallback done);

protected:
    void forget();

private:
    std::map<int64_t, int> m_meat;
    std::map<int64_t, int> m_others;
};
