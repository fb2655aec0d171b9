#pragma once

#include <map>
#include <string>
#include <string_view>

#include "framework/core/AndroidContext.h"
#include "kits/AssetManager.h"
#include "tests/kit/DeviceFolder.h"

// The contents as numbered parts of at most so many bytes, and their index: by their endings.
std::map<std::string, std::string> splitFile(std::string_view contents, size_t partSize,
                                             uint64_t serial);

// A device with empty storage roots below "files" and a folder "assets" of packaged files, for as
// long as the object lives. A phone that runs stands still meanwhile, and has its own back
// afterwards.
class DeviceStorage {
public:
    DeviceStorage();
    ~DeviceStorage();

    std::string path(const std::string& name) const { return m_folder.path(name); }
    std::string cache(const std::string& name) const { return path("files/Cache/" + name); }
    // Makes the folders on the way too.
    void put(const std::string& name, std::string_view contents = "x") const;
    // With all that it is split into.
    void putSplit(const std::string& name, std::string_view contents, size_t partSize,
                  uint64_t serial) const;

private:
    DeviceFolder m_folder;
    AAssetManager m_assets{m_folder.path("assets")};
    const LTAndroidContext m_before;
};
