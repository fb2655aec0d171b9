#include "scenes/map/ColosseumHall.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;

namespace {

struct Place {
    Point position;
    float scale;
};
// For those who have none of their own.
constexpr Place kPlaces[] = {
    {{160, 210}, 1.3f},  {{60, 240}, 1.27f},  {{260, 240}, 1.27f},
    {{100, 300}, 1.14f}, {{210, 300}, 1.14f},
};
constexpr Place kFront{UtilityForKorvel::getGameWindowCenter(), 1.55f};

constexpr float kComeSeconds = 0.9f;
constexpr float kStepAsideSeconds = 0.75f;
constexpr float kReturnSeconds = 0.4f;

Place placeOf(const MapEntry& champion, size_t index) {
    const Place& usual = kPlaces[index % std::size(kPlaces)];
    return {champion.x == -1 || champion.y == -1
                ? usual.position
                : Point{static_cast<float>(champion.x), static_cast<float>(champion.y)},
            champion.scale <= 0 ? usual.scale : static_cast<float>(champion.scale)};
}

void move(engine::Node* node, const Point& position, float scale, float seconds) {
    node->stopAllActions();
    node->runAction(engine::Parallel::create(
        {engine::EaseOut::create(engine::MoveTo::create(seconds, position), 3),
         engine::ScaleTo::create(seconds, scale)}));
}

}  // namespace

ColosseumHall* ColosseumHall::create(const std::vector<MapEntry>& champions) {
    auto* hall = engine::make<ColosseumHall>();
    hall->m_light = RZSSPlayer::create("character_select_spotlight_repeat_anim.ssd", 0);
    if (hall->m_light) {
        hall->addChild(hall->m_light, -1);
    }
    for (const MapEntry& entry : champions) {
        const Place place = placeOf(entry, hall->m_champions.size());
        engine::Node* figure = createFigure(entry.characterId);
        figure->setPosition(place.position);
        figure->setScale(place.scale);
        // Who stands lower is nearer.
        hall->addChild(figure, 480 - static_cast<int>(place.position.y));
        hall->m_champions.push_back({entry.id, place.position, place.scale, figure});
    }
    return hall;
}

engine::Node* ColosseumHall::createFigure(int characterId) {
    constexpr uint8_t kShadowOpacity = 64;
    auto* figure = engine::make<Node>();
    if (RZSSPlayer* player =
            RZSSPlayer::create(formatText("motion_%04d_wait.ssd", characterId), 0)) {
        engine::Sprite* shadow = UtilityForLayout::safeCreateForCCSprite("shadow_0001.png");
        shadow->setOpacity(kShadowOpacity);
        LTSSPartState feet;
        if (player->getPartStatePrefix(feet, "shadow")) {
            shadow->setPosition({static_cast<float>(-feet.x), static_cast<float>(-feet.y)});
        }
        figure->addChild(shadow);
        figure->addChild(player);
    }
    return figure;
}

void ColosseumHall::lookAt(int64_t championId) {
    const auto champion = std::ranges::find(m_champions, championId, &Champion::id);
    if (m_light && champion != m_champions.end()) {
        m_light->stopAllActions();
        m_light->setPosition(champion->home);
        m_light->setScale(champion->scale);
    }
}

void ColosseumHall::callForward(int64_t championId) {
    constexpr float kOut = 320;
    for (const Champion& champion : m_champions) {
        if (champion.id == championId) {
            move(champion.figure, kFront.position, kFront.scale, kComeSeconds);
            if (m_light) {
                move(m_light, kFront.position, kFront.scale, kComeSeconds);
            }
        } else {
            const float way = champion.home.x < kFront.position.x ? -kOut : kOut;
            move(champion.figure, champion.home + Point{way, 0}, champion.scale, kStepAsideSeconds);
        }
    }
}

void ColosseumHall::letBack() {
    for (const Champion& champion : m_champions) {
        move(champion.figure, champion.home, champion.scale, kReturnSeconds);
    }
}
