/*
 * Shows what an enemy leaves as up to two separate effects, an item and a heap of coins. Each lies
 * in the field first and, when it ends, makes way for a Flyer to the centre of the menu. Events
 * can cut the lying short: a cleared wave sets items a deadline, the scroll of the background
 * sends coins off. Items hold Wait::Drop both while they lie and while they fly, coins hold
 * nothing.
 */
#include "battle/effects/Drops.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "battle/actors/Actor.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Flyer.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

constexpr int kItemDelay = 23;
constexpr int kCoinDelay = 11;
// Comes off either delay: an item starts after 13 instead of 23, coins after 1 instead of 11, so
// neither turns negative.
constexpr int kSoonerWhenFled = 10;
// From the field to the menu.
constexpr int kFlightTicks = 14;

// Lies where it fell until its animation is over. The way to the next wave waits for items, some
// time; coins fly off as it begins.
class Lying : public Effect, public Hears<WaveClear>, public Hears<SetBGScroll> {
public:
    Lying(BattleRun& run, const std::string& file, const engine::Point& place, bool hasFled,
          bool isItem)
        : Effect(run, file, place, characterDepth(place.y)), m_hasFled(hasFled) {
        // An item hears only WaveClear and coins only SetBGScroll, so each of the two deadlines
        // below belongs to one kind.
        if (isItem) {
            hold(Wait::Drop);
            run.events->addListener<WaveClear>(this);
        } else {
            run.events->addListener<SetBGScroll>(this);
        }
    }

    void tick() override {
        // Takes off one or nothing. The -1 of something without a deadline stays as it is, and
        // time in which it is hidden doesn't count.
        m_ticksLeft -= m_ticksLeft > 0 && isVisible();
        Effect::tick();
    }
    void hear(const WaveClear&) override {
        constexpr int kTicks = 67;
        constexpr int kLongerWhenFled = 100;
        m_ticksLeft = kTicks + (m_hasFled ? kLongerWhenFled : 0);
    }
    void hear(const SetBGScroll&) override { m_ticksLeft = 0; }

protected:
    bool isOver() const override { return m_ticksLeft == 0 || Effect::isOver(); }

private:
    bool m_hasFled;
    int m_ticksLeft = -1;
};

void drop(BattleRun& run, const std::string& lying, const std::string& taken,
          const std::string& sound, const engine::Point& place, int delay, bool hasFled,
          bool isItem) {
    auto* dropped = run.elements->add<Lying>("item_drop_" + lying + ".ssd", place, hasFled, isItem);
    dropped->setDelay(delay - (hasFled ? kSoonerWhenFled : 0));
    if (!sound.empty()) {
        dropped->atFrame(0, [sound] { playBattleSE(sound); });
    }
    // Runs later than this call, so the name and the place are copied, while run is kept by
    // reference and has to outlive the effect. The place is turned into a point of the screen only
    // now, because the field may have moved since the drop.
    dropped->onEnd([&run, taken, place, isItem] {
        const Flyer::Way way{.from = onScreen(run, place),
                             .to = rzlayout::quest_ui::QUEST_MENU.getCenterPoint(),
                             .ticks = kFlightTicks};
        auto* const flying = run.elements->add<Flyer>("item_get_" + taken + ".ssd", way);
        if (isItem) {
            flying->hold(Wait::Drop);
        }
    });
}

std::string wordFor(const CharacterDrop& drop) {
    constexpr int kRarest = 4;
    switch (drop.kind) {
    case DropKind::Wanted:
        // Rarities 0 to 3 keep their number; whatever lies outside, negative ones too, takes 4.
        return "wanted_" +
               std::to_string(drop.rarity >= 0 && drop.rarity < kRarest ? drop.rarity : kRarest);
    case DropKind::WoodenChest: return "treasure_wood";
    case DropKind::Money: return "crell";
    case DropKind::GoldenChest: return "treasure_gold";
    case DropKind::RainbowChest: return "treasure_rainbow";
    case DropKind::SilverChest: return "treasure_silver";
    case DropKind::SecondRainbowChest: return "treasure_rainbow_02";
    default: return {};
    }
}

// One more than the steps reached, and a step itself counts as reached. 60 coins lie as heap 1 of
// {100, 200, 300} but fly as heap 2 of {50, 100, 500}.
int heapOf(int coins, std::initializer_list<int> steps) {
    return 1 + static_cast<int>(
                   std::ranges::count_if(steps, [coins](int step) { return coins >= step; }));
}

}  // namespace

void showDrops(BattleRun& run, const Actor& enemy, const engine::Point& place, bool hasFled) {
    if (const std::string word = wordFor(enemy.drop); !word.empty()) {
        const char* const sound =
            enemy.drop.kind == DropKind::Wanted  ? "se_quest_item_drop_wanted.ogg"
            : enemy.drop.kind == DropKind::Money ? ""
                                                 : "se_quest_item_drop_treasure.ogg";
        drop(run, word, word, sound, place, kItemDelay, hasFled, true);
    }
    if (enemy.money > 0) {
        // Coins have a sound only where no item drops with them.
        drop(run, "coin_" + std::to_string(heapOf(enemy.money, {100, 200, 300})),
             "coin_" + std::to_string(heapOf(enemy.money, {50, 100, 500})),
             enemy.drop.kind == DropKind::None ? "se_quest_drop_coin.ogg" : "", place, kCoinDelay,
             hasFled, false);
    }
}

}  // namespace Quest
