/*
 * Holds back what a passive skill has done until it can be seen, then shows it as a healing
 * number, or as a raise with a balloon and a plate. Each sign asks isDue() on every move until it
 * may appear. Signs whose owner was still on his way queue up through the view's list of signs,
 * and a raise among them keeps the other figures dimmed for a while.
 */
#include "scenes/arenafight/PassiveSign.h"

#include <algorithm>
#include <string>

#include "scenes/arenafight/EffectPlates.h"
#include "scenes/arenafight/FightEffect.h"
#include "scenes/arenafight/FightFilm.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/Figure.h"
#include "scenes/arenafight/HitEffects.h"
#include "scenes/arenafight/Numbers.h"

namespace arenafight {

void showPassiveBalloon(FightView& view, FighterId id, const char* word) {
    if (id == NOBODY) {
        return;
    }
    const std::string side = view.fight()[id].team == Team::Own ? "self_" : "enemy_";
    view.add<FightEffect>(
        id, EffectLook{.file = "zurovez_eraro_battle_status_balloon_" + side + word + ".ssd",
                       .depth = depth::BALLOON + 1,
                       .height = EffectLook::Height::Bar});
}

bool PassiveSign::hides(FighterId id) const {
    // True only while the sign waits: once shown, it either counts its ticks down or has ended.
    return m_ticksLeft == 0 && m_event.kind == EventKind::RaiseBegins &&
           isRaisedBy(m_view.fight(), m_event, id);
}

bool PassiveSign::isDue() {
    // A captain's film goes round until all has been told of him.
    if (m_view.isOpening() &&
        std::ranges::any_of(m_view.all<FightFilm>(), [](const FightFilm* film) {
            return film->isHeldFor() && !film->hasPassed("loop_start");
        })) {
        return false;
    }
    const Figure* const figure = m_view.figure(m_event.by);
    if (figure && !figure->hasArrived()) {
        // Stays set after the owner has arrived, and from then on makes the sign queue. An owner
        // who is in place from the start never sets it, so his sign appears without waiting for
        // others.
        m_isNewcomers = true;
        return false;
    }
    if (!m_isNewcomers) {
        return true;
    }
    // The oldest one comes first, and all whom it heals come with it.
    for (const PassiveSign* const sign : m_view.all<PassiveSign>()) {
        if (sign == this) {
            break;
        }
        // Only older signs are looked at. With a raise A, healings B and C and a raise D in this
        // order, B and C appear as soon as A is being shown, while D waits until all three are
        // gone.
        if (!isHealing() || (sign->m_ticksLeft == 0 && !sign->isHealing())) {
            return false;
        }
    }
    return true;
}

void PassiveSign::show() {
    if (isHealing()) {
        m_view.add<HealingNumber>(m_event);
        return;
    }
    // Those of active skills are seen when their effect is chosen.
    if (static_cast<Source>(m_event.cause) != Source::ActiveSkill) {
        showRaise(m_view, m_event);
    }
    showPassiveBalloon(m_view, m_event.by, "exert");
    showPlate(m_view, m_event);
}

// A skill dims the others itself.
void PassiveSign::dimOthers(bool isDimmed) {
    if (!m_view.isSkillShown()) {
        for (Figure* const figure : m_view.all<Figure>()) {
            figure->setDimmed(isDimmed && figure->id() != m_event.by);
        }
    }
}

void PassiveSign::move() {
    constexpr int kNewcomersTicks = 41;
    if (m_ticksLeft > 0) {
        if (--m_ticksLeft == 0) {
            end();
            // The next one would dim them again at once.
            if (std::ranges::none_of(m_view.all<PassiveSign>(), [](PassiveSign* next) {
                    return next->isDue() && next->m_isNewcomers && !next->isHealing();
                })) {
                dimOthers(false);
            }
        }
    } else if (isDue()) {
        show();
        // Only a newcomer's raise keeps its turn, for 41 ticks. Other signs end at once, since
        // what show() has added to the view lives on without them.
        if (m_isNewcomers && !isHealing()) {
            m_ticksLeft = kNewcomersTicks;
            dimOthers(true);
        } else {
            end();
        }
    }
}

}  // namespace arenafight
