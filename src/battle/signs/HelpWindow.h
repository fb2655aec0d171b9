#pragma once

#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {

// Whether the player has the time to read: his turn waits for him, and nothing else is open.
bool mayExplain(const BattleRun& run);

// Explains something until its end() or until the battle goes on.
class HelpWindow : public BaseScreenElement {
public:
    ~HelpWindow() override;
    void tick() override;

protected:
    explicit HelpWindow(BattleRun& run);
    virtual bool mayStay() const;

    // Jumps up around the middle.
    void open(engine::Node* window, const engine::Point& middle);
    // Plays an animation for as long as the window is open. Null is passed over.
    void keepMoving(RZSSPlayer* player);

private:
    std::vector<engine::Ref<RZSSPlayer>> m_players;
    Waits::Hold m_wait;
};

// While it lives, texts leave out what is not meant for the battle.
struct BriefTexts {
    BriefTexts();
    ~BriefTexts();
};

}  // namespace Quest
