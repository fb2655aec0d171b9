#pragma once

#include <functional>
#include <set>
#include <string>

#include "framework/core/WeakPointer.h"

class RZNormalScene;

// All that the arena has to tell when the player comes, one after the other. It always comes to its
// end, for until then he can't leave.
class ArenaAnnouncements : public WeakTarget {
public:
    struct Listener {
        // The button shows tickets only once they were told.
        std::function<void()> ticketsChanged;
        std::function<void()> gradeChanged;
        // Where the defence crew is changed; resume() goes on.
        std::function<void()> editDefence;
        std::function<void()> ended;
        // The server didn't answer.
        std::function<void()> failed;
    };

    ArenaAnnouncements(RZNormalScene& screen, Listener listener);

    bool hasAny() const;
    void start() { next(); }
    // After another screen.
    void resume();
    // What the player has, less what he isn't told of yet.
    int getTicketsToShow() const;

private:
    struct Row {
        bool (ArenaAnnouncements::*isDue)() const;
        void (ArenaAnnouncements::*tell)();
        bool isStart = false;
    };
    static const Row kRows[];

    void next();

    bool hasEnd() const;
    bool hasSeasonStart() const;
    bool hasPhaseStart() const;
    bool hasPastDefences() const;
    bool isDefenceTooDear() const;
    bool hasDefences() const;
    bool hasInvalidFight() const;
    bool hasLostFight() const;
    bool hasGifts() const;

    void tellEnd();
    void tellSeasonStart();
    void tellPhaseStart();
    void tellPastDefences();
    void checkDefence();
    void tellDefences();
    void tellInvalidFight();
    void tellLostFight();
    void tellGifts();

    void confirmChange();
    void offerDefence();
    void collectDefences(bool isTold);

    RZNormalScene& m_screen;
    const Listener m_listener;
    // Changes whose receipt went out in this visit.
    std::set<std::string> m_confirmed;
    bool m_areDefencesCollected = false;
    bool m_isDefenceChecked = false;
    bool m_areGiftsTold = false;
    bool m_isAway = false;
};
