/*
 * Shows groups of characters, each with its base and its materials, either as the plan for the
 * power-up or as the list of those kept out of it. start has the manager create the recipes, in
 * some cases asks the server first, and ends in show, which builds the grid, the button to the
 * other list and the frame at the foot. m_recipes and m_titles run in parallel, and a group is
 * known by its index in both. Whatever depends on the manager's state is refreshed by showState,
 * while look marks and darkens the icons.
 */
#include "scenes/growth/AutoReinforceScene.h"

#include "data/user/UserDataManager.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/growth/AutoReinforceQuestions.h"
#include "scenes/growth/AutoReinforceResultScene.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "sound/SoundManager.h"
#include "text/auto_reinforce.h"
#include "text/common.h"
#include "text/deck_edit_log.h"
#include "text/reinforce_material_select.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/CharacterWaitLayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/auto_reinforce.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using Manager = AutoReinforceManager;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::auto_reinforce;

namespace {

// A title has a part for "on" and one for "off", of which one is seen.
enum TitleTag { TITLE_ON = 1, TITLE_OFF = 2, TITLE_SWITCH = 3 };

// What counts as on depends on the list: in the plan it is an enabled recipe, among those kept out
// a disabled one. An enabled recipe is therefore on in the first list and off in the second.
bool isOn(const AutoReinforceRecipe& recipe, AutoReinforceScene::List list) {
    return recipe.isEnabled == (list == AutoReinforceScene::List::Plan);
}

// Both parts are there all the time and only their visibility changes. The title must come from
// createTitle, which sets the tags looked up here.
void showTitle(Node& title, bool isOn) {
    const Node* const area = title.getChildByTag(TITLE_SWITCH);
    area->getChildByTag(TITLE_ON)->setVisible(isOn);
    area->getChildByTag(TITLE_OFF)->setVisible(!isOn);
}

}  // namespace

void AutoReinforceScene::initAppearance() {
    setDimBackground();
    setSceneTitleWithBackButton(getTitle(), true);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    AutoReinforceQuestions::addHelpButton(*this);
    startFade();
    m_isBackKeyEnabled = true;
    CharacterWaitLayer::cover(*this, [this] { start(); });
}

std::string AutoReinforceScene::getTitle() const {
    return m_list == List::Plan ? text::AUTO_REINFORCE_SCENE_TITLE
                                : text::EXCLUDE_FROM_AUTO_REINFORCE_SCENE_TITLE;
}

// Each list has its recipes created anew before show reads them. The way back from the other list
// skips the server and shows the plan at once.
void AutoReinforceScene::start() {
    Manager& manager = Manager::getInstance();
    if (m_list == List::KeptOut) {
        manager.createExcludedRecipes();
        show();
        return;
    }
    manager.createAutoReinforceRecipes();
    if (m_isFromOtherList) {
        show();
        return;
    }
    // The result isn't looked at: the plan is shown whatever the server has answered.
    askServer(
        this,
        [](RZHttpAgent& agent, AsyncCallback done) {
            Manager::getInstance().syncBaseCharacters(agent, std::move(done));
        },
        [this](ASYNC_RESULT) { show(); });
}

