#pragma once

#include "battle/elements/Effect.h"

namespace Quest {

// The player has cut an announcement short by so many frames; what is seen with it goes on as far.
struct BannerSkip {
    int frames = 0;
};

// An announcement in the middle of the screen: a title, a number, a warning. Taps cut it short.
class Banner : public Effect {
public:
    struct Look {
        std::string file;
        RZSSTextureChangeData changes;
        ScreenDepth depth = ScreenDepth::CutIn;
        engine::Point place = {};
        // 0: it can't be cut short. Two taps must follow each other within the window.
        int tapsToSkip = 0;
        int tapWindow = 0;
        // Taps count from this frame on; the banner then fades and is over.
        int skipFrom = 0;
        // Taps lead to this frame; 0: to the end.
        int skipTo = 0;
        int fadeTicks = 0;
        // Plays each frame, however late the phone is.
        bool isSmooth = false;
    };

    Banner(BattleRun& run, const Look& look);

    void tick() override;
    bool message(const Message& message) override;
    bool showsEveryFrame() const override { return m_look.isSmooth; }

protected:
    // The player wants it over, and it is far enough.
    bool isFading() const {
        return m_look.tapsToSkip > 0 && m_taps >= m_look.tapsToSkip && player() &&
               player()->getCurrentFrame() >= m_look.skipFrom;
    }
    // From now on nothing skips it.
    void keepPlaying() { m_look.tapsToSkip = 0; }
    // It can be skipped once more.
    void awaitTaps() { m_taps = m_faded = 0; }
    // What comes once it has faded: the end, or the frame to which taps lead.
    virtual void skip();

private:
    Look m_look;
    int m_taps = 0;
    int m_window = 0;
    int m_faded = 0;
};

}  // namespace Quest
