#pragma once

#include <map>

#include "db/master/MstLogbookNumMapping.h"
#include "db/models/Rows.h"

// The characters that stand at another one's place in the logbook.
class MstLogbookNumMappingModel : public masterdb9::MstLogbookNumMapping {
public:
    using MstLogbookNumMapping::MstLogbookNumMapping;

    static std::map<int, int> getLogbookNumMapppingDatas() {
        std::map<int, int> numbers;
        for (const auto& row : findRows<MstLogbookNumMapping>().all()) {
            numbers.emplace(row.characterId, row.toLogbookNum);
        }
        return numbers;
    }
};
