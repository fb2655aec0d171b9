#pragma once

namespace lussetApp::platform {

class WNBackgroundTask;

// Work that Java runs in the background. The object must live until its end was told on the main
// thread.
class WNBackgroundTaskInterface {
public:
    virtual ~WNBackgroundTaskInterface() = default;
    // Both on the thread that Java has chosen.
    virtual void backgroundTaskRun(WNBackgroundTask* owner) = 0;
    virtual void backgroundTaskFinished(WNBackgroundTask* owner) = 0;
    virtual void backgroundTaskFinishedOnGLThread(WNBackgroundTask* owner) = 0;
};

// Hands one task at a time to Java.
class WNBackgroundTask {
public:
    static WNBackgroundTask* getInstance();

    // False while another one runs, and when Java doesn't take it.
    bool start(WNBackgroundTaskInterface* task);
};

}  // namespace lussetApp::platform
