/*
 * Builds and animates a character's icon as a sprite whose parts are child nodes, found by a tag
 * that is the part number. Icons made from a file name count as loaded at once. Those for long
 * lists begin with a placeholder and go from Load::None through Running to Done: lazyLoad() fades
 * the picture in and finishLoading() cuts that short, while unload() and setCharacter() lead back
 * to None. updateAnimation() moves the clock m_time and the Pulse members and turns them into
 * brightness for whichever parts are there; a missing part is passed over.
 */
#include "ui/character/RZCharacterIconSprite.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "data/arena/ArenaRules.h"
#include "data/character/CharacterDataLite.h"
#include "engine/Actions.h"
#include "engine/TextureCache.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"
#include "ui/character/CharacterIconParts.h"
#include "ui/character/CharacterSort.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Size;
using engine::Sprite;

namespace {

// In seconds. The picture's fading in and the placeholder's fading out share it, so that one
// replaces the other without a gap.
constexpr float kFade = 0.3f;
// Clocks wrap here so that a float still resolves the small steps added to it. It is a multiple of
// the four seconds in takeTurns(), 86400 / 4 = 21600, so nothing jumps at the wrap.
constexpr float kDay = 86'400;

std::string immersiveFile(const CharacterDataLite& character, const std::vector<int64_t>& ids) {
    return UtilityForCharacter::getImmersiveCharacterIconFileName(character.characterId, ids);
}

// A file name stored with the character wins over the list of ids, and without either the ordinary
// icon is taken. Whether the file exists is not checked here; that is left to fileThatIsThere().
std::string immersiveFile(const CharacterDataLite& character) {
    return !character.immersiveIllustCharacterIconFileName.empty()
               ? character.immersiveIllustCharacterIconFileName
           : character.immersiveIllustCharacterIds.empty()
               ? UtilityForCharacter::getCharacterIconFilename(character.characterId)
               : immersiveFile(character, character.immersiveIllustCharacterIds);
}

// A chosen illustration may not be there yet.
std::string fileThatIsThere(const std::string& chosen, const CharacterDataLite& character) {
    // The texture cache's answer is the test: when it has nothing for the chosen name, the
    // character's ordinary icon is named instead.
    return engine::TextureCache::instance().add(chosen)
               ? chosen
               : UtilityForCharacter::getCharacterIconFilename(character.characterId);
}

// How bright two pictures in one place are that take turns: a second each, with fades between them.
std::pair<float, float> takeTurns(float time) {
    // Seconds in a round. The first picture is full from 0 to 1 and the second from 2 to 3, with
    // half a second of fading on either side. At 1.25 the first is at 2 - 2 * 0.75 = 0.5 and the
    // second still at 0; at 1.5 both are dark.
    constexpr float kRound = 4;
    const float t = std::fmod(time, kRound);
    const auto brightness = [t](float middle) {
        const float distance = std::abs(t - middle);
        // The distance is measured around the end of the round as well. At 3.75 the first picture
        // is 3.25 from its middle one way but 0.75 the other, so it is already half back and the
        // next round begins without a jump.
        return std::clamp(2 - 2 * std::min(distance, kRound - distance), 0.0f, 1.0f);
    };
    return {brightness(0.5f), brightness(2.5f)};
}

}  // namespace

// ---- making ----

RZCharacterIconSprite::RZCharacterIconSprite() = default;
RZCharacterIconSprite::~RZCharacterIconSprite() = default;

RZCharacterIconSprite* RZCharacterIconSprite::create(const std::string& fileName) {
    const auto icon = engine::Ref<RZCharacterIconSprite>::adopt(new RZCharacterIconSprite());
    if (!icon->initWithFile(fileName)) {
        // Gives the bare icon its normal size and a placeholder. This also resets m_load to None,
        // so loadDone() has to come afterwards.
        icon->setCharacter(nullptr);
    }
    // The picture is the sprite's own here, not a PART_PICTURE child. With the state at Done, a
    // later lazyLoad() won't put a second one over it.
    icon->loadDone();
    return autoreleased(icon);
}

