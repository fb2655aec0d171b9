#pragma once

#include <string>
#include <vector>

// A request that the server knows: what it does to the player and what it answers.
struct Endpoint {
    // "dpoint - 1": a member of the player's user object, "+", "-" or "=", and a value: another
    // member, one of the request ("body.nickname"), the time ("now") or a JSON value.
    struct Change {
        std::string member;
        char operation;
        std::string value;
    };

    bool matches(const std::string& method, const std::string& path) const;

    std::string methods;  // as "GET" or "GET,POST"
    std::vector<std::string> path;
    std::vector<Change> changes;
    std::string reply;
};

// The text file says itself how it is written.
std::vector<Endpoint> readEndpoints(const std::string& file);
