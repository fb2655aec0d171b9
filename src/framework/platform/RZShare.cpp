/*
 * Hands a message, a link and, in one variant, the path of an image to a Java helper that opens
 * the share window; no result comes back to the caller.
 */
#include "framework/platform/RZShare.h"

#include "engine/JavaClass.h"

namespace {

const engine::JavaClass g_share("jp/co/wenara/util/share/RZShareHelper");

}  // namespace

RZShare* RZShare::getInstance() {
    static RZShare share;
    return &share;
}

void RZShare::openShareWindow(const char* message, const char* link) {
    g_share.call("openShareWindow", message, link);
}

void RZShare::openShareWindowWithImage(const char* message, const char* link,
                                       const char* imagePath) {
    g_share.call("openShareWindowWithImage", message, link, imagePath);
}
