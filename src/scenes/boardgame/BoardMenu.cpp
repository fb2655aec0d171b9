/*
 * Builds the pause menu over the board and turns the player's choice into one of the three
 * callbacks in Ways. init() stores the screen, the ways and the lap before it builds anything,
 * because the add methods and their buttons use them. Options and help leave the menu open, while
 * suspending and quitting ask in a popup first. Each way out ends in close(), which takes the menu
 * off the screen and then runs the callback.
 */
#include "scenes/boardgame/BoardMenu.h"

#include "data/boardgame/BoardGame.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "db/models/master/boardgame/MstMapGamePointBonusModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardHelp.h"
#include "sound/SoundManager.h"
#include "text/mapgame_areaselect.h"
#include "text/mapgame_map_scene.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mapgame_map_scene.h"
#include "ui/options/OptionsPopup.h"
#include "ui/popup/Popup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/RewardContent.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using namespace rzresource::mapgame_map_scene;

namespace {

constexpr int kMenuPriority = ScreenPopups::BUTTON_PRIORITY;
constexpr float kCentre = UtilityForKorvel::getGameWindowCenter().x;
// From here on giving up costs a lap.
constexpr int kLapToLose = 2;

void addName(Node* parent, const std::string& text, float y) {
    RZSlideText* const name = RZSlideText::create(
        text, {.width = 280, .height = 16, .pattern = FontCodes::FONT_PATTERN_16_B});
    name->setAnchorPoint({0.5f, 0.5f});
    name->setPosition({kCentre, y});
    name->startInnerScheduler();
    parent->addChild(name);
}

}  // namespace

void BoardMenu::open(RZNormalScene& screen, const BoardGame& game, const Ways& ways) {
    // Among the popups, so that its own questions lie above it.
    screen.popups().add(engine::make<BoardMenu>(screen, game, ways));
}

// The game is read only while this runs and no reference to it is kept. The lap is copied because
// the questions asked later depend on it.
bool BoardMenu::init(RZNormalScene& screen, const BoardGame& game, const Ways& ways) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_ways = ways;
    m_lapLevel = game.play().lapLevel;
    setTouchPriority(kMenuPriority);
    addBlackLayer();
    addTitle();
    // Has to exist before addArea(), addNextGoal() and addButtons(), which hang their parts on it.
    // It slides in as one piece once they are done; the title is kept apart because it comes from
    // the left by itself.
    addChild(m_content = Node::create());
    addArea(game);
    addNextGoal();
    addButtons();
    UIAnimation::slidIn(m_content);
    return true;
}

void BoardMenu::addTitle() {
    Node* const title = Node::create();
    addChild(title);
    title->addChild(UtilityForScene::createTitleAndBackButtonMenu(
        MENU_TITLE, [this] { close(m_ways.closed); }, UtilityForScene::title::BLUE, kMenuPriority));
    RZMenuItemSprite* const help =
        RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite("mapmenu_help_btn.png"));
    help->setPosition({285, 412});
    // Nothing needs to happen when the help closes, since the menu is still there beneath it.
    help->setCallback([this] { BoardHelp::show(*m_screen, [] {}); });
    title->addChild(UtilityForLayout::packageCommonButton(help, kMenuPriority));
    UIAnimation::slidIn(title, UIAnimation::kLocationLeft);
}

void BoardMenu::addArea(const BoardGame& game) {
    constexpr Point kFrame{kCentre, 245};
    addPicture(*m_content, "mapmenu_flame.png", kFrame, 0);
    const auto& area = game.area();
    // Without an area the frame stays empty, but the menu is still built to the end, so that the
    // player can leave.
    if (!area) {
        return;
    }
    addName(m_content, area->row.name, 376);
    addName(m_content, area->row.subName, 355);
    // At lap level 0 there is no bonus sign.
    if (m_lapLevel > 0) {
        Sprite* const bonus = addPicture(*m_content, "boss_choice_bonus_area.png", {255, 335}, 0);
        RZLabelAtlas* const lap =
            RZLabelAtlas::create(std::to_string(m_lapLevel), RZLabelAtlas::FONT_TYPE_MAPGAME_B_18);
        // Anchored at its right end, so a number with more digits grows to the left and stays
        // inside the picture. On a picture of 80 by 30 the end stands at (63, 14).
        lap->setAnchorPoint({1, 0.5f});
        lap->setPosition(
            {bonus->getContentSize().width - 17, bonus->getContentSize().height / 2 - 1});
        bonus->addChild(lap);
    }
    addPicture(*m_content, "mapmenu_flame_bosslist.png", {kCentre, 318}, 0);
    constexpr float kScale = 0.8f;
    float x = 61;
    for (const BoardBoss& boss : area->bosses) {
        RZCharacterIconSprite* const icon = UtilityForCharacter::createNormalCharacterIconSprite(
            static_cast<int>(boss.characterId));
        icon->setScale(kScale);
        icon->setPosition({x, 272});
        m_content->addChild(icon);
        if (boss.isLast) {
            // The sign sits on the upper edge of the scaled icon: at a height of 80 that is 272 +
            // 80 * 0.8 / 2 = 304.
            addPicture(*m_content, "mapmenu_boss.png",
                       {x, 272 + icon->getContentSize().height * kScale / 2}, 0);
        }
        // getContentSize() doesn't include the scale. An icon 76 wide moves x by 70 but is drawn
        // about 61 wide, which leaves a gap of about 9.
        x += icon->getContentSize().width - 6;
    }
}

