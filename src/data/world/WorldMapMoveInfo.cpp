/*
 * Lays the route out as a row of segments, each ending at its island, and moves the ship along it.
 * init must come first: it links the segments, adds the stretches from and to neighbouring maps,
 * and sums up m_length, by which lengths become ratios. m_baseIndex is the index where the way
 * begins: 0 at the first island, or -1 when a stretch leads in to it. The ship is then moved
 * either by movePosVelStart and repeated moveUpdate, or by addCurPosOfs; both work on the same
 * ratio and index.
 */
#include "data/world/WorldMapMoveInfo.h"

#include <algorithm>
#include <cmath>

#include "db/models/master/world/MstMapTypeModel.h"

using engine::Point;
using Steps = WorldMapPaths::Steps;

namespace {

constexpr float kFirstSpeed = 50;

// In points for each frame: the ship slows down.
float speedIn(float firstSpeed, int frame) {
    // From a first speed of 50, frames 0 to 30 give 20, frame 35 gives 15, and from frame 40 on it
    // stays at 10.
    return std::clamp(firstSpeed - static_cast<float>(frame), 10.0f, 20.0f);
}

float distance(const Point& a, const Point& b) {
    return std::hypot(a.x - b.x, a.y - b.y);
}

// Somewhat short of the end, where the picture changes.
float fadeShare(float length, float most, float whole) {
    constexpr float kNearlyAll = 0.99f;
    // Of a way of 2000 with a most of 300, a stretch of 400 gives 300 / 2000 = 0.15, and one of
    // 200 gives 198 / 2000 = 0.099. The outer cap matters when the stretch is nearly the whole
    // way.
    return std::min((length > most ? most : length * kNearlyAll) / whole, kNearlyAll);
}

}  // namespace

// ---- the way ----

// The ways of the voyage have the numbers of the story's maps.
int WorldMapMoveInfo::toOwnNumber(int mapTypeId) const {
    constexpr int kVoyage = MstMapTypeModel::VOYAGE_MAP_TYPE_ID;
    // Seen from a voyage's map, a step on map 3 belongs to kVoyage + 3. 0 stays 0, so "none" isn't
    // shifted.
    return m_mapTypeId >= kVoyage && mapTypeId > 0 && mapTypeId < kVoyage ? mapTypeId + kVoyage
                                                                          : mapTypeId;
}

bool WorldMapMoveInfo::isOnThisMap(const WorldMapPath::Step& step) const {
    return toOwnNumber(step.mapTypeId) == m_mapTypeId;
}

// The segment must be an element of m_segments, since the one before is found by its address. Fill
// each only once: the lengths are added up and never reset here. Steps may not be empty, as the
// first one serves as the start when nothing lies before.
void WorldMapMoveInfo::fill(Segment& segment, int areaId, const Steps& steps) {
    segment.areaId = areaId;
    segment.points.clear();
    segment.distances.clear();
    const Segment* const before = &segment == &m_segments.front() ? nullptr : &segment - 1;
    Point last = before && !before->points.empty() ? before->points.back() : steps.front().point;
    for (const WorldMapPath::Step& step : steps) {
        segment.points.push_back(step.point);
        segment.distances.push_back(distance(last, step.point));
        segment.length += segment.distances.back();
        last = step.point;
    }
    m_length += segment.length;
}

void WorldMapMoveInfo::addLeadIn(const AreaInfo& first, const WorldMapPaths& paths) {
    const int areaId = first.getStoryAreaId();
    Steps steps = paths.getPositionListFromAreaAndDirection(areaId, false);
    for (const WorldMapPath::Step& step : steps) {
        if (!isOnThisMap(step)) {
            m_previousMapTypeId = toOwnNumber(step.mapTypeId);
        }
    }
    // Only the part on this map is sailed. It is turned round so that it ends at the island, where
    // getPointOfIdx looks for it.
    std::erase_if(steps, [this](const WorldMapPath::Step& step) { return !isOnThisMap(step); });
    std::ranges::reverse(steps);
    Segment& segment = m_segments.front();
    segment.areaId = areaId;
    if (!steps.empty()) {
        fill(segment, areaId, steps);
        // From here on segment 0 counts towards the length, and index -1 is the place where it
        // begins.
        m_baseIndex = -1;
    }
}

