/*
 * Puts together one node that shows a whole draw: the grounds, an icon for each character and, if
 * the draw gave any, a board with coins. GashaResult::create adds the parts from back to front and
 * places the icons by their index, while createIcon layers the marks of a single character around
 * a button. Nothing here keeps the draw; a long touch hands the character to the caller's
 * function.
 */
#include "scenes/gacha/GashaResult.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/gacha/GashaPosters.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/bar.h"
#include "ui/layout/gasha_confirm.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForGashaCoin.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Sprite;
namespace place = rzlayout::bar;

namespace {

constexpr float kScale = 0.9f;

// Two rows of five; those that come besides have a place of their own.
engine::Point placeOf(size_t index) {
    // Index 7 is column 2 of row 1, so it lies 112 to the right of the first icon and 69 below it.
    // From index 10 on the place is that of the second ground.
    constexpr float kColumn = 56;
    constexpr float kRow = 69;
    constexpr size_t kInRow = 5;
    if (index >= 2 * kInRow) {
        return place::GASHA_RESULT_BG_2.getPoint();
    }
    return place::GASHA_RESULT_ICON_1.getPoint() +
           engine::Point{kColumn * static_cast<float>(index % kInRow),
                         -kRow * static_cast<float>(index / kInRow)};
}

Node* createIcon(const Drawn::One& one, const GashaResult::Touched& touched) {
    // The holder is what gets moved, so the parts keep their places relative to each other. The
    // glow lies at depth 0, the button at 1, the logo at 2 and the mark of a new character at 3.
    Node* holder = Node::create();
    const CharacterDataDetail& character = *one.character;
    auto* icon = RZCharacterIconSprite::createAsChosen(character);
    icon->addEffectPencilIcon();
    auto* item = RZMenuItemSprite::create(icon);
    item->setScale(kScale);
    // The function and the pointer to the character are copied, because the touch comes long after
    // the references passed to createIcon have ended.
    item->setLongTapTarget([touched, record = one.character] { touched(*record); });
    holder->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST - 1), 1);
    if (character.isChoVantraCharacter()) {
        // The glow may be missing, and the icon is then shown without it.
        if (RZSSPlayer* glow =
                RZSSPlayer::create(place::GASHA_RESULT_ZANDOR_EFFECT.getFilename(), 0)) {
            holder->addChild(glow, 0);
        }
        Sprite* logo =
            UtilityForLayout::safeCreateForCCSprite(place::GASHA_RESULT_ZANDOR_LOGO.getFilename());
        logo->setScale(kScale);
        logo->setPosition(place::GASHA_RESULT_ZANDOR_LOGO.getPoint());
        holder->addChild(logo, 2);
    }
    if (one.isNew) {
        Sprite* mark = UtilityForLayout::safeCreateForCCSprite(
            place::FASHA_RESULT_NEW_CHARACTER_ICON.getFilename());
        mark->setScale(0.8f);
        mark->setPosition(place::FASHA_RESULT_NEW_CHARACTER_ICON.getPoint());
        holder->addChild(mark, 3);
    }
    return holder;
}

Node* createCoins(const Drawn& drawn) {
    namespace coins = rzlayout::gasha_confirm;
    constexpr engine::Point kCoin{12, 12};
    Sprite* board = UtilityForLayout::safeCreateForCCSprite("gasha_coin_result_board.png");
    // With the anchor in its corner the board is placed by that corner and not by its centre.
    board->setAnchorPoint({0, 0});
    board->setPosition(coins::COIN_BASE_RESULT.getPoint());
    if (Sprite* icon = UtilityForGashaCoin::createGashaCoinIcon(drawn.coinType)) {
        icon->setPosition(kCoin);
        board->addChild(icon);
    }
    auto* label = RZLabelAtlas::create(formatText("*%d", drawn.getCoins()),
                                       RZLabelAtlas::FONT_TYPE_NUMBER_20);
    label->setAlignment(coins::COIN_TEXT.getRect(), FontCodes::FONT_ALIGNMENT_LEFT);
    board->addChild(label);
    return board;
}

}  // namespace

Node* GashaResult::create(const Drawn& drawn, const Touched& touched) {
    Node* result = Node::create();
    if (RZSSPlayer* wall = GashaPosters::createBrokenWall()) {
        result->addChild(wall);
    }
    for (const rzlayout::Layout* ground : {&place::GASHA_RESULT_BG_1, &place::GASHA_RESULT_BG_2}) {
        result->addChild(UtilityForLayout::createSpriteFromRZLayout(*ground));
    }
    for (size_t i = 0; i < drawn.characters.size(); ++i) {
        Node* icon = createIcon(drawn.characters[i], touched);
        icon->setPosition(placeOf(i));
        result->addChild(icon);
    }
    // A draw without coins gets no board, rather than one that says 0.
    if (drawn.getCoins() > 0) {
        result->addChild(createCoins(drawn));
    }
    return result;
}
