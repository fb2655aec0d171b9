/*
 * Lets the player pick characters from a box, shows what they would bring, and sells them through
 * the server. The box and the frame below it are built only when the first request has been
 * answered, so m_box is null until then. Taps in the box change m_selection, which the icons, the
 * sums and the sale all read. A sale runs from askForSale() through sell() to sold(), which brings
 * the selection and the box back into line with what the player still has.
 */
#include "scenes/character/CharacterSaleScene.h"

#include "data/character/CharacterDataManager.h"
#include "data/character/CharacterSale.h"
#include "data/start/StartSync.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/ShownFlags.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/character_sell.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/character/SaleChoice.h"
#include "ui/character/SaleQuestions.h"
#include "ui/character/StackTip.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/charactersell.h"
#include "ui/layout/common.h"
#include "ui/popup/HelpTopics.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::character_sell;
namespace layout = rzlayout::charactersell;

void CharacterSaleScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(text::SCENE_TITLE, true);
    setInformationBarText(text::INFORMATION_BAR);
    startFade();
    // Nobody is offered who may be sold already.
    askServer(this, StartSync::fetchMarked, [this](ASYNC_RESULT) { showList(); });
}

void CharacterSaleScene::showList() {
    m_box = CharacterBoxLayer::addTo(
        *this,
        {.list = ListConditionModel::CHARACTER_SELL,
         .isTall = false,
         .look = [this](RZCharacterIconSprite& icon) { SaleChoice::look(icon, m_selection); },
         .tap = [this](const Record& character) { choose(character); },
         .menu = slidingAway(m_frame)});
    addFrame();
    showSums();
    // The back key works only from here on, when the box and the frame are in place.
    m_isBackKeyEnabled = true;
    CharacterBox::waitUntilLoaded({this, &CharacterSaleScene::explainStacks});
}

void CharacterSaleScene::callbackFromPopScene() {
    // The player can come back before the list was ever built. Otherwise characters may have gone
    // in the meantime, so the selection drops them before the box and the sums are drawn from it.
    if (m_box) {
        m_selection.dropUnavailable();
        m_box->refresh();
        showSums();
    }
}

void CharacterSaleScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The box gets the first chance to go back. Only if it is missing or has nowhere to go does
    // the footer's character menu open.
    if (!m_box || !m_box->goBack()) {
        getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_CHARACTER);
    }
}

// ---- the frame below the list -------------------------------------------------------------------

void CharacterSaleScene::addFrame() {
    // The three value labels start out empty, so showSums() has to follow before the frame makes
    // sense.
    m_frame = engine::Node::create();
    m_frame->addChild(UtilityForLayout::createSpriteFromRZLayout(layout::CHARACTER_SELECT_BTN_BG));
    const auto addLabel = [this](const std::string& words, const rzlayout::Layout& place) {
        RZLabelTTF* label = RZLabelTTF::createWithLayout(words, place);
        m_frame->addChild(label);
        return label;
    };
    addLabel(text::TOTAL_VALUE, layout::TEXT_SELL_TITLE);
    addLabel(text::SELECTED_COUNT_STR, layout::TEXT_SELECTED_TITLE);
    addLabel(text::CHARACTER_BOX, layout::TEXT_HOLD_TTILE);
    m_value = addLabel("", layout::TEXT_SELL);
    m_count = addLabel("", layout::TEXT_SELECTED);
    m_held = RZTextArea::createTextArea("", layout::TEXT_HOLD);
    m_frame->addChild(m_held);
    const auto addButton = [this](const std::string& words, float x, const TapAction& action) {
        constexpr float kMiddle = 100;
        RZCommonButton* button =
            RZCommonButton::createMediumButton(words, RZCommonButton::BUTTON_BROWN);
        button->setCallback(action);
        button->setTapGuardEnabled(false);
        RZMenu* menu = RZMenu::createWithItem(button);
        menu->setPosition({x, kMiddle});
        menu->setTouchPriority(TouchPriority::LIST);
        m_frame->addChild(menu);
    };
    addButton(text::CLEAR, 50, [this] {
        SoundManager::playTapSE();
        m_selection.clear();
        changed();
    });
    addButton(text::OK, 270, {this, &CharacterSaleScene::askForSale});
    getBaseLayer()->addChild(m_frame);
}

