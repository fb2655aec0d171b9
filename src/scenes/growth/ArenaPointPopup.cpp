/*
 * Shows the skills of a character as rows with gauges and lets the player spread points among
 * them. The division holds the real state; plus, minus, reset and the automatic button change it
 * and then call show, which throws the rows of figures away and builds them again. The figures
 * don't jump: show only sets a speed, and update moves the shown points to the new ones frame by
 * frame. The buttons beside a skill sit in rows of their own that show leaves alone, so a held
 * button outlives the rebuilding. The result goes out through the callback once the popup has
 * removed itself.
 */
#include "scenes/growth/ArenaPointPopup.h"

#include <cmath>

#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/reinforce_result.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/reinforce_result.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/skill/SkillExplanations.h"
#include "ui/skill/SkillPopups.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using namespace rzlayout::reinforce_result;
using Division = ArenaPointDivision;
using engine::Node;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::reinforce_result;

namespace {

// The popup itself takes LIST, so the buttons on it get a priority of their own.
constexpr int kButtons = TouchPriority::LIST - 2;
// Shared by the row of buttons and the row of figures of a skill. Both are put where getPlace says
// and have to cover the same area, since their children are positioned for this size.
constexpr engine::Size kRowSize{222, 75};
// After so many seconds a press repeats itself.
constexpr float kHeldLong = 1;

}  // namespace

ArenaPointPopup* ArenaPointPopup::create(RZNormalScene& screen, const Record& character, int points,
                                         Chosen chosen) {
    return engine::make<ArenaPointPopup>(screen, character, points, std::move(chosen));
}

// The order matters: the division must exist before anything asks it for points, and m_rows and
// all buttons must exist before show, which fills the one and enables the others.
bool ArenaPointPopup::init(RZNormalScene& screen, const Record& character, int points,
                           Chosen chosen) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_character = character;
    m_chosen = std::move(chosen);
    m_division.emplace(Division::of(*character, points));
    setTouchPriority(TouchPriority::LIST);
    addBlackLayer();
    // Such a character has a third skill. The other background goes together with the shift of 85
    // that addButtons and getPlace add in the same case.
    const bool hasGp = character->piratesGpAbilityId > 0;
    m_window = safeCreateForCCSprite(hasGp ? REINFORCE_PIRATES_SKILL_BG.getFilename()
                                           : "UI_CharacterCommon_window_piratespoint_0.png");
    constexpr Point kBelowHeader{0, 25};
    addChildAt(this, m_window, UtilityForKorvel::getGameWindowCenter() - kBelowHeader);
    m_rows = Node::create();
    m_window->addChild(m_rows, 1);
    addButtons();
    for (int skill = 0; skill < Division::SKILLS; ++skill) {
        addSkillButtons(skill);
        // The counter starts at what the skill has already, so the first show works out a speed of
        // 0 and nothing counts up when the popup opens.
        m_counters[skill].points = static_cast<float>(m_division->getPoints(skill));
    }
    show();
    scheduleUpdate();
    UIAnimation::showPopup(m_window);
    return true;
}

