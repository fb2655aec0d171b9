#pragma once

#include <vector>

#include "battle/actors/Battle.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/HeldPress.h"

class RZSSPlayer;

namespace Quest {

struct SignFile;

// The emblem of the side that has claimed ground, with whom it is for, and the ground itself under
// the characters. Held, it tells more.
class TerritorySign : public BaseScreenElement {
public:
    explicit TerritorySign(BattleRun& run);
    ~TerritorySign() override;

    void tick() override;
    bool message(const Message& message) override;

private:
    const std::vector<Territory>& ground() const;
    void show();
    void clear();
    // The burst and what is left of it.
    void claim(bool isNew);
    void moveOn();
    void moveClaims();

    engine::Ref<engine::Node> m_touched;
    HeldPress m_press;
    // The territories as they were shown last.
    std::vector<Territory> m_shown;
    bool m_hasBegun = false;

    engine::Ref<RZSSPlayer> m_emblem;
    engine::Ref<RZSSPlayer> m_targets;
    // The last one stays when the burst is over.
    std::vector<engine::Ref<RZSSPlayer>> m_claims;
    bool m_isBurst = false;
};

// Whom the territories are for, one after the other.
SignFile targetsOf(const std::vector<Territory>& ground);
// A picture for one of them.
std::string pictureOf(const Territory& territory);

}  // namespace Quest
