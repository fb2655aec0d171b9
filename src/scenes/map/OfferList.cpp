/*
 * Builds a popup with one scrolled column of offers, in the order given, with a heading wherever
 * the schedule changes. Each row hands back its price and details nodes, and the list ties tap
 * areas to them. The details can be tapped on every row, the price only while the offer is closed
 * and has releases left. The tap functions hold copies of the entry and of the callback, so they
 * do not depend on the caller's list.
 */
#include "scenes/map/OfferList.h"

#include "engine/ColorLayer.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/map/MapIcon.h"
#include "scenes/map/MapPlate.h"
#include "text/areamap.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

namespace text = rzresource::areamap;
using engine::Node;
using engine::Size;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// Shared by the row, its ground and the shade over it, so that they cover the same area. The
// positions in createRow are fitted to it.
constexpr Size kRow{220, 92};

// The time and the new mark come from the first offer of the schedule alone; a later one that is
// new does not change the heading.
Node* createHeading(const MapEntry& first) {
    Sprite* heading = safeCreateForCCSprite("event_stone_openquest_tug.png");
    const Size size = heading->getContentSize();
    // The end is copied, because the label's updates may call this after the entry is gone.
    // Without an end the text is empty.
    const auto timeLeft = [end = first.offer.finishTime] { return leftTimeText(end); };
    RZLabelTTF* time = RZLabelTTF::createNormalFont(timeLeft(), RZLabelTTF::FONT_PATTERN_12);
    LiveText::keep(time, timeLeft);
    addChildAt(heading, time, {size.width / 2, size.height / 2});
    if (first.offer.isNew) {
        addChildAt(heading, safeCreateForCCSprite("event_stone_openquest_new.png"), {22, 14});
    }
    return heading;
}

// The price, unless it is paid already.
Sprite* createPrice(const MapEntry& entry) {
    constexpr engine::Color3 kSoldOut{166, 166, 166};
    const bool isForSale = entry.offer.releasesLeft > 0;
    // Being open is asked first. An open offer with 0 releases left gets button 03 and no price,
    // while a closed one with 0 left gets button 00 and a grey price.
    Sprite* button = safeCreateForCCSprite(entry.isOpen ? "event_stone_openquest_btn_03.png"
                                           : isForSale  ? "event_stone_openquest_btn_01.png"
                                                        : "event_stone_openquest_btn_00.png");
    RZLabelAtlas* price = entry.isOpen
                              ? nullptr
                              : RZLabelAtlas::create("*" + std::to_string(entry.offer.price),
                                                     RZLabelAtlas::FONT_TYPE_NUMBER_20);
    if (price) {
        const Size size = button->getContentSize();
        if (!isForSale) {
            price->setColor(kSoldOut);
        }
        // Held by its right edge, 6 from the button's own, so a longer price grows to the left.
        addChildAt(button, price, {size.width - 6, size.height / 2}, {1, 0.5f});
    }
    return button;
}

// The price and the details lie inside the node; they are named here only so that tap areas can be
// laid on them.
struct Row {
    Node* node;
    Node* price;
    Node* details;
};

Row createRow(const MapEntry& entry) {
    constexpr uint8_t kDarkness = 125;
    const JewelOffer& offer = entry.offer;
    Node* row = Node::create();
    row->setContentSize(kRow);
    // The ends, 10 wide on each side, keep their shape. Only the middle stretches, from 182 to
    // 200, to fill the 220 of the row.
    auto* ground = engine::NineSlice::create("event_stone_openquest_base.png", {0, 0, 202, 92},
                                             {10, 0, 182, 92});
    ground->setContentSize(kRow);
    addChildAt(row, ground, {}, {});
    addChildAt(row, createMapIcon(entry), {38, 52});
    RZSlideText* title = RZSlideText::create(
        entry.title, {.width = 136, .height = 16, .pattern = FontCodes::FONT_PATTERN_12});
    title->startInnerScheduler();
    addChildAt(row, title, {74, 76}, {0, 0.5f});
    const auto addLine = [row](const std::string& words, float y) {
        addChildAt(row,
                   RZTextArea::createTextAreaAutoResizeHeight(
                       words, 136, {.pattern = FontCodes::FONT_PATTERN_10}),
                   {74, y}, {0, 0.5f});
    };
    // Whole minutes only: 90 seconds read as 1.
    addLine(text::JEWEL_EVENT_AVAILABLE_TIME.get() + std::to_string(offer.seconds / 60) +
                text::JEWEL_EVENT_AVAILABLE_MINUTES.get(),
            58);
    addLine(formatText(text::JEWEL_EVENT_RELEASE_LIMIT.get(), offer.releasesLeft > 0 ? 5 : 3,
                       offer.releasesLeft),
            43);
    Node* price = addChildAt(row, createPrice(entry), {116, 20});
    // The shade at depth 1 darkens what was added before it, and the details button is raised to 2
    // to stay bright above it. An open offer is not shaded, even with no releases left.
    if (offer.releasesLeft < 1 && !entry.isOpen) {
        row->addChild(engine::ColorLayer::create({0, 0, 0, kDarkness}, kRow), 1);
    }
    Node* details =
        addChildAt(row, safeCreateForCCSprite("event_stone_openquest_btn_detail.png"), {186, 20});
    details->setZOrder(2);
    return {row, price, details};
}

}  // namespace

Popup createOfferList(const std::vector<MapEntry>& offers, const OfferTaps& taps) {
    constexpr float kWidth = 250;
    constexpr float kHeight = 297;
    InfoColumn column(kWidth);
    std::vector<ScrolledTaps::Area> areas;
    // No schedule may have this id, or the first offer would get no heading.
    int64_t schedule = -1;
    for (const MapEntry& entry : offers) {
        // The exchange stores the new id and returns the one before. Schedules 7, 7, 9 give
        // headings above the first and third rows; offers must come grouped, since 7, 9, 7 would
        // give three.
        if (std::exchange(schedule, entry.offer.scheduleId) != entry.offer.scheduleId) {
            column.addNode(createHeading(entry));
        }
        const Row row = createRow(entry);
        column.addNode(row.node);
        if (entry.offer.releasesLeft > 0 && !entry.isOpen) {
            areas.push_back({row.price, [entry, open = taps.open] { open(entry); }});
        }
        areas.push_back(
            {row.details, [entry, show = taps.showDetails] { show(entry.firstQuest()); }});
    }
    return {.rows = {PopupRow::scrolled(column.build(), kHeight, std::move(areas)), 8},
            .buttons = {Popup::ok()}};
}