void ArenaPointPopup::addButtons() {
    const engine::Size size = m_window->getContentSize();
    const float raised = m_character->piratesGpAbilityId > 0 ? 85 : 0;
    const float head = REINFORCE_PIRATES_SKILL_TITLE_NODE.getPoint().y + raised;
    constexpr float kTitleWidth = 120;
    // The title ends 12 right of the middle and the figure begins at 16. Each grows away from the
    // gap of 4 between them, however long it gets.
    addChildAt(
        m_window,
        RZTextArea::createTextAreaAutoResizeHeight(
            text::PIRATES_SKILL_TITLE, kTitleWidth,
            {.pattern = FontCodes::FONT_PATTERN_14, .alignment = FontCodes::FONT_ALIGNMENT_RIGHT}),
        {size.width / 2 + 12, head}, {1, 0.5f});
    // Empty for now: update writes the points left in each frame.
    m_left =
        RZLabelTTF::createWithColor("", FontCodes::FONT_PATTERN_16, FontCodes::FONT_COLOR_YELLOW);
    addChildAt(m_window, m_left, {size.width / 2 + 16, head}, {0, 0.5f});
    // The action comes in by reference, but the callback keeps a copy of it, because it runs long
    // after this call has ended.
    const auto add = [this](RZMenuItemSprite* item, const Point& place,
                            const std::function<void()>& action) {
        item->setTapGuardEnabled(false);
        item->enableTapAnimation();
        item->setPosition(place);
        item->setCallback([action] {
            SoundManager::playTapSE();
            action();
        });
        m_window->addChild(UtilityForLayout::packageCommonButton(item, kButtons), 2);
    };
    // Lets the division spread the points by itself; the player can still change the outcome with
    // plus and minus before he decides.
    add(RZMenuItemSprite::create(
            safeCreateForCCSprite(REINFORCE_PIRATES_SKILL_AUTO_BUTTON.getFilename())),
        REINFORCE_PIRATES_SKILL_AUTO_BUTTON.getPoint() + Point{0, raised}, [this] {
            m_division->divide();
            show();
        });
    const float foot = REINFORCE_PIRATES_SKILL_BUTTONS.getPoint().y;
    const auto createButton = [](const std::string& words) {
        return RZCommonButton::createMediumButton(words);
    };
    m_decide = createButton(rzresource::common::YES_STR);
    m_reset = createButton(text::PIRATES_SKILL_RESET);
    // Half a button plus 10 to either side of the middle: with a width of 100 the centres lie 60
    // left and 60 right, which leaves 20 between two buttons of equal width.
    const float shift = m_decide->getContentSize().width / 2 + 10;
    add(m_decide, {size.width / 2 - shift, foot}, [this] {
        // Callback and points are copied first, as removing the popup may destroy it along with
        // its members. After that line only the two copies are used.
        const auto chosen = m_chosen;
        const auto points = m_division->getDivided();
        removeFromParent();
        chosen(points);
    });
    add(m_reset, {size.width / 2 + shift, foot}, [this] {
        m_division->reset();
        show();
    });
    addChildAt(m_window,
               RZLabelTTF::createNormalFont(text::PIRATES_SKILL_NOTICE, FontCodes::FONT_PATTERN_12),
               {size.width / 2, REINFORCE_PIRATES_SKILL_BUTTONS_DESC.getCenterPoint().y});
}

// ---- the skills ---------------------------------------------------------------------------------

// The skills stand one after the other below the points, and higher if there is a third one.
Point ArenaPointPopup::getPlace(int skill) const {
    const float middle = m_window->getContentSize().width / 2;
    const float second = REINFORCE_PIRATES_SKILL_PASSIVE_SKILL_NODE.getPoint().y;
    const float raised = m_character->piratesGpAbilityId > 0 ? 85 : 0;
    // The third skill takes the place that the passive one has without it. If that place is at
    // 100, the passive skill stands at 185 when there is a third one, which then gets the 100.
    return skill == Division::ACTIVE
               ? Point{middle, REINFORCE_PIRATES_SKILL_ACTIVE_SKILL_NODE.getPoint().y + raised}
           : skill == Division::PASSIVE ? Point{middle, second + raised}
                                        : Point{middle, second};
}

