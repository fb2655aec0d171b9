/*
 * Reads the board's record and shows its effects as four boxes: buff, debuff, and the intruder's
 * two. refresh() rebuilds the boxes from the record and decides which are visible and whether
 * update() must fade the two pairs in turn. A touch that begins on a visible box makes open() read
 * the record anew and build a window of texts, which close() takes away when the finger leaves or
 * lifts. Both paths share readBoxes(), whose order of results fixes the places, the pairs and the
 * rows.
 */
#include "ui/boardgame/BoardEffectBoxes.h"

#include <algorithm>
#include <cmath>

#include "data/boardgame/BoardRecord.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/mapgame_map_scene.h"
#include "ui/layout/mapgame_map_scene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZGradientWindow.h"

using engine::Point;
using rzlayout::Layout;
using namespace rzresource::mapgame_map_scene;
namespace place = rzlayout::mapgame_map_scene;

namespace {

constexpr const char* kIntruderBox = "status_area_05.png";
// Indexed by the number of a character type, so the order must stay: type 3, for instance, gives
// "blow".
constexpr const char* kTypeWords[] = {"",       "fight",     "slash",    "blow",
                                      "shoot",  "freedom",   "ambition", "polymath",
                                      "strong", "reinforce", "evolution"};

// One box as data, before there are nodes. An empty film means a still picture, and isInForce also
// decides whether there is anything to describe.
struct Box {
    bool isInForce = false;
    std::string picture;
    std::string film;
    int loop = 1;
    RZSSTextureChangeData changes;
    std::string text;
};

// Cut to hundredths, and one decimal if that is enough.
std::string factorText(double factor) {
    // The cast cuts off, so the small addend saves factors that binary fractions hold slightly too
    // low: 1.15 may become 114.99999 and would end as 114 without it.
    const auto hundredths = static_cast<int64_t>(factor * 100 + 0.001);
    const auto value = static_cast<double>(hundredths) / 100;
    // 150 hundredths end in a zero and take the one-decimal format, 125 take the one with two.
    return formatText(
        (hundredths % 10 == 0 ? MAP_BUFF_COEFFICIENT_ONE : MAP_BUFF_COEFFICIENT_TWO).get(), value);
}

std::string textOf(const BoardEffect& effect, bool isBuff) {
    switch (effect.status) {
    case BoardEffect::ATTACK:
        return EFFECT_BOX_DESCRIPTION_ATTACK.get() + factorText(effect.coefficient);
    case BoardEffect::STAMINA:
        return EFFECT_BOX_DESCRIPTION_STAMINA.get() + factorText(effect.coefficient);
    case BoardEffect::HEALING:
        return EFFECT_BOX_DESCRIPTION_HEALING.get() + factorText(effect.coefficient);
    case BoardEffect::SKILL_TURNS:
        return EFFECT_BOX_DESCRIPTION_SKILL_SHORTEN.get() + std::to_string(effect.turns);
    case BoardEffect::SHIP:
        // to_string() writes a sign for negative numbers only, so a buff's plus is added by hand;
        // a debuff's steps appear as they are stored.
        return std::string(EFFECT_BOX_DESCRIPTION_ROULETTE.get()) + (isBuff ? "＋" : "") +
               std::to_string(effect.steps);
    default: return "";
    }
}

Box boxOf(const BoardEffect& effect, bool isBuff, bool isCounted) {
    const Layout& on = isBuff ? place::SPOT_EFFECT_BOX_BUFF_ON : place::SPOT_EFFECT_BOX_DEBUFF_ON;
    const Layout& off =
        isBuff ? place::SPOT_EFFECT_BOX_BUFF_NONE : place::SPOT_EFFECT_BOX_DEBUFF_NONE;
    // Without a film, a text or isInForce, the box is drawn as the bare "none" picture and doesn't
    // make open() show a window.
    if (effect.status == BoardEffect::NONE) {
        return {.picture = off.getFilename()};
    }
    // When not counted, a duration of 0 is passed on, which makes pictures() leave the number out.
    return {.isInForce = true,
            .picture = on.getFilename(),
            .film = isBuff ? "spot_buff_box_icon.ssd" : "spot_debuff_box_icon.ssd",
            .changes = BoardEffectBoxes::pictures(isBuff, effect.status, effect.characterTypes,
                                                  isCounted ? effect.duration : 0),
            .text = textOf(effect, isBuff)};
}

// A factor of 0 or less means no effect: the picture stays, but film and text are left empty.
Box boxOfIntruder(float factor, const char* film, int loop, const std::string& label) {
    return {.isInForce = factor > 0,
            .picture = kIntruderBox,
            .film = factor > 0 ? film : "",
            .loop = loop,
            .text = factor > 0 ? label + factorText(factor) : ""};
}

// Counted: with the number of rolls that are left.
std::array<Box, 4> readBoxes(bool isCounted) {
    // The order matters to the callers: 0 and 1 are the spots' own pair, 2 and 3 the intruder's.
    // refresh() and update() split them at index 2, and open() takes each pair as a row.
    const BoardPlay& play = BoardRecord::getInstance().play();
    return {boxOf(play.effects.buff, true, isCounted), boxOf(play.effects.debuff, false, isCounted),
            boxOfIntruder(play.intruder.trigger, "spot_treasurebird_box_icon_anim.ssd", 1,
                          EFFECT_BOX_DESCRIPTION_INTRUSION_TRIGGER),
            boxOfIntruder(play.intruder.clear, "map_bufficon_up_anim.ssd", 0,
                          EFFECT_BOX_DESCRIPTION_INTRUSION_BOSS_CLEAR)};
}

engine::Node* createBox(const Box& box) {
    engine::Sprite* const picture = UtilityForLayout::safeCreateForCCSprite(box.picture);
    // An empty film name must not reach the player; such a box is its picture alone.
    RZSSPlayer* const film =
        box.film.empty() ? nullptr : RZSSPlayer::create(box.film, box.loop, box.changes);
    if (film) {
        film->setPosition(UtilityForKorvel::getNodeCenter(picture->getContentSize()));
        picture->addChild(film, 1);
    }
    return picture;
}

// The box over a line that says what it does.
engine::Node* createCell(const Box& box, float width) {
    constexpr float kTextHeight = 14;
    // The text is centred at height 14 and the picture starts 12 above that. A picture 40 high
    // thus has its centre at 46 and its top at 66, in a cell 74 high.
    engine::Node* const cell = engine::Node::create();
    engine::Node* const picture = createBox(box);
    picture->setPosition({width / 2, kTextHeight + 12 + picture->getContentSize().height / 2});
    cell->addChild(picture);
    RZSlideText* const text =
        RZSlideText::create(box.text, {.width = static_cast<int>(width) - 25,
                                       .height = static_cast<int>(kTextHeight),
                                       .pattern = FontCodes::FONT_PATTERN_10});
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPosition({width / 2, kTextHeight});
    text->startInnerScheduler();
    cell->addChild(text);
    cell->setContentSize({width, kTextHeight + 20 + picture->getContentSize().height});
    return cell;
}

}  // namespace

