/*
 * Keeps one quantity per item id. The synchronisation gathers its pages in a separate list and
 * replaces the map at the end; set, add and update change single entries in between.
 */
#include "data/user/UserLimitBreakItemManager.h"

#include <algorithm>

#include "framework/json/ServerObject.h"
#include "net/http/PagedCall.h"

namespace {

// Overwrites the quantity of an id or adds the id; an entry without one reads as -1 and is
// skipped.
void read(std::map<int64_t, int>& quantities, yajl_val entry) {
    const ServerObject item(entry);
    if (const int64_t id = item.integer("item_id", -1); id >= 0) {
        quantities[id] = static_cast<int>(item.integer("quantity"));
    }
}

}  // namespace

UserLimitBreakItemManager& UserLimitBreakItemManager::getInstance() {
    static UserLimitBreakItemManager manager;
    return manager;
}

void UserLimitBreakItemManager::syncUserLimitBreakItemData(RZHttpAgent& agent, AsyncCallback done,
                                                           int batchTag) {
    // The pages gather here, so that m_quantities never holds half a list. Clearing it at the
    // beginning keeps entries of an earlier try out.
    const auto list = std::make_shared<std::map<int64_t, int>>();
    callPages(agent, {"/user_limit_break_items.json", "user_limit_break_items", batchTag},
              {.begin = [list] { list->clear(); },
               .add = [list](yajl_val entry) { read(*list, entry); },
               .end = [this, list](const auto&) { m_quantities = *list; }},
              std::move(done));
}

int UserLimitBreakItemManager::getLimitBreakItemQuantity(int64_t itemId) const {
    const auto found = m_quantities.find(itemId);
    return found == m_quantities.end() ? 0 : found->second;
}

void UserLimitBreakItemManager::setLimitBreakItems(int64_t itemId, int quantity) {
    // With 5 in the map, a 0 leaves 5.
    if (quantity != 0) {
        m_quantities[itemId] = std::min(quantity, MOST);
    }
}

void UserLimitBreakItemManager::addLimitBreakItems(int64_t itemId, int amount) {
    int& quantity = m_quantities[itemId];
    // The sum is made in 64 bits and then capped: 99,990 and 20 make 100,010, kept as 99,999.
    quantity = static_cast<int>(std::min<int64_t>(int64_t{quantity} + amount, MOST));
}

void UserLimitBreakItemManager::updateLimitBreakItems(yajl_val items) {
    for (const yajl_val entry : arrayItems(items)) {
        read(m_quantities, entry);
    }
}
