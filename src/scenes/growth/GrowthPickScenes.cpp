/*
 * Lists the player's characters and turns a tap on one of them into the next scene.
 * GrowthPickScene does the work; the two scenes below it differ only in the Use they hand to its
 * constructor, with the texts, the test of who is open and the function that makes the next scene.
 * That Use is const and has to be complete before initAppearance reads it.
 */
#include "scenes/growth/GrowthPickScenes.h"

#include "data/character/CharacterGrowth.h"
#include "db/models/master/character/MstEffectPencilRecipeModel.h"
#include "framework/core/Clock.h"
#include "scenes/growth/EffectPencilScene.h"
#include "scenes/growth/LimitBreakScene.h"
#include "sound/SoundManager.h"
#include "text/effect_pencil.h"
#include "text/limit_break_select.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"

void GrowthPickScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(m_use.title, true, m_use.titleLook);
    setInformationBarText(m_use.information);
    m_box = CharacterBoxLayer::addTo(*this, {.adjust = m_use.adjust,
                                             .look =
                                                 [this](RZCharacterIconSprite& icon) {
                                                     // The same test is given as canTap below, so the
                                                     // icons that are blacked out and the ones that don't
                                                     // answer a tap stay in step.
                                                     if (!m_use.isOpen(*icon.getCharacter())) {
                                                         icon.blackOutNoEvolution();
                                                     }
                                                 },
                                             .tap =
                                                 [this](const CharacterListing::Record& character) {
                                                     // A tap while the scene is busy is dropped, not kept
                                                     // for later.
                                                     if (!isBusy()) {
                                                         replaceScene(m_use.createNext(character));
                                                     }
                                                 },
                                             .canTap = m_use.isOpen,
                                             .visit = CharacterVisit::box()});
    startFade();
    // Comes after m_box is set, because backButtonPressed uses it without a test.
    m_isBackKeyEnabled = true;
}

void GrowthPickScene::callbackFromPopScene() {
    // The scene that lay on top may have changed characters, so the list is brought up to date.
    m_box->refresh();
}

void GrowthPickScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The list may use the button for a step of its own; the character menu opens only when it had
    // none to take.
    if (!m_box->goBack()) {
        getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_CHARACTER);
    }
}

LimitBreakSelectScene::LimitBreakSelectScene()
    : GrowthPickScene({
          .title = rzresource::limit_break_select::SCENE_TITLE,
          .titleLook = {.text = UtilityForScene::title::MINI},
          .information = rzresource::limit_break_select::INFORMATION_BAR,
          .isOpen =
              [](const CharacterDataLite& character) { return character.limitBreakCount > 0; },
          .createNext = [](const CharacterListing::Record& character) -> RZSceneBase* {
              // The list holds a smaller record, while the growth screens work on the whole one.
              // If that can't be made, no context is built and no scene comes back.
              std::shared_ptr<const CharacterDataDetail> whole =
                  character->createFullCharacterData();
              if (!whole) {
                  return nullptr;
              }
              // A fresh context for each pick, so nothing is left from an earlier one. Its origin
              // is what later leads GrowthWays::createOrigin back to this list.
              const auto context = std::make_shared<ReinforceContext>();
              context->origin = GrowthOrigin::LimitBreakSelection;
              context->selection.addBaseCharacter(std::move(whole));
              return new LimitBreakScene(context);
          },
      }) {}

EffectPencilSelectScene::EffectPencilSelectScene()
    : GrowthPickScene({
          .title = rzresource::effect_pencil::CHARACTER_SELECT_TITLE,
          .information = rzresource::effect_pencil::CHARACTER_SELECT_INFORMATION_BAR,
          .isOpen =
              [](const CharacterDataLite& character) {
                  // Open while a step is left: with a maximum of 3, step 2 is open and step 3
                  // isn't. The maximum is asked for the present time, so the answer can change
                  // with the clock.
                  return character.effectPencilStep <
                         MstEffectPencilRecipeModel::getEffectPencilStepMax(character.characterId,
                                                                            Clock::wallSeconds());
              },
          .createNext = [](const CharacterListing::Record& character) -> RZSceneBase* {
              return new EffectPencilScene(character->userCharacterId);
          },
          .adjust = [](SortFilterCondition& condition) { condition.effectPencilOnly = true; },
      }) {}
