#pragma once

#include <string>
#include <vector>

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// A request whose answer is a text, and what it does to the player's figures.
struct FixedAnswer {
    // "dpoint - 1": a figure, "+", "-" or "=", and a value: another figure, a member of the
    // request ("body.nickname"), the time ("now") or a JSON value.
    struct Change {
        std::string figure;
        char operation;
        std::string value;
    };

    Json carryOut(Player& player, const Request& request) const;

    std::string head;  // as "GET,POST /fellows/*"
    std::vector<Change> changes;
    std::string reply;
};

// Those of all files in sample/server/endpoints, which say themselves how they are written.
const std::vector<FixedAnswer>& fixedAnswers();
void addFixedAnswers(World& world);

}  // namespace sample
