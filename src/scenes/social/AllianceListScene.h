#pragma once

#include <functional>
#include <vector>

#include "data/social/AllianceRequests.h"
#include "engine/controls/EditBox.h"
#include "ui/scene/RZNormalScene.h"

class RZMenuItemSprite;
class RZPopupEditBox;
class RowList;

// Alliances in one of three orders, or those that fit a name or a member's code. The player asks to
// be taken in here.
class AllianceListScene : public RZNormalScene, private engine::EditBoxDelegate {
public:
    using WayBack = std::function<void()>;

    // From the home screen.
    AllianceListScene() = default;
    // Over another screen; "wayBack" is called when that is seen again. With "own" the header is
    // that of the player's own alliance.
    explicit AllianceListScene(WayBack wayBack, std::optional<AllianceData> own = {})
        : m_wayBack(std::move(wayBack)), m_own(std::move(own)) {}

    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void addSearch();
    void addOrderButton();
    void showSearchKind();
    void editBoxReturn(engine::EditBox* box) override;
    void showOrder();
    void changeOrder();

    void load();
    void loadMore();
    void take(AllianceRequests::Page page, bool isFurther);
    void showList(bool slidesIn);
    void showMenu(const AllianceLine& alliance);
    bool isRequested(const AllianceLine& alliance) const;

    WayBack m_wayBack;
    std::optional<AllianceData> m_own;
    AllianceRequests::Search m_search;
    bool m_searchesByCode = false;
    std::vector<AllianceLine> m_lines;
    std::optional<AllianceLine> m_requested;
    // Children.
    RowList* m_rows = nullptr;
    RZPopupEditBox* m_searchBox = nullptr;
    RZMenuItemSprite* m_byName = nullptr;
    RZMenuItemSprite* m_byCode = nullptr;
    engine::Node* m_orderLabel = nullptr;
    RZMenuItemSprite* m_orderButton = nullptr;
};
