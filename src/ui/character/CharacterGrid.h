#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "data/character/CharacterBox.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/widgets/ScrolledButtons.h"

class RZCharacterIconSprite;

// The icons of any number of characters in rows that scroll. Only those in view exist; each then
// shows whoever comes next.
class CharacterGrid : public engine::Layer, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    using Record = std::shared_ptr<const CharacterDataLite>;
    using Row = lussetApp::ui::WNVirtualListViewLayoutParam::InsertSprite;

    struct Options {
        engine::Rect area;
        unsigned columns = 5;
        float freeBelow = 0;
        // Only for a grid in a popup.
        int touchPriority = 0;
        // How far it is scrolled: from 1, the upper end, to 0.
        float height = 1;
        std::vector<Row> rows = {};
        ScrolledButtons buttons = {};  // on them
        RZCharacterIconSprite* (*createIcon)(const Record& character) = nullptr;
        // Marks an icon that has just got its character.
        std::function<void(RZCharacterIconSprite& icon)> fill = {};
        std::function<void(const Record& character)> tap = {};
        // The finger rests on it.
        std::function<void(const Record& character)> hold = {};
    };

    // Null stands for an icon without anybody, which empties a place.
    static CharacterGrid* create(std::vector<Record> characters, Options options);
    bool init(std::vector<Record> characters, Options options);
    using Layer::init;

    // Fills the icons in view anew.
    void refreshIcons();
    // Null while the character is out of sight.
    RZCharacterIconSprite* findIcon(const CharacterDataLite& character) const;
    // As Options::height.
    float getHeight() const { return m_list->getScrollView()->getScrollPerY(); }
    // The points of it that lie above the view.
    float getPointsAbove() const;
    void setPointsAbove(float points);
    // Nothing has to be scrolled.
    bool fits() const;
    // A finger is on it, or it still moves.
    bool isOperating() const { return m_list->isOperating(); }

    void update(float dt) override;

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void itemLongTouched(lussetApp::ui::WNVirtualListView* view,
                         lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void itemOutTouchBegan(lussetApp::ui::WNVirtualListView* view, engine::Touch* touch) override;
    void itemOutTouchCancelled(lussetApp::ui::WNVirtualListView* view,
                               engine::Touch* touch) override;
    void itemOutTouchEnded(lussetApp::ui::WNVirtualListView* view, engine::Touch* touch) override;

private:
    // The list's nodes that hold the icons in view.
    std::vector<engine::Node*> getHolders() const;
    void fill(RZCharacterIconSprite& icon) const;

    std::vector<Record> m_characters;
    Options m_options;
    lussetApp::ui::WNVirtualListView* m_list = nullptr;  // a child
};
