#pragma once

#include <string>

// Files by their logical names, wherever the storage finds them.
namespace UtilityForFile {

bool isExistFile(const std::string& name);
// Empty when the file can't be read.
std::string getFileContents(const std::string& name);

}  // namespace UtilityForFile
