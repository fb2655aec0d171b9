/*
 * Stacks up to three pop-ups in the middle of the screen: the member's skill on top and, below it,
 * one or two further abilities. The constructor opens the skill first, because its lower edge,
 * kept in m_bottom, places the rest; othersOf then picks the abilities to explain and openOther
 * builds a window for each. Where two of them share the lower place, tick fades from one to the
 * other. For a partner's member, m_isPartners switches off several hints that are worked out from
 * the running battle.
 */
#include "battle/signs/SkillWindow.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/actors/ExceedReach.h"
#include "battle/actors/SkillCharge.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/FirstOfType.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerPanel.h"
#include "battle/passives/SupportSkills.h"
#include "battle/rules/CaptainShift.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/HelpColumn.h"
#include "battle/signs/SkillTexts.h"
#include "battle/signs/SlotStock.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/SkillNotes.h"
#include "battle/special/ExceedSkills.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZGradientWindow.h"

namespace Quest {
namespace {

using namespace rzresource::quest;

constexpr float kSkillWidth = 310;
// Height of the skill window's upper edge. The window hangs down from here, so a longer text moves
// only its lower edge.
constexpr float kTop = 470;
constexpr float kSkillGap = 4;

// The icon is a child of the label and lies left of its origin, so it adds nothing to the label's
// own size. An icon 20 wide gets x = -20 / 2 - 4 = -14.
engine::Node* createTitle(const std::string& text, const std::string& icon) {
    auto* title = RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_10);
    engine::Sprite* picture = UtilityForLayout::safeCreateForCCSprite(icon);
    const engine::Size& size = title->getContentSize();
    picture->setPosition({-picture->getContentSize().width / 2 - kSkillGap, size.height / 2});
    title->addChild(picture);
    return title;
}

// A skill that does less at earlier stages is described as it would act now.
const std::string& descriptionOf(const Skill& skill, int stage) {
    // Stages count from 1 here; whatever is neither 1 nor 2 gets the full description.
    return stage == 1   ? skill.sub1Description
           : stage == 2 ? skill.sub2Description
                        : skill.description;
}

// "In 3 turns", or how many it takes the next time. Stages stand one below the other.
engine::Node* createTurns(const SkillCharge& charge, size_t stage) {
    // The stage is an index from 0 here, unlike the stage that openSkill gets from nextStageOf;
    // hence the + 1 for the badge. A stage of 5 turns with 3 gathered reads as 2 left, while with
    // 5 or more gathered it reads as the full 5.
    const int turns = charge.stages()[stage];
    const int left = turns - charge.turns();
    auto* line = RZLabelTTF::createNormalFont(
        left > 0 ? formatText(TURN_LEFT.get(), left) : formatText(ENABLE_TURN_LEFT.get(), turns),
        FontCodes::FONT_PATTERN_10);
    // A skill with a single stage gets the bare line, as openSkill puts neither a stage picture
    // nor a frame around it.
    if (charge.stages().size() == 1) {
        return line;
    }
    // In the cells of the frame behind them.
    constexpr engine::Size kRow{kSkillWidth, 14};
    constexpr float kBadge = 17;
    constexpr float kText = 80;
    auto* row = engine::Node::create();
    row->setContentSize(kRow);
    engine::Sprite* const badge = addPicture(
        *row, formatText("common_someturn_stage%d.png", stage + 1), {kBadge, kRow.height / 2}, 0);
    badge->setAnchorPoint({0, 0.5f});
    badge->setScale(0.8f);
    line->setAnchorPoint({0, 0.5f});
    line->setPosition({kText, kRow.height / 2});
    row->addChild(line);
    return row;
}

void addWarning(HelpColumn& column, const std::string& warning) {
    if (!warning.empty()) {
        column.addSpace(kSkillGap);
        column.addText("<col=3>" + warning + "<col=1>",
                       {.pattern = FontCodes::FONT_PATTERN_7, .isCentred = true});
    }
}

// Numbers of the quest and of the member himself, on which conditions depend.
std::string levelNotes(const Battle& battle, const Actor& member, int stage) {
    // The leading line break lets notes be joined in any number; openSkill cuts off the first one.
    const auto line = [](const rzresource::StringResource& text, int number) {
        return "\n<col=9>" + (text.get() + std::to_string(number)) + "<col=1>";
    };
    std::string notes;
    const std::vector<SkillCondition>& conditions = conditionsOf(member.skill, stage);
    const auto any = [&conditions](const auto& test) {
        return std::ranges::any_of(conditions, test);
    };
    // The lap is told only if it is above 0 and a condition of this stage looks at it, so that
    // numbers without influence on the skill stay out.
    const int lap = battle.quest.mapGameLapLevel;
    if (lap > 0 &&
        any([](const SkillCondition& each) { return each.is(SkillConditionType::LapLevel); })) {
        notes += line(MAP_GAME_LAP_LEVEL_ATTENTION, lap);
    }
    if (battle.quest.raid.isVinclaBattle && battle.quest.vinclaBossLevel > 0 &&
        any([](const SkillCondition& each) { return each.is(SkillConditionType::BossLevel); })) {
        notes += line(VINCLA_BOSS_LEVEL_ATTENTION, battle.quest.vinclaBossLevel);
    }
    // A condition with -1 here doesn't look at the switch.
    if (any([](const SkillCondition& each) { return each.changeSwitch != -1; })) {
        notes += line(SKILL_CHANGE_SWITCH_ATTENTION, member.uniqueAbnormalState.changeSkillSwitch);
    }
    return notes;
}

// Whether he may hand over the captaincy: in his first form as captain, in another one from the
// place that is meant.
bool mayShift(const Battle& battle, const Actor& member) {
    const LeaderShift& shift = member.leaderShift;
    // Both a column and a row are read from the positions below, so fewer than two entries must
    // end here.
    if (shift.positions.size() < 2 || shift.uses >= shift.useLimit) {
        return false;
    }
    const auto& records = battle.deckOf(member).members;
    // A negative index becomes a huge number in this cast and fails the comparison with the size,
    // which leads to the test by place instead of a read outside the deck.
    const auto own = static_cast<size_t>(member.originalSlotIndex);
    return own < records.size() && records[own].characterGroupIsDefault
               ? member.parameter.isLeader
               : member.transform.column == shift.positions[0] &&
                     member.transform.row == shift.positions[1];
}

}  // namespace

