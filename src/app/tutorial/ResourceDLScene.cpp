/*
 * Ends a new player's tutorial: it fetches the remaining resources behind a movie and then closes
 * the tutorial with the server. update() waits until the background downloader has stopped, then
 * download(), downloaded() and attached() follow, and from there a tap asks whether to leave.
 * After a yes the requests run one after another: gift, inbox, end of the tutorial, login stamp,
 * user data, sync. Whatever result the gift, the inbox and the stamp hand back, the chain goes on;
 * the other three go through repeat() until they succeed.
 */
#include "app/tutorial/ResourceDLScene.h"

#include <algorithm>

#include "app/boot/BootRetry.h"
#include "app/tutorial/TutorialRoad.h"
#include "data/notification/UtilityForLocalPush.h"
#include "data/social/MessageDataManager.h"
#include "data/start/LoginStamps.h"
#include "data/start/StartSync.h"
#include "data/user/UserDataManager.h"
#include "data/world/DonGameDataManager.h"
#include "db/models/user/InitialDownloadModel.h"
#include "engine/Actions.h"
#include "engine/MenuItem.h"
#include "engine/Sprite.h"
#include "engine/TextureCache.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "net/RZAdTrackingAgent.h"
#include "net/http/HttpStatus.h"
#include "net/http/TellServer.h"
#include "resources/InTutorialResourceDownloader.h"
#include "sound/SoundManager.h"
#include "text/initialize.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/download/WatchedDownload.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

using namespace rzresource::initialize;
using rizud::alt_json::jsonObject;

namespace {

// MOVIE is 0, so the signs and the number at 2 are drawn over the film, and the button at 5 lies
// above both.
enum Depth { MOVIE, SIGN = 2, BUTTON = 5 };

// Whoever is refused may be through already, by a try whose answer was lost: the login tells.
std::optional<ASYNC_RESULT> judgeEnd(const RZHttpError& error) {
    // A 404 gives nullopt, so it isn't reported as a failure here; a 503 gives
    // ASYNC_RESULT_FAILURE, on which repeat() sends the request again.
    const int status = error.getStatusCode();
    return status >= 400 && status < 500 ? std::nullopt : std::optional(ASYNC_RESULT_FAILURE);
}

// One round takes a second: half a second down to an opacity of 64, half a second back to 255. It
// has no end of its own and runs as long as the node does.
void flash(engine::Node* node) {
    constexpr float kSeconds = 0.5f;
    constexpr uint8_t kDark = 64;
    node->runAction(engine::RepeatForever::create(engine::Sequence::create(
        {engine::FadeTo::create(kSeconds, kDark), engine::FadeTo::create(kSeconds, 255)})));
}

}  // namespace

// The tutorial's download in the background has to end first.
void ResourceDLScene::initScene() {
    // Nothing here resets this, so it is held until the scene itself is destroyed, through the
    // movie and the requests at the end as well.
    m_keepAwake.emplace();
    addMovie();
    if (auto& downloader = InTutorialResourceDownloader::getInstance(); downloader.isStart()) {
        // The worker may need a while to stop. update() looks in each frame whether it has, so
        // that the two downloads don't run side by side.
        downloader.workerStop();
    }
    scheduleUpdate();
}

void ResourceDLScene::update(float) {
    if (InTutorialResourceDownloader::getInstance().isWorkerStop()) {
        // Must come before download(), or the next frame would start a second one.
        unscheduleUpdate();
        download();
    }
}

void ResourceDLScene::addMovie() {
    constexpr engine::Point kMiddle{160, 240};
    constexpr engine::Point kSign{113, 45};
    constexpr engine::Point kWarning{160, 25};
    constexpr engine::Point kNumber{215, 45};
    // Without the movie the signs, the download and the way out still work; just the change of
    // music is missing, as it hangs on the film's tag.
    if (RZSSPlayer* const movie = RZSSPlayer::create(LOADING_DIGEST_MOVIE.get(), 0)) {
        movie->setPosition(kMiddle);
        movie->setCallbackWithTag("digest_movie_bgm", [](engine::Node*) {
            SoundManager::stopBGM();
            SoundManager::playBGM("opening_digestmovie_bgm.ogg");
        });
        addChild(movie, MOVIE);
    }
    // Kept in a member, unlike the warning below, because attached() hides it when the download is
    // done.
    m_sign = addPicture(*this, COMMON_DOWNLOAD.get(), kSign, SIGN);
    flash(m_sign);
    addPicture(*this, COMMON_DOWNLOAD_CAUTION_TEXT.get(), kWarning, SIGN);
    constexpr int kDigits = 37;
    m_number = RZLabelAtlas::create("0", kDigits);
    // Centred, so that the text keeps its middle as it grows from "0" to "100;00:".
    m_number->setAnchorPoint({0.5F, 0.5F});
    m_number->setPosition(kNumber);
    flash(m_number);
    addChild(m_number, SIGN);
}

void ResourceDLScene::download() {
    // leave() stores the finished state. Whoever comes back after that skips the download but
    // still needs downloaded(), which attaches the resources.
    if (InitialDownloadModel::getFirstDownloadState() ==
        InitialDownloadModel::FIRST_DOWNLOAD_FINISHED) {
        downloaded();
        return;
    }
    InitialDownloadModel::updateFirstDownloadState(InitialDownloadModel::FIRST_DOWNLOAD_STARTED);
    addChild(WatchedDownload::create(
        {.selection = GameResources::all(), .isMultiThread = true},
        {.started = [this](int64_t) { showProgress(0, 0); },
         .progressed = [this](int percentage, int files) { showProgress(percentage, files); },
         .finished = [this] { downloaded(); }}));
}

