/*
 * Builds one inbox row from a message, as a mail or as a friend request, and tells which part of
 * it was tapped. create() decides on the kind once, and background, margin and children follow
 * from that. While addMail() and addRequest() fill the row they keep pointers to the children that
 * react to taps, and partAt() looks through these later. The layers on the background matter:
 * plain content at the bottom, the shade of a read mail at 1, glowing parts at 2.
 */
#include "scenes/social/InboxRow.h"

#include <algorithm>

#include "data/social/KnownPlayers.h"
#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/Utf8.h"
#include "text/PlayerTexts.h"
#include "text/RZLanguage.h"
#include "text/message_list.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/character_decoration.h"
#include "ui/layout/friend_list.h"
#include "ui/layout/message_list.h"
#include "ui/richtext/RichTextReader.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForScene.h"

namespace text = rzresource::message_list;
using namespace rzlayout::message_list;
using engine::Sprite;
using UtilityForLayout::createSpriteFromRZLayout;

namespace {

// Of the first gift that the message has.
const rzlayout::Layout* signOf(const MessageModel& message) {
    // The order is the priority: a mail with both a magic stone and a super jewel gets the sign of
    // the magic stone.
    const std::pair<MessageModel::GIFT_TYPE, const rzlayout::Layout*> signs[] = {
        {MessageModel::GIFT_TYPE_MAGIC_STONE, &ITEM_JEWEL_ICON},
        {MessageModel::GIFT_TYPE_LIMITED_GACHA_MEDAL, &ITEM_LIMITED_GASHA_MEDAL_ICON},
        {MessageModel::GIFT_TYPE_SUPER_JEWEL, &ITEM_SUPER_JEWEL_ICON},
    };
    const auto* const sign = std::ranges::find_if(
        signs, [&message](const auto& entry) { return message.hasGift(entry.first); });
    // Null if the message has none of these gifts; the caller then adds no sign.
    return sign == std::end(signs) ? nullptr : sign->second;
}

// In one line that fits.
std::string summaryOf(const MessageModel& message) {
    constexpr size_t kBytes = 36;
    std::string summary = message.messageSummary;
    // The word NULL counts as no summary, just like an empty one. The text is then taken from the
    // body.
    if (summary.empty() || summary == "NULL") {
        summary.clear();
        const std::string& body = message.messageBody;
        RichTextReader reader(body, false);
        using Token = RichTextReader::Token;
        // Only characters are kept. A line break becomes a wide space so that the words on both
        // sides stay apart, and any other token adds nothing.
        for (Token token = reader.next(); token != Token::End; token = reader.next()) {
            summary += token == Token::Character   ? reader.character()
                       : token == Token::LineBreak ? "　"
                                                   : "";
        }
    }
    std::string start;
    // Cuts between characters, never inside one. The size is tested before a character is added,
    // so the result may run slightly over: twelve characters of three bytes end at exactly 36, but
    // one of a single byte and twelve of three give 37, as 34 was still below the limit. A shorter
    // summary is kept whole.
    for (Utf8Stepper stepper(summary); start.size() < kBytes && stepper.next();) {
        start = summary.substr(0, stepper.end());
    }
    return start;
}

// One cycle takes 3 seconds, half of it fading out and half fading in, and repeats as long as the
// node runs its actions.
void glow(engine::Node* node) {
    constexpr float kFade = 1.5F;
    node->runAction(engine::RepeatForever::create(
        engine::Sequence::create({engine::FadeOut::create(kFade), engine::FadeIn::create(kFade)})));
}

void addNewSign(engine::Node* icon) {
    if (RZSSPlayer* sign = RZSSPlayer::create("common_character_new_anim.ssd", 0)) {
        sign->setPosition(
            rzlayout::character_decoration::NEW.getCenterPoint(icon->getContentSize()));
        icon->addChild(sign, 1);
    }
}

}  // namespace

// The same flag picks the background, the margin and the method that fills the row, so these can't
// disagree. Whatever isn't a mail is treated as a friend request. startTexts() comes last, when
// all sliding texts have been added.
InboxRow* InboxRow::create(const MessageModel& message) {
    const bool isMail = message.canBulkReceivableGiftMessageType();
    const bool isByCode = message.messageType == MessageModel::MESSAGE_TYPE_FRIEND_REQUEST_BY_CODE;
    auto* row = engine::make<InboxRow>(isMail     ? ITEM_MAIL_BACKGROUND
                                       : isByCode ? ITEM_FRIEND_REQUEST_BACKGROUND_ID
                                                  : ITEM_FRIEND_REQUEST_BACKGROUND,
                                       isMail ? 0 : TOP_MARGIN);
    isMail ? row->addMail(message) : row->addRequest(message);
    row->startTexts();
    return row;
}

// Both kinds share the size of the mail background, so the list can place its rows without knowing
// what they hold.
const engine::Size& InboxRow::size() {
    static const engine::Size size = ITEM_MAIL_BACKGROUND.getRect().size();
    return size;
}

// ---- a mail -------------------------------------------------------------------------------------

