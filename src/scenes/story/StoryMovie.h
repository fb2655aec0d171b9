#pragma once

#include <string>

#include "engine/Geometry.h"
#include "scenes/story/StoryHold.h"

namespace engine {
class Node;
}
class RZManaSprite;

// A movie over the whole stage of a story. One that can't be played has ended.
class StoryMovie {
public:
    // Adds the movie to the layer, which outlives it.
    explicit StoryMovie(engine::Node& layer) : m_layer(layer) {}

    // Larger ones than the screen are shown as large as that, others by the scale.
    void play(const std::string& file, const engine::Size& size, float scale, StoryHold hold);
    void stop();
    bool isPlaying() const { return m_movie != nullptr; }
    void update();

private:
    engine::Node& m_layer;
    // Children of the layer.
    RZManaSprite* m_movie = nullptr;
    engine::Node* m_backing = nullptr;
    StoryHold m_untilEnd;
};
