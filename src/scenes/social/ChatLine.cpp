/*
 * Draws one message of the chat as a node: a text bubble or a stamp, with the sender's icon and
 * name and the time beside it. The line does not work out its own height: the caller gets it from
 * measure() and hands it to create(), and init() hangs the body and the name from that height
 * downwards. So measure() and createBody() have to agree on what a message shows and on the
 * margins around it. Both read the message's JSON anew, and both prefer the text to the stamp.
 */
#include "scenes/social/ChatLine.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/social/ChatStamps.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/Utf8.h"
#include "framework/json/ServerObject.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/alliance_chat.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Size;
using engine::Sprite;

namespace {

// No line is lower than this, so that the icon has room even beside a short text or none.
constexpr float kLowest = 70;
// Kept free above the body; the sender's name stands in it.
constexpr float kTop = 24;
constexpr float kBelow = 8;
// From the line's edge to the bubble and the name; the icon lies within it.
constexpr float kSide = 54;
constexpr float kTextWidth = 200;
constexpr float kMargin = 8;
constexpr size_t kLongestName = 64;

// Measuring and drawing both lay out the text here, with the same cut and width. A difference
// between them would make the bubble higher or lower than the room kept for it.
RZTextArea* createText(const std::string& text) {
    return RZTextArea::createTextAreaAutoResizeHeight(utf8Prefix(text, ChatLine::LONGEST),
                                                      kTextWidth,
                                                      {.pattern = FontCodes::FONT_PATTERN_10,
                                                       .color = FontCodes::FONT_COLOR_BLACK,
                                                       .hasShadow = false,
                                                       .isPlain = true});
}

std::string stampOf(const ServerObject& line) {
    const int64_t stamp = line.integer("stamp_id");
    // An id of zero or less gives an empty name, which both callers take for "no stamp".
    return stamp > 0 ? ChatStamps::fileOf(static_cast<int>(stamp)) : "";
}

}  // namespace

float ChatLine::measure(const RoomMessage& message) {
    const ServerObject line(message.json);
    float height = 0;
    if (const std::string text = line.text("text"); !text.empty()) {
        height = createText(text)->getContentSize().height + 2 * kMargin;
    } else if (const std::string stamp = stampOf(line); !stamp.empty()) {
        height = UtilityForLayout::safeCreateForCCSprite(stamp)->getContentSize().height;
    }
    // A text 30 high gets 30 + 16 for its margins, then 24 + 8, which makes 78. A message with
    // neither text nor stamp gets 70.
    return std::max(kLowest, height + kTop + kBelow);
}

ChatLine* ChatLine::create(const RoomMessage& message, float height) {
    return engine::make<ChatLine>(message, height);
}

bool ChatLine::init(const RoomMessage& message, float height) {
    setContentSize({WIDTH, height});
    // Without text or stamp there is no body, and no time either, as that hangs on the body. The
    // sender is still shown.
    if (Node* body = createBody(message)) {
        const float top = height - kTop;
        const bool isStamp = ServerObject(message.json).text("text").empty();
        // A stamp is centred at 149. The player's own bubble ends at 298 - 54 = 244, another's
        // begins at 54; the anchor makes each grow inwards from there, and down from the top.
        const float x = isStamp ? WIDTH / 2 : message.isMine ? WIDTH - kSide : kSide;
        body->setAnchorPoint({isStamp ? 0.5f : message.isMine ? 1.0f : 0.0f, 1});
        body->setPosition({x, top});
        addChild(body);
        addTime(message, *body);
    }
    addSender(message);
    return true;
}

