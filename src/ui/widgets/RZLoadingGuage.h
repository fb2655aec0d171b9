#pragma once

#include <string>

#include "engine/Node.h"

namespace engine {
class ProgressTimer;
class Sprite;
}  // namespace engine
class RZLabelTTF;

// A bar that fills from the left, with the percentage over it.
class RZLoadingGuage : public engine::Node {
public:
    // The format takes the percentage, as in "%0.0f%%"; an empty one shows no text.
    static RZLoadingGuage* create(const std::string& format);

    bool init(const std::string& format);
    using Node::init;

    virtual void setProgressPercentage(float percent);
    // Seen with the next percentage.
    void setProgressStringFormat(const std::string& format) { m_format = format; }
    void setProgressLabelPosition(const engine::Point& position);
    void setBarScale(float scale);
    // Stands at the bar's end, on its upper edge.
    void setGoal(engine::Node* goal);

private:
    std::string m_format;
    // Children.
    engine::Sprite* m_base = nullptr;
    engine::ProgressTimer* m_bar = nullptr;
    RZLabelTTF* m_label = nullptr;
};
