/*
 * Keeps islands, objects and buoys in one list sorted by distance, and builds the nodes of an
 * entry when it is first seen. init() fills and sorts the list; show() then finds the stretch
 * around the ship, hides what has left it, makes what is new and passes the visible entries to
 * showElement(). Positions in the list serve as drawing depths and as the bounds of the last
 * stretch, so its order must not change after init(). Sprites that go out of view are hidden and
 * kept for the next time.
 */
#include "scenes/world/SeaElements.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "scenes/world/SeaCamera.h"
#include "scenes/world/SeaFiles.h"
#include "text/worldmap.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;

namespace {

constexpr int kBehind = 304;
constexpr int kAhead = 847;
constexpr const char* kGround = "island_map_ground";

}  // namespace

SeaElements* SeaElements::create(int mapId, const WorldMapData& data, const WorldMapMoveInfo& way) {
    return engine::make<SeaElements>(mapId, data, way);
}

bool SeaElements::init(int mapId, const WorldMapData& data, const WorldMapMoveInfo& way) {
    m_mapId = mapId;
    m_areas = data.areas;
    m_reachable = way.getReachableAreaCount();
    const auto pointOf = [](const auto& thing) {
        return Point(static_cast<float>(thing.x), static_cast<float>(thing.y));
    };
    // The index into m_areas is stored in the element, because sorting gives the element another
    // position in m_elements.
    for (int i = 0; i < std::ssize(m_areas); ++i) {
        m_elements.push_back({.kind = Kind::Island,
                              .island = i,
                              .file = m_areas[i].getWorldMapIslandFileName(),
                              .place = pointOf(m_areas[i]),
                              .isOutOfReach = i >= m_reachable});
    }
    // The ground is out of reach together with the islands around it.
    const bool isAllOpen = m_reachable >= std::ssize(m_areas) || m_reachable < 1;
    // The border lies halfway between the last area in reach and the next one: with 3 in reach,
    // and areas 2 and 3 at y 400 and 600, ground beyond 500 is out of reach.
    const float border =
        isAllOpen ? 0 : static_cast<float>(m_areas[m_reachable - 1].y + m_areas[m_reachable].y) / 2;
    for (const WorldMapObjectInfo& object : data.objects) {
        const Point place = pointOf(object);
        m_elements.push_back({.file = object.fileName,
                              .place = place,
                              .isSolid = !object.allowTransparent,
                              .isOutOfReach = !isAllOpen && object.fileName.starts_with(kGround) &&
                                              place.y > border});
    }
    addBuoys(way);
    // How high on the screen a point is seen depends on its y alone.
    std::ranges::stable_sort(m_elements, std::greater(),
                             [](const Element& element) { return element.place.y; });
    return true;
}

void SeaElements::addBuoys(const WorldMapMoveInfo& way) {
    const std::string file = SeaFiles::name(SeaFiles::kBuoy, m_mapId);
    for (const Point& place : way.getBuoys()) {
        m_elements.push_back({.kind = Kind::Buoy, .file = file, .place = place});
    }
}

// ---- one of them --------------------------------------------------------------------------------

void SeaElements::make(Element& element, int depth) {
    // Marked before anything can fail, so a missing file is tried once and not again in every
    // frame.
    element.isMade = true;
    if (element.file.empty()) {
        return;
    }
    if (element.file.ends_with(".png")) {
        element.sprite = UtilityForLayout::safeCreateForCCSprite(element.file);
        if (element.sprite) {
            element.sprite->setAnchorPoint({0.5F, 0.08F});
        }
    } else {
        // Both pointers name the same node. A player that can't be made leaves both null, and
        // show() then skips the element.
        element.sprite = element.player = RZSSPlayer::create(element.file, 0);
        if (element.player) {
            element.player->setAnchorPoint({0.5F, element.kind == Kind::Island ? 0 : 0.5F});
            if (element.kind != Kind::Island) {
                element.player->setStep(0.33F);
            }
        }
    }
    if (!element.sprite) {
        return;
    }
    element.sprite->setPosition(element.place);
    element.sprite->setCamera(SeaCamera::getStand());
    // The depth is the position in the sorted list, so nearer things are drawn over farther ones,
    // whatever the order in which they were made.
    addChild(element.sprite, depth);
    if (element.kind == Kind::Island) {
        dress(element);
    }
}

