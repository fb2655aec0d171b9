#pragma once

#include <string>
#include <vector>

#include "ui/widgets/TapAction.h"

class RZPopupWindow;

// Help over an OK button, in the middle of the window. Pages to leaf through: RZHelpPopup.
namespace UtilityForPopup {

// Pictures one below the other, which scroll: as a row of a popup, or alone.
void addHelpPictures(RZPopupWindow* popup, const std::vector<std::string>& imageFiles, int height);
RZPopupWindow* createVirticalScrollHelpPopup(const std::vector<std::string>& imageFiles,
                                             const TapAction& close, int priority, int height);
// The help text for one thing of a category of the master data.
RZPopupWindow* createVerticalScrollHelpPopupFromMasterData(int category, int contentId,
                                                           const TapAction& close, int priority,
                                                           int height, bool isDecorated = true);

// Those pictures that are there: "help_01.png", "help_02.png" … for the prefix "help_" and two
// digits.
std::vector<std::string> getPagerHelpItems(const std::string& prefix, int count, int digits);

}  // namespace UtilityForPopup
