/*
 * Puts a game layer into an engine scene as its child and remembers it; init() fails when there is
 * no layer.
 */
#include "ui/scene/LTSceneBaseScene.h"

#include "ui/scene/LTSceneBaseLayer.h"

namespace lussetBase {

LTSceneBaseScene* LTSceneBaseScene::create(LTSceneBaseLayer* layer) {
    return engine::make<LTSceneBaseScene>(layer);
}

bool LTSceneBaseScene::init(LTSceneBaseLayer* layer) {
    if (!layer || !Scene::init()) {
        return false;
    }
    addChild(layer);
    m_sceneLayer = layer;
    return true;
}

}  // namespace lussetBase
