#pragma once

#include <optional>

#include "battle/menus/ChoicePopup.h"
#include "battle/signs/HelpWindow.h"
#include "battle/skills/Answers.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

// Which of the party's states are shortened, strengthened or given.
class StateChoice : public ChoicePopup {
public:
    using ChoicePopup::ChoicePopup;
    void tick() override;

protected:
    RZPopupWindow* build() override;
    void chooseAutomatically() override;

private:
    void confirm();
    // While the player holds the state's picture.
    void explain(int index);
    // What is shortened is seen to shrink first.
    void accept();
    void take(const std::vector<int>& picks);
    std::string title() const;

    Offers m_offers;
    std::optional<PickGrid> m_grid;
    WeakPointer<HelpWindow> m_help;
};

}  // namespace Quest
