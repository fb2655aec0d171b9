/*
 * Builds one prize of an exchange store as a node: plate, icon, name, price, time left, remaining
 * count and button. The create method refuses characters that the master data lack, and init then
 * lays the plate and lets each add method hang its part on it, reading the copied offer. Parts
 * that stick out over the plate enlarge the row's content size. The row only answers what a touch
 * is on and plays the button's animation; the buying is up to its user. Names and icons come from
 * PrizePicture.
 */
#include "scenes/shop/PrizeRow.h"

#include "data/character/CharacterDataFactory.h"
#include "data/shop/PrizeContent.h"
#include "data/user/Login.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "text/itemexchange.h"
#include "text/zurovez_eraro_shop.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Sprite;
using Offer = MstPrizeExchangeModel::Offer;

namespace {

constexpr int kNumbers = RZLabelAtlas::FONT_TYPE_GACHA_TIME_NOMAL_B;

// The bounding box is in the coordinates of the parent, so the touch is converted to the parent's
// space and not to the node's own. A null node is never hit, which is what makes item prizes
// answer no for the character.
bool isOn(const Node* node, const engine::Touch& touch) {
    return node && node->getParent() &&
           node->getBoundingBox().contains(
               node->getParent()->convertToNodeSpace(touch.getLocation()));
}

}  // namespace

// ---- pictures -----------------------------------------------------------------------------------

std::string PrizePicture::getName(const MstPrizeExchangeModel& prize) {
    // Only character prizes are looked up; an item, or a character without a model, goes by the
    // prize's own title.
    const auto character = PrizeContent::isCharacter(prize)
                               ? MstCharacterModel::createModel(static_cast<int>(prize.contentId))
                               : std::nullopt;
    return character ? character->name.value() : prize.title.value();
}

Sprite* PrizePicture::create(const MstPrizeExchangeModel& prize) {
    if (PrizeContent::isCharacter(prize)) {
        auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
            static_cast<int>(prize.contentId));
        // Without character data this falls through to the prize's icon file, as for items.
        if (character) {
            // The prize's plus values replace those from the master data, and must be set before
            // the icon is made from them.
            character->healthPlus = prize.plusStamina;
            character->attackDamagePlus = prize.plusAttack;
            character->restorationPlus = prize.plusHealing;
            auto* icon = RZCharacterIconSprite::createNormalSizeWithLazyLoad(*character);
            icon->lazyLoad();
            icon->selfUpdate();  // some marks come and go
            return icon;
        }
    }
    return UtilityForLayout::safeCreateForCCSprite(prize.iconFileName);
}

void PrizePicture::addQuantity(Node* picture, int quantity, const rzlayout::Layout& place) {
    // A single piece gets no label at all; 3 gives "*3".
    if (quantity > 1) {
        picture->addChild(RZLabelAtlas::createWithLayout(
            "*" + std::to_string(quantity), RZLabelAtlas::FONT_TYPE_NUMBER_SKILLBOOKS, place));
    }
}

// ---- the row ------------------------------------------------------------------------------------

PrizeRow* PrizeRow::create(const Offer& offer, const PrizeRowLook& look) {
    const MstPrizeExchangeModel& prize = offer.exchange;
    // Checked before the node is made, so no half-built row has to be thrown away. An item prize
    // never counts as unknown.
    const bool isUnknown = PrizeContent::isCharacter(prize) &&
                           !MstCharacterModel::createModel(static_cast<int>(prize.contentId));
    return isUnknown ? nullptr : engine::make<PrizeRow>(offer, look);
}

bool PrizeRow::init(const Offer& offer, const PrizeRowLook& look) {
    // Must come first, since the add methods below read m_offer and not the argument.
    m_offer = offer;
    const bool isLimited = offer.constraint && offer.constraint->limitCount > 0;
    m_plate = UtilityForLayout::safeCreateForCCSprite(
        (isLimited ? look.limitedPlate : look.plate).getFilename());
    // With its corner on the row's origin, the plate has the same coordinates as the row, so
    // heights measured on the plate can be used for the row's size.
    m_plate->setAnchorPoint({0, 0});
    addChild(m_plate);
    setContentSize(m_plate->getContentSize());

    addIcon(look);
    RZSlideText* name = RZSlideText::create(PrizePicture::getName(offer.exchange), look.title);
    name->setLabelCenter();
    name->startInnerScheduler();
    m_plate->addChild(name, 1);
    if (!offer.exchange.description->empty()) {
        m_plate->addChild(RZTextArea::createTextArea(offer.exchange.description, look.description));
    }
    addPrice(look);
    addTimeLeft(look);
    addRemaining(look);
    m_button = UtilityForLayout::createSpriteFromRZLayout(look.button);
    m_plate->addChild(m_button);
    return true;
}

