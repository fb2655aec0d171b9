#pragma once

#include <optional>
#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "battle/partner/PartnerHub.h"

namespace engine {
class MenuItem;
}
class RZPopupWindow;

namespace Quest {

// The two players send each other stamps, which stand there in balloons for a moment. It makes room
// for whatever else plays.
class StampChat : public BaseScreenElement {
public:
    explicit StampChat(BattleRun& run);

    void tick() override;

private:
    struct Balloon {
        int stamp = 0;
        bool isOwn = false;
        // Ticks that are left, and whether it still has to pop up.
        int left = 0;
        bool isNew = true;
    };

    bool mayBeSeen() const;
    void followTurns();
    bool hasBattleEnded() const;
    void togglePopup();
    void closePopup();
    void pick(int stamp);
    void takeStamps();
    void showBalloons();

    // Children.
    engine::Node* m_menu;
    engine::MenuItem* m_button;
    engine::Node* m_balloonLayer;
    engine::Node* m_popup = nullptr;
    std::vector<Balloon> m_balloons;
    std::optional<PartnerHub::Stamp> m_waiting;
    bool m_showsPartners;
    // This player has struck, and nobody's turn has begun since.
    bool m_isFighting = false;
    // Ticks until the player may send the next stamp.
    int m_blocked = 0;
};

}  // namespace Quest
