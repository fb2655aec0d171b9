#include "framework/platform/RZShare.h"

#include "engine/JavaClass.h"

namespace {

const engine::JavaClass g_helper("jp/co/wenara/util/share/RZShareHelper");

}  // namespace

RZShare* RZShare::getInstance() {
    static RZShare share;
    return &share;
}

void RZShare::openShareWindow(const char* message, const char* link) {
    g_helper.call("openShareWindow", message, link);
}

void RZShare::openShareWindowWithImage(const char* message, const char* link,
                                       const char* imagePath) {
    g_helper.call("openShareWindowWithImage", message, link, imagePath);
}
