#pragma once

#include <jni.h>

#include <string>
#include <vector>

// The process's one Java machine, started on the thread that will draw.
class JavaMachine {
public:
    // With checks the machine watches every native call and reports misuse as faults.
    explicit JavaMachine(bool isChecked);
    JavaMachine(const JavaMachine&) = delete;
    JavaMachine& operator=(const JavaMachine&) = delete;

    JNIEnv* environment() const { return m_environment; }
    // What the checks found so far.
    static std::vector<std::string> faults();

private:
    JNIEnv* m_environment = nullptr;
};
