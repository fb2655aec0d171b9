/*
 * Maps each type of fight to its crews, period, mode and home, and opens the screens that follow
 * from that.
 */
#include "scenes/arena/MatchKind.h"

#include "ui/scene/ScreenEntries.h"

const MatchKind& MatchKind::of(FightType type) {
    static const MatchKind kinds[]{
        {.period = ArenaPeriod::Season},
        {.period = ArenaPeriod::Season},
        {.crews = ArenaKind::GrandParty,
         .period = ArenaPeriod::GrandParty,
         .mode = arenafight::GameMode::GrandParty,
         .home = WayOut::ArenaGrandParty},
        {.home = WayOut::Trail},
        {.crews = ArenaKind::AssaultRumble,
         .period = ArenaPeriod::Event,
         .mode = arenafight::GameMode::ArenaEvent,
         .home = WayOut::AllianceArenaEvent},
    };
    // Types count from 1, so type 3 reads kinds[2], the grand party. The table must keep the order
    // of the types.
    return kinds[static_cast<size_t>(type) - 1];
}

RZSceneBase* MatchKind::createHome() const {
    const ScreenEntry<>& entry = WaysOut::entry(home);
    // A home that is not there falls back to the general home screen.
    return entry.isThere() ? entry.create()
                           : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
}

RZSceneBase* MatchKind::createNext() const {
    // Only the trail goes on to its map, if there is one; the others return home.
    return home == WayOut::Trail && ScreenEntries::trailMap.isThere()
               ? ScreenEntries::trailMap.create()
               : createHome();
}
