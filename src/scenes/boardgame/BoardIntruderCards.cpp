/*
 * Builds the cards that tell of a boss: its arrival, the question whether to fight or flee, and
 * the victory over it. Each function fills a Card with pictures, names and buttons and returns its
 * node, which the caller has to put on the screen. When no character is found for the boss, the
 * parts that need one are left out and the card still appears. The buttons play the tap sound and
 * run the actions that the caller passed in.
 */
#include "scenes/boardgame/BoardIntruderCards.h"

#include "data/character/CharacterDataLite.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardBossParts.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/mapgame_map_scene.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/mapgame_map_scene.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using engine::Node;
using engine::Point;
using rzlayout::Layout;
using namespace rzlayout::mapgame_map_scene;
using namespace rzresource::mapgame_map_scene;

namespace {

constexpr Point kCardMiddle = UtilityForKorvel::getGameWindowCenter();

// Its children have their places on the screen.
struct Card {
    Card() {
        // The node stands in the middle of the screen and its content is moved back by the same
        // amount, so the two cancel out. If the middle were (160, 240), a child at (160, 135)
        // would lie 105 below the node and still at 135 on the screen. Scaling the node thus works
        // from the middle of the card, not from a corner of the screen.
        node->setPosition(kCardMiddle);
        content->setPosition({-kCardMiddle.x, -kCardMiddle.y});
        node->addChild(content);
    }
    void add(Node* child, const Point& position, int depth) const {
        // A null child is left out, so a film or picture that couldn't be made can be passed in
        // unchecked.
        if (child) {
            child->setPosition(position);
            content->addChild(child, depth);
        }
    }
    void addPicture(const Layout& layout, int depth) const {
        add(UtilityForLayout::safeCreateForCCSprite(layout.getFilename()), layout.getCenterPoint(),
            depth);
    }
    void addButton(RZMenuItemSprite* item, const Point& position, int priority,
                   const std::function<void()>& action) const {
        item->setPosition(position);
        // The action is captured by copy, because the button outlives both the Card and the
        // reference passed in here. Depth 10 below keeps buttons over the other parts, which lie
        // between 0 and 6.
        item->setCallback([action] {
            SoundManager::playTapSE();
            action();
        });
        content->addChild(UtilityForLayout::packageCommonButton(item, priority), 10);
    }
    void addName(const std::string& name, const Layout& layout) const {
        RZSlideText* const line = RZSlideText::create(name, layout);
        line->setAnchorPoint({0.5f, 0.5f});
        line->startInnerScheduler();
        // Only the height comes from the layout; the line is centred on the middle of the screen,
        // which needs the anchor set above.
        add(line, {kCardMiddle.x, layout.getCenterPoint().y}, 6);
    }

    // Both nodes are made before the constructor's body runs, which places them. The struct itself
    // ends with the function that fills it; the node holds the content and goes on without it.
    Node* const node = Node::create();
    Node* const content = Node::create();
};

void addFilm(const Card& card, const char* file, const BoardBoss& boss,
             const CharacterDataLite* character) {
    // Without a character the list stays empty and the film plays with the pictures it has.
    // Otherwise the boss and its attribute icon take the place of two of them.
    RZSSTextureChangeData pictures;
    if (character) {
        pictures = {
            {"boss_intruder_chara_00.png",
             UtilityForCharacter::getCharacterEntireFilename(static_cast<int>(boss.characterId))},
            {"filter_attribute_dummy.png", BoardBossParts::getAttributeIcon(boss, character)}};
    }
    // The film is the background of the card, hence depth 0 under the names and buttons.
    card.add(RZSSPlayer::create(file, 1, pictures), kCardMiddle, 0);
}

}  // namespace

Node* BoardIntruderCards::createArrival(const BoardBoss& boss, const Action& ok) {
    const Card card;
    const auto character = BoardBossParts::findCharacter(boss);
    addFilm(card, "boss_intruder_bg_anim.ssd", boss, character.get());
    // A character without a second name has its one line at a place of its own; otherwise name and
    // second name each have theirs.
    if (character && character->subName.empty()) {
        card.addName(character->name, INTRUSION_BEGIN_POPUP_NON_SUBNAME_CHARACTER_NAME_LABEL);
    } else if (character) {
        card.addName(character->name, INTRUSION_BEGIN_POPUP_CHARACTER_NAME_LABEL);
        card.addName(character->subName, INTRUSION_BEGIN_POPUP_CHARACTER_SUBNAME_LABEL);
    }
    card.addButton(RZCommonButton::createMediumButton(rzresource::common::OK_STR),
                   INTRUSION_BEGIN_POPUP_YES_BUTTON_LABEL.getPoint(), TouchPriority::POPUP, ok);
    return card.node;
}

