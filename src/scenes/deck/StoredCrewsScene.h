/*
 * Declares a screen that shows crews as rows of a virtual list and is itself that list's listener,
 * so requests for rows, taps and long touches arrive here through the overridden callbacks. The
 * private methods for renaming, removal and restoration work on one crew, named by its index.
 */
#pragma once

#include <map>

#include "framework/ui/list/WNVirtualListView.h"
#include "scenes/deck/CrewVisit.h"
#include "scenes/deck/StoredCrewRow.h"
#include "ui/scene/RZNormalScene.h"

class DeckManager;

// All crews that the player has stored, the newest first. One of them can take the place of the
// crew from whose editor he comes.
class StoredCrewsScene : public RZNormalScene,
                         public lussetApp::ui::WNVirtualListViewEventListener {
public:
    StoredCrewsScene(const CrewVisit& visit, DeckManager& crews, size_t number)
        : m_visit(visit), m_crews(crews), m_number(number) {}

    void initAppearance() override;
    void callbackFromPopScene() override;

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void itemLongTouched(lussetApp::ui::WNVirtualListView* view,
                         lussetApp::ui::WNVirtualListViewEventArgs* args) override;

protected:
    void backButtonPressed() override;

private:
    void showList();
    void addHelp();
    std::optional<StoredCrewRow::Touched> find(
        const lussetApp::ui::WNVirtualListViewEventArgs& args) const;
    void rename(size_t index);
    void confirmRemoval(size_t index);
    void confirmRestoration(size_t index);
    void restore(size_t index);

    // Held by reference, as is m_crews, so both objects must outlive this screen. The number, by
    // contrast, is copied and stays fixed for the screen's lifetime.
    const CrewVisit& m_visit;
    DeckManager& m_crews;
    const size_t m_number;
    engine::Node* m_list = nullptr;        // a child
    std::map<int, StoredCrewRow*> m_rows;  // in its holders
};
