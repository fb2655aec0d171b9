#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <typeinfo>

#include "framework/core/Log.h"
#include "ui/frame/HeaderType.h"
#include "ui/scene/RZSceneBase.h"

struct CharacterVisit;
namespace ArenaOpponents {
struct Computer;
}
struct FullBox;
struct ReinforceContext;
enum class GrowthWay;
struct MapGoal;
struct SeaArrival;

// The way to a screen for callers that lie in rooms below it.
template <class... Arguments>
class ScreenEntry {
public:
    constexpr explicit ScreenEntry(const char* name) : m_name(name) {}

    // The application says which screen it is.
    template <class Screen>
    void leadTo() {
        m_type = &typeid(Screen);
        m_make = [](Arguments... arguments) -> RZSceneBase* { return new Screen(arguments...); };
    }

    // The same where it depends on the arguments; null leads nowhere.
    void leadBy(std::function<RZSceneBase*(Arguments...)> make) { m_make = std::move(make); }

    bool isThere() const { return m_make != nullptr; }
    // A new screen for one of the changes of scene; null where nobody has said which.
    RZSceneBase* create(Arguments... arguments) const {
        if (!m_make) {
            logMessage(LogLevel::Warning, "ScreenEntry", "no way to: %s", m_name);
            return nullptr;
        }
        return m_make(arguments...);
    }
    // Whether the scene is one of them already.
    bool isAt(const RZSceneBase& scene) const { return m_type && *m_type == typeid(scene); }

private:
    const char* m_name;
    const std::type_info* m_type = nullptr;
    std::function<RZSceneBase*(Arguments...)> m_make;
};

// Events have errands of their own, which come first for who comes from there.
enum class ErrandEntrance { Anywhere, CoopEvent, Trail, ArenaEvent, RunGame };

// The operators' pages of news.
enum class NoticePage {
    Operators,
    Campaigns,
    OldEvents,
    SuperEvolutions,
    BoardGame,
    NextBoardGame,  // the same in the place of the event, while none is on
};

// Their page about a season of the arena; 0 is the one that is held.
struct ArenaNews {
    int64_t seasonId = 0;
    bool isAtRules = false;  // where the page opens
    // Buttons that lead there, not for who comes from there.
    bool leadsToArena = true;
    bool leadsToRanking = true;
};

// What the player does with what he drew at a festival.
enum class StockUse {
    View,
    Choose,  // he has drawn more than he may keep
    Receive,
};

// Texts that the law or the operators ask for.
enum class Document {
    AboutCheating,
    Copyright,
    Consent,  // the player's privacy options
    Credits,
    FundSettlement,
    CommercialTransactions,
    EnabledDevices,
};