void AutoReinforceScene::show() {
    Manager& manager = Manager::getInstance();
    const bool isPlan = m_list == List::Plan;
    // Filled before the grid is made, because look goes through these recipes for every icon.
    m_recipes = isPlan ? manager.getEnabledRecipes() : manager.getExcludedRecipes();
    CharacterGrid::Options options{
        .area = (isPlan ? rzlayout::auto_reinforce::AUTO_REINFORCE_LIST
                        : rzlayout::auto_reinforce::EXCLUDED_CHARACTER_LIST)
                    .getRect(),
        .fill = [this](RZCharacterIconSprite& icon) { look(icon); },
        .tap =
            [this](const CharacterGrid::Record& character) {
                if (!isBusy()) {
                    SoundManager::playTapSE();
                    CharacterVisit::toBeSpent().of(*character).open(*this);
                }
            },
        .hold =
            [this](const CharacterGrid::Record& character) {
                // Holding a new character removes its entry as new; the icons are refreshed so
                // that the mark goes too.
                if (character->isNew()) {
                    UserCharacterNewModel::deleteIfExist(character->userCharacterId);
                    m_grid->refreshIcons();
                }
            }};
    std::vector<CharacterGrid::Record> characters;
    for (size_t group = 0; group < m_recipes.size(); ++group) {
        Node* title = createTitle(group);
        // The title goes in front of the next character to be added. If the first group has a base
        // and three materials, its title is at 0 and that of the second group at 4.
        options.rows.push_back({.insertIndex = static_cast<unsigned>(characters.size()),
                                .node = title,
                                .marginTop = 8,
                                .marginBottom = 4,
                                .align = CharacterGrid::Row::LEFT});
        m_titles.push_back(title);
        // The handler knows its group by index only. This holds because m_recipes isn't changed
        // after show: a group that is switched off stays in its place.
        options.buttons.add(title->getChildByTag(TITLE_SWITCH), [this, group] { toggle(group); });
        const AutoReinforceGroup& members = m_recipes[group]->group;
        // The base comes first, right below the title, and the materials follow it.
        characters.push_back(members.base);
        characters.insert(characters.end(), members.materials.begin(), members.materials.end());
    }
    const bool isEmpty = characters.empty();
    // Without characters no grid is made. update checks for that, so the confirm button of an
    // empty plan stays disabled.
    if (!isEmpty) {
        m_grid = CharacterGrid::create(std::move(characters), std::move(options));
        getBaseLayer()->addChild(m_grid);
    }
    // The button and one of the frames must be there before showState, which writes to them.
    addOtherListButton();
    isPlan ? addPlanFrame() : addCountFrame();
    showState();
    scheduleUpdate();
    if (isEmpty) {
        // An empty list offers only the way back: from the plan to the choice of a character, from
        // the groups kept out to the plan.
        const auto back = [this, isPlan] {
            replaceScene(isPlan ? static_cast<RZSceneBase*>(new ReinforceBaseSelectScene())
                                : new AutoReinforceScene(List::Plan, true));
        };
        popups().show({.title = getTitle(),
                       .rows = {8, isPlan ? text::AUTO_REINFORCE_DESCRIPTION_NOT_EXIST
                                          : text::EXCLUDED_GROUP_DESCRIPTION_NOT_EXIST},
                       .buttons = {{rzresource::common::BACK_STR, back}}});
    }
}

void AutoReinforceScene::backButtonPressed() {
    SoundManager::playTapSE();
    replaceScene(new ReinforceBaseSelectScene());
}

// ---- groups -------------------------------------------------------------------------------------

Node* AutoReinforceScene::createTitle(size_t group) const {
    Sprite* bar = safeCreateForCCSprite("characterbox_omakase_ttl_bg.png");
    const float y = bar->getContentSize().height / 2 - 2;
    // The part of the title that bounces under the finger.
    Node* const area = Node::create();
    constexpr float kLeft = 84;
    // Counted from the left edge of the area, not of the bar: the centre of the check mark lies at
    // 100 on the bar, which is 16 inside an area that begins at 84.
    constexpr float kCheck = 100 - kLeft;
    area->setPosition({kLeft, 0});
    area->setContentSize({bar->getContentSize().width - 2 * kLeft, bar->getContentSize().height});
    // With the anchor in the middle the area bounces around its own centre; the call keeps it
    // where it was placed by its corner.
    UtilityForLayout::keepPositionAndChangeAnchorPoint(area, {0.5f, 0.5f});
    area->setTag(TITLE_SWITCH);
    bar->addChild(area);
    // Builds the two looks on top of each other, so that a later switch needs no new nodes.
    // showTitle at the end hides one of them.
    for (const auto& [tag, name] : {std::pair{TITLE_ON, "on"}, {TITLE_OFF, "off"}}) {
        Node* look = Node::create();
        look->setTag(tag);
        // The placeholder stays open for the two pictures of a look: for "on" it becomes
        // characterbox_omakase_ttl_check_on.png and then the same with txt.
        const std::string file = std::string("characterbox_omakase_ttl_%s_") + name + ".png";
        Sprite* check = safeCreateForCCSprite(formatText(file.c_str(), "check"));
        addChildAt(look, check, {kCheck, y});
        Sprite* words = safeCreateForCCSprite(formatText(file.c_str(), "txt"));
        const float left = kCheck + check->getContentSize().width / 2 + 12;
        addChildAt(look, words, {left, y}, {0, 0.5f});
        // Only a group that is on carries a number, counted from 1 in the order of the list.
        if (tag == TITLE_ON) {
            RZLabelAtlas* number = RZLabelAtlas::create(std::to_string(group + 1),
                                                        RZLabelAtlas::FONT_TYPE_OMAKASE_NUM);
            addChildAt(look, number, {left + words->getContentSize().width + 4, y}, {0, 0.5f});
        }
        area->addChild(look);
    }
    showTitle(*bar, isOn(*m_recipes[group], m_list));
    return bar;
}

