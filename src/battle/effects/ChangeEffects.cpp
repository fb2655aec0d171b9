/*
 * Puts on screen what goes with a character's change of form, its replacement by another one and
 * the exchange of two captains. The free functions read the battle state and add effects, and some
 * return how many frames these last. Runner carries on a motion's player that was taken from its
 * character. ExchangeCursor follows an exchange tick by tick and ends itself once exchangeState is
 * negative or its captain no longer stands.
 */
#include "battle/effects/ChangeEffects.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <string>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/data/FirstOfType.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/FirstForms.h"
#include "battle/rules/Forms.h"
#include "battle/run/BattleRun.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

// From the start of an exchange until the character stands at its new place.
constexpr int kTicksUntilThere = 16;

// Tries the sources in order of precedence: Gear or Renko in the leader skill, hunger, then a
// transformation by exceed. An empty result makes showNewForm choose one of the general files.
std::string formFileOf(const Actor& actor) {
    const int form = actor.uniqueAbnormalState.transformLevel;
    for (const SkillEffect& effect : actor.leaderSkill.effects) {
        // The level is shifted by 3 and capped at 4: -1 gives gear2, 0 gives gear3, 1 and 2 give
        // gear4. Outside this range the search goes on with the other sources.
        if (effect.is(CaptainEffect::Gear) && form >= -1 && form < 3) {
            return "gear" + std::to_string(std::min(form + 3, 4)) + "_transform_effect_anim.ssd";
        }
        if (effect.is(CaptainEffect::Renko)) {
            return "lite_renko_transform.ssd";
        }
    }
    if (actor.isHungry()) {
        return "quest_effect_vastmere_hungry_mode_anim.ssd";
    }
    // Levels count from 0 and files from 1, so level 0 takes the file that ends in _1.
    if (firstOfType(actor.leaderSkill.effects, CaptainEffect::TransformByExceed) && form >= 0) {
        return "exceed_transform_effect_" + actor.skillFileKey() + "_" + std::to_string(form + 1) +
               ".ssd";
    }
    return {};
}

// Moves a player it has taken over in a straight line, starting where the actor stands at
// construction. It keeps no reference to the actor, so what happens to that one later doesn't
// touch the run.
class Runner : public BaseScreenElement {
public:
    Runner(BattleRun& run, const Actor& actor, engine::Ref<RZSSPlayer> player, const LastRun& way)
        : BaseScreenElement(run), m_from(standOf(actor)), m_way(way), m_player(std::move(player)) {
        m_player->setVisible(true);
        m_player->setLoop(0);
        m_player->setScale(actor.transform.currentScale);
        place(m_player, characterDepth(m_from.y));
        m_player->setPosition(m_from);
    }

    void tick() override {
        // Reaches 1 after way.ticks ticks and stays there. With 30 ticks, tick 15 gives half the
        // way and, if the run fades, an opacity of 127.
        const float share =
            std::min(1.0f, static_cast<float>(++m_ticks) / static_cast<float>(m_way.ticks));
        m_player->setPosition(m_from + (m_way.to - m_from) * share);
        if (m_way.fades) {
            m_player->setOpacity(static_cast<uint8_t>(255 * (1 - share)));
        }
        m_player->next();
        // Ticks spent at the goal. With ticksThere 0 the element ends on arrival, which also keeps
        // the division below from meeting a zero; with 10, the fifth tick there has an opacity of
        // 128.
        const int there = m_ticks - m_way.ticks;
        if (there >= m_way.ticksThere) {
            end();
        } else if (there > 0) {
            m_player->setOpacity(static_cast<uint8_t>(255 - 255 * there / m_way.ticksThere));
        }
    }

private:
    engine::Point m_from;
    LastRun m_way;
    engine::Ref<RZSSPlayer> m_player;
    int m_ticks = 0;
};

}  // namespace

// The turn counters are checked besides isTransformed, so a character that is a toy or changed for
// some turns isn't itself either.
bool isItself(const Actor& actor) {
    const CharacterForm& form = actor.uniqueAbnormalState;
    return !isTransformed(actor) && form.changeCharacterTurns <= 0 && form.toyTurns <= 0;
}

void showNewForm(BattleRun& run, const Actor& actor, orders::ChangeSign sign) {
    if (sign == orders::ChangeSign::None) {
        return;
    }
    const bool isOfToy = sign == orders::ChangeSign::OfToy;
    // A toy's sign gets no file of its own, and as the later choices ask for !isOfToy too, it ends
    // at lite_transform_release.ssd.
    const std::string own = isOfToy ? ""
                            : run.battle->fieldOf(actor).fortressActor() == &actor
                                ? "special_attack_hollowmast_transform_effect_anim.ssd"
                                : formFileOf(actor);
    const bool endsFirstForm = !isOfToy && firstFormOf(*run.battle, actor).has_value();
    // A composed name need not have a file, hence the check. Without one, a character that is
    // still in another form gets the general light, and one that is itself again gets a release,
    // which depends on whether it has a first form.
    run.elements->add<Effect>(!own.empty() && UtilityForFile::isExistFile(own) ? own
                              : !isOfToy && !isItself(actor) ? "lite_transform.ssd"
                              : endsFirstForm                ? "quest_start_transform_release.ssd"
                                                             : "lite_transform_release.ssd",
                              standOf(actor), FieldDepth::Hit);
}

