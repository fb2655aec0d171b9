#pragma once

#include <filesystem>

namespace sample {

constexpr const char* DATED_MASTER_DATA = "master_of_today.nty";

// A folder with master data whose periods are those of today, and with a list that names them among
// the other resources.
const std::filesystem::path& datedResources();

}  // namespace sample
