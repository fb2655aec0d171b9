#pragma once

#include <string>

#include "engine/controls/Control.h"

namespace engine {

class ProgressTimer;
class Sprite;

// A round track of which a share is drawn, with a thumb at the end of that share.
class RoundGauge : public Control {
public:
    static RoundGauge* create(const std::string& track, const std::string& progress,
                              const std::string& thumb);

    bool initWithSprites(Sprite* track, ProgressTimer* progress, Sprite* thumb);

    // 0 to 1, the share of the whole circle.
    float getValue() const { return m_value; }
    void setValue(float value);

    ProgressTimer* getProgress() const { return m_progress; }
    Sprite* getThumb() const { return m_thumb; }

private:
    ProgressTimer* m_progress = nullptr;
    Sprite* m_thumb = nullptr;
    float m_value = 0;
};

}  // namespace engine
