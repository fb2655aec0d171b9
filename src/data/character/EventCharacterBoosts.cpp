/*
 * Tells which characters running events make stronger, and by how much. The master rows are parsed
 * once into a table by kind of event; a lookup takes the rows of one kind that name the character
 * and keeps the first whose event runs now. Board games and trails are matched by event id, the
 * other kinds by the times in the row. An open BoardGameNews registers itself in a global pointer
 * and so narrows what runningEvent reports to its own event. Arena costs go a separate way,
 * through their own table and the current season.
 */
#include "data/character/EventCharacterBoosts.h"

#include <algorithm>
#include <map>
#include <vector>

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/trail/TrailRun.h"
#include "data/trail/TrailTop.h"
#include "data/user/Login.h"
#include "db/master/MstZurovezEraroCharacterCost.h"
#include "db/models/MasterCache.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "db/models/master/event/MstEventCharacterBoostModel.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using EventCharacterBoosts::Boost;
using EventCharacterBoosts::Event;

namespace {

// Adds what is needed to tell whether the boost holds now. Callers get to see the Boost part.
struct EventBoost : Boost {
    int64_t eventId = 0;
    int64_t startAt = 0;
    int64_t endAt = 0;
};

// The number is converted from its JSON text, so whole numbers and fractions both work. A missing
// member, or one of another type such as a quoted number, gives the fallback.
double number(const ServerObject& object, const char* name, double fallback) {
    const yajl_val value = object.member(name);
    return YAJL_IS_NUMBER(value) ? std::strtod(YAJL_GET_NUMBER(value), nullptr) : fallback;
}

std::vector<int64_t> readCharacters(const std::string& json) {
    const JsonTree tree(json);
    return rizud::alt_json::readIds(ServerObject(tree).member("character_ids"));
}

bool contains(const std::vector<int64_t>& ids, int characterId) {
    return std::ranges::find(ids, characterId) != ids.end();
}

EventBoost parse(const MstEventCharacterBoostModel& row) {
    EventBoost boost;
    boost.eventId = row.eventableId;
    boost.startAt = row.startAt->timeStamp();
    boost.endAt = row.endAt->timeStamp();
    boost.description = row.description;
    boost.characterIds = readCharacters(row.charactersJson);
    boost.libraryCharacterIds = readCharacters(row.libraryCharactersJson);
    const JsonTree eventTree(row.eventEffectsJson);
    const ServerObject event(eventTree);
    // A missing factor becomes 1, which changes nothing when it is multiplied.
    boost.coefficient = number(event, "coefficient", 1);
    boost.ticketCoefficient = number(event, "vincla_super_boss_ticket_coefficient", 1);
    const JsonTree questTree(row.questEffectsJson);
    const ServerObject quest(questTree);
    const ServerObject drop = quest.object("bonus_drop");
    // How much each find adds times how many there are: 0.5 with a count of 2 gives 1. If either
    // is missing the product is 0, so there is no bonus.
    boost.dropRate = number(drop, "coefficient", 0) * number(drop, "count", 0);
    boost.hasTrailEffects = !quest.items("trail_grid_bonus_effects").empty();
    return boost;
}

// Lists ask for each character, so the rows are read and parsed once.
class BoostTable final : MasterCache {
public:
    const std::vector<EventBoost>& of(Event event) {
        // The flag, not the size of the map, tells whether the rows were read, so a table without
        // rows isn't read again for each question.
        if (!m_isRead) {
            m_isRead = true;
            static const std::map<std::string, Event> kEvents{{"MapGameEvent", Event::MapGame},
                                                              {"ScoreEvent", Event::Score},
                                                              {"VinclaBattleEvent", Event::Raid},
                                                              {"TrailEvent", Event::Trail}};
            for (const auto& row : findRows<MstEventCharacterBoostModel>().all()) {
                // Rows for other kinds of events are passed over.
                if (const auto kind = kEvents.find(row.eventableType); kind != kEvents.end()) {
                    m_boosts[kind->second].push_back(parse(row));
                }
            }
        }
        // A kind without rows gets an empty list here, so there is always something to refer to.
        return m_boosts[event];
    }

private:
    // The pointers that find returns lead into these lists and are invalid from here on.
    void empty() override {
        m_isRead = false;
        m_boosts.clear();
    }

