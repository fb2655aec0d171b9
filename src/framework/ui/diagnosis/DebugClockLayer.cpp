/*
 * Draws a panel of four lines, three clocks and a notice about notifications, and rewrites them on
 * each update. overlay puts a new layer in the director's overlay place, whatever stood there, and
 * calls onEnter itself; unoverlay calls onExit and cleanup and empties the place. A touch on the
 * panel hides it and starts a timer of one second that shows it again.
 */
#include "framework/ui/diagnosis/DebugClockLayer.h"

#include "engine/Director.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/TextFormat.h"

using lussetBase::util::LTDateTime;

namespace lussetApp::ui {
namespace {

constexpr int kPriority = -800;
constexpr int kFirstLoudHour = 7;

// Fields are filled up with zeros, so hour 7 reads 07 and a line keeps its length from second to
// second.
std::string lineOf(const char* zone, const LTDateTime& time) {
    return formatText("[%s] %04d/%02d/%02d %02d:%02d:%02d", zone, time.year(), time.month(),
                      time.day(), time.hour(), time.minute(), time.second());
}

}  // namespace

void DebugClockLayer::overlay() {
    engine::Director& director = engine::Director::instance();
    // The reference keeps the old node alive through onExit and cleanup, even if these make others
    // let go of it.
    if (const engine::Ref<engine::Node> old = director.getOverlayNode()) {
        old->onExit();
        old->cleanup();
    }
    DebugClockLayer* clock = engine::make<DebugClockLayer>();
    director.setOverlayNode(clock);
    clock->onEnter();
}

void DebugClockLayer::unoverlay() {
    engine::Director& director = engine::Director::instance();
    const engine::Ref<engine::Node> clock = director.getOverlayNode();
    // The cast gives null for an empty place and for another kind of node, so a foreign overlay
    // stays.
    if (dynamic_cast<DebugClockLayer*>(clock.get())) {
        clock->onExit();
        clock->cleanup();
        director.setOverlayNode(nullptr);
    }
}

bool DebugClockLayer::init() {
    // Must not exceed the number of texts in update, which reads one for each label.
    constexpr size_t kLines = 4;
    constexpr float kFontSize = 10;
    if (!Layer::init()) {
        return false;
    }
    m_panel = engine::ColorLayer::create({0, 0, 0, 128}, {});
    addChild(m_panel);
    for (size_t i = 0; i < kLines; ++i) {
        m_lines.push_back(engine::TextLabel::create("", "", kFontSize));
        m_lines.back()->setAnchorPoint({0, 0});
        m_panel->addChild(m_lines.back());
    }
    // Fills the lines at once, so that the panel has its texts and size before the first scheduled
    // update.
    update(0);
    scheduleUpdate();
    setTouchPriority(kPriority);
    setTouchEnabled(true);
    return true;
}

std::vector<std::string> DebugClockLayer::getLines() const {
    std::vector<std::string> lines;
    for (const engine::TextLabel* line : m_lines) {
        lines.push_back(line->getString());
    }
    return lines;
}

void DebugClockLayer::update(float) {
    const LTDateTime now(Clock::wallSeconds());
    const LTDateTime device = now.asDeviceLocale();
    // The last line goes by the hour on the device: 6:59 still gives the x, 7:00 the o, which then
    // stays until midnight.
    const std::string texts[] = {
        lineOf("UTC", now.asUTC()), lineOf("PST", now), lineOf("USR", device),
        device.hour() >= kFirstLoudHour ? "push enable  : o " : "push disable : x "};
    engine::Size size;
    // Lines are stacked upwards from the panel's origin, so the first is the lowest: with labels
    // 12 high they stand at 0, 12, 24 and 36, and the panel becomes 48 high.
    for (size_t i = 0; i < m_lines.size(); ++i) {
        m_lines[i]->setString(texts[i]);
        m_lines[i]->setPosition({0, size.height});
        size.width = std::max(size.width, m_lines[i]->getContentSize().width);
        size.height += m_lines[i]->getContentSize().height;
    }
    m_panel->setContentSize(size);
}

bool DebugClockLayer::ccTouchBegan(engine::Touch* touch) {
    // The panel's box is given in the space of its parent, this layer, so the touch is converted
    // to that space first.
    if (m_panel->getBoundingBox().contains(convertTouchToNodeSpace(touch))) {
        m_panel->setVisible(false);
        scheduleOnce(&DebugClockLayer::showAgain, 1);
    }
    return false;
}

}  // namespace lussetApp::ui
