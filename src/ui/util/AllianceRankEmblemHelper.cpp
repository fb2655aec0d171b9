/*
 * Fills a file name format with two numbers, an emblem class and a grade. Ranks 1 to 3 are their
 * own class with grade 1 and need no loading.
 */
#include "ui/util/AllianceRankEmblemHelper.h"

#include "framework/core/TextFormat.h"

std::string AllianceRankEmblemHelper::getAllianceRankEmblemName(int64_t rankId,
                                                                const std::string& format,
                                                                AllianceRank::Event event) {
    constexpr int kFirstClass = 4;
    constexpr int kNoClass = 10;
    // The lowest ranks have no class; each has an emblem of its own.
    if (rankId >= 1 && rankId < kFirstClass) {
        return formatText(format, rankId, 1);
    }
    const AllianceRank rank = AllianceRank::load(event, rankId);
    // Classes are shifted by 4 to follow those: class 1 with tier 3 gives 5 and 3.
    return rank.getClass() == AllianceRank::NO_CLASS
               ? formatText(format, kNoClass, 1)
               : formatText(format, kFirstClass + rank.getClass(), rank.tier);
}
