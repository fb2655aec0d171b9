#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "db/models/master/home/MstUnlockLevelModel.h"
#include "ui/frame/FooterPanel.h"

class RZMenuItemSprite;

// The footer's menu of the arena and its events. Each opening asks the server how the player stands
// today.
class ZurovezEraroMenuLayer : public FooterPanel {
public:
    static FooterOverlay* create(FooterMenu& footer);
    bool init(FooterMenu& footer);
    using FooterPanel::init;

    void willOpen() override;

private:
    using Category = MstUnlockLevelModel::UNLOCK_CATEGORY;

    // How far the player has come in the arena.
    struct Standing {
        bool isKnown = false;
        bool isOpen = false;
        int64_t seasonId = 0;
        bool isPaused = false;  // nobody fights rivals between two stages
        bool hasRivals = false;
        bool hasSingles = false;

        // Whether he is known to lack that in the arena, which is open to him.
        bool lacks(bool hasIt) const { return isKnown && isOpen && !hasIt; }
    };

    // "isKnown" once the server has told how the player stands.
    void drawEntries(bool isKnown);
    void drawArena(bool isKnown);
    void addRivals(const Standing& player);
    void addSingles(const Standing& player);
    void addSeason(const Standing& player);
    void addLockOfFight(RZMenuItemSprite* item, const Standing& player, const engine::Point& shift);
    void drawGrandParty(bool isKnown);
    void drawAssaultRumble(bool isKnown);
    RZMenuItemSprite* addEntry(const std::string& picture, const engine::Point& place,
                               std::function<void()> action);
    void addLock(RZMenuItemSprite* item, Category category, bool isKnown);
    bool isOpen(Category category) const;
    void tellOfLock(Category category);
    void enter(Category category, WayOut way);
    std::function<void()> wayToFight(bool isUsable, WayOut way);
    void openNews();

    std::set<Category> m_opened;  // on this screen, whether the server knows or not
    std::map<Category, engine::Node*> m_locks;
    // A child.
    engine::Node* m_entries = nullptr;
};
