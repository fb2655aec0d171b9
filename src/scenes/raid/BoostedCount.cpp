/*
 * Shows a number of raid rewards and, if a bonus has raised it, counts it up from the base to the
 * total. After a pause boost() plays an effect, whose mark calls beginCounting(); that adds the
 * badge and the factor, starts a looping sound and turns on update(). The count and the sound end
 * together at the total, or the sound ends earlier if the node leaves the stage.
 */
#include "scenes/raid/BoostedCount.h"

#include <algorithm>

#include "engine/AtlasLabel.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::vinclabattle_areaselect;

namespace {

constexpr float kPause = 1.5f;

}  // namespace

// Static, because init() stores only the address of the places. Any other Places handed to
// create() must outlive the node too.
const BoostedCount::Places& BoostedCount::tickets() {
    static const Places places{RESULT_GET_TREASURE_EXCHANGE_TICKET_TEXT,
                               RESULT_VINCLA_EFFECT_EVENT_BONUS, RESULT_VINCLA_UP_ICON_EVENT_BONUS,
                               RESULT_VINCLA_LABEL_EVENT_BONUS};
    return places;
}

const BoostedCount::Places& BoostedCount::superCoins() {
    static const Places places{
        RESULT_GET_SUPER_BOSS_TICKET_TEXT, RESULT_SUPER_BOSS_EFFECT_EVENT_BONUS,
        RESULT_SUPER_BOSS_UP_ICON_EVENT_BONUS, RESULT_SUPER_BOSS_LABEL_EVENT_BONUS};
    return places;
}

BoostedCount* BoostedCount::create(const RaidCard::Tickets& tickets, const Places& places,
                                   float up) {
    return engine::make<BoostedCount>(tickets, places, up);
}

bool BoostedCount::init(const RaidCard::Tickets& tickets, const Places& places, float up) {
    if (!Node::init()) {
        return false;
    }
    m_tickets = tickets;
    m_places = &places;
    m_up = up;
    m_shown = tickets.base;
    m_label = RZLabelTTF::createNormalFont("", places.count.getFontPattern());
    m_label->setPosition(places.count.getPoint() + engine::Point{0, up});
    addChild(m_label);
    show();
    // Equal numbers mean there was no bonus: the base stays as it is, without effect, badge or
    // sound.
    if (tickets.total != tickets.base) {
        scheduleOnce(&BoostedCount::boost, kPause);
    }
    return true;
}

void BoostedCount::show() {
    m_label->setString(std::to_string(m_shown));
}

void BoostedCount::boost(float) {
    RZSSPlayer* effect = RZSSPlayer::create(m_places->effect.getFilename(), 1);
    if (effect) {
        effect->setPosition(m_places->effect.getPoint() + engine::Point{0, m_up});
        addChild(effect, 1);
    }
    // Counting hangs on the mark in the animation and not on a timer, so the mark's name has to
    // match the one in the effect's data.
    playToMark(
        effect, "team_ranking_result_point", [this](engine::Node*) { beginCounting(); },
        AtEnd::Goes);
}

void BoostedCount::beginCounting() {
    const engine::Point up{0, m_up};
    engine::Sprite* badge = UtilityForLayout::safeCreateForCCSprite(m_places->badge.getFilename());
    constexpr float kScale = 1.2f;
    badge->setScale(kScale);
    badge->setPosition(m_places->badge.getPoint() + up);
    addChild(badge, 1);
    auto* factor = engine::AtlasLabel::create(m_tickets.coefficient, "font_acquisition_result.png",
                                              10, 18, '%');
    factor->setScale(kScale);
    factor->setAnchorPoint({0, 0.5f});
    factor->setPosition(m_places->coefficient.getPoint() + up);
    addChild(factor, 1);
    m_label->setColor(RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_YELLOW));
    // The handle is kept because a looping sound goes on until stopSound() is called with it.
    m_sound = SoundManager::playLoopSE("se_system_gauge.ogg");
    scheduleUpdate();
}

void BoostedCount::update(float) {
    constexpr int kFrames = 60;
    // The + 1 keeps the step above zero for totals below 60, and min() stops at the exact total.
    // From 100 to 150 the step is 150 / 60 + 1 = 3, so the end comes on the 17th frame. The step
    // is per frame and ignores the time passed, so the duration follows the frame rate.
    m_shown = std::min(m_shown + m_tickets.total / kFrames + 1, m_tickets.total);
    show();
    if (m_shown == m_tickets.total) {
        stopSound();
        unscheduleUpdate();
    }
}

// A handle of -1 means that nothing is playing. Resetting it makes a second call harmless, as when
// onExit() follows a finished count.
void BoostedCount::stopSound() {
    if (m_sound != -1) {
        SoundManager::stopSE(std::exchange(m_sound, -1));
    }
}

// Covers a player who leaves in the middle of the count, when update() would no longer get to stop
// the loop.
void BoostedCount::onExit() {
    stopSound();
    Node::onExit();
}
