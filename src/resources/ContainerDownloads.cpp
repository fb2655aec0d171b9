#include "resources/ContainerDownloads.h"

#include <algorithm>

#include "framework/archive/Checksums.h"
#include "framework/core/KorvelCommon.h"
#include "framework/platform/MainThread.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "resources/ContainerStore.h"

namespace {

constexpr int kMostAtOnce = 8;
constexpr int kMostPerFrame = 100;

}  // namespace

ContainerDownloads::ContainerDownloads(std::shared_ptr<const ResListComparison> comparison,
                                       bool isMultiThread, FailureCallback callback)
    : m_comparison(std::move(comparison)),
      m_isMultiThread(isMultiThread),
      m_callback(std::move(callback)) {
    for (const ResEntry* entry : m_comparison->missing()) {
        // What lies nowhere would keep the others from being complete.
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

size_t ContainerDownloads::removeStored() {
    const std::lock_guard lock(m_mutex);
    return std::erase_if(m_downloads,
                         [](const Download& download) { return download.state == State::Stored; });
}

void ContainerDownloads::goOn() {
    {
        const std::lock_guard lock(m_mutex);
        m_startsLeft = m_isMultiThread ? kMostPerFrame : 1;
    }
    startNext();
}

void ContainerDownloads::pause() {
    const std::lock_guard lock(m_mutex);
    m_startsLeft = 0;
}

void ContainerDownloads::startNext() {
    std::vector<std::shared_ptr<RZHttpConnector>> connectors;
    {
        const std::lock_guard lock(m_mutex);
        // Those that failed keep their places.
        int places = m_isMultiThread ? kMostAtOnce : 1;
        for (Download& download : m_downloads) {
            if (download.state == State::Stored) {
                continue;
            }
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
    for (const auto& connector : connectors) {
        connector->connect();
    }
}

std::shared_ptr<RZHttpConnector> ContainerDownloads::makeConnector(const ResEntry* entry) {
    auto connector = RZHttpConnector::create(entry->url + '/' + entry->name);
    connector->setDownload();
    connector->setWorker(m_isMultiThread ? RZHttpConnector::Worker::Pool
                                         : RZHttpConnector::Worker::Single);
    connector->setReceiver([downloads = weak_from_this(), entry](const RZHttpResponse* response) {
        if (const auto self = downloads.lock()) {
            self->receive(entry, response);
        }
    });
    return connector;
}

void ContainerDownloads::receive(const ResEntry* entry, const RZHttpResponse* response) {
    const State state = response && response->getStatusCode() == 200
                            ? store(*entry, response->getResponseBody())
                            : State::Failed;
    {
        const std::lock_guard lock(m_mutex);
        const auto download = std::ranges::find(m_downloads, entry, &Download::entry);
        download->state = state;
        download->connector = nullptr;
    }
    if (state != State::Stored) {
        postToMainThread([downloads = weak_from_this(), entry] {
            if (const auto self = downloads.lock()) {
                self->m_callback(entry);
            }
        });
    } else if (m_isMultiThread) {
        startNext();
    }
}

ContainerDownloads::State ContainerDownloads::store(const ResEntry& entry,
                                                    const std::string& container) {
    const std::string folder =
        ContainerStore::folder(KorvelCommon::m_res_cache_dir) + entry.type + '/';
    if (ContainerStore::save(folder, entry.name, container, entry.crc32)) {
        return State::Stored;
    }
    const bool isSound = LT_crc32(0, container.data(), container.size()) == entry.crc32;
    return isSound ? State::Failed : State::Damaged;
}

void ContainerDownloads::retry(const ResEntry* entry) {
    const std::lock_guard lock(m_mutex);
    const auto download = std::ranges::find(m_downloads, entry, &Download::entry);
    if (download != m_downloads.end() &&
        (download->state == State::Failed || download->state == State::Damaged)) {
        download->state = State::Waiting;
    }
}

size_t ContainerDownloads::remaining() const {
    const std::lock_guard lock(m_mutex);
    return m_downloads.size();
}

bool ContainerDownloads::isTransferring() const {
    const std::lock_guard lock(m_mutex);
    return std::ranges::find(m_downloads, State::Running, &Download::state) != m_downloads.end();
}

bool ContainerDownloads::isDamaged(const ResEntry* entry) const {
    const std::lock_guard lock(m_mutex);
    const auto download = std::ranges::find(m_downloads, entry, &Download::entry);
    return download != m_downloads.end() && download->state == State::Damaged;
}
