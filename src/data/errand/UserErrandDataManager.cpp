/*
 * Works out from the server's replies which errands and grades have opened, and keeps that until
 * it is cleared. takeReply() compares a reply with the stored rows and then overwrites these, so
 * the comparison has to come first. setErrandList() takes over the list at the start and writes no
 * rows itself. Both use takeCompletedGrade() to find out whether a grade has ended.
 */
#include "data/errand/UserErrandDataManager.h"

#include <algorithm>
#include <map>
#include <set>

#include "data/errand/ErrandBook.h"
#include "data/errand/Gifts.h"
#include "data/social/Invitations.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"
#include "db/models/master/home/MstErrandGroupModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "db/models/user/UserErrandModel.h"
#include "framework/core/Clock.h"
#include "framework/core/Log.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "litesql/Transaction.h"

using Ids = std::vector<int64_t>;

namespace {

// Lowest first: getNewUnlockedErrands() reports the first grade in this order that has anything.
constexpr ERRAND_GRADE kGrades[] = {ERRAND_GRADE_ROOKIE, ERRAND_GRADE_MIDDLE, ERRAND_GRADE_MASTER,
                                    ERRAND_GRADE_CHALLENGE};
constexpr const char* kClearStatus = "Errand::ClearStatus";

// Both rookie types make up one grade. A type that belongs to no grade gives ERRAND_GRADE_NONE.
ERRAND_GRADE gradeOf(const std::string& groupType) {
    using Group = MstErrandGroupModel;
    if (groupType == Group::TYPE_ROOKIE_NORMAL || groupType == Group::TYPE_ROOKIE_STEADY) {
        return ERRAND_GRADE_ROOKIE;
    }
    return groupType == Group::TYPE_MIDDLE      ? ERRAND_GRADE_MIDDLE
           : groupType == Group::TYPE_MASTER    ? ERRAND_GRADE_MASTER
           : groupType == Group::TYPE_CHALLENGE ? ERRAND_GRADE_CHALLENGE
                                                : ERRAND_GRADE_NONE;
}

// Without a condition the groups count whether or not they are open now.
Ids groupsOf(ERRAND_GRADE grade, const litesql::Expr& condition = {}) {
    Ids ids;
    for (const auto& group : findRows<MstErrandGroupModel>(condition).all()) {
        if (gradeOf(group.gloupType) == grade) {
            ids.push_back(group.serverId);
        }
    }
    return ids;
}

// Those that are offered now.
std::vector<MstErrandModel> errandsOf(ERRAND_GRADE grade) {
    const Ids groups = groupsOf(grade, isOpen<MstErrandGroupModel>(Clock::wallSeconds()));
    return findRows<MstErrandModel>(MstErrandModel::ErrandGroupId.in(groups)).all();
}

// Keeps the order of ids, on which the order of m_finishedParents rests.
Ids keep(const Ids& ids, const std::set<int64_t>& wanted) {
    Ids kept;
    std::ranges::copy_if(ids, std::back_inserter(kept),
                         [&](int64_t id) { return wanted.contains(id); });
    return kept;
}

// An errand that needs no other puts its -1 into the set as well.
std::set<int64_t> parentsOf(const std::vector<MstErrandModel>& errands) {
    std::set<int64_t> parents;
    for (const MstErrandModel& errand : errands) {
        parents.insert(errand.serverParentErrandId);
    }
    return parents;
}

bool isDone(const UserErrandModel& errand) {
    return errand.counter >= errand.total;
}

// To be asked before the reply is stored: the device still knows how things stood.
Ids newlyFinished(yajl_val userErrands) {
    Ids finished;
    for (const yajl_val entry : arrayItems(userErrands)) {
        const ServerObject errand(entry);
        if (errand.integer("counter") >= errand.integer("total")) {
            finished.push_back(errand.integer("errand_id"));
        }
    }
    // What the device already has as finished is no news. With 5 of 5 in the reply, a stored 4 of
    // 5 or a missing row keeps the id, while a stored 5 of 5 drops it.
    std::set<int64_t> known;
    for (const auto& row :
         litesql::select<UserErrandModel>(UserErrandModel::ErrandId.in(finished)).all()) {
        if (isDone(row)) {
            known.insert(row.errandId);
        }
    }
    std::erase_if(finished, [&](int64_t id) { return known.contains(id); });
    return finished;
}

void store(yajl_val userErrands) {
    std::vector<uint64_t> ids;
    for (const yajl_val entry : arrayItems(userErrands)) {
        ids.push_back(ServerObject(entry).id("id"));
    }
    if (ids.empty()) {
        return;
    }
    std::map<uint64_t, UserErrandModel> rows;
    for (const auto& row :
         litesql::select<UserErrandModel>(UserErrandModel::ServerId.in(ids)).all()) {
        rows.emplace(row.serverId, row);
    }
    litesql::Transaction transaction(korveldb::KorvelDatabase::current.get());
    for (const yajl_val entry : arrayItems(userErrands)) {
        // An id without a stored row gets an empty one here, which updateValue() fills from the
        // entry.
        UserErrandModel& row = rows[ServerObject(entry).id("id")];
        row.updateValue(entry);
        row.update();
    }
    transaction.commit();
}

// The errand that ends the last grade; -1 for none.
int64_t findLastErrand() {
    // Only the first challenge group is looked at, and of its errands of type kClearStatus the one
    // with the highest id is taken.
    const Ids groups = groupsOf(ERRAND_GRADE_CHALLENGE);
    return groups.empty() ? -1
                          : findRows<MstErrandModel>(MstErrandModel::ErrandGroupId == groups[0] &&
                                                     MstErrandModel::ErrandType == kClearStatus)
                                .orderByDescending(MstErrandModel::ServerId)
                                .first(&MstErrandModel::serverId, -1);
}

// An errand without a row counts as not done.
bool isKnownAsDone(int64_t errandId) {
    const auto rows = litesql::select<UserErrandModel>(UserErrandModel::ErrandId == errandId).all();
    return std::ranges::any_of(rows, isDone);
}

// Goes by the server's own flag, not by the counters. The -1 of findLastErrand() never matches.
bool isFinishedIn(const ServerObject& reply, int64_t errandId) {
    return errandId >= 0 &&
           std::ranges::any_of(reply.items("user_errands"), [errandId](yajl_val entry) {
               const ServerObject errand(entry);
               return errand.flag("finished") && errand.integer("errand_id") == errandId;
           });
}

}  // namespace

