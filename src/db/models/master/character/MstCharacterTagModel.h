#pragma once

#include <cstdint>
#include <vector>

#include "db/master/MstCharacterTag.h"

// Words that characters can be searched by.
class MstCharacterTagModel : public masterdb::MstCharacterTag {
public:
    using MstCharacterTag::MstCharacterTag;

    static std::vector<int64_t> getCharacterTagIds(int64_t characterId);
    static std::vector<MstCharacterTagModel> getCharacterTags(int64_t characterId, bool isSorted);
    // Unknown ids are passed over.
    static std::vector<MstCharacterTagModel> getCharacterTags(const std::vector<int64_t>& tagIds,
                                                              bool isSorted);
    static std::vector<MstCharacterTagModel> getAllModels(bool isSorted);
    static int getCount();
    // Highest priority first.
    static void sortTagModels(std::vector<MstCharacterTagModel>& tags);
};
