#include "sample/server/Arena.h"
#include "sample/server/Characters.h"
#include "sample/server/Collections.h"
#include "sample/server/CoopRooms.h"
#include "sample/server/Crews.h"
#include "sample/server/Errands.h"
#include "sample/server/Exchanges.h"
#include "sample/server/Items.h"
#include "sample/server/People.h"
#include "sample/server/Quests.h"
#include "sample/server/Rankings.h"
#include "sample/server/Ships.h"
#include "sample/server/Shop.h"
#include "sample/server/Stories.h"
#include "sample/server/Unlockings.h"
#include "sample/server/World.h"

// A line for each class that answers requests, by name.
void sample::World::addFeatures() {
    add<Arena>();
    add<Characters>();
    add<Collections>();
    add<CoopRooms>();
    add<Crews>();
    add<Errands>();
    add<Exchanges>();
    add<Items>();
    add<People>();
    add<Quests>();
    add<Rankings>();
    add<Ships>();
    add<Shop>();
    add<Stories>();
    add<Unlockings>();
}
