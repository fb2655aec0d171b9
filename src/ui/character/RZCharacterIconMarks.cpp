/*
 * Puts the pictures over a character's icon that tell of selection, news, skills and growth. Each
 * picture is a part under its own key, and the parts serve as state too: several methods ask which
 * parts are there and then hold back or clear others, so the order of calls can decide what is
 * seen. Pulsing parts are only given a period, pause and phase here. Skills and growth are read
 * from m_character, which can be null.
 */
#include <algorithm>

#include "data/character/ArenaStatus.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterGrowth.h"
#include "engine/Actions.h"
#include "engine/AtlasLabel.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterIconParts.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/character_decoration.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Node;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
namespace decoration = rzlayout::character_decoration;

namespace {

// How strongly the black cover lies over the icon. costOver takes the stronger one.
constexpr float kDim = 0.45f;
constexpr float kDark = 0.75f;

// Seconds. kGlow is also the pause when two texts take turns.
constexpr float kFastGlow = 1;
constexpr float kGlow = 2;
constexpr float kSlowGlow = 3;

// What setMark needs for one mark. The place also supplies the picture when file is null. A glow
// of 0 leaves the pulses as they are.
struct Mark {
    CharacterIconPart part;
    const rzlayout::Layout& place;
    const char* file = nullptr;  // where the layout has none
    float glow = 0;              // seconds of its pulse
};

// In the order of IconMark. Those of one part exclude each other.
const Mark kMarks[] = {
    {PART_NEW, decoration::NEW, "common_character_new_anim.ssd"},
    {PART_EXCLAMATION, decoration::EXCLAMATION_REDOUT},
    {PART_NOT_HAD, decoration::NOT_HAD_CHARACTER},
    {PART_EVENT_OPEN, decoration::EVENT_OPEN},
    {PART_EVENT_BEING_HELD, decoration::EVENT_BEING_HELD},
    {PART_EVENT_BOOST, decoration::EVENT_BOOST_ICON, "character_battle_royale_boost.png"},
    {PART_COIN_GLOW, decoration::APPLY_BONUS_EXCHANGE_POINT, nullptr, kSlowGlow},
    {PART_EVOLUTION_GLOW, decoration::GROW, nullptr, kFastGlow},
    {PART_EVOLUTION_GLOW, decoration::SUPER_EVOLUTION_GLOW, nullptr, kFastGlow},
    {PART_EVOLUTION_GLOW, decoration::DEGENERATION_GLOW, nullptr, kFastGlow},
    {PART_SAME_SKILL_GLOW, decoration::SAME_SKILL, nullptr, kGlow},
    {PART_POTENTIAL_GLOW, decoration::SAME_SKILL,
     "common_character_t_cover_glow_potentialskill.png", kGlow},
    {PART_OPTION_SKILL_GLOW, decoration::GET_OPTION_SKILL_ICON},
    {PART_SUPPORT_GROWTH_GLOW, decoration::SUPPORT_SKILL_GROW_ICON},
    {PART_SUPPORT_GROWTH_GLOW, decoration::SUPPORT_SKILL_GROW_ICON_WITH_GET_OPTION_SKILL_ICON},
    {PART_BOOST_COVER, decoration::BOOST_ICON_POSITION,
     "common_character_t_cover_glow_boostskill.png", kGlow},
    {PART_BOOST_COVER, decoration::BOOST_ICON_POSITION, "common_character_t_cover_glow_pirates.png",
     kGlow},
    {PART_BOOST_COVER, decoration::BOOST_ICON_POSITION,
     "common_character_t_cover_glow_boostskill_pirates.png", kGlow},
    {PART_GROWING_FRAME, decoration::BOOST_ICON_POSITION, "characterbox_omakase_frame_base.png",
     kGlow},
};

// On a picture, in its lower left corner unless placed.
Sprite* withNumber(Sprite* picture, const std::string& text, float anchorX, float x) {
    // An anchor of 0.5 at half the picture's width centres the number, and an anchor of 0 at the
    // full width puts it to the right of the picture. The label becomes a child, so it doesn't add
    // to the picture's content size.
    RZLabelAtlas* label = RZLabelAtlas::create(text, RZLabelAtlas::FONT_TYPE_NUMBER_16);
    label->setAnchorPoint({anchorX, 0});
    label->setPosition({x, 0});
    picture->addChild(label);
    return picture;
}

}  // namespace