// Runs once for each skill, from init. A skill without levels gets no buttons and keeps its two
// null pointers in m_changes; show leaves such a skill out by the same test, so addRow doesn't
// meet them.
void ArenaPointPopup::addSkillButtons(int skill) {
    if (m_division->getSkill(skill).levels.empty()) {
        return;
    }
    Node* row = Node::create();
    row->setContentSize(kRowSize);
    addChildAt(m_window, row, getPlace(skill));
    row->setZOrder(2);
    const auto add = [row](const rzlayout::Layout& layout) {
        RZMenuItemSprite* item =
            RZMenuItemSprite::create(safeCreateForCCSprite(layout.getFilename()));
        item->setTapGuardEnabled(false);
        item->enableTapAnimation();
        item->setPosition(layout.getPoint());
        row->addChild(UtilityForLayout::packageCommonButton(item, kButtons));
        return item;
    };
    add(REINFORCE_PIRATES_SKILL_DESCRIPTION_BUTTON)->setCallback([this, skill] { explain(skill); });
    // Makes a minus or a plus button. Its handlers hold skill and isMore by value, since they are
    // called when this function is long over.
    const auto addChange = [&](const rzlayout::Layout& layout, bool isMore) {
        RZMenuItemSprite* item = add(layout);
        // The start of a touch sets the clock going and its end stops the repeating. The callback
        // serves the short tap alone: after a second or more, repeat has made its changes already,
        // and letting go would add one too many.
        item->setBeginTapTarget([this, skill, isMore] { press(skill, isMore); });
        item->setEndTapTarget([this] { unschedule(&ArenaPointPopup::repeat); });
        item->setCallback([this] {
            if (m_heldFor < kHeldLong) {
                change();
            }
        });
        return item;
    };
    // Minus first, plus second: addRow takes the pair apart in this order.
    m_changes[skill] = {addChange(REINFORCE_PIRATES_SKILL_DECREASE_BUTTON, false),
                        addChange(REINFORCE_PIRATES_SKILL_INCREASE_BUTTON, true)};
}

// Brings rows, speeds and buttons in line with the division, and so has to follow each change of
// it.
void ArenaPointPopup::show() {
    // The labels and gauges that the counters point to go away here. addRow sets new pointers for
    // every skill with levels within this same call, before update can use the old ones.
    m_rows->removeAllChildren();
    for (int skill = 0; skill < Division::SKILLS; ++skill) {
        if (!m_division->getSkill(skill).levels.empty()) {
            constexpr float kSeconds = 0.25f;
            Counter& counter = m_counters[skill];
            // Whatever the distance, it is covered in a quarter of a second: from 10 shown to 15
            // given makes 20 points a second, and back from 15 to 10 makes -20. A change on the
            // way starts from the points shown at that moment.
            counter.perSecond =
                (static_cast<float>(m_division->getPoints(skill)) - counter.points) / kSeconds;
            addRow(skill);
        }
    }
    m_decide->setEnabled(m_division->canDecide());
    const auto& given = m_division->getDivided();
    m_reset->setEnabled(std::ranges::any_of(given, [](int points) { return points > 0; }));
}

