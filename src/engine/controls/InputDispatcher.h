#pragma once

#include <vector>

#include "engine/Geometry.h"

namespace engine {

// Where the keyboard was and where it goes, in points, and how long that takes.
struct KeyboardInfo {
    Rect begin;
    Rect end;
    float duration = 0;
};

// Learns when the phone's keyboard comes and goes; registered for all its life.
class InputDelegate {
public:
    InputDelegate();
    InputDelegate(const InputDelegate&) = delete;
    InputDelegate& operator=(const InputDelegate&) = delete;
    virtual ~InputDelegate();

    virtual void keyboardWillShow(const KeyboardInfo& info) {}
    virtual void keyboardDidShow(const KeyboardInfo& info) {}
    virtual void keyboardWillHide(const KeyboardInfo& info) {}
    virtual void keyboardDidHide(const KeyboardInfo& info) {}
};

class InputDispatcher {
public:
    static InputDispatcher& instance();

    void keyboardWillShow(const KeyboardInfo& info);
    void keyboardDidShow(const KeyboardInfo& info);
    void keyboardWillHide(const KeyboardInfo& info);
    void keyboardDidHide(const KeyboardInfo& info);

private:
    friend class InputDelegate;
    void tell(void (InputDelegate::*event)(const KeyboardInfo&), const KeyboardInfo& info);

    std::vector<InputDelegate*> m_delegates;
};

}  // namespace engine
