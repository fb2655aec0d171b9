/*
 * Keeps a stack of scenes and a running one, and turns requests into changes at one fixed point of
 * the frame. The calls that change scenes edit the stack at once but only note the target in
 * m_next; switchScene later moves it to m_running and sends the enter, exit and cleanup calls. A
 * transition can be m_next or m_running but is never on the stack, which holds the scene it leads
 * to. A scene is cleaned up when it is neither running nor on the stack, so both places matter
 * when either changes.
 */
#include "engine/Director.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Font.h"
#include "engine/GLView.h"
#include "engine/JavaClass.h"
#include "engine/Layer.h"
#include "engine/Scheduler.h"
#include "engine/TextureCache.h"
#include "engine/Transition.h"
#include "engine/actions/ActionManager.h"
#include "engine/gl/MatrixStack.h"
#include "engine/gl/Program.h"
#include "engine/gl/Renderer.h"
#include "framework/core/Clock.h"

namespace engine {
namespace {

const JavaClass g_activity("jp/co/wenara/engine/GameActivity");

// The stack holds the scenes themselves, never what leads to them.
Scene* withoutTransition(Scene* scene) {
    auto* transition = dynamic_cast<Transition*>(scene);
    return transition ? transition->getNextScene() : scene;
}

// A layer that takes the key hands it on to those inside it as it likes.
void collectKeyLayers(Node* node, std::vector<Ref<Layer>>& layers) {
    // Depth first, and not below a layer that takes keys. The references keep the layers alive
    // while key handlers change the tree.
    for (Node* child : node->getChildren()) {
        auto* layer = dynamic_cast<Layer*>(child);
        if (layer && layer->isKeyEnabled()) {
            layers.push_back(layer);
        } else {
            collectKeyLayers(child, layers);
        }
    }
}

}  // namespace

Director& Director::instance() {
    static auto& director = *new Director();
    return director;
}

// ---- scenes ----

void Director::runScene(Scene* scene) {
    if (m_hasEnded) {
        // The phone has kept the application without its activity, and opens that anew.
        clear();
        m_hasEnded = m_isActivityTold = false;
    }
    pushScene(scene);
}

void Director::replaceScene(Scene* scene) {
    changeTop(scene, true);
}

void Director::pushScene(Scene* scene) {
    changeTop(scene, false);
}

// Touches stay off until switchScene turns them on again, which happens when a plain scene takes
// over or the target is already running.
void Director::askFor(Scene* next) {
    m_next = next;
    // Building the next screen takes long, and a tap that came meanwhile would open another one.
    GLView::instance().dropTouches();
    TouchDispatcher::instance().setEnabled(false);
}

void Director::changeTop(Scene* scene, bool removesTop) {
    if (!scene) {
        return;
    }
    askFor(scene);
    Ref<Scene> removed;
    if (removesTop && !m_scenes.empty()) {
        removed = std::move(m_scenes.back());
        m_scenes.pop_back();
    }
    m_scenes.push_back(withoutTransition(scene));
    // A scene that is still running is left for switchScene, which exits it and, no longer finding
    // it on the stack, cleans it up.
    if (removed && !removed->isRunning()) {
        removed->cleanup();
    }
}

// With A and B on the stack, B is taken off and A becomes the target. makeTransition is called
// after that, so it already sees A as the top scene.
void Director::popScene(const MakeTransition& makeTransition) {
    if (m_scenes.size() <= 1) {
        end();
        return;
    }
    const Ref<Scene> removed = std::move(m_scenes.back());
    m_scenes.pop_back();
    Scene* next = m_scenes.back();
    Scene* transition = makeTransition ? makeTransition(next) : nullptr;
    askFor(transition ? transition : next);
    if (!removed->isRunning()) {
        removed->cleanup();
    }
}

void Director::topScene(Scene* scene) {
    if (m_scenes.empty() || !scene) {
        return;
    }
    while (!m_scenes.empty()) {
        const Ref<Scene> removed = std::move(m_scenes.back());
        m_scenes.pop_back();
        if (!removed->isRunning()) {
            removed->cleanup();
        }
    }
    m_scenes.push_back(withoutTransition(scene));
    askFor(scene);
}

Scene* Director::getTopScene() const {
    return m_scenes.empty() ? nullptr : m_scenes.back().get();
}

bool Director::isOnStack(const Scene* scene) const {
    return std::find(m_scenes.begin(), m_scenes.end(), scene) != m_scenes.end();
}

void Director::leaveScene(const Ref<Scene>& scene) {
    if (scene->isRunning()) {
        scene->onExit();
    }
    // A scene that was only covered by a push is still on the stack: it exits but keeps its state
    // for the return.
    if (!isOnStack(scene)) {
        scene->cleanup();
    }
}

// Closes a running transition and the scene it came from, then answers the scene it led to.
// Without a transition the running scene, or null, comes back untouched.
Ref<Scene> Director::endTransition() {
    const Ref<Scene> stage = m_running;
    auto* transition = dynamic_cast<Transition*>(stage.get());
    if (!transition) {
        return stage;
    }
    transition->onExit();
    if (const Ref<Scene> previous = transition->takePreviousScene()) {
        leaveScene(previous);
    }
    transition->cleanup();
    return transition->getNextScene();
}

void Director::switchScene() {
    const auto* transition = dynamic_cast<Transition*>(m_running.get());
    // A finished transition asks for its own target, unless another scene was asked for meanwhile.
    if (!m_next && transition && transition->hasFinished()) {
        m_next = transition->getNextScene();
    }
    if (!m_next) {
        return;
    }
    const Ref<Scene> next = std::move(m_next);
    if (withoutTransition(next) == m_running) {
        // There and back in one frame: the scene has never left.
        TouchDispatcher::instance().setEnabled(true);
        return;
    }
    Ref<Scene> old = endTransition();
    if (auto* newTransition = dynamic_cast<Transition*>(next.get())) {
        newTransition->setPreviousScene(old);
        m_running = next;
        TouchDispatcher::instance().setEnabled(false);
        next->onEnter();
        return;
    }
    TouchDispatcher::instance().setEnabled(true);
    // After a finished transition, old is the transition's target and so the same as next: it must
    // not be left.
    if (old && old != next) {
        leaveScene(old);
    }
    m_running = next;
    // The old one ends before the new one enters, with all that it has removed, and with the
    // pictures that only it has shown.
    TextureCache::instance().removeUnusedFiles();
    old = nullptr;
    drain();
    // A scene that arrived through a transition may be running already and must not enter twice.
    if (!next->isRunning()) {
        next->onEnter();
    }
    next->onEnterTransitionDidFinish();
    GLView::instance().dropSecondTap();
}

void Director::drain() {
    drainAutoreleasePool();
    TextureCache::instance().finishRemoval();
}

void Director::clear() {
    // The stack is emptied first, so that leaveScene finds no scene on it and cleans up whatever
    // it is given.
    const std::vector<Ref<Scene>> scenes = std::exchange(m_scenes, {});
    m_next = nullptr;
    const Ref<Scene> stage = m_running ? endTransition() : nullptr;
    if (stage) {
        leaveScene(stage);
    }
    m_running = nullptr;
    for (const Ref<Scene>& scene : scenes) {
        // The stage was cleaned up by leaveScene above.
        if (scene != stage) {
            scene->cleanup();
        }
    }
    TouchDispatcher::instance().setEnabled(true);
}

void Director::reset() {
    GLView::instance().cancelTouches();
    clear();
    m_overlay = nullptr;
    m_hasEnded = m_isActivityTold = false;
    m_lastFrame = -1;
    m_nextFrame = 0;
    m_frameInterval = 1.0f / 60;
    m_fixedDelta.reset();
    m_contentScaleFactor = 2;
    m_clearColor = {};
    m_projectionDelegate = nullptr;
    m_postSceneDrawer = nullptr;
    Scheduler::instance().reset();
    drain();
}

// ---- frames ----

bool Director::mainLoop() {
    if (m_hasEnded) {
        // The flag lets the clearing and the call to the activity happen once; later calls just
        // return false.
        if (!std::exchange(m_isActivityTold, true)) {
            clear();
            g_activity.call("end");
        }
        return false;
    }
    // Hosts call with the screen's rhythm, which is never quite even.
    const int64_t interval = std::llround(m_frameInterval * 1e6);
    const int64_t now = Clock::monotonicMicroseconds();
    // A frame may come a quarter early, so the next one may be further off than an interval. What
    // is further still was planned with a longer one.
    const int64_t early = interval / 4;
    // At 60 frames a second interval is 16667 and early 4166. With m_nextFrame at 100000, a call
    // at 95000 is turned away and one at 96000 runs. The second condition lets a frame run when
    // the plan lies further off than the present interval allows.
    if (now < m_nextFrame - early && m_nextFrame - now <= interval + early) {
        return false;
    }
    // Counting from the plan keeps the average rhythm: the call at 96000 sets 116667. After a long
    // pause now takes over, so missed frames are not made up: a call at 150000 sets 162501.
    m_nextFrame = std::max(m_nextFrame, now - early) + interval;
    drawFrame();
    return true;
}

float Director::takeDelta() {
    const int64_t now = Clock::monotonicMicroseconds();
    // The time is noted even under a fixed delta. A negative last means there is no earlier frame,
    // which gives 0.
    const int64_t last = std::exchange(m_lastFrame, now);
    return m_fixedDelta ? *m_fixedDelta : last < 0 ? 0 : static_cast<float>((now - last) / 1e6);
}

void Director::drawFrame() {
    const float dt = takeDelta();
    // Actions and timers run before switchScene, so a scene they ask for appears in this same
    // frame.
    ActionManager::instance().step(dt);
    Scheduler::instance().step(dt);
    switchScene();
    drawScene();
    drain();
}

void Director::drawScene() {
    Renderer& renderer = Renderer::instance();
    renderer.beginFrame();
    glClearColor(m_clearColor[0], m_clearColor[1], m_clearColor[2], m_clearColor[3]);
    glClear(GL_COLOR_BUFFER_BIT);
    // Under a custom projection the model-view matrix is the delegate's, so it is left alone.
    if (m_projection != Projection::Custom) {
        MatrixStack::modelView().loadIdentity();
    }
    if (m_running) {
        m_running->visit();
    }
    if (m_overlay) {
        m_overlay->visit();
    }
    // What the engine has gathered must be drawn before the drawer issues its own GL calls; the
    // second flush takes what it may have given to the renderer.
    renderer.flush();
    if (m_postSceneDrawer) {
        m_postSceneDrawer->draw();
        renderer.flush();
    }
}

// ---- the window ----

Size Director::getWindowSize() const {
    return GLView::instance().getDesignSize();
}

void Director::setClearColor(float red, float green, float blue, float alpha) {
    m_clearColor = {red, green, blue, alpha};
}

Point Director::convertToGL(const Point& point) const {
    return {point.x, getWindowSize().height - point.y};
}

void Director::setProjection(Projection projection) {
    // Quads gathered so far belong to the old projection and are drawn before it changes.
    Renderer::instance().flush();
    GLView::instance().applyViewport();
    m_projection = projection;
    MatrixStack& stack = MatrixStack::projection();
    const auto [width, height] = getWindowSize();
    if (projection == Projection::Flat) {
        stack.load(Matrix::orthographic(0, width, 0, height, -1024, 1024));
        MatrixStack::modelView().loadIdentity();
    } else if (projection == Projection::Perspective) {
        // The eye stands where the plane z = 0 fills the window exactly.
        const float distance = height / 2 * std::numbers::sqrt3_v<float>;
        // Half of the 60 degree angle has a tangent of 1 / sqrt(3), so at this distance half the
        // view is height / 2. For a height of 960 the distance is about 831.
        stack.load(Matrix::perspective(60, width / height, 0.1f, distance * 2) *
                   Matrix::lookAt({width / 2, height / 2, distance}, {width / 2, height / 2, 0},
                                  {0, 1, 0}));
        MatrixStack::modelView().loadIdentity();
    }
    m_windowRevision = stack.revision();
    if (projection == Projection::Custom) {
        // Cleared before the delegate runs, so the revision noted above doesn't pass for the
        // window's.
        m_windowRevision = 0;
        if (m_projectionDelegate) {
            m_projectionDelegate->updateProjection();
        }
    }
}

bool Director::isWindowProjected() const {
    return MatrixStack::projection().revision() == m_windowRevision;
}

Node* Director::getOverlayNode() const {
    return m_overlay;
}

void Director::setOverlayNode(Node* node) {
    m_overlay = node;
}

// ---- keys and resources ----

void Director::keyBackClicked() {
    // The key is dropped without a scene, during a transition or while a change is pending.
    // takeBackKey is asked last, only when the key could be used.
    if (!m_running || m_next || dynamic_cast<Transition*>(m_running.get()) ||
        !GLView::instance().takeBackKey()) {
        return;
    }
    std::vector<Ref<Layer>> layers;
    collectKeyLayers(m_running, layers);
    for (const Ref<Layer>& layer : layers) {
        // Checked again, because the handler of an earlier layer may have stopped or disabled this
        // one.
        if (layer->isRunning() && layer->isKeyEnabled()) {
            layer->keyBackClicked();
        }
    }
}

void Director::purgeCachedData() {
    TextureCache::instance().removeUnused();
    purgeFonts();
}

void Director::restoreSurface() {
    Renderer::instance().restore();
    Program::restoreAll();
    Texture::restoreAll();
    // Comes last, since it flushes the renderer and sets the projection again, which needs the
    // restored objects.
    resetGLState();
}

void Director::resetGLState() {
    Renderer::instance().invalidateState();
    setProjection(m_projection);
}

}  // namespace engine
