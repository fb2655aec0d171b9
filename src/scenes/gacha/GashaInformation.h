#pragma once

class RZNormalScene;
struct OfferedGasha;

// Tells all about a gacha: the operators' notice of it, or its own text, and when its chances
// changed.
namespace GashaInformation {

void show(RZNormalScene& screen, const OfferedGasha& gasha);

}  // namespace GashaInformation
