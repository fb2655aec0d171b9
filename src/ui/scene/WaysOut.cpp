#include "ui/scene/WaysOut.h"

#include <algorithm>

#include "db/models/user/TutorialContentLockUtility.h"

namespace WaysOut {
namespace {

using Unlock = MstUnlockLevelModel;

struct Way {
    WayOut way;
    // Leaves nothing below the next screen.
    bool isTop;
    Unlock::UNLOCK_CATEGORY category;
    ScreenEntry<> own;
    // Of a screen that others lead to as well.
    ScreenEntry<>* shared = nullptr;

    ScreenEntry<>& entry() { return shared ? *shared : own; }
};

Way& find(WayOut way) {
    static Way ways[] = {
        {WayOut::Alliance, false, Unlock::UNLOCK_CATEGORY_ALLIANCE, ScreenEntry<>("alliance")},
        {WayOut::AllianceArenaEvent, true, Unlock::UNLOCK_CATEGORY_ASSAULT_RUMBLE,
         ScreenEntry<>("arena event of the alliances")},
        {WayOut::AllianceRaid, false, Unlock::UNLOCK_CATEGORY_VINCLA_BATTLE,
         ScreenEntry<>("raids of the alliance")},
        {WayOut::Arena, true, Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO, ScreenEntry<>("arena")},
        {WayOut::ArenaGrandParty, true, Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO_GP,
         ScreenEntry<>("grand party of the arena")},
        {WayOut::BoardGame, false, Unlock::UNLOCK_CATEGORY_MAP_GAME, ScreenEntry<>("board game")},
        {WayOut::BountyRanking, false, Unlock::UNLOCK_CATEGORY_NONE,
         ScreenEntry<>("ranking of the bounties")},
        {WayOut::ChangeName, true, Unlock::UNLOCK_CATEGORY_NONE,
         ScreenEntry<>("change of the player's name")},
        {WayOut::CharacterBox, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("characters")},
        {WayOut::CharacterSale, false, Unlock::UNLOCK_CATEGORY_NONE,
         ScreenEntry<>("sale of characters")},
        {WayOut::Collection, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("collection")},
        {WayOut::CoopQuests, true, Unlock::UNLOCK_CATEGORY_COOP, ScreenEntry<>("co-op quests")},
        {WayOut::CrewEdit, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("crews")},
        {WayOut::Dockyard, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("dockyard")},
        {WayOut::EffectPencil, true, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("effect pencil")},
        {WayOut::EventOpening, true, Unlock::UNLOCK_CATEGORY_CHALLENGE_QUEST,
         ScreenEntry<>("opening of events")},
        {WayOut::Evolution, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("evolution")},
        {WayOut::Friends, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("friends")},
        {WayOut::Gacha, true, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>(""),
         &ScreenEntries::gashaBar},
        {WayOut::ItemExchange, false, Unlock::UNLOCK_CATEGORY_NONE,
         ScreenEntry<>("exchange of items")},
        {WayOut::LimitBreak, true, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("limit breaks")},
        {WayOut::LinkAccount, true, Unlock::UNLOCK_CATEGORY_NONE,
         ScreenEntry<>("link to another account")},
        {WayOut::Menu, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("other menu")},
        {WayOut::Messages, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>(""),
         &ScreenEntries::messages},
        {WayOut::MiningIsland, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("mining island")},
        {WayOut::QuestMap, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("quest map")},
        {WayOut::Reinforcement, false, Unlock::UNLOCK_CATEGORY_NONE,
         ScreenEntry<>("reinforcement")},
        {WayOut::RunGame, true, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("run game")},
        {WayOut::Shop, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("shop")},
        {WayOut::Trail, false, Unlock::UNLOCK_CATEGORY_NONE, ScreenEntry<>("trails")},
        {WayOut::WorldMap, true, Unlock::UNLOCK_CATEGORY_VOYAGE, ScreenEntry<>("world map")},
    };
    return *std::ranges::find(ways, way, &Way::way);
}

}  // namespace

ScreenEntry<>& entry(WayOut way) {
    return find(way).entry();
}

RZSceneBase* create(WayOut way) {
    Way& found = find(way);
    if (found.category != Unlock::UNLOCK_CATEGORY_NONE &&
        !TutorialContentLockUtility::isUnlockContentCategory(found.category)) {
        notBuilt("what a locked part of the game says");
        return nullptr;
    }
    return found.entry().create();
}

bool leave(RZSceneBase& scene, WayOut way) {
    RZSceneBase* next = create(way);
    return next && (find(way).isTop ? scene.topScene(next) : scene.replaceScene(next));
}

}  // namespace WaysOut
