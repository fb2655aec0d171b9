#pragma once

#include <string>
#include <vector>

#include "ui/widgets/TapAction.h"

class RZPopupWindow;

// The popups of the battle's menus and of its end, for their elements to add and show.
namespace Quest {

struct Battle;
struct GatheredItem;

// The picture of what an enemy has dropped; empty for an unknown kind.
std::string pictureOf(const GatheredItem& item);

// ---- after a defeat ----
RZPopupWindow* createContinuePopup(const Battle& battle, const TapAction& yes, const TapAction& no);
RZPopupWindow* createShopPopup(const TapAction& ok);
RZPopupWindow* createGiveUpPopup(const Battle& battle, const TapAction& yes, const TapAction& no);

// ---- from the menu ----
RZPopupWindow* createRetirePopup(const Battle& battle, const TapAction& yes, const TapAction& no);

// ---- of a battle for two ----
// Without a choice only yes.
RZPopupWindow* createPartnerLostPopup(bool hasChoice, const TapAction& yes, const TapAction& no);
RZPopupWindow* createTurnSkipPopup(const Battle& battle, const TapAction& yes, const TapAction& no);

// ---- hints ----
// One of the game's tips, before the battle is left.
RZPopupWindow* createTipPopup(const TapAction& ok);
// The same after a defeat; with a partner it says whose health counts.
RZPopupWindow* createDefeatTip(const Battle& battle, const TapAction& ok);
// A text with a picture above it.
RZPopupWindow* createHintPopup(const std::string& title, const std::string& image,
                               const std::string& body, const TapAction& ok);

}  // namespace Quest
