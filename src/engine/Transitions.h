#pragma once

#include "engine/Scene.h"

namespace engine {

// A scene that slides from the scene before it to the next one. The next scene enters at the start
// and learns at the end, once, that its transition has finished.
class Transition : public Scene {
public:
    bool init(Scene* next, float duration);

    Scene* getNextScene() const { return m_next; }
    bool isTransition() const override { return true; }

    void onEnter() override;
    void onExit() override;
    void cleanup() override;
    void visit() override;

protected:
    using Scene::init;
    // Runs the moving scene's action; finish() has to be its last step.
    virtual void start(Scene* previous, Scene* next, float duration) = 0;
    virtual bool isPreviousOnTop() const { return false; }
    void finish();

private:
    friend class Director;

    Ref<Scene> m_previous;
    Ref<Scene> m_next;
    float m_duration = 0;
    bool m_cleansPrevious = false;
    bool m_isFinished = false;
};

class MoveInFromRight : public Transition {
public:
    static MoveInFromRight* create(float duration, Scene* next);

protected:
    void start(Scene* previous, Scene* next, float duration) override;
};

class MoveOutToRight : public Transition {
public:
    static MoveOutToRight* create(float duration, Scene* next);

protected:
    void start(Scene* previous, Scene* next, float duration) override;
    bool isPreviousOnTop() const override { return true; }
};

}  // namespace engine
