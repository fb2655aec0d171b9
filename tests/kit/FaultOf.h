#pragma once

#include <functional>
#include <optional>

#include "litesql/Errors.h"

// What a database reports during these steps; nothing when all goes well.
inline std::optional<litesql::Fault> faultOf(const std::function<void()>& steps) {
    try {
        steps();
    } catch (const litesql::Except& error) {
        return error.fault();
    }
    return std::nullopt;
}
