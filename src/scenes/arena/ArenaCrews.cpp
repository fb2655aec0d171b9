/*
 * Supplies the CrewKind records that make the shared CrewEditor work for the four arena kinds:
 * attack, defence, grand party and event. Nearly all of it is templates over ArenaKind, which
 * create() binds into one record of settings and callbacks for each kind. The editor then calls
 * these for its pages, rule strip, member boxes, checks on leaving and saving. Crews live in the
 * shared arenaDecks(), and a page number means one crew, except in the grand party, where a page
 * holds several. The public functions below serve the pages: they open details of a member or fill
 * crews automatically.
 */
#include "scenes/arena/ArenaCrews.h"

#include <algorithm>

#include "data/arena/ArenaDraft.h"
#include "data/arena/ArenaSeason.h"
#include "data/arena/AutomaticCrews.h"
#include "data/arena/CrewPower.h"
#include "data/character/CharacterDataDetail.h"
#include "engine/Sprite.h"
#include "scenes/arena/ArenaCrewPage.h"
#include "scenes/arena/ArenaEventRules.h"
#include "scenes/arena/ArenaPartyPage.h"
#include "scenes/arena/CrewWishPopup.h"
#include "scenes/arena/PartyLeaderScene.h"
#include "scenes/deck/CrewEditor.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/arena/ArenaPeriod.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/character/CharacterWaitLayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/zurovez_eraro_deck_edit_multi_character_select_scene.h"
#include "ui/layout/zurovez_eraro_deck_edit_scene.h"
#include "ui/layout/zurovez_eraro_gp_deck_edit_scene.h"
#include "ui/popup/DeckWarningPopups.h"
#include "ui/popup/Popup.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

namespace gp = rzlayout::zurovez_eraro_gp_deck_edit_scene;
namespace layout = rzlayout::zurovez_eraro_deck_edit_scene;
namespace picker = rzlayout::zurovez_eraro_deck_edit_multi_character_select_scene;
namespace text = rzresource::zurovez_eraro_deck_edit;

