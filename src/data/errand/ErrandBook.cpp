/*
 * Puts the player's errands together from master rows and stored progress, sorts them into groups
 * by type and chooses which ones are brought to the player's notice. bringUpToDate() does the
 * building and ends with pick(); getGroups(), find() and getPicks() call it first, so each of them
 * may rebuild the book. The book holds until the game day ends or until a group starts or ends,
 * whichever comes first. What is handed out by pointer or reference lies inside the book and goes
 * stale with the next rebuild.
 */
#include "data/errand/ErrandBook.h"

#include <algorithm>
#include <random>
#include <set>
#include <utility>

#include "data/social/Invitations.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstErrandPriority.h"
#include "db/models/MissingText.h"
#include "db/models/Period.h"
#include "db/models/RZAppConfig.h"
#include "db/models/Rows.h"
#include "db/models/master/home/MstErrandBonusModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "db/models/user/SeenTimes.h"
#include "db/models/user/UserErrandModel.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "text/TaggedName.h"
#include "text/tobble_errand.h"

using Group = MstErrandGroupModel;

namespace {

// In the order in which an errand is looked for.
constexpr const char* kTypes[] = {
    Group::TYPE_DAILY,   Group::TYPE_SPECIAL, Group::TYPE_ROOKIE_NORMAL, Group::TYPE_ROOKIE_STEADY,
    Group::TYPE_MIDDLE,  Group::TYPE_MASTER,  Group::TYPE_CHALLENGE,     Group::TYPE_PANEL,
    Group::TYPE_PREMIUM, Group::TYPE_FRIEND};
// Only groups of these types are sorted; the others stay in the order of their rows.
constexpr const char* kSortedTypes[] = {Group::TYPE_PANEL, Group::TYPE_SPECIAL,
                                        Group::TYPE_PREMIUM};

const std::vector<const char*>& typesOf(ERRAND_GRADE grade) {
    // Both this table and the empty list are static because a reference to them is returned. A
    // grade that is absent here gets the empty list, so nothing is counted for it.
    static const std::map<ERRAND_GRADE, std::vector<const char*>> kTypesOfGrades{
        {ERRAND_GRADE_ROOKIE, {Group::TYPE_ROOKIE_NORMAL, Group::TYPE_ROOKIE_STEADY}},
        {ERRAND_GRADE_MIDDLE, {Group::TYPE_MIDDLE}},
        {ERRAND_GRADE_MASTER, {Group::TYPE_MASTER}},
        {ERRAND_GRADE_CHALLENGE, {Group::TYPE_CHALLENGE}},
    };
    static const std::vector<const char*> kNone;
    const auto types = kTypesOfGrades.find(grade);
    return types == kTypesOfGrades.end() ? kNone : types->second;
}

// 0 is no limit; a player without a level has only errands without limits.
bool isForLevel(const MstErrandModel& row, int level) {
    // With limits 10 and 0, level 12 passes and level 9 doesn't. With 0 and 5, level 3 passes, but
    // level 0 doesn't, as it stands for a player without a level.
    const int lowest = row.minUserLevel;
    const int highest = row.maxUserLevel;
    return (lowest == 0 && highest == 0) ||
           (level != 0 && level >= lowest && (highest == 0 || level <= highest));
}

// Fills in only what the master rows tell. The priority, the progress and hasChildren are added by
// bringUpToDate().
Errand read(const MstErrandModel& row, const MstErrandBonusModel& gift,
            const std::string& inviter) {
    Errand errand;
    errand.id = row.serverId;
    errand.groupId = row.errandGroupId;
    errand.parentId = row.serverParentErrandId;
    errand.type = row.errandType;
    errand.title = row.getTitleWithReplace(inviter);
    errand.description = row.getDescriptionWithReplace(inviter);
    errand.total = row.total;
    errand.gift = {gift.contentType, gift.contentId, gift.quantity};
    errand.thumbnailImage = textOrNothing(row.thumbnailImage);
    errand.thumbnailTitle = textOrNothing(row.thumbnailTitle);
    errand.targetType = row.targetType;
    errand.targetAreaId = row.targetAreaId;
    errand.targetQuestId = row.targetQuestId;
    errand.popupText = textOrNothing(row.popupText);
    errand.popupPriority = row.popupPriority;
    errand.popupSeconds = row.popupDisplaySeconds;
    errand.panelPosition = row.panelPosition;
    // Without readable contents these three fields keep their defaults.
    if (const JsonTree contents(row.contentsJson.value()); contents) {
        const ServerObject more(contents);
        errand.questIds = rizud::alt_json::readIds(more.member("quest_ids"));
        errand.eventCategory = more.text("event_category");
        errand.isRaidRequest = YAJL_IS_TRUE(more.member("vincla_request"));
    }
    return errand;
}

std::map<int64_t, UserErrandModel> readProgress() {
    std::map<int64_t, UserErrandModel> progress;
    for (const auto& row : litesql::select<UserErrandModel>().all()) {
        // If an errand has several rows, emplace() keeps the first.
        progress.emplace(row.errandId, row);
    }
    return progress;
}

// Some special errands are never told of by themselves.
bool isQuietSpecial(const Errand& errand) {
    // The ids are compared by their leading digits, so 251 matches, and so do 2510 and 25199.
    const std::string group = std::to_string(errand.groupId);
    return errand.type.find("BountyTotal") != std::string::npos || group.starts_with("251") ||
           group.starts_with("259");
}

}  // namespace