// Works everything out anew from the selection and the player's data, so it can be called at any
// time once the frame exists.
void CharacterSaleScene::showSums() {
    const int held = CharacterDataManager::getHoldCharacterCount();
    const int most = UserDataManager::getInstance().createUserData().getMaxHoldCardNum();
    const auto& entries = m_selection.getEntries();
    m_value->setString(UtilityForKorvel::bigintToString10Digits(getSaleGains(entries).coins));
    m_count->setString(
        formatText(text::SELECTED_COUNT.get(), entries.size(), m_selection.getLimit()));
    // A box that is exactly full still gets the normal wording: 100 of 100 is not over, 101 of 100
    // is.
    m_held->setString(formatText(
        held > most ? text::CHARACTER_OVER_NUM.get() : text::CHARACTER_NUM.get(), held, most));
}

// For changes to the selection alone. The list keeps its characters, so redrawing the icons is
// enough; when characters may have gone, m_box->refresh() is used instead.
void CharacterSaleScene::changed() {
    m_box->refreshIcons();
    showSums();
}

// ---- who is chosen ------------------------------------------------------------------------------

void CharacterSaleScene::choose(const Record& character) {
    // The price is widened to 64 bits before it is multiplied: 100,000 each for 30,000 pieces
    // makes 3,000,000,000, which no longer fits a 32-bit int. The price is held by value, so the
    // function doesn't depend on the record.
    const CharacterQuantityPopup stack{
        .values = {{text::MULT_CRELL_VALUE,
                    [price = int64_t{character->sellPrice}](int count) { return price * count; }}},
        .hint = text::MULT_SELL_CHECK};
    SaleChoice::tap(*this, m_selection, character, stack, [this] { changed(); });
}

// ---- the sale -----------------------------------------------------------------------------------

void CharacterSaleScene::askForSale() {
    // With nobody chosen, or while the scene is busy, the tap is ignored without a sound. This
    // also keeps a second sale from starting during a request.
    if (m_selection.getEntries().empty() || isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    SaleQuestions::ask(popups(), m_selection.getEntries(), {}, [this] { sell(); });
}

void CharacterSaleScene::sell() {
    // The selection stays untouched until the reply, because sold() still needs it if the request
    // fails.
    askServer(
        this,
        [this](RZHttpAgent& agent, auto done) {
            sellCharacters(m_selection.getEntries(), agent, done);
        },
        [this](ASYNC_RESULT result) { sold(result); });
}

void CharacterSaleScene::sold(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_SUCCESS) {
        // All entries were sold, so none needs to be looked up again.
        m_selection.clear();
    } else {
        // After a lost reply the characters may have been sold all the same.
        m_selection.dropUnavailable();
    }
    // The selection is already tidied here, so icons and sums are drawn from its new state.
    m_box->refresh();
    showSums();
    readNewsFirst(*this, result);
}

// ---- on the first visit -------------------------------------------------------------------------

void CharacterSaleScene::explainStacks() {
    ::explainStacks(*this, [this] { explainPlus(); });
}

// Comes after the help on stacks, as its continuation. The flag is set before the picture opens,
// so the help isn't repeated even if the player leaves while it is up.
void CharacterSaleScene::explainPlus() {
    if (ShownFlags::isShowedStatusPlusHelpFlag()) {
        return;
    }
    ShownFlags::updateShowedStatusPlusHelpFlag(true);
    constexpr int kHeight = 300;
    showHelpPictures(*this, {"wataame_help_01.png"}, kHeight);
}
