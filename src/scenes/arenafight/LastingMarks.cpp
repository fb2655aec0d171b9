/*
 * Keeps animations on a fighter for as long as something lasts: a running state, a shield or a
 * full gauge. Each element asks the fight anew in move() and ends itself once the figure is
 * missing or the fighter has fallen. The bubble and the glow also remember what they saw the last
 * time, since it is the change that starts an animation. Players run only as far as next() is
 * called here, so one that is skipped stands still.
 */
#include "scenes/arenafight/LastingMarks.h"

#include <utility>

#include "arenafight/rules/Health.h"
#include "arenafight/rules/Skills.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/Figure.h"
#include "ui/elements/Parts.h"

namespace arenafight {
namespace {

constexpr int kOnce = 1;
constexpr int kMarkForEver = 0;

}  // namespace

StateMark::StateMark(FightView& view, FighterId id, State state, const std::string& file)
    : FightElement(view), m_id(id), m_state(state) {
    placeOnField(engine::Node::create(), depth::EFFECT);
    m_player = addAnimation(*m_node, file, kMarkForEver, {}, 0);
}

void StateMark::move() {
    const Fighter& fighter = m_view.fight()[m_id];
    const Figure* const figure = m_view.figure(m_id);
    // A mark whose animation could not be made ends on its first move, as does one whose state is
    // over. The lines below can therefore use both pointers unchecked.
    if (!m_player || !figure || fighter.hasFallen() || !fighter.has(m_state)) {
        end();
        return;
    }
    // Hidden while he is out for a while, or shows instead how he fails in his confusion.
    const bool isFailing =
        !fighter.motions.empty() && fighter.motions.front().kind == MotionKind::Fail;
    m_node->setVisible(fighter.stands() && (m_state != State::Confused || !isFailing));
    m_node->setPosition(figure->middle());
    // Set anew each time, so that the mark stays just before its own figure even when that
    // figure's depth changes.
    m_node->setZOrder(figure->depth() + 1);
    m_player->next();
}

ShieldBubble::ShieldBubble(FightView& view, FighterId id) : FightElement(view), m_id(id) {
    constexpr const char* kFile = "zurovez_eraro_Character_effect_damage_shield_";
    placeOnField(engine::Node::create(), depth::EFFECT);
    // All three phases are made at once and hidden, so that show() only has to switch between
    // them. A player may be null, which is why each use of them checks first.
    const auto add = [&](const char* phase, int loop) {
        RZSSPlayer* const player =
            addAnimation(*m_node, std::string(kFile) + phase + ".ssd", loop, {}, 0);
        if (player) {
            player->setReverse(view.fight()[id].team == Team::Other);
            player->setVisible(false);
        }
        return player;
    };
    m_rising = add("standby", kOnce);
    m_staying = add("idle", kMarkForEver);
    m_breaking = add("break", kOnce);
}

// With null it hides all three and leaves m_shown empty, so that move() has nothing to play. A
// phase is rewound when it is shown, because the same players serve again when a later shield
// rises.
void ShieldBubble::show(RZSSPlayer* player) {
    for (RZSSPlayer* const other : {m_rising, m_staying, m_breaking}) {
        if (other) {
            other->setVisible(other == player);
        }
    }
    if (player) {
        player->head();
    }
    m_shown = player;
}

void ShieldBubble::move() {
    const Figure* const figure = m_view.figure(m_id);
    if (!figure || m_view.fight()[m_id].hasFallen()) {
        end();
        return;
    }
    m_node->setPosition(figure->place());
    const Fighter& fighter = m_view.fight()[m_id];
    // Whoever is out for a while keeps his bubble, unseen.
    m_node->setVisible(fighter.stands());
    const bool isNow = isShielded(m_view.fight(), fighter);
    // The exchange stores the new answer while the old one is compared, so each change starts one
    // animation. As m_wasShielded begins as false, a fighter who already has a shield sees it rise
    // on the first move.
    if (isNow != std::exchange(m_wasShielded, isNow)) {
        show(isNow ? m_rising : m_breaking);
    }
    if (!m_shown) {
        return;
    }
    m_shown->next();
    // Rising leads to staying, and breaking leads to nothing. The element itself stays after a
    // break, ready for the next shield.
    if (m_shown != m_staying && m_shown->isEndOfAnimation()) {
        show(m_shown == m_rising ? m_staying : nullptr);
    }
}

GaugeGlow::GaugeGlow(FightView& view, FighterId id)
    : FightElement(view), m_id(id), m_behind(engine::Node::create()) {
    placeOnField(engine::Node::create(), depth::EFFECT);
    // A child before the field's figures can't also lie behind them.
    view.field().addChild(m_behind, depth::BEHIND_FIGURES);
}

GaugeGlow::~GaugeGlow() {
    // This node hangs in the field and not under m_node, and letting go of the Ref alone would not
    // take it out of there.
    m_behind->removeFromParent();
}

void GaugeGlow::start(bool isSuper) {
    const std::string side = m_view.fight()[m_id].team == Team::Own ? "player" : "enemy";
    const std::string name = isSuper ? "zurovez_eraro_superskill_" : "zurovez_eraro_gauge_";
    // The lights hold bare pointers to children of both nodes, so the list is emptied together
    // with them.
    m_lights.clear();
    m_node->removeAllChildren();
    m_behind->removeAllChildren();
    for (const char* const place : {"_front", "_back"}) {
        engine::Node& parent = place[1] == 'f' ? *m_node : *m_behind;
        const std::string end = "_chara_effect_" + side + place + ".ssd";
        m_lights.push_back({addAnimation(parent, name + "MAX" + end, kOnce, {}, 0),
                            isSuper ? name + "LOOP" + end : std::string()});
    }
}

// The light of a super skill is played again and again, until he can't use that.
void GaugeGlow::play(Light& light) {
    if (!light.player) {
        return;
    }
    light.player->next();
    if (!light.player->isEndOfAnimation()) {
        return;
    }
    // Even the looping light is played once per round, so that each end is a chance to stop: a
    // round that has begun is finished before the light goes.
    if (light.loop.empty() || !m_wasSuper) {
        removePart(light.player);
    } else if (light.player->getFileName() != light.loop) {
        light.player->setAnimation(light.loop, kOnce);
    } else {
        light.player->head();
    }
}

void GaugeGlow::move() {
    const Fighter& fighter = m_view.fight()[m_id];
    const Figure* const figure = m_view.figure(m_id);
    if (!figure || fighter.hasFallen()) {
        end();
        return;
    }
    const bool isFull = fighter.isGaugeFull() && fighter.gaugeSize() > 0 && fighter.stands();
    const bool hasSuper = isFull && canUseSuperSkill(m_view.fight(), fighter);
    const bool isSuper = hasSuper && !fighter.has(State::Bound) && !fighter.has(State::SkillBound);
    // A fighter who has his super skill ready but is bound gets its first light without the loop,
    // as hasSuper is true and isSuper false. When the bond ends, isSuper turns true and the lights
    // start anew, this time with the loop.
    if (isFull && (!m_wasFull || (isSuper && !m_wasSuper))) {
        start(hasSuper);
    }
    m_wasFull = isFull;
    // Has to be set before the lights are played, since play() reads it to decide about another
    // round.
    m_wasSuper = isSuper;
    // While a skill is shown the lights are hidden and not moved on, so they continue later from
    // the frame where they stopped.
    const bool isShown = isFull && !m_view.isSkillShown();
    m_node->setVisible(isShown);
    m_behind->setVisible(isShown);
    if (isShown) {
        m_node->setPosition(figure->middle());
        m_behind->setPosition(figure->middle());
        m_node->setZOrder(figure->depth() + 1);
        for (Light& light : m_lights) {
            play(light);
        }
    }
}

}  // namespace arenafight