RZCharacterIconSprite* RZCharacterIconSprite::createFromFile(const std::string& fileName,
                                                             const CharacterDataLite& character) {
    RZCharacterIconSprite* icon = create(fileThatIsThere(fileName, character));
    // Set directly, since setCharacter() would remove the children, add a placeholder and make the
    // icon unloaded again. It has to follow create(), which clears the character when the picture
    // fails. The icon keeps its own copy, so the caller's object may go.
    icon->m_character = std::make_shared<const CharacterDataLite>(character);
    icon->addVersusIcon();
    return icon;
}

RZCharacterIconSprite* RZCharacterIconSprite::create(const CharacterDataLite& character) {
    return createFromFile(UtilityForCharacter::getCharacterIconFilename(character.characterId),
                          character);
}

RZCharacterIconSprite* RZCharacterIconSprite::createImmersiveCharacterIcon(
    const CharacterDataLite& character) {
    // Takes the illustration whatever hasImmersiveIllust says, unlike getFileAsChosen(), which
    // gives the ordinary icon when that flag is off.
    return createFromFile(immersiveFile(character), character);
}

RZCharacterIconSprite* RZCharacterIconSprite::createImmersiveCharacterIconFromId(
    const CharacterDataLite& character, const std::vector<int64_t>& illustCharacterIds) {
    return createFromFile(immersiveFile(character, illustCharacterIds), character);
}

RZCharacterIconSprite* RZCharacterIconSprite::createAsChosen(const CharacterDataLite& character) {
    return createFromFile(getFileAsChosen(character), character);
}

std::string RZCharacterIconSprite::getFileAsChosen(const CharacterDataLite& character) {
    return character.hasImmersiveIllust
               ? fileThatIsThere(immersiveFile(character), character)
               : UtilityForCharacter::getCharacterIconFilename(character.characterId);
}

RZCharacterIconSprite* RZCharacterIconSprite::createNormalSizeWithLazyLoad(
    const Record& character) {
    // Unlike create(), this leaves m_load at None, which is what lets lazyLoad() work later. The
    // record is shared with the caller and not copied.
    auto* icon = engine::make<RZCharacterIconSprite>();
    icon->setCharacter(character);
    return icon;
}

RZCharacterIconSprite* RZCharacterIconSprite::createNormalSizeWithLazyLoad(
    const CharacterDataLite& character) {
    return createNormalSizeWithLazyLoad(std::make_shared<const CharacterDataLite>(character));
}

// Null is allowed and leaves a placeholder without a character. Parts, load state and pulses are
// reset, but m_boosts, m_rules and m_time stay, so an icon that is filled anew keeps its list's
// settings and its place in the common clock.
void RZCharacterIconSprite::setCharacter(const Record& character) {
    removeAllChildren();
    m_character = character;
    m_load = Load::None;
    m_pictureOpacity = 255;
    m_isExceedVisible = true;
    m_exceedTime = 0;
    // A period of 0 switches a pulse off, so the updates below skip it until a mark sets it again.
    m_glow = m_boost = m_extensionFrame = m_duplicate = m_recommended = m_child = {};
    // Needed before parts are added, because addPart() works out their places from the content
    // size.
    setContentSize(NORMAL_ICON_SIZE);
    addPlaceholder();
}

// ---- loading ----

void RZCharacterIconSprite::addPlaceholder() {
    // addCover() leaves an existing part alone, so a placeholder that is already half faded must
    // go first to be replaced by a fresh one.
    removePart(PART_PLACEHOLDER);
    addCover(PART_PLACEHOLDER, "character_loading.png");
}

// Needs a character; lazyLoad() checks that before it calls this.
std::string RZCharacterIconSprite::getPictureFile() const {
    return m_character->hasImmersiveIllust &&
                   !m_character->immersiveIllustCharacterIconFileName.empty()
               ? fileThatIsThere(m_character->immersiveIllustCharacterIconFileName, *m_character)
               : UtilityForCharacter::getCharacterIconFilename(m_character->characterId);
}

