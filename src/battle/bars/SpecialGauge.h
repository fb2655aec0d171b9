#pragma once

#include <string>

#include "engine/ProgressTimer.h"
#include "ui/animation/RZSSPlayer.h"

class RZLabelAtlas;

namespace engine {
class Sprite;
}

namespace Quest {

class Actor;

// How far a member's versus skill, or the change into its strongest form, is charged.
class SpecialGauge {
public:
    enum class Of { Versus, SuperChange };
    SpecialGauge(engine::Node& chip, Of kind);
    ~SpecialGauge();
    SpecialGauge(const SpecialGauge&) = delete;
    SpecialGauge& operator=(const SpecialGauge&) = delete;

    // Once a tick.
    void update(const Actor& actor);
    // An enemy has wound it back.
    void showRewinding() { showChange("quest_gauge_turn_return.ssd"); }
    void setColor(const engine::Color3& color);

private:
    enum class Stage { Charging, Full, Cooling };
    void enter(Stage stage);
    void showChange(const std::string& file);
    void paint();

    engine::Node& m_chip;
    Of m_kind;
    engine::Ref<engine::Sprite> m_base;
    engine::Ref<engine::ProgressTimer> m_gauge;
    engine::Ref<engine::Sprite> m_frame;
    engine::Ref<engine::Sprite> m_full;
    // These are null while their files are missing.
    engine::Ref<RZLabelAtlas> m_number;
    engine::Ref<RZSSPlayer> m_logo;
    engine::Ref<RZSSPlayer> m_shine;
    engine::Ref<RZSSPlayer> m_change;
    Stage m_stage = Stage::Charging;
    engine::Color3 m_color{255, 255, 255};
    float m_shown = -1;
};

}  // namespace Quest
