/*
 * Fades a coloured layer by running tagged actions on it. Each fade goes through run, which also
 * shows the layer, and isStop looks for the tag to tell whether one is still under way.
 */
#include "ui/widgets/FadeLayer.h"

#include "engine/Actions.h"

using namespace engine;

namespace {

constexpr int kFadeTag = 0;

Call* callIfSet(std::function<void()> function) {
    return Call::create([function = std::move(function)] {
        // Callers may leave the function out; calling an empty one would throw.
        if (function) {
            function();
        }
    });
}

}  // namespace

FadeLayer* FadeLayer::create(const Color4& color) {
    return makeBy<FadeLayer>([&](FadeLayer* layer) { return layer->initWithColor(color); });
}

void FadeLayer::run(IntervalAction* fade) {
    // Without the tag isStop() would report a running fade as over and hide the layer.
    fade->setTag(kFadeTag);
    runAction(fade);
    setVisible(true);
}

void FadeLayer::fadeTo(uint8_t opacity, std::function<void()> then) {
    run(Sequence::create({FadeTo::create(m_fadeTime, opacity), callIfSet(std::move(then))}));
}

void FadeLayer::fadeThereAndBack(uint8_t there, uint8_t back, std::function<void()> between) {
    run(Sequence::create({FadeTo::create(m_fadeTime, there), callIfSet(std::move(between)),
                          FadeTo::create(m_fadeTime, back)}));
}

bool FadeLayer::isStop() {
    if (getActionByTag(kFadeTag)) {
        return false;
    }
    // Asking has an effect: the layer stays hidden until the next run().
    setVisible(false);
    return true;
}
