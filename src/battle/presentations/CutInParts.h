#pragma once

#include <vector>

#include "battle/presentations/CutInLook.h"
#include "engine/ColorLayer.h"

namespace Quest {

// All that a cut-in shows besides its animation. It lies in that and follows it.
class CutInParts {
public:
    CutInParts(RZSSPlayer& animation, const CutInLook& look);

    // Once for each tick, after the animation has moved.
    void tick();
    // Whether the animation has ended, or whatever the cut-in ends with instead.
    bool isOver() const;
    void skipToEnd();
    // The animation, and all that goes with it.
    void skip(int frames);
    // A layer has come to where the music gets loud again.
    bool hasReachedMusic() const;

private:
    // The frames between which something is seen.
    struct Span {
        int first = 0;
        int end = 0;
        bool holds(int frame) const { return frame >= first && frame < end; }
    };
    struct Layer {
        RZSSPlayer* player;
        Span span;
        int restsFrom;
        bool isLast;
        bool isGuide;
        // -1: never.
        int musicFrame;
    };
    struct Follower {
        engine::Node* node;
        const RZSSPlayer* guide;
        CutInPath path;
        Span span;
        // What it is turned by itself.
        float angle;
    };

    Span spanOf(const std::string& from, const std::string& until, int lead = 0,
                int untilLead = 0) const;
    void add(const CutInLayer& layer, const std::string& musicMark);
    void add(const CutInPicture& picture);
    void add(const CutInWords& words);
    void follow(engine::Node* node, int depth, const CutInPath& path, float angle = 0);
    void place(const Follower& follower) const;

    RZSSPlayer& m_animation;
    // All are the animation's children.
    engine::ColorLayer* m_darkness = nullptr;
    std::vector<Layer> m_layers;
    std::vector<Follower> m_followers;
};

}  // namespace Quest
