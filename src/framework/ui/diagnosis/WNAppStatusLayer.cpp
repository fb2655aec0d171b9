/*
 * Shows labels with figures and a log in the upper right corner, and two rows of coloured bars
 * along the upper edge. init creates every child once; later calls change only texts, sizes,
 * places and visibility. update counts frames and, on those that m_updateTiming picks, refreshes
 * the visible figures and the bars, then lets arrange place everything anew. The log is a ring of
 * labels that starts at m_oldestLine, and addLog, getLog and arrange must agree on that order.
 */
#include "framework/ui/diagnosis/WNAppStatusLayer.h"

#include <algorithm>
#include <numeric>

#include "engine/Director.h"
#include "engine/TextureCache.h"
#include "framework/core/LTTagTimer.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/LTAppPlatform.h"

using lussetBase::util::LTTagTimer;

namespace lussetApp::ui {
namespace {

constexpr float kFontSize = 10;
// Counted in updates of the figures, not in frames: with an m_updateTiming of 2, memory is asked
// for every 100 frames.
constexpr int64_t kMemoryInterval = 50;
constexpr uint8_t kLogOpacity = 128;
// Bars take these in turn by index. With four tags, bars 1 and 5 are both red and show the same
// section, once in each row.
constexpr engine::Color4 kSections[] = {
    {255, 255, 255, 255}, {255, 0, 0, 255}, {0, 255, 0, 255}, {255, 0, 255, 255}};

}  // namespace

WNAppStatusLayer* WNAppStatusLayer::create(const std::string& face, size_t logLines) {
    return engine::make<WNAppStatusLayer>(face, logLines);
}

// The anchor at the upper right lets stack hang labels of different widths from one right edge.
// Order 1 keeps them above the backgrounds.
engine::TextLabel* WNAppStatusLayer::addLabel(const std::string& face) {
    engine::TextLabel* label = engine::TextLabel::create("", face, kFontSize);
    label->setAnchorPoint({1, 1});
    label->setColor(GREEN.rgb());
    addChild(label, 1);
    return label;
}

bool WNAppStatusLayer::init(const std::string& face, size_t logLines) {
    // The array has no values of its own. Starting from 60 keeps the least rate and the average
    // sensible until a hundred rates are measured: after a single 30 the average is 59.7.
    m_frameRates.fill(60);
    // Both backgrounds get the same anchor as the labels, so that stack can use one corner point
    // for either.
    for (engine::ColorLayer** background : {&m_infoBackground, &m_logBackground}) {
        *background = engine::ColorLayer::create(BLACK_HALF_ALPHA, {});
        (*background)->setAnchorIgnored(false);
        (*background)->setAnchorPoint({1, 1});
        addChild(*background);
    }
    m_logBackground->setVisible(false);
    for (engine::TextLabel*& label : m_infos) {
        label = addLabel(face);
    }
    for (size_t i = 0; i < logLines; ++i) {
        m_log.push_back(addLabel(face));
        m_log.back()->setOpacity(kLogOpacity);
    }
    m_timerBar = Node::create();
    // The first kTagCount bars are the upper row, the rest the lower one; updateTimerBar finds
    // them by this order.
    for (size_t i = 0; i < 2 * LTTagTimer::kTagCount; ++i) {
        m_timerBar->addChild(engine::ColorLayer::create(kSections[i % std::size(kSections)], {}));
    }
    addChild(m_timerBar, 2);
    scheduleUpdate();
    return Node::init();
}

void WNAppStatusLayer::addLog(const engine::Color4& color, const std::string& text) {
    // Without lines the modulo below would divide by zero.
    if (m_log.empty()) {
        return;
    }
    // Overwrites the oldest label and moves the start of the ring: with three labels and
    // m_oldestLine at 2, the text goes to label 2 and the index returns to 0. The labels change
    // places at the next arrange.
    engine::TextLabel* label = m_log[m_oldestLine];
    label->setString(text);
    label->setColor(color.rgb());
    label->setOpacity(color.a);
    m_oldestLine = (m_oldestLine + 1) % m_log.size();
}

// m_oldestLine may stay where it is, since a ring of empty lines can start anywhere.
void WNAppStatusLayer::clearLog() {
    for (engine::TextLabel* label : m_log) {
        label->setString("");
        label->setColor(GREEN.rgb());
    }
}

std::vector<std::string> WNAppStatusLayer::getLog() const {
    std::vector<std::string> lines;
    for (size_t i = 0; i < m_log.size(); ++i) {
        lines.push_back(m_log[(m_oldestLine + i) % m_log.size()]->getString());
    }
    return lines;
}

// info is used as an index, so INFOS itself is not a valid argument.
void WNAppStatusLayer::setInfoVisible(Info info, bool isVisible) {
    m_infos[info]->setVisible(isVisible);
    arrange();
}

// The lines share one state, which lets arrange judge the whole log by its first line.
void WNAppStatusLayer::setLogVisible(bool isVisible) {
    for (engine::TextLabel* label : m_log) {
        label->setVisible(isVisible);
    }
    arrange();
}

void WNAppStatusLayer::setTimerBarVisible(bool isVisible) {
    m_timerBar->setVisible(isVisible);
}

void WNAppStatusLayer::setLogBackgroundVisible(bool isVisible) {
    // Only the wish is kept here; arrange shows the background when the log is visible as well.
    m_isLogBackgroundVisible = isVisible;
    arrange();
}

void WNAppStatusLayer::update(float dt) {
    ++m_frameCount;
    // The test for zero comes first, because the modulo would divide by it. With 3, frames 3, 6
    // and 9 go on.
    if (m_updateTiming <= 0 || m_frameCount % m_updateTiming != 0) {
        return;
    }
    if (m_infos[MEMORY]->isVisible() && m_frameCount % (kMemoryInterval * m_updateTiming) == 0) {
        const int64_t used = lussetBase::LTAppPlatform::instance()->getUsedMemorySize(
            lussetBase::LTAppPlatform::SIZE_UNIT_MB);
        m_infos[MEMORY]->setString(formatText("use memory=%lld MB", used));
    }
    if (m_infos[TEXTURES]->isVisible()) {
        const engine::TextureCache& cache = engine::TextureCache::instance();
        // The shift turns bytes into whole megabytes and rounds down: 1572864 bytes, one and a
        // half, show as 1.
        m_infos[TEXTURES]->setString(formatText("texcache count=%d size=%lld MB",
                                                static_cast<int>(cache.getCount()),
                                                static_cast<int64_t>(cache.getByteCount() >> 20)));
    }
    if (m_infos[FRAME_RATE]->isVisible()) {
        updateFrameRate(dt);
    }
    if (m_infos[SECTIONS]->isVisible()) {
        const LTTagTimer& timer = LTTagTimer::globalInstance();
        std::string text;
        // The tag picks its letter from the literal, so kTagCount must not exceed four. Times are
        // shown times 100 in three digits: 0.5 reads 050.
        for (uint32_t tag = 0; tag < LTTagTimer::kTagCount; ++tag) {
            text += (tag ? " " : "") + std::string(1, "UVDO"[tag]) +
                    formatText(":%03.0f:%03.0f", timer.getLogAverage(tag) * 100,
                               timer.getLogMax(tag) * 100);
        }
        m_infos[SECTIONS]->setString(text);
    }
    updateTimerBar();
    // New texts change the labels' sizes and addLog the order of the lines, so the places are
    // worked out again.
    arrange();
}

void WNAppStatusLayer::updateFrameRate(float dt) {
    // The rate is held at what the frame interval allows, and a dt of zero counts as that, too. At
    // an interval of 1/60, a dt of 0.02 gives 50 and one of 0.01 gives 60, not 100.
    const float most = 1 / engine::Director::instance().getFrameInterval();
    const float rate = dt > 0 ? std::min(1 / dt, most) : most;
    // The frame count picks the slot, so a new rate replaces an old one without moving the others.
    m_frameRates[m_frameCount % m_frameRates.size()] = rate;
    const auto [least, largest] = std::ranges::minmax(m_frameRates);
    const float sum = std::accumulate(m_frameRates.begin(), m_frameRates.end(), 0.f);
    m_infos[FRAME_RATE]->setString(formatText("fps=%2.0f max=%2.0f min=%2.0f avg=%2.0f", rate,
                                              largest, least, sum / m_frameRates.size()));
}

// The sections' averages in the upper row, their longest times below.
void WNAppStatusLayer::updateTimerBar() {
    constexpr float kRowHeight = 0.0035f;
    constexpr float kWidth = 0.03f;
    const LTTagTimer& timer = LTTagTimer::globalInstance();
    const engine::Size window = engine::Director::instance().getWindowSize();
    const float height = window.height * kRowHeight;
    const auto& bars = m_timerBar->getChildren();
    for (uint32_t row = 0; row < 2; ++row) {
        float x = 0;
        for (uint32_t tag = 0; tag < LTTagTimer::kTagCount; ++tag) {
            const double time = row == 0 ? timer.getLogAverage(tag) : timer.getLogMax(tag);
            // A time of 1 takes 0.03 of the window's width: 30 in a window 1000 wide.
            const float width = window.width * static_cast<float>(time) * kWidth;
            engine::Node* bar = bars[row * LTTagTimer::kTagCount + tag];
            bar->setContentSize({width, height});
            // Rows go down from the upper edge: in a window 1000 high a row is 3.5 high, and the
            // two stand at 996.5 and 993.
            bar->setPosition({x, window.height - height * static_cast<float>(row + 1)});
            x += width;
        }
    }
}

// From a corner at y 600, two labels 12 high stand at 600 and 588, and the answer is 24. The
// background takes the width of the widest label. An empty list gives a height of 0.
float WNAppStatusLayer::stack(const Labels& labels, engine::ColorLayer& background,
                              const engine::Point& corner) {
    engine::Size size;
    for (engine::TextLabel* label : labels) {
        label->setPosition({corner.x, corner.y - size.height});
        size.width = std::max(size.width, label->getContentSize().width);
        size.height += label->getContentSize().height;
    }
    background.setPosition(corner);
    background.setContentSize(size);
    return size.height;
}

void WNAppStatusLayer::arrange() {
    const engine::Size window = engine::Director::instance().getWindowSize();
    engine::Point corner{window.width, window.height};
    Labels infos;
    // Hidden figures are left out, so the others close up and the log below moves up with them.
    std::ranges::copy_if(m_infos, std::back_inserter(infos), &engine::Node::isVisible);
    m_infoBackground->setVisible(!infos.empty());
    corner.y -= stack(infos, *m_infoBackground, corner);
    Labels log;
    for (size_t i = 0; i < m_log.size(); ++i) {
        log.push_back(m_log[(m_oldestLine + i) % m_log.size()]);
    }
    // The test for an empty log must come first, since front needs at least one element.
    const bool isLogVisible = !log.empty() && log.front()->isVisible();
    m_logBackground->setVisible(m_isLogBackgroundVisible && isLogVisible);
    stack(log, *m_logBackground, corner);
}

}  // namespace lussetApp::ui
