#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "framework/core/FastDelegate.h"
#include "resources/ResourceSelection.h"

class ContainerDownloads;
class ResListComparison;
class ResListDownload;
class RZHttpConnector;
class RZHttpResponse;

// What an update tells the screen that waits for it.
struct UpdateCallbackMessage {
    enum Status : int {
        STARTED = 0,   // there is something to download
        PROGRESS = 1,  // some files are there
        FINISHED = 2,
        RETRY = 3,   // a request failed and waits for the player
        FAILED = 4,  // the server refused the whole update
    };

    Status status;
    const ResEntry* entry = nullptr;  // the file whose request failed, if it was for one
};
using UpdateDelegate = FastDelegate1<UpdateCallbackMessage*>;

// The reward for a complete download.
struct DownloadBonus {
    int rewardCount = 0;
    bool isEnabled = false;
};

// One update: downloads what the device lacks of a selection. It gets on with each poll; a request
// that failed waits for its retry. When the object goes, its requests end and nobody is told.
class UpdateRun : public std::enable_shared_from_this<UpdateRun> {
public:
    struct Options {
        ResourceSelection selection;
        UpdateDelegate delegate;
        // Takes up a new list first, and tells the server when the download begins and ends.
        bool isWithResourceList = false;
        // Databases are fetched again when they are damaged.
        bool isValidated = false;
        bool isMultiThread = false;
    };

    UpdateRun(Options options, DownloadBonus& bonus);
    ~UpdateRun();

    // False when it has ended; then tellEnd() says how.
    bool poll();
    void tellEnd() const;

    // Null for a request that was not for a file.
    void retry(const ResEntry* entry);
    // No further request begins, and the run ends as soon as none is under way. Then the delegate
    // is called instead of the other one.
    void pause(const FastDelegate0& delegate);

    void getProgress(int* finished, int* total) const;
    int64_t totalSize() const;
    bool isDamaged(const ResEntry* entry) const;

    Options options;

private:
    enum class Step {
        RequestAddress,
        RequestList,
        SendStart,
        Compare,
        Clean,
        Download,
        SendFinish,
        Finished,
        Failed
    };
    enum class State { Ready, Busy, WaitsForRetry };

    void takeStep();
    void goOn(Step step);
    void askForRetry(Step step);
    void tell(UpdateCallbackMessage message) const;

    void requestAddress();
    void requestList();
    void sendNotice(const char* path);
    void receiveNotice(const RZHttpResponse& response);
    void send(std::shared_ptr<RZHttpConnector> connector,
              void (UpdateRun::*receive)(const RZHttpResponse&));
    void receiveAddress(const RZHttpResponse& response);
    void compare();
    void clean();
    void download();

    DownloadBonus& m_bonus;
    Step m_step;
    State m_state = State::Ready;
    bool m_isPaused = false;
    FastDelegate0 m_pauseDelegate;

    std::string m_listAddress;
    std::unique_ptr<ResListDownload> m_listDownload;
    std::shared_ptr<RZHttpConnector> m_connector;
    std::shared_ptr<ResListComparison> m_comparison;
    std::shared_ptr<ContainerDownloads> m_downloads;
};
