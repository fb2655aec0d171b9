/*
 * Keeps an animation on the field for each state of a character that can be seen around him. The
 * table kAuras says for each kind who can wear it, how deep it lies and, by a function of battle,
 * actor and round, which file it shows now. Every tick drops the wardrobes of characters that are
 * gone, then goes through the kinds for the rest; update compares the file wanted with the file
 * worn and changes the animation just when they differ. An empty file means that nothing is worn.
 */
#include "battle/effects/Auras.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/Contains.h"
#include "battle/data/FirstOfType.h"
#include "battle/effects/SlotEffects.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/States.h"
#include "battle/run/BattleRun.h"
#include "ui/elements/Parts.h"

namespace Quest {

namespace {

// One row of the table. The defaults fit an aura that repeats, grows with the unit and vanishes in
// a combined party.
struct AuraKind {
    enum class Of { Allies, Enemies, All };

    Of of;
    // Before (1) or behind (-1) the character, or before all (2); 0: on the ground.
    int side;
    // Empty while there is nothing to be seen. What has several looks shows another one in each
    // round.
    std::string (*fileOf)(const Battle& battle, const Actor& actor, int round);
    bool repeats = true;
    // Scaled like the shadow; else the character's own size counts.
    bool isSizedByUnit = true;
    // Later rounds leave out how it came.
    int laterStart = 0;
    // Also in a combined party.
    bool staysCombined = false;
    // The battle waits until it has been seen.
    bool isAwaited = false;
    // The larger the character, the higher.
    bool isLifted = false;
};

std::string fileIf(bool isWorn, const char* file) {
    return isWorn ? file : std::string();
}

// Its supporter makes it stronger in a way that can be seen.
bool isSupported(const Actor& ally) {
    using Type = PassiveConditionType;
    constexpr int kStrength = 12;
    const Actor* const supporter = ally.supportActor.get();
    if (!supporter || supporter->supportSkill.supportState != SupportState::Shown) {
        return false;
    }
    const PassiveSkillState& skill = supporter->supportSkill;
    // Besides the effect, the skill must have no conditions at all or at least one of these three
    // types; other conditions alone show nothing.
    return firstOfType(skill.effects, kStrength) &&
           (skill.conditions.empty() || firstOfType(skill.conditions, Type::HealthShare) ||
            firstOfType(skill.conditions, Type::Attributes) ||
            firstOfType(skill.conditions, Type::Types));
}

// Its supporter has seen the skill that he waited for, and is about to come.
bool isAboutToBeSupported(const Actor& ally) {
    // Both are needed: the awaited skill has been seen, and the supporter is still armed or
    // pending. Once his state goes on to another, the aura ends.
    const Actor* const supporter = ally.supportActor.get();
    return supporter && supporter->supportSkill.supportTargetStateTaken &&
           (supporter->supportSkill.supportState == SupportState::Armed ||
            supporter->supportSkill.supportState == SupportState::Pending);
}

bool isAboutToHunger(const Actor& ally) {
    // It warns in the one turn before, at 1, not at 0 or 2.
    return ally.hasCaptainMark() && ally.status.turnsUntilHungry == 1;
}

// Shown while the attribute is locked, in the colour of the attribute in force. A change of colour
// is a change of file, so update starts the new animation.
std::string chosenAttribute(const Battle&, const Actor& ally, int) {
    return ally.parameter.attributeLocked
               ? std::string("lite_205_skill_") + colourOf(ally.attributeInForce()) + ".ssd"
               : std::string();
}

// An exceed skill strengthens it: by its attribute, by one of its types, or by both in turn.
std::string exceeding(const Battle& battle, const Actor& actor, int round) {
    const BattleField& field = battle.fieldOf(actor);
    std::array<std::string, 2> files;
    // Counts the files that apply now, and they fill the array from the front.
    size_t count = 0;
    if (isExceeding(field, actor)) {
        files[count++] = std::string("slot_particle_super_") + colourOf(actor.attributeInForce()) +
                         (actor.team == Team::Enemies ? "_boost_enemy.ssd" : ".ssd");
    }
    // The types count for allies alone; an enemy can shine here by his attribute only.
    if (actor.team == Team::Allies &&
        std::ranges::any_of(field.status.exceedTypes, [&](CharacterType type) {
            return type == typeInForce(field, actor) || type == subTypeInForce(field, actor);
        })) {
        files[count++] = "slot_particle_supertype_cyan.ssd";
    }
    // With both files, rounds 0, 1 and 2 show the attribute, the type and the attribute again.
    // With one the remainder is 0 in every round. None has to be caught first, as there is no
    // remainder by 0.
    return count == 0 ? std::string() : files[static_cast<size_t>(round) % count];
}

using enum AuraKind::Of;

// The index of a row is also its place in each Wardrobe. The values after the function go by
// position, in the order of the fields of AuraKind, so a field put in between would shift them.
const AuraKind kAuras[]{
    {All, 0,
     [](const Battle& battle, const Actor& actor, int) {
         return actor.status.hasChanceSlot && !actor.isPartners ? slotParticles(battle, actor, true)
                                                                : std::string();
     }},
    {Allies, 1,
     [](const Battle&, const Actor& ally, int) {
         return fileIf(isSupported(ally), "quest_support_power_up_anime.ssd");
     },
     true, true, 0, true},
    {Allies, 1,
     [](const Battle&, const Actor& ally, int) {
         return fileIf(isAboutToBeSupported(ally), "quest_support_skill_wait_anim.ssd");
     },
     false, false, 0, true, true},
    {Allies, 1,
     [](const Battle& battle, const Actor& ally, int) {
         return fileIf(
             ally.uniqueParameter.zemaZemaTurns > 0 && !battle.fieldOf(ally).fortressActor(),
             "lite_zemaleap.ssd");
     }},
    {Allies, 1, chosenAttribute},
    {All, 1, exceeding, true, true, 36},
    {Allies, 1,
     [](const Battle&, const Actor& ally, int) {
         return fileIf(isAboutToHunger(ally),
                       "quest_effect_vastmere_hungry_mode_omen_front_anim.ssd");
     },
     true, false},
    {Allies, -1,
     [](const Battle&, const Actor& ally, int) {
         return fileIf(isAboutToHunger(ally), "quest_effect_vastmere_hungry_mode_omen_anim.ssd");
     },
     true, false},
    // It stands until it has done its last act.
    {Enemies, 2,
     [](const Battle&, const Actor& enemy, int) {
         return fileIf(enemy.status.actionState == ActionState::DyingActs, "lite_stand.ssd");
     },
     false, false},
    {Enemies, 2,
     [](const Battle&, const Actor& enemy, int) {
         return fileIf(enemy.status.actionState == ActionState::DyingActs, "lite_stand_light.ssd");
     },
     false, false, 0, false, false, true},
};

// tick runs through KINDS rows and a Wardrobe has KINDS places, so a new row needs a higher KINDS.
static_assert(std::size(kAuras) == Auras::KINDS);

// Sides 1 and -1 go by the character's present height on the field, so the depth changes as he
// moves, and update sets it anew.
FieldDepth depthOf(const AuraKind& kind, const Actor& actor) {
    return kind.side == 0   ? FieldDepth::CharacterAura
           : kind.side == 2 ? FieldDepth::Guts + 1
                            : characterDepth(actor.transform.currentY) + kind.side;
}

// How much higher it lies than on a character of the usual size.
engine::Point liftFor(const Actor& actor) {
    // A lift of 60 gives 15 more, one of 30 gives 15 less; a character without a lift gets
    // nothing.
    constexpr float kUsual = 45;
    const float lift = liftOf(actor).y;
    return {0, lift > 0 ? lift - kUsual : 0};
}

}  // namespace

float auraScaleOf(const Actor& actor) {
    constexpr std::array kSizes{0.8f, 0.8f, 0.9f, 1.0f, 1.2f, 1.5f};
    // Sizes out of range take the nearest one: 9 counts as 5 and gives 1.5, -1 counts as 0 and
    // gives 0.8. The present scale is multiplied in, so size 4 at half scale gives 0.6.
    const auto size = static_cast<size_t>(std::clamp(actor.parameter.unitSize, 0, 5));
    return kSizes[size] * actor.transform.currentScale;
}

// The animations were added to the field layer, not to this element, so they have to be taken off
// it here.
Auras::~Auras() {
    for (auto& [character, wardrobe] : m_worn) {
        for (Worn& worn : wardrobe) {
            removePart(worn.player);
        }
    }
}

void Auras::tick() {
    const std::vector<CharacterScElm*> characters = m_run.elements->all<CharacterScElm>();
    for (auto entry = m_worn.begin(); entry != m_worn.end();) {
        // The key may point to a character that no longer exists, so it is compared and never
        // followed.
        if (contains(characters, entry->first)) {
            ++entry;
            continue;
        }
        for (Worn& worn : entry->second) {
            removePart(worn.player);
        }
        entry = m_worn.erase(entry);
    }
    for (const CharacterScElm* character : characters) {
        // A character seen for the first time gets an empty wardrobe here.
        Wardrobe& wardrobe = m_worn[character];
        const bool isAlly = character->actor().team == Team::Allies;
        for (size_t kind = 0; kind < KINDS; ++kind) {
            // For an enemy and a row for enemies both sides are false, thus equal, and the row
            // applies.
            if (kAuras[kind].of == All || (kAuras[kind].of == Allies) == isAlly) {
                update(*character, kind, wardrobe[kind]);
            }
        }
    }
}

void Auras::update(const CharacterScElm& character, size_t kind, Worn& worn) {
    const AuraKind& look = kAuras[kind];
    const Actor& actor = character.actor();
    // Whoever can't be seen wants an empty file, which takes the aura off below and ends its
    // holds.
    const bool isSeen = character.isVisible() && !actor.isDead() &&
                        actor.motion != Motion::Hidden && actor.motion != Motion::Fall &&
                        (look.staysCombined || !m_run.battle->fieldOf(actor).isCombined());
    // Asked before the file is chosen, since the new round may bring another file and with it
    // another player.
    const bool isNextRound = worn.player && look.repeats && worn.player->isEndOfAnimation();
    worn.round = !isSeen ? 0 : worn.round + isNextRound;
    std::string file = isSeen ? look.fileOf(*m_run.battle, actor, worn.round) : std::string();
    const FieldDepth depth = depthOf(look, actor);
    // While the file stays the same, the animation runs on untouched. The checks below count on a
    // null player after the old one is removed, for an empty file brings no new one.
    if (file != worn.file) {
        worn.file = std::move(file);
        worn.holds.clear();
        removePart(worn.player);
        if (!worn.file.empty()) {
            worn.player = addAnimation(m_run.elements->fieldLayer(), worn.file, 1, {},
                                       static_cast<int>(depth));
        }
        // Taken once, when the animation starts, and given back when it has played through or
        // gives way to another file.
        if (worn.player && look.isAwaited) {
            for (const Wait wait : {Wait::Supporter, Wait::Message}) {
                worn.holds.push_back(m_run.waits->hold(wait));
            }
        }
    }
    if (!worn.player) {
        return;
    }
    if (worn.player->isEndOfAnimation()) {
        worn.holds.clear();
    }
    // This also reaches a player made just now for the new round, so a second look leaves out its
    // beginning, too. The start is kept within the animation: 36 becomes 29 where there are 30
    // frames.
    if (isNextRound) {
        worn.player->head();
        worn.player->specifyFrame(std::min(look.laterStart, worn.player->getTotalFrame() - 1));
    }
    if (worn.player->getZOrder() != static_cast<int>(depth)) {
        worn.player->setZOrder(static_cast<int>(depth));
    }
    // Place and scale are set in every tick, as the character may move or change his size.
    worn.player->setPosition(standOf(actor) + character.shadowOffset() +
                             (look.isLifted ? liftFor(actor) : engine::Point()));
    worn.player->setScale(look.isSizedByUnit ? auraScaleOf(actor) : actor.transform.currentScale);
    worn.player->next();
}

}  // namespace Quest
