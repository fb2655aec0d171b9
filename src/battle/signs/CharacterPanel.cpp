/*
 * Opens a window about a character while a finger rests on it. CharacterHold follows one finger
 * through the messages and notes which actor lies under it; its tick counts how long that lasts
 * and then adds a CharacterPanel. The panel's constructor fills a HelpColumn from top to bottom
 * and opens the window made of it. Its figures are worked out once there, so an open panel does
 * not follow later changes in the battle. Letting go or sliding to another character closes it and
 * starts the count again.
 */
#include "battle/signs/CharacterPanel.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/bars/FormationBalloon.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/Defence.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/HelpColumn.h"
#include "battle/signs/PanelSections.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/RZGradientWindow.h"

namespace Quest {
namespace {

using namespace rzresource::quest;

constexpr float kPanelWidth = 184;
// Ticks in a row during which the same character is held and a panel may open.
constexpr int kTicksBeforePanel = 8;

RZSlideText* addName(HelpColumn& column, const std::string& name, FontCodes::FONT_PATTERN pattern) {
    // The text is 20 narrower than the panel, that is 164, and its height follows the font. It
    // does not move yet: addNames starts it once all names are there.
    RZSlideText* text =
        RZSlideText::create(name, {.width = static_cast<int>(kPanelWidth) - 20,
                                   .height = RZLabelTTF::getFontSizeWithPattern(pattern) + 3,
                                   .pattern = pattern});
    column.add(text);
    return text;
}

void addNames(HelpColumn& column, const Actor& actor) {
    std::vector<RZSlideText*> names{
        addName(column, actor.parameter.characterName, FontCodes::FONT_PATTERN_12)};
    if (!actor.subName.empty()) {
        names.push_back(addName(column, actor.subName, FontCodes::FONT_PATTERN_7));
    }
    // The names are brought into step as a group before the first of them is started, so both have
    // to be in the list by now.
    RZSlideText::syncSequenceFrame(names);
    for (RZSlideText* name : names) {
        name->startInnerScheduler();
    }
}

std::string iconOf(CharacterType type) {
    // The number of the type goes straight into the file name, so callers sort out None
    // beforehand.
    return formatText("common_typ_icn_%d.png", static_cast<int>(type));
}

// The text leaves room for the icons.
void addKind(HelpColumn& column, const BattleField& field, const Actor& actor) {
    constexpr float kHalf = kPanelWidth / 2;
    const auto addIcon = [&column](const std::string& file, float x, float y, float scale = 1) {
        addPicture(column.node(), file, {x, y}, 1)->setScale(scale);
    };
    // The room for the icons lies in the middle.
    const auto addLabel = [&column](const std::string& text, float right) {
        column.addSpace(3);
        auto* label = RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_10);
        // The column settles the height, and only x is replaced, so that the text ends at the
        // given right edge. With the edge at 123, a label 40 wide is put at 103. The height is
        // returned for the icons of the same row.
        const float y = column.add(label).y;
        label->setPosition({right - label->getContentSize().width / 2, y});
        return y;
    };
    const float row = addLabel(ATTRIBUTE_TYPE, kHalf + 31);
    const Attribute attribute = actor.attributeInForce();
    // The comparison relies on the order of the enumeration. An attribute outside this range
    // leaves the label without an icon.
    if (attribute >= Attribute::Power && attribute <= Attribute::Intellect) {
        addIcon(UtilityForCharacter::getQuestAttributeIconFilename(static_cast<int>(attribute)),
                kHalf - 14, row, 0.67f);
    }
    float x = kHalf + 39;
    for (const CharacterType type : {typeInForce(field, actor), subTypeInForce(field, actor)}) {
        if (type != CharacterType::None) {
            addIcon(iconOf(type), x, row);
        }
        // Moves on even if there was no icon, so the second type keeps its place at 147 when the
        // first, at 131, is missing.
        x += 16;
    }
    if (actor.parameter.weakCharacterType != CharacterType::None) {
        const float weak = addLabel(WEAK_TYPE, kHalf + 31);
        addIcon(iconOf(actor.parameter.weakCharacterType), kHalf + 39, weak);
    }
}

// The colour tells whether a value is raised ("above"), lowered or as usual.
int colourOf(int64_t value, int64_t base, int above) {
    constexpr int kBelow = 9;
    // With a base of 100 and 5 as the raised colour, 120 gives 5, 80 gives 9, and 100 the normal
    // colour.
    return value > base ? above : value < base ? kBelow : FontCodes::FONT_COLOR_NORMAL;
}

void addTrend(HelpColumn& column, const std::string& line, int64_t value, int64_t now) {
    // Read before the text is added: halfway between this and the new bottom is the middle of the
    // row, where the arrow belongs even if the text takes several lines.
    const float top = column.bottom();
    column.addText(line);
    const char* const trend = now > value ? "up" : now < value ? "down" : "neutral";
    addPicture(column.node(), formatText("common_status_ico_%s.png", trend),
               {kPanelWidth / 2 + 13, (top + column.bottom()) / 2}, 1);
}

void addBehaviour(HelpColumn& column, const EnemyAI& enemy) {
    using T = BehaviorTrigger;
    // One answer covers a group of triggers: a single one for which hasUnused holds is enough for
    // EXIST.
    const auto answers = [&enemy](std::initializer_list<T> triggers) {
        const bool any = std::ranges::any_of(
            triggers, [&enemy](T trigger) { return hasUnused(enemy, trigger); });
        return any ? EXIST.get() : NONE.get();
    };
    column.addText(formatText(STATUS_INFO_INTERVAL.get(), enemy.attackInterval));
    column.addText(formatText(STATUS_INFO_BREAKING.get(), answers({T::Reaction})));
    column.addText(formatText(STATUS_INFO_SKILLBREAKING.get(),
                              answers({T::OnSkill, T::OnExceed, T::OnState})));
    column.addText(formatText(STATUS_INFO_IMMORTAL.get(), answers({T::Death})));
}

}  // namespace

