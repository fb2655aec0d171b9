#pragma once

#include <functional>

#include "data/growth/ReinforceContext.h"
#include "db/models/master/character/MstMaterialGuideMaterialModel.h"

class RZNormalScene;

// Tells where materials are to be had, and leads there.
namespace MaterialGuidePopup {

using ContentType = MstMaterialGuideMaterialModel::CONTENT_TYPE;

enum Category : int { COINS = 5, PROFICIENCY = 8, CONTENT = 99 };
struct Topic {
    int category = 0;
    // The material, for the category CONTENT.
    ContentType contentType = MstMaterialGuideMaterialModel::CONTENT_TYPE_NONE;
    int64_t contentId = 0;
};
Topic getTopic(REINFORCE_KIND kind);

// "closed" follows when the player stays.
void show(RZNormalScene& screen, const Topic& topic, std::function<void()> closed = {});

}  // namespace MaterialGuidePopup