void RZCharacterIconSprite::lazyLoad(LAZYLOAD_TYPE type) {
    using namespace engine;
    if (m_load != Load::None) {
        return;
    }
    // Set before the check for a character, so an icon without one is also marked as begun and
    // later calls return at once.
    m_load = Load::Running;
    if (!m_character) {
        return;
    }
    addCover(PART_PICTURE, getPictureFile());
    // Starts from nothing and rises to m_pictureOpacity, the same value that finishLoading() sets
    // directly, so both ways end with the same look.
    UtilityForKorvel::setOpacity(getPart(PART_PICTURE), 0);
    getPart(PART_PICTURE)->runAction(FadeTo::create(kFade, m_pictureOpacity));
    if (Node* placeholder = getPart(PART_PLACEHOLDER)) {
        // The order matters: the state becomes Done when the fade is over, and the node that
        // carries this sequence is removed last.
        placeholder->runAction(Sequence::create(
            {FadeOut::create(kFade), Call::create(this, &RZCharacterIconSprite::loadDone),
             Call::createWithNode([](Node* node) { node->removeFromParent(); })}));
    }

    addPlusNumber();
    addMultipliedNumber();
    addTeamSkillCount();
    addVersusIcon();
    // The remaining types skip this block and get just the numbers, the versus icon, the limit
    // breaks and the frame.
    if (type == LAZYLOAD_BOX || type == LAZYLOAD_FRIENDS || type == LAZYLOAD_SELECTION) {
        addCanExceedAttributeIcon();
        addCanExceedTypeIcon();
        addCanExceedMultipleIcon();
        if (type == LAZYLOAD_FRIENDS) {
            addEffectPencilDeck();
        } else {
            addSupportSkillIcon();
            addEffectPencilIcon();
        }
    }
    addLimitBreakSequenceIcon();
    addPotentialSkillsLevelMaxFrame();
    if (type == LAZYLOAD_SELECTION) {
        addPiratesLimitBreakIcon();
    }
}

// Keeps the character, so that lazyLoad() can run again for the same one. Parts not listed here,
// such as the favourite's star, the label and the quantity, stay on the icon.
void RZCharacterIconSprite::unload() {
    for (const int part :
         {PART_PICTURE, PART_PLUS, PART_TEAM_SKILLS, PART_SUPPORT, PART_EFFECT_PENCIL,
          PART_LIMIT_BREAK, PART_POTENTIAL_MAX_FRAME, PART_EXTENSION_MAX_FRAME}) {
        removePart(part);
    }
    // With the limit breaks gone the star no longer takes turns. It may have been dark at this
    // moment, so it is brought back to full brightness.
    updateTopRight();
    addPlaceholder();
    m_load = Load::None;
}

// ---- parts ----

Point RZCharacterIconSprite::getCenter() const {
    return UtilityForKorvel::getNodeCenter(getContentSize());
}

// Replaces whatever the part held, which keeps one node to a tag; a null node just removes the old
// one.
void RZCharacterIconSprite::setPart(int part, Node* node, const Point& position,
                                    const Point& anchor) {
    removePart(part);
    if (node) {
        node->setAnchorPoint(anchor);
        node->setPosition(position);
        // The leading :: asks for the free function and not for a member of the same name.
        addChild(node, ::getZOrder(part), part);
    }
}

bool RZCharacterIconSprite::addPart(int part, const rzlayout::Layout& layout) {
    return addPart(part, layout.getFilename(), layout);
}

bool RZCharacterIconSprite::addPart(int part, const std::string& fileName,
                                    const rzlayout::Layout& place) {
    const bool isNew = !getPart(part);
    // A node that is there stays even if fileName is another one. To change the picture, call
    // removePart() first or use setPart().
    if (isNew) {
        setPart(part, UtilityForLayout::safeCreateForCCSprite(fileName),
                place.getCenterPoint(getContentSize()));
    }
    return isNew;
}

void RZCharacterIconSprite::finishLoading() {
    // An icon that wasn't begun keeps its placeholder, and one that is done has nothing left to
    // cut short.
    if (m_load != Load::Running) {
        return;
    }
    if (Node* const picture = getPart(PART_PICTURE)) {
        // Stopped before the opacity is set, or the fade would go on and overwrite it.
        picture->stopAllActions();
        UtilityForKorvel::setOpacity(picture, m_pictureOpacity);
    }
    removePart(PART_PLACEHOLDER);
    // The placeholder's sequence would have called this, but it has just been removed together
    // with its node.
    loadDone();
}

