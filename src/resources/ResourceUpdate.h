#pragma once

#include <cstdint>
#include <memory>

#include "framework/core/FastDelegate.h"
#include "resources/UpdateRun.h"

class UpdateCheck;

// Brings the downloaded resources up to the server's list. A screen first lets it check what is
// missing, then starts an update; it calls the continuing function once a frame until that answers
// false. There is one check or one update at a time. Main thread only.
class ResourceUpdate {
public:
    struct UpdateCheckCallbackMessage {
        bool needUpdate;
        int64_t totalSize;
    };
    using CheckDelegate = FastDelegate1<UpdateCheckCallbackMessage*>;

    ResourceUpdate();
    ~ResourceUpdate();

    // Takes up the server's newest list, deletes what it doesn't name any more, and tells what has
    // to be downloaded of the selection. Takes the place of a check under way; false while an
    // update runs.
    bool startUpdateCheck(const CheckDelegate& delegate, bool isValidated,
                          ResourceSelection selection = {});
    bool continueUpdateCheck();

    // False while a check or an update runs.
    bool setUpdateResourceParams(ResourceSelection selection, const UpdateDelegate& delegate);
    // Without the resource list the update works with that of the last check.
    bool startUpdateResource(bool isWithResourceList);
    // For the update that runs, or else the next one. Only databases are validated.
    void setValidate(bool isValidated);
    void setMultiThreadDownload(bool isMultiThread);
    bool updateResource();

    bool isUpdating() const { return m_run != nullptr; }
    // Expires with the update that runs now.
    std::weak_ptr<const UpdateRun> getRun() const { return m_run; }
    // The player wants the retry that a message told of; takes that message's entry.
    void replyRetryConfirm(const ResEntry* entry);
    // Ends the update after the downloads under way; the delegate is called instead of the
    // update's.
    void pauseUpdate(const FastDelegate0& delegate);
    // For whoever leaves before the end: no request goes on and nobody is told.
    void abandonUpdate();

    void getUpdateProgress(int* finished, int* total) const;
    int64_t getTotalDownloadSize() const;
    const DownloadBonus& getDownloadBonus() const { return m_bonus; }

    // The server may offer a file that is not the one it lists. The server is told once.
    bool needResourceUnavailableNotification(const ResEntry* entry) const;
    void requestResourceUnavailableNotification(const ResEntry* entry);

private:
    CheckDelegate m_checkDelegate;
    std::shared_ptr<UpdateCheck> m_check;
    UpdateRun::Options m_options;
    std::shared_ptr<UpdateRun> m_run;
    DownloadBonus m_bonus;
    bool m_isUnavailableNotified = false;
};
