/*
 * Lists the events that can be opened with jewels and carries out the purchase in two calls to the
 * server. releaseJewelOffer first asks for a confirmation, which yields a transaction id, and pay
 * then sends that id to be executed. The id stays in payments() until the outcome is clear, so a
 * try after a lost answer skips the confirmation and sends the same id again. Where a refusal may
 * hide an earlier success, askWhetherPaid compares the release counts before and after a sync.
 */
#include "data/quest/JewelOffers.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "data/quest/RunningEvents.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserDataSync.h"
#include "db/models/AccountCache.h"
#include "db/models/StoredValue.h"
#include "db/models/master/shop/MstJewelEventModel.h"
#include "db/models/user/UserJewelEventModel.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "net/http/ServerCall.h"

using rizud::alt_json::jsonObject;
using Event = MstJewelEventModel;
using Release = UserJewelEventModel;
using OfferSchedule = MstJewelEventScheduleModel;
using Done = std::function<void(RZHttpAgent&, JewelRelease)>;

namespace {

// By event and schedule: what the server has confirmed, but not yet said to be paid.
class Payments final : private AccountCache {
public:
    std::map<std::pair<int64_t, int64_t>, int64_t> transactions;

private:
    void empty() override { transactions.clear(); }
};

Payments& payments() {
    static auto& all = *new Payments();
    return all;
}

// Both ids are needed: getJewelOffers pairs a schedule with all events of its group, and several
// schedules may share a group.
std::pair<int64_t, int64_t> keyOf(const JewelOffer& offer) {
    return {offer.jewelEventId, offer.scheduleId};
}

// As a date.
constexpr StoredValue<std::string> kSeenAt{"jewel_event_schedule_display_time_key", "", Store::Main,
                                           Write::Later};

// Each cycle of a schedule has a number, from 1, and releases of its own.
int countReleases(const Event& event, const OfferSchedule& schedule, int64_t now) {
    litesql::Expr isOwn = Release::JewelEventId == event.uniqueId.value() &&
                          Release::JewelEventScheduleId == schedule.uniqueId.value();
    if (schedule.interval > 0) {
        const int64_t elapsed = now - schedule.startAt->timeStamp();
        // Rounds up, so with an interval of 100, 250 seconds after the start give (250 + 99) / 100
        // = 3, the third cycle. Releases of earlier cycles then don't count, and the limit applies
        // anew.
        isOwn =
            isOwn && Release::ScheduleLoop == (elapsed + schedule.interval - 1) / schedule.interval;
    }
    return findRows<Release>(isOwn).first(&Release::releaseCount, 0);
}

// An unknown entry is inserted only if it carries an id; a known one keeps the values that the
// reply leaves out.
void saveRelease(yajl_val entry) {
    const ServerObject json(entry);
    auto known = findRows<Release>(Release::UniqueId == json.id("id")).first();
    if (!known) {
        if (json.has("id")) {
            Release::insertFromJson(entry);
        }
        return;
    }
    known->releaseCount = json.integer("released_count", known->releaseCount);
    if (json.has("started_at")) {
        known->startAt = json.time("started_at");
    }
    known->update();
}

// Sums over all cycles, unlike countReleases, so that a release is noticed whichever cycle it is
// booked in.
int countAllReleases(const JewelOffer& offer) {
    const auto counts = findRows<Release>(Release::JewelEventId == offer.jewelEventId &&
                                          Release::JewelEventScheduleId == offer.scheduleId)
                            .all(&Release::releaseCount);
    return std::accumulate(counts.begin(), counts.end(), 0);
}

// After the server has refused a transaction, which may only mean that it was paid already.
void askWhetherPaid(RZHttpAgent& agent, const JewelOffer& offer, const Done& done) {
    // The old count is taken while the lambda is built, and so before the sync changes the rows.
    // Counted inside it, both numbers would be the same and a paid release would look failed.
    const auto end = [offer, done, before = countAllReleases(offer)](RZHttpAgent& same,
                                                                     ASYNC_RESULT result) {
        // After a successful sync the question is settled either way and the id is dropped. If the
        // sync fails, the id stays and the next try sends it again.
        if (result == ASYNC_RESULT_SUCCESS) {
            payments().transactions.erase(keyOf(offer));
        }
        if (result != ASYNC_RESULT_SUCCESS || countAllReleases(offer) <= before) {
            done(same, JewelRelease::Failed);
            return;
        }
        // The release is certain by now, so Done is reported whatever comes of renewing the user
        // data.
        UserDataManager::renewUserData(same, [done](RZHttpAgent& last, ASYNC_RESULT) {
            done(last, JewelRelease::Done);
        });
    };
    UserDataSync::syncUserJewelEvent(agent, end);
}

void pay(RZHttpAgent& agent, const JewelOffer& offer, int64_t transactionId, const Done& done) {
    // Must be read before the next line stores the id, after which isBeingPaid would say yes to a
    // first try as well.
    const bool isRepeated = isBeingPaid(offer);
    payments().transactions[keyOf(offer)] = transactionId;
    // Shared by judge, which sets it, and the last callback, which reads it; a plain bool would be
    // copied into each lambda.
    const auto mayBePaid = std::make_shared<bool>(false);
    const ServerCall call{
        .path = "/jewel_events/" + std::to_string(offer.jewelEventId) + "/execute",
        .body = jsonObject(
            {{"jewel_event_schedule_id", offer.scheduleId}, {"transaction_id", transactionId}}),
        .judge = [offer, isRepeated, mayBePaid](const RZHttpError& error) {
            // A refusal with one of these codes is final only on a first try for which isRefusal()
            // holds. On a repeated try the earlier request may have gone through, so the id is
            // kept for askWhetherPaid. Errors with other codes leave the id in place too, but end
            // as Failed without asking.
            constexpr int kRefusals[] = {HTTP_STATUS_WRONG, HTTP_STATUS_REFUSED, HTTP_STATUS_GONE};
            if (std::ranges::count(kRefusals, error.getStatusCode())) {
                *mayBePaid = isRepeated || !error.isRefusal();
                if (!*mayBePaid) {
                    payments().transactions.erase(keyOf(offer));
                }
            }
            return ASYNC_RESULT_FAILURE;
        }};
    const auto read = [offer](const JsonTree& reply) {
        const ServerObject root(reply);
        saveRelease(root.member("user_jewel_event"));
        UserDataManager::getInstance().saveUserJSON(root.member("current_user"));
        payments().transactions.erase(keyOf(offer));
    };
    callServer(agent, call, read, [=](RZHttpAgent& same, ASYNC_RESULT result) {
        if (*mayBePaid) {
            askWhetherPaid(same, offer, done);
        } else {
            done(same, result == ASYNC_RESULT_SUCCESS ? JewelRelease::Done : JewelRelease::Failed);
        }
    });
}

}  // namespace