namespace {

// Grand party decks are stored as one flat list, so this converts between crew numbers and pages:
// with three crews to a party, crew 4 is on page 4 / 3 = 1.
constexpr size_t kCrewsOfParty = ArenaDecks::DECKS_OF_PARTY;

// ---- the rules of the fights, below the title ---------------------------------------------------

std::string describeRules(ArenaKind kind) {
    const std::string description = getArenaRules(kind).getDescription();
    // An empty description is replaced by a fixed text, so both the running line and the popup
    // have something to show.
    return description.empty() ? text::RULE_EFFECT_NONE.get() : description;
}

// The grand party gets a plain popup, the event its own rules popup, and attack and defence the
// news scene. Between seasons a tap on the last two does nothing, which is why the sound is played
// inside each branch and not once at the top.
void showRules(CrewEditor& editor, ArenaKind kind) {
    if (editor.isBusy()) {
        return;
    }
    if (kind == ArenaKind::GrandParty) {
        SoundManager::playTapSE();
        // One closing callback is used twice, for the popup's own button and as the second
        // argument of show().
        const auto close = editor.popups().closing();
        editor.popups().show(UtilityForPopup::createDetailPopup("", describeRules(kind), close,
                                                                ScreenPopups::BUTTON_PRIORITY),
                             close);
    } else if (kind == ArenaKind::AssaultRumble) {
        SoundManager::playTapSE();
        ArenaEventRules::show(editor);
    } else if (ArenaSeason::getInstance().getState() != ArenaSeason::State::BetweenSeasons) {
        SoundManager::playTapSE();
        // Nobody leaves the editor from there, or his changes would be lost.
        editor.pushScene(ScreenEntries::arenaNews.create(
            {.isAtRules = true, .leadsToArena = false, .leadsToRanking = false}));
    }
}

// The kind is a template argument, so addRules<KIND> fits the addButtons field, which passes the
// editor alone. On a trail no rules are drawn at all.
template <ArenaKind KIND>
void addRules(CrewEditor& editor) {
    if (editor.getVisit().isOnTrail) {
        return;
    }
    constexpr bool isParty = KIND == ArenaKind::GrandParty;
    constexpr bool isEvent = KIND == ArenaKind::AssaultRumble;
    // Only the event can be over here; for the other kinds the first operand is false and the
    // period isn't asked. It decides both the picture of the button and whether it reacts.
    const bool isOver = isEvent && !isRunning(ArenaPeriod::Event);
    const rzlayout::Layout& frame = isParty   ? gp::P_RULE_FRAME
                                    : isEvent ? layout::P_AR_RULE_FRAME
                                              : layout::P_RULE_FRAME;
    const rzlayout::Layout& button = isParty  ? gp::P_RULE_BUTTON
                                     : isOver ? layout::P_AR_RULE_BUTTON_OFF
                                              : layout::P_RULE_BUTTON;
    engine::Layer* const screen = editor.getBaseLayer();
    screen->addChild(UtilityForLayout::createSpriteFromRZLayout(frame), 1);
    if (isOver) {
        // Once the event is over the button is a bare sprite without a menu, so there is nothing
        // to tap. The running rule text below is still added.
        screen->addChild(UtilityForLayout::createSpriteFromRZLayout(button), 1);
    } else {
        screen->addChild(
            UtilityForLayout::createCCMenuFromRZLayout(
                button, [&editor] { showRules(editor, KIND); }, -1, TouchPriority::LIST - 1),
            2);
    }
    // The rules are read once, when the strip is built, and scroll within the text frame by the
    // inner scheduler started below.
    RZSlideText* words =
        RZSlideText::create(describeRules(KIND), isParty ? gp::T_RULE_BUFF : layout::T_RULE_BUFF);
    words->setFontType(FontCodes::FONT_PATTERN_10);
    words->startInnerScheduler();
    screen->addChild(words, 1);
}

// ---- pickers ------------------------------------------------------------------------------------

template <ArenaKind KIND>
void prepareBox(const CrewVisit& visit, size_t, const CrewDraft&, int, BoxUse& use) {
    // Only attack and defence boxes get the arena light; the grand party and the event get none.
    const bool isFavoured = KIND == ArenaKind::Attack || KIND == ArenaKind::Defence;
    use.light = isFavoured ? BoxLight::Arena : BoxLight::Nobody;
    use.showsKinds = true;
    use.visit.from = ArenaCrews::placeOf(KIND);
    // The flag is only ever narrowed: a box that already forbids growing stays so, and one that
    // allows it loses that in an editor without the footer.
    use.visit.canGrow = use.visit.canGrow && visit.hasFooter;
    use.visit.showsPlainPower = visit.isOnTrail;
    use.context.isOnTrail = visit.isOnTrail;
}

// The last of those who fight can't be taken out; reserves can.
bool canBeEmptied(const CrewDraft& draft, int place) {
    // Places run on through all crews of a page, so this finds where the member's own crew starts.
    // With eight places to a crew, place 10 gives 10 - 2 = 8, and only places from 8 on are looked
    // at.
    const int first = place - place % ArenaDeck::PLACES;
    // An empty place has nobody to take out and gives false; an occupied reserve place gives true
    // without a look at the others.
    if (!draft.at(place) || place - first >= ArenaDeck::MAIN_PLACES) {
        return draft.at(place) != nullptr;
    }
    // A fighter may go only if another main place of the same crew is filled. Reserves don't
    // count, nor do the fighters of the other crews in a party.
    for (int other = first; other < first + ArenaDeck::MAIN_PLACES; ++other) {
        if (other != place && draft.at(other)) {
            return true;
        }
    }
    return false;
}

// The table holds pointers to layouts of the picker namespace, so the returned reference doesn't
// depend on the local array.
const rzlayout::Layout& getStripPlace(int place) {
    using namespace picker;
    const rzlayout::Layout* const places[] = {
        &N_MAIN_CHARACTER_1, &N_MAIN_CHARACTER_2, &N_MAIN_CHARACTER_3, &N_MAIN_CHARACTER_4,
        &N_MAIN_CHARACTER_5, &N_SUB_CHARACTER_1,  &N_SUB_CHARACTER_2,  &N_SUB_CHARACTER_3};
    // The remainder lets all crews of a party share one strip: with eight places, place 9 becomes
    // 1, the second main place. The table has eight entries, so ArenaDeck::PLACES must not exceed
    // that, and a new place needs a new entry here.
    return *places[place % ArenaDeck::PLACES];
}

template <ArenaKind KIND>
CrewKind::Member createMember(const CrewVisit& visit, size_t, const CrewDraft& draft, int place) {
    // Rules depend on whether the crew is on a trail. The grand party shows the usual figures,
    // while other kinds follow the choice held by ArenaCrewPage.
    ArenaMember* member = ArenaMember::create(
        draft.at(place), KIND, place, getArenaRules(KIND, visit.isOnTrail),
        KIND == ArenaKind::GrandParty ? ArenaMember::Figures::Usual : ArenaCrewPage::getFigures());
    return {member, member->getIcon()};
}

// ---- the way out --------------------------------------------------------------------------------

engine::Node* createNeedMembers(const std::function<void()>& closed) {
    return Popup{.title = text::ALERT_TITLE,
                 .isWarning = true,
                 .rows = {text::ALERT_NOT_MAIN_CHARACTER},
                 .buttons = {Popup::ok(closed)}}
        .create(ScreenPopups::BUTTON_PRIORITY);
}

// The shown crew becomes the active one, which others attack: it may not be too dear.
std::optional<CrewRefusal> findDearDefence(const CrewVisit&, size_t page, bool) {
    // Defence has one crew to a page, so the page serves directly as the deck number. Only the
    // shown crew is checked; others may stay over the cost.
    if (!arenaDecks().get(ArenaKind::Defence, page).isTooDear(ArenaKind::Defence)) {
        return std::nullopt;
    }
    // The popup gets just the callback for staying. The ones for going on are left unused, so it
    // offers no way to leave with such a crew.
    return CrewRefusal{page, [](auto stay, auto, bool) {
                           return UtilityForPopup::createZurovezEraroDeffenceDeckCostOverPopup(
                               stay, ScreenPopups::BUTTON_PRIORITY);
                       }};
}

// A party that nobody has touched may stay unfinished.
std::optional<CrewRefusal> findEmptyCrew(const CrewVisit&, size_t, bool) {
    // This counts crews, not pages, and all parties are checked, whichever page is shown.
    const size_t count = arenaDecks().getCount(ArenaKind::GrandParty);
    for (size_t number = 0; number < count; ++number) {
        // First crew of the party that this one belongs to: for crew 4 and three crews to a party,
        // 4 - 1 = 3, so crews 3, 4 and 5 are asked for changes.
        const size_t first = number - number % kCrewsOfParty;
        const auto hasChanged = [first](size_t crew) {
            return arenaDecks().hasChanged(ArenaKind::GrandParty, first + crew);
        };
        // A change in one crew makes the whole party count: if only crew 3 was edited, an empty
        // crew 4 is still refused. The three calls below assume three crews to a party and must
        // follow DECKS_OF_PARTY.
        if (!arenaDecks().get(ArenaKind::GrandParty, number).hasMainMember() &&
            (hasChanged(0) || hasChanged(1) || hasChanged(2))) {
            // The refusal names a page, not a crew, so the number is divided back.
            return CrewRefusal{number / kCrewsOfParty,
                               [](auto stay, auto, bool) { return createNeedMembers(stay); }};
        }
    }
    return std::nullopt;
}

template <ArenaKind KIND>
void save(size_t activePage, RZHttpAgent& agent, AsyncCallback done) {
    // The active page is set before saving, so that the save is started with the new choice in
    // place.
    arenaDecks().setActive(KIND, activePage);
    arenaDecks().save(KIND, agent, std::move(done));
}

// ---- the table ----------------------------------------------------------------------------------

template <ArenaKind KIND>
CrewPage* createPage(CrewEditor& editor, size_t page) {
    // The branch is settled at compile time. A party page needs no kind, while one ArenaCrewPage
    // class serves the three others and has to be told.
    if constexpr (KIND == ArenaKind::GrandParty) {
        return ArenaPartyPage::create(editor, page);
    } else {
        return ArenaCrewPage::create(editor, KIND, page);
    }
}

template <ArenaKind KIND>
CrewKind create(const rzresource::StringResource& title) {
    constexpr bool isParty = KIND == ArenaKind::GrandParty;
    // The count is in pages: nine grand party decks make 9 / 3 = 3 pages, while other kinds divide
    // by one. Only defence and the grand party have a check on leaving; for attack and the event
    // findRefusal is null, so callers must test it before calling.
    return {
        .title = title,
        .look = {.text = isParty ? UtilityForScene::title::SLIDE : UtilityForScene::title::NORMAL},
        .section = FOOTER_MENU_ARENA,
        .frame = isParty ? gp::N_DECK_PAGER : layout::N_DECK_PAGER,
        .arrows = {&layout::S_ARROW_LEFT, &layout::S_ARROW_RIGHT},
        .count = [] { return arenaDecks().getCount(KIND) / (isParty ? kCrewsOfParty : 1); },
        .getActive = [] { return arenaDecks().getActive(KIND); },
        .createPage = createPage<KIND>,
        .addButtons = addRules<KIND>,
        .open = [](const CrewVisit&, size_t page) -> std::unique_ptr<CrewDraft> {
            return std::make_unique<ArenaDraft>(KIND, page);
        },
        .prepareBox = prepareBox<KIND>,
        .canBeEmptied = canBeEmptied,
        .needed = text::ALERT_NOT_MAIN_CHARACTER,
        .getStripPlace = getStripPlace,
        .strip = {picker::P_ALLSELECT_FRAME, picker::P_DECIDE_BUTTON, picker::P_CLEAR_BUTTON, true},
        .reorderButton = layout::P_CHARA_POSITON_BUTTON_ON,
        .createMember = createMember<KIND>,
        .findRefusal = KIND == ArenaKind::Defence ? findDearDefence
                       : isParty                  ? findEmptyCrew
                                                  : nullptr,
        .save = save<KIND>,
    };
}

}  // namespace