void letRunOn(BattleRun& run, CharacterScElm& character, const LastRun& way) {
    if (run.battle->fieldOf(character.actor()).isCombined()) {
        return;
    }
    // The reference moves on to the Runner, which keeps the player alive from here on. If there is
    // no player for Go, nothing runs.
    if (engine::Ref<RZSSPlayer> player = character.motions().release(Motion::Go)) {
        run.elements->add<Runner>(character.actor(), std::move(player), way);
    }
}

void showReplacing(BattleRun& run, const Actor& actor) {
    run.elements->add<Effect>("quest_multiplecharacters_change_start_anim.ssd", standOf(actor),
                              characterDepth(actor.transform.currentY));
    if (StatusChip* const chip = StatusChip::at(run, actor.slotIndex)) {
        chip->exchangeFace();
    }
}

// Both clouds start together, so the longer one decides: 40 frames here and 55 in front give 55.
// The first falls back to a common file; the one in front is left out if the character has none.
int showDust(BattleRun& run, CharacterScElm& character) {
    const Actor& actor = character.actor();
    const std::string own = character.motions().fileOf("switch_effect");
    const int frames = run.elements
                           ->add<Effect>(UtilityForFile::isExistFile(own)
                                             ? own
                                             : "quest_multiplecharacters_change_sandcloud_anim.ssd",
                                         standOf(actor), characterDepth(actor.transform.currentY))
                           ->frames();
    const std::string inFront = character.motions().fileOf("switch_effect_front");
    const int front =
        UtilityForFile::isExistFile(inFront)
            ? run.elements->add<Effect>(inFront, standOf(actor), FieldDepth::TurnEndDamage + 2)
                  ->frames()
            : 0;
    return std::max(frames, front);
}

// Returns the length of the longest mark, or 0 if the change skill keeps no slots or no ally's
// slot is marked.
int showKeptSlots(BattleRun& run, const Actor& changed) {
    if (!firstOfType(changed.changeSkill.effects, EffectType::StockSlots)) {
        return 0;
    }
    const std::vector<int>& stock = changed.skill.slotStock;
    // A stock that is empty or holds nothing but negative entries counts as none. Then any slot
    // but a blank one is kept, and the marks are the ones without "_reverse".
    const bool hasStock = std::ranges::any_of(stock, [](int slot) { return slot >= 0; });
    int frames = 0;
    run.battle->field.allies.each([&](const Actor& ally) {
        const CharacterAbnormalState& own = ally.abnormalState;
        const Slot slot = ally.status.chanceSlot;
        const auto place = static_cast<size_t>(ally.slotIndex);
        // The tests run in this order so that the stock is read within its bounds; a negative
        // slotIndex has become a huge size_t and fails the first one. With a stock, a slot from
        // Palsy to Rainbow or a locked one isn't marked.
        const bool isKept = !hasStock ? slot != Slot::Blank
                                      : place < stock.size() && stock[place] >= 0 &&
                                            (slot < Slot::Palsy || slot > Slot::Rainbow) &&
                                            own.tapTimingLockSlotTurns <= 0;
        if (ally.isBlownAway() || own.slotDisabledTurns > 0 || !isKept) {
            return;
        }
        constexpr engine::Point kMiddle{160, 240};
        // Three rows to a column: column 1, row 1 gives 0, and column 2, row 3 gives 5.
        const int cell = 3 * ally.transform.column + ally.transform.row - 4;
        const auto* const mark = run.elements->add<Effect>(
            "quest_effect_advantageous_effect_keep_chara_" + std::to_string(cell) +
                (hasStock ? "_reverse.ssd" : ".ssd"),
            kMiddle, ScreenDepth::CutIn);
        frames = std::max(frames, mark->frames());
    });
    return frames;
}

void showReplacedBack(BattleRun& run, CharacterScElm& character) {
    const engine::Point place = standOf(character.actor());
    run.elements->add<Effect>("quest_multiplecharacters_skill_change_release_anim.ssd", place,
                              FieldDepth::Hit);
    letRunOn(run, character, {.to = place - engine::Point{200, 0}, .ticks = 30});
}

