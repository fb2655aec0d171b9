#pragma once

#include <set>
#include <string>
#include <vector>

#include "db/models/master/character/MstCharacterTagModel.h"
#include "engine/Layer.h"
#include "engine/controls/EditBox.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/widgets/TapAction.h"

class RZMenuItemSprite;
class RZPopupEditBox;
class RZPopupWindow;

// The words that a list of characters can be narrowed to, of which the player chooses some. He can
// search among them, too.
class CharacterTagSelectLayer : public engine::Layer,
                                public engine::EditBoxDelegate,
                                public lussetApp::ui::WNVirtualListViewEventListener {
public:
    using TagIds = std::set<int64_t>;

    static CharacterTagSelectLayer* create(const TagIds& selected, const TapAction& okAction);
    bool init(const TagIds& selected, const TapAction& okAction);
    using Layer::init;

    const TagIds& getSelectedTagIds() const { return m_selected; }

    void editBoxReturn(engine::EditBox* box) override;
    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;

private:
    engine::Node* createSearchField();
    void showTags(const std::string& searched);
    void clearSearch();
    // Chooses or drops all words that are shown; others stay as they are.
    void select(bool isSelected);
    void showSelection();

    TagIds m_selected;
    std::vector<MstCharacterTagModel> m_allTags;
    std::vector<MstCharacterTagModel> m_shownTags;
    // Children.
    engine::Node* m_listArea = nullptr;
    lussetApp::ui::WNVirtualListView* m_list = nullptr;
    RZMenuItemSprite* m_clearButton = nullptr;
    RZMenuItemSprite* m_allButton = nullptr;
    RZPopupEditBox* m_searchBox = nullptr;
    RZMenuItemSprite* m_searchClearButton = nullptr;
};
