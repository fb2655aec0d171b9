/*
 * Builds a panel with the leaders of the finished event, one row for each, on the frame and
 * positions of the area selection layout. Everything is placed relative to one table node, and the
 * rows repeat the same layouts shifted downwards. The caller receives the panel and has to add it
 * to the scene.
 */
#include "scenes/boardgame/BoardLeaders.h"

#include "data/boardgame/MapGameEventDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/MapGameBadge.h"

using engine::Node;
using rzlayout::Layout;
using namespace rzlayout::mapgame_areaselect;

Node* BoardLeaders::create() {
    constexpr float kRow = 28;
    constexpr float kBadge = 0.68f;
    Node* const panel = Node::create();
    Node* const table = Node::create();
    table->setPosition(ENDED_RANKING_LAYER_BASE.getPoint());
    panel->addChild(table, 1);
    const engine::Size size = ENDED_RANKING_LAYER_BASE.getRect().size();
    // Skips a missing node, so a picture that can't be loaded leaves a gap instead of stopping the
    // panel.
    const auto put = [=](Node* node, const Layout& layout, float down = 0) {
        if (node) {
            node->setPosition(layout.getCenterPoint(size) - engine::Point{0, down});
            table->addChild(node, 1);
        }
    };
    const auto write = [=](const std::string& text, const Layout& layout, float down) {
        RZSlideText* const line = RZSlideText::create(text, layout);
        line->setAnchorPoint({0.5f, 0.5f});
        line->startInnerScheduler();
        put(line, layout, down);
    };
    const auto picture = [](const Layout& layout, int number = 0) {
        return UtilityForLayout::safeCreateForCCSprite(formatText(layout.getFilename(), number));
    };
    put(picture(ENDED_INFO_FRAME), ENDED_INFO_FRAME);
    const auto& event = MapGameEventDataManager::getInstance();
    // Without leaders the tally picture takes the place of the league and its rows.
    if (event.getLeaders().empty()) {
        put(picture(ENDED_INFO_TALLY), ENDED_INFO_TALLY);
        return panel;
    }
    const int league = event.getMapGameEventUserLeagueNumber();
    put(picture(ENDED_INFO_LEAGUE, league), ENDED_INFO_LEAGUE);
    float down = 0;
    for (const auto& leader : event.getLeaders()) {
        // Raised before the row is placed, so the first leader stands 28 below the layout's
        // position and the second 56.
        down += kRow;
        put(picture(ENDED_INFO_RANK, leader.rank), ENDED_INFO_RANK, down);
        write(leader.title, ENDED_INFO_ACHIEVEMENT, down);
        write(leader.name, ENDED_INFO_NAME, down);
        put(createMapGameBadge(league, leader.rank, kBadge), ENDED_INFO_BADGE, down);
    }
    return panel;
}
