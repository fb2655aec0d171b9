#pragma once

#include <functional>
#include <utility>

#include "framework/core/FastDelegate.h"
#include "resources/ResourceUpdate.h"

// The resources that the game holds from its start to its end.
class GameResources : public WeakTarget {
public:
    // What the boot downloads; other screens fetch the rest when they need it.
    static ResourceSelection all();

    // Makes the downloaded ones readable, with the sounds of the engine that their settings name.
    void attach(std::function<void()> done);

private:
    void attachSounds();
    void finish() { std::exchange(m_done, {})(); }

    std::function<void()> m_done;
};
