#pragma once

#include <functional>

#include "resources/HeldResources.h"
#include "scenes/deck/CrewExit.h"
#include "scenes/deck/CrewSaving.h"
#include "scenes/deck/CrewVisit.h"
#include "ui/scene/RZNormalScene.h"

class CrewPager;
class RZCommonButton;

// Where the player puts his crews together, one on each page. Nobody leaves before they are saved.
//
//     pushScene(new CrewEditor({.kind = &QuestCrews::kind(DECK_TYPE_NORMAL)}));
class CrewEditor : public RZNormalScene {
public:
    explicit CrewEditor(CrewVisit visit) : m_visit(std::move(visit)) {}

    const CrewVisit& getVisit() const { return m_visit; }
    size_t getPage() const;

    // ---- for the buttons of the pages ----
    void pick(int place);
    // On a page with several crews "first" and "count" are the places of the one to fill.
    void pickAll(int first = 0, int count = 0);
    void reorder();
    // To the neighbour on the right (1) or left (-1).
    void turn(int direction);
    // Opens a screen that comes back to this one, such as the list of ships.
    void open(RZSceneBase* screen);
    void leave(std::function<void()> go);
    // After a change that was made elsewhere.
    void refresh();

    void initAppearance() override;
    void callbackFromPopScene() override;

protected:
    void backButtonPressed() override;

private:
    void addPages();
    void addGoButton();
    CrewExit getExit();

    CrewVisit m_visit;
    CrewSaving m_saving;
    HeldResources m_resources;  // of the enemies that wait
    // Children.
    CrewPager* m_pager = nullptr;
    RZCommonButton* m_go = nullptr;
};
