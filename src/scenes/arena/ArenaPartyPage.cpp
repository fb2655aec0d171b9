/*
 * Shows one party of the grand party for editing. build makes what stays, with its buttons and
 * touch areas, and three nodes that refresh fills from ArenaDecks: the figures of power and cost,
 * the members, and the leader's picture. The crews themselves stay in ArenaDecks, so a change here
 * is first written there and then shown by refresh. In m_areas the fixed touch areas come first
 * and those of the members after them, which lets refresh renew the members' areas alone.
 */
#include "scenes/arena/ArenaPartyPage.h"

#include <utility>

#include "data/arena/CrewPower.h"
#include "data/character/CharacterDataDetail.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/arena/ArenaCrews.h"
#include "scenes/arena/ArenaLeaderChoice.h"
#include "scenes/arena/ArenaMember.h"
#include "scenes/deck/CrewEditor.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/arena/ArenaNumber.h"
#include "ui/arena/PartyPlates.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/layout/zurovez_eraro_gp_deck_edit_scene.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_gp_deck_edit_scene;
using engine::Node;

namespace text = rzresource::zurovez_eraro_deck_edit;

namespace {

constexpr size_t kCrews = ArenaDecks::DECKS_OF_PARTY;

struct CrewPlaces {
    const rzlayout::Layout& power;
    const rzlayout::Layout& cost;
    const rzlayout::Layout& allButton;
    const rzlayout::Layout& allArea;
};

// Each row holds references, which must be bound, so a kCrews other than three would not compile.
// crew must be below kCrews.
const CrewPlaces& placesOf(size_t crew) {
    static const CrewPlaces places[kCrews] = {
        {T_DECK_POWER1, T_DECK_COST1, P_CHARA_ALL_SELECT_BUTTON1, B_CHARA_ALL_SELECT_BUTTON1},
        {T_DECK_POWER2, T_DECK_COST2, P_CHARA_ALL_SELECT_BUTTON2, B_CHARA_ALL_SELECT_BUTTON2},
        {T_DECK_POWER3, T_DECK_COST3, P_CHARA_ALL_SELECT_BUTTON3, B_CHARA_ALL_SELECT_BUTTON3}};
    return places[crew];
}

}  // namespace

ArenaPartyPage* ArenaPartyPage::create(CrewEditor& editor, size_t party) {
    return engine::make<ArenaPartyPage>(editor, party);
}

bool ArenaPartyPage::init(CrewEditor& editor, size_t party) {
    // build and getCrew read both, so they are stored before the page does anything else.
    m_editor = &editor;
    m_party = party;
    return CrewPage::init();
}

// ArenaDecks numbers the crews of the parties in one row, so crew 2 of party 1 is number 1 * 3 + 2
// = 5.
const ArenaDeck& ArenaPartyPage::getCrew(size_t crew) const {
    return ArenaDecks::getInstance().get(ArenaKind::GrandParty, m_party * kCrews + crew);
}

void ArenaPartyPage::build() {
    // Needed before the refresh at the end, where addSums works out the power with these rules.
    m_rules = getArenaRules(ArenaKind::GrandParty);
    addChild(UtilityForLayout::createSpriteFromRZLayout(P_GP_DECK_FRAME));
    // Empty until a picture has arrived, but added now so that it keeps its place among the
    // children, after the frame.
    m_leader = Node::create();
    addChild(m_leader);
    addChild(UtilityForLayout::createSpriteFromRZLayout(P_TOTAL_DECK_POWER));
    addChild(UtilityForLayout::createSpriteFromRZLayout(P_BOARD_EDIT));
    // The count is one of crews: 9 of them make 3 parties, and party 0 is shown as number 1 of 3.
    const size_t parties = ArenaDecks::getInstance().getCount(ArenaKind::GrandParty) / kCrews;
    ArenaNumber{.look = text::DECK_NO,
                .text = formatText(text::DECK_NO.get(), static_cast<int>(m_party) + 1,
                                   static_cast<int>(parties)),
                .place = T_BOARD_EDIT,
                .alignment = FontCodes::FONT_ALIGNMENT_LEFT}
        .addTo(this);

    addPushButton(P_AUTO_DECKEDIT_BUTTON, B_AUTO_DECKEDIT_BUTTON,
                  [this] { ArenaCrews::buildParty(*m_editor); });
    addPushButton(P_LEADR_SELECT_BUTTON, B_LEADR_SELECT_BUTTON, [this] { chooseLeader(); });
    for (size_t crew = 0; crew < kCrews; ++crew) {
        addPushButton(placesOf(crew).allButton, placesOf(crew).allArea, [this, crew] {
            // Places are numbered through the whole party, so crew 1 begins at ArenaDeck::PLACES.
            // addMembers numbers them in the same way.
            m_editor->pickAll(static_cast<int>(crew) * ArenaDeck::PLACES, ArenaDeck::PLACES);
        });
    }
    m_areas.push_back({.rect = B_ARROW_LEFT.getRect(), .tap = [this] { m_editor->turn(-1); }});
    m_areas.push_back({.rect = B_ARROW_RIGHT.getRect(), .tap = [this] { m_editor->turn(1); }});
    // The number names the first crew of the pair: 0 exchanges crews 0 and 1, and 1 exchanges
    // crews 1 and 2.
    addPushButton(P_DECK_SWAP_BUTTON1, B_DECK_SWAP_BUTTON1, [this] { exchangeCrews(0); });
    addPushButton(P_DECK_SWAP_BUTTON2, B_DECK_SWAP_BUTTON2, [this] { exchangeCrews(1); });
    // Taken after the last fixed area and before refresh, since addMembers cuts m_areas back to
    // this length. A fixed area added later would be lost at the next refresh.
    m_buttons = m_areas.size();

    m_sums = Node::create();
    addChild(m_sums);
    // The layouts have members in their places on the screen.
    m_members = Node::create();
    m_members->setPosition(-N_DECK_ORIGIN.getPoint());
    addChild(m_members);
    refresh();
}

