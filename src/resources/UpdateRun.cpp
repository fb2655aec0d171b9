/*
 * Runs an update as a chain of steps: address, list, start notice, comparison, cleaning, download,
 * finish notice. Without a resource list it begins at the comparison and leaves out both notices.
 * m_step says where the run stands and m_state whether it may move on: poll() takes a step only in
 * the state Ready, and goOn() and askForRetry() set both together. Once poll() answers false,
 * tellEnd() reports a pause, a failure or the end.
 */
#include "resources/UpdateRun.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/Path.h"
#include "framework/core/WeakPointer.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/BackgroundWork.h"
#include "net/http/HttpStatus.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "resources/ContainerDownloads.h"
#include "resources/ResListComparison.h"
#include "resources/ResListDownload.h"

// The parameter hides the member of the same name and has been moved from when m_step is set, so
// this-> is needed to read the member. That works only while options is declared before m_step, as
// members are initialized in the order of their declaration.
UpdateRun::UpdateRun(Options options, DownloadBonus& bonus)
    : options(std::move(options)),
      m_bonus(bonus),
      m_step(this->options.isWithResourceList ? Step::RequestAddress : Step::Compare) {
    if (this->options.isWithResourceList) {
        // receiveNotice() fills this in later. A run without the list leaves the bonus of an
        // earlier run as it is.
        m_bonus = {};
    }
}

UpdateRun::~UpdateRun() {
    if (m_connector) {
        m_connector->drop();
    }
}

bool UpdateRun::poll() {
    // A pause takes effect when nothing is in progress: a Busy step and transfers under way are
    // waited for, while a run that waits for a retry stops at once.
    if (m_isPaused && m_state != State::Busy && !(m_downloads && m_downloads->isTransferring())) {
        return false;
    }
    if (m_state == State::Ready) {
        takeStep();
    }
    return m_step != Step::Finished && m_step != Step::Failed;
}

void UpdateRun::takeStep() {
    switch (m_step) {
    case Step::RequestAddress: requestAddress(); break;
    case Step::RequestList: requestList(); break;
    case Step::SendStart: sendNotice("/download_bonuses/start"); break;
    case Step::Compare: compare(); break;
    case Step::Clean: clean(); break;
    case Step::Download: download(); break;
    case Step::SendFinish: sendNotice("/download_bonuses/finish"); break;
    case Step::Finished:
    case Step::Failed: break;
    }
}

void UpdateRun::tellEnd() const {
    // The pause comes first, even if the run reached its end meanwhile.
    if (m_isPaused) {
        m_pauseDelegate();
    } else {
        tell({m_step == Step::Failed ? UpdateCallbackMessage::FAILED
                                     : UpdateCallbackMessage::FINISHED});
    }
}

void UpdateRun::tell(UpdateCallbackMessage message) const {
    options.delegate(&message);
}

void UpdateRun::goOn(Step step) {
    m_step = step;
    m_state = State::Ready;
}

// Holds the run until retry(): poll() goes on answering true but takes no step. The given step may
// lie before the one that failed.
void UpdateRun::askForRetry(Step step) {
    m_step = step;
    m_state = State::WaitsForRetry;
    tell({UpdateCallbackMessage::RETRY});
}

// While the run itself waits, entry is ignored and the step in m_step is taken again. Otherwise
// the retry concerns a file and goes to the downloads, if there are any yet.
void UpdateRun::retry(const ResEntry* entry) {
    if (m_state == State::WaitsForRetry) {
        m_state = State::Ready;
    } else if (m_downloads) {
        m_downloads->retry(entry);
    }
}

void UpdateRun::pause(const FastDelegate0& delegate) {
    m_isPaused = true;
    m_pauseDelegate = delegate;
    if (m_downloads) {
        m_downloads->pause();
    }
}

// ---- the list and the server's notices ----

void UpdateRun::send(std::shared_ptr<RZHttpConnector> connector,
                     void (UpdateRun::*receive)(const RZHttpResponse&)) {
    // Busy keeps poll() from sending the step twice. m_step doesn't change meanwhile, so the error
    // callback repeats the right one.
    m_state = State::Busy;
    m_connector = std::move(connector);
    m_connector->setAsyncCallback(whileAlive(
        this, [this, receive](const RZHttpResponse& response) { (this->*receive)(response); }));
    m_connector->setAsyncErrorCallback(
        whileAlive(this, [this](const RZHttpError&) { askForRetry(m_step); }));
    m_connector->connect();
}

void UpdateRun::requestAddress() {
    send(RZHttpConnector::create(KorvelCommon::m_host_app + KorvelCommon::m_res_list_path),
         &UpdateRun::receiveAddress);
}

