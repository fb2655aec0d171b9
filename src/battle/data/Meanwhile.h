#pragma once

#include <type_traits>
#include <utility>

namespace Quest {

// Something has another value for as long as this lives; then the one from before is back.
template <class Value>
class Meanwhile {
public:
    Meanwhile(Value& place, std::type_identity_t<Value> now)
        : m_place(place), m_before(std::exchange(place, std::move(now))) {}
    ~Meanwhile() { m_place = std::move(m_before); }
    Meanwhile(const Meanwhile&) = delete;
    Meanwhile& operator=(const Meanwhile&) = delete;

private:
    Value& m_place;
    Value m_before;
};

}  // namespace Quest
