/*
 * Looks at the start for something an interrupted run has left behind, and lets the player go on
 * with it or drop it. findRecord picks a record from a table, checkNext has its state checked, and
 * then offer or drop follows; a "no" passes through askToDiscard before anything is deleted. The
 * steps share m_record, which checkNext sets before the others read it. Every path finishes in
 * end, which hands the caller a scene, or null to go on with the normal start.
 */
#include "app/boot/BackupRecoveryLayer.h"

#include "battle/actors/BattleSave.h"
#include "data/arena/FightKind.h"
#include "data/boardgame/BoardEntrance.h"
#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/growth/AutoReinforceManager.h"
#include "data/growth/ReinforceManager.h"
#include "data/quest/QuestRequests.h"
#include "data/ship/ShipModification.h"
#include "data/ship/ShipRaise.h"
#include "data/start/AppVersion.h"
#include "data/world/CampaignCatch.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/MapGameSettings.h"
#include "framework/core/WeakPointer.h"
#include "scenes/home/VoyageReturnLayer.h"
#include "scenes/quest/BoardQuest.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "text/common.h"
#include "text/initialize.h"
#include "ui/popup/Popup.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

using namespace rzresource::initialize;

// One row of the recovery table. The callbacks are plain function pointers, so lambdas in the
// table can't capture, and most rows are filled by position: a new field belongs at the end, with
// a default.
struct BackupRecoveryLayer::Record {
    bool (*exists)();
    // Whether the server still knows of it.
    void (*check)(RZHttpAgent& agent, SessionCallback done);
    // May stay null only in a row that never gets to drop(), such as the expedition's: its check
    // answers Exists at once and it has no question.
    void (*discard)();
    ScreenEntry<>& screen;
    const rzresource::Resource& title;
    std::string (*question)() = nullptr;  // without one it goes on at once
    // A row with a question needs this too, since askToDiscard calls it without a test after a
    // "no".
    std::string (*warning)() = nullptr;
    // The server hears of the player's "no" before anything is discarded.
    void (*tellLoss)(RZHttpAgent& agent, AsyncCallback done) = nullptr;
    // Whether the next record is offered once this one is dropped; else it waits for the next
    // start.
    bool (*leadsOn)() = nullptr;
    // Room for draws of the festival has to be made first.
    bool comesAfterStocks = false;
};