// ---- selection ----

void RZCharacterIconSprite::blackOutWithPercentage(float part) {
    // In spite of the name, part is a fraction such as 0.45.
    addPart(PART_BLACK, decoration::BLACK);
    // clearSelection hides the cover without removing it, so it has to be shown again here.
    setPartVisible(PART_BLACK, true);
    setPartBrightness(PART_BLACK, part);
}

// Fades the picture itself, on top of the cover, to 76 of 255, about 30 percent. The value is kept
// in m_pictureOpacity even when there is no picture yet.
void RZCharacterIconSprite::blackOutNoEvolution() {
    constexpr uint8_t kFaint = 76;
    blackOutSlightly();
    m_pictureOpacity = kFaint;
    if (Node* picture = getPart(PART_PICTURE)) {
        // An earlier fade that is still running would otherwise work against this one.
        picture->stopAllActions();
        picture->runAction(engine::FadeTo::create(0.3f, kFaint));
    }
}

bool RZCharacterIconSprite::isBlackOut() const {
    return getPart(PART_BLACK) != nullptr;
}

// The number goes for good, as each selection makes a new one, while the cover and the quantity
// are only hidden. PART_MULTIPLIED comes back because addNumber hides it while a quantity is
// shown. Marks such as PART_USED stay; removeDecorations takes those.
void RZCharacterIconSprite::clearSelection() {
    removePart(PART_NUMBER);
    setPartVisible(PART_BLACK, false);
    setPartVisible(PART_QUANTITY, false);
    setPartVisible(PART_MULTIPLIED, true);
}

// Clearing comes first because addNumber doesn't touch the quantity when it is 1: after
// selected(2, 5), a call of selected(2, 1) would otherwise still show the 5.
void RZCharacterIconSprite::selected(int number, int quantity) {
    clearSelection();
    blackOutWithPercentage(kDim);
    addNumber(number, quantity);
}

void RZCharacterIconSprite::unSelected() {
    clearSelection();
}

void RZCharacterIconSprite::addNumber(int number, int quantity) {
    Sprite* plate = safeCreateForCCSprite("character_select.png");
    auto* label =
        engine::AtlasLabel::create(std::to_string(number), "font_character_select.png", 6, 12, '0');
    // Digits are 6 wide, so a number of two digits starts 3 further left to keep the same middle:
    // 13 + 3 and 10 + 6 are both 16.
    label->setPosition({number < 10 ? 13.0f : 10.0f, 10});
    plate->addChild(label);
    setPart(PART_NUMBER, plate, getCenter());
    // A single one is not written out. Any other quantity takes over from PART_MULTIPLIED, which
    // is hidden meanwhile.
    if (quantity != 1) {
        setPart(PART_QUANTITY, createQuantityLabel(quantity, getContentSize()), {0, 0}, {0, 0});
        setPartVisible(PART_MULTIPLIED, false);
    }
}

// Numbers count from 1, and the first is the captain, who gets a picture of his own instead of a
// number. Without isDimmed the cover stays hidden, as clearSelection left it.
void RZCharacterIconSprite::selectedDeckCharacter(int number, bool isDimmed) {
    clearSelection();
    if (isDimmed) {
        blackOutWithPercentage(kDim);
    }
    if (number == 1) {
        setPart(PART_NUMBER, safeCreateForCCSprite("character_select_captain.png"), getCenter());
    } else {
        addNumber(number, 1);
    }
}

void RZCharacterIconSprite::addMultiQuestCoopCaptainIcon(bool isDimmed) {
    clearSelection();
    if (isDimmed) {
        blackOutWithPercentage(kDim);
    }
    // Lies under the key of the numbers, so clearSelection removes it and hasSelectionMark counts
    // it.
    setPart(PART_NUMBER, safeCreateForCCSprite("character_select_fight_together_captain.png"),
            getCenter());
}