bool ErrandGroup::isComplete() const {
    return std::ranges::all_of(errands, &Errand::isFinished);
}

ErrandBook& ErrandBook::getInstance() {
    static ErrandBook book;
    return book;
}

// ---- what there is ----

void ErrandBook::bringUpToDate() {
    const int64_t now = Clock::wallSeconds();
    // Time before m_madeAt also makes the book invalid, so a clock that was set back leads to a
    // rebuild instead of a book that lasts too long.
    if (m_isValid && now >= m_madeAt && now <= m_validUntil) {
        return;
    }
    // Read before anything changes: if that fails, the book stays as it was.
    const auto progress = readProgress();
    const bool hasSpecial = UserDataManager::getInstance().createUserData().getRank() >=
                            RZAppConfig::getInstance().userRankForSpecialErrand;
    // The old groups are moved to m_before, not destroyed, so they live on until the next rebuild
    // replaces them.
    m_before = std::exchange(m_groups, {});
    // These three members must be set before pick() is called at the end: it comes back here
    // through getTodaysGroups(), and without them that inner call would start building again.
    m_isValid = true;
    m_madeAt = now;
    // The last valid second is the one before the day change, since the check above includes
    // m_validUntil: at 1000 with 3600 seconds left, the book holds through 4599.
    m_validUntil = now + UtilityForDateTime::getSecondsUntilNextDayChange(now) - 1;

    std::map<int64_t, MstErrandBonusModel> gifts;
    for (const auto& row : findRows<MstErrandBonusModel>().all()) {
        gifts.emplace(row.errandId, row);  // the first one counts
    }
    std::map<int64_t, int> priorities;
    for (const auto& row : findRows<masterdb7::MstErrandPriority>().all()) {
        priorities.emplace(row.errandId, row.priority);
    }
    const std::string inviter = withoutTags(Invitations::getInstance().getInviterName());
    const int level = UserErrandDataManager::getInstance().getLoginTermLevel();
    std::map<int64_t, std::vector<Errand>> errands;  // by their groups
    std::map<int64_t, std::set<int64_t>> parents;
    for (const auto& row : findRows<MstErrandModel>().all()) {
        // The parent is noted before the row can be left out, so an errand has children even if
        // none of them suits the player.
        parents[row.errandGroupId].insert(row.serverParentErrandId);
        const auto gift = gifts.find(row.serverId);
        // An errand without a gift, or not for the player's level, doesn't enter the book at all,
        // so find() doesn't know it and the rates don't count it.
        if (gift == gifts.end() || !isForLevel(row, level)) {
            continue;
        }
        Errand errand = read(row, gift->second, inviter);
        if (const auto priority = priorities.find(errand.id); priority != priorities.end()) {
            errand.priority = priority->second;
        }
        if (const auto own = progress.find(errand.id); own != progress.end()) {
            errand.progress = own->second.counter;
            // Being finished follows from the counter alone, whether or not the bonus was
            // received: 3 of 3 is finished, 2 of 3 is not.
            errand.isFinished = errand.progress >= errand.total;
            errand.isBonusReceived = own->second.bonusReceived;
        }
        errands[errand.groupId].push_back(std::move(errand));
    }
    // This needs a pass of its own, because a child's row may come after its parent's and the
    // parents are complete only now. Only children within the same group count.
    for (auto& [group, list] : errands) {
        for (Errand& errand : list) {
            errand.hasChildren = parents[group].contains(errand.id);
        }
    }
    const bool hasFriendErrands = Invitations::getInstance().hasFriendErrands();
    for (const auto& row : findRows<Group>().all()) {
        const bool isKnown = std::ranges::find(kTypes, row.gloupType.value()) != std::end(kTypes);
        const auto list = errands.find(row.serverId);
        // Special groups wait for the player's rank and friend groups for the invitations; all
        // others are for everybody.
        const bool isForPlayer = row.gloupType == Group::TYPE_SPECIAL  ? hasSpecial
                                 : row.gloupType == Group::TYPE_FRIEND ? hasFriendErrands
                                                                       : true;
        // A group none of whose errands passed the checks above has no list and is left out, as is
        // one of a type that kTypes lacks.
        if (isKnown && list != errands.end() && isForPlayer) {
            addGroup(row, row.getPeriod(now), std::move(list->second));
        }
    }
    for (const char* type : kSortedTypes) {
        // The highest priority comes first, and among equals the highest id.
        std::ranges::sort(m_groups[type], std::ranges::greater(), [](const ErrandGroup& group) {
            return std::pair(group.priority, group.id);
        });
    }
    pick();
}

