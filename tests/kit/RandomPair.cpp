/*
 * Plays one battle on two simulated phones by turns and compares what they saw. Both members have
 * their links on one room, but each has its own run, dice and latest save. The constructor at the
 * end moves the held clock on by a tick and lets the first and then the second member tick. Now
 * and then it throws a member's run away and has it rebuilt from the save. A member must have
 * begun before it is ticked or asked for anything, since only then does it have a run. Faults stay
 * with their member until the loop collects them, and at the end the turns recorded by both are
 * compared.
 */
#include "tests/kit/RandomPair.h"

#include <algorithm>
#include <memory>
#include <optional>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerHub.h"
#include "battle/run/BattleRun.h"
#include "engine/Object.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonTree.h"
#include "tests/kit/BattleTroubles.h"
#include "tests/kit/RandomBattle.h"
#include "tests/kit/RandomQuest.h"
#include "tests/kit/SharedTurns.h"
#include "tests/kit/TestLink.h"

namespace Quest {
namespace {

constexpr int64_t kFirst = 7;
// Whole microseconds, the rest being dropped: 60 ticks per second would give 16,666.
constexpr int64_t kTick = 1'000'000 / BattleRun::TICKS_PER_SECOND;
constexpr int kMostPairTicks = 60'000;
constexpr int kMostPairTurns = 40;
constexpr int kMostReturns = 12;

std::string stateOf(const BattleRun& run) {
    return "state " + std::to_string(static_cast<int>(run.logic->state())) + " in wave " +
           std::to_string(run.battle->progress.wave) + ", turn " +
           std::to_string(run.battle->progress.battleTurns);
}

class Member {
public:
    Member(TestRoom& room, int64_t id, uint32_t seed) : m_room(room), m_id(id), m_dice(seed) {}

    void begin(const QuestData& quest, const Deck& own, const Deck& partners) {
        make();
        QuestData& data = m_run->battle->quest;
        data = quest;
        data.allyDeck = own;
        data.turnLimit = kMostPairTurns;
        CoopBattle& coop = data.multiBattleData;
        coop.isMultiBattle = true;
        coop.isTurnFirst = m_id == kFirst;
        // The two ids point at each other: 7 begins and has 8 as partner, 8 has 7.
        coop.partnerUserId = m_id == kFirst ? kFirst + 1 : kFirst;
        coop.partnerDeck = partners;
        m_run->battle->random = BattleRandom(static_cast<uint32_t>(m_dice.roll(1, 1'000'000)));
        start();
        m_run->partner->reportLoaded();
    }

    void tick() {
        if (m_run->logic->isOver()) {
            return;
        }
        m_run->partner->update();
        // The counter stands behind the check of the state, so only ticks of the player's turn
        // count. With a pace of 5 he taps in the 5th, 10th and 15th of them.
        if (m_run->logic->state() == DirectorState::PlayerTurn && ++m_ticks % m_pace == 0) {
            tapNext(*m_run, m_dice);
        }
        m_run->tick();
        m_shared.tick(*m_run);
        for (const std::string& fault :
             {m_lasting.fault(*m_run), m_shared.fault(), faultOfSight()}) {
            // The first fault stays, as later ones may just follow from it. All three checks run
            // even so, because faultOfSight also keeps track of who is watching.
            m_fault = m_fault.empty() ? fault : m_fault;
        }
        takeSave();
    }

    bool mayComeBack() const { return m_save && !isOver(); }
    void comeBack() {
        make();
        resumeBattle(*m_run->battle, *m_save);
        m_run->resumed = std::make_unique<BattleSave>(*m_save);
        // The turns recorded so far are carried over into the new record, or the comparison at the
        // end would lack all that came before the return.
        m_shared = SharedTurns(m_shared.turns());
        m_lasting = {};
        m_isWatching = m_seesAll = false;
        start();
    }

    // Whoever comes back when his turn is over is thought to play it anew, and hands it over at
    // once. How the battle has opened isn't told again, either.
    void missReturn() { m_seesAll &= !m_isWatching; }

