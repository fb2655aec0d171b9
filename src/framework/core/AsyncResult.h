#pragma once

// What a data manager tells the delegate that waits for it.
enum ASYNC_RESULT : int {
    ASYNC_RESULT_SUCCESS = 0,
    ASYNC_RESULT_IMPORTANT_NEWS = 1,  // the player has to read them first
    ASYNC_RESULT_FAILURE = 2,
    ASYNC_RESULT_DATABASE_BROKEN = 3,
    ASYNC_RESULT_EVENT_ENDED = 4,  // told only for what belongs to an event
    ASYNC_RESULT_UNEXPECTED = 5,
    ASYNC_RESULT_OTHER_PLAYER = 6,  // than the one whose things lie on the device
};