bool RZCharacterIconSprite::addCover(int part, const std::string& fileName) {
    const bool isNew = !getPart(part);
    if (isNew) {
        // Lower left corner on lower left corner and no scaling, so the picture itself must have
        // the icon's size to cover it.
        setPart(part, UtilityForLayout::safeCreateForCCSprite(fileName), {0, 0}, {0, 0});
    }
    return isNew;
}

void RZCharacterIconSprite::setPartVisible(int part, bool isVisible) {
    if (Node* node = getPart(part)) {
        node->setVisible(isVisible);
    }
}

void RZCharacterIconSprite::setPartBrightness(int part, double brightness) {
    if (Node* node = getPart(part)) {
        // The clamp lets callers pass values beyond the range, which the glows and the exceed icon
        // make use of. It also keeps the conversion to a byte defined: 0.5 becomes 127, and -0.2
        // becomes 0.
        UtilityForKorvel::setAllOpacity(
            node, static_cast<uint8_t>(std::clamp(brightness, 0.0, 1.0) * 255));
    }
}

// ---- numbers ----

IconValue RZCharacterIconSprite::getValue(DISPLAY_STYLE style) const {
    // Stands in when no rules were set, so that getIconValue() gets an object in either case.
    // m_character must not be null here.
    static const ArenaRules none;
    return getIconValue(*m_character, style, m_boosts, m_rules ? *m_rules : none);
}

void RZCharacterIconSprite::updateDisplayStyle(DISPLAY_STYLE style, bool animate) {
    removePart(PART_LABEL);
    if (!m_character) {
        return;
    }
    const IconValue value = getValue(style);
    const bool isInPlaceOfLevel =
        style == DISPLAY_STYLE_SKILL_LEVELS || style == DISPLAY_STYLE_NONE;
    Node* labels = Node::create();
    // The first label is normally that of the default style, with the wanted value as the second.
    // For skill levels and for no style the value itself comes first. A value that stands alone
    // adds no second label, and then nothing takes turns.
    Node* both[] = {isInPlaceOfLevel ? createIconLabel(value)
                                     : createIconLabel(getValue(DISPLAY_STYLE_DEFAULT)),
                    value.isAlone ? nullptr : createIconLabel(value)};
    for (Node* label : both) {
        if (label) {
            labels->addChild(label);
        }
    }
    setPart(PART_LABEL, labels, {getCenter().x, 0});
    // Scheduled once, however often the style changes while the label moves by itself.
    if (animate && !m_isLabelTicking) {
        schedule(&RZCharacterIconSprite::tickLabel);
    } else if (!animate) {
        unschedule(&RZCharacterIconSprite::tickLabel);
    }
    m_isLabelTicking = animate;
    m_labelTime = 0;
    // Sets the brightness at once, or two labels would lie over each other at full strength until
    // the next tick. A label that moves by itself starts with the first one; otherwise m_time
    // keeps it in step with the icon's clock.
    updateLabel(animate ? 0 : m_time);
}

void RZCharacterIconSprite::tickLabel(float dt) {
    m_labelTime = std::fmod(m_labelTime + dt, kDay);
    updateLabel(m_labelTime);
}

void RZCharacterIconSprite::updateLabel(float time) {
    Node* labels = getPart(PART_LABEL);
    // A single label is left at full brightness; turns need exactly two.
    if (labels && labels->getChildrenCount() == 2) {
        const auto [first, second] = takeTurns(time);
        UtilityForKorvel::setAllOpacity(labels->getChildren()[0],
                                        static_cast<uint8_t>(255 * first));
        UtilityForKorvel::setAllOpacity(labels->getChildren()[1],
                                        static_cast<uint8_t>(255 * second));
    }
}

