#pragma once

#include <jni.h>

// Lets the calling thread call Java while this is in scope. Threads that can already, and a process
// without a Java VM, are left as they are.
class JavaThread {
public:
    JavaThread();
    ~JavaThread();
    JavaThread(const JavaThread&) = delete;
    JavaThread& operator=(const JavaThread&) = delete;

private:
    JavaVM* m_attachedTo = nullptr;
};
