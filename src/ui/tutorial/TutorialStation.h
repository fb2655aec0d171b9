#pragma once

#include <functional>

#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"

// Keeps all touches from a screen until that is there and nothing else lies over it, and calls
// then. The footer stays out of reach.
class TutorialArrival : public engine::Node {
public:
    static void wait(RZNormalScene& screen, std::function<bool()> isReady,
                     std::function<void()> then);
    bool init(RZNormalScene& screen, std::function<bool()> isReady, std::function<void()> then);
    using Node::init;

    void update(float dt) override;

private:
    void loaded() { m_hasCharacters = true; }

    RZNormalScene* m_screen = nullptr;  // it holds this node
    bool m_hasCharacters = false;
    std::function<bool()> m_isReady;
    std::function<void()> m_then;
    float m_rest = 0;
    engine::Layer* m_shield = nullptr;  // a child
};

// An ordinary screen on the road of a new player: nothing but its lesson leads away from it.
template <class Screen>
class TutorialStation : public Screen {
public:
    using Teach = std::function<void(Screen& screen)>;

    template <class... Arguments>
    explicit TutorialStation(Teach teach, Arguments&&... arguments)
        : Screen(std::forward<Arguments>(arguments)...), m_teach(std::move(teach)) {}

    void initScene() override {
        Screen::initScene();
        TutorialArrival::wait(
            *this, [this] { return this->m_isBackKeyEnabled; }, [this] { m_teach(*this); });
    }
    void keyBackClickedForScene() override { BackKeyExecuteStatus::instance()->setIsDone(true); }

protected:
    void backButtonPressed() override {}

private:
    const Teach m_teach;
};
