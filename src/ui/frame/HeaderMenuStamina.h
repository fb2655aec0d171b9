#pragma once

#include <vector>

#include "data/user/UserDataObject.h"
#include "engine/Layer.h"
#include "ui/frame/HeaderType.h"

namespace engine {
class ProgressTimer;
class Sprite;
}  // namespace engine
class RZLabelAtlas;

// One kind of the player's stamina, with the time until the next point. It grows by itself as the
// player's does.
class HeaderMenuStamina : public engine::Layer {
public:
    // Null for headers without stamina.
    static HeaderMenuStamina* create(HEADER_TYPE type);

    bool init(HEADER_TYPE type);
    using Layer::init;

    void show(const UserDataObject& user);
    // The gauge glides to a new value, unless this is called.
    void refreshStaminaGauge() { m_isGliding = false; }

    // Hidden until a screen offers the recovery.
    void setHealButtonVisible(bool isVisible);
    bool isHealButtonVisible() const;
    void setHealButtonAction();

    void update(float dt) override;

private:
    struct Pool;
    static const Pool& poolOf(HEADER_TYPE type);

    void addGauges();
    void addOrbs();
    void showNumber(int current);
    void showGauges(int current);
    void showTime(int seconds);

    const Pool* m_pool = nullptr;
    Stamina m_stamina;
    int m_current = -1;
    int m_seconds = -1;
    float m_percentage = 0;
    bool m_isGliding = false;
    // Children, null where the kind has none.
    RZLabelAtlas* m_currentLabel = nullptr;
    RZLabelAtlas* m_limitLabel = nullptr;
    RZLabelAtlas* m_maximumLabel = nullptr;
    RZLabelAtlas* m_timeLabel = nullptr;
    engine::Sprite* m_timeCaption = nullptr;
    engine::Sprite* m_healButton = nullptr;
    engine::ProgressTimer* m_gauge = nullptr;
    engine::ProgressTimer* m_overGaugeBase = nullptr;
    engine::ProgressTimer* m_overGauge = nullptr;
    engine::Node* m_orbLayer = nullptr;
    std::vector<engine::Node*> m_orbs;
};
