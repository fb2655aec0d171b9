/*
 * Shows a member's states on its chip in two ways, each driven by a table. Every row of kBadges
 * has an animation with a number, opened when its turns rise from zero and closed when they return
 * to it; m_badges holds the state at the same index. The rows of kCounters share one corner, where
 * showCounters lets those with turns left alternate. update does both once a tick, while
 * keepShowing adds resisted turns that count as real ones until it is called with 0.
 */
#include "battle/bars/ChipMarks.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Toys.h"
#include "engine/AtlasLabel.h"
#include "ui/animation/UIAnimation.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

using States = CharacterAbnormalState;

struct Digits {
    const char* file;
    engine::Size size;
    char32_t first = '*';
};
constexpr Digits kUsual{"font_number_16.png", {8, 13}};
constexpr Digits kTaps{"font_combo_count_number.png", {7, 7}, '0'};
constexpr Digits kParalysis{"font_number_paralyze.png", {6, 9}};
constexpr Digits kBlow{"font_number_blow.png", {15, 27}};

// The picture of the timing that sets a slot or a skill free.
std::string barrierOf(int timing) {
    // Timing 2 gives picture 1, timing 3 gives picture 2, and any other value gives picture 3.
    return "quest_combo_barrier_" + std::to_string(timing == 2 ? 1 : timing == 3 ? 2 : 3) + ".png";
}

// One row of the badge table. The member pointer is where the turns are read and also the row's
// key: keepShowing searches by it, and special cases compare against it.
struct BadgeKind {
    int States::*turns;
    const char* file;
    engine::Point place;
    int depth;
    engine::Point number;
    Digits digits = kUsual;
    // The animation makes room for the number first; -1 stands for its end.
    int numberFrame = 0;
    // What follows on the chip, and what bursts above it.
    const char* ending = nullptr;
    const char* burst = nullptr;
    engine::Point burstOffset = {};
    const char* secondBurst = nullptr;
    bool blinks = false;
    // While two captains change places.
    bool hidesInExchange = false;
    // Whether it goes dark with the chip.
    bool goesDark = false;
};
// A row's index is also its index in m_badges. The bind has to stay first, because letBindTremble
// takes the front badge.
constexpr BadgeKind kBadges[]{
    {.turns = &States::bindTurns,
     .file = "lite_bind_ui.ssd",
     .place = {77, 34},
     .depth = 32,
     .number = {77, 34},
     .burst = "lite_bindbreak_ui.ssd",
     .burstOffset = {1.5f, 0}},
    {.turns = &States::leaderSkillBindTurns,
     .file = "lite_disable_skill_ui.ssd",
     .place = {79, 32},
     .depth = 32,
     .number = {119, 56},
     .numberFrame = 48,
     .hidesInExchange = true},
    {.turns = &States::silenceTurns,
     .file = "controller_eff_slience.ssd",
     .place = {79, 32},
     .depth = 53,
     .number = {21, 49},
     .numberFrame = 48,
     .blinks = true},
    {.turns = &States::memberSkillBindTurns,
     .file = "lite_disable_skill_ui_crue.ssd",
     .place = {79, 30},
     .depth = 32,
     .number = {108, 53},
     .numberFrame = 48,
     .hidesInExchange = true},
    {.turns = &States::skillBindTurns,
     .file = "special_attack_seal.ssd",
     .place = {78, 34},
     .depth = 32,
     .number = {16, 17}},
    {.turns = &States::chanceSlotKeepTurns,
     .file = "lite_slot_fix.ssd",
     .place = {138, 37},
     .depth = 24,
     .number = {144, 37},
     .goesDark = true},
    {.turns = &States::paralyzeTurns,
     .file = "quest_effect_enemy_ai_paralysis_ui.ssd",
     .place = {70, 33.5f},
     .depth = 29,
     .number = {7, 49.5f},
     .digits = kParalysis,
     .burst = "quest_effect_enemy_ai_paralysis_break.ssd",
     .burstOffset = {-63, 16},
     .secondBurst = "lite_bindcure_ui.ssd"},
    {.turns = &States::blownTurns,
     .file = "quest_effect_enemy_fukitobasi.ssd",
     .place = {64, 31.5f},
     .depth = 40,
     .number = {64, 31.5f},
     .digits = kBlow},
    {.turns = &States::skillTurnFixedTurns,
     .file = "lite_skill_fix.ssd",
     .place = {61, 10},
     .depth = 14,
     .number = {51, 23},
     .digits = kTaps,
     .numberFrame = -1,
     .ending = "lite_skill_fix_release.ssd"},
    {.turns = &States::slotDisabledTurns,
     .file = "quest_effect_enemy_ai_slot_gone.ssd",
     .place = {119, 37},
     .depth = 21,
     .number = {119, 37},
     .numberFrame = -1,
     .ending = "quest_effect_enemy_ai_slot_gone_release.ssd"},
    {.turns = &States::tapTimingLockSlotTurns,
     .file = "lite_slot_fix_02.ssd",
     .place = {123, 37},
     .depth = 25,
     .number = {140.5f, 38},
     .digits = kTaps,
     .numberFrame = -1,
     .ending = "lite_slot_fix_02_release.ssd"},
};

