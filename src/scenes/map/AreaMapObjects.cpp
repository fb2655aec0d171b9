/*
 * Puts the pictures and animations of a map into the scene as child nodes. load() asks for the
 * resources of the events concerned, and addObjects() runs once they are there. Each child carries
 * its object's index as its tag, by which update() finds it again, so m_objects must keep its
 * order afterwards.
 */
#include "scenes/map/AreaMapObjects.h"

#include <set>

#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/util/UtilityForFile.h"

namespace {

constexpr int kFrontDepth = 1000;  // what stands lower lies in front

}  // namespace

AreaMapObjects* AreaMapObjects::create(std::vector<AreaMapObjectInfo> objects) {
    auto* node = engine::make<AreaMapObjects>();
    node->m_objects = std::move(objects);
    node->load();
    return node;
}

void AreaMapObjects::load() {
    std::set<int64_t> events;
    for (const AreaMapObjectInfo& object : m_objects) {
        if (!object.fileName.empty()) {
            events.insert(object.eventId);
        }
    }
    if (!events.empty()) {
        loadResources(this, m_resources, RESOURCE_EVENT, {events.begin(), events.end()},
                      {this, &AreaMapObjects::addObjects});
    }
}

void AreaMapObjects::addObjects() {
    for (size_t i = 0; i < m_objects.size(); ++i) {
        const AreaMapObjectInfo& object = m_objects[i];
        if (!UtilityForFile::isExistFile(object.fileName)) {
            continue;
        }
        engine::Node* node =
            object.fileName.ends_with(".ssd")
                ? RZSSPlayer::create(object.fileName, 0)
                : static_cast<engine::Node*>(engine::Sprite::create(object.fileName));
        if (node) {
            node->setPosition({static_cast<float>(object.x), static_cast<float>(object.y)});
            // The depth falls as y rises: y 200 gives 800 and y 300 gives 700, so the first is
            // drawn over the second.
            addChild(node, kFrontDepth - object.y, static_cast<int>(i));
        }
    }
    scheduleUpdate();
}

void AreaMapObjects::update(float) {
    for (size_t i = 0; i < m_objects.size(); ++i) {
        // An object whose file was missing has no child under its index and is passed over.
        if (engine::Node* node = getChildByTag(static_cast<int>(i))) {
            node->setVisible(m_objects[i].isVisible());
        }
    }
}