void SeaElements::dress(Element& island) {
    const auto add = [&](const std::string& file, const Point& anchor, const Point& place,
                         int depth) {
        RZSSPlayer* const player = RZSSPlayer::create(file, 0);
        if (player) {
            player->setAnchorPoint(anchor);
            player->setPosition(place);
            island.sprite->addChild(player, depth);
        }
        return player;
    };
    // An island out of reach gets fog and nothing else. Its wayOn and bonus stay null, which is
    // why showElement() checks them.
    if (island.isOutOfReach) {
        constexpr float kFogSize = 3.4F;
        island.fog = add(SeaFiles::name(SeaFiles::kFog, m_mapId), {0.5F, 0.5F}, {}, 5);
        if (island.fog) {
            island.fog->setScale(kFogSize);
        }
        return;
    }
    island.wayOn = add(rzresource::worldmap::MOVE_NAVI, {0.5F, 0}, {-160, -196}, 4);
    if (island.wayOn) {
        // It starts suspended; showElement() wakes it when the ship lies here.
        island.wayOn->setSuspend(true);
    }
    const AreaInfo& area = m_areas[island.island];
    if (area.hasBonus() && !area.bonusIconFileName.empty()) {
        addBonus(island, area);
    }
}

void SeaElements::addBonus(Element& island, const AreaInfo& area) {
    constexpr float kHeight = 125;
    // Rates from 0.5 to 2.5 scale the height, so 2 puts the sign at 250; beyond these bounds, as
    // with 3, it stays at 125.
    const bool isUsual = area.bonusRate < 0.5 || area.bonusRate > 2.5;
    const float height = isUsual ? kHeight : kHeight * static_cast<float>(area.bonusRate);
    island.bonus = Node::create();
    island.bonus->setPosition({0, height});
    if (RZSSPlayer* const sign = RZSSPlayer::create(area.bonusIconFileName, 0)) {
        sign->setAnchorPoint({0.5F, 0});
        island.bonus->addChild(sign);
    }
    // An end of zero means that there is no time to show. The lambda copies the end, so it doesn't
    // depend on the area.
    if (const int64_t end = area.bonusFinishTime; end > 0) {
        RZLabelTTF* const left = RZLabelTTF::createRZFont("", 10.5F, {255, 153, 85}, true);
        left->setAnchorPoint({0.5F, 0});
        left->setPosition({0, 20});
        LiveText::keep(left, [end] {
            return formatText(rzresource::worldmap::REMAINING_TIME.get(),
                              UtilityForDateTime::limitTimeStr(Clock::wallSeconds(), 0, end));
        });
        island.bonus->addChild(left);
    }
    island.sprite->addChild(island.bonus, 2);
}

// ---- every frame --------------------------------------------------------------------------------

void SeaElements::hide(Element& element) {
    // Opacity 0 stands for hidden, so repeated calls cost nothing, and an element that was never
    // made passes through here unharmed.
    if (std::exchange(element.opacity, 0) == 0 || !element.sprite) {
        return;
    }
    element.player ? element.player->setSuspend(true) : element.sprite->setVisible(false);
}

void SeaElements::show(const SeaCamera& camera, const Moment& moment) {
    const auto isAheadOf = [](const Element& element, float y) { return element.place.y > y; };
    // The list descends, so the search skips everything farther than kAhead, and the next one
    // stops at the first element kBehind or more behind the ship. With the ship at y 1000,
    // elements with y above 696 and up to 1847 remain.
    const auto first =
        std::ranges::lower_bound(m_elements, moment.ship.y + kAhead, std::greater(),
                                 [](const Element& element) { return element.place.y; });
    const auto last = std::lower_bound(first, m_elements.end(), moment.ship.y - kBehind, isAheadOf);
    const auto begin = static_cast<size_t>(first - m_elements.begin());
    const auto end = static_cast<size_t>(last - m_elements.begin());
    // Only the previous stretch can hold visible elements, so it is enough to look there for those
    // to hide. This has to come before the bounds are overwritten.
    for (size_t i = m_firstSeen; i < m_lastSeen; ++i) {
        if (i < begin || i >= end) {
            hide(m_elements[i]);
        }
    }
    m_firstSeen = begin;
    m_lastSeen = end;
    for (size_t i = begin; i < end; ++i) {
        Element& element = m_elements[i];
        const SeaCamera::Sight sight = camera.look(element.place);
        const int opacity =
            sight.isAhead ? SeaCamera::getOpacity(sight.place.y, element.isSolid) : 0;
        // This check comes before make(), so nothing is loaded for an element that is in the
        // stretch but still fully transparent.
        if (opacity == 0) {
            hide(element);
            continue;
        }
        if (!element.isMade) {
            make(element, static_cast<int>(i));
        }
        if (element.sprite) {
            showElement(element, opacity, moment);
        }
    }
}

