/*
 * Draws a crew for two as a panel: ship, leader's line, six members with their supporters, and the
 * owner's plate on top. CoopCrewPanel reads the crew while it is set up and keeps no pointer to
 * it, so a changed crew needs a new panel. Without a crew the same places are filled with empty
 * icons. CoopCrewPage wraps such a panel around one of the player's own crews, which it looks up
 * by number each time it is built.
 */
#include "scenes/coop/CoopCrewPanel.h"

#include "data/character/CharacterDataDetail.h"
#include "data/deck/DeckManager.h"
#include "data/ship/ShipData.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewParts.h"
#include "text/FontCodes.h"
#include "text/multi_quest_event_room_matching.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/coop/CoopParts.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"

using engine::Node;
using engine::Point;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace text = rzresource::multi_quest_event_room_matching;

namespace {

constexpr Point kCorner{0, 0};

// Where one member of the crew stands. All points are lower left corners on the panel's plate.
struct Place {
    int slot;
    Point icon;
    float scale;
    Point supporter;  // of the captain of both there is none
};
constexpr Place kPlaces[] = {
    {Deck::MULTI_BATTLE_LEADER, {12, 50}, 0.8f, {}},
    {Deck::CAPTAIN, {62, 36}, 0.8f, {72, 4}},
    {2, {111, 36}, 0.7f, {117, 4}},
    {3, {152, 36}, 0.7f, {158, 4}},
    {4, {193, 36}, 0.7f, {199, 4}},
    {5, {234, 36}, 0.7f, {240, 4}},
};
constexpr float kSupporterScale = 0.5f;

// The character must not be null, as it is dereferenced at once. The leader's slot differs from
// the others in two ways: it shows the plus number for coop, and it alone shows the style icon.
void addIcon(Node* panel, const DeckCharacter& character, int slot, const Point& place,
             float scale) {
    RZCharacterIconSprite* icon = RZCharacterIconSprite::create(*character);
    icon->updateDisplayStyle(DISPLAY_STYLE_DEFAULT, true);
    slot == Deck::MULTI_BATTLE_LEADER ? icon->addPlusNumberWithCoop() : icon->addPlusNumber();
    icon->addTeamSkillCount();
    icon->addLimitBreakSequenceIcon();
    icon->addPotentialSkillsLevelMaxFrame();
    if (character->hasChildCharacters) {
        icon->addMultipleCharacterChildIcon();
    }
    icon->addCanExceedAttributeIcon();
    icon->addCanExceedTypeIcon();
    icon->addCanExceedMultipleIcon();
    icon->showTypeIcon(true);
    icon->showStyleIcon(slot == Deck::MULTI_BATTLE_LEADER);
    icon->addEffectPencilDeck();
    icon->selfUpdate();
    icon->setScale(scale);
    addChildAt(panel, icon, place, kCorner);
}

// The id -1 stands for no character here.
void addEmptyIcon(Node* panel, const Point& place, float scale) {
    RZCharacterIconSprite* icon = UtilityForCharacter::createNormalCharacterIconSprite(-1);
    icon->setScale(scale);
    addChildAt(panel, icon, place, kCorner);
}

}  // namespace

CoopCrewPanel* CoopCrewPanel::create(const Deck* crew, const Owner& owner) {
    return engine::make<CoopCrewPanel>(crew, owner);
}

bool CoopCrewPanel::init(const Deck* crew, const Owner& owner) {
    m_plate = safeCreateForCCSprite("fight_together_base_matching_deckselect.png");
    addChildAt(this, m_plate, {0, 0}, kCorner);
    // Ship 0 means that there is none, be it that the crew is missing or that it has no ship, and
    // then no picture is added.
    if (const int ship = crew ? crew->getShipId() : 0) {
        addChildAt(m_plate,
                   safeCreateForCCSprite(
                       UtilityForShip::getShipFilename(ship, UtilityForShip::PICTURE_SIDE_BOW)),
                   {-4, 102}, kCorner);
    }
    // addLeader() dereferences the leader without a test of its own, so it may only be called
    // after this one. The text for an unknown leader takes the same area that his name would fill.
    const DeckCharacter leader = crew ? crew->getMultiBattleLeaderCharacterData() : nullptr;
    if (leader) {
        addLeader(*crew);
    } else {
        CoopParts::addLine(m_plate, text::UNKNOWN_STR, {108, 89, 104, 10},
                           FontCodes::FONT_PATTERN_10);
    }
    addMembers(crew);
    addOwner(owner);
    return Node::init();
}

