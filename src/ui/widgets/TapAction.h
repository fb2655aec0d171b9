#pragma once

#include <concepts>
#include <functional>

#include "engine/MenuItem.h"

// What a tap on a button does: {this, &Screen::tapped} or any function. The tapped item comes along
// if the function takes one. Members of an object that is gone are not called.
class TapAction {
public:
    TapAction() = default;
    TapAction(std::nullptr_t) {}

    template <class Target, class Owner>
    TapAction(Target* target, void (Owner::*function)())
        : m_call([delegate = FastDelegate0(target, function)](engine::MenuItem*) { delegate(); }) {}

    template <class Target, class Owner, class Item>
    TapAction(Target* target, void (Owner::*function)(Item*))
        : m_call([delegate = FastDelegate1<Item*>(target, function)](engine::MenuItem* item) {
              delegate(static_cast<Item*>(item));
          }) {}

    template <std::invocable Function>
    TapAction(Function function)
        : m_call([function = std::move(function)](engine::MenuItem*) { function(); }) {}

    template <std::invocable<engine::MenuItem*> Function>
    TapAction(Function function) : m_call(std::move(function)) {}

    explicit operator bool() const { return static_cast<bool>(m_call); }
    void operator()(engine::MenuItem* item) const {
        if (m_call) {
            // The call may replace or end the owner of this action.
            const auto call = m_call;
            call(item);
        }
    }

private:
    std::function<void(engine::MenuItem*)> m_call;
};
