#pragma once

#include <string>

#include "engine/AtlasLabel.h"
#include "ui/label/NumberFont.h"

namespace arenafight {

// The digits of the panel and its chips.
namespace digits {
constexpr NumberFont HEADER{"font_pbattle_header.png", 12, 16, U'0'};
constexpr NumberFont SECONDS{"font_pbattle_effect_count.png", 5, 8, U'0'};
constexpr NumberFont LEVEL{"font_pbattle_Lv.png", 6, 9, U'0'};
constexpr NumberFont TEAM_LEVEL{"font_skill_turn.png", 7, 9, U'*'};
}  // namespace digits

// Centred on its place. Null without the picture of its digits.
engine::AtlasLabel* addDigits(engine::Node& parent, const NumberFont& font, int number,
                              const engine::Point& place, int depth);

}  // namespace arenafight
