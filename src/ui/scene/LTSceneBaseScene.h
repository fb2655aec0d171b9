#pragma once

#include "engine/Scene.h"

namespace lussetBase {

class LTSceneBaseLayer;

// The engine's scene around one game scene, which is its only child.
class LTSceneBaseScene : public engine::Scene {
public:
    static LTSceneBaseScene* create(LTSceneBaseLayer* layer);

    using Scene::init;
    bool init(LTSceneBaseLayer* layer);

    LTSceneBaseLayer* getSceneLayer() const { return m_sceneLayer; }

private:
    LTSceneBaseLayer* m_sceneLayer = nullptr;
};

}  // namespace lussetBase
