/*
 * Keeps container files below the cache folder in step with the attached pool, the checksum cache
 * and the picture caches. Storing takes two steps: write() fills and checks a SafeFile, place()
 * commits it, notes its checksum and, if the path was attached, attaches the new file instead.
 * Removal reads the names inside while the file still exists, then detaches it, deletes it and
 * forgets its checksum. The calls for whole folders share one recursive walk.
 */
#include "resources/ContainerStore.h"

#include <algorithm>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/archive/NtyPoolCommon.h"
#include "framework/archive/NtyReader.h"
#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"
#include "framework/core/FileName.h"
#include "framework/core/SafeFile.h"
#include "framework/platform/MainThread.h"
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

// Folders come after what they hold.
template <class Visit>
void walk(const std::string& folder, const Visit& visit) {
    for (const DirectoryItem& item : Directory::getIMP()->list(folder)) {
        if (item.kind == FILE_KIND_DIRECTORY) {
            walk(item.fullPath, visit);
        }
        // Visited after the recursion, so that removeFolder() comes to a folder when the
        // containers in it have been dealt with.
        visit(item);
    }
}

void createFolders(const std::string& path) {
    const std::string& root = Directory::getIMP()->getCachePath();
    // The path must begin with the root. The search skips the slash right behind the root and ends
    // with the last one: root "/c" and path "/c/container/a/x.nty" give "/c/container", then
    // "/c/container/a".
    for (size_t end = root.size(); (end = path.find('/', end + 1)) != path.npos;) {
        Directory::getIMP()->createDirectory(path.substr(0, end));
    }
}

std::vector<std::string> namesIn(const std::string& path) {
    std::vector<std::string> names;
    lussetBase::Data::NtyReader container;
    // A container that can't be opened gives no names, so nothing is dropped from the caches for
    // it.
    if (container.open(path)) {
        for (const auto& entry : container.segments()) {
            names.push_back(entry.name);
        }
    }
    return names;
}

// Main thread only.
void forgetPictures(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        if (!name.empty()) {
            RZSSTextureCache::forgetImage(name);
            LTSSBinaryLoader::forget(name);
        }
    }
}

}  // namespace

std::string ContainerStore::folder(std::string_view setting) {
    return Directory::getIMP()->getCachePath() + std::string(setting);
}

bool ContainerStore::save(const std::string& folder, const std::string& name,
                          std::string_view bytes, std::optional<uint32_t> crc32) {
    const auto container = write(folder, name, bytes, crc32);
    return container && place(folder + name, *container);
}

std::unique_ptr<SafeFile> ContainerStore::write(const std::string& folder, const std::string& name,
                                                std::string_view bytes,
                                                std::optional<uint32_t> crc32) {
    // Tested first, so that a refused name creates no folders either.
    if (!isSafeFileName(name)) {
        return nullptr;
    }
    createFolders(folder + name);
    auto file = std::make_unique<SafeFile>(folder + name);
    // Without an expected checksum the file's own takes its place, and the comparison holds by
    // itself.
    const bool isWritten = file->write(bytes) && crc32.value_or(file->crc32()) == file->crc32();
    return isWritten ? std::move(file) : nullptr;
}

bool ContainerStore::place(const std::string& path, SafeFile& container) {
    const bool isAttached = GlobalNtyPool::isAttached(path);
    // Read before the commit, as afterwards the path leads to the new file and the old names can't
    // be had.
    const std::vector<std::string> replaced =
        isAttached ? namesIn(path) : std::vector<std::string>();
    // A failed commit leaves before the checksum cache and the pool are touched, so both still
    // describe the old file.
    if (!container.commit()) {
        return false;
    }
    ContainerCRCCache::getInstance().addCRC(path, container.crc32());
    if (isAttached) {
        // Or its entries would be read at their old places.
        if (!attach(path)) {
            // The new file is stored all the same and the answer stays true; it just isn't
            // attached.
            GlobalNtyPool::detach(path, GNP::DETACH_ONLY);
        }
        // The caches belong to the main thread, but this may run on a transfer's. The names are
        // copied, as this call may be over by then.
        postToMainThread([replaced] { forgetPictures(replaced); });
    }
    return true;
}

bool ContainerStore::attach(const std::string& path) {
    return GlobalNtyPool::attach(path, nullptr, GNP::ATTACH_NOW) >= 0;
}

void ContainerStore::detach(const std::string& path) {
    forgetPictures(namesIn(path));
    GlobalNtyPool::detach(path, GNP::DETACH_ONLY);
}

void ContainerStore::remove(const std::string& path) {
    detach(path);
    // With no regular file at the path nothing is deleted, but it has been detached and its
    // checksum is forgotten too.
    if (Directory::getIMP()->getType(path) == FILE_KIND_REGULAR) {
        GNP::NtyPoolCommon::destroyPhysicalVolume(path);
        // A damaged container is still there.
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
