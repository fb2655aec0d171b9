/*
 * Plays one animation tick by tick and ends the element after it. Both constructors build the node
 * first; then it is put at a fixed place or beside a fighter's figure. Each move follows the
 * figure, waits out the delay, and only then advances the animation and looks for marks.
 */
#include "scenes/arenafight/FightEffect.h"

#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/Figure.h"
#include "ui/elements/Parts.h"

namespace arenafight {

FightEffect::FightEffect(FightView& view, FighterId id, EffectLook look)
    : FightElement(view), m_id(id), m_look(std::move(look)) {
    build();
    // Reserves and captains have no figure.
    if (!view.figure(id)) {
        // Only marks the effect as ended; moveWithFigure then finds no figure and returns.
        end();
    }
    moveWithFigure();
}

FightEffect::FightEffect(FightView& view, const engine::Point& place, EffectLook look)
    : FightElement(view), m_look(std::move(look)), m_isPlaced(true) {
    build();
    m_node->setPosition(place);
}

void FightEffect::build() {
    placeOnField(engine::Node::create(), m_look.depth);
    m_player = m_look.file.empty()
                   ? nullptr
                   : addAnimation(*m_node, m_look.file, 1, m_look.offset, 0, m_look.changes);
    if (m_player) {
        m_player->setReverse(m_look.isMirrored);
        m_player->setVisible(m_look.delay == 0);
    }
}

void FightEffect::moveWithFigure() {
    const Figure* const figure = m_view.figure(m_id);
    // An effect that doesn't follow is placed once and stays there when the figure walks on.
    if (!figure || (m_isPlaced && !m_look.follows)) {
        return;
    }
    m_isPlaced = true;
    // An effect that follows him doesn't fly away with him.
    m_node->setVisible(!m_look.follows || figure->fighter().stands());
    m_node->setPosition(m_look.height == EffectLook::Height::Middle ? figure->middle()
                        : m_look.height == EffectLook::Height::Bar  ? figure->barPlace()
                                                                    : figure->place());
    if (m_look.besideFigure != 0) {
        m_node->setZOrder(figure->depth() + m_look.besideFigure);
    }
}

// Some effects knock at what they hit.
void FightEffect::strikeAtMarks() {
    constexpr int kSteps = 3;
    constexpr int kWidth = 10;
    if (isAtMark(*m_player, "knockback")) {
        if (Figure* const figure = m_view.figure(m_id)) {
            figure->shake(kSteps, kWidth);
        }
        m_view.shake();
    }
}

void FightEffect::move() {
    moveWithFigure();
    // The figure is followed during the wait, too. With a delay of 2, two ticks pass hidden and
    // the third shows the animation.
    if (m_look.delay > 0) {
        --m_look.delay;
        return;
    }
    if (!m_player || m_player->isEndOfAnimation()) {
        end();
        return;
    }
    m_player->setVisible(true);
    m_player->next();
    strikeAtMarks();
}

}  // namespace arenafight
