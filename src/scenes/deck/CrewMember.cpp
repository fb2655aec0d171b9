/*
 * Builds one place of a crew as a node: frame, figures, icon, captain's sign and supporter, from
 * layouts chosen by the crew's format and the slot. init() reads the crew once and keeps only the
 * format, the slot and whether the place is empty; the areas for touches are worked out from these
 * on request. The children stand at the coordinates that the layouts give for the screen, so the
 * node itself stays at the origin unless squeeze() scales and moves it. The areas pass through
 * toScreen() for that reason.
 */
#include "scenes/deck/CrewMember.h"

#include <cmath>

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterDataFactory.h"
#include "data/coop/CoopFigures.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewParts.h"
#include "text/deck_edit.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/deck_edit_scene.h"
#include "ui/layout/multi_quest_event_deck_edit_scene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZNodeAnimator.h"

using namespace rzlayout::deck_edit_scene;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::createSpriteFromRZLayout;
using UtilityForLayout::safeCreateForCCSprite;

namespace coop = rzlayout::multi_quest_event_deck_edit_scene;
namespace text = rzresource::deck_edit;

namespace {

struct Places {
    const rzlayout::Layout& frame;
    const rzlayout::Layout& icon;
    const rzlayout::Layout& supporter;
};

// The slot is an index without a check: 0 to 4 in the usual table, 0 to 5 in the one for two.
// Every format other than DECK_FORMAT_MULTI_QUEST gets the usual table.
const Places& placesOf(DECK_FORMAT format, int slot) {
    static const Places usual[] = {
        {CHARACTER_1_FRAME, CHARACTER_1_ICON, SUPPORT_CHARACTER_1_ICON},
        {CHARACTER_2_FRAME, CHARACTER_2_ICON, SUPPORT_CHARACTER_2_ICON},
        {CHARACTER_3_FRAME, CHARACTER_3_ICON, SUPPORT_CHARACTER_3_ICON},
        {CHARACTER_4_FRAME, CHARACTER_4_ICON, SUPPORT_CHARACTER_4_ICON},
        {CHARACTER_5_FRAME, CHARACTER_5_ICON, SUPPORT_CHARACTER_5_ICON},
    };
    static const Places forTwo[] = {
        {coop::CHARACTER_1_FRAME, coop::CHARACTER_1_ICON, coop::SUPPORT_CHARACTER_1_ICON},
        {coop::CHARACTER_2_FRAME, coop::CHARACTER_2_ICON, coop::SUPPORT_CHARACTER_2_ICON},
        {coop::CHARACTER_3_FRAME, coop::CHARACTER_3_ICON, coop::SUPPORT_CHARACTER_3_ICON},
        {coop::CHARACTER_4_FRAME, coop::CHARACTER_4_ICON, coop::SUPPORT_CHARACTER_4_ICON},
        {coop::CHARACTER_5_FRAME, coop::CHARACTER_5_ICON, coop::SUPPORT_CHARACTER_5_ICON},
        {coop::CHARACTER_6_FRAME, coop::CHARACTER_6_ICON, coop::SUPPORT_CHARACTER_6_ICON},
    };
    return format == DECK_FORMAT_MULTI_QUEST ? forTwo[slot] : usual[slot];
}

// Adds a number on a sprite that lies at "origin". The layout counts from the screen's corner.
void addNumber(Node* parent, const rzresource::RZLabelAtlasResource& look, int number,
               const rzlayout::Layout& place, const Point& origin) {
    RZLabelAtlas* label =
        RZLabelAtlas::create(formatText(look.get(), number), look.fontType.current());
    label->setPosition(place.getPointChangeOrigin(origin));
    parent->addChild(label);
}

// Value and plus can be changed, because addFigures() may put in the figures for two players while
// the places stay as they are.
struct Figure {
    int value;
    int plus;
    const rzlayout::Layout& place;
    const rzlayout::Layout& plusPlace;
};

}  // namespace

