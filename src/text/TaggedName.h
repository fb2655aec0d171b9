#pragma once

#include <string>

// A name that a player has chosen, for a text with tags: what looks like a tag in it is none.
std::string withoutTags(const std::string& name);
// The same for a text with just one place ("%s") for it.
std::string withName(const std::string& format, const std::string& name);
