/*
 * Decides which parts of the player's data a start asks for, and how. An entry of the table in
 * syncMembers joins a condition on the SyncNeeds with a request, and some entries add a check for
 * tables marked after a lost reply. The requests share one shape of agent, callback and batch tag,
 * so that they can be chained with inTurn or made by download and still fit the table. The order
 * of the table is only an order of sending. Where a request must see the effect of another, the
 * two are therefore chained within one entry.
 */
#include "data/start/SyncMembers.h"

#include "data/account/PlayerTitle.h"
#include "data/arena/ArenaChange.h"
#include "data/arena/ArenaSeason.h"
#include "data/character/CharacterBox.h"
#include "data/deck/ArenaDecks.h"
#include "data/festival/FestivalStocks.h"
#include "data/news/AppInformationDataManager.h"
#include "data/quest/QuestRequests.h"
#include "data/social/FellowNews.h"
#include "data/social/FriendSync.h"
#include "data/social/Invitations.h"
#include "data/social/UserAllianceDataManager.h"
#include "data/start/EventResults.h"
#include "data/trail/TrailTop.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserDataSync.h"
#include "data/user/UserEffectPencilItemManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/SettingAchievementModel.h"
#include "db/models/user/TutorialModel.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserConditionModel.h"
#include "db/models/user/UserMapGameLibraryModel.h"
#include "db/models/user/UserModel.h"
#include "db/models/user/UserQuestModel.h"
#include "db/models/user/UserScenarioModel.h"
#include "db/models/user/UserShipModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/PlayGameService.h"
#include "net/http/PagedCall.h"
#include "net/session/Consent.h"

