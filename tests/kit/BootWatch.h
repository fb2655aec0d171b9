#pragma once

#include "ui/scene/BootEntry.h"

// Sees whether the game begins anew, as with a new day or after a failure. It doesn't really: the
// screen stays.
class BootWatch {
public:
    BootWatch() {
        BootEntry::setMaker([this](BootEntry::LAUNCH_TYPE) {
            m_hasBegun = true;
            return nullptr;
        });
    }
    BootWatch(const BootWatch&) = delete;
    ~BootWatch() { BootEntry::setMaker({}); }

    [[nodiscard]] bool hasBegun() const { return m_hasBegun; }

private:
    bool m_hasBegun = false;
};