void WorldMapMoveInfo::addLeadOut(const AreaInfo& last, const WorldMapPaths& paths) {
    const int areaId = last.getStoryAreaId();
    if (!paths.isEnablePathByAreaAndDirection(areaId, true)) {
        return;
    }
    Steps steps = paths.getPositionListFromAreaAndDirection(areaId, true);
    const auto away = std::ranges::find_if(
        steps, [this](const WorldMapPath::Step& step) { return !isOnThisMap(step); });
    if (away != steps.end()) {
        m_nextMapTypeId = toOwnNumber(away->mapTypeId);
    }
    // Everything from the first step on another map is cut off, even if later steps come back.
    steps.erase(away, steps.end());
    if (!steps.empty()) {
        // This segment comes after the last island and has the same area number; convAreaIdToIdx
        // finds the island because it takes the first match.
        fill(m_segments.emplace_back(), areaId, steps);
        // Only a mark: init puts in the real ratio once the whole length is known.
        m_leadOutRatio = 0;
    }
}

void WorldMapMoveInfo::init(int mapTypeId, const std::vector<AreaInfo>& areas,
                            const WorldMapPaths& paths) {
    *this = {};
    // Everything is reset, the ship's place too, so it has to be placed again afterwards.
    m_mapTypeId = mapTypeId;
    if (areas.empty()) {
        return;
    }
    m_length = 0;
    int count = 1;
    // The first island always counts; the row ends at the first path that isn't enabled.
    while (count < std::ssize(areas) && paths.isEnablePathBy2Area(areas[count - 1].getStoryAreaId(),
                                                                  areas[count].getStoryAreaId())) {
        ++count;
    }
    m_reachableAreas = count;
    // All segments must exist before fill is called, and are filled in order, as each begins at
    // the last point of the one before.
    m_segments.resize(count);
    addLeadIn(areas.front(), paths);
    for (int i = 1; i < count; ++i) {
        const int from = areas[i - 1].getStoryAreaId();
        const int to = areas[i].getStoryAreaId();
        const Steps steps = paths.getPositionListFrom2Area(from, to);
        if (i == 1 && m_segments.front().points.empty() && !steps.empty()) {
            // The ship begins at the first island.
            m_segments.front().points = {steps.front().point};
            m_segments.front().distances = {0};
        }
        if (!steps.empty()) {
            fill(m_segments[i], to, steps);
        } else {
            // An island without steps shares the point of the one before at no distance, so that
            // the next segment still has a start.
            m_segments[i] = {to, {getPointOfIdx(i - 1)}, {0}};
        }
    }
    // A way that stops short of the last area can't lead to the next map.
    if (count == std::ssize(areas)) {
        addLeadOut(areas.back(), paths);
    }
    // The length is a divisor everywhere, so a way that consists of a single point gets 1.
    m_length = m_length > 0 ? m_length : 1;
    if (m_baseIndex < 0) {
        m_leadInRatio = fadeShare(m_segments.front().length, 300, m_length);
    }
    if (m_leadOutRatio == 0) {
        // A last stretch of 800 on a way of 2000 gives 1 - 500 / 2000 = 0.75.
        m_leadOutRatio = 1 - fadeShare(m_segments.back().length, 500, m_length);
    }
}

int WorldMapMoveInfo::convAreaIdToIdx(int areaId) const {
    const auto segment = std::ranges::find(m_segments, areaId, &Segment::areaId);
    // Segments not yet filled hold -1, so a negative number mustn't be looked up.
    return areaId < 0 || segment == m_segments.end()
               ? -1
               : static_cast<int>(segment - m_segments.begin());
}

