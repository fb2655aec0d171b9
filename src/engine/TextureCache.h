#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/Texture.h"

namespace engine {

class Image;

// One texture for each file name.
class TextureCache {
public:
    static TextureCache& instance();

    // Loads the picture when it isn't there; null when that fails.
    Texture* add(const std::string& name);
    // Enters a decoded picture, unless there is one of that name.
    Texture* add(const Image* image, const std::string& name);
    // Null when it was not loaded, or was lost for good.
    Texture* get(std::string_view name) const;
    // Empty for a texture that isn't in here.
    std::string getName(const Texture* texture) const;

    // The cache forgets them; who holds one keeps it.
    void remove(std::string_view name);
    void remove(const Texture* texture);
    void removeAll();
    // Those that nobody else holds. Nodes that were taken off in this frame still hold theirs, so
    // the director calls for the rest when they have gone.
    void removeUnused();
    // Only those that can be loaded again from their files.
    void removeUnusedFiles();
    void finishRemoval();

    size_t getCount() const { return m_textures.size(); }
    size_t getByteCount() const;

private:
    struct Entry {
        Ref<Texture> texture;
        bool isFile = false;
        bool isToBeRemoved = false;
    };

    Texture* enter(const std::string& name, Texture* texture, bool isFile);
    void markAll(bool isToBeRemoved);
    void removeMarked();

    std::map<std::string, Entry, std::less<>> m_textures;
    bool m_isRemovalOpen = false;
};

}  // namespace engine
