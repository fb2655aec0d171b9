/*
 * Shows the character box with a frame of sums and buttons below it, and gathers the chosen
 * characters in m_trade.selection. A tap goes through choose() to SaleChoice, which reports back
 * through changed(), and that redraws the icons and the sums. The trade is the only state: icons,
 * points and count are all read from it anew. Both ways out hand the same trade to
 * CharacterTradeScene.
 */
#include "scenes/shop/TradeSelectionScene.h"

#include "data/character/CharacterBox.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/shop/CharacterTradeScene.h"
#include "sound/SoundManager.h"
#include "text/itemexchange.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/character/SaleChoice.h"
#include "ui/character/StackTip.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/layout/itemexchange.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::itemexchange;
using Record = CharacterSelection::Record;
namespace text = rzresource::itemexchange;

void TradeSelectionScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(text::SCENE_TITLE, false, UtilityForScene::title::EXCHANGE);
    setInformationBarText(text::SCENE_INFORMATION_BAR);
    // Called for the icons of the box, so it must read the current selection and not a copy. That
    // is why refreshIcons() is enough after a change.
    const auto look = [this](RZCharacterIconSprite& icon) {
        SaleChoice::look(icon, m_trade.selection);
        icon.setMark(IconMark::ExchangePoints, m_trade.isRaised(*icon.getCharacter()));
    };
    m_box = CharacterBoxLayer::addTo(*this,
                                     {.list = ListConditionModel::CHARACTER_SELL,
                                      .isTall = false,
                                      .look = look,
                                      .tap = [this](const Record& character) { choose(character); },
                                      .visit = CharacterVisit::toBeSpent(),
                                      .menu = slidingAway(m_frame)});
    addFrame();
    // Only after addFrame(), which creates the two labels written to here; before it they are
    // null.
    showSums();
    startFade();
    m_isBackKeyEnabled = true;
    // The explanation waits for the characters, since the box may still be loading when the screen
    // appears.
    CharacterBox::waitUntilLoaded({this, &TradeSelectionScene::explainStacks});
}

void TradeSelectionScene::addFrame() {
    m_frame = engine::Node::create();
    m_frame->addChild(UtilityForLayout::createSpriteFromRZLayout(CHARACTER_SELECT_BTN_BG));
    const auto addLabel = [this](const std::string& words, const rzlayout::Layout& place) {
        RZLabelTTF* label = RZLabelTTF::createWithLayout(words, place);
        m_frame->addChild(label);
        return label;
    };
    addLabel(text::CHARACTER_SELL_TOTAL_POINT, CHARACTER_SELL_TOTAL_POINT_BASE);
    addLabel(text::CHARACTER_SELL_SELECTED_COUNT, CHARACTER_SELL_SELECTED_LABEL);
    addLabel(text::CHARACTER_SELL_CURRENT_POINT, CHARACTER_SELL_TEXT_HOLD_TITLE);
    // These two start empty and are kept, because showSums() fills them again after each change.
    // The other labels are written once.
    m_points = addLabel("", CHARACTER_SELL_LABEL_POINT);
    m_count = addLabel("", CHARACTER_SELL_SELECTED_LABEL_POINT);
    addLabel(UtilityForKorvel::bigintToString10Digits(
                 UserDataManager::getInstance().createUserData().getExchangePoint()),
             CHARACTER_SELL_TEXT_HOLD);
    const auto addButton = [this](const std::string& words, const rzlayout::Layout& place,
                                  const TapAction& action) {
        RZCommonButton* button =
            RZCommonButton::createMediumButton(words, RZCommonButton::BUTTON_BROWN);
        button->setCallback(action);
        button->setTapGuardEnabled(false);
        RZMenu* menu = RZMenu::createWithItem(button);
        menu->setPosition(place.getPoint());
        menu->setTouchPriority(TouchPriority::LIST);
        m_frame->addChild(menu);
    };
    // Empties the selection at once, without a question, and then redraws what depended on it.
    addButton(text::CHARACTER_SELL_CLEAR, CHARACTER_SELL_SELECT_CLEAR_BUTTON, [this] {
        SoundManager::playTapSE();
        m_trade.selection.clear();
        changed();
    });
    // Leads on whatever has been chosen, even nothing.
    addButton(text::CHARACTER_SELL_OK, CHARACTER_SELL_SELECT_OK_BUTTON, [this] {
        SoundManager::playTapSE();
        replaceScene(new CharacterTradeScene(m_trade));
    });
    getBaseLayer()->addChild(m_frame);
}

// Takes both sums from the trade instead of counting along, so they can't drift from the
// selection. With 3 entries and a limit of 10 the text is given 3 and 10.
void TradeSelectionScene::showSums() {
    m_points->setString(std::to_string(m_trade.getPoints()));
    m_count->setString(formatText(text::CHARACTER_SELL_SELECTED_COUNT_NUM.get(),
                                  m_trade.selection.getEntries().size(),
                                  m_trade.selection.getLimit()));
}

void TradeSelectionScene::changed() {
    m_box->refreshIcons();
    showSums();
}

// Characters may have gone while another scene was on top. They are dropped from the selection
// first, so that the box and the sums are drawn from what is left. The box is refreshed as a whole
// here, not just its icons as in changed().
void TradeSelectionScene::callbackFromPopScene() {
    m_trade.selection.dropUnavailable();
    m_box->refresh();
    showSums();
}

// The choice stays.
void TradeSelectionScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The box gets the first chance to use the back key; the scene is left only when it has
    // nothing to go back from.
    if (!m_box->goBack()) {
        replaceScene(new CharacterTradeScene(m_trade));
    }
}

void TradeSelectionScene::choose(const Record& character) {
    // The points of one are worked out now and captured by value, so the popup can multiply for
    // any count: at 30 points each, a count of 4 shows 120.
    const CharacterQuantityPopup stack{
        .values = {{text::CHARACTER_SELL_TOTAL_POINT, [points = m_trade.getPointsOfOne(*character)](
                                                          int count) { return points * count; }}}};
    SaleChoice::tap(*this, m_trade.selection, character, stack, [this] { changed(); });
}

// The member hides the free function of the same name, so the call needs the leading "::".
void TradeSelectionScene::explainStacks() {
    ::explainStacks(*this);
}
