/*
 * Works out what a leader is worth in a co-op battle: a base row chosen by the style of the shown
 * form and the level of the whole character, with his raises added. One overload takes the raises
 * he has, the other takes them from the caller, so that a raise can be previewed. sumForTwo() uses
 * these figures for the leader and the usual ones for the others.
 */
#include "data/coop/CoopFigures.h"

#include <algorithm>

#include "data/deck/Deck.h"
#include "db/models/master/coop/MstCoopStatusModel.h"

std::optional<CoopFigures> getCoopFigures(const CharacterDataDetail& shown,
                                          const CharacterDataDetail& whole) {
    return getCoopFigures(
        shown, whole,
        {whole.getCoopPlusStamina(), whole.getCoopPlusAttack(), whole.getCoopPlusHealing()});
}

std::optional<CoopFigures> getCoopFigures(const CharacterDataDetail& shown,
                                          const CharacterDataDetail& whole,
                                          const CoopFigures& plus) {
    constexpr int kHealth = 5;
    constexpr int kAttack = 2;
    const auto status = MstCoopStatusModel::loadCoopStatus(shown.piratesStyle, whole.level);
    if (!status) {
        return std::nullopt;
    }
    // A point of health counts 5, of attack 2, of restoration 1: stamina 1000 with healthPlus 10
    // and plus.health 20 gives 1000 + 5 * 30 = 1150.
    return CoopFigures{status->stamina + kHealth * (whole.healthPlus + plus.health),
                       status->attack + kAttack * (whole.attackDamagePlus + plus.attack),
                       status->healing + whole.restorationPlus + plus.restoration};
}

CoopCrewSums sumForTwo(const Deck& crew) {
    CoopCrewSums sums;
    const DeckCharacter& leader = crew.getMultiBattleLeaderCharacterData();
    for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
        const DeckCharacter& member = crew.getCharacterData(slot);
        // The leader is left out here because his co-op figures are added below; otherwise he
        // would count twice.
        if (member && member != leader) {
            sums.health += member->health;
            sums.restoration += member->restoration;
        }
    }
    if (const auto figures = leader ? getCoopFigures(*leader, *leader) : std::nullopt) {
        sums.health += figures->health;
        sums.restoration += figures->restoration;
    }
    // Cut off only after all are added, so a negative member first lowers the others: 30 and -50
    // give 0, not 30.
    sums.restoration = std::max(sums.restoration, 0);
    return sums;
}
