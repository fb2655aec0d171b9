/*
 * Shows popups that explain a trail grid, and the gifts of a beaten boss. getTrailGuide() only
 * names a help picture, and showTrailGuide() shows a picture by its name. explainTrailGrid()
 * instead puts a sign together from the grid's kind, with a figure or an animation on a ground
 * picture. Nothing is kept here between calls; the popups go to the screen, the gifts to
 * GiftsLayer.
 */
#include "scenes/trail/TrailExplanations.h"

#include "db/master/MstTrailGridEvent.h"
#include "db/models/MasterTable.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/trail/MstTrailEventBossRewardModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/trail/TrailFigure.h"
#include "text/trail_map.h"
#include "ui/elements/Parts.h"
#include "ui/popup/Popup.h"
#include "ui/reward/EventRewards.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/RZNormalScene.h"

namespace text = rzresource::trail_map;

namespace {

// A picture over its words.
void showSign(RZNormalScene& screen, const std::string& title, const std::string& words,
              const std::function<void(engine::Node& ground)>& addContent) {
    engine::Sprite* const ground = engine::Sprite::create("trail_base_info_grid_sd.png");
    // addContent runs before this function returns, so callers may capture their arguments by
    // reference. It isn't called if the ground picture couldn't be made.
    if (ground) {
        addContent(*ground);
    }
    screen.popups().show({.title = title,
                          .rows = {RZPopupWindow::MARGIN, ground, words},
                          .buttons = {Popup::close()}});
}

}  // namespace

std::string getTrailGuide(const TrailGrid& grid) {
    // The kinds are tested before isGoal(), so page 7 is for a goal that is none of them, and page
    // 5 for what is left. Food gives trail_help_03_03.png.
    const int page = grid.kind == TrailGrid::Treasure    ? 2
                     : grid.kind == TrailGrid::Food      ? 3
                     : grid.kind == TrailGrid::Character ? 4
                     : grid.kind == TrailGrid::Arena     ? 6
                     : grid.kind == TrailGrid::Bonus     ? 8
                     : grid.isGoal()                     ? 7
                                                         : 5;
    return formatText("trail_help_03_%02d.png", page);
}

void showTrailGuide(RZNormalScene& screen, const std::string& picture,
                    const std::function<void()>& closed, GuideEnd end) {
    // end changes only the kind of button; closed goes with either.
    screen.popups().show(
        {.rows = {engine::Sprite::create(picture)},
         .buttons = {end == GuideEnd::Close ? Popup::close(closed) : Popup::ok(closed)}});
}

void explainTrailGrid(RZNormalScene& screen, const TrailGrid& grid) {
    if (grid.kind == TrailGrid::Character) {
        // Without a row the words stay empty, and the popup still shows the name and the figure.
        const auto* const row = masterRow<masterdb8::MstTrailGridEvent>(grid.id);
        showSign(screen, MstCharacterModel::getCharacterName(grid.characterId),
                 row ? row->description.value() : "", [&grid](engine::Node& ground) {
                     TrailFigure* const figure = TrailFigure::create(grid.characterId, false);
                     figure->setPosition({ground.getContentSize().width / 2, 20});
                     ground.addChild(figure);
                 });
        return;
    }
    // Other kinds have no sign, so the call shows nothing for them.
    if (grid.kind != TrailGrid::Treasure && grid.kind != TrailGrid::Food) {
        return;
    }
    const bool isTreasure = grid.kind == TrailGrid::Treasure;
    // The bool picks the row, 0 for food and 1 for treasure, and rarity the column, so rarity must
    // be from 1 to 3. A treasure of rarity 2 reads words[1][1] and plays
    // trail_grid_effect_treasure_02_wait.ssd.
    const rzresource::StringResource* const words[2][3] = {
        {&text::FAVORITE_EXPANATION_REARITY_1, &text::FAVORITE_EXPANATION_REARITY_2,
         &text::FAVORITE_EXPANATION_REARITY_3},
        {&text::TREASURE_EXPANATION_REARITY_1, &text::TREASURE_EXPANATION_REARITY_2,
         &text::TREASURE_EXPANATION_REARITY_3}};
    showSign(screen, isTreasure ? text::TREASURE_GRID_TITLE : text::FAVORITE_GRID_TITLE,
             words[isTreasure][grid.rarity - 1]->get(), [&](engine::Node& ground) {
                 addAnimation(ground,
                              formatText("trail_grid_effect_%s_%02d_wait.ssd",
                                         isTreasure ? "treasure" : "food", grid.rarity),
                              0, {ground.getContentSize().width / 2, 40}, 0);
             });
}

void showClearRewards(RZNormalScene& screen, const std::vector<MstTrailEventBossRewardModel>& rows,
                      int level, const std::function<void()>& closed) {
    // Each row becomes one reward, in the same order. Without rows the list is empty and is still
    // announced.
    EventRewards::Rewards rewards;
    for (const auto& row : rows) {
        rewards.push_back({.type = row.contentType,
                           .id = row.contentId,
                           .quantity = row.quantity,
                           .image = row.rewardImageFileName});
    }
    GiftsLayer::announce(screen, EventRewards::trailBoss(level, rewards), closed);
}