SkillWindow::SkillWindow(BattleRun& run, const Actor& member)
    : HelpWindow(run), m_isPartners(member.isPartners) {
    // Lives until the constructor ends, so the texts of all the windows are made while it exists.
    const BriefTexts brief;
    openSkill(member);
    for (const Other& other : othersOf(member)) {
        openOther(member, other);
    }
}

void SkillWindow::openSkill(const Actor& member) {
    Battle& battle = *m_run.battle;
    const SkillCharge charge(member.skill);
    // From here on the stage is the coming one, and description, warning and notes all use it, so
    // that they speak of the same stage.
    const int stage = nextStageOf(member.skill);
    HelpColumn column(kSkillWidth);
    column.addSpace(kSkillGap);
    column.add(createTitle(member.parameter.isCoopFirstLeader ? COOP_SKILL_WINDOW_TITLE
                           : member.isActionSkill             ? MOVIE_ACTION_SKILL_WINDOW_TITLE
                                                              : SKILL_WINDOW_TITLE,
                           "icon_skillwindow_skill.png"));
    const size_t stages = charge.stages().size();
    if (stages > 1) {
        // Stage 3 stands for the last one, however many there are: a skill with two stages then
        // shows picture 2, while stage 1 shows picture 1.
        const size_t shown = stage == 3 ? stages : static_cast<size_t>(stage);
        column.add(UtilityForLayout::safeCreateForCCSprite(
            formatText("common_someturn_stage%d.png", shown)));
    }
    column.addSpace(kSkillGap);
    // A partner's member gets an empty warning, so neither its text nor its numbers appear below.
    const SkillWarning warning = m_isPartners ? SkillWarning() : warningOf(battle, member, stage);
    column.addText(descriptionOf(member.skill, stage) +
                       (m_isPartners ? "" : skillNotes(battle, member, stage)),
                   {.isCentred = true});
    addWarning(column, warning.text);
    // Both parts may be empty, and then no line is added at all; otherwise substr below has at
    // least one character to drop.
    const std::string numbers = warning.numbers + levelNotes(battle, member, stage);
    if (!numbers.empty()) {
        // Without the line break at its beginning.
        column.addText(numbers.substr(1), {.isCentred = true});
    }
    // The frame is a little higher than its rows.
    column.addSpace(stages > 1 ? kSkillGap : 0);
    // Taken before the rows are added, since the frame is centred between this edge and the one
    // after the last row.
    const float top = column.bottom();
    for (size_t i = 0; i < stages; ++i) {
        column.addSpace(kSkillGap);
        column.add(createTurns(charge, i));
    }
    if (stages > 1) {
        column.addSpace(kSkillGap);
        // The frame can be placed only now that the height of the rows is known; the order -1 puts
        // it behind them.
        column.addAt(UtilityForLayout::safeCreateForCCSprite(
                         formatText("quest_ui_pop_ex_xl_%d.png", stages)),
                     {kSkillWidth / 2, (top + column.bottom()) / 2}, -1);
    }
    // Whether the skill would bring in support is foreseen from the present battle, so the sign is
    // left out for a partner's member.
    if (!m_isPartners && wouldSupport(battle, member, foreseenEffects(battle, member))) {
        RZSSPlayer* const sign = addAnimation(column.node(), "quest_ui_pop_motion_support_anim.ssd",
                                              0, {kSkillWidth - 22, -25}, 1);
        if (sign) {
            sign->setScale(0.75f);
        }
        keepMoving(sign);
    }
    auto* window = column.createWindow();
    // The position is that of the window's middle. With a height of 100 the middle lies at 470 -
    // 50 = 420 and the lower edge, kept for openOther, at 370.
    const float height = window->getContentSize().height;
    open(window, {UtilityForKorvel::getGameWindowCenter().x, kTop - height / 2});
    m_bottom = kTop - height;
}

