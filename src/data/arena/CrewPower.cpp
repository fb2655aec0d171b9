/*
 * Sums the combat power of a deck twice over, once from the characters alone and once with what
 * the rules of an event or season add. The rules are chosen first, by the kind of arena and the
 * server's time, and the sum then takes them as an argument.
 */
#include "data/arena/CrewPower.h"

#include "data/arena/ArenaSeason.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"

ArenaRules getArenaRules(ArenaKind kind, bool isOnTrail) {
    if (isOnTrail) {
        return {};
    }
    const int64_t now = Login::getServerTime();
    if (kind == ArenaKind::GrandParty) {
        // Without an event at this time the rules are default ones, as on a trail.
        const auto event = MstZurovezEraroGpModel::createBeingHeldZurovezEraroGpModel(now);
        return event ? ArenaRules(event->effectsJson) : ArenaRules();
    }
    if (kind == ArenaKind::AssaultRumble) {
        const auto event = MstAssaultRumbleEventModel::loadAssaultRumbleEvent(
            MstAssaultRumbleEventModel::getAssaultRumbleEventId(now));
        return event ? ArenaRules(event->effectsJson) : ArenaRules();
    }
    return ArenaSeason::getInstance().getRules();
}

CrewPower& CrewPower::operator+=(const CrewPower& other) {
    plain += other.plain;
    withRules += other.withRules;
    return *this;
}

CrewPower getCrewPower(const ArenaDeck& deck, const ArenaRules& rules) {
    CrewPower power;
    for (int place = 0; place < ArenaDeck::PLACES; ++place) {
        // Empty places add nothing. The rules are also told whether the deck has a leader, which
        // is the same for each member.
        if (const DeckCharacter& member = deck.at(place)) {
            power += {.plain = getCombatPower(*member),
                      .withRules = rules.getCombatPower(*member, deck.getLeader() != nullptr)};
        }
    }
    return power;
}
