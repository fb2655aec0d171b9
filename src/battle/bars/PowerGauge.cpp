/*
 * Draws a captain's gauge for one of two powers on his chip: a radial circle, a count, an
 * animation and, for Renko, a logo. update compares the power in the battle with the last one it
 * knew and lets a piece fly when it has grown. Pieces in flight are taken off again, so circle,
 * count and animations follow what has arrived. A change plays its animation once, and the usual
 * one returns when that has ended. dim colours all parts, and keeps them bright while something
 * happens on the gauge.
 */
#include "battle/bars/PowerGauge.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/FirstOfType.h"
#include "battle/data/PassiveEffect.h"
#include "battle/effects/Flyer.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr engine::Point kPowerMiddle{28.5f, 32};
constexpr int kPowerDepth = 14;
constexpr int NO_FORM = -1;
constexpr int kStrongest = 1;
constexpr int PALE = 0;
constexpr int FULL = 3;

struct Look {
    const char* circle;
    const char* animation;
    const char* animationEnd;
    const char* flight;
    // The percentages of the circle at which the gauge is empty and full.
    float empty;
    float whole;
    engine::Point animationPlace;
};
// lookOf uses the value of the kind as an index, so the entries must keep the order of
// PowerGauge::Of.
constexpr Look kLooks[]{{"quest_gauge_trance_0", "special_attack_gear_gage", "_anime_1.ssd",
                         "geargauge_charge_shine", 66, 91.5f, kPowerMiddle},
                        {"quest_gauge_renko_0",
                         "special_attack_renko_gage",
                         ".ssd",
                         "renkogauge_charge_shine",
                         64.2f,
                         93,
                         {27.5f, 25}}};

const Look& lookOf(PowerGauge::Of kind) {
    return kLooks[static_cast<size_t>(kind)];
}

// Null if the captain has no such effect. The pointer leads into the actor's own list of effects.
const SkillEffect* actionOf(const Actor& actor, PowerGauge::Of kind) {
    return firstOfType(actor.leaderSkill.effects,
                       kind == PowerGauge::Of::Gear ? CaptainEffect::Gear : CaptainEffect::Renko);
}

bool isDisabled(const Actor& actor) {
    return actor.isHeld() || actor.isBlownAway() || actor.abnormalState.leaderSkillBindTurns > 0;
}

// One more piece of power, which flies to the gauge once it was seen to be won.
class Gain : public Flyer {
public:
    Gain(BattleRun& run, const Actor& actor, const std::string& file, const Way& way, int delay)
        : Flyer(run, file, way), m_actor(&actor), m_delay(delay) {
        setVisible(delay <= 0);
    }
    bool isFor(const Actor& actor) const { return m_actor == &actor; }

    void tick() override {
        if (m_delay > 0) {
            // The piece appears in the tick in which the delay runs out and starts to fly in the
            // next one.
            setVisible(--m_delay == 0);
        } else {
            Flyer::tick();
        }
    }

private:
    // Used for comparison in isFor, not to read from the actor.
    const Actor* m_actor;
    int m_delay;
};

// A gear is won from a meal or from the enemy who was struck.
engine::Point startOf(const BattleRun& run, const Actor& actor, PowerGauge::Of kind,
                      const engine::Point& gauge) {
    // A meal goes before a struck enemy. With neither, a gear starts where Renko does, to the
    // right of the gauge.
    if (kind == PowerGauge::Of::Gear) {
        if (const auto meal = startOfMeal(run)) {
            return *meal;
        }
        if (const Actor* const struck = actor.target.get()) {
            return onScreen(run, standOf(*struck) + engine::Point{70, 32});
        }
    }
    return gauge + engine::Point{121, 0};
}

void letFly(BattleRun& run, const Actor& actor, PowerGauge::Of kind, const engine::Point& place) {
    const std::string flight = lookOf(kind).flight;
    const engine::Point from = startOf(run, actor, kind, place);
    const auto* const won = run.elements->add<Effect>(flight + ".ssd", from, ScreenDepth::Combo);
    constexpr float kSwing = 100;
    // The flying piece starts at the same point and stays hidden for as many ticks as the first
    // effect has frames, so it seems to come out of it.
    run.elements->add<Gain>(actor, flight + "_wait.ssd", Flyer::Way{from, place, kSwing},
                            won->frames());
}

// Pieces that still wait hidden count as well.
int onItsWay(const BattleRun& run, const Actor& actor) {
    int count = 0;
    for (const Gain* gain : run.elements->all<Gain>()) {
        count += gain->isFor(actor);
    }
    return count;
}

}  // namespace

bool PowerGauge::isOf(const Actor& actor, Of kind) {
    return actionOf(actor, kind);
}

