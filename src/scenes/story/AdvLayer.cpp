/*
 * Takes a story through its steps: init starts the download, sendRead tells the server, play runs
 * the script and finish reports the end. The server is told before the script starts, not after
 * it. Success, failure and skipping come together in finish, which informs the screen a frame
 * later. A set m_overlay means that the download is still awaited, and a set m_script that
 * lookForEnd is watching the script. Both pointers are cleared together with the schedules that
 * use them.
 */
#include "scenes/story/AdvLayer.h"

#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "db/models/user/UserScenarioModel.h"
#include "framework/core/LTStorage.h"
#include "framework/json/JsonText.h"
#include "net/http/HttpStatus.h"
#include "net/http/ServerCall.h"
#include "resources/ResourceController.h"
#include "scenes/story/AdvCommunicationLayer.h"
#include "scenes/story/ScriptLayer.h"
#include "ui/animation/After.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/BackKeyNotAvailableToastDisplay.h"
#include "ui/scene/RZNormalScene.h"

AdvLayer* AdvLayer::create(int64_t scenarioId, const std::string& fileName, bool isDarkened,
                           int64_t areaId) {
    return engine::make<AdvLayer>(scenarioId, fileName, isDarkened, areaId);
}

void AdvLayer::playOver(RZNormalScene& screen, int64_t scenarioId, const std::string& fileName,
                        bool isDarkened, std::function<void()> ended) {
    AdvLayer* const story = create(scenarioId, fileName, isDarkened,
                                   MstAreaMapScenarioModel::getAreaIdByScenarioId(scenarioId));
    story->setFinishCallback([story, ended = std::move(ended)] {
        story->removeFromParent();
        ended();
    });
    screen.addLayerAboveAllFront(story);
}

bool AdvLayer::init(int64_t scenarioId, const std::string& fileName, bool isDarkened,
                    int64_t areaId) {
    constexpr uint8_t HALF = 128;
    // An alpha of 128 out of 255 lets half the light through; 0 leaves the screen as it is.
    if (!initWithColor({0, 0, 0, isDarkened ? HALF : uint8_t{0}})) {
        return false;
    }
    m_scenarioId = scenarioId;
    m_fileName = fileName;
    setKeyEnabled(true);
    returnListeners().add(this);
    // The overlay, the bracket and the schedule come before the download starts. If the files are
    // there already and the answer comes at once, downloaded would take a null overlay for a
    // skipped download and the story would hang.
    m_overlay = AdvCommunicationLayer::overwrapLayer(this, [this] { skipDownload(); });
    m_bracket = RZCommunicationLayer::agent().beginTransactions();
    schedule(&AdvLayer::showProgress, 0.5f);
    ResourceController::getInstance().startDownloadScenarioResources(fileName, areaId,
                                                                     {this, &AdvLayer::downloaded});
    return true;
}

void AdvLayer::showProgress(float) {
    int done = 0;
    int total = 0;
    ResourceController& resources = ResourceController::getInstance();
    resources.getScenarioUpdateProgress(&done, &total);
    // The total is 0 until the number of files is known, and dividing by it must be avoided. 3 of
    // 8 files give 37, as the fraction is dropped.
    if (total > 0) {
        m_overlay->setProgressPercentage(done * 100 / total);
        m_overlay->setDownloadSize(resources.getScenarioResourcesDownloadSize());
    }
}

void AdvLayer::closeOverlay() {
    // showProgress uses m_overlay without a check, so it has to stop before the pointer is
    // cleared. The bracket opened in init is closed here too, for a finished download as for a
    // skipped one.
    unschedule(&AdvLayer::showProgress);
    RZCommunicationLayer::agent().endTransactions(m_bracket);
    RZCommunicationLayer::unoverwrapLayer(this);
    m_overlay = nullptr;
}

void AdvLayer::downloaded(DownloadScenarioResourcesCallbackMessage* message) {
    if (!m_overlay) {
        return;  // skipped meanwhile
    }
    closeOverlay();
    // Without an id a failed download isn't looked at here: play ends the story itself if it finds
    // no script.
    if (m_scenarioId <= 0) {
        play();
    } else if (message->success) {
        sendRead(true);
    } else {
        finish();
    }
}

