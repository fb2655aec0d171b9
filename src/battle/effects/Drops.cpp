#include "battle/effects/Drops.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "battle/actors/Actor.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

constexpr int kItemDelay = 23;
constexpr int kCoinDelay = 11;
// From the field to the menu.
constexpr int kFlightTicks = 14;

// Flies to the menu's button, ever faster.
class Taken : public Effect {
public:
    Taken(BattleRun& run, const std::string& file, const engine::Point& from)
        : Effect(run, file, from, FieldDepth::Drop), m_from(from) {
        hold(Wait::Drop);
    }

    void tick() override {
        const float share = std::min(1.0f, static_cast<float>(++m_ticks) / kFlightTicks);
        if (player()) {
            const engine::Point menu = rzlayout::quest_ui::QUEST_MENU.getCenterPoint();
            player()->setPosition(m_from + (menu - m_from) * std::exp2(10 * (share - 1)));
        }
        Effect::tick();
        if (share >= 1) {
            end();
        }
    }

private:
    engine::Point m_from;
    int m_ticks = 0;
};

// Lies where it fell until its animation is over.
class Dropped : public BaseScreenElement {
public:
    Dropped(BattleRun& run, std::string name, std::string taken, std::string sound,
            const engine::Point& place, int delay)
        : BaseScreenElement(run),
          m_name(std::move(name)),
          m_taken(std::move(taken)),
          m_sound(std::move(sound)),
          m_place(place),
          m_delay(delay),
          m_wait(run.waits->hold(Wait::Drop)) {}

    void tick() override {
        if (--m_delay > 0) {
            return;
        }
        auto* lying = m_run.elements->add<Effect>(m_name, m_place, characterDepth(m_place.y));
        lying->hold(Wait::Drop);
        lying->onEnd([&run = m_run, taken = m_taken, place = m_place] {
            run.elements->add<Taken>(taken, place);
        });
        if (!m_sound.empty()) {
            playBattleSE(m_sound);
        }
        end();
    }

private:
    std::string m_name;
    std::string m_taken;
    std::string m_sound;
    engine::Point m_place;
    int m_delay;
    Waits::Hold m_wait;
};

void drop(BattleRun& run, const std::string& lying, const std::string& taken,
          const std::string& sound, const engine::Point& place, int delay) {
    run.elements->add<Dropped>("item_drop_" + lying + ".ssd", "item_get_" + taken + ".ssd", sound,
                               place, delay);
}

std::string wordFor(const CharacterDrop& drop) {
    constexpr int kRarest = 4;
    switch (drop.kind) {
    case 1:
        return "wanted_" + std::to_string(drop.rarity >= 0 && drop.rarity < kRarest ? drop.rarity
                                                                                     : kRarest);
    case 2: return "treasure_wood";
    case 3: return "crell";
    case 4: return "treasure_gold";
    case 5: return "treasure_rainbow";
    case 6: return "treasure_silver";
    case 7: return "treasure_rainbow_02";
    default: return {};
    }
}

int heapOf(int coins, std::initializer_list<int> steps) {
    return 1 + static_cast<int>(
                   std::ranges::count_if(steps, [coins](int step) { return coins >= step; }));
}

}  // namespace

void showDrops(BattleRun& run, const Actor& enemy, const engine::Point& place) {
    if (const std::string word = wordFor(enemy.drop); !word.empty()) {
        const char* const sound = enemy.drop.kind == 1   ? "se_quest_item_drop_wanted.ogg"
                                  : enemy.drop.kind == 3 ? ""
                                                         : "se_quest_item_drop_treasure.ogg";
        drop(run, word, word, sound, place, kItemDelay);
    }
    if (enemy.money > 0) {
        drop(run, "coin_" + std::to_string(heapOf(enemy.money, {100, 200, 300})),
             "coin_" + std::to_string(heapOf(enemy.money, {50, 100, 500})),
             enemy.drop.kind == 0 ? "se_quest_drop_coin.ogg" : "", place, kCoinDelay);
    }
}

}  // namespace Quest
