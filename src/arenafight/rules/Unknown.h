#pragma once

namespace arenafight {

// The server may know more kinds than this version: they do nothing, and the log tells of each
// once.
void noteUnknown(const char* what, int number);

}  // namespace arenafight
