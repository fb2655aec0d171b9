#pragma once

#include <yajl/yajl_tree.h>

#include <memory>

class CharacterDataDetail;

// The character that another player shows or brings, in the form that he has chosen, from the
// object that has both. Null when the master data don't know it.
std::unique_ptr<CharacterDataDetail> readInChosenForm(yajl_val object);