void InboxRow::addMail(const MessageModel& message) {
    addMailIcon(message);
    addSliding(message.senderTitle, ITEM_TITLE_INFORMATION, false)
        ->setPosition(ITEM_TITLE_INFORMATION.getRect().origin());
    add(ITEM_NAME_BACKGROUND_LONG);
    addSliding(message.messageTitle, ITEM_NAME_INFORMATION, false);
    addText(summaryOf(message), ITEM_MESSAGE);
    m_gift = add(ITEM_BTN_RECEIVE);
    m_background->addChild(createSpriteFromRZLayout(ITEM_TIME_LABEL_FOR_MESSAGE_FRAME));
    addText(receiveTimeText(message), ITEM_TIME_LABEL_FOR_MESSAGE);
    if (message.isProtected) {
        add(rzlayout::friend_list::FRIEND_LIST_FAVORITE);
    }
    if (message.isRead) {
        // The shade has the row's size and lies above the content added before it, which darkens
        // the whole mail.
        engine::ColorLayer* shade = UtilityForScene::createBlackBackground(0.45f);
        shade->setContentSize(getContentSize());
        shade->setPosition({0, 0});
        m_background->addChild(shade, 1);
    }
    // Layer 2 puts the edge above the shade, so a recommended mail still glows at full strength
    // after it has been read.
    if (message.isRecommended) {
        Sprite* const edge = createSpriteFromRZLayout(ITEM_GLOW);
        m_background->addChild(edge, 2);
        glow(edge);
    }
    if (message.isExpirationMessage() && !message.isRead) {
        addExpiry(message);
    }
}

void InboxRow::addMailIcon(const MessageModel& message) {
    Sprite* icon = add(ITEM_ICON);
    // A read mail shows neither the sign for new messages nor that of its gift.
    if (message.isRead) {
        return;
    }
    if (message.isNewMessage()) {
        addNewSign(icon);
    }
    if (const rzlayout::Layout* sign = signOf(message)) {
        icon->addChild(createSpriteFromRZLayout(*sign));
    }
}

void InboxRow::addExpiry(const MessageModel& message) {
    constexpr engine::Point kPlace{233, 47};
    const int64_t now = Clock::wallSeconds();
    const bool hasExpired = message.hasExpired(now);
    Sprite* badge = UtilityForLayout::safeCreateForCCSprite(
        hasExpired ? "mail_list_gasha_limited_medal_info_off_bg.png"
                   : "mail_list_gasha_limited_medal_info_bg.png");
    badge->setPosition(kPlace);
    const auto language = RZLanguage::getCurrentLanguage();
    // The two languages get a badge 1.25 times as wide while time is left. It moves left by half
    // of the added width: at a width of 100 that is 100 * 0.25 / 2 = 12.5, so a badge anchored at
    // its centre keeps its right edge.
    if (!hasExpired &&
        (language == RZLanguage::LANGUAGE_ENGLISH || language == RZLanguage::LANGUAGE_FRENCH)) {
        constexpr float kStretch = 1.25f;
        badge->setScaleX(kStretch);
        badge->setPosition(kPlace -
                           engine::Point{badge->getContentSize().width * (kStretch - 1) / 2, 0});
    }
    // The expiry time is read only if the gift can still be taken. addMail() calls this just for
    // messages that report an expiry.
    const std::string words =
        hasExpired
            ? std::string(text::RECEIPT_EXPIRED)
            : std::string(text::DUE_FOR_RECEIPT) + " " + std::string(text::REMAINING_TIME) + " " +
                  UtilityForDateTime::aboutLeftTimeStr(now, message.giftExpireAt->timeStamp());
    RZLabelTTF* label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_9);
    // Taken from the badge and not from kPlace, so that the words follow the shift above.
    label->setPosition(badge->getPosition() + engine::Point{0, 1});
    // Badge and label are siblings, so each needs its own glow. Started together with equal times,
    // they fade in step.
    for (engine::Node* part :
         {static_cast<engine::Node*>(badge), static_cast<engine::Node*>(label)}) {
        m_background->addChild(part, 2);
        glow(part);
    }
}

// ---- a friend request ---------------------------------------------------------------------------

void InboxRow::addRequest(const MessageModel& message) {
    const FriendData sender = KnownPlayers::describeSender(message);
    RZCharacterIconSprite* icon = addIcon(sender, ITEM_ICON);
    // m_sender is set only if the sender has a leader. InboxScene reads the leader on a tap on
    // this part without asking again, so the condition must stay.
    if (icon && sender.leader) {
        m_sender = icon;
        if (message.isNewMessage()) {
            icon->setMark(IconMark::New);
        }
        icon->selfUpdate();
    }
    addTitle(sender, ITEM_ACHIEVEMENT, ITEM_TITLE);
    add(ITEM_NAME_BACKGROUND);
    addSliding(sender.nickname, ITEM_NAME_FRIEND_REQUEST, true);
    addText(std::string(text::LEVEL_LABEL) + std::to_string(sender.level), ITEM_MESSAGE);
    // A request made by code shows no time of receipt.
    if (message.messageType != MessageModel::MESSAGE_TYPE_FRIEND_REQUEST_BY_CODE) {
        addText(receiveTimeText(message), ITEM_TIME_LABEL);
    }
    m_approval = add(ITEM_BTN_APPROVE);
    m_refusal = add(ITEM_BTN_REFUSE);
    addBounty(sender.bounty, BOUNTY_FRAME, BOUNTY_LABEL);
}

// ---- taps ---------------------------------------------------------------------------------------

InboxRow::Part InboxRow::partAt(const engine::Point& place) const {
    const std::pair<const engine::Node*, Part> parts[] = {
        {m_gift, Part::Gift},
        {m_sender, Part::Sender},
        {m_approval, Part::Approval},
        {m_refusal, Part::Refusal},
    };
    // The first match wins where parts overlap. A place outside all of them gives Part::None,
    // which the scene ignores.
    const auto* const part = std::ranges::find_if(
        parts, [&place](const auto& entry) { return isOn(entry.first, place); });
    return part == std::end(parts) ? Part::None : part->second;
}
