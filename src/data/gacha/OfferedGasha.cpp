/*
 * Works out which gachas the player can draw from at a given time, out of the master tables, his
 * user data and the step-up state. getAll sends each available rare gacha through offerForJewels,
 * which drops some and adds free draws or a discount to the rest, and then appends the friend
 * gachas. Beginner, lesson and ticket gachas have lookups of their own. An OfferedGasha is a
 * snapshot: its getters read only what was stored in it, so renew must be called to see later
 * changes.
 */
#include "data/gacha/OfferedGasha.h"

#include <algorithm>
#include <map>

#include "data/festival/FestivalGacha.h"
#include "data/gacha/StepUpGashaManager.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserUniqueGashaDataManager.h"
#include "db/models/MasterTable.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/shop/MstGachaStepBonusModel.h"
#include "db/models/master/shop/MstGashaGroupModel.h"
#include "db/models/master/shop/MstRecommendedGachaCharacterModel.h"

namespace {

// Lives only as long as the program runs, and is 0 until the first call of setLastSeen.
int64_t s_lastSeen = 0;

UserDataObject user() {
    return UserDataManager::getInstance().createUserData();
}

std::vector<RecommendedCharacter> findRecommended(int64_t gashaId) {
    std::vector<RecommendedCharacter> characters;
    for (const auto& row :
         MstRecommendedGachaCharacterModel::getCurrentGachaRecommendedCharacterModels(
             static_cast<int>(gashaId))) {
        const int illust = row.immersiveIllustCharacterId;
        // Illustration ids of 0 or less all become -1, so there is one mark for a missing one.
        characters.push_back({.characterId = row.characterId,
                              .illustCharacterId = illust > 0 ? illust : -1,
                              .finalCharacterId = row.finalStateCharacterId,
                              .ribbon = row.fileName,
                              .levelLimitBreaks = row.levelLimitBreakCompositionCount,
                              .effectPencilStep = row.characterEffectPencilStep});
    }
    return characters;
}

// Merges two tables by step number: the group rows give a step its gacha and picture, the bonus
// rows its gift. A step found in only one table still gets an entry, so its gacha or its gift may
// be missing.
std::vector<GashaStep> findSteps(int64_t gashaId) {
    const int loops = StepUpGashaManager::getInstance().getLoopOfStepUpGasha(gashaId);
    std::map<int, GashaStep> steps;
    for (const MstGashaGroupModel& row : MstGashaGroupModel::getSteps(gashaId, loops)) {
        // A step is created when its number first turns up. The map keeps the numbers ascending,
        // an order that comingStep relies on.
        GashaStep& step = steps[row.step];
        step.gasha = MstGashaModel::createGashaFromId(row.gashaId);
        step.picture = step.gasha ? step.gasha->inflameImage.value() : "";
    }
    for (const auto& row :
         findRows<MstGachaStepBonusModel>(MstGachaStepBonusModel::ParentGachaId == gashaId).all()) {
        steps[row.step].giftPicture = row.panelImage;
    }
    std::vector<GashaStep> ordered;
    for (auto& [number, step] : steps) {
        step.number = number;
        ordered.push_back(std::move(step));
    }
    return ordered;
}

// The common base of the offers made here, except those by ticket. It leaves the schedules and the
// personal end unset; callers add them where they apply.
OfferedGasha offer(GashaType type, const MstGashaModel& gasha) {
    OfferedGasha offered{.type = type, .gasha = gasha};
    offered.recommend(findRecommended(offered.id()));
    // Friend gachas skip the step-up lookups and keep the defaults: no steps, next step 1 and no
    // draws done.
    if (type != GashaType::Friends) {
        const auto& steps = StepUpGashaManager::getInstance();
        offered.steps = findSteps(offered.id());
        offered.nextStep = steps.getStepOfStepUpGasha(offered.id());
        offered.drawsDone = steps.getDrawTimesOfStepUpGasha(offered.id());
    }
    return offered;
}

// Takes the first match in the order of the list. A schedule whose draws are used up doesn't hide
// a later one of the same gacha that still has some.
template <class Schedule>
std::optional<Schedule> firstWithDraws(const std::vector<Schedule>& schedules, int64_t gashaId,
                                       auto hasDraws) {
    const auto found = std::ranges::find_if(schedules, [&](const Schedule& schedule) {
        return schedule.gashaId == gashaId && hasDraws(schedule);
    });
    return found == schedules.end() ? std::nullopt : std::optional(*found);
}

std::optional<MstFreeGashaScheduleModel> findFreeDraws(int64_t gashaId, int64_t now,
                                                       const UserDataObject& player) {
    return firstWithDraws(MstFreeGashaScheduleModel::createCurrentFreeGashaSchedules(now), gashaId,
                          [&](const MstFreeGashaScheduleModel& schedule) {
                              return player.getFreeGachaRemainCount(schedule.uniqueId) > 0;
                          });
}

std::optional<MstGashaDiscountScheduleModel> findDiscount(int64_t gashaId, int64_t now,
                                                          const UserDataObject& player) {
    return firstWithDraws(MstGashaDiscountScheduleModel::createCurrentGashaDiscountSchedules(now),
                          gashaId, [&](const MstGashaDiscountScheduleModel& schedule) {
                              return player.getDiscountGashaRemainCount(schedule.uniqueId) > 0;
                          });
}

std::optional<OfferedGasha> offerForJewels(const MstGashaModel& gasha, int64_t now,
                                           const UserDataObject& player) {
    const int64_t id = gasha.uniqueId;
    // Tutorial and beginner gachas are left to findForLesson and getForBeginners.
    if (gasha.isTutorialGasha() || gasha.isBeginnerFreeGasha() || GashaOffers::isUsedUp(id, now)) {
        return std::nullopt;
    }
    const bool isForSuperJewels = gasha.pointName == MstGashaModel::SUPER_JEWEL_POINT_NAME;
    // A drawLimit of 0 or less means no limit. With a limit of 3, the gacha is still offered at a
    // count of 2 and gone at 3.
    if (isForSuperJewels && gasha.drawLimit > 0 &&
        UserDataManager::getInstance().getUserLimitedCountGachaCount(id) >= gasha.drawLimit) {
        return std::nullopt;
    }
    auto freeDraws = findFreeDraws(id, now, player);
    // Free draws come before the price: while some are left the type is Free, whatever the gacha
    // costs otherwise. getPaidType finds that out again from the point name.
    OfferedGasha offered = offer(freeDraws          ? GashaType::Free
                                 : isForSuperJewels ? GashaType::SuperJewel
                                                    : GashaType::Rare,
                                 gasha);
    offered.freeSchedule = std::move(freeDraws);
    // A gacha with free draws left therefore carries no discount, even if one is scheduled.
    // GashaOffers::hasDiscount looks at the schedule directly and does report it.
    if (offered.type == GashaType::Rare) {
        offered.discount = findDiscount(id, now, player);
    }
    offered.personalEnd = UserUniqueGashaDataManager::getInstance().getEndTimeSeconds(id);
    return offered;
}

}  // namespace

