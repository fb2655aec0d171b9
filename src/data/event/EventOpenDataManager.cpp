/*
 * Keeps what the player has opened again, what he could open and the points he pays with. Replies
 * of the server fill two maps from id to finish time, and questions about them go through
 * running(), which leaves out what has ended. The candidates come from the master data in small
 * batches: loadMore reads events first, then bosses, and remembers the last row of each. An
 * opening sends the candidate's id under a path made from its price category, and its reply renews
 * the points, both maps and the gifts.
 */
#include "data/event/EventOpenDataManager.h"

#include "data/character/CharacterDataFactory.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/quest/QuestDataManager.h"
#include "db/models/master/colosseum/MstColosseumGroupBossModel.h"
#include "db/models/master/colosseum/MstColosseumGroupModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventOpenModel.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

using Bosses = MstColosseumGroupBossModel;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using UtilityForDateTime::getCurrentSecond;

namespace {

// How much it costs to open a clash depends on how difficult it is. A limit of 0 is none.
EVENT_OPEN_TYPE clashType(int difficulty) {
    for (const MstEventOpenModel& price : MstEventOpenModel::getModels()) {
        const EVENT_OPEN_TYPE type = getEventOpenType(price.category.value());
        // The range check relies on the three clash types standing side by side in the enum. The
        // first row whose limits include the difficulty wins: with limits 3 and 0, a difficulty of
        // 5 fits and 2 doesn't.
        if (type >= EVENT_OPEN_CLASH_HARD && type <= EVENT_OPEN_CLASH_EASY &&
            (price.minDifficulty == 0 || price.minDifficulty <= difficulty) &&
            (price.maxDifficulty == 0 || price.maxDifficulty >= difficulty)) {
            return type;
        }
    }
    // No price row fits this difficulty. The event still becomes a candidate, but with a type that
    // has no category of its own.
    return EVENT_OPEN_NONE;
}

// Clashes need a look at their difficulty, since they share one event type but have three prices.
// Whatever is neither a clash nor an adventure colosseum counts as a plain adventure.
EVENT_OPEN_TYPE typeOf(const MstEventModel& event) {
    if (event.eventType == MstEventModel::EVENT_CLASH_TYPE) {
        return clashType(QuestDataManager::getEventDifficulty(event.eventId));
    }
    return event.eventType == MstEventModel::EVENT_ADVENTURE_COLOSSEUM_TYPE
               ? EVENT_OPEN_ADVENTURE_COLOSSEUM
               : EVENT_OPEN_ADVENTURE;
}

EventOpenInfo candidateOf(const MstEventModel& event) {
    return {typeOf(event), MstAreaModel::SPECIAL_AREA_ID, event.eventId,
            event.eventOpenStartTimestamp->timeStamp(),
            CharacterDataFactory::createLiteCharacterDataFromMasterData(
                static_cast<int>(event.eventOpenCharacterId))};
}

EventOpenInfo candidateOf(const Bosses& boss) {
    constexpr int kExhibition = 1;
    constexpr int kUnderground = 2;
    // Group 1 is the exhibition and group 2 the underground; a boss of any other group is put
    // under chaos. Type and area are chosen together so that loadQuests later asks for the quests
    // in the matching area.
    const auto [type, areaId] =
        boss.colosseumGroupId == kExhibition
            ? std::pair(EVENT_OPEN_COLOSSEUM_EXHIBITION, MstAreaModel::COLOSSEUM_EXHIBITION_ID)
        : boss.colosseumGroupId == kUnderground
            ? std::pair(EVENT_OPEN_COLOSSEUM_UNDERGROUND, MstAreaModel::COLOSSEUM_UNDERGROUND_ID)
            : std::pair(EVENT_OPEN_COLOSSEUM_CHAOS, MstAreaModel::COLOSSEUM_CHAOS_ID);
    return {type, areaId, boss.uniqueId, boss.eventOpenStartTimestamp->timeStamp(),
            CharacterDataFactory::createLiteCharacterDataFromMasterData(
                static_cast<int>(boss.eventOpenCharacterId))};
}

// Reads some more rows, each of which becomes a candidate if its character is known.
template <class Row>
bool addSome(const litesql::Expr& isCandidate, const litesql::FieldType& rowId, int64_t& lastRowId,
             std::vector<EventOpenInfo>& candidates) {
    constexpr int kRowsAtOnce = 20;
    // Reads on from the last row seen instead of using an offset, so the order by id is needed: if
    // the last batch ended at row 57, this one starts with the next candidate row above 57.
    const auto rows =
        findRows<Row>(isCandidate && rowId > lastRowId).orderBy(rowId).limit(kRowsAtOnce).all();
    for (const Row& row : rows) {
        // Moves on before the character is checked, so that a row with an unknown character isn't
        // read again by the next batch.
        lastRowId = row.id;
        if (EventOpenInfo candidate = candidateOf(row); candidate.character) {
            candidates.push_back(std::move(candidate));
        }
    }
    // Tells whether rows were read, not whether candidates were added. A batch of unknown
    // characters must not end the loading early.
    return !rows.empty();
}

}  // namespace