namespace {

using Sync = std::function<void(RZHttpAgent&, AsyncCallback, int)>;

// Bounds of the tutorial progress between which wantsCharacters holds the list back. The lower one
// is excluded and the upper one included: 1 to 97 are held back, 0 and 98 are not.
constexpr int kFirstDraw = 0;
constexpr int kSecondDraw = 97;  // until then the tutorial shows characters of its own

// ---- conditions ----

bool never(const SyncNeeds&) {
    // For an entry that no start asks for by its needs. Such an entry can still be reached through
    // its isMarked check.
    return false;
}

bool always(const SyncNeeds&) {
    return true;
}

// The hold of the tutorial covers only the wishes of this start, as the test for a clean table
// stands outside the bracket. At progress 50 a full sync leaves a clean table alone, but a table
// that is not clean is fetched all the same.
bool wantsCharacters(const SyncNeeds& needs) {
    const int progress = TutorialProgress::get();
    const bool isHeldBack = progress > kFirstDraw && progress <= kSecondDraw;
    return (!isHeldBack && (needs.isFull || needs.hasNewCharacters)) ||
           !UserCharacterModel::isClean();
}

// syncCharacters does an open merge itself, so this entry sends the merge alone only when the
// characters are not wanted. Without the second half, one start would ask for the same merge
// twice.
bool wantsOnlyMerge(const SyncNeeds& needs) {
    return !UserConditionModel::isMergeCharacterComplete() && !wantsCharacters(needs);
}

// Tied to the characters, so that a full sync which holds the character list back does not bring
// the crews either.
bool wantsArenaCrews(const SyncNeeds& needs) {
    return needs.isFull && wantsCharacters(needs);
}

// Unlike wantsCharacters this has no hold for the tutorial, so this table can be fetched while the
// character list is still held back.
bool wantsLogbook(const SyncNeeds& needs) {
    return needs.isFull || needs.hasNewCharacters || !UserCharacterDictionaryModel::isClean();
}

bool wantsShips(const SyncNeeds& needs) {
    return needs.isFull || !UserShipModel::isClean();
}

// The versions are compared for being unequal, not for their order, so a step back to an older
// version asks for the friends as well as an update does.
bool wantsFriends(const SyncNeeds& needs) {
    return needs.isFull || needs.isMigrating ||
           FriendModel::getLastSyncAppVersion() != KorvelCommon::m_application_version;
}

bool wantsAchievements(const SyncNeeds& needs) {
    return needs.isFull || UserDataSync::isNeedSyncUserAchievement();
}

// Who has come from another device has chosen his title there.
bool wantsTitle(const SyncNeeds&) {
    return SettingAchievementModel::isChosen() || TutorialProgress::isInTutorial();
}

bool wantsMissions(const SyncNeeds& needs) {
    return needs.isFull || UserDataSync::isNeedSyncUserMissions();
}

// Shared by the entries for quests, scenarios and time limit events. One of the two tables not
// being clean is enough to fetch all three again.
bool wantsQuests(const SyncNeeds& needs) {
    return needs.isFull || needs.isMigrating || needs.hasNewQuests || !UserQuestModel::isClean() ||
           !UserScenarioModel::isClean();
}

bool wantsMapGames(const SyncNeeds& needs) {
    return needs.isFull || needs.isMigrating || needs.hasNewMapGames ||
           !UserMapGameLibraryModel::isClean();
}

bool wantsTutorials(const SyncNeeds& needs) {
    return needs.isFull || needs.isMigrating;
}

bool isMigrating(const SyncNeeds& needs) {
    return needs.isMigrating;
}

// True as soon as one of the models has an open update. Each list of models gives a plain function
// without captures, which is what lets it stand as the function pointer isMarked of a SyncMember.
template <class... Models>
bool isMarked() {
    return ((Models::getOpenUpdates() > 0) || ...);
}

// For members whose tables have no marks of their own.
constexpr auto isAnythingMarked =
    isMarked<UserModel, UserCharacterModel, UserCharacterDictionaryModel, UserShipModel,
             UserQuestModel, UserScenarioModel, UserMapGameLibraryModel>;

// ---- requests ----

// The second goes out once the first has ended well.
Sync inTurn(const Sync& first, const Sync& second) {
    // Both parts are captured by value, because the returned function runs after the arguments of
    // inTurn are gone. Both requests carry the batch tag of the caller.
    return [=](RZHttpAgent& agent, AsyncCallback done, int batchTag) {
        first(
            agent,
            [=](RZHttpAgent& same, ASYNC_RESULT result) {
                // Either branch hands done on once: a failure of the first goes straight to it,
                // and the second is then not sent. Chains can be nested. In inTurn(inTurn(a, b),
                // c) a failure of a skips b and c, and c goes out only after b has succeeded.
                result == ASYNC_RESULT_SUCCESS ? second(same, done, batchTag) : done(same, result);
            },
            batchTag);
    };
}

// For tables that need nothing beyond the download itself. The path and the list name are kept as
// bare pointers, so they have to be literals or live as long as the returned function.
template <class Model>
Sync download(const char* path, const char* listName) {
    return [=](RZHttpAgent& agent, AsyncCallback done, int batchTag) {
        downloadTable<Model>(agent, {path, listName, batchTag}, std::move(done));
    };
}

void syncLoginBonus(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](yajl_val reply) {
        AppInformationDataManager::getInstance().saveLoginBonus(reply);
        // The -1 stands for a reply without this field. A stamina of 0 is a real value and is
        // taken over, while a missing one leaves what TrailTop holds.
        const int64_t stamina =
            ServerObject(reply).integer("trail_event_stamina_after_recovery", -1);
        if (stamina != -1) {
            TrailTop::getInstance().stamina = static_cast<int>(stamina);
        }
    };
    callServer(agent, {.path = "/users/total_login_bonus.json", .batchTag = batchTag}, read,
               std::move(done));
}

void syncHelpersPoints(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](yajl_val reply) {
        AppInformationDataManager::getInstance().saveQuestSupportInfo(reply);
    };
    callServer(agent, {.path = "/users/quest_support_info.json", .batchTag = batchTag}, read,
               std::move(done));
}

void downloadCharacters(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // The last argument looks at none of the replies. It is there to clear CharacterBox, so that
    // what it held before the new list does not stay.
    downloadTable<UserCharacterModel>(agent, {"/user_characters.json", "user_characters", batchTag},
                                      std::move(done),
                                      [](const std::vector<JsonTree>&) { CharacterBox::clear(); });
}

