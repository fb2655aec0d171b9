#pragma once

#include <cstdint>

// The numbers are kept on the phone.
enum class FightType { Computer = 1, Rival = 2, GrandParty = 3, Trail = 4, Event = 5 };

// By a reply's "battle_type", which has a trail's fights before those of the grand party.
constexpr FightType readFightType(int64_t battleType) {
    const auto type = static_cast<FightType>(battleType);
    return type == FightType::GrandParty ? FightType::Trail
           : type == FightType::Trail    ? FightType::GrandParty
                                         : type;
}
