/*
 * Builds the card of a crew from two parts: a Look, which says where things stand, and a Content,
 * which says what stands there. The looks are static and shared, and a card holds just a pointer
 * to its own. build() adds the children from back to front: plate, pictures with the figure behind
 * all but the first, icons, lines and whatever "finish" adds. Along the way it fills m_areas,
 * whose order decides which area a finger finds first.
 */
#include "scenes/arena/FighterCard.h"

#include <algorithm>
#include <utility>

#include "data/character/EventCharacterBoosts.h"
#include "engine/Sprite.h"
#include "scenes/arena/ArenaMember.h"
#include "ui/animation/UIAnimation.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/zurovez_eraro_rival_confirm_scene.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using engine::Node;
using engine::Sprite;

// Both lists differ in the place of the figure alone. Its address is kept in the look, so the
// layout has to live as long as the look does. The places follow the order of the members: five
// main ones, then three sub ones.
static FighterCard::Look lookInList(const rzlayout::Layout& figure) {
    using namespace rzlayout::zurovez_eraro_rival_select_scene;
    return {.places = {&N_MAIN_CHARACTER_00, &N_MAIN_CHARACTER_01, &N_MAIN_CHARACTER_02,
                       &N_MAIN_CHARACTER_03, &N_MAIN_CHARACTER_04, &N_SUB_CHARACTER_00,
                       &N_SUB_CHARACTER_01, &N_SUB_CHARACTER_02},
            .figure = &figure,
            .createFigure =
                [](const std::string& picture) {
                    constexpr float kScale = 0.8f;
                    return CCMask::createFromMiddle("ZurovezEraro_OpponentSelect_chara_mask.png",
                                                    picture, {-40, 0}, kScale);
                },
            .anchor = {0.5f, 0.5f},
            .size = {320, 112}};
}

const FighterCard::Look& FighterCard::inList() {
    static const Look look =
        lookInList(rzlayout::zurovez_eraro_rival_select_scene::N_RIVAL_CHARACTER_IMAGE);
    return look;
}

const FighterCard::Look& FighterCard::inListOfComputers() {
    static const Look look =
        lookInList(rzlayout::zurovez_eraro_rival_select_scene::N_CPU_CHARACTER_IMAGE);
    return look;
}

const FighterCard::Look& FighterCard::beforeFight() {
    using namespace rzlayout::zurovez_eraro_rival_confirm_scene;
    static const Look look{.places = {&N_MAIN_CHARACTER_1, &N_MAIN_CHARACTER_2, &N_MAIN_CHARACTER_3,
                                      &N_MAIN_CHARACTER_4, &N_MAIN_CHARACTER_5, &N_SUB_CHARACTER_1,
                                      &N_SUB_CHARACTER_2, &N_SUB_CHARACTER_3},
                           .figure = &N_CHARACTER_IMAGE,
                           .createFigure =
                               [](const std::string& picture) {
                                   constexpr engine::Point kInMask{-85, 25};
                                   return CCMask::createFromCorner(
                                       "ZurovezEraro_OpponentConfirm_mask_character2.png", picture,
                                       kInMask, 1, {0, 0});
                               },
                           .anchor = {0, 0},
                           .size = N_OPPONENT_PLATE_ORIGIN.getRect().size()};
    return look;
}

const FighterCard::Look& FighterCard::onEventPlate(EventPlate::Side side) {
    using Side = EventPlate::Side;
    // These looks have neither a figure nor a function to create one. A card that uses them must
    // come without pictures, because the first picture makes build() add the figure, and that
    // calls createFigure.
    static const Look own{.places = EventPlate::getPlaces(Side::Own), .size = EventPlate::SIZE};
    static const Look others{.places = EventPlate::getPlaces(Side::Other),
                             .size = EventPlate::SIZE};
    return side == Side::Own ? own : others;
}

FighterCard* FighterCard::create(Content content) {
    return engine::make<FighterCard>(std::move(content));
}

bool FighterCard::init(Content content) {
    if (!CrewPage::init()) {
        return false;
    }
    m_content = std::move(content);
    // The look has to be set by now; it is read here without a check, and again by build().
    setContentSize(m_content.look->size);
    return true;
}

