/*
 * Builds the strip with the player's attack crew for the lower edge of a list, numbers crews on
 * cards, and opens the close look at a member of either side. The strip is a snapshot of the
 * active deck, so it has to be built anew when the crew changes. Both close looks set up a
 * CharacterVisit and open it on the screen, but only while that isn't busy.
 */
#include "scenes/arena/OpponentCrewIcons.h"

#include "data/arena/CrewPower.h"
#include "data/character/EventCharacterBoosts.h"
#include "data/deck/ArenaDecks.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/arena/ArenaCrews.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_rival_select.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_rival_select_scene;
using engine::Node;

Node* createOwnCrewIcons(const rzlayout::Layout& caption, const std::string& standing,
                         FontCodes::FONT_PATTERN pattern) {
    // The index in the packed crew is the index here: five main places, then three for the
    // reserves. Both must keep the same order, and the crew can't have more members than there are
    // places.
    static const rzlayout::Layout* const places[]{
        &N_MYSELF_MAIN_CHARACTER_00, &N_MYSELF_MAIN_CHARACTER_01, &N_MYSELF_MAIN_CHARACTER_02,
        &N_MYSELF_MAIN_CHARACTER_03, &N_MYSELF_MAIN_CHARACTER_04, &N_MYSELF_SUB_CHARACTER_00,
        &N_MYSELF_SUB_CHARACTER_01,  &N_MYSELF_SUB_CHARACTER_02};
    Node* const own = engine::make<Node>();
    addPicture(*own, P_MYSELF_PLATE.getFilename(), P_MYSELF_PLATE.getPoint(), {0, 0});
    addPicture(*own, caption.getFilename(), caption.getCenterPoint(), {0, 0});
    const ArenaDeck& crew = ArenaDecks::getInstance().getActiveDeck(ArenaKind::Attack);
    const auto members = crew.getPacked();
    for (size_t place = 0; place < members.size(); ++place) {
        // Empty places are null and get no icon.
        if (const DeckCharacter& member = members[place]) {
            RZCharacterIconSprite* const icon =
                UtilityForCharacter::createNormalCharacterIconSprite(*member, *places[place]);
            icon->setPosition(places[place]->getCenterPoint());
            // The mark is set after the icon was made, so the icon has to update itself before it
            // shows.
            if (EventCharacterBoosts::isBoostedInArena(member->characterId)) {
                icon->setMark(IconMark::ArenaBoost);
                icon->selfUpdate();
            }
            own->addChild(icon);
        }
    }
    // Anchored at the lower right corner, so longer text grows to the left and its end stays in
    // place. A label that couldn't be created is skipped.
    const auto add = [own](Node* label, const rzlayout::Layout& place) {
        if (label) {
            label->setAnchorPoint({1, 0});
            label->setPosition(place.getPoint());
            own->addChild(label);
        }
    };
    add(RZLabelTTF::createWithColor(standing, pattern, FontCodes::FONT_COLOR_YELLOW),
        T_MYSELF_RANK);
    // Shows the power under the attack rules, the same kind of crew as in the icons above.
    const CrewPower power = getCrewPower(crew, getArenaRules(ArenaKind::Attack));
    add(RZLabelAtlas::create(std::to_string(power.withRules),
                             RZLabelAtlas::FONT_TYPE_NUMBER_16_COMBAT_POWER,
                             RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_YELLOW)),
        T_MYSELF_POWER);
    return own;
}

void addCrewNumber(Node& card, const engine::Point& middle, size_t index, size_t count) {
    const auto& look = rzresource::zurovez_eraro_rival_select::PLATE_DECK_NO;
    if (RZLabelAtlas* const number = addNumber(card, look.fontType.current(), middle, 0)) {
        // Replaces the 0 with which the label was made. The index counts from zero and people from
        // one: index 1 of 3 crews is written with 2 and 3.
        number->setString(
            formatText(look.get(), static_cast<int>(index) + 1, static_cast<int>(count)));
    }
}

void showOpponentsMember(RZNormalScene& screen, ArenaKind kind, const DeckCharacter& member,
                         bool hasLeader) {
    // While the screen is busy the touch is dropped without a sound. The member is dereferenced
    // below, so callers must not pass an empty place.
    if (!screen.isBusy()) {
        SoundManager::playTapSE();
        CharacterVisit visit = CharacterVisit::somebodyElses();
        visit.from = ArenaCrews::placeOf(kind);
        visit.isGpLeader = hasLeader;
        visit.of(*member).open(screen);
    }
}

void showOwnMember(RZNormalScene& screen, ArenaKind kind, const DeckCharacter& member,
                   bool isOnTrail) {
    if (!screen.isBusy()) {
        SoundManager::playTapSE();
        CharacterVisit visit = CharacterVisit::picker();
        visit.from = ArenaCrews::placeOf(kind);
        // The player may look at his member here but not strengthen him; on a trail the plain
        // power is shown.
        visit.canGrow = false;
        visit.showsPlainPower = isOnTrail;
        visit.of(*member).open(screen);
    }
}