CharacterPanel::CharacterPanel(BattleRun& run, const Actor& actor, bool isBrief) : HelpWindow(run) {
    // Not used by name, but it lives until the constructor ends and so spans all the texts made
    // below.
    const BriefTexts brief;
    const bool isEnemy = actor.team == Team::Enemies;
    HelpColumn column(kPanelWidth);
    addNames(column, actor);
    if (isEnemy) {
        addKind(column, run.battle->field, actor);
    }
    if (isBrief) {
        addHealth(column, actor.parameter.health, actor.parameter.maxHealth);
    } else {
        addStrength(column, actor);
        addSkillSections(column, actor);
    }
    auto* window = column.createWindow();
    // Taking off half the height keeps the upper edge in place whatever the content: a full panel
    // 200 high is put at 355 and reaches up to 455. Panels of enemies stand at x 100, those of
    // allies at 220.
    const float half = window->getContentSize().height / 2;
    open(window, {kPanelWidth / 2 + (isEnemy ? 8 : 128), (isBrief ? 439 : 455) - half});
}

void CharacterPanel::addStrength(HelpColumn& column, const Actor& actor) const {
    constexpr int kRaised = 5;
    constexpr int kStronger = 12;
    const Battle& battle = *m_run.battle;
    const CharacterParameter& own = actor.parameter;
    const int64_t attack = attackWithoutStates(battle, actor);
    // Two steps are shown. The first number is coloured against the base value, the second, with
    // states and slot, against the first. With a base of 1000, 1200 without states and 1100 now,
    // the first appears raised, the second lowered, and the arrow points down. The cast drops the
    // fraction.
    const auto now = static_cast<int64_t>(static_cast<double>(attackWithStates(battle, actor)) *
                                          slotFactor(battle.field, actor));
    addTrend(column,
             formatText(ATTACK.get(), colourOf(attack, own.baseAttack, kRaised), attack,
                        colourOf(now, attack, kStronger), now),
             attack, now);
    if (actor.team == Team::Allies) {
        const int64_t recovery = recoveryWithoutStates(battle, actor);
        const int64_t heals = recoveryWithStates(battle, actor);
        addTrend(column,
                 formatText(RECOVER.get(), colourOf(recovery, actor.status.baseRecovery, kRaised),
                            recovery, colourOf(heals, recovery, kStronger), heals),
                 recovery, heals);
        column.addText(formatText(COMBO.get(), own.combo));
        return;
    }
    // The first number is the base value itself here, so only the second has a colour. Health and
    // behaviour are told of enemies only.
    const int64_t armour = armourOf(battle, actor);
    addTrend(column,
             formatText(ARMOR.get(), own.defense, colourOf(armour, own.defense, kStronger), armour),
             own.defense, armour);
    column.addText(formatText(COMBO.get(), own.combo));
    addHealth(column, own.health, own.maxHealth);
    addBehaviour(column, actor.enemyAI);
}