// The areas are measured from the card's own corner, so a point has to be converted before it can
// be compared with them.
engine::Point FighterCard::toOwnPlace(const engine::Point& point) const {
    return convertToNodeSpace(point);
}

Node* FighterCard::add(const rzlayout::Layout& picture) {
    Sprite* const sprite = UtilityForLayout::createSpriteFromRZLayout(picture);
    addChild(sprite);
    return sprite;
}

Node* FighterCard::addFromCorner(const rzlayout::Layout& picture) {
    Node* const sprite = add(picture);
    sprite->setAnchorPoint({0, 0});
    return sprite;
}

void FighterCard::build() {
    if (m_content.createPlate) {
        addChild(m_content.createPlate());
    }
    for (const rzlayout::Layout* const picture : m_content.pictures) {
        add(*picture);
        // Compared by address, so the first layout must not be listed twice, or the figure would
        // be added twice. Without pictures there is no figure at all.
        if (picture == m_content.pictures.front()) {
            addFigure();
        }
    }
    addMembers();
    if (m_content.linesPlace) {
        OpponentPlate* const plate = OpponentPlate::create(m_content.lines);
        plate->setPosition(m_content.linesPlace->getPoint());
        addChild(plate);
        // Called without a check: whoever sets linesPlace must set "tell" too.
        m_content.tell(*plate);
    }
    if (m_content.finish) {
        // Runs after the icons' areas are in, but before that of the whole card. Thus isEmpty()
        // tells "finish" whether the crew has no members, even on a card that can be tapped.
        m_content.finish(*this);
    }
    if (m_content.tap) {
        constexpr float kPushed = 1.05f;
        // Comes last, so that the icons are found before the card around them. With three members
        // the card's area has index 3, and one that "finish" put in with addArea() moves it to 4.
        m_areas.push_back({.rect = {{}, m_content.look->size},
                           .tap = m_content.tap,
                           .press = [this](bool isDown) {
                               if (isDown) {
                                   UIAnimation::buttonPushActionWithScale(this, kPushed);
                               }
                           }});
    }
}

void FighterCard::addFigure() {
    // The figure shows the first member that is there, not the one in the first place: with places
    // 0 and 1 empty it is the member of place 2. An empty crew gets none.
    const auto first = std::ranges::find_if(
        m_content.members, [](const DeckCharacter& member) { return member != nullptr; });
    if (first != m_content.members.end()) {
        if (Node* const figure = createFigure(*m_content.look, (*first)->characterId)) {
            addChild(figure);
        }
    }
}

Node* FighterCard::createFigure(const Look& look, int characterId) {
    // An id of 0 or less gives no figure and doesn't touch the look's function. That function may
    // return null as well, which is why the result is checked again.
    Node* const figure =
        characterId > 0
            ? look.createFigure(UtilityForCharacter::getCharacterLiteSkillFilename(characterId))
            : nullptr;
    if (figure) {
        figure->setAnchorPoint(look.anchor);
        // What lands on this point depends on the look's anchor: the middle of the figure in the
        // lists, its lower left corner before a fight.
        figure->setPosition(look.figure->getCenterPoint());
    }
    return figure;
}

void FighterCard::addMembers() {
    // A member's index is also that of its place, so an empty place leaves a gap and the others
    // don't move up. It gets no area either.
    for (size_t place = 0; place < m_content.members.size(); ++place) {
        const DeckCharacter& member = m_content.members[place];
        if (!member) {
            continue;
        }
        const rzlayout::Layout& layout = *m_content.look->places[place];
        RZCharacterIconSprite* const icon =
            UtilityForCharacter::createNormalCharacterIconSprite(*member, layout);
        icon->setPosition(layout.getCenterPoint());
        icon->updateDisplayStyle(DISPLAY_STYLE_LEVEL, true);
        addGrowthMarks(*icon, m_content.showsArenaLimitBreaks);
        icon->showStyleIcon(true);
        if (EventCharacterBoosts::isBoostedInArena(member->characterId)) {
            icon->setMark(IconMark::ArenaBoost);
        }
        icon->selfUpdate();
        addChild(icon);
        // The member is captured by value, while "hold" is looked up in the card when the finger
        // rests. It is called without a check, so a card with members needs it.
        m_areas.push_back({.rect = layout.getRect(), .tap = {}, .hold = [this, member] {
                               m_content.hold(member);
                           }});
    }
}
