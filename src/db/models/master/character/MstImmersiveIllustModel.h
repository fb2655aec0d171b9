#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/master/MstImmersiveIllust.h"

// Pictures that show a character together with certain others, in whatever order.
class MstImmersiveIllustModel : public masterdb::MstImmersiveIllust {
public:
    using MstImmersiveIllust::MstImmersiveIllust;

    static std::optional<MstImmersiveIllustModel> getImmersiveIllustModelFromID(
        int64_t characterId, std::vector<int64_t> characterIds);
    // -1 for none.
    static int64_t getImmersiveId(int64_t characterId, const std::vector<int64_t>& characterIds);
    static std::string getImmersiveCharacterCopyrightFileName(
        int64_t characterId, const std::vector<int64_t>& characterIds);
};