PowerGauge::PowerGauge(engine::Node& chip, Of kind)
    : m_chip(chip), m_kind(kind), m_node(engine::Node::create()) {
    chip.addChild(m_node, kPowerDepth);
    // Gears have no base; dim passes over parts that are null.
    if (kind == Of::Renko) {
        m_base = addPicture(*m_node, "quest_gauge_renko_base.png", {4.5f, 37.5f}, -1);
    }
    m_frame = addPicture(
        *m_node, kind == Of::Renko ? "quest_gauge_renko_frame.png" : "quest_gauge_trance_bace.png",
        kPowerMiddle, -1);
    // Both labels lie at the same place, and showNumber lets at most one of them be seen.
    const auto addNumber = [this](int digits) {
        RZLabelAtlas* number = RZLabelAtlas::create("", digits);
        number->setPosition({-4, 53});
        m_node->addChild(number, 2);
        return number;
    };
    m_number = addNumber(RZLabelAtlas::FONT_TYPE_NUMBER_12);
    m_redNumber = addNumber(RZLabelAtlas::FONT_TYPE_NUMBER_12_RED);
}

// The third form is a strong one, too, for gears; for Renko it is the tired one.
int PowerGauge::formOf(const Actor& actor) const {
    const int form = actor.uniqueAbnormalState.transformLevel;
    // A level of 2 becomes 1 for gears and -1 for Renko; levels up to 1 stay as they are.
    return form <= kStrongest ? form : m_kind == Of::Gear ? kStrongest : NO_FORM;
}

int PowerGauge::levelOf(const Actor& actor, int power, int most) const {
    const int form = formOf(actor);
    if (isDisabled(actor)) {
        return PALE;
    }
    if (m_kind == Of::Renko) {
        // The forms -1, 0 and 1 become the pictures 1, 2 and 3; how much power there is doesn't
        // matter here.
        return std::max(form, NO_FORM) + 2;
    }
    // With a most of 10, a power of 4 gives 1, 5 gives 2 and 10 gives 3. The strongest form gives
    // 3 whatever the power.
    return form == kStrongest || power >= most ? FULL : power >= most / 2 ? 2 : 1;
}

// The circle is a new timer each time, so its percentage must be set afterwards, as update does.
void PowerGauge::showLevel(int level) {
    m_level = level;
    if (m_gauge) {
        m_gauge->removeFromParent();
    }
    m_gauge = engine::ProgressTimer::create(UtilityForLayout::safeCreateForCCSprite(
        lookOf(m_kind).circle + std::to_string(level) + ".png"));
    m_gauge->setType(engine::ProgressTimer::Type::Radial);
    m_gauge->setPosition(kPowerMiddle);
    m_node->addChild(m_gauge);
}

void PowerGauge::play(const std::string& file, bool repeats) {
    // An animation that is asked for again runs on instead of starting over, so this can be called
    // each tick.
    if (file == m_playing) {
        return;
    }
    m_playing = file;
    m_repeats = repeats;
    removePart(m_player);
    // An empty name just takes away what was playing.
    if (!file.empty()) {
        m_player =
            addAnimation(*m_node, lookOf(m_kind).animation + file + lookOf(m_kind).animationEnd,
                         repeats ? 0 : 1, lookOf(m_kind).animationPlace, 1);
    }
}

// True while an animation that plays once is still running; update then holds back the usual one,
// which would cut it off.
bool PowerGauge::isPlayingChange() const {
    return m_player && !m_repeats && !m_player->isEndOfAnimation();
}

// Expects that something has changed: arrived differs from before, or Renko has just been
// released. A fall in Renko has no animation.
void PowerGauge::playChange(int before, int arrived, int most, bool isStrongest) {
    if (m_kind == Of::Renko) {
        if (arrived == most && isStrongest) {
            play("_2", false);
            showLogo("quest_renko_character_logo_active.ssd", false);
        } else if (arrived > before) {
            play("_up", false);
        }
    } else if (arrived < before) {
        play("3_1", false);
    } else if (arrived == most) {
        play("2", false);
    } else {
        const int half = most / 2;
        // With a most of 10 the half is 5: going from 4 to 5 plays "1", from 5 to 6 "_up". The
        // strongest form plays "_up" in both cases.
        play(before < half && arrived >= half && !isStrongest ? "1" : "_up", false);
    }
}

void PowerGauge::showLogo(const std::string& file, bool repeats) {
    if (file != m_logoFile) {
        m_logoFile = file;
        removePart(m_logo);
        m_logo = addAnimation(*m_node, file, repeats ? 0 : 1, {32, 32}, 3);
    }
}

