/*
 * Binds the entries of ScreenEntries, WaysOut, FooterOverlay and BootEntry to the classes and
 * functions that build what they open, all in one function that builds no scene itself. Two forms
 * occur: leadTo names a scene class, leadBy hands over a function where a choice or a conversion
 * of arguments comes first. Such a function runs when its screen is asked for, so what it reads is
 * the state of that moment. One scene class may stand behind several entries, which matters when
 * its constructor changes.
 */
#include "app/Screens.h"

#include "app/boot/InitializeScene.h"
#include "app/opening/OpeningScene.h"
#include "app/tutorial/TutorialRoad.h"
#include "data/boardgame/BoardRecord.h"
#include "scenes/arena/ArenaConfirmScene.h"
#include "scenes/arena/ArenaEventScene.h"
#include "scenes/arena/ArenaHomeScene.h"
#include "scenes/arena/FightStartScene.h"
#include "scenes/arena/GrandPartyScene.h"
#include "scenes/arena/PartyConfirmScene.h"
#include "scenes/boardgame/BoardAreasScene.h"
#include "scenes/boardgame/BoardScene.h"
#include "scenes/character/CharacterBoxScene.h"
#include "scenes/character/CharacterDetailScene.h"
#include "scenes/character/CharacterSaleScene.h"
#include "scenes/character/CharacterTagSelectScene.h"
#include "scenes/character/CollectionScene.h"
#include "scenes/character/CoopCaptainLesson.h"
#include "scenes/character/FullBoxScene.h"
#include "scenes/character/LargerBoxScene.h"
#include "scenes/colosseum/ColosseumScheduleScene.h"
#include "scenes/coop/CoopQuestScene.h"
#include "scenes/coop/CoopTopScene.h"
#include "scenes/deck/CombinationScene.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/errand/ErrandScene.h"
#include "scenes/festival/FestivalStocksScene.h"
#include "scenes/gacha/GashaMedalsScene.h"
#include "scenes/gacha/GashaRateMenuScene.h"
#include "scenes/gacha/SelectableBarScene.h"
#include "scenes/growth/AutoReinforceResultScene.h"
#include "scenes/growth/EvolutionSelectScene.h"
#include "scenes/growth/GrowthPickScenes.h"
#include "scenes/growth/GrowthWays.h"
#include "scenes/growth/LogbookScene.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "scenes/growth/ReinforceResultScene.h"
#include "scenes/home/AdventureMenuLayer.h"
#include "scenes/home/CharacterMenuLayer.h"
#include "scenes/home/FriendMenuLayer.h"
#include "scenes/home/MyPageScene.h"
#include "scenes/home/VoyageReturnLayer.h"
#include "scenes/home/ZurovezEraroMenuLayer.h"
#include "scenes/island/MiningIslandScene.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/map/EventOpenSelectScene.h"
#include "scenes/menu/ChangeUserNameScene.h"
#include "scenes/menu/DocumentScene.h"
#include "scenes/menu/LinkAccountScene.h"
#include "scenes/menu/MiscMenuScene.h"
#include "scenes/news/ArenaNewsScene.h"
#include "scenes/news/NoticePageScene.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/questresult/QuestResultScene.h"
#include "scenes/raid/BoxGachaScene.h"
#include "scenes/raid/RaidCrews.h"
#include "scenes/raid/RaidScene.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/rungame/RunGameScene.h"
#include "scenes/ship/DockyardScene.h"
#include "scenes/ship/ShipLessons.h"
#include "scenes/shop/CharacterTradeScene.h"
#include "scenes/shop/ConfirmAgeScene.h"
#include "scenes/shop/ExchangeEntranceScene.h"
#include "scenes/shop/ExchangeStoreScene.h"
#include "scenes/social/AllianceListScene.h"
#include "scenes/social/AllianceTopScene.h"
#include "scenes/social/FriendListScene.h"
#include "scenes/social/FriendSearchScene.h"
#include "scenes/social/ImportantNewsScene.h"
#include "scenes/social/InboxScene.h"
#include "scenes/social/MemberListScene.h"
#include "scenes/trail/TrailMapScene.h"
#include "scenes/trail/TrailTopScene.h"
#include "scenes/world/WorldMapScene.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

