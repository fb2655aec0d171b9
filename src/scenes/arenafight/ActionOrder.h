#pragma once

#include <vector>

#include "arenafight/data/Teams.h"
#include "scenes/arenafight/FightElement.h"

class RZSSPlayer;

namespace arenafight {

// Who acts next, for players who want to know.
class ActionOrder : public FightElement {
public:
    explicit ActionOrder(FightView& view);
    void followOptions();
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    std::vector<FighterId> orderNow() const;
    void showOrder();
    uint8_t opacity() const;

    bool m_isShown = false;
    std::vector<FighterId> m_order;
    engine::Node* m_plates;                 // a child of the node
    std::vector<RZSSPlayer*> m_superMarks;  // of those who are shown
};

}  // namespace arenafight
