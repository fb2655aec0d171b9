#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "data/FieldLists.h"
#include "data/SessionCheck.h"
#include "data/ship/ShipReplies.h"

// A ship that gains levels for parts. It is kept from before it costs anything until the player has
// seen what it brought, so that whatever was paid for comes.
struct ShipRaise {
    std::string description;  // of what the ship can do now
    int shipIndex = 0;        // among the player's ships; all that older records know of it
    int levels = 0;
    uint64_t shipId = 0;
    int afterLevel = 0;
    int64_t transactionId = 0;
    // The server has raised it; only the film is left.
    bool isDone = true;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.description, self.shipIndex, self.levels, self.shipId,
                   self.afterLevel, self.transactionId, self.isDone);
    }

    // The raise is that of the ship that was asked for, or one from before whose reply was lost: it
    // comes first.
    using Done = std::function<void(RZHttpAgent&, ASYNC_RESULT, const ShipRaise&)>;
    static void start(uint64_t shipId, int afterLevel, int levels, RZHttpAgent& agent, Done done);
    // Asks for what was paid for, unless it is there.
    static void goOn(const ShipRaise& kept, RZHttpAgent& agent, Done done);

    // The same at the start of the game, without telling the player of faults.
    static void finish(RZHttpAgent& agent, SessionCallback done);

    static bool exists();
    static std::optional<ShipRaise> load();
    static void forget();

private:
    static void pay(const ShipRaise& kept, RZHttpAgent& agent, Done done,
                    ShipReplies::PaymentTry which);
};
