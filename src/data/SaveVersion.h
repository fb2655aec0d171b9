#pragma once

#include <string>

// Marks saved work with the version of the application that saved it, since another version can't
// go on with it.
namespace SaveVersion {

std::string pack();
// Of a mark, or of a plain version name. What is neither comes from no version.
bool isCurrent(const std::string& stored);

}  // namespace SaveVersion
