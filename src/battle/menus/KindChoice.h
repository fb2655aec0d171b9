#pragma once

#include <optional>

#include "battle/menus/ChoicePopup.h"

namespace Quest {

// Another attribute, and one or two other types, for the skill's user.
class KindChoice : public ChoicePopup {
public:
    using ChoicePopup::ChoicePopup;

protected:
    RZPopupWindow* build() override;
    // He stays what he is.
    void chooseAutomatically() override {}

private:
    void confirm();

    std::optional<PickGrid> m_attributes;
    std::optional<PickGrid> m_types;
};

}  // namespace Quest
