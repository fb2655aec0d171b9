/*
 * Builds the card on which a boss waits, wholly from the given Content. init() puts a window node
 * in the middle of the screen, and three methods then hang the boss, the texts and the buttons on
 * it, so their positions are offsets from the centre and their depths decide what covers what. The
 * card makes no decision and doesn't take itself away: a tap plays a sound and runs the action it
 * was given, and removing the card is up to its owner.
 */
#include "scenes/boardgame/BoardOffer.h"

#include "data/character/CharacterDataLite.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardBossParts.h"
#include "sound/SoundManager.h"
#include "text/mapgame_map_scene.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/mapgame_map_scene.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using engine::Point;
using engine::Sprite;
namespace place = rzlayout::mapgame_map_scene;

namespace {

constexpr int kPriority = TouchPriority::LIST - 1;

void add(engine::Node* parent, const std::string& file, const Point& position, int depth,
         float scale = 1) {
    Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(file);
    sprite->setPosition(position);
    sprite->setScale(scale);
    parent->addChild(sprite, depth);
}

}  // namespace

BoardOffer* BoardOffer::create(const Content& content) {
    return engine::make<BoardOffer>(content);
}

bool BoardOffer::init(const Content& content) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    setTouchPriority(kPriority);
    addBlackLayer();
    // Everything stands around the window's middle.
    m_window = engine::Node::create();
    m_window->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(m_window, 1);
    // At position {} this is the middle of the window, the origin for all the parts that follow.
    add(m_window, "mapgame_dialog_boss_window.png", {}, 0);
    addBoss(content);
    addTexts(content);
    addButtons(content);
    // Comes last, so the finished window grows as one. Since the parts lie around the node's
    // origin, it grows out of the middle.
    UIAnimation::scaleIn(m_window);
    return true;
}

void BoardOffer::addBoss(const Content& content) {
    const int64_t id = content.boss.characterId;
    // Empty for a boss whom the master data doesn't know. The frame, the glow and the texts are
    // drawn all the same.
    const auto character = BoardBossParts::findCharacter(content.boss);
    constexpr Point kPicture{0, -8};
    Sprite* const glow = UtilityForLayout::safeCreateForCCSprite("boss_choice_btn_effect_1.png");
    glow->setPosition(kPicture);
    // Above the picture at 2 and its frame at 4, but under the figure at 7.
    m_window->addChild(glow, 6);
    UIAnimation::flashForever(glow, 64);
    add(m_window, place::CONTINUOUS_BATTLE_POPUP_LAST_BOSS_FRAME_BG.getFilename(), kPicture, 1);
    // A boss who is newer than the master data has neither name nor picture.
    if (character) {
        constexpr Point kInMask{145, 52};
        // The id is padded to four digits, so 57 asks for character_0057_r.png. Picture and figure
        // are each checked, so when one can't be created the card goes without it.
        if (CCMask* const masked = CCMask::createFromCorner(
                "boss_choice_btn_mask_1.png", formatText("character_%04lld_r.png", id), kInMask)) {
            masked->setPosition(kPicture);
            m_window->addChild(masked, 2);
        }
        if (RZSSPlayer* const figure =
                RZSSPlayer::create(formatText("motion_%04lld_wait.ssd", id), 0)) {
            figure->setScale(0.8f);
            figure->setPosition({90, -40});
            m_window->addChild(figure, 7);
        }
    }
    add(m_window, "boss_choice_btn_flame_1.png", kPicture, 4);
    // The lookup also runs for an unknown boss, with null for the character. An empty name means
    // that there is no icon to draw.
    if (const std::string icon = BoardBossParts::getAttributeIcon(content.boss, character.get());
        !icon.empty()) {
        add(m_window, icon, {-112.5f, 29.5f}, 5, 0.5f);
    }
    BoardBossParts::addLap(m_window, {-64.5f, 54}, content.lapLevel);
}

void BoardOffer::addTexts(const Content& content) {
    using namespace rzresource::mapgame_map_scene;
    // With no points to win, both the icon and the text are left out.
    if (content.points > 0) {
        constexpr Point kPoints{-105, -41.5f};
        add(m_window, "treasurepoint_icon_s.png", kPoints, 5);
        RZSlideText* const points = RZSlideText::create(
            formatText(BATTLE_CONFIRM_POPUP_TRESURE_POINT_LABEL.get(), content.points),
            {.width = 150, .height = 16, .pattern = FontCodes::FONT_PATTERN_12});
        points->setAnchorPoint({0, 0.5f});
        // Starts beside the icon's middle: (-105, -41.5) becomes (-95, -40).
        points->setPosition(kPoints + Point{10, 1.5f});
        points->startInnerScheduler();
        m_window->addChild(points, 5);
    }
    // At depth 9 the frame covers the lower part of the figure at 7, so the message at 10 stays
    // readable.
    add(m_window, place::CONTINUOUS_BATTLE_POPUP_MESSAGE_FRAME.getFilename(), {0, -66.5f}, 9);
    RZTextArea* const message = RZTextArea::createTextAreaAutoResizeHeight(
        content.message, 220,
        {.pattern = RZTextArea::FONT_PATTERN_12, .alignment = RZTextArea::FONT_ALIGNMENT_CENTER});
    // The height follows the text at a width of 220. With the anchor in the middle, a longer
    // message grows evenly upwards and downwards.
    message->setAnchorPoint({0.5f, 0.5f});
    message->setPosition({10, -62});
    m_window->addChild(message, 10);
}

void BoardOffer::addButtons(const Content& content) {
    constexpr float kSpread = 100;
    // The callback keeps its own copy of the action, because the Content may be gone when the
    // button is tapped.
    const auto put = [this](RZMenuItemSprite* item, const Point& position,
                            const std::function<void()>& action) {
        item->setPosition(position);
        item->setCallback([action] {
            SoundManager::playTapSE();
            action();
        });
        m_window->addChild(UtilityForLayout::packageCommonButton(item, kPriority), 10);
    };
    // Made a float before 1 is taken away, since an unsigned 0 would wrap round.
    const auto count = static_cast<float>(content.buttons.size());
    // Centres the row on the window: one button stands at 0, two at -50 and 50, three at -100, 0
    // and 100.
    float x = -kSpread * (count - 1) / 2;
    for (const Button& button : content.buttons) {
        put(RZCommonButton::createMediumButton(button.text), {x, -104}, button.action);
        x += kSpread;
    }
    const auto picture = [](const rzlayout::Layout& layout) {
        return RZMenuItemSprite::create(
            UtilityForLayout::safeCreateForCCSprite(layout.getFilename()));
    };
    // An empty function counts as false, so a caller leaves this button out by not setting
    // showHelp; showQuest works the same way.
    if (content.showHelp) {
        put(picture(place::CONTINUOUS_BATTLE_POPUP_HELP_BUTTON), {105, 75}, content.showHelp);
    }
    if (content.showQuest) {
        put(picture(place::CONTINUOUS_BATTLE_POPUP_INFO_BUTTON), {-115, -62}, content.showQuest);
    }
}
