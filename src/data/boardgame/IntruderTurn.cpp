/*
 * Leads the intruder from his arrival through his moves to the meeting with the ship and his end.
 * Each stage shows a step and changes the kept play around it, and the callbacks in m_ways hand
 * control back to the voyage. Where the area has no intruder to show, moving, meeting and ending
 * go on without a step, so the play doesn't get stuck. A meeting stops at a question, and the
 * answer leads to end by way of fleeing or a battle.
 */
#include "data/boardgame/IntruderTurn.h"

#include <utility>

// Needs an area with an intruder. He is put on his spot only after the step has been shown: with
// to at 12, at becomes 12 and to becomes 0.
void IntruderTurn::come() {
    m_table.show({.kind = BoardStep::Kind::Intruder,
                  .to = m_table.play().intruder.to,
                  .boss = *m_table.area->intruder,
                  .intrusion = BoardStep::Intrusion::Comes},
                 [this] {
                     BoardIntruder& comer = m_table.play().intruder;
                     comer.at = std::exchange(comer.to, 0);
                     comer.hasCome = true;
                     m_ways.finishMove();
                 });
}

void IntruderTurn::setOut() {
    BoardIntruder& intruder = m_table.play().intruder;
    const BoardSpot& goal = *m_table.map.find(intruder.to);
    // Worked out before the step, since arriving changes isBlockBroken. A block that is broken
    // already isn't broken twice.
    const bool breaksBlock = goal.kind == SpotKind::RouteBlock && !intruder.isBlockBroken;
    const auto arrived = [this, breaksBlock] {
        BoardIntruder& mover = m_table.play().intruder;
        if (breaksBlock) {
            mover.isBlockBroken = mover.pendingBlockBroken;
        }
        mover.at = std::exchange(mover.to, 0);
        mover.step = IntruderStep::SetsOut;
        // The spot has to be updated by now, as this compares where the two stand.
        m_table.record.isAtIntruder() ? meet() : m_ways.beginTurn();
    };
    if (!m_table.area || !m_table.area->intruder) {
        arrived();
        return;
    }
    m_table.show({.kind = BoardStep::Kind::Intruder,
                  .from = intruder.at,
                  .to = intruder.to,
                  .boss = *m_table.area->intruder,
                  .intrusion = BoardStep::Intrusion::Moves,
                  .breaksBlock = breaksBlock},
                 arrived);
}

void IntruderTurn::meet() {
    BoardPlay& play = m_table.play();
    play.intruder.at = play.spot;
    play.intruder.to = 0;
    play.phase = BoardPhase::Intruder;
    play.intruder.step = IntruderStep::MeetsShip;
    // Saved before anything is shown, so that a play taken up again finds itself at the meeting.
    m_table.record.save();
    if (!m_table.area || !m_table.area->intruder) {
        play.intruder.at = 0;
        goOn();
        return;
    }
    // A copy, because the callback runs after this method has returned. The question it shows has
    // no follow-up: the player's answer moves the play on.
    const BoardBoss boss = *m_table.area->intruder;
    m_table.show({.kind = BoardStep::Kind::Intruder,
                  .to = play.spot,
                  .boss = boss,
                  .intrusion = BoardStep::Intrusion::Meets},
                 [this, boss] {
                     m_table.show({.kind = BoardStep::Kind::IntruderAsks,
                                   .boss = boss,
                                   .points = m_table.getPoints(boss)});
                 });
}

// The reader sets Fled and clears his spots and triggers. askUnsure saves that before end runs,
// and end reads the step to tell fleeing from a defeat.
void IntruderTurn::flee() {
    const auto read = [this](const JsonTree&) {
        BoardIntruder& intruder = m_table.play().intruder;
        intruder.trigger = intruder.pendingTrigger = 0;
        intruder.at = intruder.to = 0;
        intruder.step = IntruderStep::Fled;
        return ASYNC_RESULT_SUCCESS;
    };
    m_table.askUnsure({.path = "/map_games/trade", .body = m_table.body(), .needsReply = false},
                      read, [this] { end(); });
}

void IntruderTurn::end() {
    BoardIntruder& intruder = m_table.play().intruder;
    // Read now, because goOn sets the step back to SetsOut.
    const bool isBeaten = intruder.step == IntruderStep::Beaten;
    const auto ended = [this, isBeaten] {
        BoardIntruder& gone = m_table.play().intruder;
        if (isBeaten) {
            // The pending value is shown as the step's factor first and becomes the valid one
            // afterwards. With 0.5 pending, clear ends at 0.5 and pendingClear at 0.
            gone.clear = std::exchange(gone.pendingClear, 0.f);
            gone.at = 0;
        }
        goOn();
    };
    if (!m_table.area || !m_table.area->intruder) {
        ended();
        return;
    }
    m_table.show(
        {.kind = BoardStep::Kind::Intruder,
         .to = m_table.play().spot,
         .boss = *m_table.area->intruder,
         .factor = intruder.pendingClear,
         .intrusion = isBeaten ? BoardStep::Intrusion::Beaten : BoardStep::Intrusion::Fled},
        ended);
}

// With the intruder gone, the ship gets what the spot has for it.
void IntruderTurn::goOn() {
    BoardPlay& play = m_table.play();
    play.intruder.step = IntruderStep::SetsOut;
    play.phase = BoardPhase::Arrived;
    m_table.record.save();
    const SpotKind kind = m_table.spot()->kind;
    // The phase is saved as Arrived before this choice. The spot is carried out for the last boss
    // or when its kind matches lastKind; any other spot just finishes the move.
    if (kind == SpotKind::LastBoss || static_cast<int>(kind) == play.lastKind) {
        m_ways.doSpot();
    } else {
        m_ways.finishMove();
    }
}
