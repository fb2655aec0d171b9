#pragma once

#include <vector>

#include "data/world/AreaMapObjectInfo.h"
#include "engine/Node.h"
#include "resources/HeldResources.h"

// What stands on an area's map. The things appear when their resources are there.
class AreaMapObjects : public engine::Node {
public:
    static AreaMapObjects* create(std::vector<AreaMapObjectInfo> objects);

    // Shows or hides things that are there only while an event runs.
    void update(float dt) override;

private:
    void load();
    void addObjects();

    std::vector<AreaMapObjectInfo> m_objects;
    HeldResources m_resources;
};
