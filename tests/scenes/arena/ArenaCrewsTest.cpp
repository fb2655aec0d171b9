/*
 * Drives the crew editor, its pickers, the sorted box and the party plates, and compares what they
 * show with the arena's decks and rules. Fixture and screens share the ArenaDecks singleton: the
 * constructor loads it, open pushes an editor that works on it, and idsOf reads the outcome from
 * it. Many taps go to fixed coordinates and are followed by a run of the phone, so they depend on
 * the layout and on the screen having settled. The power shown is looked up in the labels, with
 * and without the season's rules.
 */
#include "scenes/arena/ArenaCrews.h"

#include <gmock/gmock.h>

#include "data/arena/ArenaSeason.h"
#include "data/arena/AutomaticCrews.h"
#include "data/arena/CrewPower.h"
#include "data/character/CharacterDataDetail.h"
#include "data/deck/ArenaDecks.h"
#include "db/master/MstAssaultRumbleEventCharacterScore.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "engine/AtlasLabel.h"
#include "sample/server/World.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/CrewTeamPicker.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/deck/CrewTest.h"
#include "tests/scenes/deck/IconTap.h"
#include "text/common.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/arena/PartyPlates.h"
#include "ui/layout/zurovez_eraro_deck_edit_scene.h"
#include "ui/scene/ScreenEntries.h"

namespace {

namespace text = rzresource::zurovez_eraro_deck_edit;

struct ArenaCrewsTest : CrewTest {
    ArenaCrewsTest() {
        Login::setServerTime(kNoonInJapan);
        arena.load();
        ArenaSeason::getInstance().set(3, false);
    }
    // The decks outlive the test because they are a singleton; emptying the cache clears them, so
    // no crew passes on to the next test.
    ~ArenaCrewsTest() override { AccountCache::emptyAll(); }

    // The editor is pushed over a plain screen, which gives the back key somewhere to lead. The
    // returned pointer is good as long as the editor stays on the stage.
    CrewEditor* open(ArenaKind kind) {
        auto* editor = new CrewEditor({.kind = &ArenaCrews::kind(kind)});
        show(new Screen)->pushScene(editor);
        phone.run(2);
        return editor;
    }
    // Reads the phone's own decks, neither the screen nor the server. An empty place gives 0, so
    // the list keeps its length and order: members 7 and 9 in the first and third place give 7, 0,
    // 9, 0 and so on.
    std::vector<uint64_t> idsOf(ArenaKind kind, size_t number) const {
        std::vector<uint64_t> ids;
        for (int place = 0; place < ArenaDeck::PLACES; ++place) {
            const DeckCharacter& member = arena.get(kind, number).at(place);
            ids.push_back(member ? member->userCharacterId : 0);
        }
        return ids;
    }

