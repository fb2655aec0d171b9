/*
 * Spends pencils to redraw a character's picture, one tab for each step. Entry refreshes the data,
 * load() reads the character and his pictures, pictureLoaded() picks the first tab, and build()
 * draws everything from m_character and m_tab. A change of tab or a return from another screen
 * only runs build() again, so that needs a successful load() before it. The button goes through
 * ask() and usePencils() to drawn(), which leaves for the result on success and otherwise may
 * start over at load().
 */
#include "scenes/growth/EffectPencilScene.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/growth/ItemGrowth.h"
#include "data/growth/ResultSteps.h"
#include "data/user/UserEffectPencilItemManager.h"
#include "db/models/master/character/MstEffectPencilRecipeModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/user/ShownFlags.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/growth/EffectPencilResultScene.h"
#include "scenes/growth/GrowthPickScenes.h"
#include "scenes/growth/GrowthWays.h"
#include "sound/SoundManager.h"
#include "text/effect_pencil.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/ShownIllust.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterdetail.h"
#include "ui/layout/effect_pencil.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::effect_pencil;
using engine::Node;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::effect_pencil;

namespace {

// Both the size of the table in tabOf() and the cap on the steps taken from the recipes. A third
// tab needs a further row there as well.
constexpr int kMostTabs = 2;

// Two members are references, so whatever a row names must live as long as the static table does.
struct Tab {
    int64_t item;
    const rzlayout::Layout& frame;
    const rzresource::StringResource& name;
};

// The number counts from 0 and indexes the array directly, so it must stay below kMostTabs. m_tab
// keeps to that: it comes from the clamp in pictureLoaded() or from a button that addTabs() made.
const Tab& tabOf(int number) {
    static const Tab kTabs[kMostTabs] = {{1007, TAB_FLAME_01, text::EFFECT_PENCIL_SUBNAME_01},
                                         {1008, TAB_FLAME_02, text::EFFECT_PENCIL_SUBNAME_02}};
    return kTabs[number];
}

// Recipes count their steps from 1 and tabs from 0, hence tab + 1. The first tab costs the
// recipe's amount as it is; the other one passes it through getPencilPrice() together with the
// character's levelLimitBreakCompositionCount. Without a recipe the amount is 0.
int getPrice(const CharacterDataLite& character, int tab) {
    const auto recipe = MstEffectPencilRecipeModel::getRecipeModel(character.characterId, tab + 1);
    const int items = recipe ? recipe->requiredItemCount.value() : 0;
    return tab == 0 ? items : getPencilPrice(items, character.levelLimitBreakCompositionCount);
}

int countPencils(int tab) {
    return UserEffectPencilItemManager::getInstance().getEffectPencilItemQuantity(tabOf(tab).item);
}

}  // namespace

void EffectPencilScene::initAppearance() {
    setBackground(rzlayout::characterdetail::BACKGROUND_RARE.getFilename());
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(text::CHARACTER_SELECT_TITLE, true);
    // load() runs as the callback, so until then m_character is null and the page has only its
    // frame.
    GrowthWays::bringUpToDate(*this, m_id, [this] { load(); });
}

void EffectPencilScene::load() {
    m_character = CharacterDataFactory::createHoldCharacter(m_id);
    // The character can't be found, so there is nothing to draw. The return matters, as the lines
    // below read m_character.
    if (!m_character) {
        replaceScene(new EffectPencilSelectScene());
        return;
    }
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, {m_character->characterId},
                  {this, &EffectPencilScene::pictureLoaded});
}