RZSSTextureChangeData BoardEffectBoxes::pictures(bool isBuff, int status,
                                                 const std::vector<int>& types, int duration) {
    // A buff of status 2 gets "spot_effect_7_2.png", a debuff of the same status
    // "spot_effect_8_2.png".
    RZSSTextureChangeData changes{
        {"spot_effect_0.png", formatText("spot_effect_%d_%d.png", isBuff ? 7 : 8, status)}};
    // The first type stands for all; an unknown one leaves the animation's own picture.
    if (!types.empty() && types.front() >= 0 && types.front() < std::ssize(kTypeWords)) {
        changes.emplace_back("spot_effect_sub_0.png",
                             formatText("spot_effect_sub_%s.png", kTypeWords[types.front()]));
    } else if (types.empty() && duration > 0) {
        // The number of rolls takes the same slot as the type's picture, so it appears only for
        // effects without types. With types {2} and a duration of 5, "slash" is shown and the 5 is
        // not.
        changes.emplace_back("spot_effect_sub_0.png",
                             formatText("spot_effect_sub_num_%d.png", duration));
    }
    return changes;
}

BoardEffectBoxes* BoardEffectBoxes::create(Form form) {
    return engine::make<BoardEffectBoxes>(form);
}

bool BoardEffectBoxes::init(Form form) {
    // refresh() below places the boxes by the form, so this has to be set first.
    m_form = form;
    m_descriptionPlace = place::SPOT_EFFECT_DESCRIPTION_POS.getPoint();
    setTouchPriority(TouchPriority::LIST);
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    refresh();
    return true;
}

void BoardEffectBoxes::setDescriptionPlace(const Point& position, float edge) {
    // Read when a description opens; one that is already open stays where it is.
    m_descriptionPlace = position;
    m_descriptionEdge = edge;
}

void BoardEffectBoxes::refresh() {
    const bool takesTurns = m_form == Form::TakingTurns;
    constexpr Point kTurnPlaces[] = {{0, 0}, {34, 0}};
    const Point boardPlaces[] = {
        place::SPOT_EFFECT_BOX_BUFF_NONE.getPoint(), place::SPOT_EFFECT_BOX_DEBUFF_NONE.getPoint(),
        place::INTRUSION_TRIGGER_BOX.getPoint(), place::INTRUSION_BOSS_CLEAR_BOX.getPoint()};
    // Counted here, so that the films carry the rolls left; the description is read without them.
    const auto boxes = readBoxes(true);
    for (size_t i = 0; i < kBoxes; ++i) {
        if (m_boxes[i]) {
            m_boxes[i]->removeFromParent();
        }
        m_boxes[i] = createBox(boxes[i]);
        // When taking turns, index 2 falls on the place of 0 and index 3 on that of 1, so the
        // pairs lie over each other.
        m_boxes[i]->setPosition(takesTurns ? kTurnPlaces[i % 2] : boardPlaces[i]);
        const bool isOfIntruder = i >= 2;
        // On the board the spots' pair is visible even without an effect, the intruder's boxes
        // only while in force. When taking turns, the first pair starts visible and update() swaps
        // them.
        m_boxes[i]->setVisible(takesTurns ? !isOfIntruder : !isOfIntruder || boxes[i].isInForce);
        addChild(m_boxes[i]);
    }
    // Stopped first, since the intruder's effects may have ended since the last call. The new
    // first pair then simply stays, without fading.
    unscheduleUpdate();
    if (takesTurns && (boxes[2].isInForce || boxes[3].isInForce)) {
        scheduleUpdate();
    }
}

