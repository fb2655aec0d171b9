#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "scenes/deck/CrewVisit.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZNormalScene;

// The members of a crew over its darkened page: who is dragged to another takes his place, and
// their supporters go with them.
class CrewReorder : public RZTouchStopLayer {
public:
    static CrewReorder* create(RZNormalScene& screen, const CrewVisit& visit, size_t page,
                               std::function<void()> done);
    bool init(RZNormalScene& screen, const CrewVisit& visit, size_t page,
              std::function<void()> done);
    using RZTouchStopLayer::init;

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override;
    void keyBackClicked() override;

private:
    void showMembers();
    // -1 for nobody who can be moved.
    int find(const engine::Point& point) const;
    void putDown();
    bool canAnybodyMove() const;
    void finish();

    RZNormalScene* m_screen = nullptr;
    const CrewVisit* m_visit = nullptr;
    size_t m_page = 0;
    std::unique_ptr<CrewDraft> m_draft;
    std::function<void()> m_done;
    std::vector<CrewKind::Member> m_members;  // children of the crew
    int m_held = -1;
    int m_finger = 0;  // that holds him
    engine::Point m_home;
    // A child.
    engine::Node* m_crew = nullptr;
};
