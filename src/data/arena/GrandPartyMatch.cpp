/*
 * Stores a single match on the device and lets it back in only if its numbers are fit to be used
 * as indexes. load() drops a match that fails isValid(), so its callers needn't check ranges
 * again. clear() removes the record alone, while forget() also drops the number that the next
 * visit would report.
 */
#include "data/arena/GrandPartyMatch.h"

#include <algorithm>

#include "data/InterruptedWork.h"
#include "db/models/user/UserConditionModel.h"

namespace {

constexpr InterruptedWork<GrandPartyMatch> kMatch(RecoverModel::ZUROVEZ_ERARO_GP_MATCH);
constexpr int kLastDeck = 23;

}  // namespace

int GrandPartyMatch::count(Result result) const {
    return static_cast<int>(std::ranges::count(results, static_cast<int>(result)));
}

// getDeck() indexes the order by the fight and adds the first deck. That deck is a multiple of 3
// from 0 to 21, so the last sum is 21 + 2 = 23. The open fight is checked only if there is one.
bool GrandPartyMatch::isValid() const {
    const std::vector<int> all{0, 1, 2};
    const auto isResult = [](int each) { return each >= NOT_FOUGHT && each <= LOST; };
    return fight >= 0 && fight < FIGHTS && std::ranges::is_permutation(order, all) &&
           firstDeck >= 0 && firstDeck <= kLastDeck && firstDeck % FIGHTS == 0 &&
           std::ssize(results) == FIGHTS && std::ranges::all_of(results, isResult) &&
           std::ssize(ownPowers) == FIGHTS && std::ssize(rivalPowers) == FIGHTS &&
           (!hasOpenFight() || openFight.isValid());
}

std::optional<GrandPartyMatch> GrandPartyMatch::load() {
    auto match = kMatch.exists() ? kMatch.load() : std::nullopt;
    if (match && !match->isValid()) {
        clear();
        match.reset();
    }
    return match;
}

void GrandPartyMatch::keep() const {
    kMatch.keep(*this);
}

void GrandPartyMatch::clear() {
    kMatch.clear();
}

void GrandPartyMatch::forget() {
    UserConditionModel::updateZurovezEraroGpLostMatchId(0);
    clear();
}

void GrandPartyMatch::putAwayOthers() {
    if (!RecoverModel::load(RecoverModel::ZUROVEZ_ERARO_GP_MATCH).data.empty() &&
        !kMatch.exists()) {
        clear();
    }
}