UserErrandDataManager& UserErrandDataManager::getInstance() {
    static UserErrandDataManager manager;
    return manager;
}

void UserErrandDataManager::empty() {
    clearNewUnlockedErrands();
    m_hasNewGrade = false;
    m_finishedParents.clear();
    m_bonuses.clear();
    m_isFinished = false;
    m_groupProgress = -1;
    m_loginTermLevel = -1;
}

// ---- replies ----

void UserErrandDataManager::takeReply(yajl_val reply, bool isKept) {
    const ServerObject root(reply);
    // Without a list of errands nothing is taken, not even next_errand_group_id.
    if (!rizud::alt_json::ValueMediator::asArray(root.member("user_errands"))) {
        return;
    }
    // Must be settled before store(), which would make the last errand known as done. A kept reply
    // skips that check, since its rows may be there from the first reading.
    const int64_t lastErrand = findLastErrand();
    const bool endsChallenge =
        isFinishedIn(root, lastErrand) && (isKept || !isKnownAsDone(lastErrand));
    if (!isKept) {
        const yajl_val userErrands = root.member("user_errands");
        // Also before store(): afterwards newlyFinished() would find the finished errands known
        // already.
        if (const Ids finished = newlyFinished(userErrands); !finished.empty()) {
            openErrandsAfter(finished);
        }
        store(userErrands);
        m_groupProgress = static_cast<int>(root.integer("errand_group_progress"));
        // Outdated first, so that getGroups() below builds the groups from the rows just stored.
        ErrandBook::getInstance().outdate();
        // A new player has done all that he was invited for.
        const auto& friendly =
            ErrandBook::getInstance().getGroups(MstErrandGroupModel::TYPE_FRIEND);
        // all_of is true for an empty list too, so having no friend groups counts as having
        // completed them.
        if (std::ranges::all_of(friendly, &ErrandGroup::isComplete)) {
            Invitations::getInstance().endFriendErrands();
        }
    }
    takeCompletedGrade(reply, endsChallenge);
}

// Several replies may come before the player is told.
void UserErrandDataManager::addUnlocked(ERRAND_GRADE grade, const Ids& errands) {
    Ids& all = m_unlocked[grade];
    // The count looks at the growing list, so repeats within errands are dropped too: with 7
    // present, adding 7, 8, 8 leaves 7, 8.
    std::ranges::copy_if(errands, std::back_inserter(all),
                         [&all](int64_t id) { return !std::ranges::count(all, id); });
}

void UserErrandDataManager::openErrandsAfter(const Ids& finished) {
    for (const ERRAND_GRADE grade : kGrades) {
        const std::vector<MstErrandModel> errands = errandsOf(grade);
        std::set<int64_t> own;
        for (const MstErrandModel& errand : errands) {
            own.insert(errand.serverId);
        }
        // A finished errand counts for a grade only if it belongs to it and an errand on offer
        // there names it as parent. If 10 and 11 are rookie errands and 11 has parent 10,
        // finishing 10 notes 11 as unlocked and 10 as a finished parent.
        const Ids parents = keep(keep(finished, own), parentsOf(errands));
        if (parents.empty()) {
            continue;
        }
        // In the order in which they were finished.
        for (const int64_t parent : parents) {
            addUnlocked(grade,
                        findRows<MstErrandModel>(MstErrandModel::ServerParentErrandId == parent)
                            .all(&MstErrandModel::serverId));
            if (std::ranges::find(m_finishedParents, parent) == m_finishedParents.end()) {
                m_finishedParents.push_back(parent);
            }
        }
    }
}

