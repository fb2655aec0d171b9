/*
 * Ties a character or item to the guide for obtaining it: createModel finds the row by type and
 * number, and its materialGuideId leads on to the guide in MstMaterialGuideModel.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "db/master/MstMaterialGuideMaterial.h"

// Which guide tells where a material is to be had.
class MstMaterialGuideMaterialModel : public masterdb2::MstMaterialGuideMaterial {
public:
    using MstMaterialGuideMaterial::MstMaterialGuideMaterial;

    enum CONTENT_TYPE {
        CONTENT_TYPE_NONE,
        CONTENT_TYPE_CHARACTER,
        CONTENT_TYPE_SUPER_EVOLUTION_MATERIAL,
        CONTENT_TYPE_LIMIT_BREAK,
        CONTENT_TYPE_LIMIT_BREAK_EXTENSION,
        CONTENT_TYPE_PROFICIENCY,
    };

    static CONTENT_TYPE getContentType(std::string_view text);
    // Empty when the number is known only under another type.
    static std::optional<MstMaterialGuideMaterialModel> createModel(CONTENT_TYPE type,
                                                                    int64_t contentId);
};
