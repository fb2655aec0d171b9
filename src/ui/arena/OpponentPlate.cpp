/*
 * Fills a small plate with lines of names, ranks, power, wins and stakes. init() picks the
 * background for the number of lines, and the methods that add content then take their place from
 * nextLine(), so the order of the calls decides what stands where. Content that takes turns is
 * built as two nodes on one line and handed to addTurns(). The lines' coordinates are the plate's
 * own, so wrapper nodes stay at its origin.
 */
#include "ui/arena/OpponentPlate.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "text/common.h"
#include "text/zurovez_eraro_opponent_data_plate.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_opponent_data_plate.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Node;
using engine::Point;
using UtilityForKorvel::integerToZenkakuString;

namespace layout = rzlayout::zurovez_eraro_opponent_data_plate;
namespace text = rzresource::zurovez_eraro_opponent_data_plate;

namespace {

// Where figures end.
constexpr float kRight = 106;

// Takes a null node and adds nothing then, so the result of a create() can be passed in directly.
// The null is handed back too. Without an anchor given, the place is that of the node's lower left
// corner.
Node* add(Node* parent, Node* node, const Point& place, const Point& anchor = {}) {
    if (node) {
        node->setAnchorPoint(anchor);
        node->setPosition(place);
        parent->addChild(node);
    }
    return node;
}

void addCaption(Node* parent, const rzlayout::Layout& caption, const Point& place) {
    add(parent, UtilityForLayout::safeCreateForCCSprite(caption.getFilename()), place);
}

// The label sits in a node of its own, which stays at the origin because the line is already
// counted in the plate's coordinates. That way name and rank can each be faded as one thing.
Node* createName(const std::string& name, const Point& line) {
    Node* const node = engine::make<Node>();
    add(node, RZLabelTTF::createNormalFont(name, FontCodes::FONT_PATTERN_10), line + Point{4, 0});
    return node;
}

Node* createRank(int rank, const Point& line) {
    Node* const node = engine::make<Node>();
    addCaption(node, layout::P_RANK, line);
    // Anchored at its right edge, so that a rank of any length ends at kRight.
    add(node,
        RZLabelTTF::createWithColor(OpponentPlate::tellRank(rank), FontCodes::FONT_PATTERN_10,
                                    FontCodes::FONT_COLOR_YELLOW),
        line + Point{kRight, 0}, {1, 0});
    return node;
}

Node* createStake(const rzlayout::Layout& icon, const std::string& words, const Point& line,
                  FontCodes::FONT_PATTERN pattern) {
    constexpr float kIconRoom = 14;
    Node* const node = engine::make<Node>();
    addCaption(node, icon, line);
    // The width comes from the first line's rectangle, whichever line the stake is put on.
    RZSlideText* const slide = RZSlideText::create(
        words, {.width = static_cast<int>(layout::N_ITEM_LINE_1.getRect().width),
                .height = 16,
                .pattern = pattern});
    add(node, slide, line + Point{kIconRoom, 0});
    slide->startInnerScheduler();
    return node;
}

}  // namespace

std::string OpponentPlate::tellRank(int rank) {
    return rank >= 1 ? formatText(text::PLATE_RANK.get(), integerToZenkakuString(rank))
                     : text::PLATE_RANK_OUTSIDE_RANGE.get();
}

OpponentPlate* OpponentPlate::create(int lines) {
    return engine::make<OpponentPlate>(lines);
}

bool OpponentPlate::init(int lines) {
    if (!Node::init()) {
        return false;
    }
    // There are pictures for two, three and four lines only. A request for 1 is treated as 2 and
    // one for 9 as 4, which keeps the index below within 0 to 2.
    m_lines = std::clamp(lines, 2, 4);
    const rzlayout::Layout* const plates[]{&layout::P_PLATE_LINE_2, &layout::P_PLATE_LINE_3,
                                           &layout::P_PLATE_LINE_4};
    addCaption(this, *plates[m_lines - 2], {});
    return true;
}

