/*
 * Walks the tree of nodes from the running scene down and counts the sprites whose texture bears
 * the file's name; a hidden node takes its whole branch out of the count.
 */
#pragma once

#include <string>

#include "engine/Director.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "engine/TextureCache.h"

// How often the running screen shows a picture.
inline int countPictures(
    const std::string& file,
    const engine::Node* node = engine::Director::instance().getRunningScene()) {
    if (!node->isVisible()) {
        return 0;
    }
    const auto* const sprite = dynamic_cast<const engine::Sprite*>(node);
    int count = sprite && engine::TextureCache::instance().getName(sprite->getTexture()) == file;
    for (const auto& child : node->getChildren()) {
        count += countPictures(file, child);
    }
    return count;
}
