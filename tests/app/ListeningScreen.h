/*
 * Gives tests a screen that turns each event it gets into a line of text. The layer registers for
 * touches, the back key and the two events of pause and return, and appends to one list, so a test
 * can compare both content and order. The fixture makes a fresh scene with such a layer for each
 * test.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/NotificationCenter.h"
#include "engine/Scene.h"
#include "tests/kit/TestPhone.h"

// Writes down what reaches it.
class ListeningLayer : public engine::ColorLayer {
public:
    bool init() override {
        engine::ColorLayer::initWithColor({0, 80, 160, 255});
        setTouchMode(engine::TouchMode::OneByOne);
        setTouchEnabled(true);
        setKeyEnabled(true);
        auto& center = engine::NotificationCenter::instance();
        center.addObserver(this, &ListeningLayer::paused, engine::kEventComeToBackground);
        center.addObserver(this, &ListeningLayer::resumed, engine::kEventComeToForeground);
        return true;
    }

    std::vector<std::string> heard;

private:
    void note(const char* what, engine::Touch* touch) {
        // Rounded to whole numbers, so that 9.99 and 10.01 both read "10" and the texts compare
        // exactly.
        const engine::Point& at = touch->getLocation();
        heard.push_back(std::string(what) + " " + std::to_string(std::lround(at.x)) + " " +
                        std::to_string(std::lround(at.y)));
    }
    bool ccTouchBegan(engine::Touch* touch) override {
        note("began", touch);
        // Claims the touch wherever it lands, so that its moves and its end come here too.
        return true;
    }
    void ccTouchMoved(engine::Touch* touch) override { note("moved", touch); }
    void ccTouchEnded(engine::Touch* touch) override { note("ended", touch); }
    void keyBackClicked() override { heard.push_back("back"); }
    void paused(engine::Object*) { heard.push_back("paused"); }
    void resumed(engine::Object*) { heard.push_back("resumed"); }
};

// A phone that shows nothing else.
class ListeningScreen : public testing::Test {
protected:
    ListeningScreen() {
        engine::Scene* const scene = engine::Scene::create();
        m_layer = engine::make<ListeningLayer>();
        scene->addChild(m_layer);
        engine::Director& director = engine::Director::instance();
        // An earlier test may have left a scene running, which is then replaced.
        director.getRunningScene() ? director.replaceScene(scene) : director.runScene(scene);
        // Lets the new scene take the screen before the test body touches it.
        m_phone.frame();
        // Nobody has tapped before it.
        engine::GLView::instance().cancelTouches();
    }

    Phone& m_phone = testPhone();
    // The reference keeps the layer, and so what it heard, even if its scene goes first.
    engine::Ref<ListeningLayer> m_layer;
};