void PowerGauge::playUsual(const Actor& actor, bool isFull) {
    const int form = formOf(actor);
    const bool isStrongest = form == kStrongest;
    // Reads the level that showLevel stored, so update brings the level up to date first.
    if (m_level == PALE) {
        play(isFull ? "_max_2" : "", true);
    } else if (m_kind == Of::Gear) {
        play(isFull ? "_max" : "", true);
    } else {
        play(isFull ? "_max" : isStrongest ? "_release" : "_1", true);
    }
    if (m_kind == Of::Renko) {
        // A full gauge in form 0 gives "quest_renko_character_logo_max.ssd", and a pale one ends
        // in "_normal.ssd" whatever its power.
        showLogo(std::string("quest_renko_character_logo") + (form == NO_FORM ? "noto" : "") +
                     (m_level != PALE && (isFull || isStrongest) ? "_max.ssd" : "_normal.ssd"),
                 true);
    }
}

void PowerGauge::update(BattleRun& run, const Actor& actor, const engine::Point& place) {
    const SkillEffect* const action = actionOf(actor, m_kind);
    // Away from the place where he began he can't use it.
    const bool isShown =
        action && actor.hasCaptainMark() && actor.slotIndex == actor.originalSlotIndex;
    m_node->setVisible(isShown);
    // What was known and shown stays untouched while the gauge is hidden, so power won in the
    // meantime is noticed when it comes back.
    if (!isShown) {
        return;
    }
    const bool isGear = m_kind == Of::Gear;
    // At least 1, because the percentage below is divided by it.
    const int most = std::max(
        1, static_cast<int>(action->args.integer(isGear ? "max_gear_count" : "max_renko_count")));
    const int power =
        std::min(most, isGear ? actor.uniqueParameter.gearCount : actor.uniqueParameter.renkoCount);
    // A known power below 0 means that there is nothing to compare with yet, so the power at the
    // start doesn't fly in. One piece flies however much was won at once.
    if (m_known >= 0 && power > m_known) {
        letFly(run, actor, m_kind, place + engine::Point{-35, -2});
    }
    m_known = power;
    // With a power of 5 and one piece on its way the gauge shows 4, and 5 once the piece has gone.
    const int arrived = std::max(0, power - onItsWay(run, actor));
    const int level = levelOf(actor, arrived, most);
    if (level != m_level) {
        showLevel(level);
    }
    const bool isStrongest = formOf(actor) == kStrongest;
    const bool wasStrongest = std::exchange(m_wasStrongest, isStrongest);
    // Renko is released with a full gauge, which stays full.
    const bool isReleased = !isGear && isStrongest && !wasStrongest;
    // A release has to be asked for by itself, since a gauge that stays full doesn't change
    // arrived.
    if (m_shown >= 0 && (arrived != m_shown || isReleased)) {
        playChange(m_shown, arrived, most, isStrongest);
    }
    m_shown = arrived;
    showNumber(arrived, most, isStrongest);
    const Look& look = lookOf(m_kind);
    // Maps the share onto the visible part of the circle: 5 of 10 gears give 66 + 25.5 * 0.5 =
    // 78.75. This follows showLevel, which may just have made a new timer.
    m_gauge->setPercentage(look.empty + (look.whole - look.empty) * static_cast<float>(arrived) /
                                            static_cast<float>(most));
    if (!isPlayingChange()) {
        playUsual(actor, arrived == most);
    }
    for (RZSSPlayer* player : {m_player, m_logo}) {
        if (player) {
            player->next();
        }
    }
}

void PowerGauge::showNumber(int power, int most, bool isStrongest) {
    const std::string text = std::to_string(power) + "/" + std::to_string(most);
    for (RZLabelAtlas* number : {m_number, m_redNumber}) {
        if (number) {
            number->setString(text);
            // A full gauge shows no number. Below that the red label stands for the strongest form
            // and the other one for the rest.
            number->setVisible(power < most && isStrongest == (number == m_redNumber));
        }
    }
}

void PowerGauge::dim(const BattleRun& run, const Actor& actor, int brightness) {
    constexpr int kStep = 24;
    const bool isStriking = run.logic->mayPlayerAct() && run.battle->marks.firstAttackRequested;
    // A piece in flight or a running change brightens even a disabled captain's gauge; the
    // player's attack doesn't.
    const bool isBright =
        onItsWay(run, actor) > 0 || isPlayingChange() || (isStriking && !isDisabled(actor));
    // Brightening goes on from the present value in steps, such as 128, 152, 176; otherwise the
    // caller's brightness is taken at once.
    m_brightness = isBright ? std::min(255, m_brightness + kStep) : brightness;
    const auto level = static_cast<uint8_t>(m_brightness);
    const engine::Color3 grey{level, level, level};
    for (engine::Tintable* part : std::initializer_list<engine::Tintable*>{
             m_base, m_frame, m_gauge.get(), m_number, m_redNumber, m_player, m_logo}) {
        if (part) {
            part->setColor(grey);
        }
    }
}

}  // namespace Quest
