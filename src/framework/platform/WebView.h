#pragma once

// Web pages that Java lays over the screen. Java also knows what the integers of a view, the flags
// and the last two texts of a page mean. A flag is a text: anything but an empty one is set; the
// argument after it has no effect. With "convert" a rectangle is given in design points.
extern "C" {
bool addWebView(int x, int y, int width, int height, const char* url, int a, int b, bool convert,
                int c, const char* flag, int unused, const char* text1, const char* text2);
bool addWebViewWithHeader(int x, int y, int width, int height, const char* url, int count,
                          const char* const* keys, const char* const* values, int a, int b,
                          bool convert, int c, const char* flag, int unused, const char* text1,
                          const char* text2);
bool addWebViewWithData(int x, int y, int width, int height, const char* textA, const char* textB,
                        int a, int b, bool convert, int c, const char* flag, int unused,
                        const char* text1, const char* text2);
void removeWebView(int view);

void requestWebView(const char* url, int view, const char* flag, int unused, const char* text1,
                    const char* text2);
void requestWebViewWithHeader(const char* url, int count, const char* const* keys,
                              const char* const* values, int view, const char* flag, int unused,
                              const char* text1, const char* text2);
void requestWebViewWithData(const char* textA, const char* textB, int view, const char* flag,
                            int unused, const char* text1, const char* text2);
void reloadWebView(int view);
void executeJsInWebView(const char* script, int view);

void setRectWebView(int x, int y, int width, int height, int view, bool convert);
void setOrderWebView(int order, int view);
void enableWebView(bool isEnabled, int view);
void enableCache(bool isEnabled, int view);
void enableCookie(bool isEnabled, int view);
void clearCache(int view);
void clearCookie(int view);
void bouncesWebView(bool isBouncing, int view);

// Asked on the thread of the web view, which waits: true lets it load the address.
void setCallbackForWebViewShouldStartLoadWithRequest(bool (*callback)(const char* url, int,
                                                                      int view));
// Called on the main thread.
void setCallbackForWebViewDidFinishLoad(void (*callback)());
void setCallbackForWebViewDidFailLoadWithError(void (*callback)(const char* message));
}
