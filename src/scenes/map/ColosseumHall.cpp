/*
 * Stands the champions of a colosseum in their places as animated figures and moves one of them to
 * the front under a spotlight. create() fills m_champions, which stays unchanged afterwards, so
 * pointers into it remain good. lookAt() chooses who is lit, callForward() and letBack() take
 * turns through m_isForward, closeLight() and openLight() through m_isDark. They share m_lit and
 * the one light player, which light() replaces.
 */
#include "scenes/map/ColosseumHall.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/colosseum.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;

namespace {

struct Place {
    Point position;
    float scale;
};
// The places of champions who have none of their own.
constexpr Place kPlaces[] = {
    {{160, 210}, 1.3f},  {{60, 240}, 1.27f},  {{260, 240}, 1.27f},
    {{100, 300}, 1.14f}, {{210, 300}, 1.14f},
};
constexpr Place kFront{UtilityForKorvel::getGameWindowCenter(), 1.55f};

constexpr const char* kRestingLight = "character_select_spotlight_repeat_anim.ssd";
// Who stands lower is nearer.
constexpr int kNearest = 480;

constexpr float kComeSeconds = 0.9f;
constexpr float kStepAsideSeconds = 0.75f;
constexpr float kReturnSeconds = 0.4f;

// Position and scale fall back separately. One coordinate of -1 is enough to drop both and take
// the usual position, and a scale of 0 or less takes the usual one. The index wraps, so a sixth
// champion (index 5) without values of his own gets the first place again.
Place placeOf(const MapEntry& champion, size_t index) {
    const Place& usual = kPlaces[index % std::size(kPlaces)];
    return {champion.x == -1 || champion.y == -1
                ? usual.position
                : Point{static_cast<float>(champion.x), static_cast<float>(champion.y)},
            champion.scale <= 0 ? usual.scale : static_cast<float>(champion.scale)};
}

// Stops what the node is doing first, so that a champion sent back halfway turns around from where
// he is instead of being pulled by two movements. Only the way is eased; the size changes evenly
// over the same time.
void move(engine::Node* node, const Point& position, float scale, float seconds) {
    node->stopAllActions();
    node->runAction(engine::Parallel::create(
        {engine::EaseOut::create(engine::MoveTo::create(seconds, position), 3),
         engine::ScaleTo::create(seconds, scale)}));
}

}  // namespace

ColosseumHall* ColosseumHall::create(const std::vector<MapEntry>& champions) {
    auto* hall = engine::make<ColosseumHall>();
    std::vector<MapEntry> inTurn = champions;
    // Stable, so champions with an equal place keep the order in which they were given. The order
    // decides which of the usual places they get.
    std::ranges::stable_sort(inTurn, {}, &MapEntry::place);
    for (const MapEntry& entry : inTurn) {
        const size_t index = hall->m_champions.size();
        const Place place = placeOf(entry, index);
        // A champion with a size of his own keeps it when he comes forward.
        const bool isUsual = index >= std::size(kPlaces) || place.scale == kPlaces[index].scale;
        engine::Node* figure = createFigure(entry.characterId);
        figure->setPosition(place.position);
        figure->setScale(place.scale);
        // A figure at y 210 gets the order 270 and one at y 300 gets 180, so the lower one covers
        // the higher one.
        hall->addChild(figure, kNearest - static_cast<int>(place.position.y));
        hall->m_champions.push_back({.id = entry.id,
                                     .home = place.position,
                                     .scale = place.scale,
                                     .nearScale = isUsual ? kFront.scale : place.scale,
                                     .figure = figure});
    }
    return hall;
}

// Gives back an empty node when the champion's animation can't be created. The others can thus
// move and fade a figure without asking whether there is one.
engine::Node* ColosseumHall::createFigure(int characterId) {
    constexpr uint8_t kShadowOpacity = 64;
    auto* figure = engine::make<Node>();
    if (RZSSPlayer* player =
            RZSSPlayer::create(formatText("motion_%04d_wait.ssd", characterId), 0)) {
        engine::Sprite* shadow = UtilityForLayout::safeCreateForCCSprite("shadow_0001.png");
        shadow->setOpacity(kShadowOpacity);
        LTSSPartState feet;
        if (player->getPartStatePrefix(feet, "shadow")) {
            // The sign is turned for both axes: a part at (-4, 30) puts the shadow at (4, -30).
            shadow->setPosition({static_cast<float>(-feet.x), static_cast<float>(-feet.y)});
        }
        figure->addChild(shadow);
        figure->addChild(player);
    }
    return figure;
}

