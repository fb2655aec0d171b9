#pragma once

#include <functional>
#include <vector>

#include "ui/scene/LTSceneBaseLayer.h"

namespace engine {
class Director;
class Scene;
}  // namespace engine
namespace lussetBase {
class LTSceneBaseScene;
}

// Base of every screen. A screen is made bare, with new; the change that first shows it initialises
// it, while the screen that is left is still there. After a change only the hooks reach the old
// one. A screen may lead on while it is being made: it does so as soon as it stands.
class RZSceneBase : public lussetBase::LTSceneBaseLayer {
public:
    // Initialises a new game scene and wraps it for the director; null when that fails. Takes over
    // the scene, as the changes below do.
    static lussetBase::LTSceneBaseScene* createLtSceneBaseScene(RZSceneBase* scene);

    // These answer the next scene, or null when the change did not happen and this scene goes on.
    RZSceneBase* replaceScene(RZSceneBase* next);
    RZSceneBase* pushScene(RZSceneBase* next);
    // Leaves the next scene as the only one.
    RZSceneBase* topScene(RZSceneBase* next);
    void popScene();
    // The next one slides over this one from the right; back there it slides away again.
    RZSceneBase* pushSceneFromRight(RZSceneBase* next);
    void popSceneToRight();
    void goHome();
    // After something that can't be mended here: the game begins anew.
    void goToTitle();

    // The same changes to a scene that the caller has wrapped, usually in a transition.
    void directReplaceScene(engine::Scene* scene);
    void directPushScene(engine::Scene* scene);
    void directTopScene(engine::Scene* scene);

    bool init() override = 0;
    // The screen's own initialisation.
    virtual void initScene() {}
    // The scene is being left by one of its own changes.
    virtual void termScene() {}
    // The scene above was popped.
    virtual void callbackFromPopScene() {}

    // Whether the scene hears that the application goes to the background and comes back.
    bool isActive() const { return m_isActive; }

    // Whether the player has something else before him: a popup, notices, an open menu of the
    // footer, or a question to the server. Nothing of the screen should begin then.
    virtual bool isBusy() const;

    // Offers the back key to all layers of the screen, the front ones by touch priority first, and
    // to the screen itself when none has taken it.
    void keyBackClicked() override;
    virtual void keyBackClickedForScene() {}

    // All layers below a node, hidden ones too, parents before their children.
    static void getAllLayer(engine::Node* node, std::vector<engine::Ref<engine::Layer>>& layers);

protected:
    bool initBase();

    // Whether the screen hears the back key; each says so once, when its opening is over.
    bool m_isBackKeyEnabled = false;

private:
    void leave();
    void pop(bool slidesAway);
    static lussetBase::LTSceneBaseScene* wrap(const engine::Ref<RZSceneBase>& scene);
    RZSceneBase* leadTo(const engine::Ref<RZSceneBase>& next,
                        void (engine::Director::*change)(engine::Scene*), bool slidesIn = false);

    bool m_isActive = false;
    // The change that the screen asked for while it was still being made.
    std::function<void()> m_wish;
};