// Each call uses up a line, so a method that needs the place twice must keep the result. Once the
// lines are taken, the first one is given again: on a plate of two, the third call has line = 2,
// which is not below m_lines, and returns index 0.
Point OpponentPlate::nextLine() {
    const rzlayout::Layout* const lines[]{&layout::N_ITEM_LINE_1, &layout::N_ITEM_LINE_2,
                                          &layout::N_ITEM_LINE_3, &layout::N_ITEM_LINE_4};
    const int line = m_used++;
    return lines[line < m_lines ? line : 0]->getRect().origin();
}

void OpponentPlate::addName(const std::string& name) {
    addChild(createName(name, nextLine()));
}

void OpponentPlate::addRank(int rank) {
    addChild(createRank(rank, nextLine()));
}

void OpponentPlate::addPower(int power, FONT_COLOR color) {
    addPowerText(std::to_string(power), color);
}

// The first picture of the digits stands for what isn't told.
void OpponentPlate::addHiddenPower() {
    addPowerText("))))))", FONT_COLOR_YELLOW);
}

// Shared by the told and the hidden power, which is why it takes text and not a number. The figure
// is anchored at its right edge, so it grows to the left from kRight.
void OpponentPlate::addPowerText(const std::string& words, FONT_COLOR color) {
    const Point line = nextLine();
    addCaption(this, layout::P_POWER, line);
    add(this,
        RZLabelAtlas::create(words, RZLabelAtlas::FONT_TYPE_NUMBER_16_COMBAT_POWER,
                             RZLabelTTF::getColorFromPattern(color)),
        line + Point{kRight, 0}, {1, 0});
}

void OpponentPlate::addWins(int wins) {
    const Point line = nextLine();
    addCaption(this, layout::P_WIN_COUNT, line + Point{-1, -3});
    add(this,
        RZLabelAtlas::create(std::to_string(wins), RZLabelAtlas::FONT_TYPE_NUMBER_16_COMBAT_POWER,
                             RZLabelTTF::getColorFromPattern(FONT_COLOR_YELLOW)),
        line + Point{kRight, 0}, {1, 0});
}

// One line serves both, since they are shown by turns; asking nextLine() for each would use up
// two.
void OpponentPlate::addNameAndRank(const std::string& name, int rank) {
    const Point line = nextLine();
    addTurns(createName(name, line), createRank(rank, line));
}

// The same two figures are told once as points and once as tickets. A loss may be negative in
// points, but the tickets stop at 0: 10 and -5 read as 10 and -5 first, then as 10 and 0.
void OpponentPlate::addStakes(int pointsOfWin, int pointsOfLoss) {
    const Point line = nextLine();
    addTurns(
        createStake(layout::P_MEDAL, formatText(text::PLATE_POINT.get(), pointsOfWin, pointsOfLoss),
                    line, FontCodes::FONT_PATTERN_8),
        createStake(layout::P_TICKET,
                    formatText(text::PLATE_TICKET.get(), pointsOfWin, std::max(pointsOfLoss, 0)),
                    line, FontCodes::FONT_PATTERN_10));
}

void OpponentPlate::addTurns(Node* first, Node* second) {
    constexpr float kWait = 2;
    constexpr float kFade = 0.6f;
    RZNodeAnimator* const turns = RZNodeAnimator::createWithSprites(first, second);
    // Both times are set before the start, so that they hold from the first turn on.
    turns->setWaitDuration(kWait);
    turns->setFadeDuration(kFade);
    turns->startAnimation();
    addChild(turns);
}

std::string signedFullWidth(int value) {
    const std::string sign = value > 0   ? rzresource::common::PLUS_FULLWIDTH_STR.get()
                             : value < 0 ? rzresource::common::MINUS_FULLWIDTH_STR.get()
                                         : "";
    // The sign is already in front, so the number goes in without its own: -30 becomes the minus
    // and 30. Zero gets no sign.
    return sign + integerToZenkakuString(std::abs(value));
}