    // This initialiser runs before the constructor's body, which already loads through the
    // reference.
    ArenaDecks& arena = ArenaDecks::getInstance();
};

// Goes through the node and everything below it. atoi stops at the first character that isn't a
// digit, so "1200 P" matches 1200 but "1,200" reads as 1. A label that doesn't begin with a number
// reads as 0, so 0 is no use as a number to look for.
bool showsNumber(const engine::Node& node, int number) {
    const auto* const label = dynamic_cast<const engine::AtlasLabel*>(&node);
    return (label && std::atoi(label->getString().c_str()) == number) ||
           std::ranges::any_of(node.getChildren(),
                               [number](const auto& child) { return showsNumber(*child, number); });
}

// The season's rules end where the trail begins.
TEST_F(ArenaCrewsTest, areAsStrongOnATrailAsTheyAre) {
    arena.set(ArenaKind::Attack, 0, AutomaticCrews::build(ArenaKind::Attack, {}));
    const CrewPower power =
        getCrewPower(arena.get(ArenaKind::Attack, 0), getArenaRules(ArenaKind::Attack));
    // With equal figures the two checks below would contradict each other, so the crew must be one
    // that the rules change.
    ASSERT_NE(power.plain, power.withRules);
    for (const bool isOnTrail : {false, true}) {
        auto* editor =
            new CrewEditor({.kind = &ArenaCrews::kind(ArenaKind::Attack), .isOnTrail = isOnTrail});
        show(new Screen)->pushScene(editor);
        phone.run(2);
        // Both figures are checked in both passes: the right one has to be there and the other one
        // must be absent.
        EXPECT_EQ(showsNumber(*editor, power.withRules), !isOnTrail);
        EXPECT_EQ(showsNumber(*editor, power.plain), isOnTrail);
    }
}

TEST_F(ArenaCrewsTest, buildThemselvesAndTheServerHasTheSame) {
    open(ArenaKind::Attack);
    tap(141, 324);       // by itself
    tap(195, 288, 0.5);  // for an attribute
    look("arena-crew-wish");
    tap(105, 150, 2);  // by power
    look("arena-crew-built");
    // Kept as the measure for the rest of the test: after the refused exchange and after the fetch
    // the same ids must stand in the same places.
    const auto built = idsOf(ArenaKind::Attack, 0);
    EXPECT_NE(built.front(), 0u);

    // A member is exchanged; who stands there already can't stand there twice.
    tap(100, 280, 2);
    look("arena-crew-pick");
    // The first member is offered for a place although he is in the crew already, and no place may
    // change.
    tapIcon(phone, built.front());
    phone.run(1);
    look("arena-crew-refused");
    EXPECT_EQ(idsOf(ArenaKind::Attack, 0), built);
    goBack(2);
    tap(253, 74);  // other figures
    look("arena-crew-figures");

    phone.backKey();
    EXPECT_TRUE(phone.runUntil([&] { return !isShown(text::DECK_TITLE_ATK_EDIT); }, 20));
    // A second phone gets them from the server.
    AccountCache::emptyAll();
    // Eight zeros show that the phone has forgotten the crew, so what the fetch brings can come
    // from nowhere but the server. The length is compared too, which ties this line to
    // ArenaDeck::PLACES.
    EXPECT_EQ(idsOf(ArenaKind::Attack, 0), std::vector<uint64_t>(8));
    EXPECT_EQ(runToEnd([&](const AsyncCallback& done) { arena.fetch(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(idsOf(ArenaKind::Attack, 0), built);
}

// Everything that leads away would leave his changes behind.
TEST_F(ArenaCrewsTest, areKeptWhenThePlayerReadsTheRules) {
    // A local class can't use its function's ordinary variables, so what the constructor is given
    // has to be kept in a static one.
    static ArenaNews asked;
    struct News : Screen {
        explicit News(const ArenaNews& news) { asked = news; }
    };
    ScreenEntries::arenaNews.leadTo<News>();
    open(ArenaKind::Attack);
    phone.tap(41, 374);
    ASSERT_TRUE(phone.runUntil([] { return RZScene<News>::current() != nullptr; }, 20));
    // Neither way onward may be offered by the news, as each would lead out of the editor with its
    // changes unsaved.
    EXPECT_FALSE(asked.leadsToArena || asked.leadsToRanking);
}

TEST_F(ArenaCrewsTest, areSeenWhileAllOfOneArePicked) {
    open(ArenaKind::Attack);
    // The place comes from the layout table, so the tap follows the button if it is moved there.
    const engine::Point button =
        rzlayout::zurovez_eraro_deck_edit_scene::B_CHARA_ALL_SELECT_BUTTON.getCenterPoint();
    phone.tap(button.x, button.y);
    ASSERT_TRUE(phone.runUntil([] { return RZScene<CrewTeamPicker>::current() != nullptr; }, 20));
    phone.run(2);
    tapIcon(phone, 1);
    phone.run(1);
    look("arena-crew-all");
    EXPECT_FALSE(RZScene<CrewTeamPicker>::current()->getCommonMenu()->getFooter().isVisible())
        << "they stand where it would be";
}

// By this figure lists are sorted, too.
TEST_F(ArenaCrewsTest, areChosenByWhatTheRulesMakeOfEverybody) {
    const auto all = CharacterBox::all();
    // Takes the first character whose power the rules change, whatever his attribute is. For
    // anybody else both passes would expect the same number and prove nothing.
    const auto red = std::ranges::find_if(all, [](const auto& character) {
        return getArenaRules(ArenaKind::Attack).getCombatPower(*character) !=
               getCombatPower(*character);
    });
    ASSERT_NE(red, all.end());
    for (const bool isOnTrail : {false, true}) {
        Screen* const screen = show(new Screen);
        BoxUse use{.adjust = [](SortFilterCondition& condition) {
            condition.sortOrder = SORT_ORDER_ZUROVEZ_ERARO_COMBAT_POWER;
        }};
        // The context has to be complete before the move below, after which use is no longer read.
        use.context.isOnTrail = isOnTrail;
        const CharacterBoxLayer* const box = CharacterBoxLayer::addTo(*screen, std::move(use));
        phone.run(2);
        const engine::Node* const icon = box->findIcon(**red);
        ASSERT_TRUE(icon);
        EXPECT_TRUE(
            showsNumber(*icon, getArenaRules(ArenaKind::Attack, isOnTrail).getCombatPower(**red)));
    }
}

TEST_F(ArenaCrewsTest, keepThePlayerThereWhileAPartyLacksSomebody) {
    open(ArenaKind::GrandParty);
    look("arena-party-empty");
    tap(30, 237, 2);
    look("arena-party-pick");
    tapIcon(phone, 1);
    phone.run(2);
    look("arena-party");
    EXPECT_EQ(arena.getLeader(0)->userCharacterId, 1u);
    // The party has a leader but lacks its other members, so going back has to end in the alert.
    goBack(1.5);
    look("arena-party-refused");
    EXPECT_TRUE(comesToShow(text::ALERT_NOT_MAIN_CHARACTER));
}

TEST_F(ArenaCrewsTest, buildAPartyForItsLeader) {
    open(ArenaKind::GrandParty);
    tap(285, 316);
    tap(rzresource::common::YES_STR, 2);
    look("arena-party-leader");
    // Only a character with such an ability can lead. The first one in the box is tapped, and the
    // built party must keep him as its leader.
    const auto canLead = [](const auto& character) { return character->piratesGpAbilityId > 0; };
    const LiteCharacterList box = CharacterBox::all();
    const auto leader = std::ranges::find_if(box, canLead);
    ASSERT_NE(leader, box.end());
    tapIcon(phone, (*leader)->userCharacterId);
    phone.run(2);
    look("arena-party-built");
    EXPECT_EQ(arena.getLeader(0)->userCharacterId, (*leader)->userCharacterId);

    // Another one leads: over the page, by a tap.
    tap(35, 290);
    look("arena-party-choice");
    // Read before the tap, because a change of leader may alter who stands in second place.
    const uint64_t second = idsOf(ArenaKind::GrandParty, 0)[1];
    tap(65, 237);
    EXPECT_EQ(arena.getLeader(0)->userCharacterId, second);
}

TEST_F(ArenaCrewsTest, canDefendAndFightInTheEvent) {
    addRows<masterdb10::MstAssaultRumbleEventCharacterScore>(
        "assaultRumbleEventId, characterId, coefficient, startAt",
        "(1, 1, '1.5', 1), (1, 2, '1.5', 1), (1, 3, '2.0', 1), (1, 4, '3', 4000000)");
    open(ArenaKind::Defence);
    look("arena-crew-defence");
    open(ArenaKind::AssaultRumble);
    look("arena-crew-event");
    tap(41, 374);
    look("arena-event-rules");
    EXPECT_TRUE(comesToShow("青属性の攻撃力が上がる"));
}

TEST_F(ArenaCrewsTest, standSideBySideBeforeAMatch) {
    // The figures have to be loaded before the plates are made, and this holder keeps them until
    // the test ends. The ids are those that the plates below use; the third crew in the footer has
    // id 0 and needs none.
    HeldResources figures;
    for (const int id : {1, 2, 3}) {
        figures.add(RESOURCE_CHARACTERS, id);
    }
    ASSERT_TRUE(figures.loadNow());
    Screen* screen = show(new Screen);
    engine::Node* footer = createPartyFooter({{.characterId = 1, .power = 1200},
                                              {.characterId = 2, .power = 800, .hasLeader = true},
                                              {.characterId = 0, .power = 500}});
    footer->setPosition({-5, 60});
    screen->getBaseLayer()->addChild(footer);
    PartyPlate* hidden = PartyPlate::create(
        {.isOpponents = true, .characterId = 3, .power = 999, .order = 2, .isSecret = true});
    hidden->setPosition({100, 250});
    screen->getBaseLayer()->addChild(hidden);
    phone.run(0.5);
    look("arena-party-plates");
    EXPECT_EQ(footer->getChildren().size(), 5) << "its ground, three crews and their sum";
}

}  // namespace
