/*
 * Passes the keyboard's events on to the living InputDelegates. They enter and leave one shared
 * list in their constructor and destructor, and the public methods differ only in the member
 * function they hand to tell().
 */
#include "engine/controls/InputDispatcher.h"

#include <algorithm>

namespace engine {

InputDelegate::InputDelegate() {
    InputDispatcher::instance().m_delegates.push_back(this);
}

InputDelegate::~InputDelegate() {
    std::erase(InputDispatcher::instance().m_delegates, this);
}

InputDispatcher& InputDispatcher::instance() {
    // Never deleted, so delegates destroyed at the program's end still find the list.
    static auto& dispatcher = *new InputDispatcher();
    return dispatcher;
}

void InputDispatcher::tell(void (InputDelegate::*event)(const KeyboardInfo&),
                           const KeyboardInfo& info) {
    // Delegates may end while the others are told.
    const std::vector<InputDelegate*> delegates = m_delegates;
    // The copy may hold dangling pointers, so each is looked up before use. Delegates added
    // meanwhile wait for the next event.
    for (InputDelegate* delegate : delegates) {
        if (std::find(m_delegates.begin(), m_delegates.end(), delegate) != m_delegates.end()) {
            (delegate->*event)(info);
        }
    }
}

void InputDispatcher::keyboardWillShow(const KeyboardInfo& info) {
    tell(&InputDelegate::keyboardWillShow, info);
}

void InputDispatcher::keyboardDidShow(const KeyboardInfo& info) {
    tell(&InputDelegate::keyboardDidShow, info);
}

void InputDispatcher::keyboardWillHide(const KeyboardInfo& info) {
    tell(&InputDelegate::keyboardWillHide, info);
}

void InputDispatcher::keyboardDidHide(const KeyboardInfo& info) {
    tell(&InputDelegate::keyboardDidHide, info);
}

}  // namespace engine
