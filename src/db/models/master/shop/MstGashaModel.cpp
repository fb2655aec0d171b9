/*
 * Loads gachas through two shared queries. offered() demands that a gacha is enabled and in its
 * period, and currentOf() adds the means of payment and the display order. The friend gacha has a
 * fallback by id, and the tutorial gacha gets fixed values after loading.
 */
#include "db/models/master/shop/MstGashaModel.h"

#include "db/models/Period.h"
#include "db/models/Rows.h"

using Model = MstGashaModel;

static Rows<Model> offered(const litesql::Expr& condition, int64_t now) {
    return findRows<Model>(Model::Enable == true && condition && isOpen<Model>(now));
}

static Rows<Model> currentOf(const std::string& pointName, bool excludesConditional, int64_t now) {
    // The empty expression stands for no restriction, so conditional gachas stay in.
    const litesql::Expr isForAll =
        excludesConditional ? Model::ConditionExists == false : litesql::Expr();
    // The lowest priority number comes first, and among equals the latest start.
    // createCurrentGasha() takes the head of this order.
    return offered(Model::PointName == pointName && isForAll, now)
        .orderBy(Model::DescriptionPriority)
        .orderByDescending(Model::StartAt);
}

std::optional<Model> Model::createCurrentGasha(const std::string& pointName,
                                               bool excludesConditional, int64_t now) {
    return currentOf(pointName, excludesConditional, now).first();
}

std::vector<Model> Model::createCurrentGashas(const std::string& pointName,
                                              bool excludesConditional, int64_t now) {
    return currentOf(pointName, excludesConditional, now).all();
}

std::optional<Model> Model::createCurrentFriendGasha(bool excludesConditional, int64_t now) {
    auto current = createCurrentGasha(FRIEND_POINT_NAME, excludesConditional, now);
    // The fallback is looked up by id alone, so neither Enable nor the period can rule it out.
    return current ? std::move(current) : createDefaultFriendGasha();
}

std::vector<Model> Model::createCurrentFriendGashas(bool excludesConditional, int64_t now) {
    std::vector<Model> gashas = createCurrentGashas(FRIEND_POINT_NAME, excludesConditional, now);
    if (gashas.empty()) {
        if (auto gasha = createDefaultFriendGasha()) {
            gashas.push_back(std::move(*gasha));
        }
    }
    return gashas;
}

std::optional<Model> Model::createTutorialGasha(int64_t now) {
    auto gasha = offered(GashaType == TUTORIAL_TYPE, now).first();
    if (gasha) {
        // These values replace those of the loaded record; nothing here saves them. Ten draws cost
        // 50, ten times the single price of 5, and with this point name and count
        // isMultipleRareGasha() is true.
        gasha->requiredPoint = 5;
        gasha->continuousTryRequiredPoint = 50;
        gasha->continuousTryCount = 10;
        gasha->pointName = RARE_POINT_NAME;
        gasha->amount = 1;
        gasha->imageFileName = "gasha_banner_tutorial_0000.png";
        gasha->descriptionPriority = 0;
    }
    return gasha;
}

std::vector<Model> Model::createBeginnerFreeGasha(int64_t now) {
    return offered(GashaType == BEGINNER_FREE_TYPE, now).all();
}

std::optional<Model> Model::createGashaFromId(int64_t gashaId) {
    return findRows<Model>(UniqueId == gashaId).first();
}

bool Model::inCurrent(int64_t now) const {
    // Checks the period only; a gacha with Enable off can still be current here.
    return isOpen(now, *this);
}
