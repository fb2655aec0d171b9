/*
 * Draws one crew in the arena's crew editor and passes the player's touches on to that editor.
 * What stays the same, such as the frame, the number, the buttons and the arrows, is made once in
 * build(), while refresh() replaces the members and the sums whenever the crew or the figures
 * shown have changed. The crew is fetched from ArenaDecks by kind and number at each refresh and
 * isn't kept here. The choice of figures is static and thus shared by all pages, so changing it
 * has to refresh the whole editor.
 */
#include "scenes/arena/ArenaCrewPage.h"

#include <utility>

#include "data/arena/CrewPower.h"
#include "data/character/EventCharacterBoosts.h"
#include "data/deck/ArenaDecks.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/arena/ArenaCrews.h"
#include "scenes/deck/CrewEditor.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/arena/ArenaNumber.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/zurovez_eraro_deck_edit_scene.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_deck_edit_scene;
using engine::Node;

namespace text = rzresource::zurovez_eraro_deck_edit;

namespace {

// Holds references, so the layouts named here have to outlive it. The sets below are filled by
// position and must follow the order of these fields.
struct Pictures {
    const rzlayout::Layout& frame;
    const rzlayout::Layout& mainPlaces;
    const rzlayout::Layout& reserves;
    const rzlayout::Layout& sums;
    const rzlayout::Layout& number;
    const rzlayout::Layout& figures;
    const rzlayout::Layout& automatic;
    const rzlayout::Layout& all;
};

// Attack and defence differ only in their frame, while the event has a full set of its own. The
// sets are static, so the returned reference stays valid; any kind not named in the last line gets
// the attack set.
const Pictures& picturesOf(ArenaKind kind) {
    static const Pictures attack{P_ATK_DECK_FRAME,       P_MAIN_CHARA_TEXT,
                                 P_SUB_CHARA_TEXT,       P_DECK_PARAM_BG,
                                 P_BOARD_EDIT,           P_CHARA_STATUS_CHANGE_BUTTON,
                                 P_AUTO_DECKEDIT_BUTTON, P_CHARA_ALL_SELECT_BUTTON};
    static const Pictures defence{P_DEF_DECK_FRAME,       P_MAIN_CHARA_TEXT,
                                  P_SUB_CHARA_TEXT,       P_DECK_PARAM_BG,
                                  P_BOARD_EDIT,           P_CHARA_STATUS_CHANGE_BUTTON,
                                  P_AUTO_DECKEDIT_BUTTON, P_CHARA_ALL_SELECT_BUTTON};
    static const Pictures event{P_AR_DECK_FRAME,           P_AR_MAIN_CHARA_TEXT,
                                P_AR_SUB_CHARA_TEXT,       P_AR_DECK_PARAM_BG,
                                P_AR_BOARD_EDIT,           P_AR_CHARA_STATUS_CHANGE_BUTTON,
                                P_AR_AUTO_DECKEDIT_BUTTON, P_AR_CHARA_ALL_SELECT_BUTTON};
    return kind == ArenaKind::AssaultRumble ? event : kind == ArenaKind::Defence ? defence : attack;
}

}  // namespace

ArenaMember::Figures ArenaCrewPage::s_figures = ArenaMember::Figures::Usual;

ArenaCrewPage* ArenaCrewPage::create(CrewEditor& editor, ArenaKind kind, size_t number) {
    return engine::make<ArenaCrewPage>(editor, kind, number);
}

bool ArenaCrewPage::init(CrewEditor& editor, ArenaKind kind, size_t number) {
    if (!CrewPage::init()) {
        return false;
    }
    // These fields are set only after CrewPage::init(), and build() needs them, so it must not run
    // before this point.
    m_editor = &editor;
    m_kind = kind;
    m_number = number;
    // The figures outlive an editor because they are static. Making the page of crew 0 sets them
    // back, so an editor that creates its pages from the first one starts with the usual figures.
    if (number == 0) {
        s_figures = ArenaMember::Figures::Usual;
    }
    return true;
}

void ArenaCrewPage::addPicture(const rzlayout::Layout& picture) {
    addChild(UtilityForLayout::createSpriteFromRZLayout(picture));
}

