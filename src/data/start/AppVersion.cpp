/*
 * Asks the server whether this version may still be played and keeps the answer in one global,
 * which has the struct's defaults until a reply was read.
 */
#include "data/start/AppVersion.h"

#include "framework/json/ServerObject.h"

namespace {

AppVersion g_version;

}  // namespace

const AppVersion& AppVersion::get() {
    return g_version;
}

void AppVersion::fetch(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [](yajl_val reply) {
        const ServerObject version(reply);
        g_version = {version.flag("need_update"), version.text("message"),
                     version.flag("app_review")};
    };
    callServer(agent, {.path = "/client_requirements/need_update"}, read, std::move(done));
}