    bool m_isRead = false;
    std::map<Event, std::vector<EventBoost>> m_boosts;
};

BoostTable& table() {
    static BoostTable table;
    return table;
}

// The object isn't owned; it enters and removes itself. Null while no news are open.
const EventCharacterBoosts::BoardGameNews* g_news = nullptr;

// 0 for none, -1 for events whose boosts have times of their own.
int64_t runningEvent(Event event) {
    // The other kinds get 0 here and not -1, so even score and raid boosts whose times would fit
    // are turned down.
    if (g_news) {
        return event == Event::MapGame ? g_news->eventId : 0;
    }
    if (event == Event::Trail) {
        return TrailTop::getInstance().getEventId();
    }
    if (event == Event::MapGame) {
        const auto& events = MapGameEventDataManager::getInstance();
        return events.isEventActive() ? serverIdOf(events.displayableEvents.current()) : 0;
    }
    return -1;
}

const masterdb10::MstZurovezEraroCharacterCost* findArenaCost(int characterId) {
    using Cost = masterdb10::MstZurovezEraroCharacterCost;
    // A trail has rules of its own.
    if (g_news || TrailRun::getInstance().isUnderWay()) {
        return nullptr;
    }
    static MasterTable<Cost, &Cost::characterId> table;
    const auto costs = table.of(characterId);
    if (costs.empty()) {
        return nullptr;
    }
    // The arena goes by the server's time, while boosts with times of their own go by Clock.
    const int64_t now = Login::getServerTime();
    const int64_t season = MstZurovezEraroModel::findCurrentId(now);
    if (MstZurovezEraroStageModel::confirmDataNonHoldingPeriodBetweenSeasons(season, now)) {
        return nullptr;
    }
    // Without a season nothing may match, not even a row whose season is 0 too. The first row of
    // the season decides: if it starts later, the answer is null.
    const auto cost = std::ranges::find_if(
        costs, [season](const Cost& row) { return season > 0 && row.zurovezEraroId == season; });
    return cost == costs.end() || (*cost).startAt > now ? nullptr : &*cost;
}

constexpr Event kQuestEvents[] = {Event::MapGame, Event::Score, Event::Raid};

// The first boost of a running event that holds for somebody.
template <class Holds>
const Boost* findRunning(Event event, const Holds& holds) {
    // The first search ignores whether the event runs. A character that no row names is done here,
    // before any manager or the clock is asked.
    const auto& boosts = table().of(event);
    auto boost = std::ranges::find_if(boosts, holds);
    if (boost == boosts.end()) {
        return nullptr;
    }
    const int64_t running = runningEvent(event);
    const int64_t now = Clock::wallSeconds();
    // Goes on from the first hit, since the rows before it are known not to fit. Both ends are
    // exclusive: a boost from 100 to 200 holds from 101 to 199. With 0 for the running event
    // nothing matches, not even a row with id 0.
    boost = std::find_if(boost, boosts.end(), [&](const EventBoost& candidate) {
        return holds(candidate) && (running < 0 ? candidate.startAt < now && now < candidate.endAt
                                                : running > 0 && candidate.eventId == running);
    });
    return boost == boosts.end() ? nullptr : &*boost;
}

}  // namespace

EventCharacterBoosts::BoardGameNews::BoardGameNews()
    : eventId(MapGameEventDataManager::getInstance().getDeckEventId()) {
    g_news = this;
}

EventCharacterBoosts::BoardGameNews::~BoardGameNews() {
    // If a newer object has taken over the pointer, the end of this one must not switch it off.
    if (g_news == this) {
        g_news = nullptr;
    }
}

// Library characters count on trails alone; for the other kinds their list is ignored.
const Boost* EventCharacterBoosts::find(Event event, int characterId) {
    return findRunning(event, [=](const EventBoost& boost) {
        return contains(boost.characterIds, characterId) ||
               (event == Event::Trail && contains(boost.libraryCharacterIds, characterId));
    });
}

double EventCharacterBoosts::getCoefficient(Event event, int characterId) {
    const Boost* boost = find(event, characterId);
    return boost ? boost->coefficient : 1;
}

double EventCharacterBoosts::getCoefficient(int characterId) {
    for (const Event event : kQuestEvents) {
        if (const Boost* boost = find(event, characterId)) {
            return boost->coefficient;
        }
    }
    return 1;
}

bool EventCharacterBoosts::isBoosted(int characterId) {
    return std::ranges::any_of(kQuestEvents,
                               [=](Event event) { return find(event, characterId) != nullptr; });
}

// On a trail there is no falling back: a character that the trail doesn't boost gets null, even if
// a quest event boosts him.
const Boost* EventCharacterBoosts::findTold(int characterId) {
    if (TrailRun::getInstance().isUnderWay()) {
        return find(Event::Trail, characterId);
    }
    for (const Event event : kQuestEvents) {
        if (const Boost* boost = find(event, characterId)) {
            return boost;
        }
    }
    return nullptr;
}

int EventCharacterBoosts::getArenaCost(int characterId) {
    const auto* cost = findArenaCost(characterId);
    return cost ? cost->cost.value() : -1;
}

// Uses the same search as getArenaCost, so it is true just when a cost row was found there.
bool EventCharacterBoosts::isBoostedInArena(int characterId) {
    return findArenaCost(characterId);
}

std::vector<Boost> EventCharacterBoosts::getTrailBoosts() {
    const int64_t running = runningEvent(Event::Trail);
    std::vector<Boost> boosts;
    for (const EventBoost& boost : table().of(Event::Trail)) {
        if (running > 0 && boost.eventId == running) {
            // Copies the Boost part without id and times. The copies stay valid when the table is
            // emptied.
            boosts.push_back(boost);
        }
    }
    return boosts;
}

// Compares the times itself instead of asking runningEvent, so open board game news don't empty
// this list.
std::vector<Boost> EventCharacterBoosts::getRaidBoosts() {
    const int64_t now = Clock::wallSeconds();
    std::vector<Boost> boosts;
    for (const EventBoost& boost : table().of(Event::Raid)) {
        if (boost.startAt < now && now < boost.endAt) {
            boosts.push_back(boost);
        }
    }
    return boosts;
}

bool EventCharacterBoosts::isBoostedOnTrails(int characterId) {
    return find(Event::Trail, characterId) != nullptr;
}

double EventCharacterBoosts::getTrailDropRate(int characterId) {
    // Doesn't use find, which would accept library characters too. A row that has the character
    // only in that list is skipped, and a later row may still give the rate.
    const Boost* const boost = findRunning(Event::Trail, [characterId](const EventBoost& each) {
        return contains(each.characterIds, characterId);
    });
    return boost ? boost->dropRate : 0;
}
