#pragma once

#include <cstdint>
#include <optional>

// Tells the player that the back key does nothing on this screen, at most every two seconds.
class BackKeyNotAvailableToastDisplay {
public:
    static BackKeyNotAvailableToastDisplay* getInstance();

    void show();

private:
    std::optional<int64_t> m_lastShown;
};