int WorldMapMoveInfo::convIdxToAreaId(int index) const {
    return index < 0 || index > lastIndex() ? -1 : m_segments[index].areaId;
}

int WorldMapMoveInfo::clampIndex(int index) const {
    return std::clamp(index, m_baseIndex, std::max(lastIndex(), m_baseIndex));
}

float WorldMapMoveInfo::lengthTo(int index) const {
    float length = 0;
    // The sum starts after the base. With segments of 100 and 300 and a base of -1, index -1 is at
    // 0, index 0 at 100 and index 1 at 400; with a base of 0, index 0 is at 0 and index 1 at 300.
    for (int i = m_baseIndex + 1; i <= std::min(index, lastIndex()); ++i) {
        length += m_segments[i].length;
    }
    return length;
}

Point WorldMapMoveInfo::getPointOfIdx(int index) const {
    return index < 0 || index > lastIndex() || m_segments[index].points.empty()
               ? Point()
               : m_segments[index].points.back();
}

Point WorldMapMoveInfo::pointAt(float offset) const {
    // A way that begins at an island begins where the island is.
    Point last = getPointOfIdx(m_baseIndex);
    // Before a stretch that leads in there is no point to start from, so its first point is taken
    // as it is.
    bool isFirst = m_baseIndex < 0;
    for (int i = m_baseIndex + 1; i <= lastIndex(); ++i) {
        const Segment& segment = m_segments[i];
        for (size_t k = 0; k < segment.points.size(); ++k) {
            const float step = segment.distances[k];
            if (offset <= step) {
                // 10 into a step of 40 is a quarter of the way between its points. A step of no
                // length counts as done, which avoids a division by 0.
                const float share = step > 0 ? std::max(offset / step, 0.0f) : 1;
                return isFirst ? segment.points[k] : last * (1 - share) + segment.points[k] * share;
            }
            offset -= step;
            last = segment.points[k];
            isFirst = false;
        }
    }
    return last;
}

Point WorldMapMoveInfo::getPointInAll(float ratio) const {
    return pointAt(ratio * m_length);
}

Point WorldMapMoveInfo::getFastPointInAll(float ratio) const {
    float offset = ratio * m_length;
    Point last = m_baseIndex < 0 ? pointAt(0) : getPointOfIdx(m_baseIndex);
    for (int i = m_baseIndex + 1; i <= lastIndex(); ++i) {
        const Point next = getPointOfIdx(i);
        if (offset <= m_segments[i].length) {
            // The share is that of the winding length, so this and getPointInAll meet at each
            // island.
            const float share = m_segments[i].length > 0 ? offset / m_segments[i].length : 1;
            return last * (1 - share) + next * share;
        }
        offset -= m_segments[i].length;
        last = next;
    }
    return last;
}

int WorldMapMoveInfo::ratioToIdx(float ratio, int direction) const {
    for (int i = m_baseIndex + 1; i <= lastIndex(); ++i) {
        // Finds the first island strictly ahead. With islands at 0, 300 and 800, a ship at 400
        // gets 2 for forward and 1 for back; exactly at 300 the answers are the same.
        if (lengthTo(i) > ratio * m_length) {
            return direction < 0 ? i - 1 : i;
        }
    }
    return lastIndex();
}

float WorldMapMoveInfo::getBuoyRatio(int index, int pointIndex) const {
    if (index < m_baseIndex) {
        return -1;
    }
    if (index >= lastIndex()) {
        return 2;
    }
    float length = lengthTo(index);
    // The points after an island belong to the next segment. On a way of 1000, from an island at
    // 300 with distances 0, 50 and 60, point 1 lies at 350 / 1000 = 0.35.
    const std::vector<float>& distances = m_segments[index + 1].distances;
    for (int k = 0; k <= pointIndex && k < std::ssize(distances); ++k) {
        length += distances[k];
    }
    return length / m_length;
}

