#pragma once

namespace Quest {

// Keeps the place of a field that is no more in a record's list, with what stood there at first:
// unused<int>, unused<int, -1>.
template <class Value, auto... initial>
inline const Value unused = Value(initial...);

}  // namespace Quest
