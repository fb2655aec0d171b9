#pragma once

#include <filesystem>
#include <vector>

// Puts the rows of sample/resources/rows into the open master databases. The rows of a table may
// lie in several files: MstCharacter.tsv, MstCharacter.pairs.tsv.
void fillMasterDatabases(const std::filesystem::path& source);

// Makes the ten databases of master data in the folder: real tables with these rows. Answers the
// databases' files.
std::vector<std::filesystem::path> makeMasterDatabases(const std::filesystem::path& source,
                                                       const std::filesystem::path& folder);
