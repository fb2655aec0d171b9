/*
 * Keeps one quantity per item id: a full synchronisation rebuilds the map, and the other methods
 * change single entries in between. An id without an entry counts as 0.
 */
#include "data/user/UserEffectPencilItemManager.h"

#include <algorithm>

#include "framework/json/ServerObject.h"

UserEffectPencilItemManager& UserEffectPencilItemManager::getInstance() {
    static UserEffectPencilItemManager instance;
    return instance;
}

void UserEffectPencilItemManager::syncUserEffectPencilItemData(RZHttpAgent& agent,
                                                               AsyncCallback done, int batchTag) {
    const auto read = [this](yajl_val reply) {
        // Emptied here and not before the call, so that the old counts stay readable while the
        // request is under way. Kinds missing from the reply are dropped.
        empty();
        updateEffectPencilItems(ServerObject(reply).member("user_effect_pencil_items"));
    };
    callServer(agent, {.path = "/user_items/effect_pencils", .batchTag = batchTag}, read,
               std::move(done));
}

void UserEffectPencilItemManager::updateEffectPencilItems(yajl_val items) {
    for (const yajl_val entry : arrayItems(items)) {
        const ServerObject item(entry);
        // An entry without an id reads as -1 and is skipped; 0 is a valid id.
        if (const int64_t itemId = item.integer("item_id", -1); itemId >= 0) {
            m_items[itemId] = static_cast<int>(item.integer("quantity"));
        }
    }
}

int UserEffectPencilItemManager::getEffectPencilItemQuantity(int64_t itemId) const {
    const auto found = m_items.find(itemId);
    return found == m_items.end() ? 0 : found->second;
}

void UserEffectPencilItemManager::setEffectPencilItems(int64_t itemId, int64_t quantity) {
    m_items[itemId] = static_cast<int>(std::min<int64_t>(quantity, MOST));
}

void UserEffectPencilItemManager::addEffectPencilItems(int64_t itemId, int amount) {
    // Added in 64 bits, so the sum can't overflow before the cap: 990 and 20 make 1010, kept as
    // 999.
    setEffectPencilItems(itemId, int64_t{getEffectPencilItemQuantity(itemId)} + amount);
}
