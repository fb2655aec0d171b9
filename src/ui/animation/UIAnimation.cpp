/*
 * Builds sequences of engine actions for common effects and runs them on the given node. Functions
 * that bring a node in mostly set its starting place, scale or opacity at once and let the actions
 * lead to the final state. An optional "then" joins the sequence as a further step, while the
 * endless effects repeat until their actions are stopped. Targets are fixed at the time of the
 * call, so a second call during a movement starts from wherever the node is by then.
 */
#include "ui/animation/UIAnimation.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "ui/animation/RecursiveFade.h"
#include "ui/util/NodeTree.h"

using namespace engine;

namespace UIAnimation {

namespace {

constexpr float kPopupDuration = 0.1f;
// The tag by which isClosing() finds the sequence of closePopup().
constexpr int kClosing = 0x706f70;
constexpr float kPushDuration = 0.07f;
constexpr float kRiseDuration = 0.5f;
constexpr float kFlashDuration = 0.7f;
constexpr float kOrderDelay = 0.05f;

// Leaves out null steps, which lets callers pass an optional "then" without testing it.
Sequence* sequence(std::initializer_list<IntervalAction*> steps) {
    std::vector<Ref<IntervalAction>> given;
    for (IntervalAction* step : steps) {
        if (step) {
            given.emplace_back(step);
        }
    }
    return Sequence::create(given);
}

void run(Node* node, std::initializer_list<IntervalAction*> steps) {
    node->runAction(sequence(steps));
}

void runForever(Node* node, std::initializer_list<IntervalAction*> steps) {
    node->runAction(RepeatForever::create(sequence(steps)));
}

// One window width to the side: in a window 960 wide, left gives -960 and right 960.
Point sideOffset(kHorizontalLocation side) {
    const float width = Director::instance().getWindowSize().width;
    return {side == kLocationLeft ? -width : width, 0};
}

Point sideOffset(kVerticalLocation side) {
    const float height = Director::instance().getWindowSize().height;
    return {0, side == kLocationTop ? height : -height};
}

}  // namespace

// Ends at scale 1 and full opacity throughout the tree, whatever the nodes had before.
void showPopup(Node* node, IntervalAction* then) {
    node->setScale(0.8f);
    UtilityForKorvel::setOpacityRecursive(node, 0);
    run(node, {Parallel::create(
                   {ScaleTo::create(kPopupDuration, 1), RecursiveFade::fadeIn(kPopupDuration)}),
               then});
}

void closePopup(Node* node, IntervalAction* then) {
    constexpr float kPause = 0.02f;
    // Starts from full opacity even if showPopup() is still fading the node in.
    UtilityForKorvel::setOpacityRecursive(node, 255);
    Sequence* const closing = sequence(
        {RecursiveFade::fadeOut(kPopupDuration), then ? Delay::create(kPause) : nullptr, then});
    // Tagged before it runs, so isClosing() is true from this call until the sequence, with
    // "then", is over.
    closing->setTag(kClosing);
    node->runAction(closing);
}

bool isClosing(const Node* node) {
    return node->getActionByTag(kClosing);
}

void addEaseMoveFrom(Node* node, const Point& offset, float duration, float rate,
                     IntervalAction* then) {
    // The place has to be read before the node is shifted, as it is the target. A node at 100 with
    // an offset of -960 starts at -860 and comes back to 100.
    const Point place = node->getPosition();
    node->setPosition(place + offset);
    run(node, {EaseOut::create(MoveTo::create(duration, place), rate), then});
}

void addEaseMoveTo(Node* node, const Point& offset, float duration, float rate,
                   IntervalAction* then) {
    const Point place = node->getPosition() + offset;
    run(node, {EaseOut::create(MoveTo::create(duration, place), rate), then});
}

void slidIn(Node* node, kHorizontalLocation from, IntervalAction* then, float duration,
            float rate) {
    addEaseMoveFrom(node, sideOffset(from), duration, rate, then);
}

// The factor scales the way: 0.5 moves the node by half a window width.
void slidOut(Node* node, kHorizontalLocation to, IntervalAction* then, float duration, float rate,
             float factor) {
    addEaseMoveTo(node, sideOffset(to) * factor, duration, rate, then);
}

void slidOut(Node* node, kVerticalLocation to) {
    addEaseMoveTo(node, sideOffset(to), DEFAULT_DURATION, 0.5f);
}

void sliding(Node* node, float duration) {
    slidIn(node, kLocationRight, nullptr, duration);
}

void slideHorizontally(Node* node, float fromDistance, float duration, float rate) {
    addEaseMoveFrom(node, {fromDistance, 0}, duration, rate);
}

// All nodes start together, but later ones take longer: order 0 arrives after 0.05 seconds, order
// 3 after 0.2.
void slidingInOrder(Node* node, int order) {
    sliding(node, kOrderDelay * static_cast<float>(order + 1));
}

void slidingOutOrder(Node* node, int order) {
    slidOut(node, kLocationRight, nullptr, kOrderDelay * static_cast<float>(order + 1));
}

// Hidden at once, then shown without a fade after 0.025 seconds for each step of the order: order
// 4 waits 0.1.
void appearInOrder(Node* node, int order) {
    node->setVisible(false);
    run(node, {Delay::create(kOrderDelay / 2 * static_cast<float>(order)), Show::create()});
}

// Moves the node up from one window height below; its scale doesn't change.
void grow(Node* node, IntervalAction* then) {
    grow(node, sideOffset(kLocationBottom), then);
}

void grow(Node* node, const Point& offset, IntervalAction* then) {
    addEaseMoveFrom(node, offset, kRiseDuration, 0.5f, then);
}

void shrink(Node* node, IntervalAction* then) {
    shrink(node, sideOffset(kLocationBottom), then);
}

void shrink(Node* node, const Point& offset, IntervalAction* then) {
    addEaseMoveTo(node, offset, kRiseDuration, 0.5f, then);
}

void riseUp(Node* node, IntervalAction* then) {
    rise(node, then, kLocationTop, kRiseDuration, 50);
}

void riseDown(Node* node, IntervalAction* then) {
    rise(node, then, kLocationBottom, kRiseDuration, 0.5f);
}

void rise(Node* node, IntervalAction* then, kVerticalLocation direction, float duration,
          float rate) {
    // Both ways use the offset below the window: kLocationBottom sends the node down there,
    // another direction brings it up from there to its place.
    const auto move = direction == kLocationBottom ? addEaseMoveTo : addEaseMoveFrom;
    move(node, sideOffset(kLocationBottom), duration, rate, then);
}

// Leaves from where the node stands and ends one window height away on the given side.
void slideFromAbove(Node* node, IntervalAction* then, kVerticalLocation to) {
    addEaseMoveTo(node, sideOffset(to), kRiseDuration, 50, then);
}

void dropIn(Node* node) {
    constexpr float kHeight = 120;
    constexpr float kDuration = 0.4f;
    const Point place = node->getPosition();
    node->setPosition(place + Point{0, kHeight});
    run(node, {EaseBounceOut::create(MoveTo::create(kDuration, place))});
}

void settle(Node* node, float fromScale, float duration, IntervalAction* then) {
    constexpr float kBack = 0.05f;
    // Read before it is overwritten, because the node returns to it. From a scale of 2 it first
    // goes to 1.9, then to 2 in the last 0.05 seconds.
    const float scale = node->getScale();
    node->setScale(fromScale);
    run(node, {EaseOut::create(ScaleTo::create(duration, scale * 0.95f), 0.5f),
               ScaleTo::create(kBack, scale), then});
}

// Here "then" comes at the peak of 1.1, before the node goes back to 1, so a "then" that takes
// time holds up the last step.
void popIn(Node* node, float duration, IntervalAction* then) {
    node->setScale(0);
    run(node, {EaseSineOut::create(ScaleTo::create(duration, 1.1f)), then,
               ScaleTo::create(duration * 0.4f, 1)});
}

// Overshoots by a tenth of the final scale: for 2 it peaks at 2.2. The whole takes 1.4 times the
// duration.
void popIn(Sprite* sprite, float duration, float scale) {
    sprite->setScale(0);
    sprite->setOpacity(0);
    run(sprite, {Parallel::create({FadeTo::create(duration, 255),
                                   EaseSineOut::create(ScaleTo::create(duration, 1.1f * scale))}),
                 EaseInOut::create(ScaleTo::create(duration * 0.4f, scale), scale)});
}

// Swings through 1.1, 0.9 and 1.4 before it rests at 1. The steps add up to four times the
// duration.
void popInAttention(Node* node, float duration) {
    node->setScale(0);
    UtilityForKorvel::setOpacity(node, 0);
    run(node, {Parallel::create({FadeTo::create(duration, 255),
                                 EaseSineOut::create(ScaleTo::create(duration, 1.1f))}),
               ScaleTo::create(duration * 0.4f, 0.9f),
               EaseSineOut::create(ScaleTo::create(duration * 1.6f, 1.4f)),
               ScaleTo::create(duration, 1)});
}

// The node stays in the tree at scale 0 unless "then" removes it.
void popOut(Node* node, float duration, IntervalAction* then) {
    node->setScale(1);
    run(node, {EaseSineOut::create(ScaleTo::create(duration, 0)), then});
}

void scaleIn(Node* node) {
    node->setScale(0.8f);
    run(node, {EaseIn::create(ScaleTo::create(0.2f, 1), 0.4f)});
}

void scaleAndFadeInAnimation(Sprite* sprite, IntervalAction* then) {
    sprite->setScale(1.4f);
    sprite->setOpacity(0);
    run(sprite, {Parallel::create({EaseIn::create(ScaleTo::create(0.2f, 1), 0.4f),
                                   EaseIn::create(FadeIn::create(0.2f), 0.4f)}),
                 then});
}

void buttonPushAction(Node* node, IntervalAction* then) {
    buttonPushActionWithScale(node, 1.2f, then);
}

void buttonPushActionWithScale(Node* node, float scale, IntervalAction* then) {
    buttonPushActionWithScale(node, scale, 1, then);
}

// Ends at endScale and not at the scale the node had before. "then" follows after two steps of
// 0.07 seconds.
void buttonPushActionWithScale(Node* node, float scale, float endScale, IntervalAction* then) {
    run(node,
        {ScaleTo::create(kPushDuration, scale), ScaleTo::create(kPushDuration, endScale), then});
}

// For nodes that rest at a scale other than 1: 0.5 swells to 0.6 and returns to 0.5.
void buttonPushActionToScale(Node* node, float scale, IntervalAction* then) {
    buttonPushActionWithScale(node, 1.2f * scale, scale, then);
}

void fadeInAll(Node* node, IntervalAction* then, float duration) {
    run(node, {RecursiveFade::fadeIn(duration), then});
}

void fadeOutAll(Node* node, IntervalAction* then, float duration) {
    run(node, {RecursiveFade::fadeOut(duration), then});
}

void fadeInOut(Node* node, IntervalAction* then, float wait) {
    run(node, {FadeIn::create(DEFAULT_DURATION), Delay::create(wait),
               FadeOut::create(DEFAULT_DURATION), then});
}

// Goes from the current opacity to the high one first; after that a full cycle takes 1.4 seconds.
void flashForever(Node* node, uint8_t low, uint8_t high) {
    runForever(node, {FadeTo::create(kFlashDuration, high), FadeTo::create(kFlashDuration, low)});
}

void flashForever(Node* node, float fadeTime, float interval, uint8_t opacity, bool startsLate) {
    const float half = interval / 2;
    // Lets two nodes take turns, one of them starting late. With a fade of 1 and an interval of 2,
    // the first shows from second 1 to 3 and the late one from 3 to 5. Both cycles last 6 seconds,
    // so they stay in step.
    const float other = 2 * fadeTime + half;
    runForever(node, {Delay::create(startsLate ? other : half),
                      EaseOut::create(FadeTo::create(fadeTime, opacity), 2),
                      EaseIn::create(FadeTo::create(fadeTime, 0), 2),
                      Delay::create(startsLate ? half : other)});
}

// The period covers fading in, holding and fading out: 2 gives 0.5, 1 and 0.5 seconds. The waits
// before and after come on top.
void delayFlashForever(Node* node, float period, float before, float after, uint8_t opacity) {
    runForever(node,
               {Delay::create(before), EaseOut::create(FadeTo::create(period / 4, opacity), 2),
                Delay::create(period / 2), EaseIn::create(FadeTo::create(period / 4, 0), 2),
                Delay::create(after)});
}

void fadeAwayRepeatForever(Node* node) {
    // The node swells as it fades. Its scale then returns to 1 in no time, and a second passes
    // before the next round.
    runForever(node, {Parallel::create({FadeOut::create(0.3f), ScaleTo::create(0.3f, 1.8f)}),
                      ScaleTo::create(0, 1), Delay::create(1)});
}

void expansionRepeatForever(Node* node) {
    runForever(node, {ScaleTo::create(0.2f, 1.05f), ScaleTo::create(0.2f, 1),
                      ScaleTo::create(0.2f, 1.05f), ScaleTo::create(0.2f, 1), Delay::create(0.8f)});
}

// Rises slowly and drops back at once. The two steps cancel out, so the node doesn't drift over
// many rounds.
void keepJumping(Node* node) {
    runForever(node,
               {EaseOut::create(MoveBy::create(0.5f, {0, 3}), 2), MoveBy::create(0, {0, -3})});
}

void keepUpDown(Node* node) {
    runForever(node, {MoveBy::create(1, {0, 3}), MoveBy::create(1, {0, -3})});
}

// The way back is the exact opposite of the offset, which brings the node to its place after each
// round.
void keepHighlight(Node* node, const Point& offset) {
    runForever(node, {EaseOut::create(MoveBy::create(0.5f, offset), 2),
                      EaseIn::create(MoveBy::create(0.5f, -offset), 2)});
}

// A negative distance points to the left.
void pointThisWay(Node* node, float distance) {
    runForever(node, {MoveBy::create(0.15f, {distance, 0}), MoveBy::create(0.15f, {-distance, 0}),
                      Delay::create(0.5f)});
}

// Returns to scale 1, so it suits nodes that rest at that scale.
void keepAttention(Node* node, float scale) {
    runForever(node,
               {ScaleTo::create(0.15f, scale), ScaleTo::create(0.15f, 1), Delay::create(0.5f)});
}

void keepBobbing(Node* node) {
    runForever(
        node, {EaseOut::create(MoveBy::create(0.5f, {0, 6}), 0.9f), MoveBy::create(0.3f, {0, -6})});
}

void keepFuwa(Node* node) {
    runForever(node, {ScaleTo::create(0.7f, 1.25f), ScaleTo::create(0.5f, 1)});
}

// Shakes around the place the node has now. As the targets are absolute, moving the node by other
// means is undone at the next step.
void purupuru(Node* node) {
    const Point place = node->getPosition();
    runForever(node, {MoveTo::create(0.02f, place + Point{0, -2}),
                      MoveTo::create(0.02f, place + Point{0, 2})});
}

// Moves the picture left from its full width to a quarter of it: 800 wide, from 800 to 200. Null
// without the picture, and then "then" doesn't run. The caller has to add the sprite to a node.
Sprite* createCrossTransitionSprite(IntervalAction* then) {
    Sprite* sprite = Sprite::create("common_transition.png");
    if (sprite) {
        const Size size = sprite->getContentSize();
        sprite->setPosition({size.width, size.height / 2});
        run(sprite, {MoveTo::create(0.5f, {size.width / 4, size.height / 2}), then});
    }
    return sprite;
}

// Reaches the whole tree, the node included. Nodes stay in the state the actions had brought them
// to.
void recursiveStopAllActions(Node* node) {
    if (node) {
        node->stopAllActions();
        for (Node* child : node->getChildren()) {
            recursiveStopAllActions(child);
        }
    }
}

// Goes three levels down and leaves the node's own actions running. The node must not be null.
void stopChildAllActions(Node* node) {
    for (Node* child : node->getChildren()) {
        child->stopAllActions();
        for (Node* grandchild : child->getChildren()) {
            grandchild->stopAllActions();
            for (Node* last : grandchild->getChildren()) {
                last->stopAllActions();
            }
        }
    }
}

}  // namespace UIAnimation