// After a merge, since beside it the list could still have the characters as they were.
void syncCharacters(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // Asked when the request starts and not when the table is built, so a merge that was completed
    // in the meantime is not sent again. If the merge fails, the chain ends there and the list is
    // not fetched.
    const Sync sync = UserConditionModel::isMergeCharacterComplete()
                          ? Sync(downloadCharacters)
                          : inTurn(UserDataSync::syncMergeCharacter, downloadCharacters);
    sync(agent, std::move(done), batchTag);
}

void syncArena(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    ArenaSeason::getInstance().sync(agent, std::move(done), batchTag);
}

void syncArenaCrews(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    ArenaDecks::getInstance().fetch(agent, std::move(done), batchTag);
}

// Whoever has raised a ship elsewhere was taught there.
void noteShipLessons(const std::vector<JsonTree>& replies) {
    constexpr int kFirstShip = 1;
    constexpr int kSecondShip = 2;
    TutorialModel row = TutorialModel::getRow();
    // Kept for the comparison after the loop, so that the row is written only when a lesson was
    // really added and not at every download of the ships.
    const auto before = std::pair(bool(row.isShipTutorialEnd), bool(row.isShipRecommendEnd));
    for (const JsonTree& reply : replies) {
        for (const yajl_val entry : ServerObject(reply).items("user_ships")) {
            const ServerObject ship(entry);
            const int64_t kind = ship.integer("ship_id");
            // Level 1 is no sign of raising, so a ship counts from level 2 on. The first ship at
            // level 5 sets the first flag only, the second ship at level 5 sets both, and any
            // other ship sets none. A flag that is already set is never taken back here.
            if (ship.integer("level") > 1 && (kind == kFirstShip || kind == kSecondShip)) {
                row.isShipTutorialEnd = true;
                row.isShipRecommendEnd = row.isShipRecommendEnd || kind == kSecondShip;
            }
        }
    }
    if (before != std::pair(bool(row.isShipTutorialEnd), bool(row.isShipRecommendEnd))) {
        row.update();
    }
}

void syncShips(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    downloadTable<UserShipModel>(agent, {"/user_ships.json", "user_ships", batchTag},
                                 std::move(done), noteShipLessons);
}

void syncCooperationTutorial(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](yajl_val reply) {
        // The default is true, so a reply without the field changes nothing. Only a clear false
        // ends the lesson in the local row, and nothing here opens it again.
        if (!ServerObject(reply).flag("is_cooperation_tutee", true)) {
            TutorialModel row = TutorialModel::getRow();
            row.isCooperationTutorialEnd = true;
            row.update();
        }
    };
    callServer(agent, {.path = "/users/tutorial_progress.json", .batchTag = batchTag}, read,
               std::move(done));
}

void unlockPhoneAchievements(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](yajl_val reply) {
        for (const yajl_val code : ServerObject(reply).items("google_play_service_codes")) {
            const std::string id = ServerObject(code).text("unlock_id");
            // Entries without an id are passed over, and so are all while the player is not signed
            // in, since there is no account then to unlock them for. As each start asks for the
            // codes anew, they can still be unlocked later if the server lists them again.
            if (!id.empty() && lussetBase::PlayGameService::IsSignedIn()) {
                lussetBase::PlayGameService::UnlockAchievement(id.c_str());
            }
        }
    };
    callServer(agent,
               {.path = "/users/google_play_service_codes.json",
                .batchTag = batchTag,
                .needsReply = false},
               read, std::move(done));
}

void syncLimitBreakItems(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    UserLimitBreakItemManager::getInstance().syncUserLimitBreakItemData(agent, std::move(done),
                                                                        batchTag);
}

void syncItems(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    UserDataManager::getInstance().syncUserStaminaRecoveryMeatItems(agent, std::move(done),
                                                                    batchTag);
}

void syncEffectPencils(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    UserEffectPencilItemManager::getInstance().syncUserEffectPencilItemData(agent, std::move(done),
                                                                            batchTag);
}