std::vector<Point> WorldMapMoveInfo::getBuoys() const {
    std::vector<Point> buoys;
    for (size_t i = 0; i < m_segments.size(); ++i) {
        const std::vector<Point>& points = m_segments[i].points;
        // The first and last points of a segment are skipped; the test inside also drops inner
        // points that lie exactly on either island.
        for (size_t k = 1; k + 1 < points.size(); ++k) {
            const bool isIsland = points[k] == points.back() ||
                                  (i > 0 && points[k] == getPointOfIdx(static_cast<int>(i) - 1));
            if (!isIsland) {
                buoys.push_back(points[k]);
            }
        }
    }
    return buoys;
}

// ---- the ship ----

void WorldMapMoveInfo::setCurrentIdx(int index) {
    m_currentIndex = m_destination = clampIndex(index);
    // Start, target and place become equal, which movePosVelStart takes as lying still.
    m_ratio = m_startRatio = m_targetRatio = getRatioOfIdx(m_currentIndex);
}

int WorldMapMoveInfo::getNextIdx() const {
    return clampIndex(m_currentIndex + m_direction);
}

float WorldMapMoveInfo::getDistanceLeft() const {
    return std::abs(m_ratio - m_targetRatio) * m_length;
}

bool WorldMapMoveInfo::movePosVelStart(int direction) {
    if (isEndNode()) {
        return false;
    }
    m_direction = direction < 0 ? -1 : direction > 0 ? 1 : m_direction;
    m_frame = 0;
    m_covered = 0;
    m_destination = getNextIdx();
    // This compares with the target of the sail before, so it has to come before the new one is
    // set. A ship that a finger has moved off its target may still sail, even if the index can't
    // change.
    if (m_destination == m_currentIndex && m_targetRatio == m_ratio) {
        return false;
    }
    m_speed = kFirstSpeed;
    m_startRatio = m_ratio;
    m_targetRatio = getRatioOfIdx(m_destination);
    return true;
}

void WorldMapMoveInfo::forceSetMoveDstIdx(int index) {
    // Start, direction and distance covered stay, so the island should lie ahead: one already
    // behind counts as reached at the next moveUpdate.
    m_destination = clampIndex(index);
    m_targetRatio = getRatioOfIdx(m_destination);
}

bool WorldMapMoveInfo::moveUpdate() {
    if (isEndNode()) {
        return false;
    }
    m_covered += speedIn(m_speed, m_frame++);
    // Reckoned from the start each time rather than from the last ratio. On a way of 2000, a frame
    // at 20 points adds 0.01.
    m_ratio = m_startRatio + static_cast<float>(m_direction) * m_covered / m_length;
    if ((m_direction > 0 && m_ratio >= m_targetRatio) ||
        (m_direction < 0 && m_ratio <= m_targetRatio)) {
        // Takes back any overshoot, so the ship lies exactly on the island.
        m_ratio = m_targetRatio;
        m_currentIndex = m_destination;
        return true;
    }
    return false;
}

bool WorldMapMoveInfo::addCurPosOfs(float delta) {
    m_direction = delta < 0 ? -1 : delta > 0 ? 1 : m_direction;
    if (!m_direction || (m_direction < 0 && m_ratio <= 0) || (m_direction > 0 && m_ratio >= 1)) {
        return false;
    }
    // A move of 3 still carries the ship 10 points, and one of 45 only 20.
    m_speed = std::clamp(std::abs(delta), 10.0f, 20.0f);
    m_ratio =
        std::clamp(m_ratio + m_speed * static_cast<float>(m_direction) / m_length, 0.0f, 1.0f);
    // The direction is turned round to get the island left behind: pulled forward between 1 and 2
    // this is 1, so that movePosVelStart then heads for 2.
    m_currentIndex = ratioToIdx(m_ratio, -m_direction);
    const float reached = m_direction > 0 ? std::max(m_startRatio, m_targetRatio)
                                          : std::min(m_startRatio, m_targetRatio);
    m_destination = ratioToIdx(reached, m_direction);
    m_frame = 0;
    m_covered = 0;
    return true;
}
