/*
 * Keeps a list of entries for one cache folder and lets the state of each decide what happens to
 * it. Attaching lists the files as Stored; requiring an address turns its entry to Required or
 * adds a Missing one; a file that arrives becomes Attached, and a successful update deletes what
 * is still Stored. So a screen has to name its pictures after attaching and before updating. The
 * callbacks hold a weak handle and do nothing once it has expired.
 */
#include "resources/TinyResourceController.h"

#include <algorithm>

#include "framework/core/FileName.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Path.h"
#include "framework/core/TextTools.h"
#include "net/http/HttpStatus.h"
#include "resources/ContainerStore.h"
#include "resources/HeldContainer.h"

using lussetBase::IO::Path;

namespace {

constexpr std::array kFolders{KorvelCommon::m_appinfo_cache_dir,
                              KorvelCommon::m_steeringinfo_cache_dir,
                              KorvelCommon::m_shop_banner_cache_dir};

// These statuses count as an answer. The request's filter accepts them beside OK, so they reach
// receive() and not the error callback.
bool isMissing(int status) {
    return status == HTTP_STATUS_REFUSED || status == HTTP_STATUS_GONE;
}

}  // namespace

TinyResourceController::~TinyResourceController() {
    detachCacheDirectory();
}

void TinyResourceController::attachCacheDirectry(const std::string& setting) {
    detachCacheDirectory();
    m_folder = ContainerStore::folder(setting);
    for (const std::string& path : ContainerStore::list(m_folder)) {
        // The address of a file found on the device isn't known. It can stay empty, since only
        // Missing entries are fetched.
        m_entries.push_back({"", Path::getFileName(path), State::Stored});
    }
}

void TinyResourceController::detachCacheDirectory() {
    RZHttpAgent& agent = RZHttpAgent::getInstance();
    // The tag is above zero only for a batch of the controller's own. A caller's batch is left
    // alone, and receive() ignores its answers while the list is empty.
    if (m_batchTag > 0 && agent.clearMultiRequest(m_batchTag)) {
        agent.endTransactions(m_bracket);
    }
    m_batchTag = 0;
    deactivateResources();
    m_entries.clear();
    m_folder.clear();
}

// The file name is the key, so two addresses with the same name share one entry and the first
// address is the one fetched. A name that isSafeFileName() turns down is skipped without notice.
// Naming an address again changes nothing.
void TinyResourceController::requireResource(const std::string& url) {
    const std::string fileName = UtilityForKorvel::stripFilenameFromURL(url);
    if (!isSafeFileName(fileName)) {
        return;
    }
    const auto entry = std::ranges::find(m_entries, fileName, &Entry::fileName);
    if (entry == m_entries.end()) {
        m_entries.push_back({url, fileName, State::Missing});
    } else if (entry->state == State::Stored) {
        entry->state = State::Required;
    }
}

// ---- fetching ----

bool TinyResourceController::needUpdateResources() const {
    return std::ranges::find(m_entries, State::Missing, &Entry::state) != m_entries.end();
}

bool TinyResourceController::updateResources(RZHttpAgent& agent, const AsyncCallback& done) {
    // In this case done is neither kept nor called, so the caller has to go on by itself.
    if (!needUpdateResources()) {
        return false;
    }
    // The requests are gathered under the tag first, then the bracket is opened, and the batch
    // starts last, so that finish() has a bracket to close.
    m_batchTag = agent.createBatchTag();
    updateResourcesForMulti(agent, m_batchTag, done);
    m_bracket = agent.beginTransactions();
    // A refusal ends the batch without asking those who wait for single pictures.
    agent.startMultiThreadRequest(m_batchTag,
                                  [this, &agent, handle = weakHandle()](ASYNC_RESULT result) {
                                      if (!handle.expired() && result != ASYNC_RESULT_SUCCESS) {
                                          finish(agent, result);
                                      }
                                  });
    return true;
}

