#pragma once

#include <optional>

#include "battle/effects/Banner.h"
#include "battle/presentations/CutInParts.h"

namespace Quest {

// Fills the screen before a skill or another action of a character strikes. Two taps lead on to the
// moment where it does.
class CutIn : public Banner {
public:
    CutIn(BattleRun& run, const CutInLook& look);
    // Whatever it has muted is heard again.
    ~CutIn() override;

    void tick() override;
    bool wasSkipped() const { return m_wasSkipped; }

protected:
    void skip() override;

private:
    void setUpSounds(const CutInLook& look);
    // Where two taps lead from here; the present frame when nothing lies ahead.
    int frameAhead() const;
    void playOnFrom(int frame);
    void setVolume(float volume);
    void raiseMusic();

    // Where two taps lead first, and whether two more lead from there to the end.
    int m_skipFrame = 0;
    // While it fades: the frame that was ahead when the taps came.
    std::optional<int> m_fadesTo;
    bool m_goesToEnd;
    bool m_hidesWhenSkipped;
    // Whether a skip ends the sounds that play: not in a cut-in that is left without fading.
    bool m_silencesWhenSkipped;
    int m_ticksLeft;
    bool m_fadesIn;
    // The frames at which characters arrive.
    std::vector<int> m_arrivals;
    bool m_wasSkipped = false;
    bool m_isMuted = false;
    bool m_isMusicLow = false;
    // None when nothing of it is seen.
    std::optional<CutInParts> m_parts;
};

}  // namespace Quest
