/*
 * Fetches the containers that the comparison found missing and puts them in their places. goOn()
 * grants a number of starts, startNext() turns Waiting entries into Running ones, and receive()
 * writes each answer to a file and notes it as Written, Failed or Damaged. storeWritten() then
 * places the written files in groups and makes them Stored, and removeStored() takes these off the
 * list. m_mutex guards the states and the written files, while connecting and disk work happen
 * outside it.
 */
#include "resources/ContainerDownloads.h"

#include <algorithm>

#include "framework/archive/Checksums.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/SafeFile.h"
#include "framework/core/WeakPointer.h"
#include "framework/platform/MainThread.h"
#include "net/http/HttpStatus.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "resources/ContainerStore.h"

namespace {

constexpr int kMostAtOnce = 8;
// Starts that one goOn() allows, however many places become free meanwhile.
constexpr int kMostPerFrame = 100;
constexpr size_t kGroup = 32;
// In microseconds, thus half a second, counted from the first file of a group.
constexpr int64_t kPatience = 500'000;

}  // namespace

ContainerDownloads::ContainerDownloads(std::shared_ptr<const ResListComparison> comparison,
                                       bool isMultiThread, FailureCallback callback)
    : m_comparison(std::move(comparison)),
      m_isMultiThread(isMultiThread),
      m_callback(std::move(callback)) {
    for (const ResEntry* entry : m_comparison->missing()) {
        // A file without an address counts as stored, or the download would never be complete.
        m_downloads.push_back({entry, entry->url.empty() ? State::Stored : State::Waiting});
    }
}

ContainerDownloads::~ContainerDownloads() {
    for (const Download& download : m_downloads) {
        if (download.connector) {
            download.connector->drop();
        }
    }
}

// Entries in other states must stay: receive() and storeWritten() look up theirs without checking
// that it was found.
size_t ContainerDownloads::removeStored() {
    const std::lock_guard lock(m_mutex);
    return std::erase_if(m_downloads,
                         [](const Download& download) { return download.state == State::Stored; });
}

void ContainerDownloads::goOn() {
    {
        const std::lock_guard lock(m_mutex);
        // Set anew and not added up, so starts left over from the last call are lost.
        m_startsLeft = m_isMultiThread ? kMostPerFrame : 1;
    }
    startNext();
}

// Transfers that are running go on, and their files are still written and placed.
void ContainerDownloads::pause() {
    const std::lock_guard lock(m_mutex);
    m_startsLeft = 0;
}

// Entries that are Waiting, Running, Failed or Damaged take a place each, in the order of the
// list. With eight places and three failures in front, at most five others run. If failures fill
// all places, nothing starts until retry(); without multi-threading a single one is enough.
void ContainerDownloads::startNext() {
    std::vector<std::shared_ptr<RZHttpConnector>> connectors;
    {
        const std::lock_guard lock(m_mutex);
        // Those that failed keep their places, the others make room once they are written.
        int places = m_isMultiThread ? kMostAtOnce : 1;
        for (Download& download : m_downloads) {
            if (download.state == State::Stored || download.state == State::Written) {
                continue;
            }
            // Counts down after the comparison: with eight places the eighth entry still sees 1,
            // and the ninth sees 0 and ends the loop.
            if (places-- == 0 || m_startsLeft == 0) {
                break;
            }
            if (download.state == State::Waiting) {
                --m_startsLeft;
                download.state = State::Running;
                download.connector = makeConnector(download.entry);
                connectors.push_back(download.connector);
            }
        }
    }
    // Outside the lock, which receive() needs for its answer.
    for (const auto& connector : connectors) {
        connector->connect();
    }
}

std::shared_ptr<RZHttpConnector> ContainerDownloads::makeConnector(const ResEntry* entry) {
    auto connector = RZHttpConnector::create(entry->url + '/' + entry->name);
    connector->setDownload();
    connector->setReceiver(whileAlive(
        this, [this, entry](const RZHttpResponse* response) { receive(entry, response); }));
    return connector;
}

