/*
 * Shows a popup with one card for each boost that BoardBoosts holds, stacked in a column of fixed
 * width. The cards are read afresh at each call, so nothing is kept between two openings.
 */
#include "scenes/boardgame/BoardBoostList.h"

#include "data/boardgame/BoardBoosts.h"
#include "engine/Sprite.h"
#include "ui/character/BoostCard.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr float kWidth = 260;
constexpr float kHeight = 250;

}  // namespace

void BoardBoostList::show(RZNormalScene& screen) {
    InfoColumn column(kWidth);
    for (const auto& boost : BoardBoosts::getInstance().getBoosts()) {
        column.addNode(createBoostCard({.description = boost.description,
                                        .characterIds = boost.characterIds,
                                        .frame = "mapbattle_info_chara_bg",
                                        .line = "common_someturn_line.png",
                                        .iconScale = 0.85f,
                                        .promotion = boost.promotion}));
    }
    // Only the column scrolls, within kHeight; the title is a row of its own and stays in place
    // however many boosts there are.
    screen.popups().show(
        {.rows = {8, UtilityForLayout::safeCreateForCCSprite("mapbattle_info_title_02.png"),
                  PopupRow::scrolled(column.build(), kHeight)},
         .buttons = {Popup::ok()}});
}
