#pragma once

#include <algorithm>
#include <vector>

#include "db/models/master/event/Season.h"
#include "framework/json/JsonText.h"

// The events of one kind that the server lets the player see, in its order.
template <class Model>
class DisplayableEvents {
public:
    void setIds(yajl_val ids) { setIds(rizud::alt_json::readIds(ids)); }
    void setIds(std::vector<int64_t> ids) { m_ids = std::move(ids); }
    const std::vector<int64_t>& getIds() const { return m_ids; }
    void clear() { m_ids.clear(); }

    // On display and begun.
    std::optional<Model> current() const { return last(true); }
    // On display and still to come.
    std::optional<Model> next() const { return last(false); }

private:
    std::optional<Model> last(bool hasBegun) const {
        const int64_t now = Clock::wallSeconds();
        std::optional<Model> found;
        for (const int64_t id : m_ids) {
            const auto& events = masterTable<Model>().all();
            const auto event = std::ranges::find_if(
                events, [&](const Model& row) { return row.serverId.value() == id; });
            if (event != events.end() && (event->startAt->timeStamp() <= now) == hasBegun &&
                isOpen(now, event->displayStartAt, event->displayEndAt)) {
                found = *event;
            }
        }
        return found;
    }

    std::vector<int64_t> m_ids;
};