void EffectPencilScene::pictureLoaded() {
    const int steps = MstEffectPencilRecipeModel::getEffectPencilStepMax(m_character->characterId,
                                                                         Clock::wallSeconds());
    // Opens the tab of the character's next step, or the last tab when all are done. The inner
    // clamp keeps the upper bound from falling below 0, which std::clamp doesn't allow: 0 steps
    // count as 1 and give tab 0. With 2 steps, a character at step 1 gets tab 1, and one at step 2
    // is held at tab 1 too.
    m_tab = std::clamp(m_character->effectPencilStep, 0, std::clamp(steps, 1, kMostTabs) - 1);
    build();
    startFade();
    m_isBackKeyEnabled = true;
    // The flag is set before the help opens, so it comes up by itself just once, even though
    // load() can lead here again.
    if (!ShownFlags::isShowedEffectPencilHelpFlag()) {
        ShownFlags::updateShowedEffectPencilHelpFlag(true);
        showHelp();
    }
}

void EffectPencilScene::backButtonPressed() {
    SoundManager::playTapSE();
    replaceScene(new EffectPencilSelectScene());
}

// ---- what is shown ------------------------------------------------------------------------------

void EffectPencilScene::build() {
    // All that changes hangs on one node, so removing it clears the former tab in one go. The
    // first call finds none.
    if (m_content) {
        m_content->removeFromParent();
    }
    m_content = Node::create();
    getBaseLayer()->addChild(m_content);
    // Pointed into the content that was just removed, so it mustn't outlive it.
    m_look = nullptr;
    showLook();
    m_content->addChild(UtilityForLayout::createCCMenuFromRZLayout(
                            HELP_BUTTON,
                            [this] {
                                if (!isBusy()) {
                                    SoundManager::playTapSE();
                                    showHelp();
                                }
                            },
                            -1, TouchPriority::LIST),
                        2);
    // With 0 steps no tab button appears, but addTabs() still draws the frame of m_tab.
    addTabs(std::min(MstEffectPencilRecipeModel::getEffectPencilStepMax(m_character->characterId,
                                                                        Clock::wallSeconds()),
                     kMostTabs));
}

void EffectPencilScene::showLook() {
    // Looks count from 1 as well. If there is no painted figure, m_look stays null and the
    // character's plain picture takes its place.
    m_look = createPaintedFigure(m_character->characterId, getShownIllust(*m_character), m_tab + 1);
    Node* look = m_look
                     ? static_cast<Node*>(m_look)
                     : UtilityForCharacter::createCharacterEntireSprite(m_character->characterId);
    addChildAt(m_content, look, CHARACTER_SSD_LAYOUT.getCenterPoint());
}

void EffectPencilScene::addTabs(int steps) {
    for (int tab = 0; tab < steps; ++tab) {
        // Each look has its pictures: by the tab that is shown, then by the tab itself.
        RZMenuItemSprite* button = RZMenuItemSprite::create(
            safeCreateForCCSprite(formatText("effectpencil_tab%d_%d.png", m_tab + 1, tab + 1)));
        // Each button is set off by its own width and a gap of 4, so the pictures should be
        // equally wide. At a width of 100 the second one stands at 48 + 104 = 152.
        const float width = button->getContentSize().width;
        constexpr engine::Point kFirst{48, 131};
        button->setPosition(kFirst + engine::Point{static_cast<float>(tab) * (width + 4), 0});
        // The tab is captured by value, as the loop variable has moved on by the time of a tap. A
        // tap on the tab already shown does nothing.
        button->setCallback([this, tab] {
            if (!isBusy() && tab != m_tab) {
                SoundManager::playTapSE();
                m_tab = tab;
                build();
            }
        });
        m_content->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST), 2);
    }
    // Lies below the tab buttons, which have order 2.
    m_content->addChild(createTab(m_tab), 1);
}

