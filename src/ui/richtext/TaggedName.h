#pragma once

#include <string>

// A text with tags and a place ("%s") for a name that a player has chosen: what looks like a tag in
// the name is none.
std::string withName(const std::string& format, const std::string& name);