EventOpenDataManager& EventOpenDataManager::getInstance() {
    static EventOpenDataManager manager;
    return manager;
}

EventOpenDataManager::EventOpenDataManager() : m_loading([this] { return loadMore(); }) {}

// Forgets everything that belongs to one account, and the list of candidates with it, which also
// stops a loading under way.
void EventOpenDataManager::empty() {
    m_openEvents.clear();
    m_openBosses.clear();
    m_bonuses.clear();
    m_point = m_maxPoint = m_recoverItems = 0;
    clearEventOpenList();
}

// ---- what he has opened ----

void EventOpenDataManager::setOpenDatas(const ServerObject& reply) {
    // The reply's list replaces the old one as a whole: what it doesn't name is no longer open.
    m_openEvents.clear();
    m_openBosses.clear();
    for (const yajl_val entry : reply.items("current_user_event_opens")) {
        const ServerObject opened(entry);
        const int64_t finishTime = opened.time("end_at");
        // An entry may name an event or a boss; -1 marks the id that it doesn't have.
        if (const int64_t eventId = opened.integer("event_id", -1); eventId != -1) {
            m_openEvents[eventId] = finishTime;
        }
        if (const int64_t bossId = opened.integer("colosseum_group_boss_id", -1); bossId != -1) {
            m_openBosses[bossId] = finishTime;
        }
    }
}

// Works on a copy, so entries that have ended stay in the member until the next reply. The finish
// time itself no longer counts: what ends at second 100 is gone when the clock shows 100.
EventOpenDataManager::FinishTimes EventOpenDataManager::running(const FinishTimes& opened) {
    FinishTimes running = opened;
    std::erase_if(running,
                  [now = getCurrentSecond()](const auto& one) { return one.second <= now; });
    return running;
}

QuestReleases EventOpenDataManager::getReleasedQuests() const {
    return getQuestsOf(running(m_openEvents));
}

std::vector<ColosseumGroup> EventOpenDataManager::getOpenColosseumGroups() const {
    const FinishTimes bosses = running(m_openBosses);
    return bosses.empty() ? std::vector<ColosseumGroup>()
                          : MstColosseumGroupModel::getBossGroups(bosses);
}

// ---- what he can open ----

bool EventOpenDataManager::isEventBeingHeld(int eventId) {
    // Three things must hold: the event is unlocked for the player, its limit isn't reached yet
    // and one of its schedules is running.
    EventLimits limits;
    return limits.isUnlocked(eventId) && !limits.isReached(eventId) &&
           !getRunningSchedules({eventId}).empty();
}

void EventOpenDataManager::clearEventOpenList() {
    // Stopped first, because loadMore adds to the list and moves the row marks that are reset
    // next. With both marks at 0 the next loading begins at the first row again.
    m_loading.stop();
    m_candidates.clear();
    m_lastEventRow = m_lastBossRow = 0;
}

bool EventOpenDataManager::loadMore() {
    // One call reads one batch with rows in it. Bosses have their turn only when no event row is
    // left: 45 events take batches of 20, 20 and 5, and the fourth call finds none and goes on to
    // the bosses at once. False means that both tables are done.
    return addSome<MstEventModel>(MstEventModel::EventOpenEnabled == true, MstEventModel::Id,
                                  m_lastEventRow, m_candidates) ||
           addSome<Bosses>(Bosses::EventOpenEnabled == true, Bosses::Id, m_lastBossRow,
                           m_candidates);
}

