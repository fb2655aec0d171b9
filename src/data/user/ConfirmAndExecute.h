#pragma once

#include <vector>

#include "framework/json/JsonText.h"
#include "net/http/ServerCall.h"

// Something that is bought in two steps: the server confirms it and gives it a transaction id, by
// which it takes the price once, however often it is asked.
struct Purchase {
    ServerCall confirm;
    // Its body is filled in when the server has confirmed.
    ServerCall execute;
    // What that body says besides the transaction id.
    std::vector<rizud::alt_json::JsonMember> members = {};
    // A reply without this member counts as lost.
    const char* needed = nullptr;
    // Takes over what the reply brings besides the player's figures, which are stored first.
    std::function<void(const JsonTree& reply)> read = {};
    // A lost reply leaves open which ones the player has.
    bool bringsCharacters = false;
    // The server confirms one of several types, which goes along.
    bool tellsType = false;
};

// A second request without an answer is repeated. When its answer can't be read it counts as
// failed, though the price may be paid: askServer() then fetches the player before it goes on, and
// his figures tell.
void confirmAndExecute(RZHttpAgent& agent, Purchase purchase, AsyncCallback done);
