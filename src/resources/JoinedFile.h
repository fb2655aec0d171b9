#pragma once

#include <string>

// A large container that comes in parts, each in a container of its own. It is joined in the cache
// folder when it is needed and deleted after that.
namespace JoinedFile {

std::string pathOf(const std::string& name);

// Takes as long as copying it, on any thread. False when a part is missing or damaged; without an
// index it stays as it was joined before.
bool join(const std::string& name);
void remove(const std::string& name);

}  // namespace JoinedFile
