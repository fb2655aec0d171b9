#include "resources/ResListDownload.h"

#include <cstdio>
#include <mutex>

#include "framework/core/Artillery.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/SafeFile.h"
#include "framework/json/ValueMediator.h"
#include "framework/platform/MainThread.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "resources/ContainerStore.h"
#include "resources/ResList.h"

using rizud::alt_json::ValueMediator;

namespace {

// The new list waits beside the old one until it has proved to be one.
std::shared_ptr<const ResList> storeList(const std::string& container, const std::string& path) {
    static std::mutex mutex;  // a download that was given up may still be at it
    const std::lock_guard lock(mutex);
    const std::string candidate = path + ".new";
    auto list = writeFileSafely(candidate, container) ? ResList::read(candidate) : nullptr;
    if (list && std::rename(candidate.c_str(), path.c_str()) == 0) {
        return list;
    }
    std::remove(candidate.c_str());
    return nullptr;
}

}  // namespace

std::string ResListDownload::readAddress(const RZHttpResponse& response) {
    return ValueMediator::asString(ValueMediator::getValue(response.json(), "resource_list_uri"),
                                   "");
}

ResListDownload::ResListDownload(const std::string& uri, Callback callback)
    : m_callback(std::make_shared<const Callback>(std::move(callback))),
      m_connector(RZHttpConnector::create(uri)) {
    m_connector->setDownload();
    m_connector->setAsyncCallback([this](const RZHttpResponse& response) {
        if (response.getStatusCode() == 200) {
            store(response.getResponseBody());
        } else {
            (*m_callback)(false);
        }
    });
    m_connector->setAsyncErrorCallback([this](const RZHttpError&) { (*m_callback)(false); });
    m_connector->connect();
}

ResListDownload::~ResListDownload() {
    m_connector->cancel();
}

void ResListDownload::store(const std::string& container) {
    const std::string path = ContainerStore::folder(KorvelCommon::m_res_list_file);
    const auto work = [container, path, callback = std::weak_ptr(m_callback)] {
        postToMainThread([list = storeList(container, path), path, callback] {
            const auto listener = callback.lock();
            if (list) {
                ContainerStore::attach(path);
                ResList::current = list;
            }
            if (listener) {
                (*listener)(list != nullptr);
            }
        });
    };
    if (lussetBase::Threading::Artillery::runImmediate(work) < 0) {
        (*m_callback)(false);
    }
}