void UpdateRun::receiveAddress(const RZHttpResponse& response) {
    m_listAddress =
        response.getStatusCode() == HTTP_STATUS_OK ? ResListDownload::readAddress(response) : "";
    // A status other than OK and an unreadable address both end up here as an empty string.
    m_listAddress.empty() ? askForRetry(Step::RequestAddress) : goOn(Step::RequestList);
}

void UpdateRun::requestList() {
    m_state = State::Busy;
    m_listDownload = std::make_unique<ResListDownload>(
        m_listAddress, whileAlive(this, [this](bool isTaken) {
            // The address may be outdated, so a retry asks for it again.
            isTaken ? goOn(Step::SendStart) : askForRetry(Step::RequestAddress);
        }));
}

void UpdateRun::sendNotice(const char* path) {
    auto connector = RZHttpConnector::create(KorvelCommon::m_host_app + path,
                                             lussetBase::Net::WebRequest::METHOD_POST);
    // Both notices name the list by the last part of its address, so they can't be sent before
    // receiveAddress() has stored it.
    connector->setRequestBody(rizud::alt_json::jsonObject(
        {{"resource_list", lussetBase::IO::Path::getFileName(m_listAddress)}}));
    send(std::move(connector), &UpdateRun::receiveNotice);
}

// Serves both notices, told apart by m_step. A status other than OK fails the run without a retry,
// but a start notice answered without readable JSON may be sent again. The body of the answer to
// the finish notice isn't looked at.
void UpdateRun::receiveNotice(const RZHttpResponse& response) {
    if (response.getStatusCode() != HTTP_STATUS_OK) {
        goOn(Step::Failed);
    } else if (m_step == Step::SendFinish) {
        goOn(Step::Finished);
    } else if (!response.json()) {
        askForRetry(Step::SendStart);
    } else {
        const ServerObject bonus(response.json());
        m_bonus = {static_cast<int>(bonus.integer("reward_count")), bonus.flag("enabled")};
        goOn(Step::Compare);
    }
}

// ---- the files ----

void UpdateRun::compare() {
    m_state = State::Busy;
    const bool isDatabase = options.selection.type == RESOURCE_DATABASE;
    // The job works with values captured here and doesn't touch the run's members. For types other
    // than the database, isValidated is false whatever the options say.
    runInBackground(
        [list = ResList::current, selection = options.selection, isDatabase,
         isValidated = isDatabase && options.isValidated] {
            return std::make_shared<ResListComparison>(list, selection, isValidated, isDatabase);
        },
        whileAlive(this, [this](std::shared_ptr<ResListComparison> comparison) {
            m_comparison = std::move(comparison);
            goOn(Step::Clean);
        }));
}

void UpdateRun::clean() {
    // As long as this answers true, the run stays Ready at Clean and the next poll() calls it
    // again. The downloads are created only after the removal has ended.
    if (m_comparison->removeOldResources()) {
        return;
    }
    m_downloads = std::make_shared<ContainerDownloads>(
        m_comparison, options.isMultiThread, whileAlive(this, [this](const ResEntry* entry) {
            tell({UpdateCallbackMessage::RETRY, entry});
        }));
    goOn(Step::Download);
    // With nothing to fetch, STARTED is left out and the next step leads straight to the end.
    if (m_downloads->remaining() > 0) {
        tell({UpdateCallbackMessage::STARTED});
    }
}

void UpdateRun::download() {
    // Taken each frame until nothing remains. Stored files are counted off first, so that
    // remaining() is up to date below. This goes on during a pause, but goOn() is no longer called
    // then.
    if (m_downloads->removeStored() > 0) {
        tell({UpdateCallbackMessage::PROGRESS});
    }
    if (m_downloads->remaining() == 0) {
        goOn(options.isWithResourceList ? Step::SendFinish : Step::Finished);
    } else if (!m_isPaused) {
        m_downloads->goOn();
    }
}

// Counts files, not bytes. With 40 missing and 15 remaining, total is 40 and finished 25; both are
// 0 until the cleaning has ended.
void UpdateRun::getProgress(int* finished, int* total) const {
    *total = m_downloads ? static_cast<int>(m_comparison->missing().size()) : 0;
    *finished = m_downloads ? *total - static_cast<int>(m_downloads->remaining()) : 0;
}

// Known as soon as the comparison is there, thus before the counts of getProgress().
int64_t UpdateRun::totalSize() const {
    return m_comparison ? m_comparison->missingSize() : 0;
}

bool UpdateRun::isDamaged(const ResEntry* entry) const {
    return m_downloads && m_downloads->isDamaged(entry);
}
