/*
 * Counts the users of each texture by picture name, on top of the engine's own cache. addImage
 * finds or makes an entry and counts one more; both forms of removeTexture lead to release, which
 * at zero takes the texture out of the engine's cache as well. An entry holds its texture weakly,
 * so addImage has to check that it is still there.
 */
#include "framework/ui/animation/RZSSTextureCache.h"

#include <map>

#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "framework/core/WeakPointer.h"

using engine::Texture;

namespace {

struct Entry {
    // Its users hold it, and the engine's cache until the screen ends.
    WeakPointer<Texture> texture;
    int users = 0;
};
using Entries = std::map<std::string, Entry>;

Entries& entries() {
    // Outlives every player.
    static auto& entries = *new Entries();
    return entries;
}

void release(Entries::iterator entry) {
    // Without an entry, as after forgetImage, a release has no effect.
    if (entry != entries().end() && --entry->second.users == 0) {
        // The texture is read from the entry, so this comes before the erase.
        engine::TextureCache::instance().remove(entry->second.texture.get());
        entries().erase(entry);
    }
}

}  // namespace

Texture* RZSSTextureCache::addImage(const std::string& name) {
    if (name.empty()) {
        return nullptr;
    }
    auto entry = entries().find(name);
    // The picture may have gone while its entry stayed, or be no longer good. The count then
    // starts again from zero.
    if (entry != entries().end() && (!entry->second.texture || !entry->second.texture->isGood())) {
        entries().erase(entry);
        entry = entries().end();
    }
    if (entry == entries().end()) {
        Texture* texture = engine::TextureCache::instance().add(name);
        // A failed load leaves no entry and counts no user, so there is nothing to release for it.
        if (!texture) {
            return nullptr;
        }
        entry = entries().emplace(name, Entry{texture}).first;
    }
    ++entry->second.users;
    return entry->second.texture.get();
}

void RZSSTextureCache::removeTexture(const Texture* texture) {
    release(std::find_if(entries().begin(), entries().end(), [texture](const auto& entry) {
        return entry.second.texture.get() == texture;
    }));
}

void RZSSTextureCache::removeTexture(const std::string& name) {
    release(entries().find(name));
}

void RZSSTextureCache::forgetImage(const std::string& name) {
    entries().erase(name);
    engine::TextureCache::instance().remove(name);
}

void RZSSTextureCache::removeAllTextures() {
    // The counts go too: the next addImage of a name starts at one.
    entries().clear();
    engine::TextureCache::instance().removeUnused();
}

AnimationTextures loadAnimationTextures(const std::vector<std::string>& names) {
    AnimationTextures textures;
    for (const std::string& name : names) {
        // A null keeps its place, so that a texture has the same index as its name.
        textures.emplace_back(RZSSTextureCache::addImage(name));
    }
    return textures;
}

void releaseAnimationTextures(const AnimationTextures& textures) {
    for (const Texture* texture : textures) {
        if (texture) {
            RZSSTextureCache::removeTexture(texture);
        }
    }
}

void MemoryRegistTextures::load(const std::vector<std::string>& names) {
    // The old textures go first, so a picture in both lists that has no other user is given up and
    // then asked for again.
    clear();
    m_textures = loadAnimationTextures(names);
}

void MemoryRegistTextures::clear() {
    // The references in m_textures keep the textures alive while release looks them up by pointer;
    // the list may be emptied only afterwards.
    releaseAnimationTextures(m_textures);
    m_textures.clear();
}
