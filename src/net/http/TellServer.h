#pragma once

#include "net/http/ServerCall.h"

// For what the server shall know, and nothing comes of: its reply may be empty.
void tellServer(RZHttpAgent& agent, ServerCall call, AsyncCallback done);
