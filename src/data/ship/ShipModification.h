#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "data/FieldLists.h"
#include "data/ship/ShipData.h"
#include "net/http/ServerCall.h"

// A ship at its highest level that is modified: the server offers results, of which the player
// takes one or none. It is kept from before it costs anything until that choice is taken.
struct ShipModification {
    struct Result {
        ShipData::Modification status[ShipData::STATUS_COUNT];

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            for (auto& each : self.status) {
                field(each);
            }
        }

        int getLowestRank() const;
        // From 1 to 4, by all ranks.
        int getQuality() const;
    };

    enum CHOICE : int { CHOICE_OPEN = -2, CHOICE_NONE = -1 };

    uint64_t shipId = 0;
    bool isFree = false;
    uint64_t transactionId = 0;
    std::vector<Result> results;
    // One of the results, once it was sent.
    int choice = CHOICE_OPEN;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.shipId, self.isFree, self.transactionId, self.results, self.choice);
    }

    bool hasHighRankResult() const;
    // Which film shows the results.
    int getFilmNumber() const;

    // Brings the results; of an open one from before if there is any. Nothing is left to be chosen
    // when its choice was sent already.
    using Done = std::function<void(RZHttpAgent&, ASYNC_RESULT, const ShipModification&)>;
    static void start(uint64_t shipId, bool isFree, RZHttpAgent& agent, Done done);
    static void goOn(const ShipModification& kept, RZHttpAgent& agent, Done done);
    // One of the results of the open one, or CHOICE_NONE.
    static void choose(int choice, RZHttpAgent& agent, AsyncCallback done);
    // Sends a choice again whose reply was lost, without telling the player of faults.
    static void finishChoice(RZHttpAgent& agent, AsyncCallback done);

    // Whether the next one costs nothing.
    using FreeCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, bool isFree)>;
    static void askForFree(RZHttpAgent& agent, FreeCallback done);

    static bool exists();
    static std::optional<ShipModification> load();
    static void forget();
};
