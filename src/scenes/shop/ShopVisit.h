#pragma once

#include "framework/core/FastDelegate.h"
#include "ui/util/SceneTitle.h"

class RZNormalScene;

// A title that leaves room for buttons beside it.
inline const UtilityForScene::TitleLook SHORT_TITLE{rzlayout::common::TITLE_SHORT_LABEL,
                                                    UtilityForScene::title::SHORT_SLIDE};

// Why the player comes to the shop, which its screens hand on.
struct ShopVisit {
    // He comes from a screen that waits below, which hears of his return.
    bool isAside = false;
    FastDelegate0 returned;
    // Goods that open at once; 0 for none.
    int goodsId = 0;

    // Back to there, or to the gacha bar when nothing waits below, as after a link in the news.
    void leave(RZNormalScene& screen) const;
};
