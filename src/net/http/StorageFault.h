#pragma once

#include "framework/core/AsyncResult.h"
#include "litesql/Errors.h"

// What a database error means to whoever asked the server: a full disk harms nothing, so the same
// may go well the next time.
inline ASYNC_RESULT resultOf(const litesql::Except& fault) {
    const bool isMissing = dynamic_cast<const litesql::NotFound*>(&fault);
    return fault.fault() == litesql::Fault::Passing && !isMissing ? ASYNC_RESULT_FAILURE
                                                                  : ASYNC_RESULT_DATABASE_BROKEN;
}
