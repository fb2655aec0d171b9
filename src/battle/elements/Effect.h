#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {

// Plays an animation once and goes. One that is missing has ended.
class Effect : public BaseScreenElement {
public:
    template <class Depth>
    Effect(BattleRun& run, const std::string& file, const engine::Point& position, Depth depth,
           const RZSSTextureChangeData& changes = {})
        : BaseScreenElement(run), m_player(RZSSPlayer::create(file, 1, changes)) {
        if (m_player) {
            m_player->stop();
            m_player->setPosition(position);
            place(m_player, depth);
        }
    }

    // The director waits for it.
    void hold(Wait wait);
    // Once, at the first frame with the mark, or at the end.
    void onMark(const std::string& mark, std::function<void()> hit);
    void onEnd(std::function<void()> then) { onMark({}, std::move(then)); }
    // At that frame, or at the end of a shorter animation.
    void atFrame(int frame, std::function<void()> act);
    // At each frame with the mark, and so many ticks later.
    void onEachMark(const std::string& mark, std::function<void()> act, int ticksLater = 0);

    // -1: no frame has it.
    int lastFrameOf(const std::string& mark) const;
    // Nobody waits for it from that frame on.
    void letGoAt(int frame) {
        atFrame(frame, [this] { m_holds.clear(); });
    }
    // It is seen that many ticks later.
    void setDelay(int ticks);

    void startAt(int frame) {
        if (m_player && frame < m_player->getTotalFrame()) {
            m_player->specifyFrame(frame);
        }
    }
    // None when it's missing.
    int frames() const { return m_player ? m_player->getTotalFrame() : 0; }
    void setScale(float scale) {
        if (m_player) {
            m_player->setScale(scale);
        }
    }
    void setRotation(float degrees) {
        if (m_player) {
            m_player->setRotation(degrees);
        }
    }
    void setMirrored(bool isMirrored) {
        if (m_player) {
            m_player->setReverse(isMirrored);
        }
    }

    void tick() override;

protected:
    RZSSPlayer* player() const { return m_player; }
    virtual bool isOver() const { return !m_player || m_player->isEndOfAnimation(); }

private:
    struct Due {
        // -1: at the end.
        int frame = -1;
        std::function<void()> act;
    };
    void actUpTo(int frame, bool isEnd);

    engine::Ref<RZSSPlayer> m_player;
    std::vector<Due> m_due;
    std::vector<Waits::Hold> m_holds;
    int m_delay = 0;
};

}  // namespace Quest
