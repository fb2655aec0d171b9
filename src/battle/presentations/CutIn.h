#pragma once

#include "battle/effects/Banner.h"

namespace Quest {

class Actor;

// Fills the screen before a skill or another action of a character strikes. Two taps lead on to the
// moment where it does.
class CutIn : public Banner {
public:
    struct Look {
        std::string file;
        RZSSTextureChangeData pictures;
        // A second animation behind the characters, if the first one asks for it.
        std::string background;
        // The name of an enemy's skill.
        std::string text;
        std::string subText;
        bool isSkippable = true;
        // It is neither seen nor heard, and begins where it strikes.
        bool isHidden = false;
        // Only that moment is seen.
        bool isCut = false;
        // In auto play it is cut short; 0: it isn't.
        int mostTicks = 0;
    };

    CutIn(BattleRun& run, const Look& look);

    void tick() override;

protected:
    void skip() override;

private:
    void write(const Look& look);
    void followText();
    // The first frame that matters for the battle.
    int strikingFrame() const;

    engine::Node* m_text = nullptr;
    int m_strikingFrame = 0;
    int m_ticksLeft;
};

}  // namespace Quest
