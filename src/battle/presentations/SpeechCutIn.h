#pragma once

#include <optional>
#include <vector>

#include "battle/effects/Banner.h"
#include "battle/presentations/CutInParts.h"
#include "battle/run/EventManager.h"

class RZLabelTTF;

namespace Quest {

// What a character says, and how: at the beginning of a quest and when it is won.
struct Speech {
    int characterId = 0;
    std::string text;
    std::string voice = {};
    // The player has drawn him with the pen.
    bool isDrawn = false;
};

// The speaker's picture with a few words.
class SpeechCutIn : public Effect, public Hears<BannerSkip> {
public:
    SpeechCutIn(BattleRun& run, const Speech& speech);

    void tick() override;
    void hear(const BannerSkip& event) override;

private:
    void write(const std::string& text);
    void placeLines();

    std::optional<CutInParts> m_parts;
    // Children of the player.
    std::vector<RZLabelTTF*> m_lines;
    float m_widest = 0;
    std::string m_voice;
    int m_ticks = 0;
};

// Without words nothing is seen.
void speak(BattleRun& run, const Speech& speech);

}  // namespace Quest
