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
    // Null when it was not loaded.
    Texture* get(std::string_view name) const;

    // The cache forgets them; who holds one keeps it.
    void remove(std::string_view name);
    void remove(const Texture* texture);
    void removeAll();
    // Those that nobody else holds.
    void removeUnused();

    size_t getCount() const { return m_textures.size(); }
    size_t getByteCount() const;

private:
    Texture* enter(const std::string& name, Texture* texture);

    std::map<std::string, Ref<Texture>, std::less<>> m_textures;
};

}  // namespace engine