CrewMember* CrewMember::create(const Deck& crew, int slot) {
    return engine::make<CrewMember>(crew, slot);
}

bool CrewMember::init(const Deck& crew, int slot) {
    if (!Node::init()) {
        return false;
    }
    m_format = crew.getFormat();
    m_slot = slot;
    const DeckCharacter& member = crew.getCharacterData(slot);
    // An empty place is drawn with the blank character, so the methods below always have somebody
    // to read from. m_isEmpty must be set before they run, since they leave out parts by it.
    const CharacterDataDetail& shown = member ? *member : CharacterDataFactory::getBlankCharacter();
    m_isEmpty = !member;
    Sprite* frame = createSpriteFromRZLayout(placesOf(m_format, slot).frame);
    addChild(frame);
    addFigures(shown, frame);
    addIcon(shown);
    if (slot == Deck::CAPTAIN) {
        engine::Sprite* sign = createSpriteFromRZLayout(DECK_CAPTAIN_LABEL);
        if (m_format == DECK_FORMAT_MULTI_QUEST) {
            // In crews for two the figures begin higher, so the sign moves over the icon.
            constexpr engine::Point kOverIcon{-52, -1};
            sign->setPosition(sign->getPosition() + kOverIcon);
        }
        addChild(sign, RZCharacterIconSprite::getMaxZOrder());
    }
    if (!isCoopCaptain()) {
        addSupporter(crew.getSupportCharacterData(slot).get());
    }
    squeeze();
    return true;
}

// Crews for two have three members on the left, where others have two.
void CrewMember::squeeze() {
    constexpr int kFirst = 3;
    constexpr float kScale = 0.75f;
    constexpr Point kCorner{13, 168};
    constexpr float kStep = 44;
    if (m_format == DECK_FORMAT_MULTI_QUEST && m_slot >= kFirst) {
        // Slot 3 goes to (13, 168), slot 4 to (13, 212) and slot 5 to (13, 256).
        const Point corner{kCorner.x, kCorner.y + kStep * static_cast<float>(m_slot - kFirst)};
        const Point usual = placesOf(m_format, m_slot).frame.getPoint();
        setAnchorPoint({0, 0});
        setScale(kScale);
        // Scaling also pulls the frame towards the node's origin, so its shrunken point is taken
        // off again. A frame at x = 100 would appear at 75; with the node at 13 - 75 = -62 it
        // appears at 13, as wanted.
        setPosition(corner - Point{usual.x * kScale, usual.y * kScale});
    }
}

// Does to a rectangle what squeeze() does to the children: first the scale, then the shift. With a
// scale of 0.75 and the node at x = -62, a left edge at 100 comes out at 13 and a width of 80
// becomes 60. A member that wasn't squeezed has scale 1, so his rectangle keeps its size.
engine::Rect CrewMember::toScreen(const engine::Rect& rect) const {
    const float scale = getScale();
    const Point corner = getPosition() + Point{rect.origin().x * scale, rect.origin().y * scale};
    return {corner, {rect.width * scale, rect.height * scale}};
}

engine::Rect CrewMember::getArea() const {
    return toScreen(getPlace().getRect());
}

engine::Rect CrewMember::getSupporterArea() const {
    return toScreen(getSupporterPlace(m_format, m_slot).getRect());
}

// Several things hang on this: the red plus figures, the figures for two, the picture in place of
// the cost, the luck, and that no supporter is added. They have to change together.
bool CrewMember::isCoopCaptain() const {
    return m_format == DECK_FORMAT_MULTI_QUEST && m_slot == Deck::MULTI_BATTLE_LEADER;
}

const rzlayout::Layout& CrewMember::getPlace() const {
    return placesOf(m_format, m_slot).icon;
}

// This is the bare layout, before squeeze(). For slots 3 to 5 of a crew for two it is not where
// the supporter appears; getSupporterArea() tells that.
const rzlayout::Layout& CrewMember::getSupporterPlace(DECK_FORMAT format, int slot) {
    return placesOf(format, slot).supporter;
}