// What came during the tutorial counts as well.
void ResourceDLScene::showProgress(int percentage, int files) {
    // Mind the order: getPercentage() takes the files first, while showProgress() gets them last.
    const float all = InTutorialResourceDownloader::getInstance().getPercentage(files, percentage);
    if (m_number) {
        // The font's picture has the point in the place of ";" and the percent sign in that of ":".
        std::string text = formatText("%.2f:", all);
        // For 42.5 the text is "42.50:" before this line and "42;50:" after it, which the player
        // reads as 42.50%.
        std::ranges::replace(text, '.', ';');
        m_number->setString(text);
    }
}

void ResourceDLScene::downloaded() {
    // The answer may come later, so whileAlive ties it to the scene.
    m_resources.attach(whileAlive(this, [this] { attached(); }));
}

void ResourceDLScene::attached() {
    constexpr engine::Point kDone{160, 45};
    constexpr engine::Point kSkip{290, 450};
    if (m_number) {
        m_number->setVisible(false);
    }
    m_sign->setVisible(false);
    flash(addPicture(*this, COMMON_DOWNLOAD_DONE.get(), kDone, SIGN));
    addPicture(*this, COMMON_DOWNLOAD_SKIP.get(), kSkip, SIGN);
    engine::MenuItem* const anywhere =
        engine::MenuItem::create({this, &ResourceDLScene::askToLeave});
    // As large as the window and centred in it, so that a tap anywhere counts; the skip sign is a
    // mere picture.
    anywhere->setContentSize(engine::Director::instance().getWindowSize());
    anywhere->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_button = UtilityForLayout::packageCommonButton(anywhere, TouchPriority::LIST);
    addChild(m_button, BUTTON);
}

// ---- leaving ------------------------------------------------------------------------------------

void ResourceDLScene::askToLeave(engine::MenuItem*) {
    SoundManager::playTapSE();
    const auto go = [this] {
        // Taken away before the requests start, or another tap could send the whole chain a second
        // time. After a cancel the button stays, and the player can watch on and tap again.
        m_button->removeFromParent();
        finish();
    };
    const Popup question{
        .rows = {DIGEST_SKIP_POPUP_MESSAGE},
        .buttons = {{.label = CANCEL_SKIP_DIGEST, .isBack = true},
                    {.label = SKIP_DIGEST, .then = go, .color = RZCommonButton::BUTTON_ORANGE}}};
    question.showOver(*this, TouchPriority::POPUP);
}

// The inbox may fail: the next login brings it. The gift is asked for here only, so the player may
// try again; a refusal means that he has it.
void ResourceDLScene::finish() {
    const auto addGift = [](RZHttpAgent& agent, AsyncCallback done) {
        callServer(
            agent,
            {.path = "/loading_game/add",
             .body = jsonObject({{"sequence", 1}, {"don", 50}, {"point", 5}}),
             .errorHandling = HTTPERROR_HANDLING_SELECT,
             .statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_CALLBACK},
                                {HTTP_STATUS_REFUSED, HTTPERROR_HANDLING_CALLBACK},
                                {HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK}},
             .communicationHandling = HTTPERROR_HANDLING_SELECT},
            [](const JsonTree& reply) { DonGameDataManager::getInstance().saveBonuses(reply); },
            std::move(done));
    };
    const auto end = [](RZHttpAgent& agent, AsyncCallback done) {
        tellServer(agent, {.path = "/tutorials/finish", .body = "{}", .judge = judgeEnd},
                   std::move(done));
    };
    // Neither result is looked at. The lambdas copy end, since finish() has returned by the time
    // they run.
    askServer(this, addGift, [this, end](ASYNC_RESULT) {
        askServer(this, MessageDataManager::syncMessages,
                  [this, end](ASYNC_RESULT) { repeat(end, [this] { fetchMyData(); }); });
    });
}

void ResourceDLScene::fetchMyData() {
    // Reached only after the end request has succeeded, so its retries don't repeat these local
    // steps.
    RZAdTrackingAgent::trackTutorialCompleted();
    UtilityForLocalPush::cancelAllLocalPush();
    UtilityForLocalPush::set2DaysComeback();
    UserDataManager::getInstance().saveTutorialProgress();
    const auto stamp = [](RZHttpAgent& agent, AsyncCallback done) {
        LoginStamps::getInstance().execute(agent, std::move(done));
    };
    const auto sync = [](RZHttpAgent& agent, AsyncCallback done) {
        StartSync::syncUserData(agent, std::move(done), true);
    };
    // The stamp's result is ignored. The sync waits for renewUserData to succeed, and if the sync
    // then fails, it alone is repeated.
    askServer(this, stamp, [this, sync](ASYNC_RESULT) {
        // With what the tutorial's end has brought.
        repeat(UserDataManager::renewUserData, [this, sync] { repeat(sync, [this] { leave(); }); });
    });
}

void ResourceDLScene::repeat(const Request& request, std::function<void()> then) {
    // Both functions are copied into the callback, because the references would be dead when the
    // answer comes. A failure goes to BootRetry, which gets a way to show its question and a way
    // to call repeat() again with the same pair.
    askServer(this, request, [this, request, then](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            BootRetry::succeeded();
            then();
            return;
        }
        BootRetry::failed();
        BootRetry::start(
            *this,
            [this](const Popup& question) { question.showOver(*this, TouchPriority::POPUP); },
            [this, request, then] { repeat(request, then); });
    });
}

void ResourceDLScene::leave() {
    SoundManager::stopBGM();
    // Stored last: if the app is closed during the requests, the state is still "started", and the
    // next visit goes through the download again.
    InitialDownloadModel::updateFirstDownloadState(InitialDownloadModel::FIRST_DOWNLOAD_FINISHED);
    TutorialRoad::goOn(*this, TutorialRoad::FINISHED);
}
