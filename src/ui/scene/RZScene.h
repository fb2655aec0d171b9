#pragma once

#include "engine/Director.h"
#include "ui/scene/LTSceneBaseScene.h"
#include "ui/scene/RZSceneBase.h"

// Stands between the base and a screen's class T and gives typed access to the running screen.
template <class T>
class RZScene : public RZSceneBase {
public:
    ~RZScene() override {
        if (s_owner == this) {
            s_owner = nullptr;
            thisInstance = nullptr;
        }
    }

    bool init() override { return initBase() && makeThisInstance(); }

    // The running screen if it is a T. Null for any other, and while a transition runs.
    static T* current() {
        const auto* scene = dynamic_cast<lussetBase::LTSceneBaseScene*>(
            engine::Director::instance().getRunningScene());
        return scene ? dynamic_cast<T*>(scene->getSceneLayer()) : nullptr;
    }

    // The T that was initialised last, while it lives.
    inline static T* thisInstance = nullptr;

protected:
    bool makeThisInstance() {
        thisInstance = dynamic_cast<T*>(this);
        s_owner = thisInstance ? this : nullptr;
        return thisInstance;
    }

private:
    inline static const RZScene* s_owner = nullptr;
};
