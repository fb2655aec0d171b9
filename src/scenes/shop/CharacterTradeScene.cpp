/*
 * Lets the player fill places with characters and sell them to the server for exchange points. The
 * choice lives in m_trade: a tap on a place takes it to TradeSelectionScene, and addPlaces() draws
 * whatever it holds. The confirm button leads through askForTrade(), trade() and traded(), where
 * success swaps in an empty screen and any other result rebuilds the places. Meanwhile update()
 * watches on each frame for the end of a bonus that raised the points.
 */
#include "scenes/shop/CharacterTradeScene.h"

#include "data/character/CharacterSale.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "scenes/shop/ExchangeEntranceScene.h"
#include "scenes/shop/TradeSelectionScene.h"
#include "sound/SoundManager.h"
#include "text/itemexchange.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/character/SaleQuestions.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/itemexchange.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZTouchStopLayer.h"

using namespace rzlayout::itemexchange;
namespace text = rzresource::itemexchange;

namespace {

constexpr float kDarkness = 0.6f;

// Takes 0 to 9 without a check: 0 gives SELL_CHARACTER_1 and 9 gives SELL_CHARACTER_10.
// addPlaces() counts up to the selection's limit, so that limit must not go beyond ten.
const rzlayout::Layout& placeOf(size_t index) {
    static const rzlayout::Layout* const kPlaces[] = {
        &SELL_CHARACTER_1, &SELL_CHARACTER_2, &SELL_CHARACTER_3, &SELL_CHARACTER_4,
        &SELL_CHARACTER_5, &SELL_CHARACTER_6, &SELL_CHARACTER_7, &SELL_CHARACTER_8,
        &SELL_CHARACTER_9, &SELL_CHARACTER_10};
    return *kPlaces[index];
}

}  // namespace

void CharacterTradeScene::initAppearance() {
    engine::Sprite* const port = setBackground(ENTRANCE_BACKGROUND.getFilename());
    port->setAnchorPoint({0, 0});
    port->setPosition({0, 45});
    // Added before the places, so that it lies under them and doesn't darken them.
    getBaseLayer()->addChild(UtilityForScene::createBlackBackground(kDarkness));
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    getCommonMenu()->setDayChangeChecked(true);
    setSceneTitleWithBackButton(text::SCENE_TITLE, false, UtilityForScene::title::EXCHANGE);
    setInformationBarText(text::SCENE_INFORMATION_BAR);
    SoundManager::fadeOutAndPlayBGM("bgm_06_sallon.ogg");
    addPlaces();
    if (!m_isAfterTrade) {
        startFade();
    }
    m_isBackKeyEnabled = true;
    scheduleUpdate();
}

// Puts everything that depends on the selection under one node, so that traded() can drop it in
// one step and call this again. m_chosen is emptied first, as its pointers belong to the icons of
// the former build.
void CharacterTradeScene::addPlaces() {
    m_chosen.clear();
    m_places = engine::Node::create();
    getBaseLayer()->addChild(m_places);
    m_places->addChild(UtilityForLayout::createSpriteFromRZLayout(SELL_CHARACTER_BASE));
    for (size_t i = 0; i < m_trade.selection.getLimit(); ++i) {
        addPlace(i);
    }
    m_places->addChild(UtilityForLayout::createSpriteFromRZLayout(CHARACTER_SELL_TOTAL_POINT));
    m_sum = RZLabelAtlas::createWithLayout(std::to_string(m_trade.getPoints()),
                                           RZLabelAtlas::FONT_TYPE_GACHA_TIME_NOMAL_B,
                                           CHARACTER_SELL_TOTAL_POINT_LABEL);
    m_places->addChild(m_sum);
    RZMenuItemSprite* button =
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(CHARACTER_SELL_CONFIRM_BUTTON);
    button->enableTapAnimation();
    button->setCallback({this, &CharacterTradeScene::askForTrade});
    // Deciding this once is enough, because a changed selection leads to a new build of the
    // places.
    button->setEnabled(!m_trade.selection.getEntries().empty());
    m_places->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
    m_places->addChild(createExchangePoints());
}

