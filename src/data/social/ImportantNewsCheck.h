#pragma once

#include "net/http/ServerCall.h"

// Before a quest or a match: ASYNC_RESULT_IMPORTANT_NEWS when the player has to read news first.
void checkImportantNews(RZHttpAgent& agent, AsyncCallback done);
