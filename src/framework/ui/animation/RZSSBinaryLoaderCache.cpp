/*
 * Keeps animation files in a map by name, each with a count of its users and, on request, its
 * textures. loadFile reads a file when its name is new and otherwise just counts; releaseFile
 * counts down and erases at zero, unless the delay mode leaves the entry for a later sweep.
 * MemoryRegistSSD notes the names that it counted, so that clear gives back just those.
 */
#include "framework/ui/animation/RZSSBinaryLoaderCache.h"

#include <map>

#include "engine/Texture.h"
#include "framework/ui/animation/LTSSBinaryLoader.h"
#include "framework/ui/animation/RZSSTextureCache.h"

namespace {

struct LoaderEntry {
    std::shared_ptr<const LTSSBinaryLoader> file;
    int users = 0;
    AnimationTextures textures;
};
using LoaderEntries = std::map<std::string, LoaderEntry>;

// Outlives every player.
LoaderEntries& loaderEntries() {
    static auto& loaderEntries = *new LoaderEntries();
    return loaderEntries;
}
bool g_isDelayed = false;

// The textures are counted in RZSSTextureCache, so they are given back before the entry goes.
LoaderEntries::iterator erase(LoaderEntries::iterator entry) {
    releaseAnimationTextures(entry->second.textures);
    return loaderEntries().erase(entry);
}

}  // namespace

bool RZSSBinaryLoaderCache::loadFile(const std::string& name, bool withTextures) {
    auto entry = loaderEntries().find(name);
    if (entry == loaderEntries().end()) {
        const auto file = LTSSBinaryLoader::loadFromFile(name);
        if (!file) {
            return false;
        }
        entry = loaderEntries().emplace(name, LoaderEntry{file}).first;
        // withTextures matters for a new entry; one that is already here keeps what it was first
        // loaded with.
        if (withTextures) {
            entry->second.textures = loadAnimationTextures(file->getImageFiles());
        }
    }
    ++entry->second.users;
    return true;
}

void RZSSBinaryLoaderCache::releaseFile(const std::string& name) {
    const auto entry = loaderEntries().find(name);
    // In delay mode entries stay at zero. A further release must not take the count below it, or
    // the sweep for zero would pass the entry by.
    if (entry != loaderEntries().end() && entry->second.users > 0 && --entry->second.users == 0 &&
        !g_isDelayed) {
        erase(entry);
    }
}

bool RZSSBinaryLoaderCache::isLoaded(const std::string& name) {
    return loaderEntries().contains(name);
}

void RZSSBinaryLoaderCache::setDelayReleaseMode(bool isOn) {
    g_isDelayed = isOn;
    // Turning the mode on skips the loop; turning it off sweeps out the entries without users.
    for (auto entry = loaderEntries().begin(); !isOn && entry != loaderEntries().end();) {
        entry = entry->second.users == 0 ? erase(entry) : std::next(entry);
    }
}

void MemoryRegistSSD::load(const std::vector<std::string>& names, bool withTextures) {
    for (const std::string& name : names) {
        if (RZSSBinaryLoaderCache::loadFile(name, withTextures)) {
            // A name listed twice counts twice and is noted twice, so clear balances it.
            m_names.push_back(name);
        }
    }
}

void MemoryRegistSSD::clear() {
    for (const std::string& name : m_names) {
        RZSSBinaryLoaderCache::releaseFile(name);
    }
    m_names.clear();
}