// Attack and defence share one origin; the grand party and the event have their own.
CharacterVisit::From ArenaCrews::placeOf(ArenaKind kind) {
    return kind == ArenaKind::GrandParty      ? CharacterVisit::From::GrandParty
           : kind == ArenaKind::AssaultRumble ? CharacterVisit::From::ArenaEvent
                                              : CharacterVisit::From::Arena;
}

// The records are built together on the first call and live until the program ends. That matters
// because visits keep a bare pointer to them. Any kind without a case of its own is given the
// attack record.
const CrewKind& ArenaCrews::kind(ArenaKind kind) {
    static const CrewKind attack = create<ArenaKind::Attack>(text::DECK_TITLE_ATK_EDIT);
    static const CrewKind defence = create<ArenaKind::Defence>(text::DECK_TITLE_DEF_EDIT);
    static const CrewKind party = create<ArenaKind::GrandParty>(text::DECK_TITLE_GP_EDIT);
    static const CrewKind event = create<ArenaKind::AssaultRumble>(text::DECK_TITLE_AR_EDIT);
    switch (kind) {
    case ArenaKind::Defence: return defence;
    case ArenaKind::GrandParty: return party;
    case ArenaKind::AssaultRumble: return event;
    default: return attack;
    }
}

void ArenaCrews::showDetails(CrewEditor& editor, ArenaKind kind, const DeckCharacter& member,
                             bool hasLeader, bool opensGp) {
    if (!member) {
        return;
    }
    // Page, visit and kind are copied into the callbacks below, so they go on meaning the crew
    // that was shown at the tap and don't reach back into the editor.
    const size_t page = editor.getPage();
    const auto refuse = [crew = editor.getVisit(), page](std::function<void()> closed) {
        // The same check as on leaving the editor, here for the details scene. A kind without a
        // check gives no refusal.
        const auto refusal =
            crew.kind->findRefusal ? crew.kind->findRefusal(crew, page, false) : std::nullopt;
        // Both ways out of the popup lead to the same callback. Null tells the caller that nothing
        // stands against going on.
        return refusal ? refusal->createPopup(closed, closed, false) : nullptr;
    };
    const auto save = [kind = editor.getVisit().kind, page](RZHttpAgent& agent,
                                                            AsyncCallback done) {
        kind->save(page, agent, std::move(done));
    };
    CharacterVisit visit = CharacterVisit::inCrew(ArenaCrews::placeOf(kind), {refuse, save});
    visit.header = editor.getVisit().header;
    // Raising a member needs all three: the visit allows it, the editor has its footer, and the
    // crew isn't on a trail.
    visit.canGrow = visit.canGrow && editor.getVisit().hasFooter && !editor.getVisit().isOnTrail;
    visit.showsPlainPower = editor.getVisit().isOnTrail;
    visit.isGpLeader = hasLeader;
    visit.opensGp = opensGp;
    SoundManager::playTapSE();
    visit.of(*member).open(editor);
}

