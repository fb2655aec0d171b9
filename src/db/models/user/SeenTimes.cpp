/*
 * Decides whether a list has something newer than the player last saw, by comparing a given time
 * with the one stored under the list's key. A SeenTime answers the question and its SeenUpdate
 * writes the new time under the same key. Groups get keys of their own, built from the group
 * number, and the grade errands compare progress instead of time.
 */
#include "db/models/user/SeenTimes.h"

#include "framework/core/Clock.h"

static constexpr StoredValue<int> kGradeProgress("rookie_errand_progress_key", -1);

static std::string panelKey(int group) {
    return "last_panel_errand_start_time_key_" + std::to_string(group);
}

static std::string specialKey(int group) {
    return "last_special_errand_group_start_time_key_" + std::to_string(group);
}

bool SeenTime::operator()(int64_t time) const {
    std::map<std::string, std::string> values{{key, {}}};
    // With an unreadable store nothing is marked as new.
    if (!readStore(Store::Alternate, values)) {
        return false;
    }
    if (!values[key].empty()) {
        return fromStored<int64_t>(values[key]) < time;
    }
    // The first sight stores the time, so only a later one counts as a change.
    if (unseen == Unchanged) {
        SeenUpdate{*this}(time);
        return false;
    }
    return unseen == Changed || time != -1;
}

void SeenUpdate::operator()(int64_t time) const {
    StoredValue<int64_t>(seen.key).set(time);
}

bool SeenTimes::wasChangedPanelErrand(int group, int64_t time) {
    // The text made by panelKey lives until the end of this statement, long enough for the call
    // that uses its pointer.
    return SeenTime{panelKey(group).c_str(), SeenTime::ChangedIfAny}(time);
}

void SeenTimes::updatePanelErrandStartTime(int group, int64_t time) {
    SeenUpdate{{panelKey(group).c_str()}}(time);
}

bool SeenTimes::wasChangedSpecialErrandGroup(int group, int64_t time) {
    return SeenTime{specialKey(group).c_str(), SeenTime::ChangedIfAny}(time);
}

void SeenTimes::updateSpecialErrandGroupStartTime(int group, int64_t time) {
    SeenUpdate{{specialKey(group).c_str()}}(time);
}

bool SeenTimes::wasChangedGradeErrandProgress(int progress) {
    return progress > kGradeProgress();
}

void SeenTimes::updateGradeErrandProgress(int progress) {
    // Storing -1 would make progress already seen look new again.
    if (progress != -1) {
        kGradeProgress.set(progress);
    }
}

void SeenTimes::updateEnterColosseumTime() {
    getLastEnterColosseumTime.set(Clock::wallSeconds());
}
