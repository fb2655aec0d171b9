#pragma once

#include <functional>
#include <optional>

#include "battle/presentations/CutInParts.h"
#include "engine/Node.h"

// Somebody's face and words cross the screen.
class BoardSpeech : public engine::Node {
public:
    // Added to the parent, and gone at its end.
    static void play(engine::Node* parent, int64_t characterId, const std::string& words,
                     const std::function<void()>& done);
    bool init(int64_t characterId, const std::string& words, const std::function<void()>& done);
    using Node::init;

    void update(float dt) override;

private:
    std::optional<Quest::CutInParts> m_parts;
};
