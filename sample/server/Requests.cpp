#include "sample/server/Requests.h"

#include <algorithm>
#include <sstream>

namespace sample {

int64_t Request::id(size_t star) const {
    // A star that isn't there gives 0, and so does one that doesn't begin with a number.
    return star < stars.size() ? std::strtoll(stars[star].c_str(), nullptr, 10) : 0;
}

int64_t Request::number(const std::string& name, int64_t fallback) const {
    // The body goes before the query: a member that is neither number nor text gives the fallback,
    // even if the query has that name.
    if (const auto member = body.find(name); member != body.end()) {
        if (member->is_number()) {
            return member->get<int64_t>();
        }
        return member->is_string() ? std::atoll(member->get<std::string>().c_str()) : fallback;
    }
    // The "&" in front lets the first name match like the others and keeps "count" from matching
    // "discount". In "page=2&count=15" it is found at 7, and 7 + 5 + 1 = 13 is where 15 begins in
    // the query itself.
    const size_t at = ("&" + query).find("&" + name + "=");
    return at == std::string::npos ? fallback : std::atoll(&query[at + name.size() + 1]);
}

// "/fellows/7" gives an empty part, "fellows" and "7". A slash at the end adds no part.
std::vector<std::string> pathParts(const std::string& path) {
    std::vector<std::string> parts;
    std::istringstream stream(path);
    for (std::string part; std::getline(stream, part, '/');) {
        parts.push_back(part);
    }
    return parts;
}

void Requests::add(const std::string& head, Handler handler) {
    // "GET,POST /x" doesn't start this way, so it isn't carried out for each repeat.
    add(head, std::move(handler), head.starts_with("GET "));
}

void Requests::addForEachTime(const std::string& head, Handler handler) {
    add(head, std::move(handler), true);
}

void Requests::add(const std::string& head, Handler handler, bool isForEachTime) {
    const size_t space = head.find(' ');
    Entry entry{{}, pathParts(head.substr(space + 1)), std::move(handler), isForEachTime};
    std::istringstream methods(head.substr(0, space));
    for (std::string method; std::getline(methods, method, ',');) {
        entry.methods.insert(method);
    }
    m_entries.push_back(std::move(entry));
}

void Requests::addToReply(const std::string& head, std::function<void(Player&, Json&)> tell) {
    const size_t space = head.find(' ');
    Request request{head.substr(0, space), head.substr(space + 1)};
    // The request must have its handler by now, or nothing is added. The head has to name a single
    // method, as it is looked up like a request.
    const Entry* const entry = find(request);
    if (!entry) {
        return;
    }
    // The old handler is copied, since adding an entry may move the others. The new entry has as
    // many stars and comes later, so it wins.
    addForEachTime(head, [answer = entry->handler, tell = std::move(tell)](Player& player,
                                                                           const Request& asked) {
        Json reply = answer(player, asked);
        tell(player, reply);
        return reply;
    });
}

const Requests::Entry* Requests::find(Request& request) const {
    const std::vector<std::string> parts = pathParts(request.path);
    const auto isSame = [](const std::string& own, const std::string& other) {
        return own == "*" || own == other;
    };
    const Entry* best = nullptr;
    ptrdiff_t fewest = 0;
    for (const Entry& entry : m_entries) {
        if (entry.methods.contains(request.method) &&
            std::ranges::equal(entry.path, parts, isSame)) {
            const ptrdiff_t stars = std::ranges::count(entry.path, "*");
            if (!best || stars <= fewest) {
                best = &entry;
                fewest = stars;
            }
        }
    }
    request.stars.clear();
    for (size_t i = 0; best && i < parts.size(); ++i) {
        if (best->path[i] == "*") {
            request.stars.push_back(parts[i]);
        }
    }
    return best;
}

}  // namespace sample
