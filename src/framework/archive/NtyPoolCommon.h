#pragma once

#include <cstdint>
#include <string>

#include "framework/core/ResultCode.h"

namespace lussetBase::util::GNP {

// What the pool answers beside the codes of archives and split files.
constexpr int32_t GNP_NO_ENTRY = static_cast<int32_t>(0xC0000000);
constexpr int32_t GNP_NO_POOL = static_cast<int32_t>(0xC0000002);
constexpr int32_t GNP_CANNOT_WRITE = static_cast<int32_t>(0xC0000004);
constexpr int32_t GNP_CANNOT_OPEN = static_cast<int32_t>(0xC0000005);
constexpr int32_t GNP_NO_FILE = static_cast<int32_t>(0xC0000006);
constexpr int32_t GNP_BAD_ARCHIVE = static_cast<int32_t>(0xC0000009);
constexpr int32_t GNP_NO_VOLUME = static_cast<int32_t>(0xC000000A);

// Files that lie beside an archive, named after it.
constexpr const char* BURST_INDEX_ENDING = ".vbx";
constexpr const char* IDENTITY_STAMP_ENDING = ".Gemfile.lock";
constexpr const char* PATCH_INDEX_ENDING = ".yml";
constexpr const char* PATCH_FOLDER_ENDING = ".Gemfile";

// The files of archives, attached or not.
class NtyPoolCommon {
public:
    // Finds an archive by path or name; one that came in parts is joined first.
    static int32_t lookupPhysicalVolume(const std::string& name, std::string& path);
    // Packaged archives have theirs in the cache folder.
    static std::string sideFile(const std::string& volumePath, const char* ending);
    // Deletes an archive with everything that belongs to it; packaged files stay.
    static int32_t destroyPhysicalVolume(const std::string& name);
};

}  // namespace lussetBase::util::GNP
