/*
 * Takes the player through the purchase of one prize, from the first question to the announcement
 * of what was got. ask() stores the offer and sets the number to 1; the popups, the price rows and
 * the request that follow read these two fields, so ask() has to come first. Agreeing leads, after
 * a check for room, to the screen for a full box, to a second question in stores where a number is
 * chosen, or straight to the server. The answer ends in the announcement, in news to be read
 * first, or in the store's own handling of failure.
 */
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
#include "text/coin_exchange.h"
#include "text/common.h"
#include "text/itemexchange.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/itemexchange.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/reward/RewardPopupLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/NewsFirst.h"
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

// The name is copied into the row, so the row does not depend on the prize when the window calls
// it.
PopupRow nameOf(const MstPrizeExchangeModel& prize) {
    const engine::Size size = layout::POPUP_ITEM_TITLE.getRect().size();
    return [name = PrizePicture::getName(prize), width = static_cast<int>(size.width)](
               RZPopupWindow& window) { window.addSlideText(name, width); };
}

// The store is recognised by its address, so it must be the ExchangeStore::TREASURE object itself
// and not a copy.
std::string balanceText(const ExchangeStore& store, int64_t before, int64_t after) {
    // Treasure tickets are told in full, however many they are.
    const auto write = [isExact = &store == &ExchangeStore::TREASURE](int64_t number) {
        return isExact ? std::to_string(number) : bigintToString10Digits(number);
    };
    return write(before) + text::CURRENT_COIN_MULTIPLE_ALLOW.get() + write(after);
}

// A skill book's picture is that of the character whose skill it teaches.
bool isSkillBook(const MstPrizeExchangeModel& prize) {
    // A null character, from another kind of prize or an id without data, counts as no skill book.
    const auto character = PrizeContent::isCharacter(prize)
                               ? CharacterDataFactory::createLiteCharacterDataFromMasterData(
                                     static_cast<int>(prize.contentId))
                               : nullptr;
    return character && character->isNormalSkillBook();
}

engine::Node* createLine() {
    engine::Sprite* const line =
        UtilityForLayout::safeCreateForCCSprite(layout::STORE_ITEM_BAR.getFilename());
    // Stretches the picture to the window's width less a margin on both sides, whatever its own
    // width is.
    line->setScaleX((RZPopupWindow::DEFAULT_WIDTH - 2 * RZPopupWindow::MARGIN) /
                    line->getContentSize().width);
    return line;
}

// As high as its text, up to eight lines; longer ones run by, and so do all in a fixed box.
void addDescription(RZPopupWindow& window, const std::string& words, bool isFixed) {
    constexpr float kMost = 104;
    const rzlayout::Layout& place = layout::STORE_ITEM_POPUP_DESCRIPTION;
    const RZTextArea::Style style{.pattern = place.getFontPattern(),
                                  .alignment = place.getAlignment()};
    // Laid out in full first, because its height decides: up to 104 it goes in as it is, while at
    // 105 the words go into a sliding box 104 high instead.
    RZTextArea* const whole =
        RZTextArea::createTextAreaAutoResizeHeight(words, place.getRect().width, style);
    if (isFixed) {
        window.addVerticalSlideText(words, place, FontCodes::FONT_COLOR_NORMAL);
    } else if (whole->getContentSize().height <= kMost) {
        window.addItem(whole);
    } else {
        RZVerticalSlideText* const text =
            RZVerticalSlideText::create(words, {place.getRect().width, kMost}, style);
        text->startInnerScheduler();
        window.addItem(text);
    }
}

}  // namespace

// ---- what it is, and how many -------------------------------------------------------------------

void PrizeDeal::ask(const MstPrizeExchangeModel::Offer& offer) {
    m_offer = offer;
    // The live price rows multiply by this number, and where the player can't choose one it stays
    // 1 up to the request. Coming back from confirm() starts at 1 again.
    m_number = 1;
    // Zero means sold out. A negative number does not hinder the sale, and createPrice() does not
    // show it.
    const int remaining = getRemaining(m_offer);
    // Asks whether the balance pays for one piece; the upper end for more comes from
    // getMostPurchases() in createChoice().
    const bool isAffordable = m_use.store.getBalance(prize()) >= prize().requiredPoint;
    const bool isForSale = isAffordable && remaining != 0;
    const bool tellsChances = m_use.hasChances && (PrizeContent::isCharacter(prize()) ||
                                                   prize().contentType == "gift_item_item_group");
    const auto describe = [words = prize().descriptionDetail.value(),
                           isFixed = &m_use.store == &ExchangeStore::ITEMS](RZPopupWindow& window) {
        addDescription(window, words, isFixed);
    };
    // The slider appears if the prize can be bought and the store lets the player choose a number;
    // otherwise a plain line takes its place.
    Popup popup{.rows = {nameOf(prize()),
                         describe,
                         isForSale && m_use.choosesNumber ? createChoice() : createLine(),
                         {tellsChances ? rzresource::common::PROBABILITY_INFO_STR.get() : "",
                          FontCodes::FONT_PATTERN_9},
                         8},
                .buttons = {{.label = text::STORE_CANCEL, .isBack = true}}};
    // Sold out goes before too dear: with none left no price is shown, even if the balance is too
    // small as well.
    popup.add(remaining == 0 ? std::vector{PopupRow::red(text::ITEM_IS_NOT_REMAIN)}
                             : createPrice(isAffordable));
    if (isForSale) {
        // Goes in front of the cancel button, which stands alone when there is nothing to buy.
        popup.buttons.insert(popup.buttons.begin(),
                             {text::STORE_EXCHANGE, whileAlive(this, [this] { decide(); })});
    }
    m_use.screen.popups().show(popup);
}

