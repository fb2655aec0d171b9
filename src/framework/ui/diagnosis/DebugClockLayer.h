#pragma once

#include <string>
#include <vector>

#include "engine/ColorLayer.h"
#include "engine/TextLabel.h"

namespace lussetApp::ui {

// For developers: the time in UTC, at the server and on the device, over every screen, and whether
// the game would send notifications now. A tap hides it for a second.
class DebugClockLayer : public engine::Layer {
public:
    // Shows a new one, or takes it away.
    static void overlay();
    static void unoverlay();

    bool init() override;
    std::vector<std::string> getLines() const;

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch* touch) override;

private:
    void showAgain(float) { m_panel->setVisible(true); }

    // Children.
    engine::ColorLayer* m_panel = nullptr;
    std::vector<engine::TextLabel*> m_lines;
};

}  // namespace lussetApp::ui
