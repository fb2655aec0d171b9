#pragma once

#include <cstdint>
#include <vector>

class RZNormalScene;
struct OfferedGasha;

// Tells all about a gacha: the operators' notice of it, or its own text, and when its chances
// changed.
namespace GashaInformation {

// The characters on the notice's banner, whose pictures have to be there before show().
std::vector<int64_t> getCharacters(const OfferedGasha& gasha);

void show(RZNormalScene& screen, const OfferedGasha& gasha);

}  // namespace GashaInformation
