/*
 * Calls the rules behind the raid and box screens directly, with hand-made bosses, quest rows,
 * server replies and boxes, so that no screen has to open. The raid half judges emblems, the turbo
 * button and the quest to start from, then feeds replies one after another into a list of waiting
 * notices, because what stays in it depends on what was there before. The box half counts what
 * tickets and contents allow and judges what is left. Most inputs sit right on a limit, so a
 * changed comparison shows up as a failing case.
 */
#include <gmock/gmock.h>

#include "db/master/MasterDatabase9.h"
#include "scenes/raid/BoxPopups.h"
#include "scenes/raid/BoxState.h"
#include "scenes/raid/RaidRules.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"

namespace {

using Quest::RaidBoss;
using Kind = RaidNotice::Kind;
using Told = RaidNotice::Told;
using testing::ElementsAre;

struct RaidRulesTest : testing::Test {
    // Both ranges are fractions of maxHealth. They leave 0.6 to 1 uncovered, so that the boss's
    // own emblem, which the tests pass as 1, has a place to show.
    static RaidBoss createBoss() {
        return {.userBossId = 31,
                .eventQuestId = 7,
                .bossId = 5,
                .level = 95,
                .health = 1000,
                .maxHealth = 1000,
                .staminaTrademarks = {{2, 0, 0.3}, {4, 0.3, 0.6}}};
    }