// These replace the lists that gifts of errands are added to, so they come after them.
void syncItemLists(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // Takes the results of the first two requests, so that done is called by the last one alone. A
    // chain that waits for this step would otherwise go on three times.
    const auto isPart = [](RZHttpAgent&, ASYNC_RESULT) {};
    syncLimitBreakItems(agent, isPart, batchTag);
    syncItems(agent, isPart, batchTag);
    syncEffectPencils(agent, std::move(done), batchTag);
}

void sendTitle(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // The title is read at the moment of sending. The table is built only once, so a title read
    // there would stay the same for all later starts.
    PlayerTitle::read().send(agent, std::move(done), batchTag);
}

void syncAlliance(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    UserAllianceDataManager::getInstance().syncAllianceId(agent, std::move(done), batchTag);
}

void syncInvitations(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    Invitations::getInstance().sync(agent, std::move(done), batchTag);
}

void syncNews(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    AppInformationDataManager::getInstance().syncAppInformations(agent, std::move(done), batchTag);
}

void syncFestivalStocks(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    FestivalStocks::getInstance().sync(agent, std::move(done), batchTag);
}

void syncConsent(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    Consent::instance().syncConsentModuleInfos(agent, std::move(done), batchTag);
}

}  // namespace

std::span<const SyncMember> syncMembers() {
    // Built at the first call and kept until the program ends, so the span stays valid for whoever
    // holds it. For the same reason an entry must not capture anything that belongs to a single
    // start. What differs between starts has to come through the SyncNeeds, the arguments, or
    // state that is read when the request runs.
    static const SyncMember members[] = {
        {always, inTurn(inTurn(syncLoginBonus, UserDataSync::syncUserErrands), syncItemLists)},
        {wantsOnlyMerge, UserDataSync::syncMergeCharacter},
        {always, inTurn(syncArena, ArenaChange::sync)},
        {always, syncHelpersPoints},
        {wantsCharacters, syncCharacters, isMarked<UserCharacterModel>},
        {wantsArenaCrews, syncArenaCrews},
        {wantsLogbook,
         download<UserCharacterDictionaryModel>("/user_character_libraries.json",
                                                "user_character_libraries"),
         isMarked<UserCharacterDictionaryModel>},
        {wantsShips, syncShips, isMarked<UserShipModel>},
        {wantsFriends, inTurn(FriendSync::syncFriends, FellowNews::sync)},
        {always, FriendSync::syncAdventurers},
        {always, syncAlliance},
        {always, syncInvitations},
        {always, UserDataSync::syncUserUniqueGachaData},
        {wantsAchievements, UserDataSync::syncUserAchievements},
        {wantsQuests, QuestRequests::syncUserQuest, isMarked<UserQuestModel>},
        {wantsQuests, download<UserScenarioModel>("/user_scenarios.json", "user_scenarios"),
         isMarked<UserScenarioModel>},
        {wantsMissions, UserDataSync::syncUserMissions},
        {wantsTutorials, syncCooperationTutorial},
        {wantsMapGames,
         download<UserMapGameLibraryModel>("/user_map_game_libraries.json",
                                           "user_map_game_libraries"),
         isMarked<UserMapGameLibraryModel>},
        {wantsTitle, sendTitle},
        {never, syncItemLists, isAnythingMarked},
        {always, syncNews},
        {always, unlockPhoneAchievements},
        {wantsQuests, UserDataSync::syncUserTimeLimitEvent},
        {isMigrating, syncConsent},
        {always, UserDataSync::syncUserJewelEvent},
        {always, syncFestivalStocks},
        {always, EventResults::syncBoardGame},
        {always, EventResults::syncFestival},
        {always, EventResults::syncArenaEvent},
        {always, EventResults::syncRunGame},
        {always, EventResults::receiveRaidRewards},
    };
    // An entry without a third part has a null isMarked, so the pointer has to be tested before it
    // is called. The entry with never is the opposite case: the first entry brings the item lists
    // at each start already, and this one is there for an open update in one of the seven tables
    // of isAnythingMarked.
    return members;
}