void showExchange(BattleRun& run, const Actor& actor, const Actor& other) {
    const std::string line = "quest_effect_enemy_ai_line_";
    run.elements->add<Effect>(
        "quest_effect_enemy_ai_captain_change_line.ssd", standOf(other),
        characterDepth(other.transform.currentY) + 1,
        RZSSTextureChangeData{
            {line + "empty.png", line + (actor.parameter.isLeader ? "red.png" : "blue.png")}});
    // The chip shines while the exchange is in force, and not before the character has arrived.
    const StatusChip* const chip = StatusChip::at(run, actor.slotIndex);
    if (chip && run.battle->field.status.exchangeState >= 0) {
        run.elements
            ->add<Effect>("quest_effect_enemy_ai_captain_change_ui_shine.ssd", chip->touchPoint(),
                          ScreenDepth::ChipEffect)
            ->setDelay(kTicksUntilThere);
    }
}

void showExchanged(BattleRun& run) {
    const Party& allies = run.battle->field.allies;
    const Actor* const member = allies.at(run.battle->field.status.exchangeState);
    // The other captain is the one who now has the slot that the member had at first. With
    // exchangeState 3 and originalSlotIndex 0, that is the ally whose slotIndex is 0. If either is
    // not found, no cursor appears.
    const Actor* const first = member ? allies.find([member](const Actor& ally) {
        return &ally != member && ally.slotIndex == member->originalSlotIndex;
    })
                                      : nullptr;
    if (first) {
        // One cursor for each of the two, put to rest at once so that they don't circle again.
        run.elements->add<ExchangeCursor>(*member, *first)->rest();
        run.elements->add<ExchangeCursor>(*first, *member)->rest();
    }
}

// The actor is held by reference and has to outlive the cursor. m_length reads m_isFast, so
// m_isFast must stay declared before it in the class.
ExchangeCursor::ExchangeCursor(BattleRun& run, const Actor& actor, const Actor& other)
    : BaseScreenElement(run),
      m_actor(actor),
      m_from(homeOf(other) + liftOf(actor)),
      m_to(homeOf(actor) + liftOf(actor)),
      m_isFast(run.battle->field.status.state(StateKind::CaptainExchange).isShift),
      m_length(m_isFast ? 5 : 10) {
    auto* const node = engine::Node::create();
    const std::string colour = actor.parameter.isLeader ? "blue.png" : "red.png";
    RZSSTextureChangeData changes;
    for (const std::string part :
         {"quest_effect_enemy_ai_circle_", "quest_effect_enemy_ai_change_"}) {
        changes.emplace_back(part + "empty_" + colour, part + colour);
    }
    m_player = addAnimation(*node, "quest_effect_enemy_ai_captain_change_circle.ssd", 1, m_from, 0,
                            changes);
    // The animation's own tag sets the start, and a negative frame counts as 0. In a hurry tick
    // plays two frames at a time, so frame 20 is reached at tick 10.
    m_start = m_player ? std::max(0, m_player->getFrameNoOfTag("change_start")) : 0;
    if (m_isFast) {
        m_start /= 2;
    }
    place(node, FieldDepth::CaptainCursor);
}

// Turns the arm from the middle to m_from by a share of half a circle: 0 gives m_from and 1 gives
// m_to, where the arm is reversed. From {0, 0} to {100, 0}, a share of 0.5 gives {50, -50}.
engine::Point ExchangeCursor::pointAt(float share) const {
    const engine::Point middle = (m_from + m_to) / 2;
    const engine::Point arm = m_from - middle;
    const float angle = share * std::numbers::pi_v<float>;
    return middle + engine::Point{arm.x * std::cos(angle) - arm.y * std::sin(angle),
                                  arm.x * std::sin(angle) + arm.y * std::cos(angle)};
}

// Sets the clock to the last tick of the way, so the next tick already puts the cursor over its
// captain.
void ExchangeCursor::rest() {
    m_ticks = ticksAhead() + kTicksUntilThere;
    if (m_player) {
        m_player->tail();
    }
}

void ExchangeCursor::tick() {
    const bool isExchanged = m_run.battle->field.status.exchangeState >= 0;
    if (!m_player || !isExchanged || !m_actor.isStanding()) {
        end();
        return;
    }
    ++m_ticks;
    // Clamped below, so the cursor waits at m_from before m_start and at m_to after the turn. With
    // m_start 20 and length 10 it arrives at tick 30, ticksAhead is 40, and from tick 57 on it
    // follows its captain.
    const float share = static_cast<float>(m_ticks - m_start) / static_cast<float>(m_length);
    const bool isThere = m_ticks > ticksAhead() + kTicksUntilThere;
    m_player->setPosition(isThere ? overOf(m_actor) : pointAt(std::clamp(share, 0.0f, 1.0f)));
    m_player->setVisible(m_actor.status.actionState != ActionState::Attacking);
    // The end is tested before each step, so the second frame of a hurried tick doesn't run past
    // the animation.
    for (int frames = m_isFast ? 2 : 1; frames > 0 && !m_player->isEndOfAnimation(); --frames) {
        m_player->next();
    }
}

}  // namespace Quest
