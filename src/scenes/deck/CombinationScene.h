#pragma once

#include <vector>

#include "data/character/CooperationSearch.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/frame/HeaderType.h"
#include "ui/scene/RZNormalScene.h"

class RZCommonButton;

// The combinations to which one of these characters belongs.
class CombinationScene : public RZNormalScene,
                         public lussetApp::ui::WNVirtualListViewEventListener {
public:
    // With the look of a crew, members of a combination who stand in the crew are marked.
    enum class Look { Character, Crew };
    CombinationScene(std::vector<int> characterIds, Look look, HEADER_TYPE header = HEADER_NORMAL);
    CombinationScene(int characterId, HEADER_TYPE header)
        : CombinationScene(std::vector{characterId}, Look::Character, header) {}

    void initAppearance() override;
    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;

protected:
    void backButtonPressed() override;

private:
    bool hasAny(size_t filter) const;
    void addFilterButton();
    void openFilters();
    void closeFilters();
    void show(size_t filter);

    const Look m_look;
    const HEADER_TYPE m_headerType;
    const std::vector<CooperationPattern> m_all;
    std::vector<const CooperationPattern*> m_shown;
    size_t m_filter = 0;
    // Children.
    RZCommonButton* m_filterButton = nullptr;
    engine::Node* m_list = nullptr;
    engine::Node* m_filters = nullptr;
};
