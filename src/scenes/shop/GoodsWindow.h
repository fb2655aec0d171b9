#pragma once

#include <functional>

class RZPopupWindow;
class RZSceneBase;
struct ShopGift;
struct ShopGoods;

// What goods bring, gift by gift, and the question whether the player buys them.
struct GoodsWindow {
    enum class Kind { OnSale, NextLevel, Recommended };

    Kind kind = Kind::OnSale;
    std::function<void()> close;
    std::function<void()> decide;  // buys them, or leads to the shop
    // The finger rests on a character.
    std::function<void(const ShopGift& gift)> look;

    RZPopupWindow* create(const ShopGoods& goods, int priority) const;
};

// The close look at a character that goods bring.
void openGift(RZSceneBase& screen, const ShopGift& gift);