    bool isOver() const { return m_run->logic->isOver(); }
    bool isPlaying() const { return m_run->partner->turns().isTurnOf(TurnKeeper::Who::Me); }
    const BattleRun& run() const { return *m_run; }
    const SharedTurns& shared() const { return m_shared; }
    const std::string& fault() const { return m_fault; }

private:
    void make() {
        // Frees the old run before the new one is built; the assignment alone would have both
        // alive for a moment.
        m_run.reset();
        m_run = std::make_unique<BattleRun>();
        m_run->isKept = true;
    }
    void start() {
        m_run->partner =
            std::make_unique<PartnerHub>(*m_run, m_id, std::make_unique<TestLink>(m_room, m_id));
        m_run->logic->start();
        takeSave();
    }
    // Once his partner's turn is loaded it must be as it was shown, unless some of it was lost on
    // the way. A party that has fallen loads nothing any more.
    std::string faultOfSight() {
        // True only in the tick in which watching has turned into playing. The exchange must stay
        // the first operand: behind another condition it could be skipped, and the remembered
        // value would be out of date.
        const bool isLoaded = std::exchange(m_isWatching, isWatching()) && isPlaying() &&
                              m_run->battle->field.status.teamHp > 0;
        const std::string wrong = isLoaded && m_seesAll && m_room.failures == 0
                                      ? wronglyShown(m_run->battle->partner, m_run->battle->field)
                                      : "";
        // Set after the check, so whoever came back amid his partner's turn isn't tested on that
        // one, but is from the next on.
        m_seesAll |= m_run->logic->state() == DirectorState::PlayerTurn;
        return wrong.empty() ? "" : stateOf(*m_run) + " was shown otherwise:" + wrong;
    }
    bool isWatching() const {
        return m_run->logic->mainState() == DirectorState::CoopPartnerTurn && !isPlaying();
    }
    // Both live on one device.
    void takeSave() {
        // The kept battle is taken away right after the member's own start or tick; left there, it
        // would be found by the other member and taken for his.
        if (std::optional<BattleSave> save = loadKeptBattle()) {
            forgetKeptBattle();
            m_save = std::move(save);
        }
    }

    TestRoom& m_room;
    const int64_t m_id;
    Dice m_dice;
    // Rolled from m_dice, which must therefore stay declared above it: members are initialised in
    // the order of their declaration.
    const int m_pace = m_dice.roll(3, 25);
    int m_ticks = 0;
    bool m_isWatching = false;
    // Who comes back amid his partner's turn isn't shown what he has missed.
    bool m_seesAll = true;
    std::unique_ptr<BattleRun> m_run;
    std::optional<BattleSave> m_save;
    SharedTurns m_shared;
    Lasting m_lasting;
    std::string m_fault;
};

QuestData questOf(uint32_t seed) {
    Dice dice(seed);
    QuestData quest;
    quest.read(JsonTree(randomQuest(dice)));
    return quest;
}

}  // namespace
}  // namespace Quest

RandomPair::RandomPair(uint32_t seed, int interruptions) {
    using namespace Quest;
    Clock::hold(Clock::wallMicroseconds());
    Dice dice(seed);
    TestRoom room;
    if (dice.happens(40)) {
        room.world.database.setTrouble({.lost = 20, .doubled = 20, .late = 20});
        room.failures = 20;
    }
    room.unanswered = 15;
    // Doubling keeps neighbouring seeds apart: 5 uses 10 and 11, 6 uses 12 and 13. Of the second
    // quest only the allies are taken, so both members face the same enemies.
    const QuestData quest = questOf(2 * seed);
    const Deck others = questOf(2 * seed + 1).allyDeck;
    Member first(room, kFirst, 2 * seed);
    Member second(room, kFirst + 1, 2 * seed + 1);
    first.begin(quest, quest.allyDeck, others);
    second.begin(quest, others, quest.allyDeck);
    Member* const members[]{&first, &second};
    int ticks = 0;
    for (; ticks < kMostPairTicks && fault.empty() && !(first.isOver() && second.isOver());
         ++ticks) {
        Clock::advance(kTick);
        for (Member* const member : members) {
            member->tick();
            // Of a thousand ticks so many end the game, and whoever gets no answer ends it, too.
            const bool isEnded = dice.roll(1, 1000) <= interruptions || room.waiting != 0;
            room.waiting = 0;
            if (isEnded && member->mayComeBack() && room.unanswered > 0) {
                // This and the count below ask the old run whose turn it is, so both must come
                // before comeBack, which replaces it.
                if (!member->isPlaying() || member->run().battle->progress.battleTurns <= 1) {
                    (member == &first ? second : first).missReturn();
                }
                ++(member->isPlaying() ? returnsToOwn : returnsToPartners);
                member->comeBack();
            }
            // Setting this to 0 also ends the returns, as the condition above asks for more than
            // 0.
            if (returnsToOwn + returnsToPartners >= kMostReturns) {
                room.unanswered = 0;
            }
            fault = fault.empty() ? member->fault() : fault;
        }
        engine::drainAutoreleasePool();
    }
    // A difference between the records takes the place of any fault found before.
    const std::string difference =
        SharedTurns::difference(first.shared().turns(), second.shared().turns());
    fault = !difference.empty() ? difference : fault;
    turns = static_cast<int>(std::ranges::count_if(first.shared().turns(), [&](const auto& turn) {
        return second.shared().turns().contains(turn.first);
    }));
    isWon = first.run().logic->isCleared();
    if (fault.empty() && ticks == kMostPairTicks) {
        fault = "stands still: " + stateOf(first.run()) + " / " + stateOf(second.run());
    } else if (fault.empty() && isWon != second.run().logic->isCleared()) {
        fault = isWon ? "only the first has won" : "only the second has won";
    }
}