int turnsShown(const Battle& battle, const Actor& actor, const BadgeKind& badge) {
    // A quest that allows no captains' skills binds them for good.
    constexpr int kForGood = 99;
    // Only for members with the captain's mark; the turns in their own state don't matter then.
    if (badge.turns == &States::leaderSkillBindTurns && battle.quest.hasQuestConditionType4 &&
        actor.hasCaptainMark()) {
        return kForGood;
    }
    // Somebody blown away for good has no number to count down, so 0 keeps this badge closed.
    // Negative turns count as 0 as well.
    const bool hasNoTurns = badge.turns == &States::blownTurns && actor.isBlownForGood();
    return hasNoTurns ? 0 : std::max(0, actor.abnormalState.*badge.turns);
}

// One row of the counter table. The function answers how many turns are left, and 0 or less takes
// the row out of the rotation.
struct CounterKind {
    int (*turns)(const Battle& battle, const Actor& actor);
    const char* sign;
    const char* digits;
    engine::Size digit = {10, 13};
    // Whether toys show it; of most counters they don't.
    bool isOfToys = false;
    // Hidden until the character is seen in his new form.
    bool followsForm = false;
    // Also on a dark chip.
    bool staysBright = false;
};
constexpr const char* kRed = "quest_frame_count_red.png";
constexpr const char* kRedDigits = "font_number_transform.png";
const CounterKind kCounters[]{
    {[](const Battle&, const Actor& actor) {
         // Turns that aren't meant to be shown give 0, so the rotation passes over them.
         const CharacterForm& form = actor.uniqueAbnormalState;
         return form.transformTurnsShown ? form.transformTurns : 0;
     },
     kRed, kRedDigits},
    // Whoever has made somebody a toy shows how long that lasts.
    {[](const Battle& battle, const Actor& actor) {
         // The turns are read from the toy, not from the member whose chip this is; without a toy
         // there are none.
         const Actor* const toy = toyOf(battle, actor);
         return toy ? toy->uniqueAbnormalState.toyTurns : 0;
     },
     kRed,
     "font_number_vim-vim.png",
     {11, 13},
     true},
    {.turns = [](const Battle&,
                 const Actor& actor) { return actor.uniqueParameter.stealthCoolingTurns; },
     .sign = kRed,
     .digits = kRedDigits,
     .staysBright = true},
    {[](const Battle&, const Actor& actor) { return actor.uniqueParameter.zemaZemaTurns; },
     "quest_frame_count.png", kUsual.file, kUsual.size, true},
    {.turns = [](const Battle&,
                 const Actor& actor) { return actor.uniqueAbnormalState.combineCoolingTurns; },
     .sign = kRed,
     .digits = kRedDigits,
     .staysBright = true},
    {[](const Battle&, const Actor& actor) {
         return actor.uniqueAbnormalState.changeCharacterTurns;
     },
     kRed, kRedDigits},
    {[](const Battle&, const Actor& actor) {
         return actor.hasCaptainMark() ? actor.status.turnsUntilHungry : 0;
     },
     "quest_frame_count_pink.png", "font_number_18_pink.png"},
    {.turns = [](const Battle&, const Actor& actor) { return actor.uniqueParameter.stealthTurns; },
     .sign = "quest_frame_count_yellow.png",
     .digits = "font_number_18_yellow.png",
     .staysBright = true},
    {.turns = [](const Battle&,
                 const Actor& actor) { return actor.uniqueAbnormalState.skillTransformTurns; },
     .sign = kRed,
     .digits = kRedDigits,
     .followsForm = true},
};
constexpr int kTicksPerCounter = 91;

}  // namespace

// The counters are made in the order of kCounters, so one index serves both. All lie on the same
// spot, so no more than one may be visible at a time.
ChipMarks::ChipMarks(engine::Node& chip) : m_chip(chip), m_badges(std::size(kBadges)) {
    constexpr engine::Point kCorner{79, 15};
    constexpr int kDepth = 52;
    for (const CounterKind& kind : kCounters) {
        m_counters.emplace_back(
            chip, ChipCounter::Look{kCorner, kDepth, kind.sign, kind.digits, kind.digit});
    }
}

