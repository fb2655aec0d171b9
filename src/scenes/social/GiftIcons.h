#pragma once

#include <vector>

#include "data/social/GiftReceipt.h"

class RZPopupWindow;

// Adds the pictures of gifts that were taken together, five in a row, each with its number.
void addGiftIcons(RZPopupWindow& popup, const std::vector<GiftReceipt::Gift>& gifts);