void AutoReinforceScene::toggle(size_t group) {
    if (isBusy()) {
        return;
    }
    const Recipe& recipe = m_recipes[group];
    Manager& manager = Manager::getInstance();
    const bool isInPlan = isOn(*recipe, m_list);
    if (!manager.enableRecipe(recipe, !isInPlan)) {
        if (!isInPlan || !manager.isExcludedRecipeCountMax()) {
            popups().showNotice(rzresource::deck_edit_log::KEEP_FAILED);
        }
        return;
    }
    // Reached only if the manager has taken the recipe; after a refusal the function has returned
    // and the screen stays as it was. Title, icons and frame are refreshed together, since all
    // three depend on the recipes.
    SoundManager::playTapSE();
    showTitle(*m_titles[group], isOn(*recipe, m_list));
    m_grid->refreshIcons();
    showState();
}

// Called by the grid to fill an icon. It reads the recipes afresh, so it needs no record of its
// own about which characters are dark.
void AutoReinforceScene::look(RZCharacterIconSprite& icon) const {
    const CharacterDataLite& character = *icon.getCharacter();
    icon.lazyLoad(RZCharacterIconSprite::LAZYLOAD_SELECTION);
    icon.updateDisplayStyleBySortOrder(0);
    icon.setFavorite(character.isFavorite());
    icon.setMark(IconMark::New, character.isNew());
    for (const Recipe& recipe : m_recipes) {
        const AutoReinforceGroup& group = recipe->group;
        // Compared by id and not by pointer, so that two records of the same character count as
        // one.
        const bool isBase = group.base->userCharacterId == character.userCharacterId;
        if (isBase) {
            icon.setMark(IconMark::Growing);
        }
        // A group that is off has all its characters darkened, the base included. The mark of the
        // base doesn't depend on this and stays on.
        if (!isOn(*recipe, m_list) &&
            (isBase || std::ranges::any_of(group.materials, [&character](const auto& other) {
                 return other->userCharacterId == character.userCharacterId;
             }))) {
            icon.blackOutCantEvolution();
        }
    }
}

// ---- around the list ----------------------------------------------------------------------------

bool AutoReinforceScene::hasOtherList() const {
    // Tells whether a change of list would lead anywhere. From the plan at least one group must be
    // kept out; from there back, there must be a recipe or further groups of characters.
    const Manager& manager = Manager::getInstance();
    return m_list == List::Plan
               ? manager.getExcludedRecipeCount() > 0
               : manager.existsAutoReinforceRecipes() || manager.existsMoreCharacterGroups();
}

void AutoReinforceScene::addOtherListButton() {
    const bool isPlan = m_list == List::Plan;
    RZMenuItemSprite* button = m_otherList = RZMenuItemSprite::create(
        safeCreateForCCSprite(isPlan ? "characterbox_omakase_btn_change_off.png"
                                     : "characterbox_omakase_btn_change_on.png"));
    const engine::Size size = button->getContentSize();
    button->setPosition({320 - size.width / 2, 480 - size.height - 34});
    // The scene is replaced by a new one for the other list. The second argument says where it
    // comes from, so that start can do without the server.
    button->setCallback([this, isPlan] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            replaceScene(new AutoReinforceScene(isPlan ? List::KeptOut : List::Plan, true));
        }
    });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST), 1);
}

