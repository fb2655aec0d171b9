#include "ui/scene/RZSceneBase.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/Transition.h"
#include "framework/platform/AppBridge.h"
#include "sound/SoundManager.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/LTSceneBaseScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/widgets/RZTouchStopLayer.h"

using engine::Director;
using engine::Layer;
using engine::Ref;
using engine::Transition;
using lussetBase::LTSceneBaseScene;

namespace {

constexpr int kInteractionTag = 999;
constexpr float kSlideSeconds = 0.25f;

}  // namespace

LTSceneBaseScene* RZSceneBase::createLtSceneBaseScene(RZSceneBase* scene) {
    const auto kept = Ref<RZSceneBase>::adopt(scene);
    return kept && kept->init() ? LTSceneBaseScene::create(kept) : nullptr;
}

bool RZSceneBase::initBase() {
    if (!ColorLayer::init()) {
        return false;
    }
    setUserInteractionEnabled(false, kInteractionTag);
    initScene();
    m_isActive = true;
    setKeyEnabled(true);
    return true;
}

void RZSceneBase::leave() {
    m_isActive = false;
    termScene();
}

LTSceneBaseScene* RZSceneBase::leaveFor(RZSceneBase* next) {
    if (!next) {
        return nullptr;
    }
    leave();
    LTSceneBaseScene* scene = createLtSceneBaseScene(next);
    // Without a next scene this one stays on the screen.
    m_isActive = !scene;
    return scene;
}

RZSceneBase* RZSceneBase::replaceScene(RZSceneBase* next) {
    LTSceneBaseScene* scene = leaveFor(next);
    if (!scene) {
        return nullptr;
    }
    Director::instance().replaceScene(scene);
    return next;
}

RZSceneBase* RZSceneBase::pushScene(RZSceneBase* next) {
    LTSceneBaseScene* scene = leaveFor(next);
    if (!scene) {
        return nullptr;
    }
    Director::instance().pushScene(scene);
    return next;
}

RZSceneBase* RZSceneBase::topScene(RZSceneBase* next) {
    LTSceneBaseScene* scene = leaveFor(next);
    if (!scene) {
        return nullptr;
    }
    Director::instance().topScene(scene);
    return next;
}

RZSceneBase* RZSceneBase::pushSceneFromRight(RZSceneBase* next) {
    LTSceneBaseScene* scene = leaveFor(next);
    if (!scene) {
        return nullptr;
    }
    Director::instance().pushScene(Transition::moveInFromRight(kSlideSeconds, scene));
    return next;
}

void RZSceneBase::popScene() {
    pop(false);
}

void RZSceneBase::popSceneToRight() {
    pop(true);
}

void RZSceneBase::pop(bool slidesAway) {
    leave();
    Director& director = Director::instance();
    const engine::Scene* next = nullptr;
    director.popScene([&next, slidesAway](engine::Scene* scene) -> engine::Scene* {
        next = scene;
        return slidesAway ? Transition::moveOutToRight(kSlideSeconds, scene) : nullptr;
    });
    if (!next || next->getChildren().empty()) {
        return;
    }
    if (const Ref<RZSceneBase> scene = dynamic_cast<RZSceneBase*>(next->getChildren()[0].get())) {
        setUserInteractionEnabled(false, kInteractionTag);
        scene->m_isActive = true;
        scene->callbackFromPopScene();
    }
}

void RZSceneBase::goHome() {
    topScene(ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
}

void RZSceneBase::goToTitle() {
    SoundManager::unbindAllWithBlock();
    topScene(BootEntry::create(BootEntry::LAUNCH_AFTER_FAILURE));
}

void RZSceneBase::directReplaceScene(engine::Scene* scene) {
    leave();
    Director::instance().replaceScene(scene);
}

void RZSceneBase::directPushScene(engine::Scene* scene) {
    leave();
    Director::instance().pushScene(scene);
}

void RZSceneBase::directTopScene(engine::Scene* scene) {
    leave();
    Director::instance().topScene(scene);
}

bool RZSceneBase::isBusy() const {
    return RZTouchStopLayer::isOver(this);
}

void RZSceneBase::getAllLayer(Node* node, std::vector<Ref<Layer>>& layers) {
    for (Node* child : node->getChildren()) {
        if (auto* layer = dynamic_cast<Layer*>(child)) {
            layers.emplace_back(layer);
        }
        getAllLayer(child, layers);
    }
}

void RZSceneBase::keyBackClicked() {
    BackKeyExecuteStatus* status = BackKeyExecuteStatus::instance();
    status->resetStatus();

    // Among equal priorities the front layer comes first, as it does for touches.
    std::vector<Ref<Layer>> layers;
    getAllLayer(this, layers);
    std::reverse(layers.begin(), layers.end());
    std::stable_sort(layers.begin(), layers.end(), [](const Layer* a, const Layer* b) {
        return a->getTouchPriority() < b->getTouchPriority();
    });
    for (Layer* layer : layers) {
        layer->keyBackClicked();
        if (status->isDone()) {
            return;
        }
    }
    keyBackClickedForScene();
    status->setIsDone(true);
}