void PrizeRow::addIcon(const PrizeRowLook& look) {
    Sprite* icon = PrizePicture::create(m_offer.exchange);
    const engine::Rect place = look.icon.getRect();
    // Only shrinks: an icon 100 wide in a place of 80 is scaled to 0.8, and one of 60 keeps its
    // size.
    if (const float width = icon->getContentSize().width; width > place.width) {
        icon->setScale(place.width / width);
    }
    icon->setPosition(place.center());
    // The quantity is a child of the icon, so it shrinks along with it.
    if (look.quantity) {
        PrizePicture::addQuantity(icon, m_offer.exchange.quantity, *look.quantity);
    }
    m_plate->addChild(icon);
    // Stays null for items, so isOnCharacter is false for them.
    m_character = PrizeContent::isCharacter(m_offer.exchange) ? icon : nullptr;
}

void PrizeRow::addPrice(const PrizeRowLook& look) {
    constexpr float kDigit = 8;
    constexpr float kGap = 4;
    const std::string price = std::to_string(m_offer.exchange.requiredPoint);
    Node* base = m_plate;
    // With a base of its own the price sits on that, and the row grows by half the base's height:
    // a row of 60 with a base of 20 becomes 70.
    if (look.priceBase) {
        base = UtilityForLayout::createSpriteFromRZLayout(*look.priceBase);
        m_plate->addChild(base);
        setContentSize(
            {getContentSize().width, getContentSize().height + base->getContentSize().height / 2});
    }
    base->addChild(RZLabelAtlas::createWithLayout(price, kNumbers, look.price));
    if (look.priceCaption) {
        base->addChild(UtilityForLayout::createSpriteFromRZLayout(*look.priceCaption));
    }
    if (look.currency) {
        Sprite* icon = UtilityForLayout::safeCreateForCCSprite(look.currency->getFilename());
        icon->setAnchorPoint({1, 0.5f});
        // The icon's right edge goes to the left of the number, reckoned at 8 per digit from the
        // right end of the price's place. For 1500 that is 4 + 4 * 8 = 36 left of that end.
        icon->setPosition(
            {look.price.getRect().maxX() - kGap - kDigit * static_cast<float>(price.size()),
             look.price.getRect().midY()});
        base->addChild(icon);
    }
}

void PrizeRow::addTimeLeft(const PrizeRowLook& look) {
    // A prize without a constraint is treated like one whose end is unset: neither gets a time
    // label.
    const int64_t end = m_offer.constraint ? m_offer.constraint->endAt->timeStamp()
                                           : UtilityForDateTime::getUnsetTime();
    if (end == UtilityForDateTime::getUnsetTime()) {
        return;
    }
    Sprite* base = UtilityForLayout::createSpriteFromRZLayout(look.timeBase);
    RZLabelTTF* label = RZLabelTTF::createWithLayout("", look.time);
    // The end time is captured by value, so the text can be made again later without going back to
    // the offer.
    LiveText::keep(label, [end] {
        return formatText(rzresource::itemexchange::TIME_LEFT.get(),
                          UtilityForDateTime::aboutLeftTimeStr(Login::getServerTime(), end));
    });
    base->addChild(label);
    m_plate->addChild(base);
    // Grows the row only when the time's base reaches above it: a row of 70 stays so for a top at
    // 64 and becomes 78 for one at 78. It runs after addPrice, whose growth it keeps.
    setContentSize(
        {getContentSize().width, std::max(getContentSize().height, base->getBoundingBox().maxY())});
}

void PrizeRow::addRemaining(const PrizeRowLook& look) {
    // A limit of 0 means unlimited, the same test that picks the plate in init.
    const bool isLimited = m_offer.constraint && m_offer.constraint->limitCount > 0;
    const rzlayout::Layout& place = isLimited ? look.remaining : look.unlimited;
    // The layout decides by its file name: with one the caption is a picture, without one it is
    // text.
    const bool hasPicture = *place.getFilename() != '\0';
    Node* base = m_plate;
    if (hasPicture) {
        base = UtilityForLayout::createSpriteFromRZLayout(place);
        m_plate->addChild(base);
    } else {
        m_plate->addChild(RZLabelTTF::createWithLayout(
            isLimited ? rzresource::zurovez_eraro_shop::REMAIN_COUNT
                      : rzresource::zurovez_eraro_shop::REMAIN_COUNT_NONE,
            place));
    }
    // On a picture the count is placed in the picture's coordinates, otherwise in the plate's. For
    // unlimited prizes m_remaining stays null and showRemaining does nothing.
    if (isLimited) {
        m_remaining = RZLabelAtlas::createWithLayout("", kNumbers, look.remainingCount);
        base->addChild(m_remaining);
        showRemaining();
    }
}

void PrizeRow::showRemaining() {
    if (m_remaining) {
        // Worked out from the offer at each call, so the number changes only when this is called
        // again.
        m_remaining->setString(std::to_string(getRemaining(m_offer)));
    }
}

bool PrizeRow::isOnButton(const engine::Touch& touch) const {
    return isOn(m_button, touch);
}

bool PrizeRow::isOnCharacter(const engine::Touch& touch) const {
    return isOn(m_character, touch);
}

void PrizeRow::press() {
    UIAnimation::buttonPushAction(m_button);
}