void AutoReinforceScene::addPlanFrame() {
    constexpr float kHeight = 78;
    Sprite* frame = safeCreateForCCSprite("character_select_btn_bg.png");
    const engine::Size size = frame->getContentSize();
    const float middle = size.height / 2;
    // The sign of side chooses the edge: negative is left, positive is right. Presses are ignored
    // while the scene is busy, before the sound is played.
    const auto addButton = [&](const std::string& words, float side,
                               const std::function<void()>& action) {
        RZCommonButton* button = RZCommonButton::createMediumButton(words);
        // The centre lies half a button and 4 more from the edge: with a width of 90 that is 49.
        const float inset = button->getContentSize().width / 2 + 4;
        button->setPosition({side > 0 ? size.width - inset : inset, middle});
        button->setCallback([this, action] {
            if (!isBusy()) {
                SoundManager::playTapSE();
                action();
            }
        });
        frame->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
        return button;
    };
    addButton(text::AUTO_REINFORCE_BUTTON_CANCEL, -1,
              [this] { replaceScene(new ReinforceBaseSelectScene()); });
    // The scene with the results is created only after every question has been answered with yes;
    // until then the plan stays open behind the popups.
    m_confirm = addButton(text::AUTO_REINFORCE_BUTTON_CONFIRM, 1, [this] {
        AutoReinforceQuestions::confirm(*this,
                                        [this] { replaceScene(new AutoReinforceResultScene()); });
    });
    const auto addLabel = [&](const std::string& words, const Point& place, float anchor) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_10);
        addChildAt(frame, label, place, {anchor, 0.5f});
        return label;
    };
    addLabel(rzresource::reinforce_material_select::NEEDED_MONY, {92, middle}, 0);
    // Anchored at its right end, so that a longer sum grows to the left and keeps clear of the
    // confirm button. showState fills it in.
    m_figure = addLabel("", {size.width - 92, middle}, 1);
    addChildAt(getBaseLayer(), frame, {UtilityForKorvel::getGameWindowCenter().x, kHeight});
}

void AutoReinforceScene::addCountFrame() {
    Sprite* frame = safeCreateForCCSprite("characterbox_omakase_frame_exclusion.png");
    const engine::Size size = frame->getContentSize();
    const auto addLabel = [&](const std::string& words, float x, float anchor) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_10);
        addChildAt(frame, label, {x, size.height / 2}, {anchor, 0.5f});
        return label;
    };
    addLabel(text::EXCLUDED_GROUP_COUNT_TITLE, 8, 0);
    // The same member as in the plan's frame. Only one of the two frames is built per scene, and
    // showState writes what fits the list.
    m_figure = addLabel("", size.width - 8, 1);
    addChildAt(getBaseLayer(), frame, {316, 72}, {1, 0.5f});
}

// To be called after each change of the recipes and once the last row has been seen, as nothing
// here updates by itself.
void AutoReinforceScene::showState() {
    const Manager& manager = Manager::getInstance();
    const bool hasOther = hasOtherList();
    // The button is darkened as well as disabled, so the player can see that the other list is
    // empty.
    const uint8_t brightness = hasOther ? 255 : 127;
    m_otherList->setEnabled(hasOther);
    m_otherList->setColor({brightness, brightness, brightness});
    // Must return here: the confirm button belongs to the frame of the plan and doesn't exist in
    // this list.
    if (m_list == List::KeptOut) {
        m_figure->setString(std::to_string(manager.getExcludedRecipeCount()) + "/" +
                            std::to_string(Manager::EXCLUDED_MAX));
        return;
    }
    const int64_t cost = manager.getTotalCost();
    // Coins that match the cost exactly are enough. A sum that is too high only turns red and
    // doesn't lock the button; what can really be paid for is settled when the player confirms.
    const bool isTooDear = UserDataManager::getInstance().createUserData().getCoin() < cost;
    m_figure->setString(std::to_string(cost));
    m_figure->setColor(isTooDear ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_NORMAL);
    m_confirm->setEnabled(m_isSeen && manager.existsAutoReinforceRecipes());
}

// The plan can only be confirmed once its last row has been on the screen.
void AutoReinforceScene::update(float) {
    constexpr float kFoot = 0.05f;
    // A grid that fits needs no scrolling and counts as seen at once. Otherwise a small remainder
    // is allowed, so that scrolling needn't stop exactly at the end. Once set, the flag stays, and
    // scrolling back up doesn't lock the button again.
    if (!m_isSeen && m_grid && (m_grid->fits() || m_grid->getHeight() < kFoot)) {
        m_isSeen = true;
        showState();
    }
}