void CrewMember::addFigures(const CharacterDataDetail& member, Node* frame) {
    // The layouts place the figures as they lie on the fifth frame, so its point serves as the
    // origin for every slot and both formats. Taking the captain's offset from the origin moves
    // his figures by that offset: with a frame at 200 and an offset of 10, a figure at 250 lands
    // at 60 instead of 50.
    Point origin = CHARACTER_5_FRAME.getPoint();
    if (m_slot == Deck::CAPTAIN) {
        origin = origin - CAPTAIN_FIX_LAYOUT.getPoint();
    }
    const bool isRed = isCoopCaptain();
    Figure figures[] = {
        {member.health, member.healthPlus, CHARACTER_STATUS_HEALTH,
         isRed ? CHARACTER_STATUS_HEALTH_PLUS_RED : CHARACTER_STATUS_HEALTH_PLUS},
        {member.attackDamage, member.attackDamagePlus, CHARACTER_STATUS_ATTACK,
         isRed ? CHARACTER_STATUS_ATTACK_PLUS_RED : CHARACTER_STATUS_ATTACK_PLUS},
        {member.restoration, member.restorationPlus, CHARACTER_STATUS_RESTORATION,
         isRed ? CHARACTER_STATUS_RESTORATION_PLUS_RED : CHARACTER_STATUS_RESTORATION_PLUS},
    };
    // Without figures for two the usual values stay, though still with the red layouts chosen
    // above.
    if (const auto own =
            isCoopCaptain() && !m_isEmpty ? getCoopFigures(member, member) : std::nullopt) {
        // The order must match the figures above, health, attack, restoration, because the loop
        // pairs them by index.
        const int plus[] = {member.getCoopPlusStamina(), member.getCoopPlusAttack(),
                            member.getCoopPlusHealing()};
        figures[0].value = own->health;
        figures[1].value = own->attack;
        figures[2].value = own->restoration;
        for (int i = 0; i < 3; ++i) {
            figures[i].plus = plus[i];
        }
    }
    for (const Figure& figure : figures) {
        RZNodeAnimator* number = UtilityForCharacter::generateLabelForPlusOnAtlas(
            figure.value, figure.plus, figure.place, figure.plusPlace,
            RZLabelAtlas::FONT_TYPE_NUMBER_14_2);
        // The frame becomes the parent, so the place on the screen is turned into one on the
        // frame.
        number->setPosition(figure.place.getPointChangeOrigin(origin));
        number->startAnimation();
        frame->addChild(number);
    }
    addNumber(frame, text::CHARACTER_COBMO, member.comboNum, CHARACTER_STATUS_COMBO, origin);
    frame->addChild(createSpriteFromRZLayout(CHARACTER_STATUS_NAME, origin));
    // The captain for two ends here, before the cost and the label for a member skill. An empty
    // place still gets the picture, but no luck.
    if (isCoopCaptain()) {
        Sprite* free = safeCreateForCCSprite("deck_edit_cost_free.png");
        free->setPosition({126, 36.3f});
        frame->addChild(free);
        if (!m_isEmpty) {
            // Below the sign for the cost.
            constexpr Point kLuck{137, 16};
            Node* luck = member.isMaxLuck()
                             ? safeCreateForCCSprite("fight_together_text_luck_max.png")
                             : static_cast<Node*>(
                                   RZLabelAtlas::create(std::to_string(member.getLuck()),
                                                        RZLabelAtlas::FONT_TYPE_NUMBER_22_YELLOW));
            if (luck) {
                UtilityForKorvel::addChildAt(frame, luck, kLuck, {1, 0.5f});
            }
        }
        return;
    }
    addNumber(frame, text::CHARACTER_COST, member.cost, CHARACTER_STATUS_COST, origin);
    // A captain gets no such label, even if he has a member skill.
    if (m_slot != Deck::CAPTAIN && member.hasMemberSkill()) {
        frame->addChild(createSpriteFromRZLayout(DECK_MEMBERSKILL_LABEL, origin),
                        RZCharacterIconSprite::getMaxZOrder());
    }
}

