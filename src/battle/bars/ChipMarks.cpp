#include "battle/bars/ChipMarks.h"

#include <string>

#include "battle/actors/Actor.h"
#include "battle/elements/Parts.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelAtlas.h"

namespace Quest {
namespace {

constexpr int kNumbers = 13;

struct BadgeKind {
    int CharacterAbnormalState::*turns;
    const char* file;
    engine::Point place;
    int depth;
    engine::Point number;
    // The animation makes room for the number first.
    int numberFrame = 0;
};
using States = CharacterAbnormalState;
const BadgeKind kBadges[]{
    {&States::bindTurns, "lite_bind_ui.ssd", {77, 34}, 32, {77, 34}},
    {&States::leaderSkillBindTurns, "lite_disable_skill_ui.ssd", {79, 32}, 32, {119, 56}, 48},
    {&States::silenceTurns, "controller_eff_slience.ssd", {79, 32}, 53, {21, 49}, 48},
    {&States::memberSkillBindTurns, "lite_disable_skill_ui_crue.ssd", {79, 30}, 32, {108, 53}, 48},
    {&States::skillBindTurns, "special_attack_seal.ssd", {78, 34}, 32, {16, 17}},
    {&States::chanceSlotKeepTurns, "lite_slot_fix.ssd", {138, 37}, 24, {144, 37}},
    {&States::paralyzeTurns, "quest_effect_enemy_ai_paralysis_ui.ssd", {70, 33}, 29, {7, 49}},
    {&States::blownTurns, "quest_effect_enemy_fukitobasi.ssd", {64, 31}, 40, {64, 31}},
    {&States::skillTurnFixedTurns, "lite_skill_fix.ssd", {61, 10}, 14, {61, 10}},
    {&States::slotDisabledTurns, "quest_effect_enemy_ai_slot_gone.ssd", {119, 37}, 25, {119, 37}},
    {&States::tapTimingLockSlotTurns, "lite_slot_fix_02.ssd", {123, 37}, 24, {123, 37}},
};

struct CounterKind {
    int (*turns)(const Actor& actor);
    const char* frame;
};
const CounterKind kCounters[]{
    {[](const Actor& actor) { return actor.uniqueAbnormalState.transformTurns; },
     "quest_frame_count_red.png"},
    {[](const Actor& actor) { return actor.uniqueParameter.stealthCoolingTurns; },
     "quest_frame_count_red.png"},
    {[](const Actor& actor) { return actor.uniqueParameter.zemaZemaTurns; },
     "quest_frame_count.png"},
    {[](const Actor& actor) { return actor.uniqueAbnormalState.changeCharacterTurns; },
     "quest_frame_count_red.png"},
    {[](const Actor& actor) { return actor.hasCaptainMark() ? actor.status.turnsUntilHungry : 0; },
     "quest_frame_count_pink.png"},
    {[](const Actor& actor) { return actor.uniqueParameter.stealthTurns; },
     "quest_frame_count_yellow.png"},
};
constexpr int kTicksPerCounter = 91;

}  // namespace

ChipMarks::ChipMarks(engine::Node& chip) : m_chip(chip), m_badges(std::size(kBadges)) {}

void ChipMarks::update(const Actor& actor) {
    showBadges(actor);
    showCounter(actor);
}

void ChipMarks::showBadges(const Actor& actor) {
    for (size_t i = 0; i < m_badges.size(); ++i) {
        Badge& badge = m_badges[i];
        const int turns = std::max(0, actor.abnormalState.*kBadges[i].turns);
        if (turns > 0 && badge.shown == 0) {
            openBadge(i);
        } else if (turns == 0 && badge.shown > 0) {
            closeBadge(badge);
        }
        if (badge.number && turns != badge.shown) {
            badge.number->setString(std::to_string(turns));
        }
        badge.shown = turns;
        if (badge.player) {
            badge.player->next();
        }
        if (badge.number) {
            badge.number->setVisible(!badge.player ||
                                     badge.player->getCurrentFrame() >= kBadges[i].numberFrame);
        }
    }
}

void ChipMarks::openBadge(size_t kind) {
    const BadgeKind& look = kBadges[kind];
    Badge& badge = m_badges[kind];
    badge.player = addAnimation(m_chip, look.file, 1, look.place, look.depth);
    badge.number = addNumber(m_chip, kNumbers, look.number, look.depth + 1);
}

void ChipMarks::closeBadge(Badge& badge) {
    removePart(badge.player);
    removePart(badge.number);
    badge.shown = 0;
}

void ChipMarks::showCounter(const Actor& actor) {
    constexpr engine::Point kCorner{79, 15};
    constexpr int kDepth = 52;
    constexpr size_t kCount = std::size(kCounters);
    const auto turnsOf = [&actor](size_t kind) {
        return std::max(0, kCounters[kind].turns(actor));
    };
    if (++m_counterTicks >= kTicksPerCounter) {
        m_counterTicks = 0;
        ++m_counter;
    }
    for (size_t tried = 0; tried < kCount && turnsOf(m_counter % kCount) == 0; ++tried) {
        ++m_counter;
    }
    m_counter %= kCount;
    const std::pair shown{m_counter, turnsOf(m_counter)};
    if (shown == m_shownCounter) {
        return;
    }
    m_shownCounter = shown;
    removePart(m_frame);
    removePart(m_number);
    m_frame = shown.second > 0 ? engine::Sprite::create(kCounters[m_counter].frame) : nullptr;
    m_number = shown.second > 0 ? addNumber(m_chip, kNumbers, kCorner, kDepth) : nullptr;
    if (m_frame) {
        m_frame->setAnchorPoint({1, 0});
        m_frame->setPosition(kCorner);
        m_chip.addChild(m_frame, kDepth);
    }
    if (m_number) {
        m_number->setAnchorPoint({0, 0});
        m_number->setString(std::to_string(shown.second));
    }
}

}  // namespace Quest
