/*
 * Builds what lies behind a map's menu and keeps it in step with the entry in the frame. init()
 * stacks pictures, then objects and a hall, then the marker; a place has either a hall or a
 * marker, so the other methods test which pointer is set. show() only notes which picture is
 * wanted and moves the marker, while update() does the fading frame by frame. Without a hall the
 * colosseum's methods change nothing, but closeLight() still runs what it was given.
 */
#include "scenes/map/AreaMapGround.h"

#include <algorithm>

#include "data/world/AreaMapObjectInfo.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/world/MstAreaMapObjectModel.h"
#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "scenes/map/AreaMapBgSprite.h"
#include "scenes/map/AreaMapObjects.h"
#include "scenes/map/ColosseumHall.h"
#include "scenes/map/MapArrival.h"
#include "ui/animation/RZSSPlayer.h"

using Kind = MapEntry::Kind;

namespace {

enum Depth { DEPTH_PICTURE = 0, DEPTH_OBJECTS = 1, DEPTH_MARKER = 2 };

}  // namespace

AreaMapGround* AreaMapGround::create(const MapArrival& place) {
    return engine::make<AreaMapGround>(place);
}

bool AreaMapGround::init(const MapArrival& place) {
    if (!Node::init()) {
        return false;
    }
    m_picture = AreaMapBgSprite::create(place.areaId, place.backgroundId);
    addChild(m_picture, DEPTH_PICTURE);
    // The first quest with a picture of its own decides for the whole map. That picture shares the
    // depth of the area's picture but is added later, so it covers it, and it starts out
    // transparent.
    const auto own = std::ranges::find_if(
        place.quests, [](int id) { return id > 0; }, &QuestInfo::subBgId);
    if (own != place.quests.end()) {
        m_ownPicture = AreaMapBgSprite::create(place.areaId, own->subBgId);
        m_ownPicture->setOpacity(0);
        addChild(m_ownPicture, DEPTH_PICTURE);
    }
    m_objects = AreaMapObjectInfo::getAreaMapObjectList(place.areaId, place.quests);
    addChild(AreaMapObjects::create(m_objects), DEPTH_OBJECTS);
    if (!place.champions.empty()) {
        m_hall = ColosseumHall::create(place.champions);
        // The marker stays null if there are champions or if its animation can't be created, so
        // show() has to test it.
        addChild(m_hall, DEPTH_OBJECTS);
    } else if ((m_marker = RZSSPlayer::create("area_map_position_anim.ssd", 0))) {
        m_marker->setVisible(false);
        addChild(m_marker, DEPTH_MARKER);
    }
    scheduleUpdate();
    return true;
}

void AreaMapGround::zoomIn() {
    m_picture->zoomIn();
}

void AreaMapGround::zoomOut() {
    m_picture->zoomOut();
}

void AreaMapGround::show(const MapEntry& entry) {
    // update() sees this flag and fades towards the picture it asks for.
    m_isOwnPictureShown = entry.firstQuest().subBgId > 0;
    if (m_hall && entry.kind == Kind::Champion) {
        m_hall->lookAt(entry.id);
    }
    if (m_marker) {
        placeMarker(entry);
    }
}

// Colosseums and the library have a thing of their own on the island.
void AreaMapGround::placeMarker(const MapEntry& entry) {
    constexpr engine::Point kAbove{0, 15};
    const int thing = entry.kind == Kind::Colosseum ? MstAreaMapObjectModel::getColosseumEventId()
                      : entry.kind == Kind::Library ? MstAreaMapObjectModel::getEventOpenEventId()
                                                    : 0;
    // The search also runs when "thing" is 0, but its result counts only above 0; otherwise the
    // quest's own coordinates are used.
    const auto object = std::ranges::find(m_objects, thing, &AreaMapObjectInfo::eventId);
    const QuestInfo& quest = entry.firstQuest();
    if (thing > 0) {
        m_marker->setVisible(object != m_objects.end());
        if (object != m_objects.end()) {
            m_marker->setPosition(
                engine::Point{static_cast<float>(object->x), static_cast<float>(object->y)} +
                kAbove);
        }
    } else {
        // What lies in a group stands nowhere by itself.
        m_marker->setVisible(!quest.eventOpenReleased && !entry.quests.empty() &&
                             entry.kind != Kind::Group &&
                             MstEventModel::getEventGroupId(quest.eventId) == -1);
        m_marker->setPosition({static_cast<float>(quest.x), static_cast<float>(quest.y)});
    }
    // The animation starts over only when another entry is marked. Showing the same entry again
    // lets it run on.
    if (std::exchange(m_marked, entry.id) != entry.id) {
        m_marker->head();
        m_marker->play();
    }
}

void AreaMapGround::callForward(const MapEntry& champion) {
    constexpr float kSeconds = 0.9f;
    if (m_hall) {
        m_hall->callForward(champion.id);
        m_picture->runAction(engine::ScaleTo::create(kSeconds, AreaMapBgSprite::NEAR));
    }
}

void AreaMapGround::closeLight(std::function<void()> then) {
    constexpr uint8_t kDarkness = 128;
    constexpr float kSeconds = 0.3f;
    if (!m_hall) {
        // Callers wait for "then" to go on, so without a hall it is run at once.
        then();
        return;
    }
    // The layer is kept until openLight(), so a second call fades the same one. It has the
    // picture's depth but is added later: it darkens the picture and leaves the objects and
    // champions above it bright.
    if (!m_dark) {
        m_dark = engine::ColorLayer::create({0, 0, 0, 0});
        addChild(m_dark, DEPTH_PICTURE);
    }
    m_dark->runAction(engine::FadeTo::create(kSeconds, kDarkness));
    // The hall takes over "then"; the fade runs beside it and isn't waited for.
    m_hall->closeLight(std::move(then));
}

void AreaMapGround::openLight() {
    if (m_hall) {
        m_hall->openLight();
    }
    // Clearing the pointer lets the next closeLight() begin with a new, transparent layer.
    if (engine::Node* const dark = std::exchange(m_dark, nullptr)) {
        dark->removeFromParent();
    }
}

void AreaMapGround::letBack() {
    constexpr float kSeconds = 0.4f;
    if (m_hall && m_hall->letBack()) {
        // The slower growth from callForward() may still be running, and two actions would then
        // pull at the same scale.
        m_picture->stopAllActions();
        m_picture->runAction(engine::ScaleTo::create(kSeconds, 1));
    }
}

void AreaMapGround::update(float dt) {
    constexpr float kFadeSeconds = 1.0f / 6;
    // The share moves by dt divided by a sixth of a second: a frame of 1/60 s is a step of 0.1, so
    // a full fade takes ten frames. A change of mind halfway goes on from the share reached.
    const float next =
        std::clamp(m_ownPictureShare + (m_isOwnPictureShown ? dt : -dt) / kFadeSeconds, 0.0f, 1.0f);
    // At either end the clamped value equals the share, and the opacity is left alone.
    if (m_ownPicture && next != m_ownPictureShare) {
        m_ownPictureShare = next;
        m_ownPicture->setOpacity(static_cast<uint8_t>(next * 255));
    }
}