// A grade that wasn't told yet stays until a reply completes another.
void UserErrandDataManager::takeCompletedGrade(yajl_val reply, bool endsChallenge) {
    // No grade follows this one, so m_hasNewGrade and the unlocked errands stay as they are.
    if (endsChallenge) {
        m_completedGrade = ERRAND_GRADE_CHALLENGE;
        return;
    }
    const int64_t nextGroup = ServerObject(reply).integer("next_errand_group_id");
    const ERRAND_GRADE next =
        nextGroup == 0 ? ERRAND_GRADE_NONE : gradeOf(MstErrandGroupModel::getGroupType(nextGroup));
    // No next group, a group outside the grades and a rookie group all stop here, for no grade
    // comes before rookie.
    if (next <= ERRAND_GRADE_ROOKIE) {
        return;
    }
    // The grades are numbered without gaps: a next group of the master grade, 3, means that
    // middle, 2, is complete.
    m_completedGrade = static_cast<ERRAND_GRADE>(next - 1);
    m_unlocked[m_completedGrade].clear();  // done before anybody could tell of them
    m_hasNewGrade = true;
    // Only errands without a parent open with the grade. The rest follow through
    // openErrandsAfter() when their parents are finished.
    addUnlocked(next, findRows<MstErrandModel>(MstErrandModel::ErrandGroupId.in(groupsOf(next)) &&
                                               MstErrandModel::ServerParentErrandId == -1)
                          .all(&MstErrandModel::serverId));
}

void UserErrandDataManager::setErrandList(const JsonTree& first, bool checksChallenge) {
    // Not takeGifts(), which would run takeReply() on the list too.
    m_bonuses = takeGiftsAlone(first);
    m_isFinished = false;
    const ServerObject root(first);
    m_groupProgress = static_cast<int>(root.integer("errand_group_progress"));
    takeCompletedGrade(first, checksChallenge && isFinishedIn(root, findLastErrand()));
    const Ids finished = rizud::alt_json::readIds(root.member("finished_progress_errand_ids"));
    // The server's list replaces what was gathered so far. It is regrouped grade by grade, keeping
    // the server's order within each.
    m_finishedParents.clear();
    for (const ERRAND_GRADE grade : kGrades) {
        const Ids parents = keep(finished, parentsOf(errandsOf(grade)));
        m_finishedParents.insert(m_finishedParents.end(), parents.begin(), parents.end());
    }
    m_loginTermLevel = static_cast<int>(root.object("current_user").integer("login_term_level"));
    ErrandBook::getInstance().outdate();
}

bool UserErrandDataManager::isChallengeDone() {
    return isKnownAsDone(findLastErrand());
}

// ---- what the last reply has opened ----

UserErrandDataManager::Unlocked UserErrandDataManager::getNewUnlockedErrands() const {
    // Errands of higher grades have to wait, yet clearNewUnlockedErrands() empties all grades at
    // once.
    for (const ERRAND_GRADE grade : kGrades) {
        if (!m_unlocked[grade].empty()) {
            return {grade, m_unlocked[grade]};
        }
    }
    return {};
}

// m_hasNewGrade survives this; takeNewGrade() resets it.
void UserErrandDataManager::clearNewUnlockedErrands() {
    m_completedGrade = ERRAND_GRADE_NONE;
    m_unlocked = {};
}

ERRAND_GRADE UserErrandDataManager::getNewUnlockErrandGrade() const {
    // Challenge has no successor, and NONE means that nothing is complete. A completed middle
    // grade, 2, gives master, 3.
    const bool hasNext =
        m_completedGrade != ERRAND_GRADE_NONE && m_completedGrade != ERRAND_GRADE_CHALLENGE;
    return hasNext ? static_cast<ERRAND_GRADE>(m_completedGrade + 1) : ERRAND_GRADE_NONE;
}

void UserErrandDataManager::finish() {
    // Holds until the next setErrandList(). References from getBonuses() see an empty list from
    // here on.
    m_isFinished = true;
    m_bonuses.clear();
}

// ---- progress ----

Ids UserErrandDataManager::extractParentGradeErrandIds(ERRAND_GRADE grade, const Ids& errandIds) {
    // Judged by the errands on offer now, so a parent is left out once the groups of its children
    // have closed.
    Ids parents = keep(errandIds, parentsOf(errandsOf(grade)));
    std::ranges::sort(parents);
    return parents;
}
