#pragma once

#include <functional>
#include <map>
#include <vector>

#include "scenes/arenafight/FightElement.h"
#include "ui/animation/RZSSPlayer.h"

namespace arenafight {

// An animation over the whole fight: its start, who enters, a skill's cut-in, its end. Those that
// the player must see come one after the other, and the fight waits for them. One that is missing
// has ended at once.
class FightFilm : public FightElement {
public:
    // The mark at which the striker goes, and with him what plays behind him.
    static constexpr const char* STRIKER_GOES = "cutin_chara_off";
    // Goes with a part of the film, where that has a place. It is seen from a mark on; without one
    // as soon as its part has come, and at once without either.
    struct Guest {
        engine::Node* node = nullptr;  // may be missing
        std::string part = {};
        std::string mark = {};
        std::string lastMark = {};
        // Grows with the part.
        bool scales = false;
        // Opens from half its height, and folds again.
        bool unfolds = false;
        // Films lie at 1, what plays behind them at 0.
        int depth = 2;
    };
    // The film goes round between two marks for as long as this holds.
    struct Round {
        std::string from;
        std::string to;
        std::function<bool(const FightFilm& film)> goesOn;
    };
    struct Look {
        std::string file;
        // Behind and before it. The one behind may go round between "loop_start" and "loop_end".
        std::string back = {};
        std::string front = {};
        RZSSTextureChangeData changes = {};
        std::function<std::vector<Guest>()> guests = {};
        // Somebody's own animation, which the film waits for.
        std::string portrait = {};
        // Somebody who strikes in it; his blows have this sound.
        std::function<RZSSPlayer*()> striker = {};
        std::string hitSound = {};
        std::vector<Round> rounds = {};
        // From then on the fight goes on, without what plays behind and the guests; else at the
        // end.
        std::function<bool(const FightFilm& film)> isOpeningOver = {};
        engine::Point place{160, 240};
        int delay = 0;
        // The film stands still at this mark for so many ticks.
        std::string restMark = {};
        int rest = 0;
        bool isHeldFor = true;
        // Comes together with the film before it.
        bool isBesideLast = false;
        // Ends with the skill that it belongs to.
        bool isOfSkill = false;
        // Tells that one of the player's reserves enters.
        bool isOwnEntry = false;
    };
    FightFilm(FightView& view, Look look);

    bool goesOnDuringSkills() const override { return true; }
    bool isHeldFor() const { return m_look.isHeldFor && !m_isReleased && !hasEnded(); }
    bool isOfSkill() const { return m_look.isOfSkill; }
    bool isOwnEntry() const { return m_look.isOwnEntry; }
    // Two quick taps end the portrait. Answers whether one is seen.
    bool tap();
    // A skill's effects are over: the film no longer goes round for them.
    void playOut() { m_isPlayingOut = true; }

    // ---- for rounds and openings ----
    bool isPlayingOut() const { return m_isPlayingOut; }
    bool hasPassed(const std::string& mark) const;
    bool isOver() const { return !m_player || (m_player->isEndOfAnimation() && !m_portrait); }
    bool isBackOver() const { return !m_back || m_back->isEndOfAnimation(); }
    bool isStrikerDone() const;

private:
    struct Follower {
        Guest guest;
        // The frames of its marks, where the film has them.
        int first = -1;
        int last = -1;
        bool isShown = false;
        bool isOpen = false;
    };

    bool isItsTurn() const;
    void begin();
    void addGuest(const Guest& guest);
    // -1 without it.
    int frameOf(const std::string& mark) const;
    void watchMarks();
    void move() override;
    void moveGuests();
    void moveStriker();
    void release();
    void endPortrait();
    void jumpTo(RZSSPlayer* player, const std::string& mark, int away);

    Look m_look;
    bool m_hasBegun = false;
    bool m_isReleased = false;
    bool m_isPlayingOut = false;
    mutable std::map<std::string, int> m_marks;  // the frames of those asked for
    // Children of the node.
    RZSSPlayer* m_player = nullptr;
    RZSSPlayer* m_back = nullptr;
    RZSSPlayer* m_front = nullptr;
    RZSSPlayer* m_portrait = nullptr;
    RZSSPlayer* m_striker = nullptr;
    std::vector<Follower> m_guests;
    int m_resting = 0;
    int m_ticksForSecondTap = 0;
};

}  // namespace arenafight