void OfferedGasha::recommend(std::vector<RecommendedCharacter> characters) {
    std::erase_if(characters, [](const RecommendedCharacter& one) {
        return !masterRow<MstCharacterModel>(one.characterId);
    });
    recommended = std::move(characters);
}

// Without a free schedule the type already names the payment. With one it may just say Free or
// Beginner, so the point name decides, and any name other than the two tested counts as Rare.
GashaType OfferedGasha::getPaidType() const {
    const std::string point = gasha.pointName;
    return !freeSchedule                                    ? type
           : point == MstGashaModel::SUPER_JEWEL_POINT_NAME ? GashaType::SuperJewel
           : point == MstGashaModel::FRIEND_POINT_NAME      ? GashaType::Friends
                                                            : GashaType::Rare;
}

// Matches the number exactly. The pointer leads into steps, so it must not outlive this object or
// a change to that list.
const GashaStep* OfferedGasha::currentStep() const {
    const auto found = std::ranges::find(steps, nextStep, &GashaStep::number);
    return found == steps.end() ? nullptr : &*found;
}

// With steps 1, 3 and 5 and a next step of 2, currentStep is null while this gives step 3. The
// first match is the nearest one only because the steps are in ascending order.
const GashaStep* OfferedGasha::comingStep() const {
    const auto found = std::ranges::find_if(
        steps, [this](const GashaStep& step) { return step.number >= nextStep; });
    return found == steps.end() ? nullptr : &*found;
}

const MstGashaModel& OfferedGasha::currentGasha() const {
    // A step that only gives something besides has no gacha of its own, so the main row holds for
    // it just as it does when there is no step.
    const GashaStep* const step = currentStep();
    return step && step->gasha ? *step->gasha : gasha;
}

