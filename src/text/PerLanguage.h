/*
 * Holds one value for each display language and picks the one in force at the time of the call, so
 * a change of language shows at the next read.
 */
#pragma once

#include <array>

#include "text/RZLanguage.h"

// One value for each display language. The tables fill the Japanese one only.
template <class T>
class PerLanguage {
public:
    constexpr explicit PerLanguage(T japanese, T others = T())
        : m_values{japanese, others, others, others} {}

    const T& current() const { return m_values[RZLanguage::getCurrentLanguage()]; }
    constexpr const T& operator[](RZLanguage::LANGUAGE_TYPE language) const {
        return m_values[index(language)];
    }
    constexpr T& operator[](RZLanguage::LANGUAGE_TYPE language) {
        return m_values[index(language)];
    }

private:
    static constexpr int index(RZLanguage::LANGUAGE_TYPE language) {
        // An index out of range, such as LANGUAGE_NONE (-1), falls back to the Japanese entry at
        // 0.
        return language >= 0 && language < RZLanguage::LANGUAGE_COUNT ? language : 0;
    }

    std::array<T, RZLanguage::LANGUAGE_COUNT> m_values;
};