// Runs in three steps: the popup asks for the wish, the wait layer covers the screen, and only
// then is the crew built and the page redrawn.
void ArenaCrews::buildOne(CrewEditor& editor, ArenaKind kind) {
    SoundManager::playTapSE();
    CrewWishPopup::show(editor, [&editor, kind](AutomaticCrews::Wish wish) {
        wish.isOnTrail = editor.getVisit().isOnTrail;
        CharacterWaitLayer::cover(editor, [&editor, kind, wish] {
            const ArenaDeck crew = AutomaticCrews::build(kind, wish);
            // When the wish yields nobody for the main places, the result is dropped and the shown
            // crew stays as it was.
            if (crew.hasMainMember()) {
                // The crew goes straight into the shared decks, past any draft, so the page must
                // be refreshed to show it.
                arenaDecks().set(kind, editor.getPage(), crew);
                editor.refresh();
            }
        });
    });
}

void ArenaCrews::buildParty(CrewEditor& editor) {
    constexpr float kHeight = 202;
    SoundManager::playTapSE();
    const auto no = editor.popups().closing();
    // Filling a party replaces crews, so it is asked first. Only a yes opens the leader scene,
    // which gets the visit and page as they are when the popup closes.
    const auto yes = editor.popups().closing(
        [&editor] { editor.pushScene(new PartyLeaderScene(editor.getVisit(), editor.getPage())); });
    editor.popups().show(UtilityForPopup::createAskPopup("", text::ASK_AUTO_EDIT, yes, no,
                                                         ScreenPopups::BUTTON_PRIORITY, kHeight),
                         no);
}
