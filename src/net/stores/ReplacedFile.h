#pragma once

#include <string>

// Moves a damaged file or folder out of the way of its successor. It is kept beside it under
// another name: what these stores hold can't be fetched again. True when the name is free now.
bool keepReplacedFile(const std::string& path);
