#pragma once

#include <filesystem>
#include <vector>

// Makes the ten databases of master data in the folder: real tables with the rows of
// sample/resources/rows, a file for each table. Answers the databases' files.
std::vector<std::filesystem::path> makeMasterDatabases(const std::filesystem::path& source,
                                                       const std::filesystem::path& folder);
