#pragma once

#include "data/user/UserDataObject.h"

// What there is in the shop that the player wasn't told of yet.

// The server also tells when a sale began that is over.
bool isSaleNew(const UserDataObject& user);
bool areGoodsNew(const UserDataObject& user);
