/*
 * Writes log entries as text and reads the partner's back. Since received text may hold anything,
 * readEntry() works in two stages: makesSense() refuses an entry whose kind, teams or file name
 * can't be used, then tidy() mends the rest by clearing, cutting or removing single values. Both
 * forms fill the same LogEntry and differ only in the fields packed and their order. BarrierRecord
 * carries a barrier's values to and from that form.
 */
#include "battle/partner/LogEntry.h"

#include <algorithm>

#include "battle/actors/BattleSave.h"
#include "battle/data/Contains.h"
#include "battle/data/Packing.h"
#include "db/models/RZAppConfig.h"
#include "framework/core/FileName.h"
#include "framework/json/JsonText.h"

namespace Quest {
namespace {

// The same fields in the order of the short form.
struct ShortEntry : LogEntry {
    // Hides LogEntry::fields, so that packing a ShortEntry takes the short order. The struct must
    // not get data of its own: it is lost when a ShortEntry is turned back into a LogEntry.
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        LogEntry::shortFields(self, field);
    }
};

bool isPlace(int place) {
    return place >= 0 && place < Party::PLACES;
}

bool isKnown(LogKind kind) {
    constexpr int kUnused = 33;
    return kind > LogKind::None && kind <= LogKind::FellowEffect && kind != LogKind::TiredList &&
           static_cast<int>(kind) != kUnused;
}

bool isTeam(Team team) {
    return team == Team::None || team == Team::Allies || team == Team::Enemies;
}

// Lists that belong together are as long as the shortest; what is empty has no part in it.
template <class... Lists>
void cutAlike(Lists&... lists) {
    // Lengths 3, 2 and 0 become 2, 2 and 0. When all are empty, length stays SIZE_MAX and the
    // second min leaves each at 0.
    size_t length = SIZE_MAX;
    ((length = lists.empty() ? length : std::min(length, lists.size())), ...);
    (lists.resize(std::min(length, lists.size())), ...);
}

template <class Value>
void dropStrangePlaces(std::map<int, Value>& values) {
    std::erase_if(values, [](const auto& value) { return !isPlace(value.first); });
}

bool makesSense(const LogEntry& entry) {
    // The text of a ChangeSkill is a packed character; all others are names of files.
    const bool isFile = entry.kind != LogKind::ChangeSkill && !entry.text.empty();
    return isKnown(entry.kind) && isTeam(entry.team) && isTeam(entry.source) &&
           (!isFile || isSafeFileName(entry.text));
}

void tidy(LogEntry& entry) {
    // A strange place becomes -1 and isn't removed, since the lists are matched by index and would
    // shift against each other.
    const auto nobody = [](int& place) { place = isPlace(place) ? place : -1; };
    nobody(entry.actor);
    std::ranges::for_each(entry.attackers, nobody);
    std::ranges::for_each(entry.targets, nobody);
    // An enemy attack has one target for each attacker, so those two are cut together. In other
    // kinds the attackers are left out: one attacker with three targets would otherwise lose two
    // of the hits.
    if (entry.kind == LogKind::EnemyAttack) {
        cutAlike(entry.attackers, entry.targets, entry.amounts, entry.guts);
    } else {
        cutAlike(entry.targets, entry.amounts, entry.guts, entry.timings, entry.lastTaps,
                 entry.limitedDamageCounts, entry.breakingForm, entry.specialPerfects,
                 entry.overLimitDamages);
    }
    dropStrangePlaces(entry.barriers);
    dropStrangePlaces(entry.currentCounts);
    // State numbers run from 1 to STATE_COUNT - 1; 0 is refused as well.
    const auto isStrange = [](const auto& state) {
        return state.first <= 0 || state.first >= static_cast<int>(STATE_COUNT);
    };
    std::erase_if(entry.states, isStrange);
    std::erase_if(entry.iconTurns, isStrange);
    std::erase_if(entry.stateIds,
                  [](int id) { return id <= 0 || id >= static_cast<int>(STATE_COUNT); });
    for (auto& [state, turns] : entry.iconTurns) {
        dropStrangePlaces(turns);
    }
    for (auto& [kind, results] : entry.hitResults) {
        dropStrangePlaces(results);
    }
    // Comes after the strange states are gone, so completeState() meets only those with a number
    // in range.
    for (auto& [id, state] : entry.states) {
        completeState(state);
    }
}

template <class Form>
std::optional<LogEntry> readEntry(const std::string& text) {
    std::optional<Form> entry = unpack<Form>(text);
    if (!entry || !makesSense(*entry)) {
        return std::nullopt;
    }
    tidy(*entry);
    // Moves out just the LogEntry part, whichever form was read.
    return std::move(*entry);
}

}  // namespace

bool isSwitchedOff(LogKind kind) {
    const auto& kinds = RZAppConfig::getInstance().disableMultiLogTypeList;
    return contains(kinds, kind);
}

// The blows stay empty; whoever records the hits adds them.
BarrierRecord::BarrierRecord(const Barrier& barrier)
    : turns(barrier.turns),
      count(barrier.count),
      startCount(barrier.startCount),
      kind(barrier.kind),
      tapTiming(barrier.tapTiming),
      slots(rizud::alt_json::writeIds(barrier.slots)) {}

// Overwrites only these six values. The blows aren't carried over, and whatever else the barrier
// holds stays as it was.
void BarrierRecord::copyTo(Barrier& barrier) const {
    barrier.turns = turns;
    barrier.count = count;
    barrier.startCount = startCount;
    barrier.kind = kind;
    barrier.tapTiming = tapTiming;
    const std::vector<int64_t> ids = rizud::alt_json::readIds(slots);
    barrier.slots.assign(ids.begin(), ids.end());
}

// A place that isn't listed counts as having its attribute.
bool LogEntry::hasNoAttribute(int place) const {
    const auto found = withoutAttribute.find(place);
    return found != withoutAttribute.end() && found->second;
}

// Takes a copy, so that marking it as short doesn't change the caller's entry. The mark is the
// first field in both forms.
std::string packEntry(LogEntry entry) {
    if (entry.kind == LogKind::HitEffect) {
        return pack(entry);
    }
    entry.isShort = 1;
    return pack(ShortEntry{std::move(entry)});
}

// The text doesn't choose the form: the caller must know which one was sent, as the fields are in
// a different order.
std::optional<LogEntry> readWholeEntry(const std::string& text) {
    return readEntry<LogEntry>(text);
}

std::optional<LogEntry> readShortEntry(const std::string& text) {
    return readEntry<ShortEntry>(text);
}

}  // namespace Quest
