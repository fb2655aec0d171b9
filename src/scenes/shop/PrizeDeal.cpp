#include "scenes/shop/PrizeDeal.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/shop/PrizeContent.h"
#include "data/shop/PrizePurchase.h"
#include "data/user/UserDataManager.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/shop/PrizeRow.h"
#include "sound/SoundManager.h"
#include "text/chara_box_max.h"
#include "text/coin_exchange.h"
#include "text/common.h"
#include "text/itemexchange.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/itemexchange.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/reward/RewardPopupLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZSliderPopupItem.h"

using UtilityForKorvel::bigintToString10Digits;
namespace text = rzresource::itemexchange;
namespace layout = rzlayout::itemexchange;

namespace {

RZPopupWindow* createPopup() {
    return RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
}

void addName(RZPopupWindow& popup, const MstPrizeExchangeModel& prize) {
    popup.addHeight(RZPopupWindow::MARGIN);
    const engine::Size size = layout::POPUP_ITEM_TITLE.getRect().size();
    popup.addSlideText(PrizePicture::getName(prize), static_cast<int>(size.width));
    popup.addHeight(RZPopupWindow::MARGIN);
    popup.resizeHeight();
}

std::string balanceText(const ExchangeStore& store, int64_t before, int64_t after) {
    // There are treasure tickets enough to tell them all.
    const auto write = [isExact = &store == &ExchangeStore::TREASURE](int64_t number) {
        return isExact ? std::to_string(number) : bigintToString10Digits(number);
    };
    return write(before) + text::CURRENT_COIN_MULTIPLE_ALLOW.get() + write(after);
}

// Its picture is that of whose skill it teaches.
bool isSkillBook(const MstPrizeExchangeModel& prize) {
    const auto character = PrizeContent::isCharacter(prize)
                               ? CharacterDataFactory::createLiteCharacterDataFromMasterData(
                                     static_cast<int>(prize.contentId))
                               : nullptr;
    return character && character->isNormalSkillBook();
}

// As a line of the popup that follows the slider.
void addLiveLine(RZPopupWindow& popup, FontCodes::FONT_COLOR color, const LiveText::Ask& ask) {
    RZLabelTTF* label = RZLabelTTF::createWithColor(ask(), FontCodes::FONT_PATTERN_12, color);
    popup.addItem(label);
    LiveText::keep(label, ask);
}

}  // namespace

// ---- what it is, and how many -------------------------------------------------------------------

