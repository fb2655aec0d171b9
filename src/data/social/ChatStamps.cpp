/*
 * Stores when each stamp was last used and lists the ids with the latest used first. Both
 * instances share this code and differ in their stored names and in where the ids come from: all
 * rows of the master data, or the stored entries themselves. For the alliance the store is thus
 * also the list of what may be used, which syncAvailable has to fill first.
 */
#include "data/social/ChatStamps.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <ranges>

#include "db/master/MstChatStamp.h"
#include "db/models/Rows.h"
#include "db/models/StoredValue.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::jsonArray;
using rizud::alt_json::jsonObject;

const ChatStamps& ChatStamps::ofBattles() {
    // These names are part of the stored data; changing one loses the times saved so far.
    static constexpr ChatStamps stamps(
        {"v1420_coop_stamp_log_id_timestamp", "stamplog", "timestamp"}, true);
    return stamps;
}

const ChatStamps& ChatStamps::ofAlliance() {
    static constexpr ChatStamps stamps(
        {"alliance_chat_use_stamp_times", "use_stamp_times", "used_at"}, false);
    return stamps;
}

std::string ChatStamps::fileOf(int id) {
    const auto stamp = findRows<masterdb9::MstChatStamp>(masterdb9::MstChatStamp::ServerId == id);
    // An id without a row gets the picture of the first stamp.
    const std::string name =
        stamp.first(&masterdb9::MstChatStamp::imageFileName, std::string("chat_stamp_001"));
    return name + ".png";
}

ChatStamps::Uses ChatStamps::uses() const {
    Uses uses;
    const JsonTree tree(StoredValue<std::string>(m_names.key, {}, Store::Main)());
    for (const yajl_val item : ServerObject(tree).items(m_names.list)) {
        const ServerObject use(item);
        uses[static_cast<int>(use.integer("id"))] = use.integer(m_names.time);
    }
    return uses;
}

std::vector<int> ChatStamps::ids() const {
    Uses uses = this->uses();
    std::vector<int> ids;
    if (m_hasAll) {
        for (const auto& stamp : findRows<masterdb9::MstChatStamp>().all()) {
            ids.push_back(stamp.serverId);
        }
    } else {
        std::ranges::copy(uses | std::views::keys, std::back_inserter(ids));
    }
    // Sorts by time of use, downwards; equal times keep their order. Ids 1, 2, 3 with times 0, 50,
    // 0 become 2, 1, 3. The lookup adds a 0 for stamps without an entry, which is why the map
    // isn't const.
    std::ranges::stable_sort(ids, std::greater(), [&uses](int id) { return uses[id]; });
    return ids;
}

void ChatStamps::store(const Uses& uses) const {
    std::vector<std::string> items;
    for (const auto& [id, time] : uses) {
        items.push_back(jsonObject({{"id", id}, {m_names.time, time}}));
    }
    StoredValue<std::string>(m_names.key, {}, Store::Main)
        .set(jsonObject({rizud::alt_json::JsonMember::json(m_names.list, jsonArray(items))}));
}

void ChatStamps::noteUse(int id) const {
    Uses uses = this->uses();
    uses[id] = Clock::wallSeconds();
    store(uses);
}

void ChatStamps::syncAvailable(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [](const JsonTree& reply) {
        // The list is built anew from the reply: known stamps keep their times, new ones start at
        // 0, and those no longer named drop out together with their times.
        Uses before = ofAlliance().uses();
        Uses uses;
        for (const int64_t id :
             rizud::alt_json::readIds(ServerObject(reply).member("chat_stamp_ids"))) {
            if (id != 0) {
                uses[static_cast<int>(id)] = before[static_cast<int>(id)];
            }
        }
        ofAlliance().store(uses);
    };
    callServer(agent, {.path = "/chat_stamps/available"}, read, std::move(done));
}
