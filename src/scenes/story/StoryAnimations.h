#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/Color.h"
#include "engine/Geometry.h"
#include "scenes/story/StoryHold.h"
#include "ui/animation/RZSSPlayer.h"

// Up to ten animations on the stage of a story. One that is missing has ended.
class StoryAnimations {
public:
    struct Look {
        engine::Point position;
        int scaleXPercent = 100;
        int scaleYPercent = 100;
        bool isFlipped = false;
        bool isEndless = false;
        // Its last frame stays.
        bool isKept = false;
    };

    // Adds its players to the layer, which outlives it.
    explicit StoryAnimations(engine::Node& layer) : m_layer(layer) {}

    // Seconds until its end, which lets go of the hold; 0 when the slot is taken.
    float play(int slot, const std::string& file, const Look& look, const StoryHold& hold);
    // Negative slots stand for all.
    void stop(int slot);
    void pause(int slot);
    void replay(int slot);
    void setColor(int slot, const engine::Color3& color);
    void move(int slot, const engine::Point& offset, float seconds, const StoryHold& hold);
    // Holds the story up to the next mark of the animation or its end.
    void await(int slot, const StoryHold& hold);

    // 1 puts new animations behind the characters, 2 between their two rows, others in front.
    void setDepthMode(int mode) { m_depthMode = mode; }
    // Takes another picture in place of one that new animations name.
    void addChange(const std::string& from, const std::string& to) {
        m_changes.emplace_back(from, to);
    }
    void clearChanges() { m_changes.clear(); }

    // The room for a text in the animation; none without one.
    std::optional<engine::Rect> messageRect(int slot) const;

private:
    struct Slot {
        engine::Ref<RZSSPlayer> player;
        bool isBusy = false;  // a kept one has ended, though it is still there
        bool isPaused = false;
        StoryHold untilEnd;
        StoryHold untilMark;
    };

    template <class Change>
    void change(int slot, const Change& change, bool isKeptMeant = false);
    void ended(int slot, bool isKept);
    void pausedByMark(int slot);
    bool hasMark(const RZSSPlayer& player) const;

    engine::Node& m_layer;
    std::array<Slot, 10> m_slots;
    // Kept ones whose slots others have taken; they stay until all are stopped.
    std::vector<engine::Ref<RZSSPlayer>> m_covered;
    int m_depthMode = 0;
    RZSSTextureChangeData m_changes;
};
