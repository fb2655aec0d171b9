#pragma once

#include <array>
#include <functional>
#include <map>

#include "engine/Node.h"
#include "scenes/map/MapEntry.h"
#include "ui/popup/ContentOpeningLayer.h"

namespace rzlayout {
class Layout;
}

// The four tabs of the special island. Two are locked until the player has come far enough.
class AreaMapTabs : public engine::Node {
public:
    struct Taps {
        std::function<void(MapTab)> chosen;
        std::function<void(MstUnlockLevelModel::UNLOCK_CATEGORY)> locked;
        // The player has just come far enough.
        std::function<void(MapTab)> opened;
    };
    static AreaMapTabs* create(MapTab current, Taps taps);
    bool init(MapTab current, Taps taps);
    using Node::init;

    void setCurrent(MapTab tab);
    // What ContentOpeningLayer needs to open the locked tabs.
    std::vector<ContentOpening> getOpenings();

private:
    void addTab(MapTab tab, const rzlayout::Layout& on, const rzlayout::Layout& off);
    void addLock(MapTab tab);

    Taps m_taps;
    // Children.
    struct Tab {
        engine::Node* on = nullptr;
        engine::Node* off = nullptr;
        engine::Node* lock = nullptr;  // of those that are locked
    };
    std::map<MapTab, Tab> m_tabs;
};