void RZCharacterIconSprite::addMultiSelectIcon() {
    // The mark lies where the level is.
    if (const Node* labels = getPart(PART_LABEL); labels && labels->getChildrenCount() > 0) {
        // Only these two pictures of the first label are hidden; a tag that isn't there is passed
        // over.
        for (const int tag : {ICON_LABEL_SIGN_TAG, ICON_LABEL_HIGHEST_TAG}) {
            if (Node* picture = labels->getChildren()[0]->getChildByTag(tag)) {
                picture->setVisible(false);
            }
        }
    }
    setPart(PART_MULTI_SELECT, safeCreateForCCSprite("character_batch_select.png"), getCenter());
}

// Asked by used, costOver and baseSelected before they add their picture, so that the first mark
// stays. They darken the icon in either case: used() on an icon with the number 3 dims it and
// leaves the 3.
bool RZCharacterIconSprite::hasSelectionMark() const {
    return getPart(PART_NUMBER) || getPart(PART_MULTI_SELECT) || getPart(PART_USED) ||
           getPart(PART_STATUS);
}

void RZCharacterIconSprite::used() {
    blackOutWithPercentage(kDim);
    if (!hasSelectionMark()) {
        setPart(PART_USED, safeCreateForCCSprite(decoration::USED.getFilename()), getCenter());
    }
}

// An icon that is used and also costs too much keeps the mark for used but gets the darker cover.
void RZCharacterIconSprite::costOver() {
    blackOutWithPercentage(kDark);
    if (!hasSelectionMark()) {
        addPart(PART_STATUS, decoration::COSTOVER);
    }
}

// Shares PART_STATUS with costOver, so the one that comes first is kept.
void RZCharacterIconSprite::baseSelected() {
    blackOutWithPercentage(kDim);
    if (!hasSelectionMark()) {
        setPart(PART_STATUS, safeCreateForCCSprite(decoration::BASE_SELECTED.getFilename()),
                getCenter());
    }
}

// Takes away what clearSelection leaves. Marks from setMark and the favourite sign are not
// touched.
void RZCharacterIconSprite::removeDecorations() {
    clearSelection();
    for (const int part : {PART_MULTI_SELECT, PART_USED, PART_STATUS}) {
        removePart(part);
    }
}

// ---- marks ----

void RZCharacterIconSprite::setMark(IconMark mark, bool isShown) {
    // The enum's value is the index, so a new IconMark needs its row at the same position in
    // kMarks. Taking a mark away removes its part whichever row has filled it: any of the three
    // marks of PART_BOOST_COVER clears the cover of the other two.
    const auto& [part, place, file, glow] = kMarks[static_cast<size_t>(mark)];
    if (!isShown) {
        removePart(part);
        return;
    }
    // The New mark is an animation and needs a player instead of a sprite. It is made only if it
    // isn't there, so a repeated call doesn't start it over.
    if (mark != IconMark::New) {
        file ? addPart(part, file, place) : addPart(part, place);
    } else if (!getPart(part)) {
        setPart(part, RZSSPlayer::create(file, 0), place.getCenterPoint(getContentSize()));
    }
    // The boost cover has a pulse of its own. The other marks share m_glow, where the last one set
    // decides: an evolution glow of 1 second followed by a coin glow of 3 leaves a period of 3.
    if (glow > 0) {
        (part == PART_BOOST_COVER ? m_boost : m_glow).period = glow;
    }
}

void RZCharacterIconSprite::setFavorite(bool isFavorite) {
    if (isFavorite) {
        addPart(PART_FAVORITE, decoration::FAVORITE);
    }
    // The sign is hidden rather than removed, so it can be shown again later.
    setPartVisible(PART_FAVORITE, isFavorite);
    updateTopRight();
}

// An icon with the mark for used doesn't get the text. Where the text is added, the New mark gives
// way to it. The timing is set in any case, as it depends on which of the two texts are there.
void RZCharacterIconSprite::duplicatureText() {
    if (!getPart(PART_USED) && addPart(PART_DUPLICATE, decoration::DUPLICATURE_TEXT)) {
        setMark(IconMark::New, false);
    }
    setRecommendMarkAndDuplicatureTextCycleSetting();
}

void RZCharacterIconSprite::recommendMark() {
    if (!getPart(PART_USED) && addPart(PART_RECOMMENDED, decoration::RECOMMEND_MARK)) {
        setMark(IconMark::New, false);
    }
    setRecommendMarkAndDuplicatureTextCycleSetting();
}

