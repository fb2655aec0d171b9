/*
 * Builds the board with the player's points, rank and grade and passes each press of its buttons
 * to one callback, together with the button's kind. init puts it together once; updateFigures and
 * updateGrade can run again later, and each throws away its own node and builds a new one from
 * ArenaPlayer. A locked board has disabled buttons, no grade and covers on top.
 */
#include "scenes/arena/PlayerBoard.h"

#include <algorithm>
#include <utility>

#include "data/arena/ArenaPlayer.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "text/zurovez_eraro_top.h"
#include "ui/arena/GradeEmblem.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Node;
using UtilityForKorvel::integerToZenkakuString;

namespace layout = rzlayout::zurovez_eraro_top;
namespace text = rzresource::zurovez_eraro_top;

namespace {

// A text that ends at its place.
Node* createFigure(const std::string& words, const rzlayout::Layout& place) {
    RZLabelTTF* const label = RZLabelTTF::createNormalFont(words, place.getFontPattern());
    label->setAnchorPoint({1, 0});
    label->setPosition(place.getPoint());
    return label;
}

std::string withDigits(const rzresource::StringResource& words, int number) {
    return formatText(words.get(), integerToZenkakuString(number));
}

}  // namespace

PlayerBoard* PlayerBoard::create(bool isLocked, Press press) {
    return engine::make<PlayerBoard>(isLocked, std::move(press));
}

bool PlayerBoard::init(bool isLocked, Press press) {
    // If the picture is missing, the board falls back to an empty sprite and still carries its
    // texts and buttons. init fails only if that fails too.
    if (!initWithFile(layout::PIRATES_INFO_BG.getFilename()) && !Sprite::init()) {
        return false;
    }
    setPosition(layout::PIRATES_INFO_BG.getCenterPoint());
    m_press = std::move(press);
    // Must be set before the buttons and the grade are built, as addButton and updateGrade read
    // it.
    m_isLocked = isLocked;
    updateFigures();
    addButton(layout::RULE_BUTTON, Button::Rule);
    addButton(layout::RANKING_BUTTON, Button::Ranking);
    addButton(layout::REWARD_BUTTON, Button::Rewards);
    updateGrade();
    // Order 1 keeps the covers above the children added without one, also above figures that are
    // built anew later.
    if (isLocked) {
        for (const rzlayout::Layout* const cover :
             {&layout::ZUROVEZERARO_TOP_USER_BG_MASK,
              &layout::ZUROVEZERARO_TOP_BOARD_RIVAL_RELEASE}) {
            addChild(UtilityForLayout::createSpriteFromRZLayout(*cover), 1);
        }
    }
    return true;
}

void PlayerBoard::updateFigures() {
    constexpr int kMostWins = 99;
    // All texts hang on this one node, so removing it clears the old ones before new ones are
    // added.
    if (m_figures) {
        m_figures->removeFromParent();
    }
    m_figures = engine::make<Node>();
    addChild(m_figures);
    const ArenaPlayer::Standing& player = ArenaPlayer::getInstance().get();
    Node* const points =
        createFigure(withDigits(text::PIRATES_INFO_ZUROVEZ_ERARO_POINT_NUM, player.points),
                     layout::PIRATES_INFO_ZUROVEZ_ERARO_POINT_NUM);
    // A row of wins counts from the second win on. It shares the place of the points, so the two
    // take turns there. Wins are capped for display: 120 show as 99.
    if (player.winsInARow > 1) {
        Node* const wins = createFigure(withDigits(text::PIRATES_INFO_CONSECUTIVE_WIN_COUNT_NUM,
                                                   std::min(player.winsInARow, kMostWins)),
                                        layout::PIRATES_INFO_ZUROVEZ_ERARO_POINT_NUM);
        RZNodeAnimator* const turns = RZNodeAnimator::createWithSprites(points, wins);
        turns->startAnimation();
        m_figures->addChild(turns);
    } else {
        m_figures->addChild(points);
    }
    // A ranking below 1 means that the player has none, and words take the place of the number.
    m_figures->addChild(createFigure(player.ranking >= 1
                                         ? withDigits(text::PIRATES_INFO_RANK_NUM, player.ranking)
                                         : std::string(text::OUT_OF_RANKING),
                                     layout::PIRATES_INFO_RANK_NUM));
}

void PlayerBoard::addButton(const rzlayout::Layout& place, Button button) {
    RZMenuItemSprite* const item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(place);
    item->enableTapAnimation();
    item->setEnabled(!m_isLocked);
    // The callback goes through m_press of the board, which owns the item as a child.
    item->setCallback([this, button] { m_press(button); });
    addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST));
}

void PlayerBoard::updateGrade() {
    if (m_grade) {
        // The button lies inside the grade, so both pointers are cleared together. Otherwise
        // getGradeButton would hand out a node that has been removed, above all when no new emblem
        // follows.
        std::exchange(m_grade, nullptr)->removeFromParent();
        m_gradeButton = nullptr;
    }
    Node* const emblem =
        m_isLocked ? nullptr : GradeEmblem::create(ArenaPlayer::getInstance().get().grade);
    if (!emblem) {
        return;
    }
    m_grade = engine::make<Node>();
    m_grade->setPosition(layout::PIRATES_INFO_GRADE_BASE.getCenterPoint());
    RZMenuItemSprite* const item = RZMenuItemSprite::create(emblem);
    RZMenuItemSprite* const info =
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout::GRADE_INFO_BUTTON);
    // The emblem and the info button beside it lead to the same place. Only the emblem is kept as
    // the grade button.
    for (RZMenuItemSprite* const each : {item, info}) {
        each->enableTapAnimation();
        each->setCallback([this] { m_press(Button::Grades); });
        m_grade->addChild(UtilityForLayout::packageCommonButton(each, TouchPriority::LIST));
    }
    addChild(m_grade);
    m_gradeButton = item;
}
