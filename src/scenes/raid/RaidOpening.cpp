/*
 * Plays the introduction of a raid's boss and then that of its super boss, and calls back when
 * both are over. The steps chain: begin starts present(false), whose end calls presented(false),
 * which starts present(true), whose end calls presented(true) and with it the owner's callback. A
 * missing boss skips straight to its presented, so the chain always takes the same path. Meanwhile
 * update keeps the character's picture on its place in the running animation.
 */
#include "scenes/raid/RaidOpening.h"

#include <cmath>

#include "engine/Touch.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/CCMask.h"

using engine::Point;

namespace {

// The figure lies between the animation and the line work, which is drawn over it.
enum Depth { DEPTH_SHOW = 20, DEPTH_FIGURE = 30, DEPTH_LINES = 40 };

}  // namespace

RaidOpening* RaidOpening::create(const Bosses& bosses, std::function<void()> ended) {
    return engine::make<RaidOpening>(bosses, std::move(ended));
}

bool RaidOpening::init(const Bosses& bosses, std::function<void()> ended) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    // Both members must be set before begin runs, as it reads them at once.
    m_bosses = bosses;
    m_ended = std::move(ended);
    setTouchPriority(TouchPriority::ABOVE_ALL);
    setKeyEnabled(true);
    scheduleUpdate();
    // A frame later, since it may end at once, when its owner doesn't have it yet.
    scheduleOnce(&RaidOpening::begin, 0);
    return true;
}

// One round of the chain. It expects m_player, m_lines and m_figure to be null, as presented
// leaves them.
void RaidOpening::present(bool isSuper) {
    const int64_t character = isSuper ? m_bosses.superCharacter : m_bosses.character;
    if (character == -1) {
        presented(isSuper);
        return;
    }
    // Narrowed to int because the "%03d" below takes one: raid 7 gives
    // "vinclabattle_bounties_name_007.png", passed in under the dummy's name.
    const auto eventId = static_cast<int>(m_bosses.eventId);
    m_player =
        RZSSPlayer::create(isSuper ? "vinclabattle_opening_introduction_ultra_boss.ssd"
                                   : "vinclabattle_opening_introduction_anim.ssd",
                           1,
                           {{"vinclabattle_bounties_name_dummy.png",
                             formatText(isSuper ? "vinclabattle_bounties_name_ultra_boss_%03d.png"
                                                : "vinclabattle_bounties_name_%03d.png",
                                        eventId)}});
    if (m_player) {
        m_player->setPosition(UtilityForKorvel::getGameWindowCenter());
        // From this mark on a tap does nothing, and the animation runs out by itself.
        m_player->setCallbackWithTag("end_skip", [this](engine::Node*) { m_canHurry = false; });
        addChild(m_player, DEPTH_SHOW);
        m_canHurry = true;
        showFigure(character);
        m_lines =
            isSuper ? nullptr
                    : RZSSPlayer::create("vinclabattle_opening_introduction_linework_anim.ssd", 1);
        if (m_lines) {
            m_lines->setPosition(UtilityForKorvel::getGameWindowCenter());
            addChild(m_lines, DEPTH_LINES);
        }
    }
    playToEnd(m_player, [this, isSuper](engine::Node*) { presented(isSuper); });
}

// Only creates the picture, hidden; the next update places and shows it, so it is never seen at a
// wrong spot.
void RaidOpening::showFigure(int64_t character) {
    constexpr Point kInMask{170, 117};
    constexpr float kScale = 0.8f;
    m_figure = CCMask::createFromCorner(
        "vinclabattle_op_c1_mask.png",
        UtilityForCharacter::getCharacterEntireFilename(static_cast<int>(character)), kInMask,
        kScale);
    if (m_figure) {
        m_figure->setVisible(false);
        addChild(m_figure, DEPTH_FIGURE);
    }
}

// The animation has an empty part where he is to be seen.
void RaidOpening::update(float) {
    if (!m_figure || !m_player) {
        return;
    }
    // The state is used only if the part was found and has a sprite at this moment; otherwise the
    // figure is hidden for the frame.
    LTSSPartState part;
    const bool isThere = m_player->getPartState(part, "character_dummy") && part.sprite;
    m_figure->setVisible(isThere);
    if (isThere) {
        // The part's place is relative to the animation, so the animation's own position is added.
        // The shifted offset is cut to whole units toward zero: x of 10.7 gives 26.7 and so 26.
        m_figure->setPosition(m_player->getPosition() +
                              Point{std::trunc(part.x + 16), std::trunc(part.y - 25)});
        m_figure->setScaleX(part.sprite->getScaleX());
        m_figure->setScaleY(part.sprite->getScaleY());
        m_figure->setRotation(part.sprite->getRotation());
        m_figure->setOpacity(part.sprite->getOpacity());
    }
}

void RaidOpening::presented(bool isSuper) {
    // The members are cleared before the nodes leave, so update and hurry find null and not a
    // removed child. Any of the three may be null already.
    for (engine::Node* part : {static_cast<engine::Node*>(std::exchange(m_player, nullptr)),
                               static_cast<engine::Node*>(std::exchange(m_lines, nullptr)),
                               static_cast<engine::Node*>(std::exchange(m_figure, nullptr))}) {
        if (part) {
            part->removeFromParent();
        }
    }
    m_canHurry = false;
    if (!isSuper) {
        present(true);
    } else if (const auto ended = std::exchange(m_ended, {})) {
        ended();
    }
}

void RaidOpening::hurry() {
    if (m_canHurry && m_player && m_player->isSkipOfAnimation()) {
        m_player->touchEnded();
    }
}

// The key counts as handled even when there is nothing to hurry.
void RaidOpening::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    hurry();
}