void RZCharacterIconSprite::updateDisplayStyleBySortOrder(int sortOrder, bool showTypeIcons,
                                                          bool showStyleIcon, bool animate) {
    if (!m_character) {
        return;
    }
    updateDisplayStyle(getDisplayStyle(sortOrder), animate);
    // Relies on the coop orders standing next to each other in the enumeration.
    const bool isCoop = sortOrder >= SORT_ORDER_COOP_UNLOCKED && sortOrder <= SORT_ORDER_COOP_SKILL;
    // For a character with versus children the type and style icons stay as they are, whatever the
    // arguments say.
    if (!m_character->hasVersusChildCharacters) {
        showTypeIcon(showTypeIcons || sortOrder == SORT_ORDER_CHARACTER_TYPE ||
                     sortOrder == SORT_ORDER_SUB_CHARACTER_TYPE);
        // Takes in everything from this order to the end of the enumeration, apart from the cost
        // and orders without a display style. An order added at the end would therefore show the
        // style icon too.
        const bool isArena = sortOrder >= SORT_ORDER_ZUROVEZ_ERARO_COMBAT_POWER &&
                             sortOrder != SORT_ORDER_ZUROVEZ_ERARO_GP_COST &&
                             getDisplayStyle(sortOrder) != DISPLAY_STYLE_NONE;
        // The class name is needed because the parameter showStyleIcon hides the method of that
        // name.
        RZCharacterIconSprite::showStyleIcon(showStyleIcon || isCoop || isArena);
    }
    // An icon that shows no plus number gets none from sorting; one that does has it replaced by
    // the sum with the coop bonus.
    if (isCoop && getPart(PART_PLUS)) {
        addPlusNumberWithCoop();
    }
}

void RZCharacterIconSprite::updateDisplayStyleByFriendSortOrder(int friendSortOrder, bool animate) {
    if (m_character) {
        updateDisplayStyle(getFriendDisplayStyle(friendSortOrder), animate);
        showTypeIcon(friendSortOrder == 10 || friendSortOrder == 11);
    }
}

void RZCharacterIconSprite::addPlusNumber() {
    addPlusNumber(m_character ? m_character->getTotalPlus() : 0);
}

void RZCharacterIconSprite::addPlusNumber(int plus) {
    addPlusNumberWithCoop(plus, 0);
}

void RZCharacterIconSprite::addPlusNumberWithCoop() {
    if (m_character) {
        addPlusNumberWithCoop(m_character->getTotalPlus(), m_character->getCoopPlusStamina() +
                                                               m_character->getCoopPlusAttack() +
                                                               m_character->getCoopPlusHealing());
    }
}

void RZCharacterIconSprite::addPlusNumberWithCoop(int plus, int coop) {
    constexpr int kMost = 999;
    // Any coop bonus gives one red sum, capped at 999: 950 and 80 show +999. Without one the plain
    // number is drawn with no cap here. When neither is above 0 nothing changes, and a number
    // already shown stays until removePlusNumber().
    if (coop > 0) {
        setPart(
            PART_PLUS,
            createIconNumber('+', std::min(plus + coop, kMost), RZLabelAtlas::FONT_TYPE_STATUS_RED),
            {30, 42}, {0.5f, 0});
    } else if (plus > 0) {
        setPart(PART_PLUS, createPlusNumberLabel(plus), {30, 42}, {0.5f, 0});
    }
}

void RZCharacterIconSprite::removePlusNumber() {
    removePart(PART_PLUS);
}

Node* RZCharacterIconSprite::createPlusNumberLabel(int plus) {
    return createIconNumber('+', plus, RZLabelAtlas::FONT_TYPE_STATUS_PLUS);
}

void RZCharacterIconSprite::addMultipliedNumber() {
    addMultipliedNumber(m_character ? m_character->quantity : 0);
}

void RZCharacterIconSprite::addMultipliedNumber(int quantity) {
    constexpr int kMost = 9'999;
    // A quantity of 9999 is still drawn; 10000 is logged and left out. One or fewer needs no
    // number.
    if (quantity > kMost) {
        logMessage(LogLevel::Error, "RZCharacterIconSprite", "no room for %d of a character",
                   quantity);
    } else if (quantity > 1) {
        setPart(PART_MULTIPLIED,
                createIconNumber('*', quantity, RZLabelAtlas::FONT_TYPE_NUMBER_SKILLBOOKS),
                {29, 40.5f}, {0.5f, 0});
    }
}

