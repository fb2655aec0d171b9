/*
 * Brings the master data onto the device and then the player's data up to date, as one chain of
 * callbacks: download, attach, open in the background, report a victory left from an earlier
 * battle, sync the player, take over what came. The player's part begins once the master database
 * is open. Two flags set at the start steer the run: one asks for validated downloads, the other
 * for a repair. A failed sync or a database that stays closed leaves the chain through
 * m_beginAgain.
 */
#include "app/boot/MasterDataStep.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "battle/actors/BattleSave.h"
#include "data/account/DataMigration.h"
#include "data/character/CharacterBox.h"
#include "data/deck/ArenaDecks.h"
#include "data/deck/DeckManager.h"
#include "data/start/RZNotificationContext.h"
#include "data/start/StartSync.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/FriendHistoryModel.h"
#include "db/models/user/UserCharacterFavoriteModel.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/core/WeakPointer.h"
#include "framework/platform/BackgroundWork.h"
#include "net/stores/LocalDatabases.h"
#include "resources/ResourceController.h"
#include "scenes/questresult/EarlierVictory.h"
#include "text/RZLanguage.h"
#include "ui/download/WatchedDownload.h"
#include "ui/scene/RZSceneBase.h"

namespace {

// On a new day all that is shown once a day is due again.
void checkDayChange() {
    // The table holds the last login's time as that of Japan.
    constexpr int64_t kOffset = 9 * 60 * 60;
    UserDataManager& manager = UserDataManager::getInstance();
    const int64_t now = Login::getCurrentLoginTime();
    // Read before the next line overwrites it. The offset is added when storing and taken off
    // here, so both times share one base: a login at 1,000,000 is stored as 1,032,400 and comes
    // back as 1,000,000.
    const int64_t before = UserModel::getPrevLoginTime() - kOffset;
    UserModel::setPrevLoginTime(now + kOffset);
    if (UtilityForDateTime::isDayChanged(before, now)) {
        FriendHistoryModel::deleteAll();
        manager.clearDisableMovieSkillId();
        manager.clearDisableMovieActionSkillSkillId();
    } else {
        // On the same day the lists kept earlier are read back instead of cleared.
        manager.loadDisableMovieSkillId();
        manager.loadDisableMovieActionSkillSkillId();
    }
}

}  // namespace

void MasterDataStep::start(bool isRepair, std::function<void()> done) {
    // A repair is validated from the start, so open() has no second download left to fall back on.
    m_isRepair = m_isValidated = isRepair;
    m_done = std::move(done);
    download();
}

void MasterDataStep::download() {
    WatchedDownload* const download =
        WatchedDownload::create({.selection = {.type = RESOURCE_DATABASE},
                                 .isWithResourceList = true,
                                 .isValidated = m_isValidated},
                                {.finished = [this] { attach(); }});
    download->setSilentRetries(2);
    overlay()->addChild(download, 1);
}

void MasterDataStep::attach() {
    HeldResources& resources = ResourceController::getInstance().forGood;
    resources.add(RESOURCE_DATABASE);
    resources.load({this, &MasterDataStep::open});
}

void MasterDataStep::open() {
    // The background part reports true whatever happens, so its result is ignored and the outcome
    // is read from LocalDatabases afterwards.
    runInBackground(
        [] {
            LocalDatabases::openMasterDatabase();
            return true;
        },
        whileAlive(this, [this](bool) {
            // A container of the right size may be damaged all the same.
            if (LocalDatabases::isMasterDatabaseOpen()) {
                synchronise();
            } else if (!std::exchange(m_isValidated, true)) {
                // The first failure sets the flag and downloads once more, now validated. If the
                // flag was set already, by that second try or by a repair, the boot begins again
                // instead of looping.
                download();
            } else {
                // Without master data the player's things would read as gone, and be stored so.
                m_beginAgain(ASYNC_RESULT_FAILURE);
            }
        }));
}

void MasterDataStep::synchronise() {
    guard([this] {
        reportEarlierVictory(RZCommunicationLayer::agent(),
                             [this](RZHttpAgent&, bool hasCounted) { fetchPlayer(hasCounted); });
    });
}

void MasterDataStep::fetchPlayer(bool hasEarlierVictory) {
    // The last argument is true for a repair, and also when an earlier victory was reported.
    StartSync::syncUserData(
        RZCommunicationLayer::agent(),
        [this, hasEarlierVictory](RZHttpAgent&, ASYNC_RESULT result) {
            if (result != ASYNC_RESULT_SUCCESS) {
                m_beginAgain(result);
                return;
            }
            // The kept battle is dropped after the sync has succeeded; a failure returns above and
            // leaves it in place.
            if (hasEarlierVictory) {
                Quest::forgetKeptBattle();
            }
            guard([this] { takeOver(); });
        },
        m_isRepair || hasEarlierVictory);
}

void MasterDataStep::takeOver() {
    if (DataMigration::isMigrationMode()) {
        // The account may speak another language than the device it comes to.
        const std::string locale =
            UserDataManager::getInstance().createUserData().getDisplayLocale();
        // A device set to Japanese keeps its language; any other takes the account's.
        if (RZLanguage::getCurrentLanguage() != RZLanguage::LANGUAGE_JAPANESE) {
            RZLanguage::setCurrentLanguage(RZLanguage::getLanguageTypeFromString(locale));
        }
        DataMigration::endMigrationMode();
    }
    UserCharacterFavoriteModel::updateCache();
    UserQuestModel::findAreas();
    for (DeckManager* decks : DeckManager::all()) {
        decks->loadDecks();
    }
    ArenaDecks::getInstance().load();
    CharacterBox::clear();
    CharacterBox::startLoading();
    checkDayChange();
    RZNotificationContext::getInstance().startRegistNotification();
    // Comes last, so that the decks are loaded and the day change is dealt with before the boot
    // goes on. The character box has merely been told to start loading.
    m_done();
}
