#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"

// Two pictures in one place that take turns: one fades out, then the other fades in.
class RZNodeAnimator : public engine::Node {
public:
    // The second begins unseen.
    static RZNodeAnimator* createWithSprites(engine::Node* primary, engine::Node* secondary);

    bool init(engine::Node* primary, engine::Node* secondary);
    using Node::init;

    // These hold from the next start on.
    void setWaitDuration(float seconds);
    void setPrimaryWaitDuration(float seconds) { m_primary.wait = seconds; }
    void setSecondaryWaitDuration(float seconds) { m_secondary.wait = seconds; }
    // Of a whole change.
    void setFadeDuration(float seconds) { m_fade = seconds; }

    // Nothing while it runs already, or with a single picture.
    void startAnimation();
    // For owners that let many run in step: they move it themselves.
    void startManualAnimation(float dt);
    void updateManualAnimation(float dt);
    void stopAnimation();

private:
    struct Picture {
        engine::Node* node = nullptr;  // a child
        float wait = 1;
    };
    bool createAnimation();

    Picture m_primary;
    Picture m_secondary;
    float m_fade = 1;
    engine::Ref<engine::Action> m_animation;
};

// How pictures take turns, in seconds.
struct TurnPace {
    float fade = 0.5f;
    float hold = 1;
    // Nothing is seen before.
    float wait = 0;
    // A single picture comes and goes too, instead of staying.
    bool isSingleFading = false;
};
// That of badges and notices.
inline constexpr TurnPace CROSS_FADE{0.87f, 2, 0, true};

// Any number of pictures in one place, seen one after the other.
class RZNodeAnimators : public engine::Node {
public:
    static RZNodeAnimators* createWithSprites(const std::vector<engine::Node*>& nodes,
                                              const TurnPace& pace = {});
    // Missing pictures are left out; null when none is there. It starts by itself.
    static RZNodeAnimators* createWithFiles(const std::vector<std::string>& files,
                                            const TurnPace& pace = CROSS_FADE);

    bool init(const std::vector<engine::Node*>& nodes, const TurnPace& pace);
    using Node::init;

    void startAnimation();
    void update(float dt) override;

private:
    enum class Phase { Waiting, FadingIn, Holding, FadingOut };

    void turnTo(size_t index);

    std::vector<engine::Node*> m_nodes;  // children
    TurnPace m_pace;
    size_t m_current = 0;
    Phase m_phase = Phase::Waiting;
    float m_timer = 0;
};