namespace ScreenEntries {

// Why the player comes home.
enum CREATE_FROM : int {
    CREATE_FROM_SCREEN = 1,
    CREATE_FROM_LOGIN = 2,
    CREATE_FROM_CHARACTER_CHANGE = 3,
};

inline ScreenEntry<CREATE_FROM> home{"home screen"};
// Where the player comes from, and whether it opens by itself.
inline ScreenEntry<ErrandEntrance, bool> errands{"errands"};
// Which page, and whether the footer leads on from there.
inline ScreenEntry<NoticePage, bool> noticePage{"a page of news"};
// The words by which characters are searched; those chosen so far, and who gets the choice.
inline ScreenEntry<const std::set<int64_t>&, const std::function<void(const std::set<int64_t>&)>&>
    characterTags{"choice of words for characters"};
inline ScreenEntry<const ArenaNews&> arenaNews{"news of the arena"};
inline ScreenEntry<Document> document{"a document"};
// Where a button of the menu of growth leads the context's base; null where he can't go.
inline ScreenEntry<GrowthWay, const std::shared_ptr<ReinforceContext>&> growth{"growth"};
inline ScreenEntry<> characterTrade{"where characters are exchanged"};
// Characters and stories that the player has met.
inline ScreenEntry<> logbook{"the logbook"};
inline ScreenEntry<> gashaBar{"gacha"};
inline ScreenEntry<> gashaMedals{"list of the medals for gachas"};
// Of one gacha, by its id.
inline ScreenEntry<int64_t> gashaRates{"chances in a gacha"};
inline ScreenEntry<StockUse> festivalStocks{"stocks of the festival"};
inline ScreenEntry<> messages{"messages"};
inline ScreenEntry<const MapGoal&> areaMap{"quest map"};
inline ScreenEntry<> worldMap{"world map"};
// After a voyage's quest, whose missions open there again.
inline ScreenEntry<const SeaArrival&> voyageMissions{"missions of a voyage"};
inline ScreenEntry<> colosseumSchedule{"schedule of the colosseum"};
// Of one character.
inline ScreenEntry<int, HEADER_TYPE> combinations{"combinations of a character"};
inline ScreenEntry<> coopCaptains{"captains for the co-op event"};
inline ScreenEntry<> coopCaptainLesson{"the lesson about captains for the co-op event"};
inline ScreenEntry<> coopQuests{"quests of the co-op event"};
// Friends, with what makes the screen behind them.
inline ScreenEntry<const std::function<RZSceneBase*()>&> friendsOfEvent{
    "friends, from the co-op event"};
// For a player who holds more characters than he has room for.
inline ScreenEntry<const FullBox&> fullBox{"full box of characters"};
// Sells room for more characters; with what makes the screen to which the player comes back.
inline ScreenEntry<const std::function<RZSceneBase*()>&> largerBox{"a larger box of characters"};
// These two call back when the player has returned from them.
inline ScreenEntry<const FastDelegate0&> jewelShop{"shop for jewels"};
inline ScreenEntry<const FastDelegate0&> importantNews{"important news"};
// The alliance's members as they stand in the arena's event; what makes the screen behind it.
inline ScreenEntry<const std::function<RZSceneBase*()>&> arenaEventMembers{
    "members in the arena's event"};
// The same in a raid.
inline ScreenEntry<const std::function<RZSceneBase*()>&> raidMembers{"members in a raid"};
// For the raid of this number; 0 is the one that runs.
inline ScreenEntry<int> raidCrews{"crews for a raid"};
// Comes over a screen; the function is called when that is seen again.
inline ScreenEntry<const std::function<void()>&> allianceList{"list of alliances"};
// The game from its very beginning.
inline ScreenEntry<> opening{"the opening"};
// Where a new player is in his first steps.
inline ScreenEntry<> tutorial{"the tutorial"};
// Work that was interrupted when the game ended last time.
inline ScreenEntry<> resumedBattle{"an interrupted battle that goes on"};
inline ScreenEntry<> resumedQuestResult{"a quest's result that was broken off"};
// Where the crew stands on its trail.
inline ScreenEntry<> trailMap{"map of a trail"};
// Whom the player meets on a trail. He must fight him, or only looks.
inline ScreenEntry<const ArenaOpponents::Computer&, bool> trailOpponent{"opponent on a trail"};
inline ScreenEntry<> resumedArenaFight{"an interrupted fight of the arena that goes on"};
inline ScreenEntry<> resumedGrandPartyMatch{"an interrupted match of the grand party"};
inline ScreenEntry<> resumedReinforcement{"the open choice after a power-up"};
inline ScreenEntry<> resumedAutoReinforcement{"what an automatic power-up has brought"};
inline ScreenEntry<> resumedDockyard{"a ship that was being raised or modified"};
// Only as long as there is something to learn there; then it leads back.
inline ScreenEntry<> shipLesson{"the dockyard's lessons"};
// Opened by CharacterVisit::open.
inline ScreenEntry<const CharacterVisit&> characterDetail{"details of a character"};

}  // namespace ScreenEntries
