/*
 * Sends one request and lets judgeNews turn the status HTTP_STATUS_NEWS_FIRST into a result for
 * the caller, not a common error.
 */
#include "data/social/ImportantNewsCheck.h"

#include "net/http/HttpStatus.h"
#include "net/http/TellServer.h"

void checkImportantNews(RZHttpAgent& agent, AsyncCallback done) {
    tellServer(agent,
               {.path = "/admin_gifts/check_important_notice.json",
                .statusHandling = {{HTTP_STATUS_NEWS_FIRST, HTTPERROR_HANDLING_CALLBACK}},
                .judge = judgeNews},
               std::move(done));
}
