/*
 * Finds or makes the coverage texture for a text in a given style. A map leads from text and style
 * to the living texture; it holds plain pointers, so a texture enters itself in init and takes
 * itself out when it ends.
 */
#include "engine/TextTexture.h"

#include <map>

#include "engine/Font.h"
#include "engine/Texture.h"
#include "framework/core/LTFontLoader.h"

namespace engine {
namespace {

using Key = std::pair<std::string, TextStyle>;

class SharedTexture;

// Whoever shows them keeps them alive.
std::map<Key, SharedTexture*>& known() {
    static auto& textures = *new std::map<Key, SharedTexture*>();
    return textures;
}

class SharedTexture : public Texture {
public:
    ~SharedTexture() override { known().erase(m_place); }

    bool init(const Key& key) {
        m_place = known().emplace(key, this).first;
        // An iterator of a std::map stays valid while other entries come and go, so the source can
        // read text and style from the key whenever the picture is drawn anew.
        return Texture::init([place = m_place](Texture& texture) {
            const TextPicture picture = drawText(place->first.first, place->first.second);
            return texture.uploadCoverage(picture.width, picture.height, picture.coverage.data());
        });
    }

private:
    std::map<Key, SharedTexture*>::iterator m_place;
};

}  // namespace

Texture* textTexture(const std::string& text, const TextStyle& style) {
    Key key{text, style};
    // The face behind a name may come later than its first texts.
    const std::string file = lussetBase::LTFontLoader::getImp()->getTypeface(style.face);
    if (!file.empty()) {
        key.second.face = file;
    }
    const auto found = known().find(key);
    return found != known().end() ? found->second : make<SharedTexture>(key);
}

}  // namespace engine