void ChipMarks::update(BattleRun& run, const Actor& actor, bool isTakingForm) {
    for (size_t kind = 0; kind < m_badges.size(); ++kind) {
        showBadge(run, actor, kind);
    }
    showCounters(run, actor, isTakingForm);
}

// Call it with the resisted turns, and again with 0 once they have been seen. States without a
// badge answer 0, so nobody waits for them.
int ChipMarks::keepShowing(const Actor& actor, int States::*turns, int resisted) {
    const auto* const found = std::ranges::find(kBadges, turns, &BadgeKind::turns);
    if (found == std::end(kBadges)) {
        return 0;
    }
    const auto kind = static_cast<size_t>(found - kBadges);
    Badge& badge = m_badges[kind];
    // Has to be worked out before badge.resisted is overwritten. It is true only when resisted
    // turns are being taken off, and lasts until the next update.
    badge.isResisted = badge.resisted > 0 && resisted == 0;
    badge.resisted = resisted;
    // Opened here instead of in the next update, because the answer below needs the player. With 0
    // real turns and 3 resisted ones the badge opens with a 3.
    if (resisted > 0 && badge.shown == 0) {
        badge.shown = std::max(0, actor.abnormalState.*turns) + resisted;
        openBadge(actor, kind, badge.shown);
    }
    // With 60 frames the end is 59. A number due at frame 48 answers 38 while the player stands at
    // frame 10; one due at the end would answer 49.
    const int end = badge.player ? badge.player->getTotalFrame() - 1 : 0;
    const int numberFrame = badge.numberFrame < 0 ? end : std::min(badge.numberFrame, end);
    return badge.player ? std::max(0, numberFrame - badge.player->getCurrentFrame()) : 0;
}

void ChipMarks::letBindTremble(bool trembles) {
    Badge& bind = m_badges.front();
    static_assert(kBadges[0].turns == &States::bindTurns);
    // The wish is stored even when no bind is shown; the player is touched only when the wish
    // changes.
    if (std::exchange(m_doesTremble, trembles) == trembles || !bind.player) {
        return;
    }
    constexpr int kStanding = 44;
    bind.player->setAnimation(trembles ? "lite_bind_ui_vibrate.ssd" : kBadges[0].file, 1);
    bind.player->stop();
    // Going back to the usual animation jumps to frame 44, or to the last one if it is shorter, so
    // the bind doesn't appear all over again.
    bind.player->specifyFrame(trembles ? 0 : std::min(kStanding, bind.player->getTotalFrame() - 1));
}

void ChipMarks::setColor(const engine::Color3& color) {
    // Kept for badges that open later, which openBadge paints with it.
    m_color = color;
    for (size_t kind = 0; kind < m_counters.size(); ++kind) {
        m_counters[kind].setColor(kCounters[kind].staysBright ? engine::kWhite : color);
    }
    for (size_t kind = 0; kind < m_badges.size(); ++kind) {
        paintBadge(kind);
    }
}

void ChipMarks::paintBadge(size_t kind) {
    const Badge& badge = m_badges[kind];
    if (kBadges[kind].goesDark && badge.player) {
        badge.player->setColor(m_color);
    }
    if (kBadges[kind].goesDark && badge.number) {
        badge.number->setColor(m_color);
    }
}

void ChipMarks::showBadge(BattleRun& run, const Actor& actor, size_t kind) {
    Badge& badge = m_badges[kind];
    const BadgeKind& look = kBadges[kind];
    // Resisted turns count like real ones, so a badge whose real turns are 0 stays open until they
    // are taken off.
    const int turns = turnsShown(*run.battle, actor, look) + badge.resisted;
    if (turns > 0 && badge.shown == 0) {
        openBadge(actor, kind, turns);
    } else if (turns == 0 && badge.shown > 0) {
        closeBadge(run, kind);
    }
    // The badge is only made invisible in an exchange; its player still moves on below.
    const bool isHidden = look.hidesInExchange && run.waits->any({Wait::Exchange});
    if (badge.number) {
        if (turns != badge.shown) {
            badge.number->setString(std::to_string(turns));
        }
        // The number waits for its frame or the end of the animation. Without a player there is
        // nothing to wait for, and a negative frame leaves only the end.
        badge.number->setVisible(
            !isHidden &&
            (!badge.player || badge.player->isEndOfAnimation() ||
             (badge.numberFrame >= 0 && badge.player->getCurrentFrame() >= badge.numberFrame)));
    }
    badge.shown = turns;
    // Cleared only now, since closeBadge above has to read it.
    badge.isResisted = false;
    if (badge.player) {
        badge.player->setVisible(!isHidden);
        badge.player->next();
    }
    if (badge.ending) {
        badge.ending->next();
        if (badge.ending->isEndOfAnimation()) {
            removePart(badge.ending);
        }
    }
}

