#pragma once

class RZNormalScene;

// What the player has of the items that make characters stronger. A tap tells an item's name.
enum class OwnedItems { All, ForTwoFirst };
void showOwnedItems(RZNormalScene& screen, OwnedItems shown = OwnedItems::All);
