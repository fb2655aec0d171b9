/*
 * Builds one row of the list from child nodes and notes for each touchable one what a touch on it
 * means. The frame, the name and the buttons to rename and remove are always there; the load
 * button, members and ship come only if the stored data still yields a deck. A touch goes the
 * other way: find turns a place on the screen into the noted action, and the caller carries it
 * out.
 */
#include "scenes/deck/StoredCrewRow.h"

#include "data/character/CharacterDataDetail.h"
#include "data/ship/ShipData.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewParts.h"
#include "text/deck_edit_log.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/deck_edit_log.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"

using namespace rzlayout::deck_edit_log;
using engine::Node;
using engine::Point;
using engine::Sprite;

namespace {

// The layouts of what stands in the row begin there.
Point origin() {
    return DECK_LOG_SCENE_ITEM_BASE_ICON.getPoint();
}

struct Place {
    const rzlayout::Layout& icon;
    const rzlayout::Layout& level;
    const rzlayout::Layout& supporter;
};
// Indexed by slot, so it needs an entry for each of StoredCrew::PLACES, with the captain's first.
const Place kPlaces[] = {
    {CAPTAIN_ICON, CAPTAIN_LV, SUPPORT_MEMBER_1_ICON},
    {MEMBER_2_ICON, MEMBER_2_LV, SUPPORT_MEMBER_2_ICON},
    {MEMBER_3_ICON, MEMBER_3_LV, SUPPORT_MEMBER_3_ICON},
    {MEMBER_4_ICON, MEMBER_4_LV, SUPPORT_MEMBER_4_ICON},
    {MEMBER_5_ICON, MEMBER_5_LV, SUPPORT_MEMBER_5_ICON},
};

}  // namespace

StoredCrewRow* StoredCrewRow::create(const StoredCrew& crew, size_t number) {
    return engine::make<StoredCrewRow>(crew, number);
}

bool StoredCrewRow::init(const StoredCrew& crew, size_t number) {
    if (!Node::init()) {
        return false;
    }
    auto* frame = engine::NineSlice::create(DECK_LOG_SCENE_ITEM_BASE_ICON.getFilename());
    frame->setContentSize(SIZE);
    // Anchored at its corner, the frame fills the row from the row's own origin, which the
    // children's places are counted from.
    frame->setAnchorPoint({0, 0});
    addChild(frame);
    addButton(DECK_LOG_LIST_NAME_EDIT_BUTTON, Action::Rename);
    addButton(DECK_LOG_LIST_DELETE_BUTTON, Action::Remove);
    const std::string place =
        formatText(rzresource::deck_edit_log::DECK_MEMO_STR_LOG_LIST_INDEX.get(),
                   static_cast<int>(number), static_cast<int>(StoredCrews::MOST));
    RZLabelAtlas* label = RZLabelAtlas::create(place, RZLabelAtlas::FONT_TYPE_NUMBER_16);
    label->setPosition(DECK_LOG_SCENE_DECK_LIST_NO.getPointChangeOrigin(origin()));
    addChild(label, 1);
    RZSlideText* name = RZSlideText::create(crew.name, DECK_LOG_SCENE_DECK_SAVED_NAME, origin());
    name->startInnerScheduler();
    addChild(name, 1);
    // A crew that can't be built again gets no load button and no icons, but the player can still
    // rename or remove it.
    if (const std::optional<Deck> deck = crew.createDeck()) {
        addButton(DECK_LOG_LIST_LOAD_BUTTON, Action::Restore);
        addMembers(*deck);
        addShip(*deck);
    }
    return true;
}

void StoredCrewRow::addButton(const rzlayout::Layout& picture, Action action) {
    Sprite* button = UtilityForLayout::createSpriteFromRZLayout(picture);
    addChild(button, 1);
    // The area keeps a bare pointer, which stays valid because the button is a child of this row.
    // Anything noted here must not be removed from the row on its own.
    m_areas.push_back({button, {action}});
}

void StoredCrewRow::addMembers(const Deck& crew) {
    constexpr float kSupporterScale = 0.54f;
    constexpr float kSkillAbove = 35;
    for (int slot = 0; slot < StoredCrew::PLACES; ++slot) {
        const Place& place = kPlaces[slot];
        const DeckCharacter& member = crew.getCharacterData(slot);
        // An empty slot passes null and still gets an icon to fill the place. The loop then moves
        // on before an area is noted, so a touch there finds nothing, and a supporter of that slot
        // isn't drawn either.
        RZCharacterIconSprite* icon = CrewParts::createIcon(member.get(), place.icon, origin());
        addChild(icon, 1);
        if (!member) {
            continue;
        }
        if (member->canOverlap()) {
            icon->setMark(IconMark::Exclamation);
        }
        // The deck is gone once init returns, so the area holds the character itself for later
        // touches.
        m_areas.push_back({icon, {Action::LookAtMember, member}});
        const Point levelPlace = place.level.getRelativeCoordinateCenterPoint(origin());
        Node* level =
            CrewParts::createLevel(*member, slot == Deck::CAPTAIN ? CrewParts::LevelSize::Normal
                                                                  : CrewParts::LevelSize::Small);
        level->setPosition(levelPlace);
        addChild(level, 2);
        // The captain gets no sign for a member skill, even if he has one.
        if (slot != Deck::CAPTAIN && member->hasMemberSkill()) {
            Sprite* sign =
                UtilityForLayout::safeCreateForCCSprite(DECK_MEMBERSKILL_LABEL.getFilename());
            sign->setPosition(levelPlace + Point{0, kSkillAbove});
            addChild(sign, 2);
        }
        if (const DeckCharacter& supporter = crew.getSupportCharacterData(slot)) {
            RZCharacterIconSprite* small = RZCharacterIconSprite::create(*supporter);
            small->setScale(kSupporterScale);
            small->setPosition(place.supporter.getPoint());
            // The level is a child of the small icon, so it shrinks with it to 0.54 of its size.
            // Not every supporter has such an icon, hence the test for null.
            if (Node* supportLevel = UtilityForCharacter::createSupportLevelIcon(*supporter)) {
                small->addChild(supportLevel);
            }
            addChild(small, 1);
            m_areas.push_back({small, {Action::LookAtSupporter, supporter}});
        }
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(CAPTAIN, origin()), 2);
}

void StoredCrewRow::addShip(const Deck& crew) {
    // If the ship can't be found among the player's own, its place stays empty.
    if (const auto ship = ShipData::createHold(crew.shipUniqueId)) {
        addChild(UtilityForShip::createShipSprite(*ship, UtilityForShip::PICTURE_SIDE_BOW,
                                                  DECK_LOG_SCENE_ITEM_SHIP_ICON, origin()),
                 1);
    }
}

std::optional<StoredCrewRow::Touched> StoredCrewRow::find(const Point& place) const {
    // The children's boxes are in the row's coordinates, so the place on the screen is converted
    // first. This depends on where the row stands at that moment, so scrolling needs no update of
    // the areas.
    const Point inside = convertToNodeSpace(place);
    // The first area that contains the point wins, in the order in which they were added: the
    // buttons, then each member followed by his supporter. Where the icons of a member and his
    // supporter overlap, the member is found.
    for (const Area& area : m_areas) {
        if (area.node->getBoundingBox().contains(inside)) {
            return area.touched;
        }
    }
    return std::nullopt;
}