void ChipMarks::openBadge(const Actor& actor, size_t kind, int turns) {
    const BadgeKind& look = kBadges[kind];
    Badge& badge = m_badges[kind];
    // The state may come back while its last ending still plays; that one goes so the two don't
    // overlap.
    removePart(badge.ending);
    RZSSTextureChangeData changes;
    if (look.turns == &States::tapTimingLockSlotTurns) {
        // Only the last digit picks the picture: 12 % 10 is 2, which gives barrier 1.
        changes = {{"quest_effect_lite_slot_fix_02_dummy.png",
                    barrierOf(actor.abnormalState.tapTimingLockSlotTeamValue % 10)}};
    } else if (look.turns == &States::skillTurnFixedTurns) {
        changes = {{"lite_skill_fix_combo_dummy.png",
                    barrierOf(actor.abnormalState.skillTurnFixedTiming)}};
    }
    badge.player = addAnimation(m_chip, look.file, 1, look.place, look.depth, changes);
    // A frame tagged in the animation goes before the one in the table. Without a player or a tag
    // the table's value stays.
    const int marked = badge.player ? badge.player->getFrameNoOfTag("with_turn") : -1;
    badge.numberFrame = marked >= 0 ? marked : look.numberFrame;
    badge.number =
        engine::AtlasLabel::create(std::to_string(turns), look.digits.file, look.digits.size.width,
                                   look.digits.size.height, look.digits.first);
    if (badge.number) {
        badge.number->setAnchorPoint({0.5f, 0.5f});
        badge.number->setPosition(look.number);
        badge.number->setVisible(false);
        m_chip.addChild(badge.number, look.depth + 1);
    }
    // After both parts exist, as a badge opened on a dark chip has to take the current colour at
    // once.
    paintBadge(kind);
    if (look.blinks) {
        // Both get the same flash, so that the number blinks together with its badge.
        for (engine::Node* node :
             {static_cast<engine::Node*>(badge.player), static_cast<engine::Node*>(badge.number)}) {
            if (node) {
                UIAnimation::delayFlashForever(node, 2, 0, 0.2f, 255);
            }
        }
    }
}

void ChipMarks::closeBadge(BattleRun& run, size_t kind) {
    const BadgeKind& look = kBadges[kind];
    Badge& badge = m_badges[kind];
    removePart(badge.player);
    if (badge.number) {
        badge.number->removeFromParent();
        badge.number = nullptr;
    }
    // Turns that were resisted leave without the ending, but the bursts below come in either case.
    if (look.ending && !badge.isResisted) {
        badge.ending = addAnimation(m_chip, look.ending, 1, look.place, look.depth);
    }
    for (const char* const burst : {look.burst, look.secondBurst}) {
        if (burst) {
            // Bursts aren't children of the chip, so its position is added to their offset.
            run.elements->add<Effect>(burst, m_chip.getPosition() + look.burstOffset,
                                      ScreenDepth::ChipEffect);
        }
    }
}

void ChipMarks::showCounters(const BattleRun& run, const Actor& actor, bool isTakingForm) {
    const bool isToy = actor.uniqueAbnormalState.toyTurns > 0;
    // Gives 0 for a row that mustn't be seen now, so hidden and run-out counters are skipped
    // alike. A toy keeps only the rows marked for toys.
    const auto turnsOf = [&](size_t kind) {
        const CounterKind& counter = kCounters[kind];
        const bool isHidden = (isToy && !counter.isOfToys) || (isTakingForm && counter.followsForm);
        return isHidden ? 0 : std::max(0, counter.turns(*run.battle, actor));
    };
    // Moves on at every 91st update. A counter that runs out sooner is replaced at once by the
    // loop below, without starting the ticks again.
    if (++m_counterTicks >= kTicksPerCounter) {
        m_counterTicks = 0;
        ++m_counter;
    }
    // Looks for the next row with turns. If only rows 0 and 3 have some, the step from 0 to 1 goes
    // on to 3. The limit on tries ends the search when all are 0, and a lone counter is found
    // again in the same tick, so it doesn't flicker.
    for (size_t tried = 0; tried < m_counters.size() && turnsOf(m_counter % m_counters.size()) == 0;
         ++tried) {
        ++m_counter;
    }
    m_counter %= m_counters.size();
    // Every other counter gets 0 and hides, which keeps the shared corner free for the chosen one.
    for (size_t kind = 0; kind < m_counters.size(); ++kind) {
        m_counters[kind].show(kind == m_counter ? turnsOf(kind) : 0);
    }
}

}  // namespace Quest
