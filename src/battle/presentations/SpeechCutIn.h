#pragma once

#include <vector>

#include "battle/effects/Effect.h"

class RZLabelTTF;

namespace Quest {

// A character's picture with a few words, at the beginning of a quest and when it is won.
class SpeechCutIn : public Effect {
public:
    SpeechCutIn(BattleRun& run, int characterId, const std::string& text);

    void tick() override;

private:
    void follow();

    engine::Ref<RZSSPlayer> m_background;
    // Children of the player's parent.
    engine::Node* m_picture = nullptr;
    std::vector<RZLabelTTF*> m_lines;
    float m_widest = 0;
};

// The voice comes a second later.
void speak(BattleRun& run, int characterId, const std::string& text, const std::string& voice);

}  // namespace Quest
