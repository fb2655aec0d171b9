#pragma once

#include <functional>
#include <vector>

#include "data/boardgame/BoardCards.h"
#include "engine/Node.h"

class RZSSPlayer;

// A card fires at bosses from afar: each is seen, whether he falls or not.
class BoardArtillery : public engine::Node {
public:
    struct Target {
        int64_t characterId = 0;
        bool isBeaten = false;
    };
    // Added by the caller, and gone at its end.
    static BoardArtillery* create(const CardNumbers& card, const std::vector<Target>& targets,
                                  std::function<void()> done);
    bool init(const CardNumbers& card, const std::vector<Target>& targets,
              std::function<void()> done);
    using Node::init;

private:
    void addTarget(const Target& target);
    void showNext();

    std::vector<RZSSPlayer*> m_waiting;  // children
};
