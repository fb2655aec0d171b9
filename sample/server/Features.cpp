#include "sample/server/Accounts.h"
#include "sample/server/Alliances.h"
#include "sample/server/Arena.h"
#include "sample/server/ArenaCourse.h"
#include "sample/server/ArenaEvents.h"
#include "sample/server/ArenaFights.h"
#include "sample/server/BoardVoyages.h"
#include "sample/server/Boards.h"
#include "sample/server/Campaigns.h"
#include "sample/server/Characters.h"
#include "sample/server/Collections.h"
#include "sample/server/CoopAdventures.h"
#include "sample/server/CoopLobbies.h"
#include "sample/server/CoopRooms.h"
#include "sample/server/Crews.h"
#include "sample/server/Errands.h"
#include "sample/server/Facilities.h"
#include "sample/server/Growth.h"
#include "sample/server/Festival.h"
#include "sample/server/Gachas.h"
#include "sample/server/Exchanges.h"
#include "sample/server/GrandParties.h"
#include "sample/server/Invitations.h"
#include "sample/server/Items.h"
#include "sample/server/Mails.h"
#include "sample/server/Newcomers.h"
#include "sample/server/People.h"
#include "sample/server/Quests.h"
#include "sample/server/Raids.h"
#include "sample/server/Rankings.h"
#include "sample/server/RunGames.h"
#include "sample/server/Ships.h"
#include "sample/server/Shop.h"
#include "sample/server/Stories.h"
#include "sample/server/Trails.h"
#include "sample/server/Unlockings.h"
#include "sample/server/World.h"

void sample::World::lookAround() {
    const std::lock_guard lock(mutex);
    get<CoopLobbies>().lookAround();
}

// A line for each class that answers requests, by name.
void sample::World::addFeatures() {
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
