/*
 * Makes a poster for the featured prize of the exchange out of its name, picture, description,
 * remaining time and a sign for the store it belongs to. The featured item gives the description
 * and leads to the prize, and the prize decides all the rest. Without a featured item or its prize
 * there is no poster, while a missing end or an unknown store only leaves out that part.
 */
#include "scenes/shop/AdvertisedPrize.h"

#include "data/shop/ItemExchangeManager.h"
#include "data/user/Login.h"
#include "db/models/master/shop/MstPrizeExchangeModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/shop/PrizeRow.h"
#include "text/itemexchange.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/itemexchange.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::itemexchange;
using Prize = MstPrizeExchangeModel;

namespace {

// Of the sale that runs, not of an earlier one.
int64_t findEnd(const Prize& prize) {
    const int64_t now = Login::getServerTime();
    for (const auto& sale :
         MstPrizeExchangeConstraintModel::getCurrentExchangeConstraints(now, prize.storeType)) {
        // A sale can be listed for the same store and belong to another prize, so the id decides.
        if (sale.prizeExchangeId == prize.serverId) {
            return sale.endAt->timeStamp();
        }
    }
    // Stands for no running sale; the caller then shows no time.
    return UtilityForDateTime::getUnsetTime();
}

}  // namespace

engine::Node* createAdvertisedPrize() {
    constexpr float kIconScale = 1.15f;
    ItemExchangeManager& exchange = ItemExchangeManager::getInstance();
    // Has to come before getFeaturedItem, which reads what is set here.
    exchange.setFeaturedItemIfNeeded();
    const auto* const featured = exchange.getFeaturedItem();
    const auto prize =
        featured ? Prize::createPrizeExchangeModel(featured->prizeExchangeId) : std::nullopt;
    if (!prize) {
        return nullptr;
    }
    engine::Sprite* poster =
        UtilityForLayout::safeCreateForCCSprite(ENTRANCE_FEATURED_ITEM_BASE.getFilename());
    RZSlideText* name =
        RZSlideText::create(PrizePicture::getName(*prize), ENTRANCE_FEATURED_ITEM_TITLE);
    name->setLabelCenter();
    name->startInnerScheduler();
    poster->addChild(name);
    engine::Sprite* picture = PrizePicture::create(*prize);
    picture->setPosition(ENTRANCE_FEATURED_ITEM_ITEM_SPRITE.getCenterPoint());
    // Characters are drawn 15 percent larger than other prizes.
    picture->setScale(prize->contentType == "character" ? kIconScale : 1);
    poster->addChild(picture);
    RZTextArea* words =
        RZTextArea::createTextArea(featured->description, ENTRANCE_FEATURED_ITEM_DESCRIPTION);
    // Held at the top middle, so that a longer description grows downwards.
    words->setAnchorPoint({0.5f, 1});
    poster->addChild(words);
    if (const int64_t end = findEnd(*prize); end != UtilityForDateTime::getUnsetTime()) {
        RZLabelTTF* left = RZLabelTTF::createWithLayout("", ENTRANCE_FEATURED_ITEM_TERM);
        // The label starts empty and LiveText fills it from this function. The function holds only
        // the end and reads the server's time on each call, so the remaining time follows the
        // clock.
        LiveText::keep(left, [end] {
            return formatText(rzresource::itemexchange::TIME_LEFT.get(),
                              UtilityForDateTime::aboutLeftTimeStr(Login::getServerTime(), end));
        });
        poster->addChild(left);
    }
    const char* const sign =
        prize->storeType == Prize::STORE_TYPE_NORMAL  ? "item_Exchange_bubble_pt.png"
        : prize->storeType == Prize::STORE_TYPE_JEWEL ? "item_Exchange_bubble_jewel.png"
                                                      : nullptr;
    // Only the normal and the jewel store have a sign.
    if (sign) {
        engine::Sprite* bubble = UtilityForLayout::safeCreateForCCSprite(sign);
        bubble->setPosition({156, 120});
        poster->addChild(bubble);
    }
    return poster;
}
