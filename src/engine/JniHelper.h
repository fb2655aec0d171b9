#pragma once

#include <jni.h>

#include <vector>

namespace engine {

class JavaClass;

// The native side of the Java VM: keeps it from library load on and knows the Java classes that
// are called.
class JniHelper {
public:
    // The calling thread's environment; a thread that was not attached is, until it ends. Null
    // without a VM.
    static JNIEnv* environment();
    static void detachThread();

    // Takes the references of all classes: native threads would not find the application's.
    static void load(JavaVM* vm);

private:
    friend class JavaClass;
    static std::vector<JavaClass*>& classes();
};

}  // namespace engine