// The order of the tests is the order of precedence, and the first that fits returns: a ready coop
// action, then the change, the exceed skill and the versus skill. Only the change can bring a
// second entry, the shift of the captain, so the list has at most two.
std::vector<SkillWindow::Other> SkillWindow::othersOf(const Actor& member) const {
    if (member.hasCoopAction && member.coopAction.coopActionStatus == CoopActionStatus::Ready) {
        return {{COOP_ACTION_WINDOW_TITLE, "icon_skillwindow_fight_together_action.png",
                 member.coopAction.description}};
    }
    // While several characters in one place can't change, the exceed skill is explained instead.
    const bool isExceeding =
        mayExceed(member) && member.uniqueAbnormalState.changeCharacterTurns > 0;
    if (member.hasChangeAction && !isExceeding) {
        const bool isGreat = isSuperChangeReady(member);
        const PassiveSkillState& change = isGreat ? member.superChangeSkill : member.changeSkill;
        // While changeCharacterTurns is still 1 or more, a change already used isn't marked as
        // spent.
        const bool isUsed = member.uniqueParameter.changeActionUsed &&
                            member.uniqueAbnormalState.changeCharacterTurns < 1;
        // The stock of slots is drawn only for own members, and only if the change that is
        // explained, great or plain, has such an effect.
        std::vector<Other> others{
            {isGreat ? SUPER_CHANGE_SKILL_WINDOW_TITLE : CHANGE_SKILL_WINDOW_TITLE,
             isGreat ? "icon_skillwindow_superchange.png" : "icon_skillwindow_change.png",
             change.description, isUsed ? SKILL_USED_ATTENTION.get() : "",
             !m_isPartners && firstOfType(change.effects, EffectType::StockSlots)}};
        // mayShift decides whether the shift is mentioned at all, canShift only whether a warning
        // stands under it. A partner's member gets the entry without that warning.
        if (mayShift(*m_run.battle, member)) {
            others.push_back({STATUSCHIP_LEADERSHIFT_TITLE, "icon_skillwindow_change.png",
                              member.leaderShift.description,
                              m_isPartners || canShift(*m_run.battle, member)
                                  ? ""
                                  : SKILL_ATTENTION_NONECONDITION.get()});
        }
        return others;
    }
    if (mayExceed(member)) {
        struct Kind {
            const rzresource::StringResource& title;
            const char* icon;
            const rzresource::StringResource& waits;
        };
        // By kind, of which the first has the number 1.
        static const Kind kKinds[]{
            {EXCEED_ATTRIBUTE_SKILL_WINDOW_TITLE, "icon_skillwindow_cho.png",
             EXCEED_ATTRIBUTE_SKILL_WAIT_ATTENTION},
            {EXCEED_TYPE_SKILL_WINDOW_TITLE, "icon_skillwindow_supertype.png",
             EXCEED_TYPE_SKILL_WAIT_ATTENTION},
            {EXCEED_MULTIPLE_SKILL_WINDOW_TITLE, "icon_skillwindow_ex.png",
             EXCEED_MULTIPLE_SKILL_WAIT_ATTENTION}};
        // Needs a kind from 1 to 3, as the table starts at index 0: kind 2 takes the second row. A
        // new kind needs its row at the matching place.
        const Kind& kind = kKinds[static_cast<size_t>(exceedKindOf(member)) - 1];
        const Skill& skill = member.exceedSkill();
        // That the skill is already active is told for both sides, that it still waits only for
        // own members.
        const char* const warning =
            skill.exceedSkillStatus == ExceedStatus::Active ? SKILL_USED_ATTENTION.get()
            : skill.exceedSkillStatus == ExceedStatus::Wait && !m_isPartners ? kind.waits.get()
                                                                             : "";
        const std::string notes = m_isPartners ? "" : exceedNotes(*m_run.battle, member);
        return {{kind.title, kind.icon, skill.description + notes, warning}};
    }
    // Reached only by a member with neither an explained change nor an exceed skill, since both
    // have returned before.
    if (member.hasVersusSkill) {
        return {{VERSUS_SKILL_WINDOW_TITLE, "icon_skillwindow_vs.png",
                 member.versusSkill.description + VERSUS_SKILL_WINDOW_CONDITION_TITLE.get() +
                     member.versusSkill.conditionDescription}};
    }
    // With an empty list only the window of the skill opens.
    return {};
}

