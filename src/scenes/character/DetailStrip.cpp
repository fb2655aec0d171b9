/*
 * Fills a board with pictures and tap areas once, in init, choosing them by what the visit allows
 * and what the character is. After that the strip changes through the favourite button alone: a
 * tap flips the mark on m_held, swaps the button's picture and shows a balloon that fades out. The
 * other taps run the actions passed in.
 */
#include "scenes/character/DetailStrip.h"

#include <utility>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterVoices.h"
#include "data/character/LevelLimitBreak.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/character_detail.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterdetail.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using UtilityForKorvel::addChildAt;
using namespace rzlayout::characterdetail;
namespace texts = rzresource::character_detail;

DetailStrip* DetailStrip::create(const ShownCharacter& character, const CharacterVisit& visit,
                                 std::optional<int> levelBefore, const Actions& actions) {
    return engine::make<DetailStrip>(character, visit, levelBefore, actions);
}

bool DetailStrip::init(const ShownCharacter& character, const CharacterVisit& visit,
                       std::optional<int> levelBefore, const Actions& actions) {
    if (!DetailBoard::init({})) {
        return false;
    }
    const CharacterDataDetail& whole = *character.whole;
    if (!character.isVersusWhole()) {
        addTypes(*character.record);
    }
    if (!visit.isPreview && !whole.isNormalSkillBook()) {
        addStory(whole, actions.showStory);
    }
    // Where the visit lets him grow, the limit break isn't considered at all, so a character of an
    // exceptional group gets neither button.
    if (visit.canGrow && visit.header == HEADER_NORMAL) {
        if (!whole.belongsToExceptionalGroup()) {
            engine::Sprite* button = addPicture(REINFORCE_BUTTON);
            addTap(REINFORCE_BUTTON.getRect(), actions.grow, button);
        }
    } else if (visit.isHighest && whole.levelLimitBreakEnabled && canApplyLevelLimitBreak(whole)) {
        // A levelBefore of 70 picks the picture ending in btn_70.png; without one the layout's own
        // is used. The place and the tap area come from the layout in both cases.
        const std::string picture =
            levelBefore ? formatText("character_detail_levelUpperLimit_btn_%d.png", *levelBefore)
                        : CHANGE_LEVEL_LIMIT_BREAK_BUTTON.getFilename();
        const engine::Rect area = CHANGE_LEVEL_LIMIT_BREAK_BUTTON.getRect();
        addTap(area, actions.switchLimitBreak, addPicture(picture, area.center()));
    }
    if (visit.canMark && whole.isHoldCharacter) {
        m_held = CharacterDataFactory::createHoldLiteCharacter(whole.userCharacterId);
    }
    if (m_held) {
        addFavorite();
        addTap(FAVORITE_BUTTON_ON.getRect(), [this] {
            // The mark is flipped first, since the new picture and the balloon both read it. The
            // tap was added for an area and not for the picture, so swapping the picture doesn't
            // need a new tap.
            m_held->setFavorite(!m_held->isFavorite());
            addFavorite();
            showBalloon();
        });
    }
    return true;
}

void DetailStrip::addStory(const CharacterDataDetail& whole, const std::function<void()>& show) {
    addChild(UtilityForLayout::createSSPlayerFromRZLayout(STORY_BUTTON));
    if (!CharacterVoices(whole).getInformationVoice().empty()) {
        addPicture(STORY_VOICE_MARK);
    }
    addTap(STORY_BUTTON.getRect(), show);
}

void DetailStrip::addFavorite() {
    if (m_favorite) {
        m_favorite->removeFromParent();
    }
    m_favorite = addPicture(m_held->isFavorite() ? FAVORITE_BUTTON_ON : FAVORITE_BUTTON_OFF);
}

void DetailStrip::showBalloon() {
    constexpr float kSeconds = 1.5f;
    const bool isFavorite = m_held->isFavorite();
    // The callback of the fade removes whatever m_balloon holds by then, so a balloon left from
    // the last tap has to go before a new one takes its place.
    if (engine::Sprite* old = std::exchange(m_balloon, nullptr)) {
        old->removeFromParent();
    }
    m_balloon = addPicture(isFavorite ? FAVORITE_BUBBLE_LIKE : FAVORITE_BUBBLE2_LIKE);
    const engine::Size size = m_balloon->getContentSize();
    addChildAt(
        m_balloon,
        RZLabelTTF::createWithColor(
            isFavorite ? texts::FAVORITE_ON : texts::FAVORITE_OFF, FontCodes::FONT_PATTERN_10,
            isFavorite ? FontCodes::FONT_COLOR_YELLOW : FontCodes::FONT_COLOR_NORMAL),
        {size.width / 2, size.height / 2 + 4});
    // Clearing the pointer keeps the next tap from removing the same balloon again.
    UIAnimation::fadeInOut(m_balloon, engine::Call::create([this] {
                               std::exchange(m_balloon, nullptr)->removeFromParent();
                           }),
                           kSeconds);
}
