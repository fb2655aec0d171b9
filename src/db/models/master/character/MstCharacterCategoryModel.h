#pragma once

#include "db/master/MstCharacterCategory.h"

// What sorts of character there are, apart from types and attributes.
class MstCharacterCategoryModel : public masterdb9::MstCharacterCategory {
public:
    using MstCharacterCategory::MstCharacterCategory;

    // Whether it tells where the character is to be had.
    static bool isGetRouteCategory(int category) { return category >= 1 && category <= 8; }
};