// Builds the row for the present state and hands its labels and its gauge to the counter. The
// skill must have levels, and its buttons must have been made.
void ArenaPointPopup::addRow(int skill) {
    const auto& levels = m_division->getSkill(skill).levels;
    Node* row = Node::create();
    row->setContentSize(kRowSize);
    addChildAt(m_rows, row, getPlace(skill));
    const int level = m_division->getLevel(skill);
    const int points = m_division->getPoints(skill);
    const int given = m_division->getDivided()[skill];
    const bool isFull = m_division->getRoom(skill) == 0;

    // At level 0 the text of level 1 is shown, so the player sees what the first level would
    // bring. Without a result the row simply has neither text nor seconds.
    const std::optional<SkillInfo> info =
        skill == Division::ACTIVE
            ? SkillInfo::piratesActiveSkill(m_character->piratesActiveSkillId, std::max(level, 1))
        : skill == Division::PASSIVE
            ? SkillInfo::piratesPassiveSkill(m_character->piratesPassiveSkillId, std::max(level, 1))
            : SkillInfo::piratesGpAbility(m_character->piratesGpAbilityId, std::max(level, 1));
    if (info) {
        RZSlideText* words = RZSlideText::create(
            skill == Division::GRAND_PARTY ? info->effectDescription : info->description,
            {.width = 200, .height = 18, .pattern = FontCodes::FONT_PATTERN_12});
        words->startInnerScheduler();
        addChildAt(row, words, {kRowSize.width / 2, 42});
    }
    Counter& counter = m_counters[skill];
    // Compares with the level of the last show and stores the new one in the same step. From 2 to
    // 3 counts as risen, from 3 to 2 doesn't. The counter begins at INT_MAX, so nothing bounces
    // when the popup opens.
    const bool hasRisen = level > std::exchange(counter.level, level);
    const auto addRisen = [row, hasRisen](const std::string& words, const Point& at,
                                          FontCodes::FONT_COLOR color) {
        Node* const label = RZLabelTTF::createWithColor(words, FontCodes::FONT_PATTERN_12, color);
        addChildAt(row, label, at);
        if (hasRisen) {
            UIAnimation::buttonPushAction(label);
        }
    };
    const auto colorOf = [](bool isNew) {
        return isNew ? FontCodes::FONT_COLOR_YELLOW : FontCodes::FONT_COLOR_NORMAL;
    };
    // The level without the points given in this popup: with 120 points, 20 of them given, it is
    // the level for 100. If the present level is higher, it is written in yellow.
    const int levelBefore = m_division->getLevel(skill, points - given);
    const bool isActive = skill == Division::ACTIVE;
    const Layout& most = isActive ? REINFORCE_PIRATES_SKILL_ACTIVE_SKILL_LEVEL_MAX
                                  : REINFORCE_PIRATES_SKILL_PASSIVE_SKILL_LEVEL_MAX;
    if (isFull) {
        addChildAt(row, safeCreateForCCSprite(most.getFilename()), most.getPoint());
    } else {
        addRisen(formatText(text::PIRATES_SKILL_NOTICE_FRICTION.get(), level,
                            static_cast<int>(levels.size())),
                 most.getPoint(), colorOf(level > levelBefore));
    }
    if (isActive && info) {
        // The same skill at the level before the giving, needed only to see whether the seconds
        // have changed and deserve the yellow.
        const auto before = SkillInfo::piratesActiveSkill(m_character->piratesActiveSkillId,
                                                          std::max(levelBefore, 1));
        constexpr Point kSeconds{206, 63};
        // The two forms need different times.
        addRisen(m_character->hasVersusChildCharacters
                     ? "-"
                     : std::to_string(SkillPopups::getChargeIntervalTime(*m_character,
                                                                         info->chargeIntervalTime)),
                 kSeconds,
                 colorOf(before && before->chargeIntervalTime != info->chargeIntervalTime));
    }
    // The three children that the counter refers to have to be in place before showPoints is
    // called further down, as it writes to all of them.
    counter.label = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_12);
    addChildAt(row, counter.label, {100, 25});
    counter.given =
        RZLabelTTF::createWithColor("", FontCodes::FONT_PATTERN_12, FontCodes::FONT_COLOR_YELLOW);
    addChildAt(row, counter.given, {160, 25});

    Sprite* ground = safeCreateForCCSprite(REINFORCE_PIRATES_SKILL_PROGRESS_BAR_BG.getFilename());
    addChildAt(row, ground, {kRowSize.width / 2, 11});
    auto* gauge =
        UtilityForLayout::createProgressTimerFromRZLayout(REINFORCE_PIRATES_SKILL_PROGRESS_BAR);
    const engine::Size size = ground->getContentSize();
    addChildAt(ground, gauge, {size.width / 2, size.height / 2});
    counter.gauge = gauge;
    showPoints(skill);

    const auto& [less, more] = m_changes[skill];
    // Minus works only while the skill holds points given here, so earlier ones can't be taken
    // away. Plus needs room in the skill and points that are left.
    for (const auto& [button, isEnabled] :
         {std::pair{less, given > 0}, {more, !isFull && m_division->getLeft() > 0}}) {
        button->setEnabled(isEnabled);
        button->setColor(isEnabled ? engine::Color3{255, 255, 255} : engine::Color3{128, 128, 128});
    }
}

// Writes the points that the counter shows at the moment, not those of the division, so that
// update can call it for each step on the way.
void ArenaPointPopup::showPoints(int skill) {
    const auto& levels = m_division->getSkill(skill).levels;
    const Counter& counter = m_counters[skill];
    const int points = static_cast<int>(std::lround(counter.points));
    const int before = m_division->getPoints(skill) - m_division->getDivided()[skill];
    counter.given->setString(
        formatText(text::PIRATES_SKILL_NOTICE_INCREASE_POINT.get(), points - before));
    const int level = m_division->getLevel(skill, points);
    // Has to come before levels[level] is read: at the last level there is no further entry, and
    // the gauge just stays full.
    if (level >= std::ssize(levels)) {
        counter.label->setString(text::PIRATES_SKILL_NOTICE_FRICTION_MAX.get());
        counter.gauge->setPercentage(100);
        return;
    }
    // The entries are used as running totals. With {100, 250} and 130 points the level is 1, start
    // is 100 and whole is 150: the label gets 30 and 150, the gauge stands at 20 percent. whole is
    // at least 1, which keeps the division from a zero.
    const int start = level > 0 ? levels[level - 1] : 0;
    const int whole = std::max(levels[level] - start, 1);
    counter.label->setString(
        formatText(text::PIRATES_SKILL_NOTICE_FRICTION.get(), points - start, whole));
    counter.gauge->setPercentage(100 * static_cast<float>(points - start) /
                                 static_cast<float>(whole));
}