// Has to run before an entry is used. BackupRecoveryLayer, for one, asks isThere() of a record's
// entry and passes the record over if the answer is no, so a binding dropped here can silently
// keep a battle or a voyage from being offered.
void registerScreens() {
    // The launch type comes from whoever starts the boot and goes unchanged into the scene; each
    // call builds a new one.
    BootEntry::setMaker([](BootEntry::LAUNCH_TYPE type) { return new InitializeScene(type); });

    // The create functions are handed over uncalled, so no layer exists until its maker is run.
    // Each must keep a signature that setMaker accepts.
    FooterOverlay::setMaker(FOOTER_OVERLAY_ADVENTURE, AdventureMenuLayer::create);
    // The arena's footer menu has a class name without "Arena" in it; this line is the place to
    // find which layer belongs to the overlay.
    FooterOverlay::setMaker(FOOTER_OVERLAY_ARENA, ZurovezEraroMenuLayer::create);
    FooterOverlay::setMaker(FOOTER_OVERLAY_CHARACTER, CharacterMenuLayer::create);
    FooterOverlay::setMaker(FOOTER_OVERLAY_FRIENDS, FriendMenuLayer::create);
    FooterOverlay::setMaker(FOOTER_OVERLAY_INTERRUPTION, VoyageReturnLayer::create);

    // Screens by their names; some take arguments.
    ScreenEntries::allianceList.leadTo<AllianceListScene>();
    ScreenEntries::areaMap.leadTo<AreaMapScene>();
    // A lambda is needed because the constructor takes what inArenaEvent() makes of "back", not
    // "back" itself. The argument is a function that returns a scene, so the scene behind it
    // needn't exist while the list is being opened.
    ScreenEntries::arenaEventMembers.leadBy([](const std::function<RZSceneBase*()>& back) {
        return new MemberListScene(MemberListScene::inArenaEvent(back));
    });
    ScreenEntries::arenaNews.leadTo<ArenaNewsScene>();
    ScreenEntries::characterDetail.leadTo<CharacterDetailScene>();
    ScreenEntries::characterTags.leadTo<CharacterTagSelectScene>();
    ScreenEntries::characterTrade.leadTo<CharacterTradeScene>();
    ScreenEntries::colosseumSchedule.leadTo<ColosseumScheduleScene>();
    ScreenEntries::combinations.leadTo<CombinationScene>();
    // A function stands here in place of a class, so the choice of what to build stays with
    // createCoopCaptainLesson and is made at each opening.
    ScreenEntries::coopCaptainLesson.leadBy(createCoopCaptainLesson);
    ScreenEntries::coopCaptains.leadTo<CoopCaptainsScene>();
    ScreenEntries::coopQuests.leadTo<CoopQuestScene>();
    ScreenEntries::document.leadTo<DocumentScene>();
    ScreenEntries::errands.leadTo<ErrandScene>();
    ScreenEntries::festivalStocks.leadTo<FestivalStocksScene>();
    // FriendListScene also stands behind WayOut::Friends below; a change to how it is constructed
    // has to suit both entries.
    ScreenEntries::friendsOfEvent.leadTo<FriendListScene>();
    ScreenEntries::fullBox.leadTo<FullBoxScene>();
    ScreenEntries::gashaBar.leadTo<SelectableBarScene>();
    ScreenEntries::gashaMedals.leadTo<GashaMedalsScene>();
    ScreenEntries::gashaRates.leadTo<GashaRateMenuScene>();
    ScreenEntries::growth.leadBy(GrowthWays::create);
    ScreenEntries::home.leadTo<MyPageScene>();
    ScreenEntries::importantNews.leadTo<ImportantNewsScene>();
    // The age confirmation is bound here, not a shop scene. WayOut::Shop leads to the same class,
    // so both ways begin with it; changing just one would let the other start differently.
    ScreenEntries::jewelShop.leadTo<ConfirmAgeScene>();
    ScreenEntries::largerBox.leadTo<LargerBoxScene>();
    ScreenEntries::logbook.leadTo<LogbookScene>();
    ScreenEntries::messages.leadTo<InboxScene>();
    ScreenEntries::noticePage.leadTo<NoticePageScene>();
    ScreenEntries::opening.leadTo<OpeningScene>();
    ScreenEntries::raidCrews.leadBy(RaidCrews::create);
    // Same class and same form as arenaEventMembers, but the list is set up by inRaid().
    // Exchanging the two helpers would still compile and show the wrong members.
    ScreenEntries::raidMembers.leadBy([](const std::function<RZSceneBase*()>& back) {
        return new MemberListScene(MemberListScene::inRaid(back));
    });
    // The recovery of the boot opens the resumed fight, battle, match, results and dockyard
    // through create() without arguments. Nothing is handed over, so these scenes must be
    // constructible from nothing and find their state in what was kept.
    ScreenEntries::resumedArenaFight.leadTo<ResumedFightScene>();
    ScreenEntries::resumedAutoReinforcement.leadTo<ResumedAutoReinforceScene>();
    ScreenEntries::resumedBattle.leadTo<Quest::ResumedQuestScene>();
    // Serves two kinds of kept record, a raise of the ship and a modification, so the scene can't
    // conclude from being opened here which of them is waiting.
    ScreenEntries::resumedDockyard.leadTo<DockyardScene>();
    ScreenEntries::resumedGrandPartyMatch.leadTo<ResumedMatchScene>();
    ScreenEntries::resumedQuestResult.leadTo<ResumedQuestResultScene>();
    ScreenEntries::resumedReinforcement.leadTo<ResumedReinforceScene>();
    // Gives null when no lesson is due, so whoever asks this entry must be ready to get no scene.
    // When one is due, the dockyard is built with true, unlike under its two other entries.
    ScreenEntries::shipLesson.leadBy(
        [] { return ShipLessons::isDue() ? new DockyardScene(true) : nullptr; });
    ScreenEntries::trailMap.leadTo<TrailMapScene>();
    ScreenEntries::trailOpponent.leadTo<TrailOpponentScene>();
    ScreenEntries::tutorial.leadBy(TutorialRoad::createScreen);
    // Both this entry and worldMap open WorldMapScene. The recovery also uses worldMap, to go on
    // with an open place of CampaignCatch.
    ScreenEntries::voyageMissions.leadTo<WorldMapScene>();
    ScreenEntries::worldMap.leadTo<WorldMapScene>();

    // Screens behind buttons that may be locked, by their names.
    WaysOut::entry(WayOut::Alliance).leadTo<AllianceTopScene>();
    WaysOut::entry(WayOut::AllianceArenaEvent).leadTo<ArenaEventScene>();
    // The same scene as ScreenEntries::allianceList, bound a second time because the two tables
    // are separate: a binding in one doesn't fill the other.
    WaysOut::entry(WayOut::AllianceList).leadTo<AllianceListScene>();
    WaysOut::entry(WayOut::AllianceRaid).leadTo<RaidScene>();
    WaysOut::entry(WayOut::Arena).leadTo<ArenaHomeScene>();
    WaysOut::entry(WayOut::ArenaGrandParty).leadTo<GrandPartyScene>();
    // leadTo takes a type and no value, so the ranking to be shown is made part of the type:
    // lastArena and bounty give two distinct classes from one template.
    WaysOut::entry(WayOut::ArenaLastRanking).leadTo<RankingOf<Rankings::lastArena>>();
    WaysOut::entry(WayOut::ArenaRivalMatch).leadTo<ArenaRivalsScene>();
    // The look is a template argument for the same reason as with the rankings. ARENA, RAID and
    // TREASURE are three types of one store scene, each behind its own button.
    WaysOut::entry(WayOut::ArenaShop).leadTo<ExchangeStoreOf<StoreLook::ARENA>>();
    WaysOut::entry(WayOut::ArenaSingleMatch).leadTo<ArenaComputersScene>();
    WaysOut::entry(WayOut::BeginnerGacha).leadTo<BeginnerFreeGashaBarScene>();
    // A voyage that is under way goes on.
    WaysOut::entry(WayOut::BoardGame).leadBy([]() -> RZSceneBase* {
        // Read at each opening, not at registration: with a kept record the button leads to
        // BoardScene, and after the record has ended the same button leads to BoardAreasScene. The
        // return type is spelled out because the two branches give pointers to different classes,
        // from which a lambda can't deduce one.
        if (BoardRecord::getInstance().exists()) {
            return new BoardScene;
        }
        // The recovery opens this entry for the result of an automatic voyage too, and its check
        // for that doesn't ask for a board record; without one, that path ends here as well.
        return new BoardAreasScene;
    });
    WaysOut::entry(WayOut::BountyRanking).leadTo<RankingOf<Rankings::bounty>>();
    WaysOut::entry(WayOut::ChangeName).leadTo<ChangeUserNameScene>();
    WaysOut::entry(WayOut::CharacterBox).leadTo<CharacterBoxScene>();
    WaysOut::entry(WayOut::CharacterSale).leadTo<CharacterSaleScene>();
    WaysOut::entry(WayOut::Collection).leadTo<CollectionScene>();
    WaysOut::entry(WayOut::CoopTop).leadTo<CoopTopScene>();
    WaysOut::entry(WayOut::CrewEdit).leadTo<CrewEditScene>();
    WaysOut::entry(WayOut::Dockyard).leadTo<DockyardScene>();
    WaysOut::entry(WayOut::EffectPencil).leadTo<EffectPencilSelectScene>();
    WaysOut::entry(WayOut::EventOpening).leadTo<EventOpenSelectScene>();
    WaysOut::entry(WayOut::Evolution).leadTo<EvolutionSelectScene>();
    WaysOut::entry(WayOut::FriendRequests).leadTo<FriendRequestsScene>();
    WaysOut::entry(WayOut::Friends).leadTo<FriendListScene>();
    WaysOut::entry(WayOut::FriendSearch).leadTo<FriendSearchScene>();
    WaysOut::entry(WayOut::ItemExchange).leadTo<ExchangeEntranceScene>();
    WaysOut::entry(WayOut::LimitBreak).leadTo<LimitBreakSelectScene>();
    WaysOut::entry(WayOut::LinkAccount).leadTo<LinkAccountScene>();
    WaysOut::entry(WayOut::Menu).leadTo<MiscMenuScene>();
    WaysOut::entry(WayOut::MiningIsland).leadTo<MiningIslandScene>();
    WaysOut::entry(WayOut::RaidBoxes).leadTo<BoxGachaScene>();
    WaysOut::entry(WayOut::RaidStore).leadTo<ExchangeStoreOf<StoreLook::RAID>>();
    WaysOut::entry(WayOut::Reinforcement).leadTo<ReinforceBaseSelectScene>();
    WaysOut::entry(WayOut::RunGame).leadTo<RunGameScene>();
    WaysOut::entry(WayOut::Shop).leadTo<ConfirmAgeScene>();
    WaysOut::entry(WayOut::Trail).leadTo<TrailTopScene>();
    WaysOut::entry(WayOut::TreasureStore).leadTo<ExchangeStoreOf<StoreLook::TREASURE>>();
}
