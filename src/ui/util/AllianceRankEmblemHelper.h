#pragma once

#include <cstdint>
#include <string>

#include "data/event/AllianceRank.h"

// The emblems of the alliances' ranks.
namespace AllianceRankEmblemHelper {

// The picture for a rank; the format takes the rank's class and its grade in that.
std::string getAllianceRankEmblemName(int64_t rankId, const std::string& format,
                                      AllianceRank::Event event = AllianceRank::Event::Raid);

}  // namespace AllianceRankEmblemHelper