// ---- the finger ----

bool CharacterHold::isRaidBoss(const Actor& actor) const {
    const RaidQuest& raid = m_run.battle->quest.raid;
    // An id of -1 stands for no boss and is ruled out before the cast, which would turn it into
    // the largest unsigned number.
    return raid.isVinclaBattle && raid.bossQuestEnemyId != -1 && actor.team == Team::Enemies &&
           actor.parameter.userCharacterId == static_cast<uint64_t>(raid.bossQuestEnemyId);
}

bool CharacterHold::mayBeSeen(const Actor& actor) const {
    const BattleField& field = m_run.battle->field;
    // Allies can be looked at unless there is a fortress actor or the field is combined, enemies
    // only while PeepingMind is in force.
    return actor.team == Team::Allies ? !field.fortressActor() && !field.isCombined()
                                      : field.status.isInForce(StateKind::PeepingMind);
}

Actor* CharacterHold::at(const engine::Point& position) const {
    // Characters go before balloons where both cover the point. A raid's boss is found even if
    // mayBeSeen denies it, which leads to the brief panel.
    for (const CharacterScElm* character : m_run.elements->all<CharacterScElm>()) {
        Actor& actor = character->actor();
        if (character->isVisible() && actor.isStanding() && !actor.status.actedThisTurn &&
            character->covers(position) && (mayBeSeen(actor) || isRaidBoss(actor))) {
            return &actor;
        }
    }
    for (const FormationBalloon* balloon : m_run.elements->all<FormationBalloon>()) {
        if (Actor* member = balloon->memberAt(position)) {
            return member;
        }
    }
    return nullptr;
}

void CharacterHold::close() {
    m_ticks = 0;
    // The panel may be gone already, hence the check. With the ticks back at 0, the next character
    // has to be held for the full time.
    if (CharacterPanel* panel = m_panel.get()) {
        panel->end();
    }
    m_panel = nullptr;
}

bool CharacterHold::message(const Message& message) {
    if (message.kind == Message::Kind::BackKey || message.finger == Message::AUTO_PLAY) {
        return false;
    }
    // The first finger to come down is followed until it ends or is cancelled; what other fingers
    // do meanwhile is ignored.
    if (message.kind == Message::Kind::Began && m_finger == NO_FINGER) {
        m_finger = message.finger;
    }
    if (message.finger != m_finger) {
        return false;
    }
    const bool isOver =
        message.kind == Message::Kind::Ended || message.kind == Message::Kind::Cancelled;
    // A finger that is lifted holds nobody, so one comparison covers letting go, sliding off and
    // changing to another character. Moving about on the same character changes nothing and lets
    // the count run on.
    Actor* const held = isOver ? nullptr : at(message.position);
    if (held != m_held.get()) {
        close();
        m_held = held;
    }
    m_finger = isOver ? NO_FINGER : m_finger;
    return false;
}

void CharacterHold::tick() {
    const Actor* const held = m_held.get();
    if (!held || m_panel.get()) {
        return;
    }
    // A sign over the character explains itself first.
    const bool mayOpen = !m_run.isLesson && mayExplain(m_run) && !m_run.waits->any({Wait::Help});
    // A single tick in which no panel may open sets the wait back to its beginning.
    m_ticks = mayOpen ? m_ticks + 1 : 0;
    // Equality lets a hold open its panel once: if the panel goes while the finger stays, the
    // count moves on to 9 and passes the mark.
    if (m_ticks == kTicksBeforePanel) {
        // The boss gets the brief panel only as long as enemies may not be seen; with PeepingMind
        // in force it gets the full one.
        m_panel =
            m_run.elements->add<CharacterPanel>(*held, isRaidBoss(*held) && !mayBeSeen(*held));
    }
}

}  // namespace Quest