Node* BoardIntruderCards::createQuestion(const BoardBoss& boss, const Question& question) {
    // The buttons stand 50 to either side of the middle, fighting on the left and fleeing on the
    // right.
    constexpr Point kFight{kCardMiddle.x - 50, 135};
    constexpr Point kFlee{kCardMiddle.x + 50, 135};
    const Card card;
    const auto character = BoardBossParts::findCharacter(boss);
    addFilm(card, "boss_intruder_fight_bg_anim.ssd", boss, character.get());
    // The lap goes into the content, not the node, because its place is given in screen
    // coordinates like those of the other parts.
    BoardBossParts::addLap(card.content, INTRUSION_BOSS_POPUP_BONUS_FRAME.getCenterPoint(),
                           question.lapLevel);
    if (character) {
        card.addName(character->name, INTRUSION_BOSS_POPUP_CHARACTER_NAME_LABEL);
    }
    card.add(UtilityForLayout::safeCreateForCCSprite(
                 INTRUSION_BOSS_POPUP_TRESURE_POINT_ICON.getFilename()),
             INTRUSION_BOSS_POPUP_TRESURE_POINT_ICON.getCenterPoint(), 4);
    // The points are put into the text by format, so the placeholder in the resource has to suit
    // the type of question.points.
    RZSlideText* const points = RZSlideText::create(
        formatText(rzresource::mapgame_map_scene::BATTLE_CONFIRM_POPUP_TRESURE_POINT_LABEL.get(),
                   question.points),
        INTRUSION_BOSS_POPUP_TRESURE_POINT_LABEL);
    card.add(points, INTRUSION_BOSS_POPUP_TRESURE_POINT_LABEL.getPoint(), 4);
    // The caller chooses the touch priority of this card's buttons, while the other two cards use
    // that of a popup.
    card.addButton(RZCommonButton::createMediumButton(INTRUSION_BATTLE_POPUP_GIVEUP_BUTTON), kFlee,
                   question.priority, question.flee);
    card.addButton(RZCommonButton::createMediumButton(INTRUSION_BATTLE_POPUP_BATTLE_BUTTON), kFight,
                   question.priority, question.fight);
    card.addButton(RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(
                       INTRUSION_BOSS_POPUP_INFO_BUTTON.getFilename())),
                   INTRUSION_BOSS_POPUP_INFO_BUTTON.getPoint(), question.priority,
                   question.showQuest);
    return card.node;
}

Node* BoardIntruderCards::createVictory(const BoardBoss& boss, int lapLevel, double factor,
                                        const Action& ok) {
    constexpr float kTextWidth = 264;
    const Card card;
    const auto character = BoardBossParts::findCharacter(boss);
    // The depths decide what covers what, not the order of the calls: background 0, back of the
    // frame 1, character 2, frame 3, attribute icon 4, mask picture 5. The character thus shows
    // between the back and the front of its frame.
    card.addPicture(INTRUSION_CLEAR_POPUP_BG, 0);
    BoardBossParts::addLap(card.content, INTRUSION_CLEAR_POPUP_BONUS_FRAME.getCenterPoint(),
                           lapLevel);
    card.addPicture(INTRUSION_CLEAR_POPUP_CHARACTER_FRAME_BG, 1);
    // Without a character the frame stays empty, while the text and the button still come.
    if (character) {
        card.add(CCMask::createFromMiddle(BATTLE_CONFIRM_POPUP_CHARACTER_MASK.getFilename(),
                                          UtilityForCharacter::getCroppingCharacterEntireFilename(
                                              static_cast<int>(boss.characterId)),
                                          {-30, 0}),
                 INTRUSION_CLEAR_POPUP_CHARACTER.getCenterPoint(), 2);
        card.add(UtilityForLayout::safeCreateForCCSprite(
                     BoardBossParts::getAttributeIcon(boss, character.get())),
                 INTRUSION_CLEAR_POPUP_ATTRIBUTE_ICON.getCenterPoint(), 4);
    }
    card.addPicture(INTRUSION_CLEAR_POPUP_CHARACTER_FRAME, 3);
    card.addPicture(INTRUSION_CLEAR_POPUP_CHARACTER_MASK, 5);
    const Layout& frame = INTRUSION_CLEAR_POPUP_DESCRIPTION_TEXT_AREA;
    card.add(UtilityForLayout::safeCreateForCCSprite(frame.getFilename()), frame.getPoint(), 3);
    // The factor goes into the text as a double, which its placeholder has to expect. The width is
    // fixed and the height follows from the text.
    RZTextArea* const text = RZTextArea::createTextAreaAutoResizeHeight(
        formatText(INTRUSION_CLEAR_POPUP_DESCRIPTION.get(), factor), kTextWidth,
        {.pattern = RZTextArea::FONT_PATTERN_10, .alignment = RZTextArea::FONT_ALIGNMENT_CENTER});
    // Centred on the same point as the frame's picture, so the text grows evenly up and down when
    // it takes more lines.
    text->setAnchorPoint({0.5f, 0.5f});
    card.add(text, frame.getPoint(), 5);
    card.addButton(RZCommonButton::createMediumButton(rzresource::common::OK_STR),
                   INTRUSION_CLEAR_POPUP_YES_BUTTON_LABEL.getPoint(), TouchPriority::POPUP, ok);
    return card.node;
}
