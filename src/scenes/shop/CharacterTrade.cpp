/*
 * Adds up the points for the selected characters, with a bonus schedule that is read once, on
 * construction.
 */
#include "scenes/shop/CharacterTrade.h"

#include <algorithm>

#include "data/user/Login.h"
#include "db/models/master/character/MstExtraditionRateScheduleModel.h"

CharacterTrade::CharacterTrade() {
    const auto bonus = MstExtraditionRateScheduleModel::getCurrentSchedule(Login::getServerTime());
    // Without a schedule the defaults stay: nobody is raised, the rate is 1 and there is no end.
    if (bonus) {
        const auto ids = bonus->getBonusAppliedCharacterIds();
        raised = {ids.begin(), ids.end()};
        rate = static_cast<float>(bonus->rate);
        bonusEnd = bonus->endAt->timeStamp();
    }
}

bool CharacterTrade::isRaised(const CharacterDataLite& character) const {
    // A rate of 1 or less isn't presented as a bonus, although getPointsOfOne still applies it.
    return rate > 1 && raised.contains(character.characterId);
}

bool CharacterTrade::hasRaised() const {
    return std::ranges::any_of(selection.getEntries(),
                               [this](const auto& entry) { return isRaised(*entry.character); });
}

int64_t CharacterTrade::getPointsOfOne(const CharacterDataLite& character) const {
    const float ratio = raised.contains(character.characterId) ? rate : 1;
    // At a rate of 1.5, a character of 15 points brings 22, and three of them 66 instead of 67.
    return static_cast<int64_t>(static_cast<float>(character.exchangePoint) * ratio);
}

int64_t CharacterTrade::getPoints() const {
    int64_t sum = 0;
    for (const auto& [character, quantity] : selection.getEntries()) {
        sum += getPointsOfOne(*character) * quantity;
    }
    return sum;
}

bool CharacterTrade::isBonusOver() const {
    // The last second still counts as running. The rate stays in use afterwards, so the owner has
    // to ask.
    return bonusEnd > 0 && Login::getServerTime() > bonusEnd;
}
