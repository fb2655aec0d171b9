/*
 * Reads endpoints from a text file and tells whether a request fits one. A line that starts at the
 * margin opens an endpoint, and the indented lines below it add to the latest one, either to its
 * reply or to its changes. matches() compares an address piece by piece with the path split by the
 * same segments().
 */
#include "sample/server/Endpoints.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

// The leading slash yields an empty first piece: "/fellows/3" becomes "", "fellows" and "3". A
// slash at the end adds none.
std::vector<std::string> segments(const std::string& path) {
    std::vector<std::string> result;
    std::istringstream stream(path);
    for (std::string segment; std::getline(stream, segment, '/');) {
        result.push_back(segment);
    }
    return result;
}

Endpoint readHead(const std::string& line) {
    std::istringstream stream(line);
    Endpoint endpoint;
    std::string path;
    stream >> endpoint.methods >> path;
    endpoint.path = segments(path);
    std::getline(stream >> std::ws, endpoint.reply);
    return endpoint;
}

}  // namespace

bool Endpoint::matches(const std::string& method, const std::string& address) const {
    const auto isSame = [](const std::string& own, const std::string& other) {
        return own == other || own == "*";
    };
    const std::vector<std::string> other = segments(address);
    // The commas make whole words of the methods, so that part of a name does not fit. Both ends
    // are given to std::equal, so the number of pieces must agree too, and "*" stands for exactly
    // one.
    return ("," + methods + ",").find("," + method + ",") != std::string::npos &&
           std::equal(path.begin(), path.end(), other.begin(), other.end(), isSame);
}

std::vector<Endpoint> readEndpoints(const std::string& file) {
    std::vector<Endpoint> endpoints;
    std::ifstream stream(file);
    if (!stream) {
        throw std::runtime_error("no endpoints: " + file);
    }
    for (std::string line; std::getline(stream, line);) {
        const size_t text = line.find_first_not_of(' ');
        if (text == std::string::npos || line[text] == '#') {
            continue;
        }
        if (text == 0) {
            endpoints.push_back(readHead(line));
        } else if (Endpoint& last = endpoints.back(); std::string("{\"}]").find(line[text]) < 4) {
            last.reply += line.substr(text);
        } else {
            std::istringstream words(line);
            Endpoint::Change change;
            words >> change.member >> change.operation >> change.value;
            last.changes.push_back(change);
        }
    }
    return endpoints;
}