void ArenaCrewPage::build() {
    // Worked out once and kept, since refresh() and addSums() use the same rules for the members
    // and for the total.
    m_rules = getArenaRules(m_kind, m_editor->getVisit().isOnTrail);
    const Pictures& pictures = picturesOf(m_kind);
    for (const rzlayout::Layout* const picture :
         {&pictures.frame, &pictures.mainPlaces, &pictures.reserves, &pictures.sums,
          &pictures.number}) {
        addPicture(*picture);
    }
    // Crews are numbered from 0 but shown from 1: the page with number 0 out of five passes 1 and
    // 5 to the text.
    ArenaNumber{.look = text::DECK_NO,
                .text = formatText(text::DECK_NO.get(), static_cast<int>(m_number) + 1,
                                   static_cast<int>(ArenaDecks::getInstance().getCount(m_kind))),
                .place = T_BOARD_EDIT,
                .alignment = FontCodes::FONT_ALIGNMENT_LEFT}
        .addTo(this);
    addPushButton(pictures.figures, B_CHARA_STATUS_CHANGE_BUTTON, [this] { changeFigures(); });
    addPushButton(pictures.automatic, B_AUTO_DECKEDIT_BUTTON,
                  [this] { ArenaCrews::buildOne(*m_editor, m_kind); });
    addPushButton(pictures.all, B_CHARA_ALL_SELECT_BUTTON, [this] { m_editor->pickAll(); });
    addPushButton(P_CHARA_POSITON_BUTTON_OFF, B_CHARA_POSITON_BUTTON,
                  [this] { m_editor->reorder(); });
    m_areas.push_back({.rect = B_ARROW_LEFT.getRect(), .tap = [this] { m_editor->turn(-1); }});
    m_areas.push_back({.rect = B_ARROW_RIGHT.getRect(), .tap = [this] { m_editor->turn(1); }});
    // Marks the end of the areas that stay. refresh() cuts the list back to this length, so a
    // fixed area has to be added before this line or it is lost at the first refresh.
    m_buttons = m_areas.size();
    m_sums = Node::create();
    addChild(m_sums);
    // The layouts have members in their places on the screen.
    m_members = Node::create();
    // With an origin of (10, 80) the node stands at (-10, -80), and a member laid out at (50, 120)
    // on the screen ends up at (40, 40) on the page.
    m_members->setPosition(-N_DECK_ORIGIN.getPoint());
    addChild(m_members);
    refresh();
}

void ArenaCrewPage::refresh() {
    addSums();
    m_members->removeAllChildren();
    // Drops the touch areas of the members just removed but keeps the fixed ones in front. Without
    // this, each refresh would add another set on top of the old one.
    m_areas.resize(m_buttons);
    const ArenaDeck& crew = ArenaDecks::getInstance().get(m_kind, m_number);
    const bool glows = m_kind != ArenaKind::AssaultRumble;
    // Every place gets a member and a touch area, even an empty one, so that a tap there can pick
    // somebody for it.
    for (int place = 0; place < ArenaDeck::PLACES; ++place) {
        const DeckCharacter& character = crew.at(place);
        ArenaMember* member = ArenaMember::create(character, m_kind, place, m_rules, s_figures);
        m_members->addChild(member);
        // The character is tested before its id is read, as an empty place has none. In the event
        // no member is marked as boosted.
        if (glows && character && EventCharacterBoosts::isBoostedInArena(character->characterId)) {
            member->getIcon()->setMark(IconMark::ArenaBoost);
        }
        // The place and the character are captured by value, because the loop variable and the
        // reference into the crew are gone or may have changed by the time of a touch.
        m_areas.push_back(
            {.rect = member->getIcon()->getBoundingBox(),
             .tap = [this, place] { m_editor->pick(place); },
             .hold = [this, character] { ArenaCrews::showDetails(*m_editor, m_kind, character); }});
    }
}

// Clears its own node first, so it can be called repeatedly without numbers piling up. The total
// shown includes the rules; the plain one only serves to choose the colour by comparison.
void ArenaCrewPage::addSums() {
    m_sums->removeAllChildren();
    const ArenaDeck& crew = ArenaDecks::getInstance().get(m_kind, m_number);
    const CrewPower power = getCrewPower(crew, m_rules);
    ArenaNumber{.look = text::DECK_POWER,
                .text = formatText(text::DECK_POWER.get(), power.withRules),
                .place = T_DECK_POWER,
                .color = getPowerColor(power.plain, power.withRules)}
        .addTo(m_sums);
    ArenaNumber{
        .look = text::DECK_COST,
        .text = formatText(text::DECK_COST.get(), crew.getCost(m_kind), ArenaDeck::MOST_COST),
        .place = T_DECK_COST,
        .color = getCostColor(crew, m_kind)}
        .addTo(m_sums);
}

void ArenaCrewPage::setMembersVisible(bool isVisible) {
    m_members->setVisible(isVisible);
}

// Switches between the two kinds of figures for all pages at once. The editor is refreshed rather
// than this page alone, since its other pages read the same static value.
void ArenaCrewPage::changeFigures() {
    SoundManager::playTapSE();
    s_figures = s_figures == ArenaMember::Figures::Usual ? ArenaMember::Figures::Arena
                                                         : ArenaMember::Figures::Usual;
    m_editor->refresh();
}
