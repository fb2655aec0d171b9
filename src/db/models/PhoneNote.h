#pragma once

#include <functional>

// For what the phone alone remembers: on a full disk the player goes on without it. As a part of an
// open transaction it still fails with the rest. False when it isn't kept.
bool keepNote(const std::function<void()>& write);
