/*
 * Runs callbacks in step with an animation that plays once. The registering methods fill one list
 * of frames and callbacks; tick() waits out the delay, runs what is due, then steps the player or
 * ends the element. What is still listed when the animation is over runs then, whatever its frame.
 */
#include "battle/elements/Effect.h"

#include <algorithm>
#include <utility>

#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

// Marks may say more behind their name.
std::vector<int> framesOf(const RZSSPlayer* player, std::string_view mark) {
    std::vector<int> frames;
    for (int frame = 0; player && !mark.empty() && frame < player->getTotalFrame(); ++frame) {
        const auto texts = player->getUserData(frame);
        if (std::ranges::any_of(texts,
                                [mark](const auto& text) { return text.starts_with(mark); })) {
            frames.push_back(frame);
        }
    }
    return frames;
}

}  // namespace

void Effect::hold(Wait wait) {
    m_holds.push_back(m_run.waits->hold(wait));
}

void Effect::onMark(const std::string& mark, std::function<void()> hit) {
    const int frame = m_player && !mark.empty() ? m_player->getFrameNoOfTag(mark) : -1;
    m_due.push_back({frame, std::move(hit)});
}

// Without a matching frame nothing is queued, not even for the end. A frame pushed past the last
// one by ticksLater runs at the end.
void Effect::onEachMark(const std::string& mark, std::function<void()> act, int ticksLater) {
    for (const int frame : framesOf(m_player.get(), mark)) {
        m_due.push_back({frame + ticksLater, act});
    }
}

void Effect::atFrame(int frame, std::function<void()> act) {
    m_due.push_back({frame, std::move(act)});
}

int Effect::lastFrameOf(const std::string& mark) const {
    const std::vector<int> frames = framesOf(m_player.get(), mark);
    return frames.empty() ? -1 : frames.back();
}

void Effect::setDelay(int ticks) {
    // A missing animation is over at once.
    m_delay = m_player ? ticks : 0;
    setVisible(m_delay <= 0);
}

void Effect::tick() {
    if (hasEnded()) {
        return;
    }
    // With a delay of 3, two ticks stay hidden, the third shows the first frame, and only the
    // fourth runs callbacks and steps the player.
    if (m_delay > 0) {
        setVisible(--m_delay == 0);
        return;
    }
    const bool isOver = this->isOver();
    actUpTo(m_player ? m_player->getCurrentFrame() : 0, isOver);
    if (isOver) {
        end();
    } else if (m_player) {
        m_player->next();
    }
}

void Effect::actUpTo(int frame, bool isEnd) {
    // What is done here may ask for more, and so add to the list.
    std::vector<Due> due;
    // At frame 12, entries for 10 and 12 run, while 15 and -1 go back into the list. Comparing
    // with <= also catches frames that startAt() has jumped over.
    for (Due& one : std::exchange(m_due, {})) {
        const bool isNow = isEnd || (one.frame >= 0 && one.frame <= frame);
        (isNow ? due : m_due).push_back(std::move(one));
    }
    for (const Due& one : due) {
        one.act();
    }
}

}  // namespace Quest