// The two pairs follow one another, each for a while and with a fade at both ends.
void BoardEffectBoxes::update(float dt) {
    constexpr float kRound = 4;
    constexpr float kFade = 0.5f;
    constexpr float kOpaque = 255;
    // Kept within one round of 4 seconds, so it doesn't grow: the first pair has the seconds from
    // 0 to 2, the second those from 2 to 4.
    m_elapsed = std::fmod(m_elapsed + dt, kRound);
    const bool isFirst = m_elapsed < kRound / 2;
    const float passed = std::fmod(m_elapsed, kRound / 2);
    // The smaller of the way in and the way out, capped at 1. At 2.25 seconds the second pair has
    // been on for 0.25, so its share is 0.5 and its opacity 127; from 0.5 to 1.5 seconds into its
    // turn a pair is fully opaque.
    const float share = std::min({passed / kFade, (kRound / 2 - passed) / kFade, 1.f});
    for (size_t i = 0; i < kBoxes; ++i) {
        m_boxes[i]->setVisible((i < 2) == isFirst);
        UtilityForKorvel::setAllOpacity(m_boxes[i], static_cast<uint8_t>(share * kOpaque));
    }
}

void BoardEffectBoxes::setTappable(bool isTappable) {
    m_isTappable = isTappable;
    if (!isTappable) {
        // A description that is open would otherwise stay until the finger is lifted.
        close();
    }
}

bool BoardEffectBoxes::isOnBox(engine::Touch* touch) const {
    return std::ranges::any_of(m_boxes, [&](engine::Node* box) {
        // The boxes are direct children, so their bounding boxes are in this layer's space and the
        // touch is converted to it. Hidden boxes are passed over, since the pair waiting for its
        // turn lies at the same place.
        return box->isVisible() && box->getBoundingBox().contains(convertTouchToNodeSpace(touch));
    });
}

bool BoardEffectBoxes::ccTouchBegan(engine::Touch* touch) {
    if (!m_isTappable || !isOnBox(touch)) {
        return false;
    }
    open();
    return true;
}

void BoardEffectBoxes::ccTouchMoved(engine::Touch* touch) {
    if (!isOnBox(touch)) {
        // Sliding back onto a box doesn't open it again; that takes a new touch.
        close();
    }
}

void BoardEffectBoxes::ccTouchEnded(engine::Touch*) {
    close();
}

void BoardEffectBoxes::open() {
    constexpr float kCellWidth = 140;
    const auto boxes = readBoxes(false);
    const bool hasIntruder = boxes[2].isInForce || boxes[3].isInForce;
    // With a window already open or no effect in force there is nothing to build, though the touch
    // that led here is still taken.
    if (m_description || std::ranges::none_of(boxes, &Box::isInForce)) {
        return;
    }
    engine::Node* const grid = engine::Node::create();
    float y = 0;
    // Built from the bottom up, because y grows upwards: the intruder's row comes first at y 0,
    // then the spots' row above it. Without an intruder's effect the loop runs for row 0 alone.
    for (size_t row = hasIntruder ? 2 : 1; row-- > 0;) {
        float height = 0;
        for (size_t column = 0; column < 2; ++column) {
            engine::Node* const cell = createCell(boxes[row * 2 + column], kCellWidth);
            cell->setPosition({kCellWidth * static_cast<float>(column), y});
            grid->addChild(cell);
            height = std::max(height, cell->getContentSize().height);
        }
        y += height;
        float ropes = 0;
        // Ropes join a row to the one above it, so row 0, the topmost, gets none.
        for (size_t column = 0; row > 0 && column < 2; ++column) {
            engine::Sprite* const rope =
                UtilityForLayout::safeCreateForCCSprite("common_skillhelp_rope_end.png");
            rope->setAnchorPoint({0.5f, 0});
            rope->setPosition({kCellWidth * (static_cast<float>(column) + 0.5f), y});
            grid->addChild(rope);
            ropes = rope->getContentSize().height;
        }
        y += ropes;
    }
    // y has by now added up the heights of rows and ropes, and the width is that of two cells,
    // 280.
    m_description = RZGradientWindow::createSmallDecorationWindow({2 * kCellWidth, y});
    m_description->addChild(grid);
    m_description->setAnchorPoint({0.5f, m_descriptionEdge});
    m_description->setPosition(m_descriptionPlace);
    m_description->setScale(0.4f);
    m_description->runAction(engine::ScaleTo::create(0.1f, 1));
    addChild(m_description, 2);
}

void BoardEffectBoxes::close() {
    if (m_description) {
        m_description->removeFromParent();
        // Null marks the description as closed; open() builds a new one only then, and a second
        // close() does nothing.
        m_description = nullptr;
    }
}