void PrizeDeal::ask(const MstPrizeExchangeModel::Offer& offer) {
    m_offer = offer;
    m_number = 1;
    ScreenPopups& popups = m_use.screen.popups();
    const auto close = popups.closing();
    const int remaining = getRemaining(m_offer);
    const bool isAffordable = m_use.store.getBalance(prize()) >= prize().requiredPoint;
    const bool isForSale = isAffordable && remaining != 0;

    RZPopupWindow* popup = createPopup();
    if (isForSale) {
        popup->addTwoButton(text::STORE_EXCHANGE, {this, &PrizeDeal::decide}, text::STORE_CANCEL,
                            close);
    } else {
        popup->addButton(text::STORE_CANCEL, close);
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    engine::Node* picture = nullptr;
    if (isForSale && m_use.choosesNumber) {
        engine::Sprite* const icon = PrizePicture::create(prize());
        if (m_use.quantity) {
            PrizePicture::addQuantity(icon, prize().quantity, *m_use.quantity);
        }
        picture = RZSliderPopupItem::create(
            icon, PrizePicture::getName(prize()),
            {.value = 1,
             .minimum = 1,
             .maximum = PrizeContent::getMostPurchases(m_use.store, m_offer),
             .digits = 2});
        LiveText::keep(
            picture,
            [slider = static_cast<RZSliderPopupItem*>(picture)] {
                return std::to_string(slider->getSettingQuantity());
            },
            whileAlive(this, [this](const std::string& number) { m_number = std::stoi(number); }));
    }
    if (remaining == 0) {
        popup->addLabel(text::ITEM_IS_NOT_REMAIN, FontCodes::FONT_COLOR_RED);
    } else {
        addPrice(*popup, isAffordable);
    }
    popup->addHeight(8);
    if (m_use.hasChances &&
        (PrizeContent::isCharacter(prize()) || prize().contentType == "gift_item_item_group")) {
        popup->addTextArea(rzresource::common::PROBABILITY_INFO_STR, FontCodes::FONT_COLOR_NORMAL,
                           FontCodes::FONT_PATTERN_9);
        popup->addHeight(RZPopupWindow::MARGIN);
    }
    if (picture) {
        // It ends before the window's frame.
        const engine::Size size{popup->getContentSize().width - RZPopupWindow::MARGIN,
                                picture->getContentSize().height};
        auto* ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
        UtilityForKorvel::addChildAt(ground, picture, {size.width / 2, 0}, {0.5f, 0});
        popup->addItem(ground);
    } else {
        engine::Sprite* bar =
            UtilityForLayout::safeCreateForCCSprite(layout::STORE_ITEM_BAR.getFilename());
        bar->setScaleX((popup->getContentSize().width - 2 * RZPopupWindow::MARGIN) /
                       bar->getContentSize().width);
        popup->addItem(bar);
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addVerticalSlideText(prize().descriptionDetail, layout::STORE_ITEM_POPUP_DESCRIPTION,
                                FontCodes::FONT_COLOR_NORMAL);
    addName(*popup, prize());
    popups.show(popup, close);
}

void PrizeDeal::addPrice(RZPopupWindow& popup, bool isAffordable) {
    const StoreTexts& texts = m_use.texts;
    const int price = prize().requiredPoint;
    if (!isAffordable) {
        popup.addLabel(texts.notEnough);
        popup.addHeight(8);
        addPriceOfOne(popup);
        return;
    }
    if (const int remaining = getRemaining(m_offer); !m_use.choosesNumber && remaining > 0) {
        popup.addLabel(
            formatText(rzresource::coin_exchange::REMAIN_COUNT.get(), remaining, remaining - 1));
        popup.addHeight(8);
    }
    const int64_t balance = m_use.store.getBalance(prize());
    if (texts.change) {
        popup.addLabel(formatText(texts.change->get(), static_cast<int>(balance),
                                  static_cast<int>(balance - price)));
    } else {
        addLiveLine(popup, FontCodes::FONT_COLOR_NORMAL, [this, balance, price] {
            return balanceText(m_use.store, balance, balance - int64_t{price} * m_number);
        });
        popup.addLabel(texts.left);
    }
    popup.addHeight(8);
    if (m_use.choosesNumber) {
        addLiveLine(popup, FontCodes::FONT_COLOR_ORANGE, [this, &texts, price] {
            return formatText(texts.priceAndSum.get(), price) +
                   std::to_string(int64_t{price} * m_number);
        });
    } else {
        addPriceOfOne(popup);
    }
}

void PrizeDeal::addPriceOfOne(RZPopupWindow& popup) const {
    const std::string words = formatText(m_use.texts.price.get(), prize().requiredPoint.value());
    engine::Sprite* const icon = m_use.texts.createIcon ? m_use.texts.createIcon(prize()) : nullptr;
    if (!icon) {
        popup.addLabel(words, FontCodes::FONT_COLOR_ORANGE);
        return;
    }
    engine::Node* const row = engine::Node::create();
    row->addChild(icon);
    row->addChild(RZLabelTTF::createWithColor(words, FontCodes::FONT_PATTERN_12,
                                              FontCodes::FONT_COLOR_ORANGE));
    UtilityForLayout::alignChildren(row, {1, 0}, {0, 0.5f}, 4);
    popup.addItem(row);
}

// ---- really? ------------------------------------------------------------------------------------

bool PrizeDeal::hasRoom() const {
    if (!PrizeContent::isCharacter(prize()) ||
        UserDataManager::getInstance().createUserData().getOverCapacity() < 0) {
        return true;
    }
    // One more of a stack takes no place.
    const int id = static_cast<int>(prize().contentId);
    const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(id);
    return character && character->canOverlap() && CharacterDataManager::isHoldCharacter(id);
}

void PrizeDeal::decide() {
    SoundManager::playTapSE();
    m_use.screen.popups().close(whileAlive(this, [this] {
        if (!hasRoom()) {
            m_use.screen.replaceScene(ScreenEntries::fullBox.create(
                {.blocked = rzresource::chara_box_max::LINE_4_EXCHANGE,
                 .comeBack = m_use.comeBack}));
        } else if (m_use.choosesNumber) {
            confirm();
        } else {
            buy();
        }
    }));
}

void PrizeDeal::confirm() {
    ScreenPopups& popups = m_use.screen.popups();
    const auto no = popups.closing(whileAlive(this, [this] { ask(m_offer); }));
    const int64_t sum = int64_t{prize().requiredPoint} * m_number;
    const int64_t balance = m_use.store.getBalance(prize());
    RZPopupWindow* popup = createPopup();
    popup->addTwoButton(text::CONFIRM_YES, popups.closing(whileAlive(this, [this] { buy(); })),
                        text::CONFIRM_NO, no);
    popup->addHeight(12);
    popup->addLabel(balanceText(m_use.store, balance, balance - sum));
    popup->addLabel(m_use.texts.left);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(m_use.texts.confirm);
    popup->addLabel(formatText(m_use.texts.times.get(), m_number));
    popup->addColorLabel(formatText(m_use.texts.spent.get(), sum));
    addName(*popup, prize());
    popups.show(popup, no);
}

// ---- the purchase -------------------------------------------------------------------------------

void PrizeDeal::buy() {
    const auto request = [this](RZHttpAgent& agent, auto done) {
        buyPrize(agent, m_use.store, prize(), m_number, done);
    };
    const std::function<void(ASYNC_RESULT, uint64_t)> done = whileAlive(
        this,
        [this](ASYNC_RESULT result, uint64_t newCharacter) { finished(result, newCharacter); });
    askServer(&m_use.screen, request, done);
}

void PrizeDeal::finished(ASYNC_RESULT result, uint64_t newCharacter) {
    if (result == ASYNC_RESULT_SUCCESS) {
        if (prize().contentType == "jewel" && m_use.screen.getCommonMenu()) {
            m_use.screen.getCommonMenu()->getHeader().playMagicStoneAnimation();
        }
        showResult(newCharacter);
    } else if (result != ASYNC_RESULT_IMPORTANT_NEWS ||
               !m_use.screen.pushScene(ScreenEntries::importantNews.create({}))) {
        m_use.failed();
    }
}

void PrizeDeal::showResult(uint64_t newCharacter) {
    constexpr float kScale = 0.75f;
    RewardPopupContent content;
    content.titleAnimation = layout::GET_ITEM_POPUP_LOGO.getFilename();
    content.banner.clear();
    content.lines = {PrizePicture::getName(prize()), PrizeContent::getMessage(prize(), m_number)};
    content.picture = [prize = prize()]() -> engine::Node* {
        if (prize.rewardImageFileName->empty() && isSkillBook(prize)) {
            return RewardPopupContent::of({QuestResult::REWARD_CHARACTER, 1, prize.contentId})
                .picture();
        }
        engine::Sprite* picture =
            !prize.rewardImageFileName->empty()
                ? UtilityForLayout::safeCreateForCCSprite(prize.rewardImageFileName)
            : PrizeContent::isCharacter(prize)
                ? UtilityForCharacter::createCroppingCharacterEntireSprite(
                      static_cast<int>(prize.contentId))
                : PrizePicture::create(prize);
        picture->setScale(kScale);
        return picture;
    };
    const auto character =
        newCharacter ? CharacterDataFactory::createHoldLiteCharacter(newCharacter) : nullptr;
    const bool isSomebody = character && character->isNormalCharacter();
    GiftsLayer::announce(m_use.screen, content, whileAlive(this, [this, newCharacter, isSomebody] {
                             m_use.bought();
                             if (isSomebody) {
                                 CharacterVisit::justGot().of(newCharacter).open(m_use.screen);
                             }
                         }));
}