void ErrandBook::addGroup(const Group& row, const Group::Period& period,
                          std::vector<Errand> errands) {
    if (!isOpen(m_madeAt, period.start, period.end)) {
        // A group that starts later is left out, but the book ends one second before its start, so
        // the next call after that brings it in: a start at 5000 makes the book hold through 4999
        // at most. A group that is over has no effect on the time.
        if (period.start > m_madeAt) {
            m_validUntil = std::min(m_validUntil, period.start - 1);
        }
        return;
    }
    // An unset end puts no limit on the book.
    if (period.end != UtilityForDateTime::getUnsetTime()) {
        m_validUntil = std::min(m_validUntil, period.end);
    }
    m_groups[row.gloupType].push_back({.id = row.serverId,
                                       .type = row.gloupType,
                                       .category = row.category,
                                       .dayOfWeek = row.dayOfWeek,
                                       .banner = textOrNothing(row.bannerFileName),
                                       .panelBefore = textOrNothing(row.panelInitialFileName),
                                       .panelAfter = textOrNothing(row.panelCompleteFileName),
                                       .period = period,
                                       .priority = row.priority,
                                       .errands = std::move(errands)});
}

const std::vector<ErrandGroup>& ErrandBook::getGroups(const std::string& type) {
    bringUpToDate();
    // A type without groups gets an empty list here, so the reference is valid for any name.
    return m_groups[type];
}

std::vector<const ErrandGroup*> ErrandBook::getTodaysGroups() {
    // The weekday is taken from the start of the game day and not from the present moment, so the
    // daily groups change together with the game day.
    const int64_t start = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    const int today = lussetBase::util::LTDateTime(start).wday();
    std::vector<const ErrandGroup*> groups;
    for (const ErrandGroup& group : getGroups(Group::TYPE_DAILY)) {
        if (group.dayOfWeek == today) {
            groups.push_back(&group);
        }
    }
    return groups;
}

// Gives nullptr also for an errand that exists in the master data but whose group isn't open, or
// that isn't for this player.
const Errand* ErrandBook::find(int64_t errandId) {
    bringUpToDate();
    for (const char* type : kTypes) {
        for (const ErrandGroup& group : getGroups(type)) {
            const auto errand = std::ranges::find(group.errands, errandId, &Errand::id);
            if (errand != group.errands.end()) {
                return &*errand;
            }
        }
    }
    return nullptr;
}

// ---- grades ----

