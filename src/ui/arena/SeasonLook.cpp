/*
 * Supplies the moving parts of the season's screens: films, pulsing glows, a figure that drops
 * into place, and buttons that pop up. Both kinds of button go through createGrowingAt(), which
 * wraps the button in a node and lets that node pop. The nodes come back without a parent and
 * already in motion, so the caller should add them soon.
 */
#include "ui/arena/SeasonLook.h"

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/Layout.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;

// The pop runs on the outer node, so the button grows out of `place` and its own position inside
// the node is left alone.
static Node* createGrowingAt(const engine::Point& place, RZMenuItemSprite& button, int priority) {
    constexpr float kDuration = 0.4f;
    Node* const node = engine::make<Node>();
    node->setPosition(place);
    node->addChild(UtilityForLayout::packageCommonButton(&button, priority));
    UIAnimation::popIn(node, kDuration);
    return node;
}

// The film's name is the background's with its ending exchanged: "a.png" and "_b.c" give "a_b.c".
// Null when the background has no dot or there is no such file, so a caller has to be ready to go
// without a film.
RZSSPlayer* SeasonLook::createFilm(const std::string& background, const char* ending) {
    const std::string file = background.substr(0, background.rfind('.')) + ending;
    RZSSPlayer* const player =
        background.find('.') != std::string::npos && UtilityForFile::isExistFile(file)
            ? RZSSPlayer::create(file, 0)
            : nullptr;
    if (player) {
        player->setPosition(UtilityForKorvel::getGameWindowCenter());
    }
    return player;
}

engine::Sprite* SeasonLook::createGlow(const std::string& picture, uint8_t lowest) {
    constexpr float kPeriod = 2;
    engine::Sprite* const glow = UtilityForLayout::safeCreateForCCSprite(picture);
    // One round takes four seconds, two up to full opacity and two down to `lowest`, and then
    // starts anew.
    glow->runAction(engine::RepeatForever::create(engine::Sequence::create(
        {engine::EaseOut::create(engine::FadeTo::create(kPeriod, 255), 0.5f),
         engine::EaseIn::create(engine::FadeTo::create(kPeriod, lowest), 0.5f)})));
    return glow;
}

void SeasonLook::letFall(engine::Sprite& figure) {
    constexpr float kFar = 2;
    constexpr float kDuration = 0.3f;
    constexpr float kUntilRest = 0.1f;
    // Has to come before the fade, which starts from the opacity the figure has at that time.
    figure.setOpacity(128);
    figure.runAction(engine::FadeTo::create(kDuration, 255));
    // The sound comes after 0.3 - 0.1 = 0.2 seconds, a little before the figure has come to rest.
    // The timer hangs on the figure itself.
    after(&figure, kDuration - kUntilRest, [] { SoundManager::playSE("se_movie_don.ogg"); });
    UIAnimation::settle(&figure, kFar, kDuration);
}

Node* SeasonLook::createGrowing(RZMenuItemSprite& button) {
    // Read before the button is moved to zero, because the outer node takes over this place.
    // Otherwise the offset would count twice or be lost.
    const engine::Point place = button.getPosition();
    button.setPosition({0, 0});
    return createGrowingAt(place, button, TouchPriority::LIST);
}

// Two lights pulse with the button: the shine is its child, lies centred on it and fades out
// fully, while the glow belongs to the outer node and never sinks below 64.
Node* SeasonLook::createMatchButton(RZMenuItemSprite& button, const rzlayout::Layout& picture,
                                    const rzlayout::Layout& light, const rzlayout::Layout& glow) {
    // A round button fills no corners, so that its neighbours there are touched first.
    constexpr int kAfterOthers = TouchPriority::LIST + 1;
    engine::Sprite* const shine = createGlow(light.getFilename(), 0);
    shine->setPosition(engine::Rect({}, button.getContentSize()).center());
    button.addChild(shine);
    button.setPosition(picture.getPoint());
    Node* const node = createGrowingAt(glow.getCenterPoint(), button, kAfterOthers);
    // The outer node already stands at the glow's centre, so the glow needs no position. The order
    // of -1 puts it behind the button.
    node->addChild(createGlow(glow.getFilename(), 64), -1);
    return node;
}
