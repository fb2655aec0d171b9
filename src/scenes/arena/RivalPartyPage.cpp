/*
 * Draws a rival's party from two views of the same match that init() stores. m_rival holds the
 * decks themselves, while m_known, made by PartyCards::describe, says what may be shown of them.
 * build() then adds the leader, the info box and the crews below m_content, which is shifted so
 * that places given for the screen fit inside the page. A secret crew gets covered icons and
 * placeholder texts, and its members can't be held for details.
 */
#include "scenes/arena/RivalPartyPage.h"

#include "data/character/CharacterDataDetail.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/arena/ArenaMember.h"
#include "scenes/arena/Opponent.h"
#include "scenes/arena/OpponentCrewIcons.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/arena/ArenaNumber.h"
#include "ui/arena/PartyPlates.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/zurovez_eraro_gp_deck_edit_scene.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_gp_deck_edit_scene;
using engine::Node;
using UtilityForLayout::createSpriteFromRZLayout;

namespace text = rzresource::zurovez_eraro_deck_edit;

namespace {

// The font has question marks in place of these characters.
constexpr const char* kHiddenPower = "))))))";
constexpr const char* kHiddenCost = ")))/)))";

}  // namespace

RivalPartyPage* RivalPartyPage::create(RZNormalScene& screen, const GrandPartyMatch& match) {
    return engine::make<RivalPartyPage>(screen, match);
}

// Only data and size are set here; the nodes come in build(). The rival is copied, since the decks
// are read again there. The screen is kept as a pointer and must outlive the page, because holding
// a member uses it.
bool RivalPartyPage::init(RZNormalScene& screen, const GrandPartyMatch& match) {
    if (!CrewPage::init()) {
        return false;
    }
    m_screen = &screen;
    m_rival = match.rival;
    m_known = PartyCards::describe(match.rival, match.eventId, match.winsAtStart, match.fight);
    setContentSize(P_GP_OPPONENT_DETAIL_FRAME.getRect().size());
    return true;
}

// The point is turned into the space of m_content, which is null until build() has run, so this
// must not be called earlier.
engine::Point RivalPartyPage::toOwnPlace(const engine::Point& point) const {
    return m_content->convertToNodeSpace(point);
}

void RivalPartyPage::build() {
    m_content = Node::create();
    // Undoes the frame's own place on the screen. With a frame at {20, 100}, something laid out at
    // {50, 150} lands at {30, 50} in the page.
    m_content->setPosition(-P_GP_OPPONENT_DETAIL_FRAME.getPoint());
    addChild(m_content);
    m_content->addChild(createSpriteFromRZLayout(P_GP_OPPONENT_DETAIL_FRAME));
    addLeader();
    addInfo();
    // addCrew() reads both lists with the same index, so the shorter one sets the end.
    for (size_t crew = 0; crew < m_known.crews.size() && crew < m_rival.decks.size(); ++crew) {
        addCrew(crew);
    }
}

void RivalPartyPage::addLeader() {
    // The leader comes from the described view, not from m_rival. Without a figure the page is
    // still built, just with no leader on it.
    if (Node* const figure = createPartyLeader(m_known.leaderId)) {
        m_content->addChild(figure);
    }
}

void RivalPartyPage::addInfo() {
    m_content->addChild(createSpriteFromRZLayout(P_OPPONENT_INFO_FRAME));
    const engine::Rect place = T_OPPONENT_INFO_USER_NAME.getRect();
    RZSlideText* const name =
        RZSlideText::create(m_known.name, {.width = static_cast<int>(place.width),
                                           .height = static_cast<int>(place.height),
                                           .pattern = FontCodes::FONT_PATTERN_10,
                                           .isPlain = true});
    name->setPosition(place.origin());
    name->startInnerScheduler();
    m_content->addChild(name);
    ArenaNumber{.look = text::OPPONENT_WIN_COUNT,
                .text = formatText(text::OPPONENT_WIN_COUNT.get(), m_known.wins),
                .place = T_OPPONENT_INFO_WIN_COUNT,
                .color = FontCodes::FONT_COLOR_YELLOW}
        .addTo(m_content);
    // A negative power means that it is hidden. Zero is still printed as a number.
    ArenaNumber{.look = text::OPPONENT_TOTAL_POWER,
                .text = m_known.power < 0
                            ? kHiddenPower
                            : formatText(text::OPPONENT_TOTAL_POWER.get(), m_known.power),
                .place = T_OPPONENT_INFO_TOTAL_DECK_POWER,
                .color = FontCodes::FONT_COLOR_YELLOW}
        .addTo(m_content);
}

// The crew is an index into the decks, the described crews and the three places for power and
// cost, so it has to be 0, 1 or 2 and within both lists.
void RivalPartyPage::addCrew(size_t crew) {
    static const rzlayout::Layout* const powers[]{&T_DECK_POWER1, &T_DECK_POWER2, &T_DECK_POWER3};
    static const rzlayout::Layout* const costs[]{&T_DECK_COST1, &T_DECK_COST2, &T_DECK_COST3};
    constexpr engine::Point kAside{-37, 0};
    const PartyPlate::Content& known = m_known.crews[crew];
    // The layouts have members in their places on the screen.
    Node* const icons = Node::create();
    icons->setPosition(-N_DECK_ORIGIN.getPoint());
    m_content->addChild(icons);
    const auto members = createMembers(m_rival.decks[crew]);
    int cost = 0;
    for (size_t slot = 0; slot < members.size(); ++slot) {
        const DeckCharacter& character = members[slot];
        // An empty slot adds no icon and no cost, but it still counts in the numbering of places,
        // so the members after it keep theirs.
        if (!character) {
            continue;
        }
        cost += getArenaCost(*character, ArenaKind::GrandParty);
        // Places are numbered on through the crews. With five slots to a crew, slot 2 of crew 1
        // gets 1 * 5 + 2 = 7.
        const int place = static_cast<int>(crew * members.size() + slot);
        ArenaMember* const member = known.isSecret
                                        ? ArenaMember::createSecret(place)
                                        : ArenaMember::createSmall(character, place, false);
        if (character->characterId == m_rival.leaderCharacterId) {
            member->addLeaderMark();
        }
        icons->addChild(member);
        // A secret member gets no area to hold, as its details would give it away. The callback
        // copies the character and the crew's description, because both are references that end
        // with this call.
        if (!known.isSecret) {
            engine::Rect area = member->getIcon()->getBoundingBox();
            area.y -= N_DECK_ORIGIN.getPoint().y;
            m_areas.push_back({.rect = area, .hold = [this, character, known] {
                                   showOpponentsMember(*m_screen, ArenaKind::GrandParty, character,
                                                       known.hasLeader);
                               }});
        }
    }
    ArenaNumber{
        .look = text::DECK_POWER,
        .text = known.isSecret ? kHiddenPower : formatText(text::DECK_POWER.get(), known.power),
        .place = *powers[crew],
        .color = FontCodes::FONT_COLOR_YELLOW,
        .origin = kAside}
        .addTo(m_content);
    // The cost was summed up for a secret crew as well, but is dropped here for the placeholder.
    ArenaNumber{.look = text::DECK_GP_COST,
                .text = known.isSecret
                            ? kHiddenCost
                            : formatText(text::DECK_GP_COST.get(), cost, ArenaDeck::MOST_COST),
                .place = *costs[crew],
                .origin = kAside}
        .addTo(m_content);
}
