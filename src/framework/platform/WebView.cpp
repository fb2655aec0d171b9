/*
 * Passes calls for web pages on to a Java dispatcher and brings its events back. A new or moved
 * view has its rectangle turned into screen pixels on request, flag texts become booleans, and key
 * and value arrays become lists. Events come in through the JNI functions and go to callbacks kept
 * in three atomics: whether an address may load is answered at once on the calling thread, while a
 * finished or failed load is posted to the main thread.
 */
#include "framework/platform/WebView.h"

#include <atomic>

#include "engine/GLView.h"
#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_WebView_LTWebView.h"

namespace {

const engine::JavaClass g_views(JAVA_PACKAGE "WebView/LTWebViewDispatcherNotify");

// Atomic because a setter and a callback from Java may run on different threads. Null means that
// nobody listens.
std::atomic<bool (*)(const char*, int, int)> g_shouldStart{nullptr};
std::atomic<void (*)()> g_didFinish{nullptr};
std::atomic<void (*)(const char*)> g_didFail{nullptr};

struct Place {
    int x;
    int y;
    int width;
    int height;
};

// From design points to the screen's pixels; y is counted from the top in both.
Place toScreen(const Place& place) {
    const engine::GLView& view = engine::GLView::instance();
    const engine::Size frame = view.getFrameSize();
    const engine::Size design = view.getDesignSize();
    const float scale = view.getScale();
    const auto pixels = [&](int points) { return static_cast<int>(scale * points); };
    // Half of what the scaled design leaves free, as it is centred in the frame. With a frame 2000
    // high, a design 960 high and a scale of 2, that is (2000 - 1920) / 2 = 40, so y 100 lands at
    // 240.
    const auto margin = [&](float whole, float used) { return (whole - used * scale) / 2; };
    return {static_cast<int>(margin(frame.width, design.width) + pixels(place.x)),
            static_cast<int>(margin(frame.height, design.height) + pixels(place.y)),
            pixels(place.width), pixels(place.height)};
}

bool isSet(const char* flag) {
    return flag && *flag;
}

std::vector<std::string> textsOf(const char* const* texts, int count) {
    std::vector<std::string> list;
    for (int i = 0; i < count; ++i) {
        // A std::string can't be built from null, so a null entry becomes an empty text and keeps
        // keys and values in step.
        list.emplace_back(texts[i] ? texts[i] : "");
    }
    return list;
}

// Page stands for whatever follows the rectangle, so that the three kinds of page share the
// conversion and the call. No answer from Java is reported as false.
template <class... Page>
bool add(Place place, bool convert, const Page&... page) {
    if (convert) {
        place = toScreen(place);
    }
    return g_views.call<bool>("addWebView", place.x, place.y, place.width, place.height, page...)
        .value_or(false);
}

}  // namespace

bool addWebView(int x, int y, int width, int height, const char* url, int a, int b, bool convert,
                int c, const char* flag, int, const char* text1, const char* text2) {
    return add({x, y, width, height}, convert, url, a, b, c, isSet(flag), text1, text2);
}

bool addWebViewWithHeader(int x, int y, int width, int height, const char* url, int count,
                          const char* const* keys, const char* const* values, int a, int b,
                          bool convert, int c, const char* flag, int, const char* text1,
                          const char* text2) {
    return add({x, y, width, height}, convert, url, textsOf(keys, count), textsOf(values, count), a,
               b, c, isSet(flag), text1, text2);
}

bool addWebViewWithData(int x, int y, int width, int height, const char* textA, const char* textB,
                        int a, int b, bool convert, int c, const char* flag, int, const char* text1,
                        const char* text2) {
    return add({x, y, width, height}, convert, textA, textB, a, b, c, isSet(flag), text1, text2);
}

void removeWebView(int view) {
    g_views.call("removeWebView", view);
}

void requestWebView(const char* url, int view, const char* flag, int, const char* text1,
                    const char* text2) {
    g_views.call("requestWebView", url, view, isSet(flag), text1, text2);
}

void requestWebViewWithHeader(const char* url, int count, const char* const* keys,
                              const char* const* values, int view, const char* flag, int,
                              const char* text1, const char* text2) {
    // The same Java name as for the plain request; the two lists in the arguments tell them apart.
    g_views.call("requestWebView", url, textsOf(keys, count), textsOf(values, count), view,
                 isSet(flag), text1, text2);
}

void requestWebViewWithData(const char* textA, const char* textB, int view, const char* flag, int,
                            const char* text1, const char* text2) {
    g_views.call("requestWebView", textA, textB, view, isSet(flag), text1, text2);
}

void reloadWebView(int view) {
    g_views.call("reloadWebView", view);
}

void executeJsInWebView(const char* script, int view) {
    g_views.call("executeJsInWebView", script, view);
}

void setRectWebView(int x, int y, int width, int height, int view, bool convert) {
    Place place{x, y, width, height};
    if (convert) {
        place = toScreen(place);
    }
    g_views.call("setRectWebView", place.x, place.y, place.width, place.height, view);
}

void setOrderWebView(int order, int view) {
    g_views.call("setOrderWebView", order, view);
}

void enableWebView(bool isEnabled, int view) {
    g_views.call("enableWebView", isEnabled, view);
}

void enableCache(bool isEnabled, int view) {
    g_views.call("enableCache", isEnabled, view);
}

void enableCookie(bool isEnabled, int view) {
    g_views.call("enableCookie", isEnabled, view);
}

void clearCache(int view) {
    g_views.call("clearCache", view);
}

void clearCookie(int view) {
    g_views.call("clearCookie", view);
}

void bouncesWebView(bool isBouncing, int view) {
    g_views.call("bouncesWebView", isBouncing, view);
}

void setCallbackForWebViewShouldStartLoadWithRequest(bool (*callback)(const char*, int, int)) {
    g_shouldStart = callback;
}

void setCallbackForWebViewDidFinishLoad(void (*callback)()) {
    g_didFinish = callback;
}

void setCallbackForWebViewDidFailLoadWithError(void (*callback)(const char*)) {
    g_didFail = callback;
}

jboolean
Java_jp_co_wenara_lusset_lib_WebView_LTWebView_nativeCallbackFuncForWebViewShouldStartLoadWithRequest(
    JNIEnv* env, jclass, jstring address, jint view) {
    // Read once, so that the check for null and the call see the same function even if it is
    // replaced in between.
    const auto callback = g_shouldStart.load();
    // The answer is turned round for Java: a callback that returns true, to load, gives false, and
    // so does having no callback. The text lives only until the callback returns.
    return callback && !callback(fromJavaText(env, address).c_str(), 0, view);
}

void Java_jp_co_wenara_lusset_lib_WebView_LTWebView_nativeCallbackFuncForWebViewDidFinishLoad(
    JNIEnv*, jclass) {
    postToMainThread([] {
        // Looked up when the posted work runs, so a callback set or taken away in the meantime
        // counts.
        if (const auto callback = g_didFinish.load()) {
            callback();
        }
    });
}

void Java_jp_co_wenara_lusset_lib_WebView_LTWebView_nativeCallbackFuncForWebViewDidFailLoadWithError(
    JNIEnv* env, jclass, jstring message) {
    // The text is copied before posting, because a jstring is a local reference that ends with
    // this call.
    postToMainThread([message = fromJavaText(env, message)] {
        if (const auto callback = g_didFail.load()) {
            callback(message.c_str());
        }
    });
}
