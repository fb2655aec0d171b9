#pragma once

#include "battle/menus/ChoicePopup.h"

namespace Quest {

// Whether the skill's user becomes captain, or the captain is himself again.
class CaptainChoice : public ChoicePopup {
public:
    using ChoicePopup::ChoicePopup;

    // The back key is a "no".
    bool message(const Message& message) override;

protected:
    RZPopupWindow* build() override;
    void chooseAutomatically() override { exchange(); }

private:
    void exchange();
};

// A member who was chosen already becomes captain: nobody is asked.
void exchangeCaptain(BattleRun& run, const Choice& choice);

}  // namespace Quest