engine::Node* PrizeDeal::createChoice() {
    engine::Sprite* const icon = PrizePicture::create(prize());
    if (m_use.quantity) {
        PrizePicture::addQuantity(icon, prize().quantity, *m_use.quantity);
    }
    auto* const slider =
        RZSliderPopupItem::create(icon, PrizePicture::getName(prize()),
                                  {.value = 1,
                                   .minimum = 1,
                                   .maximum = PrizeContent::getMostPurchases(m_use.store, m_offer),
                                   .digits = 2});
    // The slider's number arrives as text and is turned back into m_number, which the live price
    // rows, confirm() and buy() read. Without this link the slider would move but one piece would
    // be bought.
    LiveText::keep(
        slider, [slider] { return std::to_string(slider->getSettingQuantity()); },
        whileAlive(this, [this](const std::string& number) { m_number = std::stoi(number); }));
    // The slider's ground ends before the window's frame.
    const engine::Size size{RZPopupWindow::DEFAULT_WIDTH - RZPopupWindow::MARGIN,
                            slider->getContentSize().height};
    auto* const ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    UtilityForKorvel::addChildAt(ground, slider, {size.width / 2, 0}, {0.5f, 0});
    return ground;
}

std::vector<PopupRow> PrizeDeal::createPrice(bool isAffordable) {
    const StoreTexts& texts = m_use.texts;
    const int price = prize().requiredPoint;
    if (!isAffordable) {
        return {createPriceOfOne(), 8, texts.notEnough};
    }
    const int64_t balance = m_use.store.getBalance(prize());
    // Never shown itself: it gathers the rows, which are all that is returned.
    Popup popup;
    if (m_use.choosesNumber) {
        // The texts are a reference into m_use, not to a local, so the row can keep it after this
        // method has returned. The price is widened before it is multiplied: 50,000,000 times 99
        // is 4,950,000,000, more than a 32-bit int holds.
        const auto tellSum = [this, &texts, price] {
            return formatText(texts.priceAndSum.get(), price) +
                   std::to_string(int64_t{price} * m_number);
        };
        popup.add({PopupRow::live(tellSum, FontCodes::FONT_COLOR_ORANGE), 8});
    } else {
        popup.add({createPriceOfOne(), 8});
    }
    if (texts.change) {
        popup.add({formatText(texts.change->get(), static_cast<int>(balance),
                              static_cast<int>(balance - price))});
    } else {
        // The balance is taken once, when the rows are made, while the number is read anew. With a
        // balance of 1000 and a price of 300, number 1 tells 1000 and 700, number 3 tells 1000 and
        // 100.
        popup.add({lines({texts.left, PopupRow::live([this, balance, price] {
                              return balanceText(m_use.store, balance,
                                                 balance - int64_t{price} * m_number);
                          })})});
    }
    // Told where one piece is bought at a time: with 5 left the row gets 5 and 4.
    if (const int remaining = getRemaining(m_offer); !m_use.choosesNumber && remaining > 0) {
        popup.add({8, formatText(rzresource::coin_exchange::REMAIN_COUNT.get(), remaining,
                                 remaining - 1)});
    }
    return popup.rows;
}

// Falls back to plain text if the store has no function for icons, or if that function gives none
// for this prize.
PopupRow PrizeDeal::createPriceOfOne() const {
    const std::string words = formatText(m_use.texts.price.get(), prize().requiredPoint.value());
    engine::Sprite* const icon = m_use.texts.createIcon ? m_use.texts.createIcon(prize()) : nullptr;
    if (!icon) {
        return {words, FontCodes::FONT_COLOR_ORANGE};
    }
    engine::Node* const row = engine::Node::create();
    row->addChild(icon);
    row->addChild(RZLabelTTF::createWithColor(words, FontCodes::FONT_PATTERN_12,
                                              FontCodes::FONT_COLOR_ORANGE));
    UtilityForLayout::alignChildren(row, {1, 0}, {0, 0.5f}, 4);
    return row;
}

