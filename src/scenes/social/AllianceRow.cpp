#include "scenes/social/AllianceRow.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/alliance_list.h"
#include "ui/label/RZLabelTTF.h"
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

RZLabelTTF* addLabel(engine::Node* parent, const std::string& words, const Point& anchor,
                     const Point& place) {
    RZLabelTTF* label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_10);
    label->setAnchorPoint(anchor);
    label->setPosition(place);
    parent->addChild(label);
    return label;
}

constexpr Point kLeft{0, 0.5f};
constexpr Point kRight{1, 0.5f};

}  // namespace

AllianceRow* AllianceRow::create(const AllianceLine& alliance, bool isRequested) {
    auto* row = engine::make<AllianceRow>(rzlayout::message_list::ITEM_MAIL_BACKGROUND);
    row->fill(alliance, isRequested);
    return row;
}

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

    addLabel(m_background, text::ALLIANCE_AUTO_APPROVAL_TITLE, kLeft, {208, 48});
    addLabel(
        m_background,
        alliance.isOpenToAll ? text::ALLIANCE_AUTO_APPROVAL_ON : text::ALLIANCE_AUTO_APPROVAL_OFF,
        kRight, {286, 48});

    const auto addFigure = [this](const std::string& title, const std::string& value, float y) {
        Sprite* plate = addPlate("friend_list_pirates_alliance_inner_02.png", {206, y});
        const engine::Size size = plate->getContentSize();
        addLabel(plate, title, kLeft, {2, size.height / 2});
        addLabel(plate, value, kRight, {size.width - 2, size.height / 2});
    };
    addFigure(text::ALLIANCE_LEVEL_TITLE, "---", 26);
    addFigure(text::ALLIANCE_MEMBER_CAPACITY_TITLE,
              formatText("%d/%d", alliance.memberCount, AllianceLine::MOST_MEMBERS), 11);

    Sprite* bounty = safeCreateForCCSprite("friend_list_bounty.png");
    const engine::Size frame = bounty->getContentSize();
    bounty->setPosition({SIZE.width - frame.width / 2 - 4, frame.height / 2 - 6});
    m_background->addChild(bounty);
    addLabel(bounty, alliance.data.totalBounty, kRight, {frame.width - 8, frame.height / 2 - 1});

    Sprite* emblem = safeCreateForCCSprite(AllianceRankEmblemHelper::getAllianceRankEmblemName(
        alliance.data.rankId, rzlayout::alliance_list::EMBLEM.getFilename()));
    emblem->setPosition({emblem->getContentSize().width / 2 + 2, SIZE.height / 2});
    m_background->addChild(emblem);

    addSliding(alliance.data.name, rzlayout::alliance_list::ALLIANCE_NAME, true)
        ->setPosition({64, 42});
    if (isRequested) {
        Sprite* mark = safeCreateForCCSprite("friend_list_pirates_alliance_label_applying.png");
        mark->setAnchorPoint(kLeft);
        mark->setPosition({0, SIZE.height - 1});
        m_background->addChild(mark, 1);
    }
    startTexts();
}
