#pragma once

#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

namespace sample {

using Json = nlohmann::json;

// What a phone asks.
struct Request {
    // The number that stands for a "*" of the path, the first one unless told otherwise.
    int64_t id(size_t star = 0) const;
    // A number of the body or of the query.
    int64_t number(const std::string& name, int64_t fallback = 0) const;

    std::string method;
    std::string path;   // without the query
    std::string query;  // as "page=1&name=x"
    Json body = Json::object();
    std::string server;              // the address that was asked
    std::vector<std::string> stars;  // what stands for each "*"
};

// Thrown by pages of the phone's browser, which lead back into the game.
struct Redirection {
    std::string address;
};

// Thrown by whoever can't grant a request, before anything has changed.
struct Refusal {
    int status = 400;
    std::string message;
    // By which the game tells reasons apart where it has to.
    int code = 0;
};

}  // namespace sample
