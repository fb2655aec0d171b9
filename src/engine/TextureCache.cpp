/*
 * Maps names to textures and holds a reference to each. Unused ones go in two steps: removeUnused
 * or removeUnusedFiles marks entries and drops those that nobody else holds, then finishRemoval
 * tries the marked ones again and clears the marks. Textures entered between the two steps are
 * unmarked and stay.
 */
#include "engine/TextureCache.h"

#include <algorithm>

#include "engine/Image.h"

namespace engine {

TextureCache& TextureCache::instance() {
    static auto& cache = *new TextureCache();
    return cache;
}

Texture* TextureCache::get(std::string_view name) const {
    const auto found = m_textures.find(name);
    // A texture without a GL name counts as missing, so add loads it again.
    return found != m_textures.end() && found->second.texture->isGood()
               ? found->second.texture.get()
               : nullptr;
}

std::string TextureCache::getName(const Texture* texture) const {
    const auto found = std::ranges::find_if(
        m_textures, [=](const auto& entry) { return entry.second.texture == texture; });
    return found == m_textures.end() ? "" : found->first;
}

Texture* TextureCache::add(const std::string& name) {
    if (Texture* known = get(name)) {
        return known;
    }
    // The source holds its own copy of the name, as it runs again after a loss of the surface.
    return enter(name, Texture::create([name](Texture& texture) {
                     // The image is gone at once: a screen loads many in a frame.
                     Image image;
                     if (!image.initWithFile(name)) {
                         return false;
                     }
                     // Spares upload the copy that it makes of an image not yet multiplied.
                     image.multiplyByAlpha();
                     return texture.upload(image);
                 }),
                 true);
}

Texture* TextureCache::add(const Image* image, const std::string& name) {
    Texture* known = get(name);
    return known ? known : enter(name, Texture::create(image), false);
}

Texture* TextureCache::enter(const std::string& name, Texture* texture, bool isFile) {
    if (texture) {
        // Replaces an entry whose texture is no longer good; emplace would keep the old one.
        m_textures.insert_or_assign(name, Entry{texture, isFile});
    }
    return texture;
}

void TextureCache::remove(std::string_view name) {
    const auto found = m_textures.find(name);
    if (found != m_textures.end()) {
        m_textures.erase(found);
    }
}

void TextureCache::remove(const Texture* texture) {
    std::erase_if(m_textures, [=](const auto& entry) { return entry.second.texture == texture; });
}

void TextureCache::removeAll() {
    m_textures.clear();
}

void TextureCache::removeUnused() {
    markAll(true);
    removeMarked();
}

void TextureCache::removeUnusedFiles() {
    m_isRemovalOpen = true;
    for (auto& [name, entry] : m_textures) {
        // Marks of an open removeUnused stay, so this call does not narrow it.
        entry.isToBeRemoved = entry.isToBeRemoved || entry.isFile;
    }
    removeMarked();
}

void TextureCache::finishRemoval() {
    if (m_isRemovalOpen) {
        removeMarked();
        markAll(false);
    }
}

void TextureCache::markAll(bool isToBeRemoved) {
    m_isRemovalOpen = isToBeRemoved;
    for (auto& [name, entry] : m_textures) {
        entry.isToBeRemoved = isToBeRemoved;
    }
}

void TextureCache::removeMarked() {
    std::erase_if(m_textures, [](const auto& entry) {
        // A count of 1 is the cache's own reference.
        return entry.second.isToBeRemoved && entry.second.texture->getReferenceCount() == 1;
    });
}

size_t TextureCache::getByteCount() const {
    size_t bytes = 0;
    for (const auto& [name, entry] : m_textures) {
        bytes += entry.texture->getByteCount();
    }
    return bytes;
}

}  // namespace engine
