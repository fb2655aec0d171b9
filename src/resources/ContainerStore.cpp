#include "resources/ContainerStore.h"

#include <algorithm>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/archive/NtyPoolCommon.h"
#include "framework/archive/NtyReader.h"
#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"
#include "framework/core/FileName.h"
#include "framework/core/SafeFile.h"
#include "framework/ui/animation/LTSSBinaryLoader.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "resources/ContainerCRCCache.h"

using lussetBase::IO::Directory;
using lussetBase::IO::DirectoryItem;
using lussetBase::util::GlobalNtyPool;
namespace GNP = lussetBase::util::GNP;

namespace {

constexpr std::string_view kEnding = ".nty";

bool isContainer(const DirectoryItem& item) {
    return item.kind == FILE_KIND_REGULAR && item.name.ends_with(kEnding);
}

// Files are written beside their target, under its name and six characters more.
bool isLeftover(const DirectoryItem& item) {
    constexpr size_t kSuffix = 7;
    const size_t length = item.name.size() - std::min(item.name.size(), kSuffix);
    const std::string_view target = std::string_view(item.name).substr(0, length);
    // Containers, joined files and the notes beside both.
    constexpr std::string_view kTargets[] = {kEnding, ".combine", ".erb", ".lock"};
    return item.kind == FILE_KIND_REGULAR && item.name[length] == '.' &&
           std::ranges::any_of(kTargets, [&](auto ending) { return target.ends_with(ending); });
}

// Folders come after what they hold.
template <class Visit>
void walk(const std::string& folder, const Visit& visit) {
    for (const DirectoryItem& item : Directory::getIMP()->list(folder)) {
        if (item.kind == FILE_KIND_DIRECTORY) {
            walk(item.fullPath, visit);
        }
        visit(item);
    }
}

void createFolders(const std::string& path) {
    const std::string& root = Directory::getIMP()->getCachePath();
    for (size_t end = root.size(); (end = path.find('/', end + 1)) != path.npos;) {
        Directory::getIMP()->createDirectory(path.substr(0, end));
    }
}

void forgetPictures(const std::string& path) {
    lussetBase::Data::NtyReader container;
    if (!container.open(path)) {
        return;
    }
    for (const auto& entry : container.segments()) {
        if (!entry.name.empty()) {
            RZSSTextureCache::forgetImage(entry.name);
            LTSSBinaryLoader::forget(entry.name);
        }
    }
}

}  // namespace

std::string ContainerStore::folder(std::string_view setting) {
    return Directory::getIMP()->getCachePath() + std::string(setting);
}

bool ContainerStore::save(const std::string& folder, const std::string& name,
                          std::string_view bytes, std::optional<uint32_t> crc32) {
    if (!isSafeFileName(name)) {
        return false;
    }
    const std::string path = folder + name;
    createFolders(path);
    SafeFile file(path);
    if (!file.write(bytes) || crc32.value_or(file.crc32()) != file.crc32() || !file.commit()) {
        return false;
    }
    ContainerCRCCache::getInstance().addCRC(path, file.crc32());
    if (GlobalNtyPool::isAttached(path)) {
        attach(path);  // or its entries would be read at their old places
    }
    return true;
}

bool ContainerStore::attach(const std::string& path) {
    return GlobalNtyPool::attach(path, nullptr, GNP::ATTACH_NOW) >= 0;
}

void ContainerStore::detach(const std::string& path) {
    forgetPictures(path);
    GlobalNtyPool::detach(path, GNP::DETACH_ONLY);
}

void ContainerStore::remove(const std::string& path) {
    detach(path);
    if (Directory::getIMP()->getType(path) == FILE_KIND_REGULAR) {
        GNP::NtyPoolCommon::destroyPhysicalVolume(path);
        // A damaged one is still there.
        Directory::getIMP()->remove(path);
    }
    ContainerCRCCache::getInstance().forget(path);
}

std::vector<std::string> ContainerStore::list(const std::string& folder) {
    std::vector<std::string> paths;
    walk(folder, [&](const DirectoryItem& item) {
        if (isContainer(item)) {
            paths.push_back(item.fullPath);
        }
    });
    return paths;
}

bool ContainerStore::isEmpty(const std::string& folder) {
    return list(folder).empty();
}

void ContainerStore::removeLeftovers(const std::string& folder) {
    walk(folder, [](const DirectoryItem& item) {
        if (isLeftover(item)) {
            Directory::getIMP()->remove(item.fullPath);
        }
    });
}

void ContainerStore::removeFolder(const std::string& folder) {
    walk(folder, [](const DirectoryItem& item) {
        if (isContainer(item)) {
            remove(item.fullPath);
        } else if (item.kind == FILE_KIND_DIRECTORY) {
            Directory::getIMP()->remove(item.fullPath);
        }
    });
    Directory::getIMP()->remove(folder);
}
