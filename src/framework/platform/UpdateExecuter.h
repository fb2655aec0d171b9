#pragma once

class UpdateExecuter {
public:
    // Opens the game's page in the phone's store.
    static void startUpdate();
};
