/*
 * Makes an autoreleased root node that takes the window's size once, when it is initialised.
 */
#include "engine/Scene.h"

#include "engine/Director.h"

namespace engine {

Scene* Scene::create() {
    return make<Scene>();
}

bool Scene::init() {
    setAnchorIgnored(true);
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(Director::instance().getWindowSize());
    return true;
}

}  // namespace engine
