#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "sample/server/Request.h"

namespace sample {

class Player;

// What answers which request.
class Requests {
public:
    using Handler = std::function<Json(Player&, const Request&)>;

    struct Entry {
        std::set<std::string> methods;
        std::vector<std::string> path;
        Handler handler;
        // It is carried out also when it repeats the last request.
        bool isForEachTime;
    };

    // As "GET,POST /fellows/*": a "*" is any one part. Where several fit, the path with fewer of
    // them wins, then what came last.
    void add(const std::string& head, Handler handler);
    // The same for what only asks by POST, or may be wanted twice in a row.
    void addForEachTime(const std::string& head, Handler handler);

    // What else a feature tells in the reply to a request that others answer.
    void addToReply(const std::string& head, std::function<void(Player&, Json& reply)> tell);

    // Nothing when nobody knows the request; else its stars are filled in.
    const Entry* find(Request& request) const;

private:
    void add(const std::string& head, Handler handler, bool isForEachTime);

    std::vector<Entry> m_entries;
};

// The parts between the slashes.
std::vector<std::string> pathParts(const std::string& path);

}  // namespace sample
