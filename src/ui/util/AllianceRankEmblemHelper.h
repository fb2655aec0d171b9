#pragma once

#include <cstdint>
#include <string>

// The emblems of the alliances' ranks.
namespace AllianceRankEmblemHelper {

// The picture for a rank in the raids; the format takes the rank's class and its grade in that.
std::string getAllianceRankEmblemName(int64_t rankId, const std::string& format);

}  // namespace AllianceRankEmblemHelper
