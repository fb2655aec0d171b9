/*
 * Carries out the changes between screens and hands round the back key. A change first leaves the
 * running screen, then wraps and initialises the next and gives it to the director. A screen that
 * asks for a change before it has a parent keeps it in m_wish, which leadTo() carries out once
 * that screen has been handed over. Coming back by a pop makes the screen below active again and
 * tells it so.
 */
#include "ui/scene/RZSceneBase.h"

#include <algorithm>
#include <utility>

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

// The back key goes round as touches do: what lies in a barrier comes before it.
int orderOf(const Layer* layer) {
    // The lowest number comes first. A layer of priority 0 inside an enabled barrier of -500
    // counts as -500; with several barriers around it the lowest wins, and disabled ones don't
    // count.
    int order = layer->getTouchPriority();
    for (const engine::Node* node = layer->getParent(); node; node = node->getParent()) {
        const auto* const barrier = dynamic_cast<const RZTouchStopLayer*>(node);
        if (barrier && barrier->isTouchEnabled()) {
            order = std::min(order, barrier->getTouchPriority());
        }
    }
    return order;
}

}  // namespace

LTSceneBaseScene* RZSceneBase::createLtSceneBaseScene(RZSceneBase* scene) {
    return wrap(Ref<RZSceneBase>::adopt(scene));
}

LTSceneBaseScene* RZSceneBase::wrap(const Ref<RZSceneBase>& scene) {
    // The screen is initialised here, before it gets a parent, and so initScene() runs while
    // getParent() is still null. A null screen or a failed init() gives null.
    return scene && scene->init() ? LTSceneBaseScene::create(scene) : nullptr;
}

bool RZSceneBase::initBase() {
    if (!ColorLayer::init()) {
        return false;
    }
    setUserInteractionEnabled(false, kInteractionTag);
    initScene();
    // Set only after initScene(), so during its own setup a screen isn't active yet.
    m_isActive = true;
    setKeyEnabled(true);
    return true;
}

void RZSceneBase::leave() {
    m_isActive = false;
    termScene();
}

RZSceneBase* RZSceneBase::leadTo(const Ref<RZSceneBase>& next,
                                 void (Director::*change)(engine::Scene*), bool slidesIn) {
    if (!next) {
        return nullptr;
    }
    // Happens when a screen asks for a change from within its own initScene(). The wish holds next
    // by a Ref until it can be carried out, and the caller gets next back although it hasn't been
    // initialised.
    if (!getParent()) {
        m_wish = [=, this] { leadTo(next, change, slidesIn); };
        return next;
    }
    // termScene() of this screen runs before init() of the next, so the next finds what the old
    // one has cleaned up, not what it was still using.
    leave();
    LTSceneBaseScene* const scene = wrap(next);
    // Without a next scene this one stays on the screen.
    m_isActive = !scene;
    if (!scene) {
        return nullptr;
    }
    engine::Scene* shown = scene;
    if (slidesIn) {
        shown = Transition::moveInFromRight(kSlideSeconds, scene);
    }
    (Director::instance().*change)(shown);
    // Taken out before it runs, so it is carried out once. If A leads to B and B wished for C
    // while it was set up, B is handed to the director first and then leads on to C.
    if (const auto wish = std::exchange(next->m_wish, {})) {
        wish();
    }
    return next;
}

RZSceneBase* RZSceneBase::replaceScene(RZSceneBase* next) {
    return leadTo(Ref<RZSceneBase>::adopt(next), &Director::replaceScene);
}

RZSceneBase* RZSceneBase::pushScene(RZSceneBase* next) {
    return leadTo(Ref<RZSceneBase>::adopt(next), &Director::pushScene);
}

RZSceneBase* RZSceneBase::topScene(RZSceneBase* next) {
    return leadTo(Ref<RZSceneBase>::adopt(next), &Director::topScene);
}

RZSceneBase* RZSceneBase::pushSceneFromRight(RZSceneBase* next) {
    return leadTo(Ref<RZSceneBase>::adopt(next), &Director::pushScene, true);
}

void RZSceneBase::popScene() {
    pop(false);
}

void RZSceneBase::popSceneToRight() {
    pop(true);
}

void RZSceneBase::pop(bool slidesAway) {
    // A pop asked for during setup waits like any other change, until the screen has been handed
    // over.
    if (!getParent()) {
        m_wish = [=, this] { pop(slidesAway); };
        return;
    }
    leave();
    Director& director = Director::instance();
    const engine::Scene* next = nullptr;
    // The callback is given the scene that comes back; it notes it for the steps below and returns
    // the transition to show, or null for a plain change. If it isn't called, next stays null and
    // nobody is told.
    director.popScene([&next, slidesAway](engine::Scene* scene) -> engine::Scene* {
        next = scene;
        return slidesAway ? Transition::moveOutToRight(kSlideSeconds, scene) : nullptr;
    });
    if (!next || next->getChildren().empty()) {
        return;
    }
    // The game screen is the first child of its engine scene. The Ref keeps it alive even if
    // callbackFromPopScene() changes screens again.
    if (const Ref<RZSceneBase> scene = dynamic_cast<RZSceneBase*>(next->getChildren()[0].get())) {
        // Locks the screen that is going, not the one that returns.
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

// Takes an engine scene as it is: nothing is wrapped or initialised here, and there is no wait for
// a parent and no wish to carry out. The same holds for the two below.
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

// Collects parents before their children, at every depth. The Refs keep the layers alive while the
// handlers of a key press remove some of them.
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
    // The sort has to be stable, or the front-to-back order just made would be lost among equal
    // priorities.
    std::ranges::stable_sort(layers, {}, [](const Layer* layer) { return orderOf(layer); });
    for (Layer* layer : layers) {
        layer->keyBackClicked();
        if (status->isDone()) {
            return;
        }
    }
    // Reached only when no layer has marked the press as done. Afterwards it counts as done even
    // if the screen ignored it.
    keyBackClickedForScene();
    status->setIsDone(true);
}
