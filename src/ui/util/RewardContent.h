#pragma once

#include <cstdint>
#include <string>

// Something that the player gets, by any of the names that the master data and the server have for
// it
// ("GiftItem::Money", "gift_item_money"). What is unknown has neither a name nor a picture.
struct RewardContent {
    std::string type;
    int64_t id = 0;  // of the character or item
    int quantity = 1;
    int plusValue = 0;  // of characters that raise others
    std::string title;  // its own name, as that of the gacha that a ticket is for
    std::string image;  // its own picture

    // With the quantity.
    std::string getName() const;
    // Without it, but for money and points, which are nothing but an amount.
    std::string getPlainName() const;
    bool isAmount() const;
    std::string getIconFilename() const;
};