void TinyResourceController::updateResourcesForMulti(RZHttpAgent& agent, int batchTag,
                                                     const AsyncCallback& done) {
    m_done = done;
    // With nothing missing, done is called before this method returns.
    if (!needUpdateResources()) {
        finish(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    for (const Entry& entry : m_entries) {
        if (entry.state == State::Missing) {
            fetch(agent, batchTag, entry);
        }
    }
}

// The callbacks take a copy of the name and not the entry, since m_entries may grow or shrink
// before the answer comes.
void TinyResourceController::fetch(RZHttpAgent& agent, int batchTag, const Entry& entry) {
    const int tag = agent.createGetRequest(entry.url, batchTag);
    agent.setDownload(tag);
    agent.setDefaultStatusCodeErrorHandlingType(tag, HTTPERROR_HANDLING_RETRY);
    agent.setStatusCodeFilter(
        tag, [](int status) { return status == HTTP_STATUS_OK || isMissing(status); });
    agent.startRequest(
        tag,
        [this, &agent, handle = weakHandle(),
         name = entry.fileName](const RZHttpResponse& response) {
            if (!handle.expired()) {
                receive(agent, name, response);
            }
        },
        [this, &agent, handle = weakHandle(), tag](const RZHttpError&) {
            if (!handle.expired()) {
                finish(agent, ASYNC_RESULT_FAILURE);
                agent.setMultiRequestAsyncError(tag, ASYNC_RESULT_FAILURE);
            }
        });
}

void TinyResourceController::receive(RZHttpAgent& agent, const std::string& fileName,
                                     const RZHttpResponse& response) {
    const auto entry = std::ranges::find(m_entries, fileName, &Entry::fileName);
    if (entry == m_entries.end()) {
        return;  // the feature has turned to another folder
    }
    const bool isThere = !isMissing(response.getStatusCode());
    // If the file can't be written, its entry stays Missing and the update ends as a failure when
    // the popup's callback runs.
    if (isThere && !ContainerStore::save(m_folder, fileName, response.getResponseBody())) {
        agent.showUnexpectedErrorPopup(response.getTag(), POPUP_BUTTON_ABORT | POPUP_BUTTON_RETRY,
                                       [this, &agent, handle = weakHandle()](POPUP_BUTTON_TYPE) {
                                           if (!handle.expired()) {
                                               finish(agent, ASYNC_RESULT_FAILURE);
                                           }
                                       });
        return;
    }
    if (isThere && m_pictures.addFile(pathOf(*entry))) {
        entry->state = State::Attached;
    } else {
        // To ask again brings the same, and nobody is kept out of the game by a picture.
        m_entries.erase(entry);
    }
    // The last answer ends the update: with three pictures missing, the first two leave Missing
    // entries behind and the third calls finish().
    if (!needUpdateResources()) {
        finish(agent, ASYNC_RESULT_SUCCESS);
    }
}

void TinyResourceController::finish(RZHttpAgent& agent, ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_SUCCESS) {
        std::erase_if(m_entries, [this](const Entry& entry) {
            // A file that is held stays on the device and in the list, though nobody required it
            // here.
            const bool isNeedless =
                entry.state == State::Stored && !HeldContainer::isHeld(pathOf(entry));
            if (isNeedless) {
                ContainerStore::remove(pathOf(entry));
            }
            return isNeedless;
        });
    }
    // Tag and callback are taken out of their members before they are used, so a second call for
    // the same update closes no bracket and calls nobody. The callback comes last, as it may start
    // the next update.
    if (std::exchange(m_batchTag, 0) > 0) {
        agent.endTransactions(m_bracket);
    }
    if (const AsyncCallback done = std::exchange(m_done, {})) {
        done(agent, result);
    }
}

// ---- using ----

bool TinyResourceController::activateResources() {
    // Missing entries are passed over and don't count as damaged. Of five entries, one missing and
    // one damaged, four are tried, one is erased and the answer is false. An erased picture
    // becomes Missing when it is required again.
    const size_t damaged = std::erase_if(m_entries, [this](const Entry& entry) {
        return entry.state != State::Missing && !m_pictures.addFile(pathOf(entry));
    });
    return damaged == 0;
}

void TinyResourceController::deactivateResources() {
    // The entries keep their states, so activateResources() can add the files again without a
    // fetch.
    m_pictures.clear();
}

// ---- all features ----

bool TinyResourceController::isDownloaded() {
    return !std::ranges::all_of(kFolders, [](const char* folder) {
        return ContainerStore::isEmpty(ContainerStore::folder(folder));
    });
}

void TinyResourceController::deleteAllCacheDirectory() {
    for (const char* folder : kFolders) {
        ContainerStore::removeFolder(ContainerStore::folder(folder));
    }
}
