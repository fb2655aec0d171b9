#pragma once

#include <functional>

#include "engine/actions/Action.h"

namespace engine {

class Show : public IntervalAction {
public:
    static Show* create();

    bool init() { return true; }
    void update(float t) override;
    Show* copy() const override { return create(); }
};

class Hide : public IntervalAction {
public:
    static Hide* create();

    bool init() { return true; }
    void update(float t) override;
    Hide* copy() const override { return create(); }
};

// Calls something. An engine object whose member function it calls is kept alive until then; with a
// parameter, the function gets the node that the action runs on.
class Call : public IntervalAction {
public:
    using Function = std::function<void(Node*)>;

    static Call* create(std::function<void()> function);
    template <class Target, class T>
    static Call* create(Target* target, void (T::*function)()) {
        return createWithNode(
            [kept = Ref<Target>(target), function](Node*) { (kept.get()->*function)(); });
    }
    template <class Target, class T, class Sender>
    static Call* create(Target* target, void (T::*function)(Sender*)) {
        return createWithNode([kept = Ref<Target>(target), function](Node* node) {
            (kept.get()->*function)(static_cast<Sender*>(node));
        });
    }
    static Call* createWithNode(Function function);

    bool init(Function function);
    void update(float t) override;
    Call* copy() const override { return createWithNode(m_function); }

private:
    Function m_function;
};

}  // namespace engine