std::vector<JewelOffer> getJewelOffers() {
    const int64_t now = UtilityForDateTime::getCurrentSecond();
    const std::string seenAt = kSeenAt();
    // An empty date counts as 0, before any real start, so the listed offers are all new.
    const int64_t seen = seenAt.empty() ? 0 : UtilityForDateTime::timeStrToSecond(seenAt);
    std::vector<JewelOffer> offers;
    for (const OfferSchedule& schedule : findRows<OfferSchedule>(OfferSchedule::StartAt <= now)
                                             .orderBy(OfferSchedule::Sequence)
                                             .all()) {
        const int64_t finish = schedule.getFinishTime(now);
        if (now >= finish) {
            continue;
        }
        for (const Event& event : findRows<Event>(Event::GroupId == schedule.groupId).all()) {
            const int releases = countReleases(event, schedule, now);
            // Used-up offers stay in the list: a limit of 3 with 5 releases gives 0 left, not -2.
            offers.push_back({.jewelEventId = event.uniqueId,
                              .scheduleId = schedule.uniqueId,
                              .eventId = static_cast<int>(event.eventId),
                              .price = event.requireJewel,
                              .seconds = event.releaseSecond,
                              .releasesLeft = std::max(event.releaseLimit - releases, 0),
                              .finishTime = finish,
                              .isNew = schedule.getStartTime(now) > seen,
                              .warning = event.alertMessage});
        }
    }
    return offers;
}

// getJewelOffers reads this date back with timeStrToSecond, so the format written here must suit
// it.
void markJewelOffersSeen() {
    kSeenAt.set(lussetBase::util::LTDateTime(UtilityForDateTime::getCurrentSecond()).toString());
}

bool isBeingPaid(const JewelOffer& offer) {
    return payments().transactions.contains(keyOf(offer));
}

void releaseJewelOffer(RZHttpAgent& agent, const JewelOffer& offer, Done done) {
    const Done end = inOneBracket(agent, std::move(done));
    // An id still open goes straight to pay, past the confirmation and the clock check. A new
    // confirmation would bring another transaction, and the jewels could be taken twice.
    const auto& open = payments().transactions;
    if (const auto found = open.find(keyOf(offer)); found != open.end()) {
        pay(agent, offer, found->second, end);
        return;
    }
    struct Confirmation {
        int64_t transactionId = 0;
        int64_t time = 0;
    };
    const auto confirmation = std::make_shared<Confirmation>();
    const auto read = [confirmation](const JsonTree& reply) {
        const ServerObject root(reply);
        *confirmation = {root.integer("transaction_id"), root.time("current_time")};
        return confirmation->transactionId > 0 ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
    };
    const ServerCall call{
        .path = "/jewel_events/" + std::to_string(offer.jewelEventId) + "/confirm.json",
        .body = jsonObject({{"jewel_event_schedule_id", offer.scheduleId}}),
        .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}}};
    callServer(
        agent, call, read, [offer, confirmation, end](RZHttpAgent& same, ASYNC_RESULT result) {
            if (result != ASYNC_RESULT_SUCCESS) {
                end(same, JewelRelease::Failed);
            } else if (std::abs(confirmation->time - UtilityForDateTime::getCurrentSecond()) >
                       kJewelClockTolerance) {
                // By the phone's clock the quests would open too late, or not at all.
                end(same, JewelRelease::ClockIsWrong);
            } else {
                // Only pay stores the id, so after a wrong clock nothing is kept and the next try
                // confirms anew.
                pay(same, offer, confirmation->transactionId, end);
            }
        });
}