Node* EffectPencilScene::createTab(int number) {
    const Tab& tab = tabOf(number);
    Sprite* frame = UtilityForLayout::createSpriteFromRZLayout(tab.frame);
    const auto item = MstLimitBreakItemModel::getItemModel(
        MstLimitBreakItemModel::ITEM_TYPE_EFFECT_PENCIL, tab.item);
    Sprite* icon = safeCreateForCCSprite(item.thumbnailImageFileName);
    icon->setScale(0.7f);
    addChildAt(frame, icon, TAB_ICON_POSITION.getPoint());
    frame->addChild(
        RZLabelTTF::createWithLayout(text::EFFECT_PENCIL_MAIN_NAME, TAB_ITEM_MAIN_NAME_LAYOUT));
    frame->addChild(RZLabelTTF::createWithLayout(tab.name, TAB_ITEM_SUB_NAME_LAYOUT));
    const int price = getPrice(*m_character, number);
    const int held = countPencils(number);
    // Holding exactly the price is enough: 5 needed and 5 held isn't short.
    const bool isShort = price > held;
    RZLabelTTF* needed = RZLabelTTF::createWithColor(
        formatText(text::REQUIRE_EFFECT_PENCIL_FORMAT.get(), price), FontCodes::FONT_PATTERN_13,
        isShort ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_NORMAL);
    const engine::Point place = TAB_ITEM_COUNT_LAYOUT.getPoint();
    addChildAt(frame, needed, place, {0, 0.5f});
    // Both labels are anchored at their left edge, so this one starts where the needed amount
    // ends, however many digits that has.
    addChildAt(
        frame,
        RZLabelTTF::createNormalFont(formatText(text::TOTAL_EFFECT_PENCIL_FORMAT.get(), held),
                                     FontCodes::FONT_PATTERN_10),
        place + engine::Point{needed->getContentSize().width, 0}, {0, 0.5f});
    const int step = m_character->effectPencilStep;
    // The step is the number of looks already drawn, which makes it the index of the next tab. At
    // step 0, tab 0 can be bought and tab 1 is locked; at step 1, tab 0 is done and tab 1 is open.
    const bool isLocked = step < number;
    RZMenuItemSprite* add =
        RZMenuItemSprite::create(safeCreateForCCSprite(TAB_ADD_BUTTON.getFilename()));
    add->setPosition(TAB_ADD_BUTTON.getCenterPoint());
    add->enableTapAnimation();
    add->setCallback({this, &EffectPencilScene::ask});
    add->setEnabled(!isLocked && !isShort && step == number);
    // Grey means too few pencils or already done. A locked tab with enough pencils keeps its
    // colours and only gets the lock.
    if (isShort || step > number) {
        UtilityForKorvel::setColorRecursive(add, {128, 128, 128});
    }
    // Added after the greying, so the recursive colouring doesn't reach the lock.
    if (isLocked) {
        const engine::Size size = add->getContentSize();
        addChildAt(add, safeCreateForCCSprite(TAB_LOCK_BUTTON.getFilename()),
                   {size.width / 2, size.height / 2});
    }
    frame->addChild(UtilityForLayout::packageCommonButton(add, TouchPriority::LIST));
    return frame;
}

void EffectPencilScene::showHelp() {
    constexpr int kHeight = 250;
    showHelpPictures(*this, {"effect_help_01.png"}, kHeight);
}

// ---- the request --------------------------------------------------------------------------------

void EffectPencilScene::ask() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    popups().show({.rows = {text::ADD_CONFIRM},
                   .buttons = {Popup::yes([this] { usePencils(); }), Popup::no()}});
}

// Runs only after a yes. The first function sends the request, with the step counted from 1 as in
// the recipes; the second one receives the outcome.
void EffectPencilScene::usePencils() {
    askServer(
        this,
        [this](RZHttpAgent& agent, GiftsCallback done) {
            addPencilEffect(m_id, m_tab + 1, agent, std::move(done));
        },
        [this](ASYNC_RESULT result, const std::vector<QuestResult::Bonus>& gifts) {
            drawn(result, gifts);
        });
}

void EffectPencilScene::drawn(ASYNC_RESULT result, const std::vector<QuestResult::Bonus>& gifts) {
    if (result == ASYNC_RESULT_SUCCESS) {
        replaceScene(new EffectPencilResultScene(m_id, gifts));
        return;
    }
    // When readNewsFirst() returns true, nothing more happens here. Otherwise the character is
    // read again, so the price, the count and the lock are worked out anew.
    if (!readNewsFirst(*this, result)) {
        load();
    }
}
