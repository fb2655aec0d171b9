#pragma once

#include <string>

// Marks saved work with the version of the application that saved it, since another version can't
// go on with it.
namespace SaveVersion {

std::string pack();
// Takes a mark or a plain version name; anything else comes from no version.
bool isCurrent(const std::string& stored);

}  // namespace SaveVersion
