/*
 * Holds the change of the arena season that the server last reported, and remembers on the device
 * which change the player was already told. Both sync() and confirm() send a request whose reply
 * goes through take(), which replaces the kept change as a whole, and get() gives a reference to
 * that same object. The stored key is separate from the kept change, so a change that the server
 * sends again can be recognised after a restart.
 */
#include "data/arena/ArenaChange.h"

#include <utility>

#include "db/models/AccountCache.h"
#include "db/models/StoredValue.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

namespace {

class KeptChange final : AccountCache {
public:
    ArenaChange change;

private:
    void empty() override { change = {}; }
};

KeptChange& kept() {
    static KeptChange kept;
    return kept;
}

constexpr StoredValue<std::string> kTold("arena_told_change");

// A number outside 0 to 4 becomes None, so a status that the enum lacks, such as 5, counts as no
// change instead of being cast to a value without a name.
ArenaChange::Status readStatus(int64_t number) {
    constexpr auto kLast = static_cast<int64_t>(ArenaChange::Status::PhaseStart);
    return number >= 0 && number <= kLast ? static_cast<ArenaChange::Status>(number)
                                          : ArenaChange::Status::None;
}

void take(const JsonTree& reply) {
    const ServerObject root(reply);
    const auto number = [&root](const char* name, int64_t fallback = 0) {
        return static_cast<int>(root.integer(name, fallback));
    };
    kept().change = {
        .status = readStatus(root.integer("effect_status")),
        .currentStageId = number("current_zurovez_eraro_stage_id"),
        .lastStageId = number("last_zurovez_eraro_stage_id"),
        .ranking = number("ranking", -1),
        .rewardIds =
            rizud::alt_json::readIds(root.member("zurovez_eraro_stage_ranking_reward_ids")),
        .isInFinal = root.flag("final_entry_rights"),
        .gradeId = number("pirates_grade_id"),
        .highestGradeBefore = number("pre_highest_pirates_grade_id"),
        .isNewHighestGrade = root.flag("surpass_highest_pirates_grade"),
    };
}

}  // namespace

// PhaseEnd with last stage 7 and current stage 8 gives "2/7/8". Ranking and rewards are left out,
// so a difference in those alone doesn't make it another change.
std::string ArenaChange::getKey() const {
    return formatText("%d/%d/%d", static_cast<int>(status), lastStageId, currentStageId);
}

bool ArenaChange::wasTold() const {
    return kTold() == getKey();
}

void ArenaChange::noteTold() const {
    kTold.set(getKey());
}

const ArenaChange& ArenaChange::get() {
    return kept().change;
}

void ArenaChange::sync(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // Beside a start the arena can be left.
    const auto handling = batchTag == 0 ? HTTPERROR_HANDLING_SELECT : HTTPERROR_HANDLING_RETRY;
    callServer(agent,
               {.path = "/zurovez_eraro_stages/changing_effect",
                .batchTag = batchTag,
                .errorHandling = handling,
                .communicationHandling = handling},
               take, std::move(done));
}

void ArenaChange::confirm(RZHttpAgent& agent, AsyncCallback done) {
    // Reads the kept status at the moment of the call, so confirm() has to run before another
    // reply replaces the change that was shown.
    const std::string body =
        rizud::alt_json::jsonObject({{"effect_status", static_cast<int>(get().status)}});
    callServer(agent,
               {.path = "/zurovez_eraro_stages/update_changing_effect",
                .body = body,
                .errorHandling = HTTPERROR_HANDLING_SELECT,
                .communicationHandling = HTTPERROR_HANDLING_SELECT},
               take, std::move(done));
}