std::vector<OfferedGasha> GashaOffers::getAll(int64_t now) {
    const UserDataObject player = user();
    std::vector<OfferedGasha> offers;
    for (const MstGashaModel& gasha :
         UserUniqueGashaDataManager::getInstance().getAvailableRareGashaModels(now)) {
        if (auto offered = offerForJewels(gasha, now, player)) {
            offers.push_back(std::move(*offered));
        }
    }
    for (const MstGashaModel& gasha : MstGashaModel::createCurrentFriendGashas(true, now)) {
        offers.push_back(offer(GashaType::Friends, gasha));
    }
    return offers;
}

std::vector<OfferedGasha> GashaOffers::getForBeginners(int64_t now) {
    // An id of -1 means that the player has no such schedule, and then no beginner gacha is
    // offered at all.
    const int64_t scheduleId = user().getBeginnerFreeGashaScheduleId("current_term");
    const auto schedule =
        scheduleId == -1 ? std::nullopt
                         : MstFreeGashaScheduleModel::createBeginnerFreeGashaSchedule(scheduleId);
    std::vector<OfferedGasha> offers;
    for (const MstGashaModel& gasha : MstGashaModel::createBeginnerFreeGasha(now)) {
        // Of the current beginner gachas only the one that the player's own schedule names is
        // offered.
        if (schedule && schedule->gashaId == gasha.uniqueId) {
            offers.push_back(offer(GashaType::Beginner, gasha));
            offers.back().freeSchedule = schedule;
        }
    }
    return offers;
}

// Builds the full list for each call, so what getAll leaves out, such as a super jewel gacha at
// its limit, isn't found here either. Whoever needs several gachas does better to call getAll
// once.
std::optional<OfferedGasha> GashaOffers::find(int64_t gashaId, int64_t now) {
    for (OfferedGasha& offered : getAll(now)) {
        if (offered.id() == gashaId) {
            return std::move(offered);
        }
    }
    return std::nullopt;
}

// Looks the gacha up again by the way its type is offered; a ticket's is handed back unchanged.
// The type may differ afterwards: a Free one whose last free draw is gone can return as Rare, now
// with its discount.
std::optional<OfferedGasha> GashaOffers::renew(const OfferedGasha& gasha, int64_t now) {
    switch (gasha.type) {
    case GashaType::Ticket: return gasha;
    case GashaType::Festival: return FestivalGacha::getInstance().getOffer(now);
    case GashaType::Beginner: {
        std::vector<OfferedGasha> offers = getForBeginners(now);
        return offers.empty() ? std::nullopt : std::optional(std::move(offers.front()));
    }
    default: return find(gasha.id(), now);
    }
}

std::optional<OfferedGasha> GashaOffers::findForTicket(int64_t gashaId, uint64_t ticketId) {
    const auto gasha = MstGashaModel::createGashaFromId(gashaId);
    // Made without offer(), so it has no recommendations and no steps.
    return gasha ? std::optional(OfferedGasha{
                       .type = GashaType::Ticket, .gasha = *gasha, .ticketId = ticketId})
                 : std::nullopt;
}

bool GashaOffers::hasDiscount(int64_t gashaId, int64_t now) {
    return findDiscount(gashaId, now, user()).has_value();
}

// Takes both a running free ten-draw schedule and no free draws left on any schedule of this
// gacha. One that had only other free draws is never used up in this sense and goes on being
// offered at its price.
bool GashaOffers::isUsedUp(int64_t gashaId, int64_t now) {
    const auto schedules = MstFreeGashaScheduleModel::createCurrentFreeGashaSchedules(now);
    const bool hasTenDraws =
        std::ranges::any_of(schedules, [gashaId](const MstFreeGashaScheduleModel& schedule) {
            return schedule.gashaId == gashaId && schedule.isFree10Gasha();
        });
    return hasTenDraws && !findFreeDraws(gashaId, now, user());
}

int64_t GashaOffers::getLastSeen() {
    return s_lastSeen;
}

void GashaOffers::setLastSeen(int64_t gashaId) {
    s_lastSeen = gashaId;
}

// Has to go around offerForJewels, which turns tutorial gachas away. The offer is typed Rare and
// carries neither free draws nor a discount.
std::optional<OfferedGasha> GashaOffers::findForLesson(int64_t now) {
    const auto gasha = MstGashaModel::createTutorialGasha(now);
    return gasha ? std::optional(offer(GashaType::Rare, *gasha)) : std::nullopt;
}
