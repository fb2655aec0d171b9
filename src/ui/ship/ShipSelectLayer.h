#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/Layer.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/ship/ShipNameBoard.h"

class RZNormalScene;
class ShipInformationBoard;

// The player's ships, one of which is looked at: its picture, names and levels, and what it does.
class ShipSelectLayer : public engine::Layer, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    struct Options {
        // The first one when the player hasn't got it.
        uint64_t selected = 0;
        ShipNameBoard::Button button;
        std::function<void(const ShipData& ship)> changed = {};
    };
    static ShipSelectLayer* create(RZNormalScene& screen, Options options);
    bool init(RZNormalScene& screen, Options options);
    using Layer::init;

    // Null for a player without ships.
    const ShipData* getSelected() const;
    void select(uint64_t uniqueId);
    // The ships as they are now.
    void refresh();

    // ---- while a film shows the ship ----
    // The parts that can be slid away by themselves.
    ShipNameBoard& getNameBoard() const { return *m_nameBoard; }
    ShipInformationBoard& getInformationBoard() const { return *m_information; }
    engine::Node& getSelector() const { return *m_selector; }
    // Null for a ship that can't be modified.
    engine::Node* getBoosts() const { return m_boosts; }
    void setPictureVisible(bool isVisible);

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;

private:
    void addSelector();
    void show(size_t index);
    void addBoosts(const ShipData& ship);
    // The newest one stands first.
    size_t indexOf(unsigned place) const { return m_ships.size() - 1 - place; }

    RZNormalScene* m_screen = nullptr;
    Options m_options;
    std::vector<ShipData> m_ships;
    size_t m_selected = 0;
    // Children.
    engine::Node* m_picture = nullptr;
    engine::Node* m_boosts = nullptr;
    ShipNameBoard* m_nameBoard = nullptr;
    ShipInformationBoard* m_information = nullptr;
    engine::Node* m_selector = nullptr;
    lussetApp::ui::WNVirtualListView* m_list = nullptr;
    std::map<unsigned, engine::Node*> m_icons;
};
