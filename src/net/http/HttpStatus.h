#pragma once

// The statuses by which the game server tells what has happened.
enum HTTP_STATUS : int {
    HTTP_STATUS_OK = 200,
    HTTP_STATUS_WRONG = 400,  // the reply's error code says why
    HTTP_STATUS_NO_SESSION = 401,
    HTTP_STATUS_REFUSED = 403,
    HTTP_STATUS_GONE = 404,
    HTTP_STATUS_TOO_SLOW = 408,
    HTTP_STATUS_OPEN_PURCHASE = 409,  // in the web store
    HTTP_STATUS_TOO_MANY = 429,
    HTTP_STATUS_NEWS_FIRST = 450,  // the player has to read them
    HTTP_STATUS_NOT_NOW = 460,     // nothing has changed; the player can try again
    HTTP_STATUS_BUSY = 502,
    HTTP_STATUS_MAINTENANCE = 503,
    HTTP_STATUS_CLOSED = 511,       // an event is over, or under maintenance
    HTTP_STATUS_OTHER_RATES = 512,  // a gacha has other chances than the player has seen
};
