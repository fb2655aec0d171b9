#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

class LTSSPlayer;

// Where a speech balloon's picture leaves room for its text, in points from its lower left; by the
// file name without extension.
std::optional<engine::Rect> findMessageRect(std::string_view picture);

// The room for a message in each picture of an animation, in the space of the screen.
class RZSSMsgRectList {
public:
    // A picture of the animation and the one that was loaded for it.
    void add(std::string_view original, std::string_view changed);
    void eraseFront();
    void clear() { m_entries.clear(); }
    // Empty without an entry.
    engine::Rect front() const;
    void update(const LTSSPlayer& player);

private:
    struct Entry {
        std::string original;
        std::string changed;
        engine::Rect rect;
    };

    std::vector<Entry> m_entries;
};