// No response, or a status other than 200, is a failure without a file.
void ContainerDownloads::receive(const ResEntry* entry, const RZHttpResponse* response) {
    auto [state, file] = response && response->getStatusCode() == HTTP_STATUS_OK
                             ? write(*entry, response->getResponseBody())
                             : std::pair(State::Failed, File());
    {
        const std::lock_guard lock(m_mutex);
        const auto download = std::ranges::find(m_downloads, entry, &Download::entry);
        download->state = state;
        download->connector = nullptr;
        if (file) {
            if (m_written.empty()) {
                // Noted for the first file of a group only, so that later ones don't prolong its
                // wait.
                m_firstWritten = Clock::runningMicroseconds();
            }
            m_written.emplace_back(entry, std::move(file));
        }
    }
    if (state != State::Written) {
        tellFailure(entry);
    } else if (m_isMultiThread) {
        // A written file has given up its place. Without multi-threading the next transfer waits
        // for goOn().
        startNext();
    }
    // After a failure too, since files written earlier may have waited long enough by now or have
    // nothing more to wait for.
    storeWritten();
}

// The weak pointer lets the message come to nothing when the downloads are gone before the main
// thread gets to it.
void ContainerDownloads::tellFailure(const ResEntry* entry) {
    postToMainThread([downloads = weak_from_this(), entry] {
        if (const auto self = downloads.lock()) {
            self->m_callback(entry);
        }
    });
}

auto ContainerDownloads::write(const ResEntry& entry, const std::string& container)
    -> std::pair<State, File> {
    // The list need not tell the checksum.
    const auto crc32 = entry.crc32 == 0 ? std::nullopt : std::optional(entry.crc32);
    const std::string folder =
        ContainerStore::folder(KorvelCommon::m_res_cache_dir) + entry.type + '/';
    if (auto file = ContainerStore::write(folder, entry.name, container, crc32)) {
        file->beginSync();
        return {State::Written, std::move(file)};
    }
    // Finds out why the file wasn't written: a checksum that differs means Damaged. If it matches,
    // or the list tells none, the cause lies elsewhere and the state is Failed.
    const bool isSound = !crc32 || LT_crc32(0, container.data(), container.size()) == crc32;
    return {isSound ? State::Failed : State::Damaged, File()};
}

// Containers take their places in groups: to wait for the disk with each would take longer than its
// transfer.
void ContainerDownloads::storeWritten() {
    decltype(m_written) group;
    {
        const std::lock_guard lock(m_mutex);
        // Files that are written don't wait for a slow transfer.
        const bool hasMore = std::ranges::count(m_downloads, State::Waiting, &Download::state) > 0;
        const bool isRecent = Clock::runningMicroseconds() - m_firstWritten < kPatience;
        // Five files wait if others are still to start and 0.2 seconds have passed. They are
        // placed after 0.6 seconds, or when there are 32, or when no entry is Waiting. The time is
        // checked as answers arrive; no timer runs.
        if (m_isMultiThread && m_written.size() < kGroup && hasMore && isRecent) {
            return;
        }
        // Taken over as a whole under the lock, so that another thread arriving here can't place
        // the same files.
        group.swap(m_written);
    }
    for (const auto& [entry, file] : group) {
        const bool isStored = ContainerStore::place(entry->localPath(), *file);
        {
            const std::lock_guard lock(m_mutex);
            std::ranges::find(m_downloads, entry, &Download::entry)->state =
                isStored ? State::Stored : State::Failed;
        }
        if (!isStored) {
            tellFailure(entry);
        }
    }
}

// Starts nothing itself; a later startNext() picks the entry up. Other states are left alone, or a
// running transfer would be started twice.
void ContainerDownloads::retry(const ResEntry* entry) {
    const std::lock_guard lock(m_mutex);
    const auto download = std::ranges::find(m_downloads, entry, &Download::entry);
    if (download != m_downloads.end() &&
        (download->state == State::Failed || download->state == State::Damaged)) {
        download->state = State::Waiting;
    }
}

// Stored entries count until removeStored() is called, and failed ones until they have been
// fetched.
size_t ContainerDownloads::remaining() const {
    const std::lock_guard lock(m_mutex);
    return m_downloads.size();
}

bool ContainerDownloads::isTransferring() const {
    const std::lock_guard lock(m_mutex);
    return std::ranges::any_of(m_downloads, [](const Download& download) {
        // A Written file isn't in its place yet, so it still counts; Waiting and failed ones
        // don't.
        return download.state == State::Running || download.state == State::Written;
    });
}

bool ContainerDownloads::isDamaged(const ResEntry* entry) const {
    const std::lock_guard lock(m_mutex);
    const auto download = std::ranges::find(m_downloads, entry, &Download::entry);
    return download != m_downloads.end() && download->state == State::Damaged;
}