// A skipped story is still reported as read. The download isn't stopped here; when its answer
// comes, downloaded finds no overlay and ignores it.
void AdvLayer::skipDownload() {
    closeOverlay();
    if (m_scenarioId > 0) {
        sendRead(false);
    } else {
        finish();
    }
}

void AdvLayer::sendRead(bool isPlayed) {
    using namespace rizud::alt_json;
    // Takes the id by value, so the request doesn't depend on the layer.
    const auto request = [id = m_scenarioId](RZHttpAgent& agent, auto done) {
        const std::string ids = writeIds(std::vector{id});
        callServer(
            agent,
            {.path = "/scenarios/read",
             .body = jsonObject({JsonMember::json("scenario_ids", ids)}),
             .errorHandling = HTTPERROR_HANDLING_CALLBACK,
             .statusHandling = {{HTTP_STATUS_BUSY, HTTPERROR_HANDLING_SELECT}}},
            [id](const JsonTree&) { UserScenarioModel::readScenario(id); }, done);
    };
    askServer(
        this, request,
        [this, isPlayed](ASYNC_RESULT result) {
            // The script plays only if the files were fetched and the server accepted the report.
            // A skipped story finishes whatever the server says.
            const bool goesOn = isPlayed && result == ASYNC_RESULT_SUCCESS;
            goesOn ? play() : finish();
        },
        Waiting::Clear);
}

void AdvLayer::play() {
    std::string script;
    // A file name of "ep1" reads "ep1.sc". A script that comes back empty counts as missing and
    // ends the story.
    lussetBase::LTStorage::readToBuffer(m_fileName + ".sc", lussetBase::STORAGE_READ, script);
    m_script = script.empty() ? nullptr : ScriptLayer::create();
    if (!m_script) {
        finish();
        return;
    }
    addChild(m_script);
    m_script->start(std::move(script));
    schedule(&AdvLayer::lookForEnd);
}

void AdvLayer::lookForEnd(float) {
    if (m_script->checkEnd()) {
        // The script goes first, so that this poll has stopped by the time the end is announced.
        removeScript();
        finish();
    }
}

void AdvLayer::removeScript() {
    // lookForEnd uses m_script without a check and must not run once it is null.
    unschedule(&AdvLayer::lookForEnd);
    m_script->removeFromParent();
    m_script = nullptr;
}

// Only a script in the middle of a movie is thrown away; any other keeps its place and simply goes
// on.
void AdvLayer::resetScript() {
    if (m_script && m_script->isPlayingMovie()) {
        removeScript();
        m_beginsAgain = true;
    }
}

void AdvLayer::playerReturned() {
    constexpr float kPause = 0.1F;
    resetScript();
    after(this, kPause, [this] { restartScript(); });
}

void AdvLayer::restartScript() {
    // Clearing the flag makes a second call harmless. play reads the file again, so the story
    // starts from its beginning, not from the movie.
    if (std::exchange(m_beginsAgain, false)) {
        play();
    }
}

void AdvLayer::finish() {
    ResourceController::getInstance().clearScenarioMiscResouces();
    // Set at once for screens that ask with isFinished, while the callback waits for the next
    // frame.
    m_isFinished = true;
    // The screen may not have said yet whom to tell.
    scheduleOnce(&AdvLayer::tellEnd, 0);
}

void AdvLayer::tellEnd(float) {
    // The callback is taken out of the member first, because it may remove this layer, and with it
    // m_onFinish, while it runs. It also can't be called twice.
    if (const auto callback = std::exchange(m_onFinish, {})) {
        callback();
    }
}

void AdvLayer::draw() {
    // After the end the darkness is no longer drawn, even if the screen removes the layer later.
    if (!m_isFinished) {
        ColorLayer::draw();
    }
}

// The back key doesn't leave a story: the player sees a notice, and the key is marked as dealt
// with.
void AdvLayer::keyBackClicked() {
    BackKeyNotAvailableToastDisplay::getInstance()->show();
    BackKeyExecuteStatus::instance()->setIsDone(true);
}
