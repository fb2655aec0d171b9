#pragma once

#include <array>
#include <functional>

#include "ui/widgets/TapAction.h"

class CharacterDataDetail;
class RZCharacterIconSprite;
class RZMenuItemSprite;
class RZPopupWindow;
namespace engine {
class Layer;
}

namespace UtilityForPopup {

enum class ChildMark { None, Used, CostOver };

struct ChildCharacterChoice {
    const CharacterDataDetail& character;  // with both forms
    std::array<ChildMark, 2> marks{};
    // What else the screen has to say about a form.
    std::function<void(RZCharacterIconSprite& icon)> look = {};

    // The tapped item's tag is the form's index.
    TapAction chosen = {};
    TapAction heldLong = {};
    TapAction closed = {};
    // For a layer above the screen's title, which stays readable. Others have an empty one.
    RZMenuItemSprite* backButton = nullptr;
};
// Null when a picture is missing, or a form.
RZPopupWindow* createVersusChildCharacterSelectPopup(const ChildCharacterChoice& choice);
// Who of a unit goes first.
RZPopupWindow* createMultipleChildCharacterSelectPopup(const ChildCharacterChoice& choice);

// The popup for versus characters over a whole screen, with a way back. It goes when a form is
// chosen or refused; "closed" need not be set. Null where the popup is.
engine::Layer* createVersusChildCharacterSelectLayer(ChildCharacterChoice choice);

}  // namespace UtilityForPopup
