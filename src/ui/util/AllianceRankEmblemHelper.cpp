#include "ui/util/AllianceRankEmblemHelper.h"

#include <string_view>

#include "db/master/MstVinclaAllianceRank.h"
#include "db/models/MasterTable.h"
#include "framework/core/TextFormat.h"

std::string AllianceRankEmblemHelper::getAllianceRankEmblemName(int64_t rankId,
                                                                const std::string& format) {
    constexpr std::string_view kClasses = "SABCDE";
    constexpr int kFirstClass = 4;
    constexpr int kNoClass = 10;
    // The lowest ranks have no class; each has an emblem of its own.
    if (rankId >= 1 && rankId < kFirstClass) {
        return formatText(format, rankId, 1);
    }
    const auto* rank = masterRow<masterdb9::MstVinclaAllianceRank>(rankId);
    const size_t place =
        rank && rank->name.value().size() == 1 ? kClasses.find(rank->name.value()) : kClasses.npos;
    return place == kClasses.npos
               ? formatText(format, kNoClass, 1)
               : formatText(format, kFirstClass + static_cast<int>(place), rank->tier.value());
}
