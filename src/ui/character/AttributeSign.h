#pragma once

#include <string>

// An attribute's picture with its word, as on filters and on the boards of events. Empty for an
// unknown one.
std::string getAttributeSignFilename(int attribute);
