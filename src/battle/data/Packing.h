#pragma once

#include "battle/data/FieldLists.h"
#include "data/Packing.h"

// Parameters among the fields of the battle's records.
namespace Quest {

using ::packValue;
using ::unpackValue;

inline void packValue(Packer& packer, const Arguments& arguments) {
    packValue(packer, arguments.texts());
}

inline void unpackValue(const msgpack::object& packed, Arguments& arguments) {
    Arguments::Texts texts;
    unpackValue(packed, texts);
    arguments = Arguments(std::move(texts));
}

}  // namespace Quest
