#pragma once

#include <functional>

#include "engine/Geometry.h"

class RZNormalScene;

// Animations that cover a whole map while the player comes or goes.
namespace MapTransition {

constexpr const char* WHITE_IN = "world_map_event_transition_in_2nd_anim.ssd";
constexpr const char* WHITE_OUT = "world_map_event_transition_out_1st_anim.ssd";
// The colosseum's gate, seen from the island and from the hall behind it.
constexpr const char* GATE_OPENS = "specialisland_gate_open_anim.ssd";
constexpr const char* HALL_OPENS = "colosseum_inside_gate_open_anim.ssd";
constexpr const char* HALL_CLOSES = "colosseum_inside_gate_close_anim.ssd";

// The screen takes no touches meanwhile. False when the animation is missing; nothing happens then.
bool play(RZNormalScene& screen, const char* animation, std::function<void()> ended,
          const engine::Point& place = {});

}  // namespace MapTransition
