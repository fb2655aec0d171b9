#pragma once

#include "engine/Scene.h"

namespace engine {

class IntervalAction;

// Slides from the scene on the stage to the next one. The next scene enters at the start and learns
// at the end, once, that the transition has finished; the old one leaves then.
class Transition : public Scene {
public:
    // The next scene comes over the old one.
    static Transition* moveInFromRight(float duration, Scene* next);
    // The old scene moves away and uncovers the next one.
    static Transition* moveOutToRight(float duration, Scene* next);

    using Scene::init;
    bool init(float duration, Scene* next, bool movesIn);

    Scene* getNextScene() const { return m_next; }
    bool hasFinished() const { return m_hasFinished; }

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;
    void visit() override;

private:
    friend class Director;

    // The director hands over the scene that was on the stage, and takes back the one that stays.
    void setPreviousScene(Scene* previous) { m_previous = previous; }
    Ref<Scene> takePreviousScene() { return std::move(m_previous); }

    Ref<Scene> m_previous;
    Ref<Scene> m_next;
    // Stepped here, as a scene may stop the actions on itself.
    Ref<IntervalAction> m_slide;
    float m_duration = 0;
    bool m_movesIn = false;
    bool m_hasFinished = false;
};

}  // namespace engine