Node* ChatLine::createBody(const RoomMessage& message) const {
    const ServerObject line(message.json);
    const std::string text = line.text("text");
    if (text.empty()) {
        const std::string stamp = stampOf(line);
        return stamp.empty() ? nullptr : UtilityForLayout::safeCreateForCCSprite(stamp);
    }
    const bool isMine = message.isMine;
    RZTextArea* words = createText(text);
    const Size size{words->getContentSize().width + 2 * kMargin,
                    words->getContentSize().height + 2 * kMargin};
    Node* bubble = engine::NineSlice::create(isMine ? "chat_bubble_self.png" : "chat_bubble.png",
                                             {}, {3, 3, 4, 4});
    bubble->setContentSize(size);
    Sprite* beak = UtilityForLayout::safeCreateForCCSprite(isMine ? "chat_bubble_beak_self.png"
                                                                  : "chat_bubble_beak.png");
    beak->setFlipX(isMine);
    // The beak lies outside the bubble's own size and points to the icon: its left edge touches
    // the bubble's right side for the player's own text, its right edge the left side for
    // another's.
    beak->setAnchorPoint({isMine ? 0.0f : 1.0f, 0.5f});
    beak->setPosition({isMine ? size.width : 0, size.height / 2});
    bubble->addChild(beak);
    words->setPosition({size.width / 2, size.height / 2});
    bubble->addChild(words, 1);
    return bubble;
}

void ChatLine::addSender(const RoomMessage& message) {
    constexpr float kIcon = 40;
    const ServerObject line(message.json);
    const bool isMine = message.isMine;
    // A missing id is read as -1. If no character comes of it, the blank icon stands in.
    const auto character = CharacterDataFactory::createCharacterDataFromMasterData(
        static_cast<int>(line.integer("character_id", -1)));
    RZCharacterIconSprite* icon = character
                                      ? RZCharacterIconSprite::create(*character)
                                      : UtilityForCharacter::createBlankNormalCharacterIconSprite();
    if (icon) {
        icon->setScale(kIcon / RZCharacterIconSprite::NORMAL_ICON_SIZE.width);
        icon->setPosition({isMine ? WIDTH - 26 : 26, getContentSize().height / 2 + 2});
        addChild(icon);
        m_sender = icon;
    }
    auto look = OneLineText::Look::of(rzlayout::alliance_chat::USERNAME);
    look.isPlain = true;
    look.width = 180;
    look.color = isMine ? FontCodes::FONT_COLOR_ORANGE : FontCodes::FONT_COLOR_GREEN;
    RZSlideText* name = RZSlideText::create(utf8Prefix(line.text("user_name"), kLongestName), look);
    // The name lines up with its bubble. An own name 100 wide starts at 298 - 54 - 100 = 144 and
    // so ends at 244; one wider than 180 counts as 180.
    const float width = std::min(static_cast<float>(look.width), name->getDisplaySentenceWidth());
    name->setPosition({isMine ? WIDTH - kSide - width : kSide, getContentSize().height - 20});
    name->startInnerScheduler();
    addChild(name);
}

void ChatLine::addTime(const RoomMessage& message, Node& body) {
    constexpr int64_t kMilliseconds = 1000;
    if (message.createdAt <= 0) {
        return;
    }
    // The time of the message is in milliseconds, the formatter takes seconds.
    const std::string time =
        UtilityForDateTime::secondToTimeStr(message.createdAt / kMilliseconds, "%H:%M");
    RZLabelTTF* label =
        RZLabelTTF::createWithColor(time, FontCodes::FONT_PATTERN_8, FontCodes::FONT_COLOR_GREY);
    const bool isMine = message.isMine;
    // Beside the body near its foot, 6 away, on the side that faces the middle of the line for a
    // bubble. It is placed by the body's size, which has to be set before.
    label->setAnchorPoint({isMine ? 1.0f : 0.0f, 0});
    label->setPosition({isMine ? -6 : body.getContentSize().width + 6, 2});
    body.addChild(label);
}

bool ChatLine::isOnSender(const Point& place) const {
    // The icon's bounding box is in this line's coordinates, so the place on the screen is
    // converted to them first.
    return m_sender && m_sender->getBoundingBox().contains(convertToNodeSpace(place));
}
