#pragma once

#include <optional>

#include "battle/menus/ChoicePopup.h"
#include "battle/skills/Answers.h"

namespace Quest {

// Which of the party's states are shortened, strengthened or given.
class StateChoice : public ChoicePopup {
public:
    using ChoicePopup::ChoicePopup;

protected:
    RZPopupWindow* build() override;
    void chooseAutomatically() override;

private:
    void confirm();
    void take(const std::vector<int>& picks);
    std::string title() const;

    Offers m_offers;
    std::optional<PickGrid> m_grid;
};

}  // namespace Quest
