#pragma once

#include <string_view>
#include <utility>
#include <vector>

// The members of an object as they stand in its text, keys and values unread: for long objects of
// which most is known already. Nothing when the object doesn't come to its end.
std::vector<std::pair<std::string_view, std::string_view>> memberTexts(std::string_view object);