void CoopCrewPanel::addLeader(const Deck& crew) {
    const CharacterDataDetail& leader = *crew.getMultiBattleLeaderCharacterData();
    CoopParts::addLine(m_plate, leader.name, {108, 89, 104, 10}, FontCodes::FONT_PATTERN_10);
    const auto addSign = [this](const std::string& picture, float x, float scale) {
        Node* sign = safeCreateForCCSprite(picture);
        sign->setScale(scale);
        addChildAt(m_plate, sign, {x, 86}, kCorner);
    };
    addSign(UtilityForCharacter::getQuestAttributeIconFilename(leader.getCoopAttribute()), 215,
            0.7f);
    // Each type has a fixed place, and type 0 means none. A leader with a single type leaves the
    // place at 245 empty, and the style sign stays at 258.
    const std::pair<int, float> types[] = {{leader.characterType, 232},
                                           {leader.subCharacterType, 245}};
    for (const auto& [type, x] : types) {
        if (type != 0) {
            addSign("common_typ_icn_" + std::to_string(type) + ".png", x, 1);
        }
    }
    if (leader.piratesStyle != 0) {
        // Styles are padded to two digits, so style 3 uses common_style_icon_03.png, while the
        // type pictures above go without padding.
        addSign(formatText("common_style_icon_%02d.png", leader.piratesStyle), 258, 0.9f);
    }
    CoopParts::addLuck(m_plate, leader, 70, 100, 93);
}

void CoopCrewPanel::addMembers(const Deck* crew) {
    // A missing crew and an empty slot look different. Without a crew, all six places get an empty
    // icon, and five of them a small one for the supporter. In a known crew, a slot without a
    // member stays bare.
    for (const Place& place : kPlaces) {
        const bool hasSupporter = place.slot != Deck::MULTI_BATTLE_LEADER;
        if (!crew) {
            addEmptyIcon(m_plate, place.icon, place.scale);
            if (hasSupporter) {
                addEmptyIcon(m_plate, place.supporter, kSupporterScale);
            }
            continue;
        }
        if (const DeckCharacter& member = crew->getCharacterData(place.slot)) {
            addIcon(m_plate, member, place.slot, place.icon, place.scale);
        }
        // The supporter is looked up apart from the member, so he is shown even if the slot itself
        // is empty.
        if (const DeckCharacter& supporter = crew->getSupportCharacterData(place.slot)) {
            RZCharacterIconSprite* icon =
                UtilityForCharacter::createNormalCharacterIconSprite(supporter->characterId);
            icon->setScale(kSupporterScale);
            // The level hangs on the icon, not on the plate, so it shrinks to half size with it.
            if (Node* level = UtilityForCharacter::createSupportLevelIcon(*supporter)) {
                icon->addChild(level);
            }
            addChildAt(m_plate, icon, place.supporter, kCorner);
        }
    }
}

void CoopCrewPanel::addOwner(const Owner& owner) {
    Node* plate = safeCreateForCCSprite(owner.isMe ? "fight_together_base_user_name_self.png"
                                                   : "fight_together_base_user_name_ally.png");
    addChildAt(m_plate, plate, {39, 100}, kCorner);
    // An empty name means that nobody has joined yet: the waiting text takes its place, and the
    // last argument turns false. The area counts from the corner of the name's own plate.
    CoopParts::addLine(plate, owner.name.empty() ? text::WAITING_GUEST_PLAYER.get() : owner.name,
                       {23, 7, 148, 10}, FontCodes::FONT_PATTERN_10, !owner.name.empty());
    if (owner.isMe) {
        addChildAt(m_plate, safeCreateForCCSprite("fight_together_label_you.png"), {240, 106},
                   kCorner);
    }
}

// ---- the player's own ---------------------------------------------------------------------------

CoopCrewPage* CoopCrewPage::create(size_t number) {
    return engine::make<CoopCrewPage>(number);
}

bool CoopCrewPage::init(size_t number) {
    // build() reads the number, so it is set before the base class gets control.
    m_number = number;
    return CrewPage::init();
}

void CoopCrewPage::build() {
    constexpr float kLeft = 16;
    const std::string name = UserDataManager::getInstance().createUserData().getUserName();
    // The panel gets the deck itself, not a copy, and is done with it when create() returns. Since
    // a crew is always given here, the empty icons for an unknown crew don't occur on this page.
    CoopCrewPanel* panel = CoopCrewPanel::create(
        &DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT).getDeck(m_number), {name, true});
    panel->setPosition({kLeft, 0});
    addChild(panel);
}