void SeaElements::showElement(Element& element, int opacity, const Moment& moment) {
    // What is out of reach fades in twice as fast: an opacity of 100 becomes 200, and from 128 on
    // it is full. The caller passes no opacity of 0, so seen is above 0 too.
    const int seen = element.isOutOfReach ? std::min(2 * opacity, 255) : opacity;
    if (seen != element.opacity) {
        // An opacity of 0 means that the element was hidden or has just been made, so it has to be
        // woken first.
        if (element.opacity == 0) {
            element.player ? element.player->setSuspend(false) : element.sprite->setVisible(true);
        }
        element.opacity = seen;
        element.sprite->setOpacity(static_cast<uint8_t>(seen));
        element.sprite->setColor(element.isOutOfReach ? engine::Color3{160, 160, 160}
                                                      : engine::Color3{255, 255, 255});
        if (element.fog) {
            // The fog is thicker than its island: with seen at 100 it has 250, and from 102 on it
            // is full.
            element.fog->setOpacity(static_cast<uint8_t>(std::min(seen * 5 / 2, 255)));
        }
        if (element.bonus) {
            UtilityForKorvel::setAllOpacity(element.bonus, static_cast<uint8_t>(seen));
        }
    }
    if (element.kind == Kind::Buoy) {
        constexpr int kPeriod = 180;
        constexpr float kHeight = 10;
        if (!moment.isStill) {
            // The y shifts the phase so that buoys don't bob in step. At step 0 a buoy at y 450
            // starts at 45 of 180, a quarter of the wave, and so at the full height of 10. While
            // the sea is still, each keeps its last height.
            const auto step = static_cast<float>(
                (moment.steps + static_cast<unsigned>(std::abs(element.place.y) / 10)) % kPeriod);
            element.sprite->setVertexZ(kHeight *
                                       std::sin(2 * std::numbers::pi_v<float> * step / kPeriod));
        }
    } else if (element.kind == Kind::Island) {
        const bool isHere = element.island == moment.island;
        // m_pressed remembers an island that was drawn at another scale. If the ship is no longer
        // there in the next frame, this still lets the island in once more, to be set back to 1.
        if (isHere || m_pressed == element.island) {
            element.sprite->setCamera(SeaCamera::getStand(isHere ? moment.islandScale : 1));
            m_pressed = isHere && moment.islandScale != 1 ? element.island : -1;
        }
        if (element.wayOn) {
            // The way on needs a next island in reach: with 3 in reach, islands 0 and 1 can show
            // it and island 2 can't.
            const bool isShown = isHere && moment.showsWayOn && element.island + 1 < m_reachable;
            // The animation is restarted only on a change; doing so in every frame would hold it
            // at its beginning.
            if (isShown != element.wayOn->isVisible()) {
                element.wayOn->stop();
                element.wayOn->setSuspend(!isShown);
                if (isShown) {
                    element.wayOn->play();
                }
            }
        }
        // A bonus can end while the map is open, so it is asked for again here. The pointer is
        // cleared along with the removal, since the checks above use it in the next frame.
        if (element.bonus && !m_areas[element.island].hasBonus()) {
            std::exchange(element.bonus, nullptr)->removeFromParent();
        }
    }
}

bool SeaElements::isOnIsland(const SeaCamera& camera, int island, const Point& point) const {
    // The reachable count may exceed the number of areas, so the smaller of both is the limit.
    if (island < 0 || island >= std::min<int>(m_reachable, std::ssize(m_areas))) {
        return false;
    }
    const AreaInfo& area = m_areas[island];
    const SeaCamera::Sight sight =
        camera.look({static_cast<float>(area.x), static_cast<float>(area.y)});
    const auto [x, y] = sight.place;
    // Two overlapping boxes around the seen place form a rough cross, one wide and low, the other
    // narrow and tall. A point 80 to the right and 20 up lies in the wide one; 80 to the right and
    // 60 up misses both.
    return sight.isAhead && (engine::Rect(x - 90, y - 9, 180, 60).contains(point) ||
                             engine::Rect(x - 60, y - 42, 120, 140).contains(point));
}
