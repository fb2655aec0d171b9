#pragma once

#include <memory>
#include <vector>

#include "data/gacha/DrawWay.h"
#include "data/gacha/Drawn.h"
#include "framework/json/JsonText.h"
#include "net/http/ServerCall.h"

// How the server is asked for a draw from gachas of one type.
struct GashaKind {
    using Members = std::vector<rizud::alt_json::JsonMember>;

    // "*" stands for the gacha's id. Without the first one nothing is confirmed.
    const char* confirmPath;
    const char* executePath;
    // Says which chances the player has seen.
    bool tellsRates = true;
    bool checksWebStoreSession = true;
    Members (*getConfirmation)(const OfferedGasha& gasha, const DrawWay& way);
    Members (*getExecution)(const OfferedGasha& gasha, const DrawWay& way);
    // Draws that are left, which the price of the next one hangs on.
    void (*syncCounters)(RZHttpAgent& agent, AsyncCallback done) = nullptr;

    static const GashaKind& of(const OfferedGasha& gasha);
};

// Draws once. What comes is stored before this ends; null when nothing came, or when nobody knows:
// askServer() then fetches what the player has.
using DrawDone = std::function<void(RZHttpAgent& agent, ASYNC_RESULT result,
                                    std::shared_ptr<const Drawn> drawn)>;
void drawGasha(const OfferedGasha& gasha, const DrawWay& way, RZHttpAgent& agent, DrawDone done);
