#pragma once

#include "db/user/InitialDownload.h"

// How far the first download of resources got, and the score of the game played meanwhile.
class InitialDownloadModel : public korveldb::InitialDownload {
public:
    using InitialDownload::InitialDownload;

    enum State {
        FIRST_DOWNLOAD_NOT_STARTED = 0,
        FIRST_DOWNLOAD_STARTED = 1,
        FIRST_DOWNLOAD_FINISHED = 3,
    };

    static int getFirstDownloadState();
    static int getTapCount();
    static int getJewelCount();
    static void updateFirstDownloadState(State state);
    static void updateTapCount(int count);
    static void updateJewelCount(int count);
};
