/*
 * Each cache enters a shared list when built and leaves it when destroyed, so emptyAll() reaches
 * those still alive.
 */
#include "db/models/AccountCache.h"

#include <vector>

static std::vector<AccountCache*>& caches() {
    static std::vector<AccountCache*> caches;
    return caches;
}

AccountCache::AccountCache() {
    caches().push_back(this);
}

AccountCache::~AccountCache() {
    std::erase(caches(), this);
}

void AccountCache::emptyAll() {
    for (AccountCache* const cache : caches()) {
        cache->empty();
    }
}
