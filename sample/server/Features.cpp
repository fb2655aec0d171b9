/*
 * Ties the feature classes to the world. addFeatures() hands them over one after the other, and
 * lookAround() later fetches one of them, CoopLobbies, to let it do work that no request to an
 * endpoint has asked for. GameServer calls lookAround() while it serves the realtime database:
 * before a read, once the client has been noted, and after a value has been left to be written
 * when a client is gone.
 */
#include "sample/server/World.h"
#include "sample/server/features/Accounts.h"
#include "sample/server/features/Alliances.h"
#include "sample/server/features/Arena.h"
#include "sample/server/features/ArenaCourse.h"
#include "sample/server/features/ArenaEvents.h"
#include "sample/server/features/ArenaFights.h"
#include "sample/server/features/BoardVoyages.h"
#include "sample/server/features/Boards.h"
#include "sample/server/features/Campaigns.h"
#include "sample/server/features/Characters.h"
#include "sample/server/features/Collections.h"
#include "sample/server/features/CoopAdventures.h"
#include "sample/server/features/CoopLobbies.h"
#include "sample/server/features/CoopRooms.h"
#include "sample/server/features/Crews.h"
#include "sample/server/features/Errands.h"
#include "sample/server/features/Exchanges.h"
#include "sample/server/features/Facilities.h"
#include "sample/server/features/Festival.h"
#include "sample/server/features/Gachas.h"
#include "sample/server/features/GrandParties.h"
#include "sample/server/features/Growth.h"
#include "sample/server/features/Invitations.h"
#include "sample/server/features/Items.h"
#include "sample/server/features/Mails.h"
#include "sample/server/features/Newcomers.h"
#include "sample/server/features/People.h"
#include "sample/server/features/Quests.h"
#include "sample/server/features/Raids.h"
#include "sample/server/features/Rankings.h"
#include "sample/server/features/RunGames.h"
#include "sample/server/features/Ships.h"
#include "sample/server/features/Shop.h"
#include "sample/server/features/Stories.h"
#include "sample/server/features/Trails.h"
#include "sample/server/features/Unlockings.h"

void sample::World::lookAround() {
    // Taken here, as the database requests come in without the world's mutex, unlike those that
    // reach the features through World::answer().
    const std::lock_guard lock(mutex);
    get<CoopLobbies>().lookAround();
}

// A line for each class that answers requests, by name.
void sample::World::addFeatures() {
    // The lines run from top to bottom, so a class that looks for another while it is added must
    // stand below it. The order of names gives way in places, as with CoopRooms before CoopLobbies
    // or Growth before Festival; check what a class needs before sorting them.
    add<Accounts>();
    add<Arena>();
    add<ArenaCourse>();
    add<ArenaEvents>();
    add<ArenaFights>();
    add<Boards>();
    add<BoardVoyages>();
    add<Campaigns>();
    add<Characters>();
    add<Collections>();
    add<CoopAdventures>();
    add<CoopRooms>();
    add<CoopLobbies>();
    add<Crews>();
    add<Errands>();
    add<Facilities>();
    add<Growth>();
    add<Festival>();
    add<Gachas>();
    add<Exchanges>();
    add<GrandParties>();
    add<Items>();
    add<Invitations>();
    add<Mails>();
    add<Newcomers>();
    add<People>();
    // Its first members are people.
    add<Alliances>();
    add<Quests>();
    add<Raids>();
    add<Rankings>();
    add<RunGames>();
    add<Ships>();
    add<Shop>();
    add<Stories>();
    add<Trails>();
    add<Unlockings>();
}