// Both lie in the same place: each rests while the other one is seen.
void RZCharacterIconSprite::setRecommendMarkAndDuplicatureTextCycleSetting() {
    // With both texts there, each has a period of 2 and a pause of 2, and the phase of 2 sets the
    // duplicate text off against the other. A text that is alone gets no pause and no phase.
    const float pause = getPart(PART_DUPLICATE) && getPart(PART_RECOMMENDED) ? kGlow : 0;
    m_duplicate = {.period = kGlow, .pause = pause, .phase = pause};
    m_recommended = {.period = kGlow, .pause = pause};
    // A step of zero applies the new timing at once without moving it on.
    updateTexts(0);
}

// isForced shows the sign even when there is no character. A sign that is already there is kept.
void RZCharacterIconSprite::addVersusIcon(bool isForced) {
    if (getPart(PART_VERSUS) ||
        !(isForced || (m_character && m_character->hasVersusChildCharacters))) {
        return;
    }
    Sprite* mark = safeCreateForCCSprite("characterbox_icon_vs.png");
    // Hangs from its upper left corner and juts out 6 to the left of the icon.
    setPart(PART_VERSUS, mark, {-6, getContentSize().height - 1}, {0, 1});
}

// One picture serves both sides, mirrored for the right. It is held by its outer edge, 1 inside
// the icon: on an icon 60 wide that is at 1 or at 59. An arrow that is there keeps its side, so
// removeOverlapMarks has to come before a change.
void RZCharacterIconSprite::addOverlapArrow(bool isLeft) {
    if (!getPart(PART_OVERLAP_ARROW)) {
        Sprite* arrow = safeCreateForCCSprite(decoration::OVERLAP_ARROW_LEFT.getFilename());
        arrow->setFlipX(!isLeft);
        const engine::Size& size = getContentSize();
        setPart(PART_OVERLAP_ARROW, arrow, {isLeft ? 1 : size.width - 1, size.height / 2},
                {isLeft ? 0.0f : 1.0f, 0.5f});
    }
    m_glow.period = kGlow;
}

void RZCharacterIconSprite::addOverlapLine() {
    // The two lines are made and removed together, so asking for the upper one is enough.
    if (!getPart(PART_OVERLAP_LINE_UPPER)) {
        Sprite* upper = safeCreateForCCSprite(decoration::OVERLAP_LINE_UPPER.getFilename());
        setPart(PART_OVERLAP_LINE_UPPER, upper, {0, getContentSize().height}, {0, 1});
        Sprite* lower = safeCreateForCCSprite(decoration::OVERLAP_LINE_LOWER.getFilename());
        lower->setFlipY(true);
        setPart(PART_OVERLAP_LINE_LOWER, lower, {0, 0}, {0, 0});
    }
    m_glow.period = kGlow;
}

void RZCharacterIconSprite::removeOverlapMarks() {
    for (const int part : {PART_OVERLAP_ARROW, PART_OVERLAP_LINE_UPPER, PART_OVERLAP_LINE_LOWER}) {
        removePart(part);
    }
}

