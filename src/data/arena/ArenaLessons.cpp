/*
 * Follows the player's steps through two courses of lessons, with the server deciding what comes
 * next. Every reply, whether to fetch() or to finishStep(), goes through take(), which sets both
 * courses anew and stores a lasting mark once nothing is left. arrive() does nothing but report
 * success when that mark is set; otherwise it fetches first and then reports at most one step as
 * done.
 */
#include "data/arena/ArenaLessons.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "db/models/StoredValue.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

namespace {

using Step = ArenaLessons::Step;

constexpr StoredValue<bool> kAllDone("pirates_tutorial_finished");

// From "Done" on.
constexpr const char* kNames[]{"0-1", "0", "1", "2", "3-1", "3-2", "4", "5", "6", "7", "8"};
// Shifts a step to its index in kNames: Done is -1 and has index 0, ThreeFirst is 3 and has index
// 4, "3-1". The order of the names must therefore follow the enum.
constexpr int kFirst = static_cast<int>(Step::Done);

std::string nameOf(Step step) {
    // Unknown and None lie before Done and would give a negative index; they get the name at index
    // 0 instead.
    return kNames[std::max(static_cast<int>(step) - kFirst, 0)];
}

Step readStep(const ServerObject& reply, const char* name) {
    if (reply.isNull(name)) {
        return Step::None;
    }
    const std::string text = reply.text(name);
    for (int i = 0; i < std::ssize(kNames); ++i) {
        if (text == kNames[i]) {
            return static_cast<Step>(i + kFirst);
        }
    }
    // A name that isn't in the table is kept apart from None, so that it can't count as a finished
    // course in take().
    return Step::Unknown;
}

}  // namespace

ArenaLessons& ArenaLessons::getInstance() {
    static ArenaLessons instance;
    return instance;
}

void ArenaLessons::fetch(RZHttpAgent& agent, AsyncCallback done) {
    callServer(
        agent, {.path = "/pirates_tutorial"}, [this](const JsonTree& reply) { take(reply); },
        std::move(done));
}

void ArenaLessons::arrive(RZHttpAgent& agent, AsyncCallback done) {
    if (areAllDone()) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    fetch(agent, [this, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        // The arena's course goes first. The island's step is reported only if the arena has none
        // of these, and waits for a later arrival otherwise.
        const bool isPastIsland =
            m_arena == Step::Two || m_arena == Step::ThreeFirst || m_arena == Step::ThreeSecond;
        if (result == ASYNC_RESULT_SUCCESS && isPastIsland) {
            finishStep(Course::Arena, same, done);
        } else if (result == ASYNC_RESULT_SUCCESS && m_island == Step::ThreeSecond) {
            finishStep(Course::Island, same, done);
        } else {
            done(same, result);
        }
    });
}

// The name sent is that of the step known now. It changes only when a reply is taken, so a second
// call before that would report the same step again.
void ArenaLessons::finishStep(Course course, RZHttpAgent& agent, AsyncCallback done) {
    callServer(
        agent,
        {.path = "/pirates_tutorial/update",
         .body = rizud::alt_json::jsonObject({{"progress", nameOf(get(course))}}),
         .judge = judgeNews},
        [this](const JsonTree& reply) { take(reply); }, std::move(done));
}

void ArenaLessons::take(const JsonTree& reply) {
    const ServerObject root(reply);
    m_arena = readStep(root, "progress");
    m_island = readStep(root, "facility_progress");
    // The island's course has to be None, while the arena's may also be Done. The mark is only
    // ever set here, not taken back by a later reply.
    if (m_island == Step::None && (m_arena == Step::None || m_arena == Step::Done)) {
        kAllDone.set(true);
    }
}

bool ArenaLessons::waitsOnIsland() const {
    return m_island == Step::Two || m_island == Step::ThreeFirst || m_island == Step::ThreeSecond;
}

bool ArenaLessons::areAllDone() {
    return kAllDone();
}
