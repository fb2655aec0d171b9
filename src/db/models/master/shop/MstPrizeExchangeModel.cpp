/*
 * Joins exchanges with their sale windows and answers when sales begin and end.
 * getCurrentExchanges() loads both tables for the given stores and matches them in memory; the
 * time lookups query the windows alone. The store filter of them all is built by isOneOf().
 */
#include "db/models/master/shop/MstPrizeExchangeModel.h"

#include <algorithm>
#include <map>

#include "framework/core/UtilityForDateTime.h"

using Constraint = MstPrizeExchangeConstraintModel;
using Model = MstPrizeExchangeModel;
using UtilityForDateTime::getUnsetTime;

static litesql::Expr isOneOf(const litesql::FieldType& column, Model::StoreTypes storeTypes) {
    // Starts empty and relies on an empty expression dropping out of the first ||; if it counted
    // as true, each store would match.
    litesql::Expr condition;
    for (const char* const type : storeTypes) {
        condition = condition || column == type;
    }
    return condition;
}

std::vector<Model::Offer> Model::getCurrentExchanges(int64_t now, StoreTypes storeTypes,
                                                     std::optional<int64_t> eventId) {
    // Closed windows are loaded as well. Without them, an exchange whose sale is over would look
    // like one that has no window and is always on sale.
    std::map<int, std::vector<Constraint>> constraints;
    for (const Constraint& constraint :
         findRows<Constraint>(isOneOf(Constraint::StoreType, storeTypes)).all()) {
        constraints[constraint.prizeExchangeId].push_back(constraint);
    }
    // Without an event id there is no restriction, so the exchanges of all events come along.
    const litesql::Expr isOfEvent = eventId ? SpecificEventId == *eventId : litesql::Expr();
    std::vector<Offer> offers;
    for (const Model& exchange : findRows<Model>(isOneOf(StoreType, storeTypes) && isOfEvent)
                                     .orderByDescending(Priority)
                                     .orderByDescending(ServerId)
                                     .all()) {
        // [] adds an empty list for an exchange without windows, which the check below takes as
        // always on sale.
        const std::vector<Constraint>& windows = constraints[exchange.serverId];
        const auto open = std::ranges::find_if(
            windows, [&](const Constraint& window) { return isOpen(now, window); });
        if (windows.empty()) {
            offers.push_back({exchange, std::nullopt});
        } else if (open != windows.end()) {
            // Only the first open window goes into the offer, so an exchange appears once even if
            // several are open. With windows but none open, it is left out.
            offers.push_back({exchange, *open});
        }
    }
    return offers;
}

int64_t Model::getNextStart(int64_t now, StoreTypes storeTypes) {
    return findRows<Constraint>(isOneOf(Constraint::StoreType, storeTypes) &&
                                Constraint::StartAt > now)
        .orderBy(Constraint::StartAt)
        .first(&Constraint::startAt, litesql::DateTime(getUnsetTime()))
        .timeStamp();
}

// Compares the end only, so a window that has yet to begin counts too.
int64_t Model::getNextEnd(int64_t now, StoreTypes storeTypes) {
    return findRows<Constraint>(isOneOf(Constraint::StoreType, storeTypes) &&
                                Constraint::EndAt > now)
        .orderBy(Constraint::EndAt)
        .first(&Constraint::endAt, litesql::DateTime(getUnsetTime()))
        .timeStamp();
}

// Unlike the two above, this looks only at windows open now. If two are open, begun at 100 and at
// 200, it gives 200.
int64_t Model::getLastStart(int64_t now, StoreTypes storeTypes) {
    return findRows<Constraint>(isOneOf(Constraint::StoreType, storeTypes) &&
                                isOpen<Constraint>(now))
        .orderByDescending(Constraint::StartAt)
        .first(&Constraint::startAt, litesql::DateTime(getUnsetTime()))
        .timeStamp();
}

std::optional<Model> Model::createPrizeExchangeModel(int exchangeId) {
    return findRows<Model>(ServerId == exchangeId).first();
}

bool Model::hasMapGameExchanges() {
    return findRows<Model>(StoreType == STORE_TYPE_MAP_GAME_EVENT).isExist();
}

bool Model::hasZurovezEraroExchanges() {
    return findRows<Model>(StoreType == STORE_TYPE_ZUROVEZ_ERARO).isExist();
}

// Any store other than the two coin stores gives GASHA_COIN_TYPE_NONE.
Model::GASHA_COIN_TYPE Model::getGashaCoinType() const {
    return storeType == STORE_TYPE_GASHA_COIN_RED      ? GASHA_COIN_TYPE_RED
           : storeType == STORE_TYPE_GASHA_COIN_SILVER ? GASHA_COIN_TYPE_SILVER
                                                       : GASHA_COIN_TYPE_NONE;
}
