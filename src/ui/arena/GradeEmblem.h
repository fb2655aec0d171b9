#pragma once

#include <string>
#include <vector>

namespace engine {
class Node;
}

// The emblems of the arena's grades: a metal with one to four stars. 0 is none yet, 21 the highest.
namespace GradeEmblem {

constexpr int HIGHEST = 21;

// Null for a number that is no grade.
engine::Node* create(int grade);
// The larger one of a season's result.
engine::Node* createForSeason(int grade);

// How each is reached, by its number.
std::vector<std::string> getConditions();

}  // namespace GradeEmblem