void SkillWindow::openOther(const Actor& member, const Other& other) {
    HelpColumn column(kSkillWidth);
    column.addSpace(kSkillGap);
    column.add(createTitle(other.title, other.icon));
    column.addSpace(kSkillGap);
    column.addText(other.text, {.isCentred = true});
    addWarning(column, other.warning);
    if (other.stocksSlots) {
        column.addSpace(kSkillGap);
        column.add(createSlotStock(m_run.battle->field.allies, member));
    }
    auto* window = column.createWindow();
    const float half = window->getContentSize().height / 2;
    // Hangs 2 below the skill window: with m_bottom at 370 and a height of 60 the middle lies at
    // 338. m_bottom isn't moved on, so a second window gets the same upper edge and covers the
    // first until tick parts them.
    open(window, {UtilityForKorvel::getGameWindowCenter().x, m_bottom - 2 - half});
    m_others.emplace_back(window);
}

// The chip that has opened it closes it. The partner's can be read in a menu, the own ones also
// while he plays.
bool SkillWindow::mayStay() const {
    // For a partner's member the rule of the base class isn't asked at all; the panel alone
    // decides.
    return m_isPartners
               ? m_run.elements->find<PartnerPanel>() != nullptr
               : HelpWindow::mayStay() || m_run.logic->state() == DirectorState::CoopPartnerTurn;
}

void SkillWindow::tick() {
    HelpWindow::tick();
    constexpr int kHold = 2 * BattleRun::TICKS_PER_SECOND;
    constexpr int kFade = BattleRun::TICKS_PER_SECOND / 4;
    // A single window stays fully visible, and the count begins only where two share the place.
    if (m_others.size() < 2) {
        return;
    }
    // Seen, fading, hidden, coming again.
    const int tick = m_ticks++ % (2 * (kHold + kFade));
    // The share belongs to the second window and the first gets the rest, so the two add up to
    // kFade. At 60 ticks a second the hold would be 120, the fade 15 and the round 270: tick 125
    // gives 135 - 125 = 10, an opacity of 170 for the second and 85 for the first. From tick 255
    // on the share climbs again.
    const int share = std::clamp(
        tick < kHold + kFade ? kHold + kFade - tick : tick - 2 * kHold - kFade, 0, kFade);
    for (size_t i = 0; i < m_others.size(); ++i) {
        const int shown = i == 0 ? kFade - share : share;
        m_others[i]->setVisible(shown > 0);
        m_others[i]->setOpacity(static_cast<uint8_t>(255 * shown / kFade));
        m_others[i]->setBaseOpacity(static_cast<uint8_t>(255 * shown / kFade));
    }
}

}  // namespace Quest
