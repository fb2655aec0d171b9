#pragma once

#include <string>
#include <vector>

#include "engine/Texture.h"

// The textures of sprite animations, one for each name, with the number of their users: a texture
// leaves the memory with its last user. Players don't give theirs back unless they are told to; it
// goes with the last screen that shows it.
class RZSSTextureCache {
public:
    // Each success counts one more user. Null when the picture can't be loaded.
    static engine::Texture* addImage(const std::string& name);
    static void removeTexture(const engine::Texture* texture);
    static void removeTexture(const std::string& name);
    // Whoever asks from now on gets the picture anew, however many use the old one.
    static void forgetImage(const std::string& name);
    // All are unknown from now on; pictures that nobody shows leave the memory.
    static void removeAllTextures();
};

// The textures of an animation's image files, with a gap for each that can't be loaded.
using AnimationTextures = std::vector<engine::Ref<engine::Texture>>;
AnimationTextures loadAnimationTextures(const std::vector<std::string>& names);
void releaseAnimationTextures(const AnimationTextures& textures);

// Textures that a screen loads ahead of their use.
class MemoryRegistTextures {
public:
    MemoryRegistTextures() = default;
    ~MemoryRegistTextures() { clear(); }
    MemoryRegistTextures(const MemoryRegistTextures&) = delete;
    MemoryRegistTextures& operator=(const MemoryRegistTextures&) = delete;

    // Releases those of an earlier call.
    void load(const std::vector<std::string>& names);
    void clear();

private:
    AnimationTextures m_textures;
};