// Entries fill the places from the front: with three entries, indexes 0 to 2 show characters and
// the rest show the icon for adding one. A tap opens the selection screen from both kinds, but
// only a filled place answers a long tap.
void CharacterTradeScene::addPlace(size_t index) {
    const auto& entries = m_trade.selection.getEntries();
    const engine::Point place = placeOf(index).getCenterPoint();
    RZCharacterIconSprite* icon = nullptr;
    if (index < entries.size()) {
        const auto& [character, quantity] = entries[index];
        icon = RZCharacterIconSprite::createNormalSizeWithLazyLoad(character);
        icon->lazyLoad();
        icon->removeMultipliedNumber();
        icon->addMultipliedNumber(quantity);
        icon->setMark(IconMark::ExchangePoints, m_trade.isRaised(*character));
        icon->selfUpdate();
        // Only icons of real entries are kept, since traded() fades these out and leaves the empty
        // places as they are.
        m_chosen.push_back(icon);
    } else {
        icon = UtilityForCharacter::createAddNormalCharacterIconSprite();
    }
    RZMenuItemSprite* button = RZMenuItemSprite::create(icon);
    button->setPosition(place);
    button->setCallback([this] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            replaceScene(new TradeSelectionScene(m_trade));
        }
    });
    if (index < entries.size()) {
        // The character is captured by value, so the handler doesn't reach into the list of
        // entries later.
        button->setLongTapTarget([this, character = entries[index].character] {
            if (!isBusy()) {
                SoundManager::playTapSE();
                CharacterVisit::toBeSpent().of(*character).open(*this);
            }
        });
    }
    m_places->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
}

// ---- the trade ----------------------------------------------------------------------------------

void CharacterTradeScene::askForTrade() {
    if (isBusy() || m_trade.selection.getEntries().empty()) {
        return;
    }
    SoundManager::playTapSE();
    SaleQuestions::ask(popups(), m_trade.selection.getEntries(), m_trade.getPoints(),
                       [this] { trade(); });
}

void CharacterTradeScene::trade() {
    // The bonus can run out while the question stands open, and then the points named in it no
    // longer hold. So nothing is sent.
    if (m_trade.hasRaised() && m_trade.isBonusOver()) {
        return;  // update() tells him
    }
    askServer(
        this,
        [this](RZHttpAgent& agent, auto done) {
            sellCharacters(m_trade.selection.getEntries(), agent, done);
        },
        [this](ASYNC_RESULT result) { traded(result); });
}

void CharacterTradeScene::traded(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_SUCCESS) {
        constexpr float kGoing = 0.3F;
        for (engine::Node* const icon : m_chosen) {
            UIAnimation::fadeOutAll(icon, nullptr, kGoing);
        }
        m_sum->setString("0");
        // Keeps taps away until the new screen comes, since the characters still in m_trade are
        // already sold.
        RZTouchStopLayer* cover = RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP);
        popups().add(cover);
        RZSSPlayer* coins = RZSSPlayer::create("trade_silvercoin_countup_anim.ssd", 1);
        if (coins) {
            coins->setPosition({0, -7});
            cover->addChild(coins);
        }
        // Called even if there is no animation, because this callback is the only way on to the
        // next screen.
        playToEnd(coins,
                  [this](engine::Node*) { replaceScene(new CharacterTradeScene({}, true)); });
        return;
    }
    // The characters may have been traded all the same.
    m_trade.selection.dropUnavailable();
    // The icons, the sum and the button still show the old selection, so all of them are made anew
    // before the player hears of the result.
    m_places->removeFromParent();
    addPlaces();
    readNewsFirst(*this, result);
}

// ---- the bonus ends -----------------------------------------------------------------------------

void CharacterTradeScene::update(float dt) {
    RZNormalScene::update(dt);
    // An open question still promises the bonus, so it is closed for this.
    const bool canTell = !isBusy() || popups().isOpen();
    // If the screen is busy with something other than a popup, the message waits for a later
    // frame. A selection without raised characters loses nothing when the bonus ends, so it is
    // left alone.
    if (!m_hasToldEnd && canTell && m_trade.hasRaised() && m_trade.isBonusOver()) {
        // Set before the popup is shown, because this runs on each frame and the message must come
        // once.
        m_hasToldEnd = true;
        popups().removeAll();
        tellOfBonusEnd();
    }
}

// The only button leads to the entrance without m_trade, so the selection and its outdated points
// are dropped.
void CharacterTradeScene::tellOfBonusEnd() {
    popups().show({.rows = {lines({text::BONUS_IS_ENDED_1, text::BONUS_IS_ENDED_2})},
                   .buttons = {Popup::ok([this] { replaceScene(new ExchangeEntranceScene); })}});
}

void CharacterTradeScene::backButtonPressed() {
    SoundManager::playTapSE();
    replaceScene(new ExchangeEntranceScene);
}
