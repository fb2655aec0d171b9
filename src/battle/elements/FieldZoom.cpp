/*
 * Moves and scales the whole field layer as a camera. Each tick either continues a running
 * movement or, once that is done, compares what should be shown with what is shown and starts the
 * next one. A point given to lookAt() goes before any striking ally, and when neither is there the
 * field returns to its full view.
 */
#include "battle/elements/FieldZoom.h"

#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr float kNear = 1.3f;
constexpr int kTicksIn = 5;
constexpr int kTicksOut = 23;

// Also who is paralysed as he strikes.
bool isStriking(const Actor& ally) {
    return !ally.isBlownAway() && ally.status.actionState == ActionState::Attacking &&
           (ally.motion == Motion::Attack || ally.motion == Motion::Damage);
}

}  // namespace

// The layer outlives the camera, so a zoom cut short must not stay on it.
FieldZoom::~FieldZoom() {
    engine::Node& field = m_run.elements->fieldLayer();
    field.setPosition({0, 0});
    field.setScale(1);
}

std::pair<const Actor*, const Actor*> FieldZoom::focus() const {
    BattleField& field = m_run.battle->field;
    const Actor* const fortress = field.fortressActor();
    Actor* const striking = field.allies.find(
        [fortress](const Actor& ally) { return &ally != fortress && isStriking(ally); });
    if (!striking) {
        return {};
    }
    // With attack type 1 the view goes to the striker himself, otherwise to his target. The
    // striker is part of the pair, so a second ally striking the same target counts as a new
    // focus.
    return {striking->parameter.attackType == 1 ? striking : striking->target.get(), striking};
}

void FieldZoom::tick() {
    if (m_ticks < m_length) {
        // Fast at first, then slower.
        const float share = static_cast<float>(++m_ticks) / static_cast<float>(m_length);
        // On the first of 5 ticks share is 0.2 and eased is 1 - 0.8^3 = 0.488, so nearly half the
        // way is done at once.
        const float eased = 1 - std::pow(1 - share, 3.0f);
        engine::Node& field = m_run.elements->fieldLayer();
        field.setScale(std::lerp(m_fromScale, m_toScale, eased));
        field.setPosition(m_from + (m_to - m_from) * eased);
        return;
    }
    // The lock keeps the point alive for this tick; once its owner has dropped it, the strikers
    // count again.
    const std::shared_ptr<const engine::Point> stage = m_stage.lock();
    const auto [shown, striking] = stage ? std::pair<const Actor*, const Actor*>() : this->focus();
    const std::pair<const void*, const void*> focus{
        stage ? static_cast<const void*>(stage.get()) : shown, striking};
    if (focus == m_focus) {
        return;
    }
    // Between two close views the whole field is seen.
    if (focus.first && !m_focus.first) {
        const engine::Point point = stage ? *stage : standOf(*shown);
        moveTo(point, kNear, kTicksIn);
        m_run.elements->add<Effect>("quest_camerazoom_linework_anime_1.ssd", point,
                                    FieldDepth::ZoomLines);
        m_focus = focus;
    } else {
        moveTo({}, 1, kTicksOut);
        m_focus = {};
    }
}

// Starts from wherever the field is now. With the middle at 100, a center at 200 and scale 1.3,
// the target is -100 / 1.3 - 30 = -106.9, where full centring about the origin would take -160.
void FieldZoom::moveTo(const engine::Point& center, float scale, int ticks) {
    const engine::Node& field = m_run.elements->fieldLayer();
    const engine::Point middle = UtilityForKorvel::getGameWindowCenter();
    m_from = field.getPosition();
    m_fromScale = field.getScale();
    m_toScale = scale;
    // Not all the way, so that the party stays in sight: the point moves towards the middle.
    m_to = scale == 1 ? engine::Point{} : (middle - center) * (1 / scale) + middle * (1 - scale);
    m_ticks = 0;
    m_length = ticks;
}

}  // namespace Quest
