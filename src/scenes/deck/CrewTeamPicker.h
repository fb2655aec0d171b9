#pragma once

#include "scenes/deck/CrewBoxScene.h"

// Fills all places of a crew: who is tapped takes the first empty one, or leaves his. The crew is
// shown below the list.
class CrewTeamPicker : public CrewBoxScene {
public:
    // On a page with several crews "first" and "count" are the places of the one to fill.
    CrewTeamPicker(const CrewVisit& visit, size_t page, int first = 0, int count = 0);

    void initAppearance() override;

private:
    void prepare(BoxUse& use) override;
    void leave() override;
    // -1 for nowhere; id 0 finds an empty place. Fixed places are only found with "isFixed".
    int findPlace(uint64_t userCharacterId, bool isFixed = false) const;
    void mark(RZCharacterIconSprite& icon) const;
    void tap(const Record& character);
    void clear();
    void changed();

    const int m_first;
    const int m_end;
    engine::Node* m_strip = nullptr;    // a child
    engine::Node* m_members = nullptr;  // its child
};