void CrewMember::addIcon(const CharacterDataDetail& member) {
    m_icon = UtilityForCharacter::createNormalCharacterIconSprite(member, getPlace());
    addChild(m_icon);
    // The marks below describe a real character, so an empty place keeps the bare icon. getIcon()
    // still has something to return.
    if (m_isEmpty) {
        return;
    }
    m_icon->updateDisplayStyle(DISPLAY_STYLE_DEFAULT, true);
    // Follows the same condition as the figures, so that the icon and the numbers on the frame
    // agree.
    isCoopCaptain() ? m_icon->addPlusNumberWithCoop() : m_icon->addPlusNumber();
    m_icon->addTeamSkillCount();
    m_icon->addLimitBreakSequenceIcon();
    m_icon->addPotentialSkillsLevelMaxFrame();
    if (member.hasChildCharacters) {
        m_icon->addMultipleCharacterChildIcon();
    }
    m_icon->addCanExceedAttributeIcon();
    m_icon->addCanExceedTypeIcon();
    m_icon->addCanExceedMultipleIcon();
    m_icon->showTypeIcon(true);
    m_icon->addEffectPencilDeck();
    m_icon->selfUpdate();
}

// Has three outcomes. If the member's own place is empty, only a blank icon appears. If he has no
// supporter, a plus or a lock lies over the blank icon, depending on whether supporters are
// available to the player. Otherwise the supporter's icon comes with level and cost.
void CrewMember::addSupporter(const CharacterDataDetail* supporter) {
    constexpr float kScale = 0.54f;
    constexpr float kLabelAbove = 20;
    const Point center = getSupporterPlace(m_format, m_slot).getCenterPoint();
    m_supporterIcon = UtilityForCharacter::createNormalCharacterIconSprite(
        supporter ? supporter->characterId : CharacterDataLite::BLANK_CHARACTER_ID);
    m_supporterIcon->setPosition(center);
    m_supporterIcon->setScale(kScale);
    addChild(m_supporterIcon);
    if (m_isEmpty) {
        return;
    }
    if (!supporter) {
        const bool isAvailable = UserDataManager::getInstance().isAvailableSupportCharacter();
        Sprite* place = safeCreateForCCSprite(isAvailable ? text::SUPPORT_PLUS.get()
                                                          : "deck_edit_character_frame_lock.png");
        place->setPosition(center);
        addChild(place);
    } else {
        // There may be no icon for the level; the supporter is then shown without one.
        if (Node* level = UtilityForCharacter::createSupportLevelIcon(*supporter)) {
            m_supporterIcon->addChild(level);
        }
        // Rounds down to whole coordinates: a center of (100.5, 60.7) gives the corner (55, 34).
        // The cost then has a field from x = 55 to 97 and is aligned to its right, so the last
        // digit stays in place however long the number is. The bar's field lies 15 further left,
        // from 40 to 82.
        const Point corner{std::floor(center.x - 45), std::floor(center.y - 26)};
        const auto add = [&](const rzresource::RZLabelAtlasResource& look, const std::string& value,
                             float x) {
            RZLabelAtlas* label = RZLabelAtlas::create(value, look.fontType.current());
            label->setPosition({x, corner.y});
            label->setAlignment({x, corner.y, 42, 18}, FontCodes::FONT_ALIGNMENT_RIGHT);
            addChild(label);
        };
        add(text::SUPPORT_CHARACTER_COST_BAR, text::SUPPORT_CHARACTER_COST_BAR, corner.x - 15);
        add(text::SUPPORT_CHARACTER_COST,
            formatText(text::SUPPORT_CHARACTER_COST.get(), supporter->cost), corner.x);
    }
    // Reached with and without a supporter, so the label also stands over the plus and the lock.
    Sprite* label = safeCreateForCCSprite(text::SUPPORT_LABEL.get());
    label->setPosition({center.x, center.y + kLabelAbove});
    addChild(label);
}
