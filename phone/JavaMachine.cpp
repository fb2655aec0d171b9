#include "phone/JavaMachine.h"

#include <cstdarg>
#include <mutex>
#include <stdexcept>

namespace {

std::mutex g_mutex;
std::vector<std::string> g_faults;

// Everything that the machine itself prints passes through here.
jint printAndWatch(FILE* file, const char* format, va_list arguments) {
    char text[4096];
    const int length = std::vsnprintf(text, sizeof(text), format, arguments);
    std::fputs(text, file);
    const std::string_view line(text);
    if (line.starts_with("WARNING") || line.starts_with("FATAL ERROR")) {
        const std::lock_guard lock(g_mutex);
        g_faults.emplace_back(line);
    }
    return length;
}

}  // namespace

// The machine handles some memory faults by itself, and what it keeps until the end is no leak.
extern "C" const char* __asan_default_options() {
    return "handle_segv=0:detect_leaks=0";
}

JavaMachine::JavaMachine(bool isChecked) {
    std::vector<JavaVMOption> options = {
        {const_cast<char*>("-Djava.class.path=" JAVA_CLASSES), nullptr},
        {const_cast<char*>("vfprintf"), reinterpret_cast<void*>(printAndWatch)},
        // A small machine that is up at once and leaves the process's signals alone.
        {const_cast<char*>("-Xmx128m"), nullptr},
        {const_cast<char*>("-XX:+UseSerialGC"), nullptr},
        {const_cast<char*>("-XX:TieredStopAtLevel=1"), nullptr},
        {const_cast<char*>("-XX:-UsePerfData"), nullptr},
        {const_cast<char*>("-Xrs"), nullptr},
    };
    if (isChecked) {
        options.push_back({const_cast<char*>("-Xcheck:jni"), nullptr});
    }
    JavaVMInitArgs arguments{JNI_VERSION_10, static_cast<jint>(options.size()), options.data(),
                             JNI_FALSE};
    JavaVM* vm = nullptr;
    if (JNI_CreateJavaVM(&vm, reinterpret_cast<void**>(&m_environment), &arguments) != JNI_OK) {
        throw std::runtime_error("the Java machine does not start");
    }
}

std::vector<std::string> JavaMachine::faults() {
    const std::lock_guard lock(g_mutex);
    return g_faults;
}
