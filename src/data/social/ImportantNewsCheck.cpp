#include "data/social/ImportantNewsCheck.h"

#include "net/http/HttpStatus.h"

void checkImportantNews(RZHttpAgent& agent, AsyncCallback done) {
    callServer(
        agent,
        {.path = "/admin_gifts/check_important_notice.json",
         .statusHandling = {{HTTP_STATUS_NEWS_FIRST, HTTPERROR_HANDLING_CALLBACK}},
         .needsReply = false,
         .judge = judgeNews},
        [](yajl_val) {}, std::move(done));
}