void ArenaPartyPage::refresh() {
    addSums();
    addMembers();
    loadLeader();
}

void ArenaPartyPage::addSums() {
    m_sums->removeAllChildren();
    CrewPower sum;
    for (size_t i = 0; i < kCrews; ++i) {
        const ArenaDeck& crew = getCrew(i);
        // The plain power is carried along with the one under the rules, because the colour is
        // chosen from both. The total is treated likewise.
        const CrewPower power = getCrewPower(crew, m_rules);
        sum += power;
        ArenaNumber{.look = text::DECK_POWER,
                    .text = formatText(text::DECK_POWER.get(), power.withRules),
                    .place = placesOf(i).power,
                    .color = getPowerColor(power.plain, power.withRules)}
            .addTo(m_sums);
        ArenaNumber{.look = text::DECK_GP_COST,
                    .text = formatText(text::DECK_GP_COST.get(),
                                       crew.getCost(ArenaKind::GrandParty), ArenaDeck::MOST_COST),
                    .place = placesOf(i).cost,
                    .color = getCostColor(crew, ArenaKind::GrandParty)}
            .addTo(m_sums);
    }
    ArenaNumber{.look = text::DECK_TOTAL_POWER,
                .text = formatText(text::DECK_TOTAL_POWER.get(), sum.withRules),
                .place = T_TOTAL_DECK_POWER,
                .color = getPowerColor(sum.plain, sum.withRules)}
        .addTo(m_sums);
}

void ArenaPartyPage::addMembers() {
    m_members->removeAllChildren();
    // Drops the areas of the members just removed and keeps those of the buttons and arrows.
    m_areas.resize(m_buttons);
    for (size_t crew = 0; crew < kCrews; ++crew) {
        for (int slot = 0; slot < ArenaDeck::PLACES; ++slot) {
            const int place = static_cast<int>(crew) * ArenaDeck::PLACES + slot;
            const DeckCharacter& character = getCrew(crew).at(slot);
            // An empty place gets no mark, but it still has a member and an area, so a tap there
            // picks for it.
            const bool isLeader = character && getCrew(crew).getLeaderPlace() == slot;
            ArenaMember* member = ArenaMember::createSmall(character, place);
            if (isLeader) {
                member->addLeaderMark();
            }
            m_members->addChild(member);
            // The long touch keeps copies of the character and of hasLeader as they are now. They
            // cannot grow old, as each refresh makes these areas anew.
            m_areas.push_back(
                {.rect = member->getIcon()->getBoundingBox(),
                 .tap = [this, place] { m_editor->pick(place); },
                 .hold =
                     [this, character, hasLeader = getCrew(crew).getLeader() != nullptr] {
                         ArenaCrews::showDetails(*m_editor, ArenaKind::GrandParty, character,
                                                 hasLeader);
                     }});
        }
    }
}

// Hides the members alone: the sums, the leader and the touch areas stay as they are.
void ArenaPartyPage::setMembersVisible(bool isVisible) {
    m_members->setVisible(isVisible);
}

// ---- the leader ---------------------------------------------------------------------------------

// His picture may have to be fetched.
void ArenaPartyPage::loadLeader() {
    const DeckCharacter& leader = ArenaDecks::getInstance().getLeader(m_party);
    const int id = leader ? leader->characterId : 0;
    // Stores the new id and compares the old one. From 0 to 7 the picture is loaded, a further
    // refresh with 7 ends here, and from 7 to 0 the picture is only taken away.
    if (std::exchange(m_leaderId, id) == id) {
        return;
    }
    // The figure goes first, then the pictures that were held for it.
    m_leader->removeAllChildren();
    m_pictures.clear();
    if (id > 0) {
        loadResources(m_editor, m_pictures, RESOURCE_CHARACTERS, {id},
                      {this, &ArenaPartyPage::showLeader});
    }
}

// Runs once the picture is there. It reads m_leaderId, which loadLeader has therefore set before
// asking for the picture.
void ArenaPartyPage::showLeader() {
    if (Node* const figure = createPartyLeader(m_leaderId)) {
        m_leader->addChild(figure);
    }
}

void ArenaPartyPage::chooseLeader() {
    SoundManager::playTapSE();
    ArenaLeaderChoice::show(*m_editor, m_party);
}

// The leader goes along.
void ArenaPartyPage::exchangeCrews(size_t first) {
    SoundManager::playTapSE();
    ArenaDecks& decks = ArenaDecks::getInstance();
    // Copies, not references: the first set overwrites the place that upper was read from, and
    // with a reference both places could end up with lower. first + 1 must be below kCrews.
    const ArenaDeck upper = getCrew(first);
    const ArenaDeck lower = getCrew(first + 1);
    decks.set(ArenaKind::GrandParty, m_party * kCrews + first, lower);
    decks.set(ArenaKind::GrandParty, m_party * kCrews + first + 1, upper);
    refresh();
}
