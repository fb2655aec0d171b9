#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ColorLayer.h"
#include "engine/TextLabel.h"

namespace lussetApp::ui {

// For developers: figures in the upper right corner, a log below them, and along the upper edge a
// bar of the time that frames spend in the sections of LTTagTimer.
class WNAppStatusLayer : public engine::Node {
public:
    enum Info { MEMORY, TEXTURES, FRAME_RATE, SECTIONS, INFOS };

    static constexpr engine::Color4 GREEN{0, 255, 0, 255};
    static constexpr engine::Color4 BLACK_HALF_ALPHA{0, 0, 0, 128};

    static WNAppStatusLayer* create(const std::string& face, size_t logLines);

    bool init(const std::string& face, size_t logLines);
    using Node::init;

    // Figures change every so many frames; 0 leaves them as they are.
    void setUpdateTiming(int64_t frames) { m_updateTiming = frames; }
    // Takes the place of the oldest line.
    void addLog(const engine::Color4& color, const std::string& text);
    void clearLog();

    void setInfoVisible(Info info, bool isVisible);
    void setLogVisible(bool isVisible);
    void setTimerBarVisible(bool isVisible);
    void setLogBackgroundVisible(bool isVisible);
    const engine::TextLabel* getInfo(Info info) const { return m_infos[info]; }
    // From the top.
    std::vector<std::string> getLog() const;

    void update(float dt) override;

private:
    using Labels = std::vector<engine::TextLabel*>;

    engine::TextLabel* addLabel(const std::string& face);
    void updateFrameRate(float dt);
    void updateTimerBar();
    // Under one another, from the point at their upper right; answers their height.
    static float stack(const Labels& labels, engine::ColorLayer& background,
                       const engine::Point& corner);
    void arrange();

    // Children.
    std::array<engine::TextLabel*, INFOS> m_infos{};
    Labels m_log;
    engine::ColorLayer* m_infoBackground = nullptr;
    engine::ColorLayer* m_logBackground = nullptr;
    engine::Node* m_timerBar = nullptr;

    size_t m_oldestLine = 0;
    bool m_isLogBackgroundVisible = false;
    int64_t m_frameCount = 0;
    int64_t m_updateTiming = 1;
    std::array<float, 100> m_frameRates;
};

}  // namespace lussetApp::ui
