#pragma once

#include <tuple>
#include <utility>

// Values that are read anew from the player's data and stored there again later. When the reading
// breaks off, they are as before: what was read by half must not replace what is stored.
template <class... Values>
class WholeReading {
public:
    explicit WholeReading(Values&... values) : m_values(values...), m_before(values...) {}
    ~WholeReading() {
        if (!m_isComplete) {
            m_values = std::move(m_before);
        }
    }
    WholeReading(const WholeReading&) = delete;
    WholeReading& operator=(const WholeReading&) = delete;

    void complete() { m_isComplete = true; }

private:
    std::tuple<Values&...> m_values;
    std::tuple<Values...> m_before;
    bool m_isComplete = false;
};
