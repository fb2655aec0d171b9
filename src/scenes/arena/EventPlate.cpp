/*
 * Draws the plate of one crew in two variants: the player's and his opponent's differ in pictures,
 * places and widths, but are put together in the same way. Building it sets up the frame, the
 * leader and an info box with the name, the standing and the power. The standing's box stays
 * without a figure until a later call fills it, so those calls need a finished init. The members'
 * icons are not drawn here; the plate only tells where they belong.
 */
#include "scenes/arena/EventPlate.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "text/zurovez_eraro_opponent_data_plate.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using engine::Node;
using engine::Point;
using rzlayout::Layout;
using UtilityForKorvel::integerToZenkakuString;

namespace text = rzresource::zurovez_eraro_opponent_data_plate;

namespace {

// The label is held at its right end, so longer numbers grow to the left, and standing and power
// end at the same x within their boxes. It becomes a child of the box.
RZLabelTTF* addFigures(Node* box, const std::string& words, FontCodes::FONT_COLOR color) {
    constexpr Point kEnd{108, 9};
    RZLabelTTF* const label = RZLabelTTF::createWithColor(words, FontCodes::FONT_PATTERN_10, color);
    label->setAnchorPoint({1, 0.5f});
    label->setPosition(kEnd);
    box->addChild(label);
    return label;
}

// The player's leader is seen as in lists, the boss as a whole figure.
Node* createLeader(const EventPlate::Crew& crew) {
    constexpr const char* kMask = "assault_rumble_opponentconfirm_mask_";
    constexpr float kBoss = 0.6f;
    // Without a leader there is no picture; init tests for null and builds the rest of the plate
    // all the same.
    if (crew.leaderId <= 0) {
        return nullptr;
    }
    const bool isOwn = crew.side == EventPlate::Side::Own;
    Node* const leader = CCMask::createFromCorner(
        std::string(kMask) + (isOwn ? "user.png" : "opponent.png"),
        isOwn ? UtilityForCharacter::getCharacterLiteSkillFilename(crew.leaderId)
              : UtilityForCharacter::getCharacterEntireFilename(crew.leaderId),
        {}, 1, {0, 0});
    if (leader) {
        leader->setAnchorPoint({0, 0});
        // The boss is a whole figure and is shrunk to 0.6, while the player's picture keeps its
        // size and is shifted by 88 to the left instead.
        leader->setPosition(isOwn ? Point{-88, 55} : Point{-3, -13});
        leader->setScale(isOwn ? 1 : kBoss);
    }
    return leader;
}

// Must stay constexpr, because getPlaces builds its constexpr tables from it. Only x differs from
// icon to icon.
constexpr Layout iconAt(int x) {
    constexpr int kY = 14;
    constexpr int kSize = 34;
    return Layout::japanese(x, kY, kSize, kSize, nullptr, 0, 2, 2, 1);
}

}  // namespace

// The reserves stand apart from the others, a boss from his whole crew.
const EventPlate::Places& EventPlate::getPlaces(Side side) {
    // Icons follow at steps of 36, with one step of 44 that makes the gap: for the player between
    // the fifth and the sixth (157 to 201), for his opponent between the first and the second (13
    // to 57). From 201 on both rows have the same places.
    static constexpr Layout own[]{iconAt(13),  iconAt(49),  iconAt(85),  iconAt(121),
                                  iconAt(157), iconAt(201), iconAt(237), iconAt(273)};
    static constexpr Layout others[]{iconAt(13),  iconAt(57),  iconAt(93),  iconAt(129),
                                     iconAt(165), iconAt(201), iconAt(237), iconAt(273)};
    // Takes exactly eight places, as many as Places holds; a table of another length would not
    // compile. The pointers stay valid after the return because both tables are static.
    static constexpr auto pointTo = [](const Layout(&places)[8]) {
        Places result{};
        for (size_t i = 0; i < result.size(); ++i) {
            result[i] = &places[i];
        }
        return result;
    };
    static const Places kOwn = pointTo(own);
    static const Places kOthers = pointTo(others);
    return side == Side::Own ? kOwn : kOthers;
}