void RZCharacterIconSprite::removeMultipliedNumber() {
    removePart(PART_MULTIPLIED);
}

void RZCharacterIconSprite::addTeamSkillCount() {
    addTeamSkillCount(m_character ? static_cast<int>(m_character->getActiveOptionSkills().size())
                                  : 0);
}

void RZCharacterIconSprite::addTeamSkillCount(int count) {
    // Only counts from 1 to 5 get a badge. One that is there stays, so a new count needs the part
    // removed first, unlike the plus number, which is replaced.
    if (count < 1 || count > 5 || getPart(PART_TEAM_SKILLS)) {
        return;
    }
    Sprite* badge = UtilityForLayout::safeCreateForCCSprite("teamskill_sum_bg.png");
    Sprite* number =
        UtilityForLayout::safeCreateForCCSprite(formatText("teamskill_sum_%02d.png", count));
    number->setAnchorPoint({0, 0});
    // As a child of the badge the number moves and goes with it, and one part number serves for
    // both. A count of 3 takes teamskill_sum_03.png.
    badge->addChild(number);
    setPart(PART_TEAM_SKILLS, badge, {-4, -4}, {0, 0});
}

// The node is only returned, not added to the icon, so the caller has to place it. Without a
// character the second number is 0.
Node* RZCharacterIconSprite::createQuantityLabel(int chosen, const Size& size) const {
    Node* node = Node::create();
    auto* label = RZLabelTTF::createNormalFont(
        formatText("%d / %d", chosen, m_character ? m_character->quantity : 0),
        RZLabelTTF::FONT_PATTERN_9);
    label->setPosition({size.width / 2, size.height - 10});
    node->addChild(label);
    return node;
}

// ---- clock ----

double RZCharacterIconSprite::Pulse::advance(float dt) {
    // Half a sine wave over the period, then dark for the pause. With a period of 2 and a pause of
    // 1, phase 1 gives 1 and phase 2.5 gives 0. Callers check that period is above 0, since fmod
    // by zero would put a NaN into phase for good.
    phase = std::fmod(phase + dt, period + pause);
    return phase < period ? std::sin(std::numbers::pi * phase / period) : 0;
}

void RZCharacterIconSprite::selfUpdate() {
    // Ten steps a second. A list must not call updateAnimation() on such an icon as well, or its
    // clock would run too fast.
    schedule(&RZCharacterIconSprite::tick, 0.1f);
}

void RZCharacterIconSprite::updateAnimation(float dt) {
    m_time = std::fmod(m_time + dt, kDay);
    updateGlows(dt);
    // A label that moves by itself follows m_labelTime; setting it from m_time too would make it
    // flicker between two places in the round.
    if (!m_isLabelTicking) {
        updateLabel(m_time);
    }
    updateTopRight();
    updateTexts(dt);
    updateChildIcon(dt);
    updateExceedIcon(dt);
}

void RZCharacterIconSprite::updateGlows(float dt) {
    // Brightness is least + change * t, with t going from 0 to 1 and back. The overlap marks stay
    // between 0.7 and 1, while a negative least keeps the coin's glow dark until t has passed 0.2.
    static constexpr struct {
        int part;
        double least;
        double change;
    } kGlows[] = {
        {PART_EVOLUTION_GLOW, 0, 1},         {PART_SAME_SKILL_GLOW, 0.2, 0.6},
        {PART_GROWING_FRAME, 0, 1},          {PART_COIN_GLOW, -0.2, 1},
        {PART_OVERLAP_ARROW, 0.7, 0.3},      {PART_OVERLAP_LINE_UPPER, 0.7, 0.3},
        {PART_OVERLAP_LINE_LOWER, 0.7, 0.3},
    };
    if (m_glow.period > 0) {
        // Advanced once for all these parts, which keeps them in step; a call for each part would
        // speed the pulse up.
        const double t = m_glow.advance(dt);
        for (const auto& glow : kGlows) {
            setPartBrightness(glow.part, glow.least + glow.change * t);
        }
        // Falls from 0.75 to 0 at the middle of t and rises to 0.75 again, so this glow goes dark
        // twice in a pulse, once on the way up and once on the way down.
        setPartBrightness(PART_POTENTIAL_GLOW, std::abs(t - 0.5) * 1.5);
    }
    if (m_extensionFrame.period > 0) {
        setPartBrightness(PART_EXTENSION_MAX_FRAME, 0.2 + 0.8 * m_extensionFrame.advance(dt));
    }
    if (m_boost.period > 0) {
        setPartBrightness(PART_BOOST_COVER, 0.2 + 0.8 * m_boost.advance(dt));
    }
}

