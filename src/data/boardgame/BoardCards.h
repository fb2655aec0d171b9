#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/boardgame/BoardPlay.h"

enum class CardType { Unknown, Roulette, Boss, NavigationLevel, TreasurePoint };

// A treasure card with all that its boosts add.
struct CardNumbers {
    int64_t id = 0;
    CardType type = CardType::Unknown;
    double rate = 0;      // how often it works
    int number = 0;       // steps of the wheel, bosses, levels or spots
    double multiple = 0;  // on the points of bosses
    int points = 0;       // on each spot
    std::string name;
    std::string description;
    std::string picture;
    std::string descriptionPicture;
};

namespace BoardCards {

// One for each card of the hand; unknown ones keep their place.
std::vector<CardNumbers> read(const std::vector<int64_t>& cards,
                              const std::vector<int64_t>& boosts);
inline std::vector<CardNumbers> ofHand(const BoardPlay& play) {
    return read(play.hand, play.boosts);
}
// A card against bosses is of no use when all on the way are beaten.
bool isUsable(const CardNumbers& card, const BoardPlay& play);

}  // namespace BoardCards
