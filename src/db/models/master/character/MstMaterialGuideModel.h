/*
 * Finds a guide either by its category or by the material it is for. The way by material takes two
 * steps, first the material's row and then the guide that its materialGuideId names, and gives
 * nothing when either is absent.
 */
#pragma once

#include "db/master/MstMaterialGuide.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstMaterialGuideMaterialModel.h"

// Where the materials for growing characters are to be had.
class MstMaterialGuideModel : public masterdb3::MstMaterialGuide {
public:
    using MstMaterialGuide::MstMaterialGuide;

    static std::optional<MstMaterialGuideModel> createModel(int category) {
        return findRows<MstMaterialGuideModel>(Category == category).first();
    }
    static std::optional<MstMaterialGuideModel> createModel(
        MstMaterialGuideMaterialModel::CONTENT_TYPE type, int64_t contentId) {
        const auto material = MstMaterialGuideMaterialModel::createModel(type, contentId);
        return material
                   ? findRows<MstMaterialGuideModel>(ServerId == material->materialGuideId).first()
                   : std::nullopt;
    }
    // Runs the same two lookups as createModel, so a caller that wants the guide as well can call
    // that once instead.
    static bool isExistMaterialCategoryModel(MstMaterialGuideMaterialModel::CONTENT_TYPE type,
                                             int64_t contentId) {
        return createModel(type, contentId).has_value();
    }
};
