/*
 * Draws the player's league emblem, rank and unit, and the marks for promotion and relegation,
 * from the data in MapGameEventDataManager. init makes the fixed parts. show reads the event again
 * and brings them up to date, making the emblem anew since its picture depends on the league.
 */
#include "ui/frame/HeaderLeague.h"

#include "data/boardgame/MapGameEventDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "text/mapgame_ranking.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/map_header.h"
#include "ui/util/UtilityForLayout.h"

using MapGame = MapGameEventDataManager;
namespace map_header = rzlayout::map_header;

namespace {

// In French, rank 1 has a unit of its own and the rate is left out; elsewhere a format joins the
// unit and the rate.
std::string unitText(int rank, const std::string& rate) {
    using namespace rzresource::common;
    if (RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_FRENCH) {
        return rank == 1 ? RANK_UNIT_FIRST : RANK_UNIT;
    }
    return formatText(RANK_RATE_FORMAT.get(), RANK_UNIT.get(), rate);
}

}  // namespace

HeaderLeague* HeaderLeague::create() {
    return engine::make<HeaderLeague>();
}

bool HeaderLeague::init() {
    m_rank = UtilityForLayout::createNumberFromRZLayout(
        "-", RZLabelAtlas::FONT_TYPE_HEADER_NUMBER02, map_header::LEAGUE_RANK);
    m_unit =
        RZLabelTTF::createWithLayout(rzresource::common::RANK_UNIT, map_header::LEAGUE_RANK_UNIT);
    m_unit->resetAdjust();
    m_rises = UtilityForLayout::createSpriteFromRZLayout(map_header::LEAGUE_UP);
    m_falls = UtilityForLayout::createSpriteFromRZLayout(map_header::LEAGUE_DOWN);
    addChild(m_rank);
    addChild(m_unit);
    // Order 1 keeps the marks above the emblem, which show adds later at the default order.
    addChild(m_rises, 1);
    addChild(m_falls, 1);
    return true;
}

void HeaderLeague::show() {
    showEmblem();
    showRank();
    const MapGame& event = MapGame::getInstance();
    const int rank = event.getMapGameEventUserLeagueRank();
    const std::string& rate = event.getMapGameEventUserLeagueRankRateStr();
    const MstMapGameLeagueModel* league = event.getMapGameEventUserLeague();
    // Without a league both marks are hidden; the check for null has to come before the call.
    m_rises->setVisible(league && league->isPromotionRank(rank, rate));
    m_falls->setVisible(league && league->isRelegationRank(rank, rate));
}

void HeaderLeague::showEmblem() {
    const int league = MapGame::getInstance().getMapGameEventUserLeagueNumber();
    if (m_emblem) {
        m_emblem->removeFromParent();
        // When no league follows, no new emblem takes its place, and without this a later call
        // would remove a sprite already gone.
        m_emblem = nullptr;
    }
    if (league != MapGame::NO_LEAGUE) {
        m_emblem = UtilityForLayout::createSpriteFromFilenameWithWithRZLayout(
            formatText(map_header::EMBLEM.getFilename(), league), map_header::EMBLEM);
        addChild(m_emblem);
    }
}

void HeaderLeague::showRank() {
    const MapGame& event = MapGame::getInstance();
    const int rank = event.getMapGameEventUserLeagueRank();
    // Three cases: out of the ranking, the number is hidden and a text stands centred in the
    // unit's place; without a rank, a dash stands before the plain unit; otherwise the rank stands
    // with its unit.
    m_rank->setVisible(rank != MapGame::OUT_OF_RANKING);
    if (rank == MapGame::OUT_OF_RANKING) {
        m_unit->setString(rzresource::mapgame_ranking::RANKING_OUT_OF_RANGE);
        m_unit->setAnchorPoint({0.5f, 0.5f});
        m_unit->setPosition(map_header::LEAGUE_RANK_UNIT.getCenterPoint() - engine::Point{4, 0});
        return;
    }
    const bool hasRank = rank != MapGame::NO_RANK;
    m_rank->setString(hasRank ? std::to_string(rank) : "-");
    m_unit->setString(hasRank ? unitText(rank, event.getMapGameEventUserLeagueRankRateStr())
                              : rzresource::common::RANK_UNIT.get());
    if (hasRank) {
        // The longer the unit, the further left the number ends.
        m_rank->setPositionX(m_rank->getPositionX() +
                             map_header::LEAGUE_RANK_RATE_OFFSET.getPoint().x -
                             m_unit->getContentSize().width);
    }
    // The out-of-ranking case centres this label, so the left anchor is set again here. The place
    // depends on the number's width and has to wait until its text is set.
    m_unit->setAnchorPoint({0, 0.5f});
    m_unit->setPosition(
        {m_rank->getPositionX() + m_rank->getContentSize().width + 0.5f, m_rank->getPositionY()});
}