// ---- really? ------------------------------------------------------------------------------------

bool PrizeDeal::hasRoom() const {
    // The box matters for characters alone, so for other prizes it is not even looked at.
    if (!PrizeContent::isCharacter(prize()) ||
        BoxRules::exchange.allows(UserDataManager::getInstance().createUserData())) {
        return true;
    }
    // One more of a stack takes no place.
    const int id = static_cast<int>(prize().contentId);
    const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(id);
    // With a full box the character must be one that stacks and is already held. An id without
    // data counts as no room.
    return character && character->canOverlap() && CharacterDataManager::isHoldCharacter(id);
}

// Room is checked before the second question and before the server is asked. A full box replaces
// the whole scene, and comeBack goes along so that the new one has a way back.
void PrizeDeal::decide() {
    if (!hasRoom()) {
        m_use.screen.replaceScene(
            ScreenEntries::fullBox.create({BoxRules::exchange, m_use.comeBack}));
    } else if (m_use.choosesNumber) {
        confirm();
    } else {
        buy();
    }
}

// Three pieces at 300 make a sum of 900, and a balance of 1000 is told as 1000 and 100. The number
// stays untouched for buy(), while No, which is also the way back, returns to ask() with the same
// offer.
void PrizeDeal::confirm() {
    const int64_t sum = int64_t{prize().requiredPoint} * m_number;
    const int64_t balance = m_use.store.getBalance(prize());
    m_use.screen.popups().show(
        {.rows = {nameOf(prize()),
                  lines({formatText(m_use.texts.spent.get(), sum),
                         formatText(m_use.texts.times.get(), m_number), m_use.texts.confirm}),
                  lines({m_use.texts.left, balanceText(m_use.store, balance, balance - sum)}), 12},
         .buttons = {{text::CONFIRM_YES, whileAlive(this, [this] { buy(); })},
                     {.label = text::CONFIRM_NO,
                      .then = whileAlive(this, [this] { ask(m_offer); }),
                      .isBack = true}}});
}

// ---- the purchase -------------------------------------------------------------------------------

void PrizeDeal::buy() {
    const auto request = [this](RZHttpAgent& agent, auto done) {
        buyPrize(agent, m_use.store, prize(), m_number, done);
    };
    // The answer comes later, when this deal may be gone, hence whileAlive around it.
    const std::function<void(ASYNC_RESULT, uint64_t)> done = whileAlive(
        this,
        [this](ASYNC_RESULT result, uint64_t newCharacter) { finished(result, newCharacter); });
    askServer(&m_use.screen, request, done);
}

void PrizeDeal::finished(ASYNC_RESULT result, uint64_t newCharacter) {
    if (result == ASYNC_RESULT_SUCCESS) {
        // The header plays its animation for jewels, provided that the screen has a common menu.
        if (prize().contentType == "jewel" && m_use.screen.getCommonMenu()) {
            m_use.screen.getCommonMenu()->getHeader().playMagicStoneAnimation();
        }
        showResult(newCharacter);
    } else if (!readNewsFirst(m_use.screen, result)) {
        m_use.failed();
    }
}

void PrizeDeal::showResult(uint64_t newCharacter) {
    constexpr float kScale = 0.75f;
    RewardPopupContent content;
    content.titleAnimation = layout::GET_ITEM_POPUP_LOGO.getFilename();
    content.banner.clear();
    content.lines = {PrizePicture::getName(prize()), PrizeContent::getMessage(prize(), m_number)};
    // Keeps its own copy of the prize, so it does not depend on m_offer when the picture is made.
    // The first case that fits wins: a skill book without an image of its own gets the reward
    // picture of its character, unscaled. Otherwise it is the prize's own image, then the
    // character's whole figure, then the usual prize picture, these three at 0.75 of their size.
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
    // Zero stands for no new character, and then nothing is looked up.
    const auto character =
        newCharacter ? CharacterDataFactory::createHoldLiteCharacter(newCharacter) : nullptr;
    const bool isSomebody = character && character->isNormalCharacter();
    // The store's bought() runs whatever the prize was. The visit to the new character comes after
    // it, and just for a normal character, which was settled before the announcement.
    GiftsLayer::announce(m_use.screen, content, whileAlive(this, [this, newCharacter, isSomebody] {
                             m_use.bought();
                             if (isSomebody) {
                                 CharacterVisit::justGot().of(newCharacter).open(m_use.screen);
                             }
                         }));
}
