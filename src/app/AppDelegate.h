#pragma once

#include "engine/Application.h"

// Starts the game, and lets it know when the phone puts it aside and takes it up again.
class AppDelegate : public engine::Application {
public:
    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;
};
