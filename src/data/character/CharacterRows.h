#pragma once

#include "data/character/CharacterDataDetail.h"

namespace masterdb {
class MstCharacter;
}
namespace korveldb {
class UserCharacter;
}

// Fill records from the databases' rows: first from that of the master data, then from the
// player's.
void readMaster(CharacterDataLite& character, const masterdb::MstCharacter& row);
void readMaster(CharacterDataDetail& character, const masterdb::MstCharacter& row);
void readOwned(CharacterDataLite& character, const korveldb::UserCharacter& row);
void readOwned(CharacterDataDetail& character, const korveldb::UserCharacter& row);