int ErrandBook::countFinished(const std::vector<const char*>& types, int& all) {
    int finished = 0;
    for (const char* type : types) {
        for (const ErrandGroup& group : getGroups(type)) {
            // The number is added to what the caller passes in, so "all" has to start at 0.
            all += static_cast<int>(group.errands.size());
            finished += static_cast<int>(std::ranges::count_if(group.errands, &Errand::isFinished));
        }
    }
    return finished;
}

int ErrandBook::getRate(ERRAND_GRADE grade) {
    int all = 0;
    const int finished = countFinished(typesOf(grade), all);
    // The division rounds down, so 100 means that really all are finished: 199 of 200 gives 99.
    // Without any errands the rate is 0, which getGrade() takes for a rookie who isn't done.
    return all == 0 ? 0 : finished * 100 / all;
}

ERRAND_GRADE ErrandBook::getGrade() {
    if (getRate(ERRAND_GRADE_ROOKIE) < 100) {
        return ERRAND_GRADE_ROOKIE;
    }
    for (const ERRAND_GRADE grade : {ERRAND_GRADE_MIDDLE, ERRAND_GRADE_MASTER}) {
        int all = 0;
        // Unlike the rookie's rate above, a grade without errands counts as passed here, since 0
        // is not less than 0.
        if (countFinished(typesOf(grade), all) < all) {
            return grade;
        }
    }
    return ERRAND_GRADE_CHALLENGE;
}

// ---- what is told of them ----

bool ErrandBook::isUnlocked(const Errand& errand) {
    const auto& parents = UserErrandDataManager::getInstance().getFinishedParentErrands();
    // A negative parent id means that the errand depends on no other.
    return errand.parentId < 0 || std::ranges::find(parents, errand.parentId) != parents.end();
}

const std::vector<Errand>& ErrandBook::getPicks() {
    bringUpToDate();
    return m_picks;
}

void ErrandBook::pick() {
    m_picks.clear();
    const auto isComplete = [this](const char* type) {
        // This also holds for a type without groups, so a player who has no rookie errands goes
        // straight on to the middle ones.
        return std::ranges::all_of(m_groups[type], &ErrandGroup::isComplete);
    };
    if (isComplete(Group::TYPE_ROOKIE_NORMAL) && isComplete(Group::TYPE_ROOKIE_STEADY)) {
        pickByPriority(Group::TYPE_MIDDLE);
    } else {
        pickByPriority(Group::TYPE_ROOKIE_NORMAL);
        pickByPriority(Group::TYPE_ROOKIE_STEADY);
    }
    pickByPriority(Group::TYPE_PANEL);
    if (!m_picks.empty()) {
        // If anything was picked by priority, a single errand remains: the one with the lowest
        // priority number, then the lowest id. Daily and special errands get their turn only when
        // nothing was picked so far.
        const auto first = std::ranges::min_element(m_picks, {}, [](const Errand& errand) {
            return std::pair(errand.priority, errand.id);
        });
        // The copy is made before the assignment drops the old elements, one of which "first"
        // points to.
        m_picks = {Errand(*first)};
        return;
    }
    pickOneOf(getTodaysGroups(), false);
    std::vector<const ErrandGroup*> special;
    for (const ErrandGroup& group : m_groups[Group::TYPE_SPECIAL]) {
        special.push_back(&group);
    }
    pickOneOf(special, true);
    // At most two errands are left here, one daily and one special. The higher popupPriority comes
    // first, then the lower id.
    std::ranges::sort(m_picks, {}, [](const Errand& errand) {
        return std::pair(-errand.popupPriority, errand.id);
    });
}

void ErrandBook::pickByPriority(const std::string& groupType) {
    for (const ErrandGroup& group : m_groups[groupType]) {
        std::ranges::copy_if(
            group.errands, std::back_inserter(m_picks), [this](const Errand& errand) {
                // A priority of INT_MAX keeps an errand out of this choice, and so does a parent
                // that isn't finished.
                return !errand.isFinished && errand.priority != INT_MAX && isUnlocked(errand);
            });
    }
}

