#include "resources/ContainerDownloads.h"

#include <algorithm>

#include "framework/archive/Checksums.h"
#include "framework/core/KorvelCommon.h"
#include "framework/platform/BackgroundWork.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "resources/ContainerStore.h"

namespace {

constexpr size_t kMostAtOnce = 8;

}  // namespace

ContainerDownloads::ContainerDownloads(std::shared_ptr<const ResListComparison> comparison,
                                       bool isMultiThread, FailureCallback callback)
    : m_comparison(std::move(comparison)),
      m_isMultiThread(isMultiThread),
      m_callback(std::move(callback)) {
    for (const ResEntry* entry : m_comparison->missing()) {
        m_downloads.push_back({entry});
    }
}

ContainerDownloads::~ContainerDownloads() {
    for (const Download& download : m_downloads) {
        if (download.connector) {
            download.connector->cancel();
        }
    }
}

size_t ContainerDownloads::removeStored() {
    return std::erase_if(m_downloads,
                         [](const Download& download) { return download.state == State::Stored; });
}

void ContainerDownloads::startNext() {
    const size_t count = std::min(m_downloads.size(), m_isMultiThread ? kMostAtOnce : 1);
    for (size_t i = 0; i < count; ++i) {
        if (m_downloads[i].state == State::Waiting) {
            start(m_downloads[i]);
        }
    }
}

void ContainerDownloads::start(Download& download) {
    const ResEntry* const entry = download.entry;
    download.state = State::Running;
    download.connector = RZHttpConnector::create(entry->url + '/' + entry->name);
    download.connector->setDownload();
    download.connector->setWorker(m_isMultiThread ? RZHttpConnector::Worker::Pool
                                                  : RZHttpConnector::Worker::Single);
    // The callbacks may let the owner give up all downloads.
    download.connector->setAsyncCallback(
        [downloads = weak_from_this(), entry](const RZHttpResponse& response) {
            if (const auto self = downloads.lock()) {
                self->receive(entry, response);
            }
        });
    download.connector->setAsyncErrorCallback(
        [downloads = weak_from_this(), entry](const RZHttpError&) {
            if (const auto self = downloads.lock()) {
                self->end(entry, State::Failed);
            }
        });
    download.connector->connect();
}

void ContainerDownloads::receive(const ResEntry* entry, const RZHttpResponse& response) {
    if (response.getStatusCode() != 200) {
        end(entry, State::Failed);
        return;
    }
    runInBackground([comparison = m_comparison, entry,
                     container = response.getResponseBody()] { return store(*entry, container); },
                    [downloads = weak_from_this(), entry](State state) {
                        if (const auto self = downloads.lock()) {
                            self->end(entry, state);
                        }
                    });
}

ContainerDownloads::State ContainerDownloads::store(const ResEntry& entry,
                                                    const std::string& container) {
    if (LT_crc32(0, container.data(), container.size()) != entry.crc32) {
        return State::Damaged;
    }
    const std::string folder =
        ContainerStore::folder(KorvelCommon::m_res_cache_dir) + entry.type + '/';
    return ContainerStore::save(folder, entry.name, container) ? State::Stored : State::Failed;
}

void ContainerDownloads::end(const ResEntry* entry, State state) {
    const auto download = std::ranges::find(m_downloads, entry, &Download::entry);
    download->state = state;
    download->connector = nullptr;
    if (state != State::Stored) {
        m_callback(entry);
    }
}

void ContainerDownloads::retry(const ResEntry* entry) {
    const auto download = std::ranges::find(m_downloads, entry, &Download::entry);
    if (download != m_downloads.end() &&
        (download->state == State::Failed || download->state == State::Damaged)) {
        download->state = State::Waiting;
    }
}

bool ContainerDownloads::isTransferring() const {
    return std::ranges::any_of(
        m_downloads, [](const Download& download) { return download.state == State::Running; });
}

bool ContainerDownloads::isDamaged(const ResEntry* entry) const {
    const auto download = std::ranges::find(m_downloads, entry, &Download::entry);
    return download != m_downloads.end() && download->state == State::Damaged;
}
