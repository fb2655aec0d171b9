#pragma once

#include <string>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"

namespace Quest {

class Actor;

// What a character says, beside it. A tap on the field ends it.
class SpeechBalloon : public BaseScreenElement {
public:
    // Without a point it stands where the character does; without a length it stays as long as its
    // lines take to read.
    SpeechBalloon(BattleRun& run, const Actor& speaker, const std::string& text,
                  const engine::Point& point = {}, int ticks = 0);
    // Ends the voice, too.
    ~SpeechBalloon() override;

    void speak(const std::string& voice);
    bool isOfEnemy() const { return m_isOfEnemy; }

    void tick() override;
    bool message(const Message& message) override;

private:
    bool m_isOfEnemy;
    int m_ticksLeft;
    // -1: none.
    int m_voice = -1;
    Waits::Hold m_wait;
};

// Begins the next line of what characters say to each other at a wave's beginning. False when
// nobody says anything more.
bool sayNextLine(BattleRun& run);
// Whether certain characters have met who have something to say; they begin then.
bool beginChat(BattleRun& run);

}  // namespace Quest
