#pragma once

#include <cstdint>

#include "engine/Geometry.h"

namespace engine {
class IntervalAction;
class Node;
class Sprite;
}  // namespace engine

// The motions that all screens share. Each starts at once; what comes as `then` follows at its end
// and may be missing. Slides take the node's place at the call as their other end.
namespace UIAnimation {

constexpr float DEFAULT_DURATION = 0.25f;

enum kHorizontalLocation { kLocationLeft, kLocationRight };
enum kVerticalLocation { kLocationTop, kLocationBottom };

// ---- popups ----
void showPopup(engine::Node* node, engine::IntervalAction* then = nullptr);
void closePopup(engine::Node* node, engine::IntervalAction* then = nullptr);
bool isClosing(const engine::Node* node);

// ---- slides by a window's width or height; rates below 1 start slowly ----
void slidIn(engine::Node* node, kHorizontalLocation from = kLocationRight,
            engine::IntervalAction* then = nullptr, float duration = DEFAULT_DURATION,
            float rate = 0.5f);
void slidOut(engine::Node* node, kHorizontalLocation to, engine::IntervalAction* then = nullptr,
             float duration = DEFAULT_DURATION, float rate = 0.5f, float factor = 1);
void slidOut(engine::Node* node, kVerticalLocation to);
void sliding(engine::Node* node, float duration = DEFAULT_DURATION);
void slideHorizontally(engine::Node* node, float fromDistance, float duration, float rate);
// The rows of a list, one a little later than the other.
void slidingInOrder(engine::Node* node, int order);
void slidingOutOrder(engine::Node* node, int order);
void appearInOrder(engine::Node* node, int order);

// Moves in from below, or from an offset; shrink() moves out there.
void grow(engine::Node* node, engine::IntervalAction* then = nullptr);
void grow(engine::Node* node, const engine::Point& offset, engine::IntervalAction* then = nullptr);
void shrink(engine::Node* node, engine::IntervalAction* then = nullptr);
void shrink(engine::Node* node, const engine::Point& offset,
            engine::IntervalAction* then = nullptr);
// Up from below to the node's place, or from there down out of the window.
void riseUp(engine::Node* node, engine::IntervalAction* then = nullptr);
void riseDown(engine::Node* node, engine::IntervalAction* then = nullptr);
void rise(engine::Node* node, engine::IntervalAction* then, kVerticalLocation direction,
          float duration, float rate);
// Out of the window at that side.
void slideFromAbove(engine::Node* node, engine::IntervalAction* then, kVerticalLocation to);

void addEaseMoveFrom(engine::Node* node, const engine::Point& offset, float duration, float rate,
                     engine::IntervalAction* then = nullptr);
void addEaseMoveTo(engine::Node* node, const engine::Point& offset, float duration, float rate,
                   engine::IntervalAction* then = nullptr);

// From above the window's upper edge, with a bounce.
void dropIn(engine::Node* node);
// From nearer to the viewer, a little too far, and back to its own size.
void settle(engine::Node* node, float fromScale, float duration,
            engine::IntervalAction* then = nullptr);

// ---- pops and presses ----
void popIn(engine::Node* node, float duration, engine::IntervalAction* then = nullptr);
void popIn(engine::Sprite* sprite, float duration, float scale);
void popInAttention(engine::Node* node, float duration);
void popOut(engine::Node* node, float duration, engine::IntervalAction* then);
void scaleIn(engine::Node* node);
void scaleAndFadeInAnimation(engine::Sprite* sprite, engine::IntervalAction* then);
void buttonPushAction(engine::Node* node, engine::IntervalAction* then = nullptr);
void buttonPushActionWithScale(engine::Node* node, float scale,
                               engine::IntervalAction* then = nullptr);
void buttonPushActionWithScale(engine::Node* node, float scale, float endScale,
                               engine::IntervalAction* then = nullptr);
// For a node that rests at that scale.
void buttonPushActionToScale(engine::Node* node, float scale,
                             engine::IntervalAction* then = nullptr);

// ---- fades of a node with all below it ----
void fadeInAll(engine::Node* node, engine::IntervalAction* then = nullptr,
               float duration = DEFAULT_DURATION);
void fadeOutAll(engine::Node* node, engine::IntervalAction* then = nullptr,
                float duration = DEFAULT_DURATION);
// The node alone.
void fadeInOut(engine::Node* node, engine::IntervalAction* then, float wait);

// ---- without end ----
void flashForever(engine::Node* node, uint8_t low = 128, uint8_t high = 255);
// Two nodes, one of which starts late, blink in turns.
void flashForever(engine::Node* node, float fadeTime, float interval, uint8_t opacity,
                  bool startsLate);
void delayFlashForever(engine::Node* node, float period, float before, float after,
                       uint8_t opacity);
void fadeAwayRepeatForever(engine::Node* node);
void expansionRepeatForever(engine::Node* node);
void keepJumping(engine::Node* node);
void keepUpDown(engine::Node* node);
void keepHighlight(engine::Node* node, const engine::Point& offset);
void pointThisWay(engine::Node* node, float distance);
void keepAttention(engine::Node* node, float scale);
// As the balloons over buttons do.
void keepBobbing(engine::Node* node);
void keepFuwa(engine::Node* node);
void purupuru(engine::Node* node);

// A picture that wipes from left to right, for the caller to add.
engine::Sprite* createCrossTransitionSprite(engine::IntervalAction* then);

void recursiveStopAllActions(engine::Node* node);
// Three levels below the node, which itself goes on.
void stopChildAllActions(engine::Node* node);

}  // namespace UIAnimation