const ColosseumHall::Champion* ColosseumHall::find(int64_t championId) const {
    const auto champion = std::ranges::find(m_champions, championId, &Champion::id);
    return champion == m_champions.end() ? nullptr : &*champion;
}

// Replaces the light before it. m_light is null afterwards if the animation can't be created, so
// callers check it before they use it.
void ColosseumHall::light(const char* animation, int loop, const Point& place, float scale) {
    if (m_light) {
        m_light->removeFromParent();
    }
    m_light = RZSSPlayer::create(animation, loop);
    if (m_light) {
        m_light->setPosition(place);
        m_light->setScale(scale);
        // Behind the figures, whose orders start from kNearest and stay above 0 as long as they
        // stand lower than 480.
        addChild(m_light, -1);
    }
}

void ColosseumHall::lookAt(int64_t championId) {
    const Champion* champion = find(championId);
    // An unknown champion leaves m_lit as it is, because the exchange isn't reached. Looking at
    // the lit champion again doesn't restart his light.
    if (!champion || std::exchange(m_lit, championId) == championId) {
        return;
    }
    light("character_select_spotlight_anim.ssd", 1, champion->home, champion->scale);
    if (m_light) {
        // When the opening animation has ended, the resting light takes its place. That call to
        // light() also removes the player whose end is being reported.
        m_light->setCallbackForEndOfAnimation(
            [this, champion](Node*) { light(kRestingLight, 0, champion->home, champion->scale); });
    }
}

void ColosseumHall::callForward(int64_t championId) {
    constexpr float kOut = 320;
    // Further calls do nothing until letBack() has cleared the flag, even for another champion.
    if (std::exchange(m_isForward, true)) {
        return;
    }
    m_lit = championId;
    SoundManager::playSE("se_colosseum_fire.ogg");
    if (RZSSPlayer* dust = RZSSPlayer::create("character_select_fudge_anim.ssd", 1)) {
        dust->setPosition(kFront.position);
        dust->setCallbackForEndOfAnimation([dust](Node*) { dust->removeFromParent(); });
        addChild(dust, kNearest);
    }
    for (const Champion& champion : m_champions) {
        if (champion.id == championId) {
            move(champion.figure, kFront.position, champion.nearScale, kComeSeconds);
            // Starts at his home, so that the light can travel to the front together with him in
            // the same time.
            light(kRestingLight, 0, champion.home, champion.scale);
            if (m_light) {
                move(m_light, kFront.position, kFront.scale, kComeSeconds);
            }
        } else {
            // The others leave to the side on which they stand: from x 60, left of the front
            // place, to -260. One who stands exactly at its x goes right.
            const float way = champion.home.x < kFront.position.x ? -kOut : kOut;
            move(champion.figure, champion.home + Point{way, 0}, champion.scale, kStepAsideSeconds);
        }
    }
}

// The champion leaves for the fight.
void ColosseumHall::closeLight(std::function<void()> then) {
    constexpr float kSeconds = 0.3f;
    const Champion* const champion = find(m_lit);
    m_isDark = true;
    if (champion) {
        UIAnimation::fadeOutAll(champion->figure, nullptr, kSeconds);
    }
    // The light closes where the champion is now: at the front if he was called there, otherwise
    // at his home.
    const Point place = m_isForward || !champion ? kFront.position : champion->home;
    light(rzlayout::colosseum::CLOSE_SPOTLIGHT.getFilename(), 1, place, kFront.scale);
    playToEnd(m_light, [then = std::move(then)](Node*) { then(); });
}

void ColosseumHall::openLight() {
    const Champion* const champion = find(m_lit);
    // The flag is cleared even if no champion is found. Without a closeLight() before it, the call
    // changes nothing.
    if (!std::exchange(m_isDark, false) || !champion) {
        return;
    }
    UIAnimation::fadeInAll(champion->figure);
    m_isForward ? light(kRestingLight, 0, kFront.position, kFront.scale)
                : light(kRestingLight, 0, champion->home, champion->scale);
}

bool ColosseumHall::letBack() {
    if (!std::exchange(m_isForward, false)) {
        return false;
    }
    SoundManager::playSE("se_colosseum_equal.ogg");
    for (const Champion& champion : m_champions) {
        move(champion.figure, champion.home, champion.scale, kReturnSeconds);
        // The light goes home with its champion. m_lit is kept, so a lookAt() at him afterwards
        // leaves this light alone.
        if (m_light && champion.id == m_lit) {
            move(m_light, champion.home, champion.scale, kReturnSeconds);
        }
    }
    return true;
}
