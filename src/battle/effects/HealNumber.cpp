/*
 * Writes a healed amount as a green number that grows, fades and then goes. Engine actions started
 * in the constructor do all the movement, while tick() just counts until the element may end.
 */
#include "battle/effects/HealNumber.h"

#include <cstdlib>

#include "battle/run/BattleRun.h"
#include "engine/Actions.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"

namespace Quest {
namespace {

constexpr engine::Point kOffset{0, -14};
// 1.2 seconds in ticks, a little more than the 0.2 + 0.4 + 0.4 seconds of the actions, so the fade
// is finished first.
constexpr int kNumberTicks = BattleRun::TICKS_PER_SECOND * 6 / 5;

}  // namespace

HealNumber::HealNumber(BattleRun& run, int64_t amount, const engine::Point& place)
    : BaseScreenElement(run) {
    // The plus sign is written here, so a negative amount must lose its own.
    RZLabelAtlas* number = RZLabelAtlas::create("+" + std::to_string(std::abs(amount)),
                                                RZLabelAtlas::FONT_TYPE_NUMBER_16);
    number->setAnchorPoint({0.5f, 0.5f});
    number->setPosition(place + kOffset);
    number->setColor(RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_GREEN));
    number->runAction(
        engine::Sequence::create({engine::Delay::create(0.2f), engine::ScaleTo::create(0.4f, 2.2f),
                                  engine::Parallel::create({engine::ScaleTo::create(0.4f, 2),
                                                            engine::FadeTo::create(0.4f, 0)})}));
    BaseScreenElement::place(number, FieldDepth::DamageNumber);
}

void HealNumber::tick() {
    if (++m_ticks > kNumberTicks) {
        end();
    }
}

}  // namespace Quest
