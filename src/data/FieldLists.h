#pragma once

#include <type_traits>

// A record that is kept names its fields once, in the order in which they are packed (Packing.h):
//
//     template <class Self, class Field>
//     static void fields(Self& self, Field&& field) {
//         listFields(field, self.type, self.uses);
//     }

template <class Field, class... Members>
void listFields(Field& field, Members&... members) {
    (field(members), ...);
}

// A base of a record: to name it in the record's list as one of its own, or to empty it as a whole.
template <class Base, class Self>
auto& part(Self& self) {
    return static_cast<std::conditional_t<std::is_const_v<Self>, const Base, Base>&>(self);
}

template <class Record>
concept IsRecord = requires(Record& record) {
    Record::fields(record, [](auto&&...) {});
};
