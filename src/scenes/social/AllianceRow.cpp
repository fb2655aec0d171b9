/*
 * Lays out one alliance of a list on a background plate: emblem, sliding name, description,
 * approval setting, figures, bounty and, if the player has asked to join, a mark. The row is made
 * first and then filled once, so a change in the alliance or the request needs a new row. Nearly
 * all parts hang on m_background and are placed in its coordinates.
 */
#include "scenes/social/AllianceRow.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/alliance_list.h"
#include "ui/elements/Parts.h"
#include "ui/layout/alliance_list.h"
#include "ui/layout/message_list.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/AllianceRankEmblemHelper.h"
#include "ui/util/UtilityForLayout.h"

namespace text = rzresource::alliance_list;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr Point kLeft{0, 0.5f};
constexpr Point kRight{1, 0.5f};

}  // namespace

AllianceRow* AllianceRow::create(const AllianceLine& alliance, bool isRequested) {
    auto* row = engine::make<AllianceRow>(rzlayout::message_list::ITEM_MAIL_BACKGROUND);
    row->fill(alliance, isRequested);
    return row;
}

// The place is the plate's lower left corner, while the sprite is positioned by its centre. A
// plate of 80 by 20 placed at 206, 26 gets its centre at 246, 36.
Sprite* AllianceRow::addPlate(const char* fileName, const Point& place) {
    Sprite* plate = safeCreateForCCSprite(fileName);
    const engine::Size size = plate->getContentSize();
    plate->setPosition({place.x + size.width / 2, place.y + size.height / 2});
    m_background->addChild(plate);
    return plate;
}

void AllianceRow::fill(const AllianceLine& alliance, bool isRequested) {
    Sprite* description = addPlate("friend_list_pirates_alliance_inner_01.png", {62, 8});
    RZTextArea* words = RZTextArea::createTextArea(
        alliance.description, rzlayout::alliance_list::ALLIANCE_DESCRIPTION.getRect().size(),
        {.pattern = FontCodes::FONT_PATTERN_10, .isPlain = true});
    words->setPosition(
        {description->getContentSize().width / 2, description->getContentSize().height / 2});
    description->addChild(words);

    ::addText(*m_background, text::ALLIANCE_AUTO_APPROVAL_TITLE, {208, 48}, kLeft);
    ::addText(
        *m_background,
        alliance.isOpenToAll ? text::ALLIANCE_AUTO_APPROVAL_ON : text::ALLIANCE_AUTO_APPROVAL_OFF,
        {286, 48}, kRight);

    // Title and value are anchored at opposite edges of the plate, each 2 inside, so a longer
    // value grows leftwards towards the title.
    const auto addFigure = [this](const std::string& title, const std::string& value, float y) {
        Sprite* plate = addPlate("friend_list_pirates_alliance_inner_02.png", {206, y});
        const engine::Size size = plate->getContentSize();
        ::addText(*plate, title, {2, size.height / 2}, kLeft);
        ::addText(*plate, value, {size.width - 2, size.height / 2}, kRight);
    };
    // The level is dashes for each alliance; nothing is read from the line for it.
    addFigure(text::ALLIANCE_LEVEL_TITLE, "---", 26);
    addFigure(text::ALLIANCE_MEMBER_CAPACITY_TITLE,
              formatText("%d/%d", alliance.memberCount, AllianceLine::MOST_MEMBERS), 11);

    Sprite* bounty = safeCreateForCCSprite("friend_list_bounty.png");
    const engine::Size frame = bounty->getContentSize();
    // The right edge ends 4 short of the row's: a picture 100 wide has its centre at 294 - 50 - 4
    // = 240 and ends at 290. Its lower edge hangs 6 below the row.
    bounty->setPosition({SIZE.width - frame.width / 2 - 4, frame.height / 2 - 6});
    m_background->addChild(bounty);
    ::addText(*bounty, alliance.data.totalBounty, {frame.width - 8, frame.height / 2 - 1}, kRight);

    Sprite* emblem = safeCreateForCCSprite(AllianceRankEmblemHelper::getAllianceRankEmblemName(
        alliance.data.rankId, rzlayout::alliance_list::EMBLEM.getFilename()));
    emblem->setPosition({emblem->getContentSize().width / 2 + 2, SIZE.height / 2});
    m_background->addChild(emblem);

    addSliding(alliance.data.name, rzlayout::alliance_list::ALLIANCE_NAME, true)
        ->setPosition({64, 42});
    if (isRequested) {
        Sprite* mark = safeCreateForCCSprite("friend_list_pirates_alliance_label_applying.png");
        mark->setAnchorPoint(kLeft);
        // Anchored at its middle height, the mark straddles the row's upper edge, and its order of
        // 1 puts it over the other parts.
        mark->setPosition({0, SIZE.height - 1});
        m_background->addChild(mark, 1);
    }
    // Comes last, when the sliding name has been added.
    startTexts();
}
