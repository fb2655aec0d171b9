/*
 * Puts a sieve before the archive pool that answers chosen names with a failure and hands the
 * others on. The constructor installs it and sets the rule; the destructor only clears the rule,
 * so the sieve stays and goes on noting what is found. There is one rule for all objects: a second
 * object replaces the first one's, and the end of either lifts it.
 */
#include "tests/kit/WithheldFile.h"

#include <mutex>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/core/LTStorage.h"

using lussetBase::util::GlobalNtyPool;

namespace {

// Stands before the pool of archives, from then on.
struct Sieve : lussetBase::ArchiveLookup {
    int32_t createLocalCache(const std::string& name, std::string& path) override {
        return passes(name) ? GlobalNtyPool::createLocalCache(name, &path) : LT_FAILURE;
    }
    int32_t openEntry(const std::string& name,
                      std::unique_ptr<lussetBase::IO::Stream>& stream) override {
        return passes(name) ? GlobalNtyPool::getStream(name, &stream) : LT_FAILURE;
    }
    bool contains(const std::string& name) override {
        return passes(name) && GlobalNtyPool::isContainsName(name);
    }

    bool passes(const std::string& name) {
        // The lock covers the rule and the set together. The rule is called while it is held, so
        // it must not call found().
        const std::lock_guard lock(mutex);
        // An empty function counts as false, so without a rule nothing is withheld.
        const bool isWithheld = withheld && withheld(name);
        if (!isWithheld && GlobalNtyPool::isContainsName(name)) {
            found.insert(name);
        }
        return !isWithheld;
    }

    std::mutex mutex;
    WithheldFile::IsMeant withheld;
    std::set<std::string> found;
} g_sieve;

void withhold(WithheldFile::IsMeant isMeant) {
    {
        const std::lock_guard lock(g_sieve.mutex);
        g_sieve.withheld = std::move(isMeant);
    }
    // Forgetting comes after the new rule is set, so that a fresh lookup already meets it.
    lussetBase::LTStorage::forgetAll();
}

}  // namespace

WithheldFile::WithheldFile(const std::string& name)
    : WithheldFile([name](const std::string& other) { return other == name; }) {}

WithheldFile::WithheldFile(IsMeant isMeant) {
    lussetBase::LTStorage::setArchiveLookup(&g_sieve);
    withhold(std::move(isMeant));
}

WithheldFile::~WithheldFile() {
    withhold({});
}

std::set<std::string> WithheldFile::found() {
    const std::lock_guard lock(g_sieve.mutex);
    return g_sieve.found;
}
