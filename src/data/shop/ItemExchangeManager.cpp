/*
 * Holds the featured items of the exchange, how often prizes can still be bought, and the treasure
 * tickets, in one instance shared by the game. setFeaturedItemIfNeeded has to run before the
 * featured items are asked for, since the getters only read the list it loaded. The remaining
 * counts come from replies and are looked up by the prize's id.
 */
#include "data/shop/ItemExchangeManager.h"

#include <algorithm>
#include <random>

#include "data/user/Login.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/ServerObject.h"

using Item = MstPrizeExchangeInformationModel;

namespace {

// A game day begins at four; the items change then and at noon.
int64_t lastChange(int64_t now) {
    constexpr int64_t kToNoon = 8 * 60 * 60;
    const int64_t morning = UtilityForDateTime::getGameDayStart(now);
    // At 13:00 this gives noon of the same day and at 10:00 four in the morning. At 03:00 the game
    // day is still that of yesterday, so it gives yesterday's noon.
    return now >= morning + kToNoon ? morning + kToNoon : morning;
}

}  // namespace

ItemExchangeManager& ItemExchangeManager::getInstance() {
    static ItemExchangeManager instance;
    return instance;
}

void ItemExchangeManager::empty() {
    m_featured.clear();
    m_remaining.clear();
    currentTreasureTicket = 0;
}

void ItemExchangeManager::setFeaturedItemIfNeeded() {
    const int64_t now = Login::getServerTime();
    // Loads again if the list is empty, if a change came after the last load, or if the time now
    // lies before that load, which would otherwise keep the old list for too long.
    if (m_featured.empty() || m_featuredSince < lastChange(now) || now < m_featuredSince) {
        m_featuredSince = now;
        m_featured = Item::getFeaturedItems(now);
    }
}

// The pointer leads into m_featured and is valid only until the list is loaded again or emptied.
// It is null when the list is empty.
const Item* ItemExchangeManager::getFeaturedItem() const {
    if (m_featured.empty()) {
        return nullptr;
    }
    const auto recommended =
        std::ranges::find(m_featured, getRecommendedItemId(),
                          [](const Item& item) { return item.prizeExchangeId.value(); });
    if (recommended != m_featured.end()) {
        return &*recommended;
    }
    static std::minstd_rand random{std::random_device()()};
    // Reached when no item is highly recommended. The draw is made anew on each call, so two calls
    // can return different items.
    return &m_featured[std::uniform_int_distribution<size_t>(0, m_featured.size() - 1)(random)];
}

int ItemExchangeManager::getRecommendedItemId() const {
    const auto recommended = std::ranges::find_if(
        m_featured, [](const Item& item) { return item.highlyRecommended.value(); });
    return recommended == m_featured.end() ? -1 : recommended->prizeExchangeId.value();
}

bool ItemExchangeManager::isFeaturedItem(int prizeExchangeId) const {
    return std::ranges::any_of(m_featured, [prizeExchangeId](const Item& item) {
        return item.prizeExchangeId == prizeExchangeId;
    });
}

// An empty list gives -1, which is below any real start.
int64_t ItemExchangeManager::getLastStartedFeaturedItemTime() const {
    int64_t last = -1;
    for (const Item& item : m_featured) {
        last = std::max(last, item.startAt->timeStamp());
    }
    return last;
}

void ItemExchangeManager::setExchangedItemRemainCount(yajl_val counts) {
    // The new counts replace the old ones as a whole, so a prize that the reply leaves out becomes
    // unknown again.
    m_remaining.clear();
    for (const yajl_val entry : arrayItems(counts)) {
        const ServerObject item(entry);
        const int64_t id = item.integer("prize_exchange_id", -1);
        const int64_t count = item.integer("remain_count", -1);
        // An entry without an id or a count reads as -1 and is skipped; a count of 0 is kept, as
        // it means that nothing is left.
        if (id >= 0 && count >= 0) {
            setExchangedItemRemainCount(static_cast<int>(id), static_cast<int>(count));
        }
    }
}

void ItemExchangeManager::setExchangedItemRemainCount(int prizeExchangeId, int count) {
    m_remaining[prizeExchangeId] = count;
}

int ItemExchangeManager::getExchangedItemRemainCount(int prizeExchangeId) const {
    const auto found = m_remaining.find(prizeExchangeId);
    // -1 means unknown and not sold out; getRemaining then falls back on the limit of the offer.
    return found == m_remaining.end() ? -1 : found->second;
}
