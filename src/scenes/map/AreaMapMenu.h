#pragma once

#include <functional>
#include <string>
#include <vector>

#include "scenes/map/MapEntry.h"
#include "scenes/map/MapPlate.h"
#include "scenes/map/SelectionStrip.h"

struct MapGoal;

// The menus of a map: quests, and what opens as a menu of its own, over that which it lies in. The
// last one is seen, as a strip. What is open stays so while the player is away in a quest.
class AreaMapMenu {
public:
    struct Listener {
        // That entry has come into the frame.
        std::function<void(const MapEntry&)> moved;
        std::function<void(const MapEntry&)> chosen;
        // All that lay in the menu is over.
        std::function<void()> emptied;
        // The back button, which menus have that were opened from another.
        std::function<void()> back;
        PlateTaps plates;
    };
    explicit AreaMapMenu(Listener listener) : m_listener(std::move(listener)) {}

    // Whoever doesn't come back from a quest finds only that open which he looks for.
    static void arrive(const MapGoal& goal);
    static bool isFolderOpen();

    // The first menu; what is new comes into its frame.
    void begin(std::string title, std::vector<MapEntry> entries);
    void open(const MapEntry& entry);
    void close();
    static void forgetOpened();
    // Brings the first entry of that kind into the frame, if there is one.
    void goTo(MapEntry::Kind kind);
    // The same for a quest, also in the menus that the player had open.
    void goTo(int questId);

    void show(engine::Node& parent, int depth, bool isBelowTabs);
    // Removes the strip. A menu that has just been closed slides away.
    void hide();

    bool isOpened() const { return m_levels.size() > 1; }
    bool isEmpty() const { return m_levels.back().entries.empty(); }
    const std::string& getTitle() const { return m_levels.back().title; }
    // What is in the frame of the first menu, also while others lie over it.
    const MapEntry& chosenFirst() const {
        return m_levels.front().entries[m_levels.front().current];
    }
    // Null until a menu is shown that has something.
    SelectionStrip* getStrip() const { return m_strip; }

private:
    struct Level {
        std::string title;
        std::vector<MapEntry> entries;
        size_t current = 0;
        // What it was opened from; a quest for the first menu.
        MapEntry::Kind opened = MapEntry::Kind::Quest;
    };
    static Level levelOf(const MapEntry& opened);

    void move(size_t index);
    void removeEnded(size_t index);
    std::vector<SelectionStrip::Entry> draw(const Level& level) const;
    // "lower" is how much the strip is below its usual place.
    engine::Node* createBehind(float lower) const;
    engine::Node* createBackButton() const;

    const Listener m_listener;
    std::vector<Level> m_levels;
    size_t m_shownLevels = 0;
    SelectionStrip* m_strip = nullptr;  // a child of the screen's layer
};