    const MasterDatabases masters;
};

TEST_F(RaidRulesTest, emblemsFollowTheHealth) {
    // A range includes its upper end and not its lower one: 600 of 1000 is 0.6 and already gives
    // emblem 4, while 300 is 0.3 and gives 2. Health 0 still belongs to the lowest range.
    const std::pair<int64_t, int> cases[] = {{601, 1}, {600, 4}, {301, 4}, {300, 2}, {0, 2}};
    for (const auto& [health, emblem] : cases) {
        EXPECT_EQ(emblemAt(createBoss(), 1, health), emblem) << health;
    }
    RaidBoss wounded = createBoss();
    wounded.health = 450;
    std::vector<std::tuple<int, double, double>> parts;
    // The first part carries the boss's own emblem over the whole filled length, and the ranges
    // follow and overlap it. With 450 of 1000 the range from 0.3 to 0.6 is cut at 0.45, so no part
    // reaches beyond the health.
    for (const GaugePart& part : gaugeParts(wounded, 1)) {
        parts.emplace_back(part.emblem, part.from, part.to);
    }
    EXPECT_THAT(parts, ElementsAre(std::tuple(1, 0, 0.45), std::tuple(2, 0, 0.3),
                                   std::tuple(4, 0.3, 0.45)));
}

TEST_F(RaidRulesTest, turbosWaitForAWholeBoss) {
    struct Case {
        const char* name;
        int level;
        int64_t health;
        int64_t call;
        int raised;
        int64_t owned;
        TurboButton button;
    };
    // The event adds 5 levels: 95 + 5 = 100 still gets a button, 96 + 5 = 101 gets none. In the
    // last case the boss is already raised, and InUse wins over NoneOwned although none is owned.
    const Case cases[] = {
        {"whole", 95, 1000, 0, 0, 1, TurboButton::On},
        {"none owned", 95, 1000, 0, 0, 0, TurboButton::NoneOwned},
        {"too high", 96, 1000, 0, 0, 1, TurboButton::Hidden},
        {"called for", 95, 400, 99, 0, 1, TurboButton::Hidden},
        {"wounded", 95, 400, 0, 0, 1, TurboButton::Hidden},
        {"raised", 95, 1000, 0, 5, 0, TurboButton::InUse},
    };
    for (const Case& one : cases) {
        RaidEntry entry;
        entry.quest.difficulty = 3;
        entry.boss = createBoss();
        entry.boss->level = one.level;
        entry.boss->health = one.health;
        entry.boss->requestExpiredAt = one.call;
        entry.boss->additionalLevel = one.raised;
        RaidState state;
        state.event.additionalBossLevelWithDefault = 5;
        // The state takes the boss only after his fields are set, so that entry and state agree
        // about him.
        state.bosses = {*entry.boss};
        EXPECT_EQ(judgeTurbo(entry, state, one.owned), one.button) << one.name;
    }
}

// From difficulty 3 on he comes back in another quest.
TEST_F(RaidRulesTest, aBossIsFoundInHisNextQuest) {
    // Quests 3 and 4 share boss 51, and 5 and 6 share boss 61. A boss id of 0 links nothing:
    // quests 1 and 2 both have it and must still be told apart.
    addRows<MstVinclaBattleEventQuestModel>("serverId, vinclaBattleEventBossId",
                                            "(1, 0), (2, 0), (3, 51), (4, 51), (5, 61), (6, 61)");
    std::vector<RaidEntry> entries;
    for (const int id : {1, 2, 4, 5}) {
        RaidEntry& entry = entries.emplace_back();
        entry.row = *masterRow<MstVinclaBattleEventQuestModel>(id);
        if (id > 2) {
            entry.boss = createBoss();
        }
    }
    // Quests 3 and 6 are not among the entries. Quest 3 leads through boss 51 to quest 4 at place
    // 2, and quest 6 through boss 61 to quest 5 at place 3.
    const std::pair<int, size_t> cases[] = {{1, 0}, {2, 1}, {3, 2}, {4, 2}, {6, 3}};
    for (const auto& [quest, place] : cases) {
        const RaidVisit visit{.from = RaidVisit::From::Won,
                              .quest = {.isVinclaBattle = true, .eventQuestId = quest}};
        EXPECT_EQ(findStart(entries, visit, {}), place) << quest;
    }
}

// ---- notices ----

std::vector<RaidNotice> readNotices() {
    // Gives three notices: JoinedAlliance, Helped and NobodyWon. Boss 32 has both flags set and
    // still yields a single notice; boss 33 has neither and yields none.
    return readRaidNotices(5, ServerObject(Json(R"({
        "joined_alliance": true, "alliance_name": "かもめ団",
        "defeated_vincla_battle_requests": [
            {"user_vincla_battle_event_boss_id": 31, "level": 4, "nickname": "ソラ"}],
        "user_vincla_battle_event_bosses": [
            {"id": 32, "all_vincla_request_lose": true, "all_vincla_request_expired": true},
            {"id": 33}]})")));
}

std::vector<Kind> kindsOf(const std::vector<RaidNotice>& notices) {
    std::vector<Kind> kinds;
    std::ranges::transform(notices, std::back_inserter(kinds), &RaidNotice::kind);
    return kinds;
}

TEST_F(RaidRulesTest, noticesComeInTheirOrder) {
    std::vector<RaidNotice> waiting{{.kind = Kind::SuperBossBeaten, .eventId = 5}};
    takeNotices(waiting, 5, readNotices());
    // The notice that was already waiting ends up second, so new ones are sorted in by kind and
    // not just appended. It also outlasts a reply that doesn't mention it.
    EXPECT_THAT(kindsOf(waiting), ElementsAre(Kind::JoinedAlliance, Kind::SuperBossBeaten,
                                              Kind::Helped, Kind::NobodyWon));
}

TEST_F(RaidRulesTest, aNoticeThatTheServerCountsAsSeenStays) {
    std::vector<RaidNotice> waiting;
    takeNotices(waiting, 5, readNotices());
    for (RaidNotice& notice : waiting) {
        notice.told = notice.kind == Kind::Helped ? Told::Yes : notice.told;
    }
    // Another raid's reply says nothing of them.
    takeNotices(waiting, 6, {});
    EXPECT_EQ(waiting.size(), 3);
    takeNotices(waiting, 5, {});
    // Of the three, only NobodyWon goes when its own event's reply no longer lists it. Helped was
    // marked as told and stays, and JoinedAlliance stays without such a mark.
    EXPECT_THAT(kindsOf(waiting), ElementsAre(Kind::JoinedAlliance, Kind::Helped));
}

TEST_F(RaidRulesTest, whatPerhapsWasToldIsDecidedByTheNextReply) {
    for (const bool listsAgain : {true, false}) {
        std::vector<RaidNotice> waiting;
        takeNotices(waiting, 5, readNotices());
        for (RaidNotice& notice : waiting) {
            notice.told = notice.kind == Kind::Helped ? Told::Perhaps : notice.told;
        }
        // If the reply lists the help again, the server hasn't counted it as seen, and Perhaps
        // falls back to No. If the reply leaves it out, Perhaps becomes Yes. Either way the notice
        // must not be doubled.
        takeNotices(waiting, 5, listsAgain ? readNotices() : std::vector<RaidNotice>());
        const auto help = std::ranges::find(waiting, Kind::Helped, &RaidNotice::kind);
        ASSERT_NE(help, waiting.end());
        EXPECT_EQ(help->told, listsAgain ? Told::No : Told::Yes);
        EXPECT_EQ(std::ranges::count(waiting, Kind::Helped, &RaidNotice::kind), 1);
    }
}

// ---- boxes ----

// Only tickets are called by their rows.
TEST(RaidBox, CallsItsContentsByTheirNames) {
    BoxState::Content content;
    content.quantity = 5;
    content.contentType = "Jewel";
    content.messageTitle = "A prize";
    EXPECT_EQ(BoxPopups::contentOf(content).title, "");
    content.contentType = "GiftItem::GachaTicket";
    EXPECT_EQ(BoxPopups::contentOf(content).title, "A prize");
    // The text "NULL" counts as no title, even for a ticket.
    content.messageTitle = "NULL";
    EXPECT_EQ(BoxPopups::contentOf(content).title, "");
}

// Contents get the ids 1, 2 and so on in the order given. The tests use these ids as keys of
// state.drawn. One draw costs 10 tickets.
BoxState createBox(int64_t tickets, std::vector<std::pair<int, bool>> contents) {
    BoxState state;
    state.gacha.requiredTicketCount = 10;
    state.tickets = tickets;
    state.box.emplace();
    int id = 0;
    for (const auto& [amount, isFeatured] : contents) {
        BoxState::Content& content = state.contents.emplace_back();
        content.serverId = ++id;
        content.maxAmount = amount;
        content.featured = isFeatured;
    }
    return state;
}

TEST_F(RaidRulesTest, aTapDrawsWhatTicketsAndBoxAllow) {
    const auto buttonsOf = [](const BoxState& state) {
        std::vector<std::tuple<bool, int, int>> buttons;
        for (const DrawButton& button : listDrawButtons(state)) {
            buttons.emplace_back(button.isOn, button.count, button.price);
        }
        return buttons;
    };
    // 150 tickets pay for 15 draws and the box holds 30, so the tickets set the limit of the last
    // button.
    BoxState state = createBox(150, {{30, false}});
    EXPECT_THAT(buttonsOf(state), ElementsAre(std::tuple(true, 1, 10), std::tuple(true, 10, 100),
                                              std::tuple(true, 15, 150)));
    // 20 pieces are left but 50 tickets pay for only 5, so the middle button shrinks from 10 to 5.
    // The last one has nothing more to offer then: it is off and shows 100 draws for 1000.
    state.tickets = 50;
    state.drawn[1] = 10;
    EXPECT_THAT(buttonsOf(state), ElementsAre(std::tuple(true, 1, 10), std::tuple(true, 5, 50),
                                              std::tuple(false, 100, 1000)));
    // 25 tickets make 2 whole draws and the remaining 5 buy nothing. With 0 as the second argument
    // the answer is 0.
    EXPECT_EQ(countDraws(createBox(25, {{5, false}}), 10, 10), 2);
    EXPECT_EQ(countDraws(createBox(25, {{5, false}}), 0, 10), 0);
}

TEST_F(RaidRulesTest, whatIsLeftDecidesWhatIsAsked) {
    BoxState state = createBox(0, {{1, true}, {3, false}});
    // The three plain pieces are gone and only the featured one is left.
    state.drawn[2] = 3;
    EXPECT_EQ(judgeRest(state), BoxRest::Featured);
    // Replaces the whole map, so the plain pieces count as undrawn again while the featured one is
    // gone.
    state.drawn = {{1, 1}};
    EXPECT_EQ(judgeRest(state), BoxRest::WithoutFeatured);
    state.drawn[2] = 3;
    EXPECT_EQ(judgeRest(state), BoxRest::Nothing);
    // A box that never had a featured piece is Plain while something is left, not WithoutFeatured.
    state = createBox(0, {{3, false}});
    state.drawn[1] = 2;
    EXPECT_EQ(judgeRest(state), BoxRest::Plain);
}

}  // namespace
