#pragma once

namespace Quest {

// Keeps the place of a field that is no more in a record's list, with what stood there at first:
// unused<int>, unused<int, -1>. So saves of earlier builds that bear the same version (all others
// are refused) stay readable, as do turns of a partner who plays with one.
template <class Value, auto... initial>
inline const Value unused = Value(initial...);

}  // namespace Quest