size_t EventOpenDataManager::filterAndSort(std::vector<EventOpenInfo>& candidates,
                                           const SortFilterCondition& condition) {
    const CharacterFilter filter(condition);
    // Moves the candidates that fit to the front and returns the range of the others behind them.
    // Each candidate must have a character here, which addSome sees to for the manager's own list.
    const auto others = std::ranges::stable_partition(
        candidates, [&filter, now = getCurrentSecond()](const EventOpenInfo& candidate) {
            return candidate.openStart <= now && filter.matches(*candidate.character);
        });
    // Sorts the front part only, by type and then by the character's attribute; equal ones keep
    // their order. The others stay behind it unsorted.
    std::ranges::stable_sort(candidates.begin(), others.begin(), {}, [](const auto& candidate) {
        return std::pair(candidate.type, candidate.character->attribute);
    });
    // With 10 candidates of which 4 don't fit, this is 6, and the first 6 are the ones to offer.
    return candidates.size() - others.size();
}

std::vector<QuestInfo> EventOpenDataManager::loadQuests(const EventOpenInfo& candidate) {
    std::vector<QuestInfo> quests;
    if (!candidate.isColosseumType()) {
        quests = QuestDataManager::getEventQuests(static_cast<int>(candidate.targetId));
    } else {
        // The ids come grouped by boss, though only one boss is asked for, so the inner loop
        // gathers the quests of this one.
        for (const auto& [bossId, questIds] :
             MstQuestModel::getBossQuestIds({candidate.targetId})) {
            for (const int64_t questId : questIds) {
                quests.push_back(QuestDataManager::getQuestInfo(candidate.areaId, questId));
            }
        }
    }
    // The quest id decides between quests with the same sort number, so the order doesn't depend
    // on how they were read.
    std::ranges::stable_sort(
        quests, {}, [](const QuestInfo& quest) { return std::pair(quest.sortNo, quest.questId); });
    return quests;
}

// ---- points ----

int EventOpenDataManager::getOpenReprintPoint(EVENT_OPEN_TYPE type) {
    return MstEventOpenModel::getRequiredPoint(getCategoryString(type));
}

void EventOpenDataManager::setPoints(yajl_val reply) {
    const ServerObject points(reply);
    m_point = static_cast<int>(points.integer("current_event_open_point"));
    m_maxPoint = static_cast<int>(points.integer("max_event_open_point"));
}

void EventOpenDataManager::setItems(yajl_val reply) {
    m_recoverItems =
        static_cast<int>(ServerObject(reply).integer("user_event_open_recover_item_num"));
}

void EventOpenDataManager::syncReprintPointInfo(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this](yajl_val reply) {
        setPoints(reply);
        setItems(reply);
    };
    callServer(agent, {.path = "/event_opens/user_info"}, read, std::move(done));
}

// It has no transaction: a second try would be paid a second time.
static ServerCall spendingCall(std::string path, std::string body) {
    return {.path = std::move(path), .body = std::move(body), .isOnce = true};
}

void EventOpenDataManager::reprintPointRecovery(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this](yajl_val reply) {
        setPoints(reply);
        setItems(reply);
    };
    callServer(agent, spendingCall("/event_opens/point_recover_execute", ""), read,
               std::move(done));
}

void EventOpenDataManager::reprintEventOpen(const EventOpenInfo& candidate, RZHttpAgent& agent,
                                            AsyncCallback done) {
    // Points, openings and gifts are taken from the same reply, so the new state is there without
    // another sync.
    const auto read = [this](const JsonTree& reply) {
        setPoints(reply);
        setOpenDatas(ServerObject(reply));
        m_bonuses = takeGifts(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    const std::string id = std::to_string(candidate.targetId);
    const bool isBoss = candidate.isColosseumType();
    // Both ids are sent, and the one that doesn't apply is null: event 12 gives "event_id" 12 and
    // a null "colosseum_group_boss_id", boss 12 the other way round.
    const std::string body =
        jsonObject({JsonMember::json("event_id", isBoss ? "null" : id),
                    JsonMember::json("colosseum_group_boss_id", isBoss ? id : "null")});
    // The path names the price, found by the candidate's category; the event or boss itself is
    // named in the body.
    const int64_t price = MstEventOpenModel::getEventOpenId(getCategoryString(candidate.type));
    callServerForGifts(agent, spendingCall(formatText("/event_opens/%lld/execute", price), body),
                       read, std::move(done));
}
