/*
 * Opens a narrow pop-up that explains one state: its icon on top, the text from helpTextOf below
 * it, and under that the icons of related states. The constructor fills a column from top to
 * bottom and then places the window by side. A copy of the state is kept, because tick goes on
 * reading it to step through the icons of a state that has several.
 */
#include "battle/signs/StateHelp.h"

#include "battle/actors/Actor.h"
#include "battle/bars/ShieldSign.h"
#include "battle/data/Contains.h"
#include "battle/signs/HelpColumn.h"
#include "battle/signs/StateHelpText.h"
#include "battle/signs/StateLook.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZGradientWindow.h"

namespace Quest {
namespace {

using K = StateKind;

constexpr float kHelpWidth = 150;
constexpr float kHelpGap = 3;
constexpr int kTicksOfHelp = 61;
// Icons of the states that another one is about.
constexpr float kOther = 45;
constexpr size_t kOthersInRow = 3;

// The look or the text of these is read from the bearer. The constructor gives up without one,
// which is why iconOf and addIcon may use the pointer unchecked for a barrier.
bool isKeptByEnemy(K kind) {
    return kind == K::ComboBarrier || kind == K::Charm || kind == K::CharmLock ||
           kind == K::EnemyParalysis;
}

// The animations of some leave room for the enemy below them, or aren't quite in their middle.
engine::Point shiftOf(K kind) {
    switch (kind) {
    case K::Delay:
    case K::DeadlyPoison:
    case K::EnemyGuts:
    case K::Counter:
    case K::Formidable:
    case K::EnemyParalysis:
    case K::BountyHead: return {-15, -50};
    case K::GainedTypes:
    case K::EnemyGainedTypes: return {2, 0};
    case K::DamageCutToAttack: return {2, -5};
    case K::HealingToDamage:
    case K::CureSlotToDamage: return {0, -3};
    case K::ComboBarrier: return {-5, -2};
    default: return {};
    }
}

SignFile iconOf(const AbnormalState& state, const Actor* bearer, size_t step) {
    if (state.abnormalState == K::ComboBarrier) {
        const ShieldSign::Look look = lookOfBarrier(*bearer);
        SignFile sign{look.animation + "_wait.ssd"};
        // Without a picture of its own the barrier keeps what its animation already holds in that
        // place.
        if (!look.picture.empty()) {
            sign.changes.emplace_back(look.placeholder, look.picture);
        }
        return sign;
    }
    const bool cutsDamage = state.abnormalState == K::DamageCut ||
                            state.abnormalState == K::EnemyDamageCut ||
                            state.abnormalState == K::CountedDamageCut;
    // The damage cuts show the animation of their coming and ignore the step; the others show the
    // one that stays.
    return cutsDamage ? lookOf(state).coming : lookOf(state, step).staying;
}

// The two that mean the same stand there once, and what has no icon not at all.
std::vector<K> othersOf(const AbnormalState& state) {
    std::vector<K> others;
    if (state.abnormalState != K::SpecificIcon) {
        return others;
    }
    for (const int number : state.targetAbnormalTypes) {
        const K kind = static_cast<K>(number);
        // The second kind is folded into the plain one before the search for duplicates, so a list
        // with both yields one icon.
        const K plain = kind == K::SecondAilmentDamageUp ? K::AilmentDamageUp : kind;
        const std::string icon = smallLookOf(plain);
        if (UtilityForFile::isExistFile(icon) && !contains(others, plain)) {
            others.push_back(plain);
        }
    }
    return others;
}

}  // namespace

StateHelp::StateHelp(BattleRun& run, const AbnormalState& state, const TeamStatus& status,
                     Team side, const Actor* bearer)
    : HelpWindow(run), m_state(state) {
    // Must come before anything that reads the bearer; no window is opened then.
    if (isKeptByEnemy(state.abnormalState) && !bearer) {
        end();
        return;
    }
    const BriefTexts brief;
    HelpColumn column(kHelpWidth);
    addIcon(column, bearer);
    column.addText(helpTextOf(state, status, bearer));
    addOthers(column);
    auto* window = column.createWindow();
    const float half = window->getContentSize().height / 2;
    // For the party the lower edge is fixed at 250, for the enemies the upper one at 430. A window
    // 100 high has its middle at 300 or at 380, so longer texts grow away from that edge.
    open(window, {85, side == Team::Allies ? 250 + half : 430 - half});
}

void StateHelp::addIcon(HelpColumn& column, const Actor* bearer) {
    engine::Sprite* base =
        UtilityForLayout::safeCreateForCCSprite("common_skillhelp_icon_base.png");
    base->setScale(m_state.abnormalState == K::ComboBarrier ? 1.4f : 1);
    const engine::Point middle = column.add(base);
    const SignFile icon = iconOf(m_state, bearer, m_step);
    // A barrier that takes damage says how much more.
    const Barrier* const shield =
        m_state.abnormalState == K::ComboBarrier &&
                bearer->abnormalState.barrier.kind == Barrier::Kind::Durability
            ? &bearer->abnormalState.barrier
            : nullptr;
    // Without a file m_icon stays null, and tick checks for that.
    if (!icon.file.empty()) {
        const engine::Point shift =
            shield ? engine::Point{-10, -2} : shiftOf(m_state.abnormalState);
        m_icon = addAnimation(column.node(), icon.file, 0, middle + shift, 1, icon.changes);
        keepMoving(m_icon);
    }
    if (shield) {
        addHealth(column, shield->count, shield->startCount);
    }
    column.addSpace(kHelpGap);
    column.add(UtilityForLayout::safeCreateForCCSprite("common_skillhelp_rope_end.png"));
    column.addSpace(kHelpGap);
}

void StateHelp::addOthers(HelpColumn& column) {
    const std::vector<K> others = othersOf(m_state);
    for (size_t i = 0; i < others.size(); ++i) {
        if (i % kOthersInRow == 0) {
            // Each new row first reserves its height; the icons are then placed by the column's
            // new lower edge.
            column.addSpace(kOther);
        }
        // The three places in a row have x = 30, 75 and 120, and the fourth icon starts again at
        // 30 one row lower.
        const engine::Point place{kHelpWidth / 5 + kOther * static_cast<float>(i % kOthersInRow),
                                  column.bottom() + kOther / 2};
        addPicture(column.node(), "common_skillhelp_icon_base.png", place, 0);
        keepMoving(addAnimation(column.node(), smallLookOf(others[i]), 0, place, 1));
    }
}

void StateHelp::tick() {
    HelpWindow::tick();
    // The counter stands last in the condition, so it runs only for a state with several steps and
    // an icon to change.
    if (m_state.abnormalState == K::SlotFactorChange && stepsOf(m_state) > 1 && m_icon &&
        ++m_ticks >= kTicksOfHelp) {
        m_ticks = 0;
        m_step = (m_step + 1) % stepsOf(m_state);
        // The frame is read before the animation is replaced and set again afterwards, so the next
        // icon takes over where the last one was.
        const int frame = m_icon->getCurrentFrame();
        const SignFile icon = lookOf(m_state, m_step).staying;
        m_icon->setAnimation(icon.file, 0, icon.changes);
        m_icon->stop();
        m_icon->specifyFrame(frame);
    }
}

}  // namespace Quest
