/*
 * Runs callbacks along the frames of an animation. Each stands in m_due with its frame until
 * tick() gets there; what is left, including those with frame -1, acts when the animation is over,
 * just before end(). Without a player that is the first tick.
 */
#include "battle/effects/Effect.h"

#include <utility>

#include "battle/flow/BattleRun.h"

namespace Quest {

void Effect::hold(Wait wait) {
    m_holds.push_back(m_run.waits->hold(wait));
}

void Effect::onMark(const std::string& mark, std::function<void()> hit) {
    const int frame = m_player && !mark.empty() ? m_player->getFrameNoOfTag(mark) : -1;
    m_due.push_back({frame, std::move(hit)});
}

// Unlike onMark(), this stores nothing without a player. A shifted frame that lies past the last
// one acts at the end.
void Effect::onEachMark(const std::string& mark, std::function<void()> act, int ticksLater) {
    for (const int frame : m_player ? m_player->getAllFrameNoOfTag(mark) : std::vector<int>()) {
        m_due.push_back({frame + ticksLater, act});
    }
}

void Effect::tick() {
    if (hasEnded()) {
        return;
    }
    const bool isOver = !m_player || m_player->isEndOfAnimation();
    actUpTo(m_player ? m_player->getCurrentFrame() : 0, isOver);
    if (isOver) {
        end();
    } else {
        m_player->next();
    }
}

void Effect::actUpTo(int frame, bool isEnd) {
    // What acts may ask for more.
    std::vector<Due> due;
    // The list is emptied first, so what an action adds goes into the new one and waits for a
    // later tick. With 5, 12 and -1 due, frame 6 runs the first and keeps the others.
    for (Due& one : std::exchange(m_due, {})) {
        const bool isNow = isEnd || (one.frame >= 0 && one.frame <= frame);
        (isNow ? due : m_due).push_back(std::move(one));
    }
    for (const Due& one : due) {
        one.act();
    }
}

}  // namespace Quest
