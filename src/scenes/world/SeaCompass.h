#pragma once

#include <functional>

#include "data/world/WarpList.h"
#include "engine/Node.h"

class FooterWindPin;
class RZMenuItemSprite;
class RZNormalScene;
class WarpMenu;

// Makes the compass in the footer open a list of islands over the sea.
class SeaCompass : public engine::Node {
public:
    struct Events {
        std::function<bool()> mayOpen;
        std::function<std::vector<WarpTitle>()> load;
        std::function<void(const WarpCell& island)> chosen;  // the list stays open
    };
    static SeaCompass* create(RZNormalScene& screen, Events events);
    bool init(RZNormalScene& screen, Events events);
    using Node::init;

    void open();
    void close();
    bool isOpen() const { return m_list; }

    engine::Node* getButton() const;
    // The footer's pin, which is all that is seen of the compass.
    FooterWindPin& pin() const;
    // In the open list; null for what isn't there.
    engine::Node* findIsland(int areaId) const;

private:
    RZNormalScene* m_screen = nullptr;
    Events m_events;
    // Children.
    RZMenuItemSprite* m_button = nullptr;
    WarpMenu* m_list = nullptr;  // while it is open
};
