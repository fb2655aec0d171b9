#pragma once

#include "ui/widgets/TapAction.h"

struct JewelOffer;
class RZPopupWindow;

// The questions before jewels open an event.
namespace JewelOfferPopups {

RZPopupWindow* createConfirmation(const JewelOffer& offer, const TapAction& yes,
                                  const TapAction& no, int priority);
// He hasn't enough; the shop has more.
RZPopupWindow* createShopQuestion(const TapAction& buy, const TapAction& cancel, int priority);

}  // namespace JewelOfferPopups