// The three bonuses are handed to one animator in a fixed order: skill, luck, level limit. The
// numbers are capped, so a luck of 150 reads +100.
void RZCharacterIconSprite::addSameCharacterBonus(bool raisesSkill, int luck, int levelLimit) {
    blackOutWithPercentage(kDim);
    // An empty node makes a pause for each bonus that doesn't apply.
    Node* skill =
        raisesSkill ? safeCreateForCCSprite("reinforce_icon_skill100.png") : Node::create();
    Node* luckier = Node::create();
    if (luck > 0) {
        Sprite* picture = safeCreateForCCSprite("reinforce_icon_luck_up.png");
        luckier = withNumber(picture, formatText("+%d", std::min(luck, 100)), 0.5f,
                             picture->getContentSize().width / 2);
    }
    Node* limit = Node::create();
    if (levelLimit > 0) {
        Sprite* picture = safeCreateForCCSprite("common_icon_levelLimitBreak_count.png");
        const float width = picture->getContentSize().width;
        withNumber(picture, formatText("+%d", std::min(levelLimit, 9'999)), 0, width);
        // The width of the picture and its number together, as the number hangs outside the
        // picture. With 20 and 24 this is 44, and the pair starts at -22 to lie in the middle.
        // withNumber has made the label the first child.
        const float both = width + (picture->getChildrenCount() > 0
                                        ? picture->getChildren()[0]->getContentSize().width
                                        : 0);
        picture->setAnchorPoint({0, 0});
        // The animator stands at the icon's centre, so half the icon's height below it is the
        // lower edge.
        picture->setPosition({-both / 2, -getContentSize().height / 2});
        limit = picture;
    }
    auto* bonuses = RZNodeAnimators::createWithSprites({skill, luckier, limit});
    setPart(PART_SAME_CHARACTER_BONUS, bonuses, getCenter());
    bonuses->startAnimation();
}

// ---- skills and growth ----

void RZCharacterIconSprite::showTypeIcon(bool isShown) {
    if (isShown && m_character) {
        addTypeIcon(PART_TYPE, m_character->characterType, decoration::TYPE_ICON_UP);
        addTypeIcon(PART_SUB_TYPE, m_character->subCharacterType, decoration::TYPE_ICON_DOWN);
    }
}

// Relies on showTypeIcon having tested m_character. A type of 0 or less adds nothing, which leaves
// out the second icon for a character of one type. The place is taken relative to the icon's base
// in the layout.
void RZCharacterIconSprite::addTypeIcon(int part, int type, const rzlayout::Layout& place) {
    if (type > 0) {
        setPart(part,
                m_character->hasChildCharacters
                    ? UtilityForCharacter::createMultipleCharacterTypeIcon(type)
                    : UtilityForCharacter::createCharacterTypeIcon(type),
                place.getRelativeCoordinateCenterPoint(decoration::CHARACTER_ICON_BASE.getPoint()));
    }
}

void RZCharacterIconSprite::showStyleIcon(bool isShown) {
    if (!isShown || !m_character) {
        return;
    }
    // The style wins in either order of calls: it removes these two here, and the methods that add
    // them do nothing once PART_STYLE is there.
    removePart(PART_SUPPORT);
    removePart(PART_EFFECT_PENCIL);
    if (m_character->piratesStyle > 0) {
        addPart(
            PART_STYLE,
            formatText("common_character_t_cover_style_icon_%02d.png", m_character->piratesStyle),
            decoration::MEMBER_SKILL_ICON);
    }
}

// Lays icon, effect and cross on the same spot. The first call wins, so for a character with
// several of these skills the order in which the addCanExceed methods are called decides which one
// is seen.
void RZCharacterIconSprite::addExceedIcon(const std::string& icon, const std::string& effect,
                                          const std::string& cross) {
    if (getPart(PART_EXCEED_ICON)) {
        return;
    }
    Sprite* picture = safeCreateForCCSprite(icon);
    const engine::Size& size = picture->getContentSize();
    // The offsets let the picture stick out by 5 to the left and 4 at the top. For a picture of 20
    // by 20 on an icon 60 high, the centre is {5, 54} and the upper edge is at 64.
    const engine::Point place{size.width / 2 - 5, getContentSize().height - size.height / 2 + 4};
    setPart(PART_EXCEED_ICON, picture, place);
    setPart(PART_EXCEED_EFFECT, safeCreateForCCSprite(effect), place);
    setPart(PART_EXCEED_CROSS, safeCreateForCCSprite(cross), place);
    m_exceedTime = 0;
    // Brings the three parts into the state for time zero at once, without waiting for the next
    // frame.
    updateExceedIcon(0);
}

void RZCharacterIconSprite::addCanExceedAttributeIcon() {
    if (!m_character || m_character->exceedTrademarkSkillId <= 0) {
        return;
    }
    static constexpr const char* kAttributes[] = {"power", "skill", "speed", "heart", "wisdom"};
    const int attribute = m_character->attribute;
    // Attributes count from 1, so 3 gives "speed" and the file characterbox_icon_cho_ef_speed.png.
    // Outside 1 to 5 a character with children gets "wchara", and any other falls back to "power".
    const std::string name = attribute >= 1 && attribute <= 5  ? kAttributes[attribute - 1]
                             : m_character->hasChildCharacters ? "wchara"
                                                               : kAttributes[0];
    addExceedIcon("characterbox_icon_cho.png", "characterbox_icon_cho_ef_" + name + ".png",
                  "ef_cross_" + name + ".png");
}

void RZCharacterIconSprite::addCanExceedTypeIcon() {
    if (m_character && m_character->exceedCharacterTypeSkillId > 0) {
        // The 0 is a fixed character in front of the number: type 3 gives supertype_03.png, which
        // then ends both characterbox_icon_supertype_03.png and ef_cross_supertype_03.png.
        const std::string type = formatText("supertype_0%d.png", m_character->exceedCharacterType);
        addExceedIcon(
            "characterbox_icon_" + type,
            formatText("characterbox_icon_supertype_ef_0%d.png", m_character->exceedCharacterType),
            "ef_cross_" + type);
    }
}

void RZCharacterIconSprite::addCanExceedMultipleIcon() {
    if (m_character && m_character->extraExceedSkillId > 0) {
        addExceedIcon("characterbox_icon_ex.png", "characterbox_icon_ex_ef.png", "ef_cross_ex.png");
    }
}

void RZCharacterIconSprite::changeVisibleExceedSkillSprite(bool isVisible) {
    m_isExceedVisible = isVisible;
    for (const int part : {PART_EXCEED_ICON, PART_EXCEED_CROSS, PART_EXCEED_EFFECT}) {
        setPartVisible(part, isVisible);
    }
}

void RZCharacterIconSprite::removeSupportSkillIcon() {
    removePart(PART_SUPPORT);
}

void RZCharacterIconSprite::addSupportSkillIcon() {
    if (m_character && m_character->hasSupportSkill() && !getPart(PART_STYLE)) {
        // Only the first support skill counts. At level 0 the picture ending in "_off" is taken;
        // the layout's file name is a format with a place for that ending.
        const int level = m_character->supportSkills.front().level;
        addPart(PART_SUPPORT,
                formatText(decoration::SUPPORT_SKILL_ICON.getFilename(), level > 0 ? "" : "_off"),
                decoration::SUPPORT_SKILL_ICON);
    }
}

// Left out where a style icon is shown, as the support skill is.
void RZCharacterIconSprite::addEffectPencilIcon() {
    if (m_character && m_character->effectPencilStep > 0 && !getPart(PART_STYLE)) {
        setPart(PART_EFFECT_PENCIL,
                safeCreateForCCSprite(formatText("characterbox_icon_effectpen_%d.png",
                                                 m_character->effectPencilStep)),
                {50, 8});
    }
}

// The animated form has a part of its own, so it doesn't depend on the style icon. It is placed
// where the New mark goes, and step 3 plays eff_pen_thumbnail_03.ssd.
void RZCharacterIconSprite::addEffectPencilDeck() {
    if (m_character && m_character->effectPencilStep > 0) {
        setPart(PART_PENCIL_ANIMATION,
                RZSSPlayer::create(
                    formatText("eff_pen_thumbnail_%02d.ssd", m_character->effectPencilStep), 0),
                decoration::NEW.getCenterPoint(getContentSize()));
    }
}

// A cover that is already there is kept, so a changed step shows only after PART_LIMIT_BREAK has
// been removed.
void RZCharacterIconSprite::addLimitBreakSequenceIcon() {
    if (!m_character || m_character->limitBreakSequence <= 0 || getPart(PART_LIMIT_BREAK)) {
        return;
    }
    const int step = m_character->limitBreakSequence;
    // Steps beyond limitBreakCount are extended ones. With a count of 5 and a maximum of 8, step 3
    // gets the normal cover with a 3, step 6 the plus cover with a yellow 6, and step 8 the
    // glowing plus cover without a label.
    const bool isExtended = step > m_character->limitBreakCount;
    if (step >= getLimitBreakMaxSequence(*m_character)) {
        addCover(PART_LIMIT_BREAK, isExtended
                                       ? "common_character_t_cover_glow_limitbreakplus_num02.png"
                                       : "common_character_t_cover_glow_limitbreak_num02.png");
    } else {
        addCover(PART_LIMIT_BREAK, isExtended ? "common_character_t_cover_limitbreakplus_num.png"
                                              : "common_character_t_cover_limitbreak_num.png");
        // The font's pictures start at '*', so '0' is the seventh of them.
        auto* label = engine::AtlasLabel::create(
            std::to_string(step), isExtended ? "font_number_12_yellow.png" : "font_number_12.png",
            6, 9, '*');
        label->setAnchorPoint({0.5f, 0.5f});
        label->setPosition(decoration::LIMIT_BREAK_SEQUENCE_LABEL.getPoint());
        getPart(PART_LIMIT_BREAK)->addChild(label);
    }
    updateTopRight();
}

// The frame needs potential skills at their end and a limit break that is extended or at its
// maximum.
void RZCharacterIconSprite::addPotentialSkillsLevelMaxFrame() {
    if (!m_character || m_character->limitBreakCount <= 0) {
        return;
    }
    const bool isMax = isPotentialSkillsLevelMax(*m_character);
    // With extension skills it is enough that the others are complete; without them all have to be
    // at their maximum.
    if (!(m_character->extensionPotentialSkillCount > 0
              ? isPotentialSkillsCompleteWithoutExtension(*m_character)
              : isMax)) {
        return;
    }
    const int step = m_character->limitBreakSequence;
    const bool isExtended = step > m_character->limitBreakCount;
    const bool isAtEnd = step >= getLimitBreakMaxSequence(*m_character);
    // With a count of 5 and a maximum of 8, step 8 with all skills at their maximum gets the
    // extension frame, which pulses by itself. Step 6, or step 8 with extension skills still to
    // raise, gets the plain frame, and step 5 gets none. If the maximum is 5 as well, step 5 gets
    // the plain one.
    if (isExtended && isAtEnd && isMax) {
        addCover(PART_EXTENSION_MAX_FRAME, "common_character_t_cover_glow_limitbreakplus_max.png");
        m_extensionFrame = {.period = kGlow};
    } else if (isExtended || isAtEnd) {
        addCover(PART_POTENTIAL_MAX_FRAME, "common_character_t_cover_glow_limitbreak_max.png");
    }
}

void RZCharacterIconSprite::addPiratesLimitBreakIcon() {
    const int stage = m_character ? m_character->piratesLimitBreakStatus : 0;
    // Whole division puts an even stage together with the odd one after it: 2 and 3 both lead to
    // picture 2, 4 and 5 to picture 3.
    if (stage >= PIRATES_LIMIT_BREAK_LEVEL_TOO_LOW && stage <= PIRATES_LIMIT_BREAK_DONE_FOR_SOME) {
        // The stages FOR_SOME look like the ones before them.
        addCover(
            PART_ARENA_LIMIT_BREAK,
            formatText("common_character_t_cover_glow_pirateslimitbreak_%d.png", stage / 2 + 1));
    }
}

void RZCharacterIconSprite::addMultipleCharacterChildIcon() {
    if (m_character && m_character->hasChildCharacters) {
        addMultipleCharacterChildIcon(m_character->characterId, m_character->childIndex);
    }
}

void RZCharacterIconSprite::addMultipleCharacterChildIcon(int characterId, int childIndex) {
    // The children are looked up in master data by the given id, so this works for other
    // characters than m_character and without one. A negative index skips the lookup.
    const auto unit = childIndex >= 0
                          ? CharacterDataFactory::createCharacterDataFromMasterData(characterId)
                          : nullptr;
    // An index that yields no child adds nothing. The child is used only here, while unit is still
    // alive.
    if (const auto* child = unit ? unit->getChildCharacterAt(childIndex) : nullptr) {
        setPart(PART_CHILD_ICON,
                safeCreateForCCSprite(
                    UtilityForCharacter::getCharacterIconFilename(child->characterId)),
                getCenter());
        // The phase equals the pause. The zero step below then puts the picture into its first
        // state at once.
        m_child = {.period = 3, .pause = 1.5f, .phase = 1.5f};
        updateChildIcon(0);
    }
}

void RZCharacterIconSprite::setMultipleCharacterChildIconVisible(bool isVisible) {
    setPartVisible(PART_CHILD_ICON, isVisible);
    // Sets both type icons back to full brightness, so that neither stays dimmed while the child
    // is hidden.
    if (!isVisible) {
        setPartBrightness(PART_TYPE, 1);
        setPartBrightness(PART_SUB_TYPE, 1);
    }
}