void ErrandBook::pickOneOf(const std::vector<const ErrandGroup*>& groups, bool isSpecial) {
    std::vector<const Errand*> offers;
    for (const ErrandGroup* group : groups) {
        // Each group offers only its first unfinished errand that may pop up, so a group with many
        // errands has no better chance than one with a single errand. A negative popupPriority
        // rules an errand out.
        const auto offer = std::ranges::find_if(group->errands, [isSpecial](const Errand& errand) {
            return !errand.isFinished && errand.popupPriority >= 0 &&
                   !(isSpecial && isQuietSpecial(errand));
        });
        if (offer != group->errands.end()) {
            offers.push_back(&*offer);
        }
    }
    if (!offers.empty()) {
        static std::mt19937 chance{std::random_device()()};
        std::uniform_int_distribution<size_t> any(0, offers.size() - 1);
        // The draw happens once per rebuild and a copy is stored, so getPicks() gives the same
        // errand until the book is made anew.
        m_picks.push_back(*offers[any(chance)]);
    }
}

std::vector<ErrandBook::Saying> ErrandBook::getSayings() {
    // A beginner gets this one text, which stays, and none of the errands' own.
    if (UserDataManager::getInstance().isBeginner()) {
        return {{.text = rzresource::tobble_errand::TOBBLE_ERRAND_ROOKIE_CLEARED_RATE.get(),
                 .stays = true}};
    }
    // This call brings the book up to date, so m_groups can be read directly below. Another
    // rebuild before the end would leave the pointers collected here on old groups.
    std::vector<const ErrandGroup*> groups = getTodaysGroups();
    for (const char* type : {Group::TYPE_SPECIAL, Group::TYPE_PREMIUM}) {
        // Not by getGroups(), which may make all of them anew.
        for (const ErrandGroup& group : m_groups[type]) {
            groups.push_back(&group);
        }
    }
    std::vector<const Errand*> told;
    for (const ErrandGroup* group : groups) {
        for (const Errand& errand : group->errands) {
            if (!errand.isFinished && !errand.popupText.empty()) {
                told.push_back(&errand);
            }
        }
    }
    // The lowest priority number comes first, then the highest popupPriority, then the lowest id,
    // so the order is the same each time.
    std::ranges::sort(told, {}, [](const Errand* errand) {
        return std::tuple(errand->priority, -errand->popupPriority, errand->id);
    });
    std::vector<Saying> sayings;
    for (const Errand* errand : told) {
        sayings.push_back({errand->popupText, errand->popupSeconds});
    }
    return sayings;
}

int64_t ErrandBook::getLastStart(const std::string& type) {
    // The -1 remains if the type has no group in the book; groups that are yet to start don't
    // count.
    int64_t last = -1;
    for (const ErrandGroup& group : getGroups(type)) {
        last = std::max(last, group.period.start);
    }
    return last;
}

bool ErrandBook::hasNews() {
    const auto isNew = [this](const char* type, const SeenTime& seen) {
        return seen(getLastStart(type));
    };
    const auto isComplete = [this](const char* type) {
        return std::ranges::all_of(getGroups(type), &ErrandGroup::isComplete);
    };
    // Premium and special groups can bring news at any grade, but only while one of their errands
    // is unfinished.
    if ((isNew(Group::TYPE_PREMIUM, SeenTimes::wasChangedPremiumErrand) &&
         !isComplete(Group::TYPE_PREMIUM)) ||
        (isNew(Group::TYPE_SPECIAL, SeenTimes::wasChangedSpecialErrand) &&
         !isComplete(Group::TYPE_SPECIAL))) {
        return true;
    }
    const ERRAND_GRADE grade = getGrade();
    // Of the graded types only the player's present grade is asked, and for rookies only the
    // steady type. At the challenge grade none of these applies, so the answer rests on the
    // progress below.
    if ((grade == ERRAND_GRADE_MASTER && !isComplete(Group::TYPE_MASTER) &&
         isNew(Group::TYPE_MASTER, SeenTimes::wasChangedMasterErrand)) ||
        (grade == ERRAND_GRADE_MIDDLE &&
         isNew(Group::TYPE_MIDDLE, SeenTimes::wasChangedMiddleErrand)) ||
        (grade == ERRAND_GRADE_ROOKIE &&
         isNew(Group::TYPE_ROOKIE_STEADY, SeenTimes::wasChangedRookieErrand))) {
        return true;
    }
    return SeenTimes::wasChangedGradeErrandProgress(
        UserErrandDataManager::getInstance().getErrandGroupProgress());
}
