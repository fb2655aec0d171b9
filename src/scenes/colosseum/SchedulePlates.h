#pragma once

#include <functional>

#include "data/colosseum/ColosseumTimetable.h"

namespace engine {
class Node;
}

// The rows of the colosseum's timetable, and of the popup that names the champions of one group.
namespace SchedulePlates {

constexpr float WIDTH = 310;

engine::Node* createPeriods(const ColosseumTimetable::Event& event);
// The button for the details lies in a list, and lets the list have its touches, too.
engine::Node* createGroup(const ColosseumTimetable::Group& group,
                          const std::function<void()>& showDetails, int buttonPriority);
// Below the last group of an event.
engine::Node* createEnd();

// All champions of the group, one below the other.
engine::Node* createChampions(const ColosseumTimetable::Group& group);

}  // namespace SchedulePlates