void BoardMenu::addNextGoal() {
    using namespace rzresource::mapgame_areaselect;
    namespace place = rzlayout::mapgame_map_scene;
    addPicture(*m_content, "common_wmpc_line.png", {kCentre, 235}, 0);
    addPicture(*m_content, "mapmenu_flame_personalreward.png", {kCentre, 222}, 0);
    const auto& event = MapGameEventDataManager::getInstance();
    // A negative next goal means that none is left; the complete icon and text are shown then.
    const bool isDone = event.getNextGoal() < 0;
    std::string icon = "mapbattle_item_icon_complete.png";
    if (!isDone) {
        // When the goal has no bonus row the icon's name stays empty and the picture is left out,
        // while the texts below still appear.
        const auto gift =
            MstMapGamePointBonusModel::createTotalPointMainBonusModel(event.getNextGoal());
        icon = gift ? RewardContent{.type = gift->contentType,
                                    .id = gift->contentId,
                                    .image = gift->displayImage}
                          .getIconFilename()
                    : "";
    }
    if (!icon.empty()) {
        addPicture(*m_content, icon, {85, 185}, 0)->setScale(0.8f);
    }
    // Returns the label so that the caller can change it: the heading is centred on its point
    // instead of starting there, and the points are fitted to a width of 120.
    const auto addText = [this](const std::string& text, const rzlayout::Layout& layout) {
        RZLabelTTF* const label = RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_16);
        label->setAnchorPoint({0, 0.5f});
        label->setPosition(layout.getPoint());
        m_content->addChild(label);
        return label;
    };
    addText(REWARD_NEXT, place::NEXT_REWARD_LABEL)->setAnchorPoint({0.5f, 0.5f});
    addText(isDone ? REWARD_COMPLETE.get()
                   : formatText(REWARD_NEXT_POINT.get(), event.getMissingForGoal()),
            place::NEXT_POINT_LABEL)
        ->scaleToFitWidth(120);
}

void BoardMenu::addButtons() {
    struct Entry {
        const rzresource::StringResource& text;
        // The action also serves as the entry's identity: the loop compares it to find the button
        // that is coloured red.
        void (BoardMenu::*action)();
    };
    const Entry entries[] = {{MENU_BUTTON_TITLE_OPTION, &BoardMenu::showOptions},
                             {MENU_BUTTON_TITLE_SUSPEND, &BoardMenu::askToSuspend},
                             {MENU_BUTTON_TITLE_RETIRE, &BoardMenu::askToQuit}};
    // The buttons stand at 128, 85 and 42, and the order numbers 2, 3 and 4 let them slide in one
    // after the other.
    float y = 128;
    int order = 2;
    for (const Entry& entry : entries) {
        RZMenuItemSprite* const button = UtilityForLayout::createRZMenuItemLabelSpriteFromRZLayout(
            rzlayout::mapgame_map_scene::MENU_RETIRE, entry.text);
        button->setPosition({kCentre, y});
        // The action is copied into the callback, because the table is gone by the time the button
        // is tapped.
        button->setCallback([this, action = entry.action] {
            SoundManager::playTapSE();
            (this->*action)();
        });
        if (entry.action == &BoardMenu::askToQuit) {
            // Relies on the label being the last child of the button; the cast isn't checked.
            static_cast<RZLabelTTF*>(button->getChildren().back().get())
                ->setColor(FontCodes::FONT_COLOR_RED);
        }
        Node* const menu = UtilityForLayout::packageCommonButton(button, kMenuPriority);
        m_content->addChild(menu);
        UIAnimation::slidingInOrder(menu, order++);
        y -= 43;
    }
}

void BoardMenu::showOptions() {
    ::showOptions(*m_screen, {});
}

// Levels 0 and 1 get the first warning, level 2 and above the second. Only yes carries an action,
// so after a no the menu is still open.
void BoardMenu::askToSuspend() {
    m_screen->popups().show(
        {.title = MENU_SUSPEND_POPUP_TITLE,
         .rows = {lines({MENU_SUSPEND_POPUP_MES, m_lapLevel < kLapToLose
                                                     ? MENU_SUSPEND_POPUP_ATTENTION_A
                                                     : MENU_SUSPEND_POPUP_ATTENTION_B})},
         .buttons = {Popup::yes([this] { close(m_ways.suspend); }), Popup::no()}});
}

// Chooses its warning by the same limit as askToSuspend(), but the text can be scrolled and the
// question stands in a row of its own.
void BoardMenu::askToQuit() {
    m_screen->popups().show(
        {.title = MENU_RETIRE_POPUP_TITLE,
         .rows = {PopupRow::scrolled(m_lapLevel < kLapToLose ? MENU_RETIRE_POPUP_ATTENTION_LOW
                                                             : MENU_RETIRE_POPUP_ATTENTION_HIGH),
                  MENU_RETIRE_POPUP_ASK},
         .buttons = {Popup::yes([this] { close(m_ways.quit); }), Popup::no()}});
}

void BoardMenu::keyBackClicked() {
    // Marks the key press as dealt with before the menu closes.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    close(m_ways.closed);
}

void BoardMenu::close(const std::function<void()>& way) {
    // Callers pass a member of m_ways, which goes when removeFromParent() destroys the menu. The
    // copy keeps the callback alive until it has run, and after the removal no member may be
    // touched.
    const std::function<void()> next = way;
    SoundManager::playTapSE();
    removeFromParent();
    next();
}
