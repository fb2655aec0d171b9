/*
 * Turns cells into places in points and places back into cells, and tells how far a target lies
 * outside a range. placeOf fixes the layout, and cellAt reverses it by trying the whole grid. Two
 * measures stand side by side: pointsBetween serves to move along a direction, distance to compare
 * with ranges. beyondRange picks the test for the shape; the tests may give negative numbers
 * within a range, which it raises to 0.
 */
#include "arenafight/state/Field.h"

#include <algorithm>
#include <cmath>

namespace arenafight {
namespace {

constexpr double kCellWidth = 46.665;
constexpr double kCellHeight = 29.5;
constexpr double kDistanceUnit = 1.208155;
// How far beside a line somebody may stand.
constexpr double kLineWidth = 1.5;

struct Vector {
    double x = 0;
    double y = 0;
    double length = 0;
};

// From one cell to another, with its length in points.
Vector between(const Cell& from, const Cell& to) {
    const Place a = placeOf(from);
    const Place b = placeOf(to);
    const double length = pointsBetween(a, b);
    // The two cells must differ, as the direction is divided by the length between them.
    return {(b.x - a.x) / length, (b.y - a.y) / length, length};
}

Place moved(const Place& place, const Vector& direction, double points) {
    return {static_cast<float>(place.x + direction.x * points),
            static_cast<float>(place.y + direction.y * points)};
}

Place whole(const Place& place) {
    return {std::trunc(place.x), std::trunc(place.y)};
}

Vector ahead(Facing facing) {
    return between({2, 2}, {facing == Facing::Right ? 3 : 1, 2});
}

double beyondLineAhead(double reach, double unit, const Place& origin, Facing facing,
                       const Place& target) {
    const double away = distance(origin, target) - reach * unit;
    if (away > 0) {
        return away;
    }
    // Goes as far straight ahead as the target is away, and measures the gap from there. A target
    // two cells behind is about four cells from that point, and so lies outside.
    const Place onLine = moved(origin, ahead(facing), pointsBetween(origin, target));
    return distance(onLine, target) - unit * kLineWidth;
}

// The line runs across, one cell ahead.
double beyondLineAside(double reach, double unit, const Place& origin, Facing facing,
                       const Place& target) {
    const Vector forwards = ahead(facing);
    const Place middle = moved(origin, forwards, forwards.length);
    const double away = distance(middle, target) - reach * unit;
    if (away > 0) {
        return away;
    }
    const double points = pointsBetween(middle, target);
    // The line runs both ways from the middle, so the nearer of the two points counts. Its width
    // here is one unit, not kLineWidth.
    const double up = distance(moved(middle, between({2, 2}, {2, 1}), points), target);
    const double down = distance(moved(middle, between({2, 2}, {2, 3}), points), target);
    return std::min(up, down) - unit;
}

}  // namespace

Place placeOf(const Cell& cell) {
    const int column = cell.column - 1;
    constexpr int kDeck = 30;
    return {std::trunc(static_cast<float>(10 + 55 * column + kCellWidth * (cell.row - 1))),
            static_cast<float>(kDeck + 20 + 8 * column + 20 * (ROWS - cell.row))};
}

bool exists(const StageDescription& stage, const Cell& cell) {
    // The grid is checked first, so that indexOf gets only cells that lie on it.
    return cell.isOnGrid() && stage.cells[indexOf(cell)];
}

Cell cellAt(const StageDescription& stage, const Place& place) {
    Cell nearest;
    double least = INFINITY;
    for (int row = 1; row <= ROWS; ++row) {
        for (int column = 1; column <= COLUMNS; ++column) {
            const Cell cell{column, row};
            const double away = exists(stage, cell) ? distance(placeOf(cell), place) : INFINITY;
            // Cells that don't exist are infinitely far and can't win. Of equally near ones the
            // first stays, by row and then by column.
            if (away < least) {
                least = away;
                nearest = cell;
            }
        }
    }
    return nearest;
}

double pointsBetween(const Place& a, const Place& b) {
    const double x = b.x - a.x;
    const double y = b.y - a.y;
    return std::sqrt(x * x + y * y);
}

double distance(const Place& a, const Place& b) {
    const double x = (b.x - a.x) / kCellWidth;
    const double y = (b.y - a.y) / kCellHeight;
    // A step of one column is 55 points across and 8 up: about 1.209 before this division, and
    // 1.001 after it.
    return std::sqrt(x * x + y * y) / kDistanceUnit;
}

double beyondRange(const Range& range, float stretch, const Place& origin, Facing facing,
                   const Place& target) {
    double beyond = 0;
    if (range.is(Shape::Circle)) {
        // With a reach of 2, a stretch of 1.5 and a target 4 away, 1 is left.
        beyond = distance(origin, target) - range.reach * stretch;
    } else if (range.is(Shape::Ahead)) {
        beyond = beyondLineAhead(range.reach, stretch, whole(origin), facing, whole(target));
    } else if (range.is(Shape::Aside)) {
        beyond = beyondLineAside(range.reach, stretch, whole(origin), facing, whole(target));
    } else if (!range.is(Shape::All)) {
        // A shape that isn't handled here reaches nobody.
        beyond = INFINITY;
    }
    return std::max(0.0, beyond);
}

}  // namespace arenafight
