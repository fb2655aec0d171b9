#pragma once

#include <functional>
#include <map>

#include "engine/Layer.h"
#include "scenes/arena/PlayerBoard.h"

class RZLabelTTF;
class RZMenuItemSprite;
namespace rzlayout {
class Layout;
}
class RZSSPlayer;

// All that the arena's home shows: the season with its phases, the player's standing, and the ways
// to fights and crews. It builds itself up piece by piece.
class ArenaHomeLayer : public engine::Layer {
public:
    enum class Button {
        AttackCrews,
        DefenceCrews,
        Character,
        Shop,
        Logo,
        Help,
        Rivals,
        Computers,
        Rule,
        Grades,
        Ranking,
        Rewards,
    };
    struct Listener {
        std::function<void(Button)> press;
        // All is there.
        std::function<void()> ready;
    };

    // Who is on his way to a fight doesn't wait for anything.
    static ArenaHomeLayer* create(Listener listener, bool isHurried);
    bool init(Listener listener, bool isHurried);
    using Layer::init;

    // ---- after what was told or bought ----
    void setTickets(int tickets);
    void updateBattlesLeft();
    void updateGrade() { m_board->updateGrade(); }
    // Whoever comes back early may find no board yet.
    void updateStanding() {
        if (m_board) {
            m_board->updateFigures();
        }
    }

    // ---- for lessons, null for what isn't there ----
    engine::Node* findButton(Button button) const;
    engine::Node* findCrewsOpener() const;

private:
    void addBackground();
    void addHeader();
    void addPhases();
    void addCharacter();
    void addPlayer();
    void addWays();
    void addLogo(bool hasSite);
    void addShop();
    void addCrewButtons();
    void addRivals();
    void addComputers();
    void unlock();
    void addBalloons();

    RZMenuItemSprite* createItem(const rzlayout::Layout& picture, Button button,
                                 const rzlayout::Layout* lock = nullptr);
    // In its place, with a light that pulses around and on it.
    RZMenuItemSprite* addMatchButton(const rzlayout::Layout& picture, const rzlayout::Layout& light,
                                     const rzlayout::Layout& glow, Button button);
    void toggleCrews();
    void press(Button button) { m_listener.press(button); }

    Listener m_listener;
    bool m_isHurried = false;
    bool m_isLocked = false;
    bool m_isJustUnlocked = false;
    bool m_areCrewsOpen = false;
    int m_tickets = 0;
    // Children.
    PlayerBoard* m_board = nullptr;
    engine::Node* m_crews = nullptr;
    RZMenuItemSprite* m_crewsOpener = nullptr;
    std::map<Button, RZMenuItemSprite*> m_items;
    RZMenuItemSprite* m_rivals = nullptr;
    engine::Node* m_battlesLeft = nullptr;
    engine::Node* m_cover = nullptr;
    RZSSPlayer* m_lock = nullptr;
    RZLabelTTF* m_ticketLabel = nullptr;
};
