/*
 * Shows the box of characters from which the player picks one to grow. In menu mode a tap brings
 * the character up to date and opens the growth menu; in the other mode it puts a new base into
 * the power-up being prepared and returns to ReinforceConfirmScene. The context is shared with
 * those scenes and its selection is changed in place. It may be null in menu mode but must exist
 * in the other. look() and canChoose() have to agree, as one darkens the icons that the other
 * refuses.
 */
#include "scenes/growth/ReinforceBaseSelectScene.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/HighestForm.h"
#include "engine/Sprite.h"
#include "scenes/growth/AutoReinforceQuestions.h"
#include "scenes/growth/GrowthWays.h"
#include "scenes/growth/ReinforceConfirmScene.h"
#include "sound/SoundManager.h"
#include "text/reinforce_base_select.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/growth/GrowthMenu.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using Selection = ReinforceSelectedCharacterData;
namespace text = rzresource::reinforce_base_select;

void ReinforceBaseSelectScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(text::SCENE_TITLE, true);
    setInformationBarText(text::INFORMATION_BAR);
    constexpr float kRoomForButton = 40;
    m_box = CharacterBoxLayer::addTo(
        *this,
        {.freeBelow = kRoomForButton,
         .characters =
             [] {
                 return GrowthWays::listCharacters(
                     {GrowthWays::LESSON_SHELL, GrowthWays::LESSON_TURTLE});
             },
         .look = [this](RZCharacterIconSprite& icon) { look(icon); },
         .tap = [this](const Record& character) { choose(character); },
         .canTap = [this](const CharacterDataLite& character) { return canChoose(character); },
         .visit = m_for == For::OtherBase ? CharacterVisit::toBeSpent() : CharacterVisit::box(),
         .menu =
             [this](bool isOpen) {
                 // The box is made before the button, so this pointer can still be null here.
                 if (m_automatic) {
                     m_automatic->setVisible(!isOpen);
                 }
             }});
    addAutomaticButton();
    startFade();
    m_isBackKeyEnabled = true;
    // A base from an earlier visit has his menu opened at once. He is fetched anew by his id, so
    // the check below judges his present data; if he can't be had or can't grow, the player just
    // sees the list.
    const auto last = m_context ? m_context->selection.getBaseCharacter() : nullptr;
    const auto base = m_for == For::Menu && last
                          ? CharacterDataFactory::createHoldLiteCharacter(last->userCharacterId)
                          : nullptr;
    if (base && Selection::isValidBaseCharacter(*base)) {
        openGrowthMenu(*this, base->userCharacterId, GrowthOrigin::BaseSelection, m_context);
    }
}

void ReinforceBaseSelectScene::callbackFromPopScene() {
    if (m_for == For::Menu && m_context) {
        // On his page somebody may have grown who was chosen to be spent.
        m_context->selection.deleteAllMaterials();
    }
    // Needed without a context too, as characters may have changed while another scene was on top.
    m_box->refresh();
}

void ReinforceBaseSelectScene::look(RZCharacterIconSprite& icon) const {
    const CharacterDataLite& character = *icon.getCharacter();
    if (!Selection::isValidBaseCharacter(character)) {
        // Both branches darken exactly those whom canChoose() turns down in this mode.
        icon.blackOutCantEvolution();
    } else if (m_for == For::OtherBase && isInPowerUp(character)) {
        icon.blackOutCantEvolution();
        icon.baseSelected();
    }
}

// The order of the tests matters: in menu mode the second one ends before isInPowerUp(), which
// reads a context that may be null there.
bool ReinforceBaseSelectScene::canChoose(const CharacterDataLite& character) const {
    return Selection::isValidBaseCharacter(character) &&
           (m_for == For::Menu || !isInPowerUp(character));
}

// Materials are compared by the id of the player's own character, so another one of the same kind
// can still be chosen.
bool ReinforceBaseSelectScene::isInPowerUp(const CharacterDataLite& character) const {
    return m_context->selection.isBaseCharacter(character) ||
           std::ranges::any_of(m_context->selection.getEntries(), [&](const auto& entry) {
               return entry.material->userCharacterId == character.userCharacterId;
           });
}

void ReinforceBaseSelectScene::choose(const Record& character) {
    if (isBusy()) {
        return;
    }
    if (m_for == For::OtherBase) {
        chooseOther(character);
        return;
    }
    const uint64_t id = character->userCharacterId;
    // The callback keeps only the id, so the menu does not depend on the record from before the
    // update.
    GrowthWays::bringUpToDate(*this, id, [this, id] {
        openGrowthMenu(*this, id, GrowthOrigin::BaseSelection, m_context);
    });
}

// If the full data can't be created, nothing changes and the player stays in the list. He is not
// brought up to date here, because ReinforceConfirmScene does that on entry.
void ReinforceBaseSelectScene::chooseOther(const Record& character) {
    if (std::shared_ptr<const CharacterDataDetail> base = character->createFullCharacterData()) {
        // Read first, because the move below leaves base empty.
        const int kind = base->characterId;
        m_context->selection.addBaseCharacter(std::move(base), createCharacterFinalReinforce(kind));
        replaceScene(new ReinforceConfirmScene(m_context));
    }
}

void ReinforceBaseSelectScene::addAutomaticButton() {
    constexpr engine::Point kPlace{2, 94};
    engine::Sprite* plate =
        UtilityForLayout::safeCreateForCCSprite("characterbox_omakase_btn_bg.png");
    plate->setAnchorPoint({0, 0.5f});
    plate->setPosition(kPlace);
    RZMenuItemSprite* button = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite("characterbox_omakase_btn.png"));
    button->enableTapAnimation();
    const engine::Size size = plate->getContentSize();
    button->setPosition({size.width / 2, size.height / 2});
    button->setCallback([this] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            AutoReinforceQuestions::askForCategory(*this);
        }
    });
    plate->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST - 1));
    constexpr int kOverBox = 700;
    getBaseLayer()->addChild(plate, kOverBox);
    // The button is a child of the plate, so hiding this one node hides both.
    m_automatic = plate;
}

void ReinforceBaseSelectScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The box may use up the press itself; the scene is left only when it doesn't.
    if (!m_box->goBack()) {
        if (m_for == For::OtherBase) {
            // The base is replaced only in chooseOther(), so going back this way keeps the old
            // one.
            replaceScene(new ReinforceConfirmScene(m_context));
        } else {
            getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_CHARACTER);
        }
    }
}