void ArenaPointPopup::update(float dt) {
    int left = m_division->getLeft();
    for (int skill = 0; skill < Division::SKILLS; ++skill) {
        Counter& counter = m_counters[skill];
        // The gauge is null as long as addRow hasn't run for the skill, which is the case for one
        // without levels.
        if (!counter.gauge) {
            continue;
        }
        const auto goal = static_cast<float>(m_division->getPoints(skill));
        if (counter.points != goal) {
            const auto levelOf = [&] {
                return m_division->getLevel(skill, static_cast<int>(std::lround(counter.points)));
            };
            const int level = levelOf();
            const float next = counter.points + counter.perSecond * dt;
            // A step that would pass the goal ends on it: from 14.9 towards 15, a step of 0.3
            // gives 15 and not 15.2. As the goal is hit exactly, the comparison of floats above
            // does come to an end.
            counter.points = counter.perSecond > 0 ? std::min(next, goal) : std::max(next, goal);
            // Only a rise is heard. The fanfare before is cut off, so that levels gained in quick
            // succession don't sound over each other.
            if (levelOf() > level) {
                SoundManager::stopSE(m_fanfare);
                m_fanfare = SoundManager::playSE("se_fanfare_charracter_up.ogg");
            }
            showPoints(skill);
        }
        // Points on their way to a gauge still count as left, so this figure falls while the gauge
        // rises. With 5 left, a goal of 20 and 17 shown, it reads 8. After a reset the difference
        // is negative and the figure climbs instead.
        left += static_cast<int>(goal - std::round(counter.points));
    }
    m_left->setString(std::to_string(std::max(left, 0)));
}

// ---- the change ---------------------------------------------------------------------------------

void ArenaPointPopup::press(int skill, bool isMore) {
    constexpr float kInterval = 0.1f;
    SoundManager::playTapSE();
    // repeat and change aren't told which button is meant, so it is remembered here.
    m_pressed = {skill, isMore};
    m_heldFor = 0;
    schedule(&ArenaPointPopup::repeat, kInterval);
}

// Comes about every 0.1 seconds while a button is held. The first calls only add up the time; once
// a full second is reached, each further call makes a change.
void ArenaPointPopup::repeat(float dt) {
    m_heldFor += dt;
    if (m_heldFor >= kHeldLong) {
        change();
    }
}

void ArenaPointPopup::change() {
    const auto [skill, isMore] = m_pressed;
    // A copy to compare with afterwards. If nothing has moved, for example while plus is held with
    // no points left, the rows aren't built again.
    const auto before = m_division->getDivided();
    isMore ? m_division->add(skill) : m_division->take(skill);
    if (m_division->getDivided() == before) {
        return;
    }
    show();
}

void ArenaPointPopup::explain(int skill) {
    // Read with the number of the skill, so the order must match those numbers. The call below
    // needs its leading colons: inside the class the plain name would find this method and not the
    // free function.
    const Explained what[] = {Explained::ActiveSkill, Explained::PassiveSkill,
                              Explained::GrandParty};
    SoundManager::playTapSE();
    ::explain(*m_screen, ShownCharacter(m_character, 0),
              {.what = what[skill], .hidesArenaLevel = true});
}

// The key is marked as dealt with and the popup stays, which leaves the decide button as the way
// out.
void ArenaPointPopup::keyBackClicked() {
    // Without a decision the points would be lost.
    BackKeyExecuteStatus::instance()->setIsDone(true);
}
