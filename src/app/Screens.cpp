#include "app/Screens.h"

#include "app/boot/InitializeScene.h"
#include "battle/scene/QuestScene.h"
#include "scenes/arena/ArenaConfirmScene.h"
#include "scenes/arena/ArenaEventScene.h"
#include "scenes/arena/ArenaHomeScene.h"
#include "scenes/arena/FightStartScene.h"
#include "scenes/arena/GrandPartyScene.h"
#include "scenes/arena/PartyConfirmScene.h"
#include "scenes/character/CharacterBoxScene.h"
#include "scenes/character/CharacterDetailScene.h"
#include "scenes/character/CharacterSaleScene.h"
#include "scenes/character/CharacterTagSelectScene.h"
#include "scenes/character/CollectionScene.h"
#include "scenes/character/FullBoxScene.h"
#include "scenes/character/LargerBoxScene.h"
#include "scenes/colosseum/ColosseumScheduleScene.h"
#include "scenes/deck/CombinationScene.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/errand/ErrandScene.h"
#include "scenes/home/AdventureMenuLayer.h"
#include "scenes/home/CharacterMenuLayer.h"
#include "scenes/home/FriendMenuLayer.h"
#include "scenes/home/MyPageScene.h"
#include "scenes/home/ZurovezEraroMenuLayer.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/menu/DocumentScene.h"
#include "scenes/news/ArenaNewsScene.h"
#include "scenes/news/NoticePageScene.h"
#include "scenes/questresult/QuestResultScene.h"
#include "scenes/ship/DockyardScene.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

void registerScreens() {
    BootEntry::setMaker([](BootEntry::LAUNCH_TYPE type) { return new InitializeScene(type); });

    FooterOverlay::setMaker(FOOTER_OVERLAY_ADVENTURE, AdventureMenuLayer::create);
    FooterOverlay::setMaker(FOOTER_OVERLAY_ARENA, ZurovezEraroMenuLayer::create);
    FooterOverlay::setMaker(FOOTER_OVERLAY_CHARACTER, CharacterMenuLayer::create);
    FooterOverlay::setMaker(FOOTER_OVERLAY_FRIENDS, FriendMenuLayer::create);

    // By their names, so that additions seldom meet.
    ScreenEntries::areaMap.leadTo<AreaMapScene>();
    ScreenEntries::characterDetail.leadTo<CharacterDetailScene>();
    ScreenEntries::characterTags.leadTo<CharacterTagSelectScene>();
    ScreenEntries::colosseumSchedule.leadTo<ColosseumScheduleScene>();
    ScreenEntries::combinations.leadTo<CombinationScene>();
    ScreenEntries::coopCaptains.leadTo<CoopCaptainsScene>();
    ScreenEntries::arenaNews.leadTo<ArenaNewsScene>();
    ScreenEntries::document.leadTo<DocumentScene>();
    ScreenEntries::errands.leadTo<ErrandScene>();
    ScreenEntries::fullBox.leadTo<FullBoxScene>();
    ScreenEntries::home.leadTo<MyPageScene>();
    ScreenEntries::largerBox.leadTo<LargerBoxScene>();
    ScreenEntries::noticePage.leadTo<NoticePageScene>();
    ScreenEntries::resumedBattle.leadTo<Quest::ResumedQuestScene>();
    ScreenEntries::resumedDockyard.leadTo<DockyardScene>();
    ScreenEntries::resumedQuestResult.leadTo<ResumedQuestResultScene>();

    WaysOut::entry(WayOut::CrewEdit).leadTo<CrewEditScene>();
    WaysOut::entry(WayOut::Dockyard).leadTo<DockyardScene>();
    WaysOut::entry(WayOut::CharacterBox).leadTo<CharacterBoxScene>();
    WaysOut::entry(WayOut::CharacterSale).leadTo<CharacterSaleScene>();
    WaysOut::entry(WayOut::Collection).leadTo<CollectionScene>();
    ScreenEntries::trailOpponent.leadTo<TrailOpponentScene>();
    ScreenEntries::resumedArenaFight.leadTo<ResumedFightScene>();
    ScreenEntries::resumedGrandPartyMatch.leadTo<ResumedMatchScene>();
    WaysOut::entry(WayOut::AllianceArenaEvent).leadTo<ArenaEventScene>();
    WaysOut::entry(WayOut::ArenaGrandParty).leadTo<GrandPartyScene>();
    WaysOut::entry(WayOut::Arena).leadTo<ArenaHomeScene>();
    WaysOut::entry(WayOut::ArenaRivalMatch).leadTo<ArenaRivalsScene>();
    WaysOut::entry(WayOut::ArenaSingleMatch).leadTo<ArenaComputersScene>();
}
