#pragma once

class RZPopupWindow;
class TapAction;

// The popups of the support screens.
class UtilityForFAQPopup {
public:
    // The player's id, a way to copy it, and the way to the support page.
    static RZPopupWindow* createFAQMenuPopup(const TapAction& copy, const TapAction& open);
    // For ScreenPopups.
    static RZPopupWindow* createCopyDonePopup(const TapAction& yes);
};
