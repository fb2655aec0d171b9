#include "battle/bars/EnemyBar.h"

#include <algorithm>
#include <utility>

#include "battle/effects/DamageNumber.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr uint8_t kTrailOpacity = 128;

// The pictures are thin slices.
void stretch(engine::Node* slice) {
    constexpr float kWidth = 60;
    slice->setScaleX(kWidth / std::max(1.0f, slice->getContentSize().width));
}

engine::ProgressTimer* createBar(const Actor& enemy, uint8_t opacity) {
    const int attribute = static_cast<int>(enemy.parameter.attribute);
    auto* bar = engine::ProgressTimer::create(
        UtilityForLayout::safeCreateForCCSprite("hpgauge-" + std::to_string(attribute) + ".png"));
    bar->setMidpoint({0, 0});
    bar->setBarChangeRate({1, 0});
    bar->setOpacity(opacity);
    stretch(bar);
    return bar;
}

}  // namespace

EnemyBar::EnemyBar(BattleRun& run, engine::Ref<Actor> enemy)
    : BaseScreenElement(run),
      m_enemy(std::move(enemy)),
      m_gauge(createBar(*m_enemy, 255), createBar(*m_enemy, kTrailOpacity)) {
    auto* node = engine::Node::create();
    auto* base = UtilityForLayout::safeCreateForCCSprite("hpgauge-base.png");
    stretch(base);
    node->addChild(base);
    m_gauge.addTo(*node);
    place(node, FieldDepth::EnemyBar);
    run.events->addListener<CommitDamage>(this);
}

void EnemyBar::tick() {
    if (m_enemy->isDead()) {
        end();
        return;
    }
    const auto& parameter = m_enemy->parameter;
    const auto& stand = m_enemy->transform;
    m_gauge.moveTo(static_cast<float>(parameter.health) /
                   std::max<int64_t>(1, parameter.maxHealth));
    m_gauge.tick();
    m_node->setPosition({stand.x, stand.y + stand.scale * parameter.unitHeight()});
}

void EnemyBar::hear(const CommitDamage& event) {
    if (event.showsNumber && event.target == m_enemy) {
        m_run.elements->add<DamageNumber>(event);
    }
}

}  // namespace Quest