namespace {

void checkBattle(RZHttpAgent& agent, SessionCallback done) {
    // A battle that is said to be kept but can't be loaded counts as Gone, so drop() forgets it
    // without asking the player.
    if (const auto save = Quest::loadKeptBattle()) {
        QuestRequests::checkQuestSessionExpiration(agent, save->quest.userQuestId,
                                                   save->quest.multiBattleData.userCoopRoomId,
                                                   std::move(done));
    } else {
        done(agent, SessionState::Gone);
    }
}

void tellBattleLoss(RZHttpAgent& agent, AsyncCallback done) {
    const auto save = Quest::loadKeptBattle();
    if (!save) {
        // With nothing to report, success is answered; any other result would make discard() end
        // the recovery and keep the record.
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    Quest::reportLoss({.quest = save->quest,
                       .userQuestId = save->quest.userQuestId,
                       .way = Quest::BattleEnd::Dropped,
                       .turn = save->turn},
                      agent, std::move(done));
}

void checkReinforcement(RZHttpAgent& agent, SessionCallback done) {
    if (const auto context = ReinforceManager::restoreContext()) {
        ReinforceManager::reinforceRecovery(context, agent, std::move(done));
    } else {
        done(agent, SessionState::Gone);
    }
}

std::string reinforcementWarning() {
    const auto& context = ReinforceManager::getRestored();
    // The condition covers both parts: without a restored context the second text is taken, just
    // as for one that is already decided. It is asked after checkReinforcement has restored the
    // context.
    return context && context->isUndecided() ? SKIP_CHARACTER_REINFORCE_RESULT_SCENE_1.get()
                                             : SKIP_CHARACTER_REINFORCE_RESULT_SCENE_2.get();
}

// A choice that was on its way is sent again; then nothing is left to be chosen.
void finishModification(RZHttpAgent& agent, SessionCallback done) {
    ShipModification::finishChoice(agent, [done](RZHttpAgent& same, ASYNC_RESULT result) {
        // What is left counts before the result. If no modification exists any more, the state is
        // Gone even after a failed request; if one is left, success means Exists and failure means
        // Unknown, which makes checkNext wait for the server once.
        done(same, !ShipModification::exists()      ? SessionState::Gone
                   : result == ASYNC_RESULT_SUCCESS ? SessionState::Exists
                                                    : SessionState::Unknown);
    });
}

// ---- the arena ----

void checkMatch(RZHttpAgent& agent, SessionCallback done) {
    const auto match = GrandPartyMatch::load();
    // The server is asked only about a match that has a number and no report yet. With matchId 0
    // or a kept report the device answers Exists itself. The test for null has to stand first, as
    // the others read through it.
    if (!match || match->matchId == 0 || !match->openFight.report.empty()) {
        done(agent, match ? SessionState::Exists : SessionState::Gone);
    } else {
        fightStillExists(FightType::GrandParty, match->matchId, agent, std::move(done));
    }
}

bool hasOpenMatchFight() {
    const auto match = GrandPartyMatch::load();
    return match && match->hasOpenFight();
}

bool isFightKept(bool isOfEvent) {
    const auto fight = ArenaFightRecord::load();
    // Compares two truth values: true asks for a fight of type Event, false for one of any other
    // type. Without a fight both give false, so at most one of the two arena rows applies at a
    // time.
    return fight && (fight->getType() == FightType::Event) == isOfEvent;
}

// A fight that has no number from the server yet is started again.
void checkFight(RZHttpAgent& agent, SessionCallback done) {
    const auto fight = ArenaFightRecord::load();
    if (!fight || fight->number == 0 || !fight->report.empty()) {
        done(agent, fight ? SessionState::Exists : SessionState::Gone);
    } else {
        fightStillExists(fight->getType(), fight->number, agent, std::move(done));
    }
}

// The server has done its part; only the device knows what is left to be shown.
void knowsResult(RZHttpAgent& agent, SessionCallback done) {
    done(agent, SessionState::Exists);
}

std::string resultWarning() {
    return std::string(SKIP_REWARD_SCENE) + REWARD_WILL_BE_REMAINED.get() +
           SCENARIO_WILL_NOT_BE_ADDED.get();
}

std::string battleQuestion() {
    std::string question = BATTLE_DATA_FOUND_CONTINUE;
    // The added text warns only after an earlier attempt to resume has failed.
    if (Quest::hasFailedToResume()) {
        question += BATTLE_DATA_TROUBLE.get();
    }
    return question;
}

// ---- the board game ----

// From the second lap on.
bool givingUpCostsLap() {
    // On lap 1 this is false and the milder warnings are used; on lap 2 it turns true.
    return BoardRecord::getInstance().play().lapLevel >= 2;
}

std::string voyageWarning() {
    return givingUpCostsLap() ? rzresource::common::INTERRUPTION_WARNING_HIGH.get()
                              : rzresource::common::INTERRUPTION_WARNING_LOW.get();
}

// Who drops a battle of the board gives up the voyage.
std::string battleWarning() {
    // The save decides first: the lap counts only if the battle's area belongs to the board game.
    // A battle elsewhere gets the plain warning even when a voyage on lap 3 is kept beside it.
    const auto save = Quest::loadKeptBattle();
    return save && MstAreaModel::isMapGameQuest(save->quest.areaId) && givingUpCostsLap()
               ? BATTLE_DATA_WILL_BE_LOST_LAPLEVELDOWN.get()
               : BATTLE_DATA_WILL_BE_LOST.get();
}

void giveUpVoyage(RZHttpAgent& agent, AsyncCallback done) {
    Quest::Board::tellLoss({}, agent, std::move(done));
}

void checkVoyage(RZHttpAgent& agent, SessionCallback done) {
    BoardEntrance::check(BoardRecord::getInstance().play(), agent, std::move(done),
                         "/map_games/exist.json");
}

// What an automatic voyage has brought is shown again, as long as its event runs.
bool isExpeditionShown() {
    // Asking has a side effect: if the event is over, the flag is cleared for good. The row then
    // counts as absent, and the search goes on to the rows after it.
    if (MapGameSettings::isDoingAutoVoyageDoneAnim() &&
        !MapGameEventDataManager::getInstance().isEventActive()) {
        MapGameSettings::setDoingAutoVoyageDoneAnim(false);
    }
    return MapGameSettings::isDoingAutoVoyageDoneAnim();
}

bool isResultOfBoard() {
    // Reads the kept result itself, so as a leadsOn it must be called before that result is
    // forgotten.
    const auto result = KeptQuestResult::load();
    return result && MstAreaModel::isMapGameQuest(result->quest.areaId);
}

// For rows whose loss doesn't keep the following records from being offered.
bool always() {
    return true;
}

}  // namespace

// Order in the table is priority: with a battle and a voyage both kept, the battle comes first.
// The table is static, so the pointer returned stays valid for m_record, and the rows refer to
// entries and titles that must live as long.
const BackupRecoveryLayer::Record* BackupRecoveryLayer::findRecord() {
    // The first record that is there is offered.
    static const Record records[] = {
        {Quest::isBattleKept, checkBattle, Quest::forgetKeptBattle, ScreenEntries::resumedBattle,
         BATTLE_DATA_FOUND, battleQuestion, battleWarning, tellBattleLoss, KeptQuestResult::exists},
        {KeptQuestResult::exists, knowsResult, KeptQuestResult::forget,
         ScreenEntries::resumedQuestResult, UNREAD_REWARD_FOUND,
         [] { return std::string(BACK_TO_REWARD_SCENE); }, resultWarning, nullptr, isResultOfBoard},
        {ShipRaise::exists, ShipRaise::finish, ShipRaise::forget, ScreenEntries::resumedDockyard,
         UNREAD_DOCKYARD_REINFORCE_RESULT,
         [] { return std::string(BACK_TO_DOCKYARD_REINFORCE_RESULT_SCENE); },
         [] { return std::string(SKIP_DOCYARD_REINFORCE_SESULT_SCENE); }},
        {ReinforceManager::isExistBackupData, checkReinforcement, ReinforceManager::clearBackup,
         ScreenEntries::resumedReinforcement, UNREAD_CHARACTER_REINFORCE_RESULT,
         [] { return std::string(BACK_TO_CHARACTER_REINFORCE_RESULT_SCENE); },
         reinforcementWarning},
        {[] { return CampaignCatch::getOpenPlace().has_value(); }, knowsResult,
         CampaignCatch::letGo, ScreenEntries::worldMap, UNREAD_SNS_CAMPAIGN_FOUND,
         [] { return std::string(BACK_TO_SNS_CAMPAIGN); },
         [] { return std::string(SKIP_SNS_CAMPAIGN); }},
        {[] { return GrandPartyMatch::load().has_value(); }, checkMatch, GrandPartyMatch::forget,
         ScreenEntries::resumedGrandPartyMatch, PIRATES_BATTLE_DATA_FOUND,
         [] {
             // The same record asks differently depending on whether a fight of the match is still
             // open or the match is between fights; the warning below follows the same test.
             return std::string(hasOpenMatchFight() ? ZUROVEZ_ERARO_GP_BATTLE_DATA_FOUND_CONTINUE1
                                                    : ZUROVEZ_ERARO_GP_BATTLE_DATA_FOUND_CONTINUE2);
         },
         [] {
             return std::string(hasOpenMatchFight() ? ZUROVEZ_ERARO_GP_BATTLE_DATA_WILL_BE_LOST1
                                                    : ZUROVEZ_ERARO_GP_BATTLE_DATA_WILL_BE_LOST2);
         },
         nullptr, always},
        {[] { return isFightKept(true); }, checkFight, ArenaFightRecord::clear,
         ScreenEntries::resumedArenaFight, PIRATES_ASSAULT_RUMBLE_DATA_FOUND,
         [] { return std::string(PIRATES_ASSAULT_RUMBLE_DATA_FOUND_CONTINUE); },
         [] { return std::string(PIRATES_ASSAULT_RUMBLE_DATA_WILL_BE_LOST); }, nullptr, always},
        {[] { return isFightKept(false); }, checkFight, ArenaFightRecord::clear,
         ScreenEntries::resumedArenaFight, PIRATES_BATTLE_DATA_FOUND,
         [] { return std::string(PIRATES_BATTLE_DATA_FOUND_CONTINUE); },
         [] { return std::string(PIRATES_BATTLE_DATA_WILL_BE_LOST); }, nullptr, always},
        {[] { return BoardRecord::getInstance().exists(); }, checkVoyage,
         [] { BoardRecord::getInstance().end(); }, WaysOut::entry(WayOut::BoardGame),
         rzresource::common::INTERRUPTION_MES, VoyageReturnLayer::getQuestion, voyageWarning,
         giveUpVoyage, nullptr, true},
        {.exists = isExpeditionShown,
         .check = knowsResult,
         .screen = WaysOut::entry(WayOut::BoardGame),
         .title = rzresource::common::INTERRUPTION_MES},
        {ShipModification::exists, finishModification, ShipModification::forget,
         ScreenEntries::resumedDockyard, UNREAD_DOCKYARD_MODIFY_RESULT,
         [] { return std::string(BACK_TO_DOCKYARD_MODIFY_RESULT_SCENE); },
         [] { return std::string(SKIP_DOCKYARD_MODIFY_RESULT_SCENE); }},
        {AutoReinforceManager::isExistAutoReinforceRecoveryData, knowsResult,
         AutoReinforceManager::clearAutoReinforceBackup, ScreenEntries::resumedAutoReinforcement,
         UNREAD_AUTO_CHARACTER_REINFORCE_RESULT,
         [] { return std::string(BACK_TO_AUTO_CHARACTER_REINFORCE_RESULT_SCENE); },
         [] { return std::string(SKIP_AUTO_CHARACTER_REINFORCE_RESULT_SCENE); }},
    };
    // Searches from the top each time, so a dropped record must really be gone or it would be
    // found again.
    for (const Record& record : records) {
        // Without its screen nothing can go on; the record waits.
        if (record.screen.isThere() && record.exists()) {
            return &record;
        }
    }
    return nullptr;
}

BackupRecoveryLayer* BackupRecoveryLayer::create(Done done, bool isStockFull, Asking asking) {
    // Comes before the search because the two arena rows read ArenaFightRecord.
    ArenaFightRecord::putAwayOthers();
    const Record* const record = findRecord();
    // Null means there is nothing to wait for: "done" is then never called, and the caller must go
    // on by itself. With full stocks a voyage at the head of the search also gives null, and the
    // records behind it wait too.
    return record && !(isStockFull && record->comesAfterStocks)
               ? engine::make<BackupRecoveryLayer>(std::move(done), std::move(asking))
               : nullptr;
}

bool BackupRecoveryLayer::init(Done done, Asking asking) {
    if (!Layer::init()) {
        return false;
    }
    // Both callbacks must be in place before checkNext, since a check such as knowsResult answers
    // within the call.
    m_done = std::move(done);
    m_asking = std::move(asking);
    checkNext();
    return true;
}

void BackupRecoveryLayer::checkNext() {
    m_record = findRecord();
    if (!m_record) {
        end(nullptr);
        return;
    }
    // The answer may come long after the request; whileAlive keeps it from reaching a layer that
    // has been removed.
    m_record->check(RZCommunicationLayer::agent(),
                    whileAlive(this, [this](RZHttpAgent&, SessionState state) {
                        if (state == SessionState::Exists) {
                            offer();
                        } else if (state == SessionState::Gone) {
                            // The server no longer knows the record, so it is discarded without a
                            // question and without tellLoss.
                            drop();
                        } else if (!std::exchange(m_hasAwaitedServer, true)) {
                            awaitServer();
                        } else {
                            // Nothing is discarded here: the record stays and can be offered at
                            // the next start.
                            end(nullptr);
                        }
                    }));
}

// The start can't end without the answer to this question, for which the player is asked.
void BackupRecoveryLayer::awaitServer() {
    // The result is ignored, because the check that follows finds out by itself whether the server
    // answers now.
    AppVersion::fetch(RZCommunicationLayer::agent(),
                      whileAlive(this, [this](RZHttpAgent&, ASYNC_RESULT) { checkNext(); }));
}

void BackupRecoveryLayer::offer() {
    if (!m_record->question) {
        // Goes on without asking, as for the result of an automatic voyage.
        end(m_record->screen.create());
        return;
    }
    ask(
        m_record->title, m_record->question(), [this] { end(m_record->screen.create()); },
        [this] { askToDiscard(); });
}

void BackupRecoveryLayer::askToDiscard() {
    ask(
        m_record->title, m_record->warning(),
        [this] {
            // Without tellLoss success is assumed and the record is discarded at once; otherwise
            // the discarding waits for the answer.
            m_record->tellLoss
                ? m_record->tellLoss(
                      RZCommunicationLayer::agent(),
                      whileAlive(this,
                                 [this](RZHttpAgent&, ASYNC_RESULT result) { discard(result); }))
                : discard(ASYNC_RESULT_SUCCESS);
        },
        [this] { offer(); });
}

void BackupRecoveryLayer::discard(ASYNC_RESULT told) {
    // If the server couldn't be told, the record is kept, so that device and server don't disagree
    // about it.
    told == ASYNC_RESULT_SUCCESS ? drop() : end(nullptr);
}

void BackupRecoveryLayer::drop() {
    // Has to be asked before the discard: isResultOfBoard loads the very result that is about to
    // be deleted and would then say no.
    const bool leadsOn = m_record->leadsOn && m_record->leadsOn();
    m_record->discard();
    // The second test guards against a loop: if the record survived its discard, checkNext would
    // find the same one again. A battle dropped while a quest result is kept leads on to that
    // result; a voyage has no leadsOn, so its loss ends the recovery.
    leadsOn && !m_record->exists() ? checkNext() : end(nullptr);
}

void BackupRecoveryLayer::ask(const std::string& title, const std::string& message,
                              std::function<void()> yes, std::function<void()> no) {
    constexpr int kPriority = -601;
    const auto tell = [this](bool isAsking) {
        if (m_asking) {
            m_asking(isAsking);
        }
    };
    const auto answer = [tell](std::function<void()> then) {
        return [tell, then = std::move(then)] {
            // Told before the step runs, because that step may end the layer, and "tell" reads a
            // member of it. A "no" to the first question therefore reports false and then true
            // again as the warning opens.
            tell(false);
            then();
        };
    };
    const Popup question{
        .title = title,
        .rows = {RZPopupWindow::MARGIN, PopupRow::boxed(message)},
        .buttons = {Popup::yes(answer(std::move(yes))), Popup::no(answer(std::move(no)))}};
    tell(true);
    question.showOver(*this, kPriority);
}

void BackupRecoveryLayer::end(RZSceneBase* next) {
    // Taken out of the member first, since removal from the parent may destroy this layer. The
    // call comes last and touches only locals, so the receiver is free to change scenes.
    const auto done = std::exchange(m_done, {});
    removeFromParent();
    done(next);
}
