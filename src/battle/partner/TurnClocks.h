#pragma once

#include <cstdint>

namespace Quest {

// How long each player of a battle for two takes for his turn, in seconds.
class TurnClocks {
public:
    static constexpr int TURN = 90;

    // A turn begins; after a resume the time for it is used up already.
    void startOwn(bool isUsedUp);
    void startPartners();
    // A sign of life gives the partner his whole time again, unless the player sees it count down.
    void restartPartners();
    // Whether his seconds are shown: until they have run out, or he has struck.
    bool showsPartners() const { return m_showsPartners; }
    void hidePartners() { m_showsPartners = false; }
    // A movie has stopped the battle meanwhile.
    void addPause(int seconds);

    int ownLeft() const;
    int partnersLeft() const;
    // The own turn has taken too long.
    bool isLate() const;
    // The partner is silent: first the player is told, then he may give up.
    bool isAlertDue() const;
    bool isPartnerLost() const;
    // isLate() and isAlertDue() are true only until this is called, once for each turn.
    void noteAlert() { m_isAlerted = true; }

private:
    static int64_t now();

    // When each player's turn began; 0 while his clock doesn't run.
    int64_t m_own = 0;
    int64_t m_partners = 0;
    bool m_isAlerted = false;
    bool m_showsPartners = false;
};

}  // namespace Quest
