#pragma once

#include "framework/core/AsyncResult.h"
#include "litesql/Errors.h"
#include "net/stores/LocalDatabases.h"

// What a database error means to whoever asked the server: a full disk harms nothing, so the same
// may go well the next time. What the phone has lost for good stays so.
inline ASYNC_RESULT resultOf(const litesql::Except& fault) {
    const bool isMissing = dynamic_cast<const litesql::NotFound*>(&fault);
    const bool isPassing = fault.fault() == litesql::Fault::Passing && !isMissing;
    return isPassing && !LocalDatabases::isDatabaseLost() ? ASYNC_RESULT_FAILURE
                                                          : ASYNC_RESULT_DATABASE_BROKEN;
}
