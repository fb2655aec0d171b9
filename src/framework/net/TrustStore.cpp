#include "framework/net/TrustStore.h"

#include <map>
#include <mutex>

#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"
#include "framework/core/LTStorage.h"

namespace lussetBase::Net {

namespace {

std::string readPlace(const std::string& place) {
    const IO::Directory& directory = *IO::Directory::getIMP();
    std::string text;
    if (directory.getType(place) != FILE_KIND_DIRECTORY) {
        LTStorage::readToBuffer(place, STORAGE_READ, text);
        return text;
    }
    for (const IO::DirectoryItem& item : directory.list(place)) {
        std::string certificate;
        if (item.kind != FILE_KIND_DIRECTORY &&
            LTStorage::readToBuffer(item.fullPath, 0, certificate) == LT_SUCCESS) {
            text += certificate + '\n';
        }
    }
    return text;
}

}  // namespace

std::shared_ptr<const std::string> readCertificates(const std::string& place) {
    static std::mutex mutex;
    static auto& known = *new std::map<std::string, std::shared_ptr<const std::string>>;
    const std::lock_guard lock(mutex);
    auto& certificates = known[place];
    if (!certificates) {
        std::string text = place.empty() ? "" : readPlace(place);
        if (!text.empty()) {
            certificates = std::make_shared<const std::string>(std::move(text));
        }
    }
    return certificates;
}

}  // namespace lussetBase::Net
