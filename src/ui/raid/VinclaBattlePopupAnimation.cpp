/*
 * Plays a blow against a raid boss while a gauge runs from the health before to the health after.
 * The blow's animation sets the pace: init() prepares the players and starts them after a short
 * delay, and callbacks at named points of the blow swap the boss's poses and show the caption. The
 * hit also sets m_isHit, which releases update() to move the gauge.
 */
#include "ui/raid/VinclaBattlePopupAnimation.h"

#include <algorithm>
#include <cmath>

#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;

namespace {

constexpr Point kOrigin{150, 120};
constexpr Point kGaugePlace{30, 235};
constexpr Point kCaptionPlace{150, 240};
constexpr double kGaugeFrames = 5;
constexpr float kStartDelay = 0.1f;

// A null player is passed over, so callers needn't ask whether an animation was found.
void show(RZSSPlayer* player, bool isShown) {
    if (player) {
        player->setVisible(isShown);
        isShown ? player->play() : player->stop();
    }
}

}  // namespace

VinclaBattlePopupAnimation* VinclaBattlePopupAnimation::create(int64_t bossId, const Health& health,
                                                               bool isDefeated) {
    return engine::make<VinclaBattlePopupAnimation>(bossId, health, isDefeated);
}

RZSSPlayer* VinclaBattlePopupAnimation::add(const std::string& file, const Point& place) {
    RZSSPlayer* player = RZSSPlayer::create(file, 1);
    if (player) {
        player->setPosition(place);
        player->stop();
        addChild(player, 1);
    }
    return player;
}

bool VinclaBattlePopupAnimation::init(int64_t bossId, const Health& health, bool isDefeated) {
    if (!Layer::init()) {
        return false;
    }
    // At least 1, because showHealth() divides by it.
    m_maximum = std::max<double>(static_cast<double>(health.maximum), 1);
    m_shown = static_cast<double>(health.before);
    m_after = static_cast<double>(health.after);
    // A fifth of the way for each update: from 1000 to 400 the step is 120, and five updates after
    // the hit reach the end.
    m_step = std::abs(m_shown - m_after) / kGaugeFrames;
    setContentSize({260, 180});

    engine::Sprite* ground = UtilityForLayout::safeCreateForCCSprite("vinclabattle_gauge2_bg.png");
    ground->setAnchorPoint({0, 0});
    ground->setPosition(kGaugePlace);
    addChild(ground);
    m_gauge = engine::ProgressTimer::create(
        UtilityForLayout::safeCreateForCCSprite("vinclabattle_gauge2.png"));
    m_gauge->setType(engine::ProgressTimer::Type::Bar);
    // The bar changes in width only and keeps its left end.
    m_gauge->setMidpoint({0, 0});
    m_gauge->setBarChangeRate({1, 0});
    m_gauge->setAnchorPoint({0, 0});
    m_gauge->setPosition(kGaugePlace);
    addChild(m_gauge);
    showHealth();

    m_blow = add(
        isDefeated ? "vinclabattle_success_oskarin_anim.ssd" : "vinclabattle_fail_oskarin_anim.ssd",
        kOrigin);
    m_ready = add(formatText("motion_r_v_%04d_ready.ssd", bossId), kOrigin);
    m_damage = add(formatText("motion_r_v_%04d_damage.ssd", bossId), kOrigin);
    m_caption =
        add(isDefeated ? "vinclabattle_success_text_anim.ssd" : "vinclabattle_fail_text_anim.ssd",
            kCaptionPlace);
    // The boss's animations are mirrored from left to right.
    for (RZSSPlayer* boss : {m_ready, m_damage}) {
        if (boss) {
            boss->setScaleX(-1);
        }
    }
    show(m_damage, false);
    // Without the blow no callback would ever come, so the end is shown at once. Returning before
    // scheduleUpdate() also matters, as update() uses m_blow without a check.
    if (!m_blow) {
        m_shown = m_after;
        showHealth();
        show(m_caption, true);
        return true;
    }
    LTSSPartState place;
    // The blow's animation has a part that marks where the boss stands; its place counts from the
    // common origin.
    if (m_ready && m_blow->getPartState(place, "ready")) {
        m_ready->setPosition(kOrigin + Point{place.x, place.y});
    }
    m_blow->setCallbackWithTag("hp_gage_damage", [this](Node*) {
        m_isHit = true;
        show(m_ready, false);
        show(m_damage, true);
    });
    // The boss survives: his waiting pose comes back.
    m_blow->setCallbackWithTag("enemy_restore_posture", [this](Node*) {
        show(m_damage, false);
        show(m_ready, true);
        show(m_caption, true);
    });
    // The boss is gone: the waiting pose was hidden by the hit and stays so.
    m_blow->setCallbackWithTag("enemy_hide", [this](Node*) {
        show(m_damage, false);
        show(m_caption, true);
    });
    after(this, kStartDelay, [this] {
        show(m_blow, true);
        show(m_ready, true);
    });
    scheduleUpdate();
    return true;
}

bool VinclaBattlePopupAnimation::isAnimationFinished() const {
    return !m_blow || m_blow->isEndOfAnimation();
}

// 300 of 1200 gives 25. Values outside of the range are held at 0 or 100.
void VinclaBattlePopupAnimation::showHealth() {
    m_gauge->setPercentage(static_cast<float>(std::clamp(100 * m_shown / m_maximum, 0.0, 100.0)));
}

void VinclaBattlePopupAnimation::update(float) {
    if (!m_isHit) {
        return;
    }
    // Works in both directions and lands exactly on the end: with a step of 120, 450 goes to 400
    // and not to 330. Once there, the value stays.
    m_shown = m_shown > m_after ? std::max(m_shown - m_step, m_after)
                                : std::min(m_shown + m_step, m_after);
    showHealth();
    LTSSPartState place;
    // The boss keeps following the blow's part after the gauge has come to rest.
    if (m_damage && m_blow->getPartState(place, "damage")) {
        m_damage->setPosition(kOrigin + Point{place.x, place.y});
    }
}
