#pragma once

#include <functional>

namespace engine {
class Sprite;
}
class RZPopupWindow;

// A campaign's picture, with the way to the shop.
RZPopupWindow* createCampaignPopup(engine::Sprite* picture, const std::function<void()>& close,
                                   const std::function<void()>& never,
                                   const std::function<void()>& goToShop);