EventPlate* EventPlate::create(const Crew& crew) {
    return engine::make<EventPlate>(crew);
}

// Callers pass only the part of the file name that differs. The picture is returned because it can
// be the parent of further ones, as the info box is in init.
Node* EventPlate::addPicture(Node* parent, const std::string& name, const Point& place,
                             const Point& anchor) {
    engine::Sprite* const sprite =
        UtilityForLayout::safeCreateForCCSprite("assault_rumble_opponentconfirm_" + name + ".png");
    sprite->setAnchorPoint(anchor);
    sprite->setPosition(place);
    parent->addChild(sprite);
    return sprite;
}

bool EventPlate::init(const Crew& crew) {
    constexpr float kMiddle = SIZE.width / 2;
    if (!Node::init()) {
        return false;
    }
    setContentSize(SIZE);
    // Kept beyond init, since addStanding gets only a number and chooses its text and colour by
    // the side.
    m_side = crew.side;
    const bool isOwn = m_side == Side::Own;
    addPicture(this, isOwn ? "board_frame_user" : "board_frame_opponent", {kMiddle, 0}, {0.5f, 0});
    if (Node* const leader = createLeader(crew)) {
        addChild(leader);
    }
    // Name, standing and power become children of this box, so their places count from it and they
    // move along with it.
    Node* info = nullptr;
    if (isOwn) {
        info = addPicture(this, "list_txt_frame1", {SIZE.width - 7, 63}, {1, 0});
        addPicture(this, "board_user", {kMiddle, 4}, {0.5f, 0});
        addPicture(this, "list_thumbnail_bg_user", {kMiddle, 8}, {0.5f, 0});
    } else {
        info = addPicture(this, "board_txt_bg", {SIZE.width - 12, 56}, {1, 0});
        addPicture(this, "board_opponent", {SIZE.width - 3, 5}, {1, 0});
        addPicture(this, "list_thumbnail_bg_opponent", {SIZE.width - 6, 9}, {1, 0});
    }
    RZSlideText* const name = RZSlideText::create(crew.name, {.width = isOwn ? 107 : 85,
                                                              .height = 20,
                                                              .pattern = FontCodes::FONT_PATTERN_10,
                                                              .isPlain = true});
    name->setPosition(isOwn ? Point{6, 38} : Point{18, 50});
    name->startInnerScheduler();
    info->addChild(name);
    m_standing = addPicture(info, isOwn ? "list_txt_01" : "board_txt_01", {5, isOwn ? 22.f : 25.f});
    addFigures(addPicture(info, isOwn ? "list_txt_02" : "board_txt_02", {5, 8}),
               integerToZenkakuString(crew.power), FontCodes::FONT_COLOR_YELLOW);
    return true;
}

// An opponent's standing is shown as bare digits, even when it is 0. For the player, 0 or less
// gives the text for being outside the ranking, and 12 gives the rank text with 12 filled in.
std::string EventPlate::tellStanding(Side side, int standing) {
    const std::string digits = integerToZenkakuString(standing);
    return side == Side::Other ? digits
           : standing < 1      ? text::PLATE_RANK_OUTSIDE_RANGE.get()
                               : formatText(text::PLATE_RANK.get(), digits);
}

// Each call adds one more label and removes none, so a second call would lay figures over figures.
// To change the number later, use the label returned.
RZLabelTTF* EventPlate::addStanding(int standing) {
    return addFigures(
        m_standing, tellStanding(m_side, standing),
        m_side == Side::Own ? FontCodes::FONT_COLOR_YELLOW : FontCodes::FONT_COLOR_NORMAL);
}

// Goes into the same box as the figures: its right end is at 110, just beyond theirs at 108, and
// it reaches 3 below the box.
void EventPlate::addHighestLevel() {
    constexpr Point kEnd{110, -3};
    engine::Sprite* const highest =
        UtilityForLayout::safeCreateForCCSprite("assault_rumble_top_assault_lv_max.png");
    highest->setAnchorPoint({1, 0});
    highest->setPosition(kEnd);
    m_standing->addChild(highest);
}
