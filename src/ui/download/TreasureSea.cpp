/*
 * Draws a ship, waves and, if there is one, a treasure that drifts between two layout points as a
 * percentage climbs. setProgressPercentage() only stores the value; update() turns it into runs to
 * the right, one after the other, and at 100 percent ends them with takeAboard(). The stock shown
 * then stays until clearStock().
 */
#include "ui/download/TreasureSea.h"

#include <algorithm>

#include "data/ship/ShipDataManager.h"
#include "engine/Actions.h"
#include "text/initialize.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/initialize.h"
#include "ui/util/ScreenGeometry.h"

using engine::Point;
using namespace rzresource::initialize;
namespace layout = rzlayout::initialize;

namespace {

constexpr float kComplete = 100;

}  // namespace

TreasureSea* TreasureSea::create(bool hasTreasure) {
    return engine::make<TreasureSea>(hasTreasure);
}

bool TreasureSea::init(bool hasTreasure) {
    const auto add = [this](const std::string& file, int zOrder) {
        RZSSPlayer* const player = RZSSPlayer::create(file, 0);
        if (player) {
            addChild(player, zOrder);
        }
        return player;
    };
    setContentSize(UtilityForKorvel::getWinSize());
    add(ShipDataManager::hasSolwynShip() ? LOADING_ANIM_SHIP_SOLWYN : LOADING_ANIM_SHIP_BRIGHTSAIL,
        0);
    m_treasure = hasTreasure ? add(LOADING_ANIM_FLOATING_TRESUREBOX, 1) : nullptr;
    if (m_treasure) {
        m_treasure->setPosition(layout::FLOATING_TRESURE_BOX_START.getPoint());
    }
    add(LOADING_ANIM_SEAWAVE, 2);
    scheduleUpdate();
    return true;
}

void TreasureSea::setProgressPercentage(float percent) {
    // Never lets the value fall, so that no run can be called for backwards; 120 counts as 100.
    m_percentage = std::clamp(percent, m_percentage, kComplete);
}

bool TreasureSea::isMoving() const {
    // At 100 percent this holds even between two runs, until takeAboard() has set m_isStocked.
    return m_treasure && !m_isStocked &&
           (m_percentage >= kComplete || m_treasure->getRunningActionCount() > 0);
}

void TreasureSea::update(float) {
    if (!m_treasure || m_isStocked || m_treasure->getRunningActionCount() > 0) {
        return;
    }
    // A whole run takes so many seconds, the last one fewer.
    constexpr float kRun = 5;
    constexpr float kLastRun = 3;
    const Point start = layout::FLOATING_TRESURE_BOX_START.getPoint();
    const float length = layout::FLOATING_TRESURE_BOX_GOAL.getPoint().x - start.x;
    const bool isLast = m_percentage >= kComplete;
    // Measured from where the treasure is now, so the next run catches up on progress made during
    // the last. With start 0, length 200, 50 percent and the treasure at 40, the way is 60 and
    // takes 5 * 60 / 200 = 1.5 seconds.
    const float way = start.x + length * m_percentage / kComplete - m_treasure->getPositionX();
    if (way > 0) {
        const float duration = (isLast ? kLastRun : kRun) * way / length;
        m_treasure->runAction(engine::EaseSineOut::create(engine::MoveTo::create(
            duration, {m_treasure->getPositionX() + way, m_treasure->getPositionY()})));
    } else if (isLast) {
        takeAboard();
    }
}

void TreasureSea::takeAboard() {
    // Set even if the stock animation is missing, or isMoving() would hold for ever.
    m_isStocked = true;
    m_treasure->setVisible(false);
    m_stock = RZSSPlayer::create(LOADING_ANIM_STOCK_TRESUREBOX, 0);
    if (m_stock) {
        addChild(m_stock, 1);
    }
}

void TreasureSea::clearStock() {
    if (m_stock) {
        m_stock->removeFromParent();
        m_stock = nullptr;
    }
}