void RZCharacterIconSprite::updateTexts(float dt) {
    if (m_duplicate.period > 0) {
        setPartBrightness(PART_DUPLICATE, m_duplicate.advance(dt));
    }
    if (m_recommended.period > 0) {
        setPartBrightness(PART_RECOMMENDED, m_recommended.advance(dt));
    }
}

void RZCharacterIconSprite::updateChildIcon(float dt) {
    const Node* child = getPart(PART_CHILD_ICON);
    // While the child's icon is hidden its pulse stands still and the type icons are left alone.
    if (child && child->isVisible() && m_child.period > 0) {
        const double t = m_child.advance(dt);
        setPartBrightness(PART_CHILD_ICON, t);
        // The type icons fade by as much as the child's icon gains: at t = 0.25 they are at 0.75.
        setPartBrightness(PART_TYPE, 1 - t);
        setPartBrightness(PART_SUB_TYPE, 1 - t);
    }
}

// The favourite's star and the limit breaks have the same corner.
void RZCharacterIconSprite::updateTopRight() {
    const Node* star = getPart(PART_FAVORITE);
    if (star && star->isVisible() && getPart(PART_LIMIT_BREAK)) {
        const auto [first, second] = takeTurns(m_time);
        setPartBrightness(PART_FAVORITE, first);
        setPartBrightness(PART_LIMIT_BREAK, second);
    } else {
        // Run even when just one of them is there, because it may have been left half faded when
        // the other went or was hidden.
        setPartBrightness(PART_FAVORITE, 1);
        setPartBrightness(PART_LIMIT_BREAK, 1);
    }
}

// The cross bursts six times in a round; the icon comes with the first burst and goes with the
// fourth.
void RZCharacterIconSprite::updateExceedIcon(float dt) {
    Node* icon = getPart(PART_EXCEED_ICON);
    Node* cross = getPart(PART_EXCEED_CROSS);
    Node* effect = getPart(PART_EXCEED_EFFECT);
    if (!icon || !cross || !effect || !m_isExceedVisible) {
        return;
    }
    constexpr float kGrowing = 0.3125f;  // until the cross begins to fade
    constexpr float kFading = 0.5f;
    constexpr float kBurst = kGrowing + kFading;
    // A burst lasts 0.8125 seconds and the whole round 4.875.
    m_exceedTime = std::fmod(m_exceedTime + dt, 6 * kBurst);
    const float t = std::fmod(m_exceedTime, kBurst);
    // Stays 0 while the cross grows and then rises to 1: at t = 0.5625 it is 0.25 / 0.5 = 0.5.
    const float faded = std::clamp((t - kGrowing) / kFading, 0.0f, 1.0f);
    cross->setScale(std::min(t / 0.75f, 1.0f) * 1.2f);
    setPartBrightness(PART_EXCEED_CROSS, 1 - faded);
    effect->setScale(faded > 0 ? 1.1f - 0.1f * faded : 1 + 0.1f * t / kFading);
    icon->setScale(1);
    const float leaving = m_exceedTime - 3 * kBurst;
    // The clamp in setPartBrightness() shapes this. The time itself serves as brightness for the
    // first second, then the icon stays full until 2.4375. At 3 it is down to 1 - 0.5625 = 0.4375,
    // and from 3.4375 to the end of the round it is dark.
    setPartBrightness(PART_EXCEED_ICON, leaving > 0 ? 1 - leaving : m_exceedTime);
}
