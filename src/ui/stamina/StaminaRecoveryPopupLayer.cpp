/*
 * Lets the player choose how much meat to eat, sends the meal and reports back through the
 * outcomes. What differs between kinds of stamina comes from the plan. init builds the choice, and
 * update then reads the sliders each frame to refresh the values, the notice, the title and the
 * yes button. eat takes the popup away and asks the server, and eaten shows the result or gives
 * up. m_popup and m_isEaten together tell how far things have come, and the back key goes by them.
 */
#include "ui/stamina/StaminaRecoveryPopupLayer.h"

#include <algorithm>
#include <ranges>

#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/WeakPointer.h"
#include "sound/SoundManager.h"
#include "text/stamina_recovery_popup.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/stamina_recovery_popup.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/stamina/ValueChangeRow.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace layout = rzlayout::stamina_recovery_popup;
using namespace rzresource::stamina_recovery_popup;

namespace {

enum Tag { TAG_YES = 1, TAG_NO };
constexpr int kAllowanceGap = 4;

}  // namespace

StaminaRecoveryPopupLayer* StaminaRecoveryPopupLayer::create(StaminaRecoveryPlan plan,
                                                             Outcomes outcomes, int priority) {
    return engine::make<StaminaRecoveryPopupLayer>(std::move(plan), std::move(outcomes), priority);
}

bool StaminaRecoveryPopupLayer::init(StaminaRecoveryPlan plan, Outcomes outcomes, int priority) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    // The plan, the outcomes and the priority must be in place before createChoice, which reads
    // all three.
    m_plan = std::move(plan);
    m_outcomes = std::move(outcomes);
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();
    m_popup = createChoice();
    addChild(m_popup, 1);
    UIAnimation::showPopup(m_popup);
    // Called once by hand, so that the values and the yes button are right before the first frame
    // is drawn.
    update(0);
    scheduleUpdate();
    return true;
}

// ---- the choice ---------------------------------------------------------------------------------

RZPopupWindow* StaminaRecoveryPopupLayer::createChoice() {
    constexpr int kMargin = RZPopupWindow::MARGIN;
    constexpr int kTitleWidth = 268;
    const bool hasAllowance = m_plan.allowance != StaminaRecoveryPlan::NO_ALLOWANCE;
    // The popup grows from the bottom up, so the buttons come first and the title last.
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(getTouchPriority() - 2);
    popup->addYesNoButton({this, &StaminaRecoveryPopupLayer::eat},
                          {this, &StaminaRecoveryPopupLayer::cancel}, TAG_YES, TAG_NO);
    popup->addHeight(kMargin);
    popup->addLabel(m_plan.question);
    popup->addHeight(4);
    m_limitNotice = RZLabelTTF::createWithColor(m_plan.limitNotice, FontCodes::FONT_PATTERN_9,
                                                FontCodes::FONT_COLOR_RED);
    // The notice always takes its place in the popup, and update only shows or hides it, so the
    // height stays the same.
    popup->addItem(m_limitNotice);
    popup->addHeight(2);
    m_values = ValueChangeRow::create(
        m_plan.name, ValueChangeRow::staminaLook(m_plan.hasWideDigits, hasAllowance));
    popup->addItem(m_values);
    popup->addHeight(kMargin);
    popup->addItem(createItems());
    popup->addHeight(hasAllowance ? kAllowanceGap : kMargin);
    if (m_plan.timeUntilFull) {
        addTime(popup);
    }
    if (hasAllowance) {
        addAllowance(popup);
    }
    m_title = popup->createSlideText(titleText(), kTitleWidth, FontCodes::FONT_COLOR_NORMAL,
                                     FontCodes::FONT_PATTERN_16_B);
    popup->addItem(m_title);
    popup->addHeight(kMargin);
    popup->resizeHeight();
    return popup;
}

engine::Node* StaminaRecoveryPopupLayer::createItems() {
    // What can still be recovered is bounded by the limit and by the day's allowance, whichever is
    // nearer.
    const int room = std::min(m_plan.limit - m_plan.current(), m_plan.allowance);
    std::vector<StaminaDish> dishes;
    // The first kind comes to stand on top.
    const auto kinds = MstLimitBreakItemModel::getAllStaminaRecoverItemModels();
    for (const MstLimitBreakItemModel& kind : std::views::reverse(kinds)) {
        const auto portion = m_plan.portionOf(kind);
        // An exact plan rounds down and the others round up. With room for 25 and portions of 10,
        // that is 2 uses or 3, the third being partly lost.
        const int rest = m_plan.isExact ? 0 : portion.stamina - 1;
        // A portion without stamina would divide by zero, and a player at or above the limit has
        // no room. Both get 0 uses.
        const int uses = portion.stamina > 0 && room > 0 ? (room + rest) / portion.stamina : 0;
        if (auto* item =
                StaminaRecoveryPopupItem::create(kind, portion, uses, getTouchPriority() - 1)) {
            // Both lists grow together, so that an index in the meal below means the same row in
            // m_items.
            m_items.push_back(item);
            dishes.push_back(item->getDish());
        }
    }
    // Only a player who lacks something gets a choice made for him: 20 needed and 8 there asks for
    // 12. Otherwise 0 or less is passed, and all sliders start at 0.
    const std::vector<int> meal =
        chooseStaminaMeal(dishes, m_plan.needed > 0 ? m_plan.needed - m_plan.current() : 0);

    engine::ColorLayer* const box = engine::ColorLayer::create({0, 0, 0, 255});
    engine::Size size;
    const auto stack = [&](engine::Node* row) {
        row->setAnchorPoint({0.5f, 0});
        row->setPosition({size.width / 2, size.height});
        box->addChild(row);
        size.height += row->getContentSize().height;
    };
    for (size_t i = 0; i < m_items.size(); ++i) {
        m_items[i]->setUses(meal[i]);
        // The width has to grow before the row is stacked, because stack centres it on the width
        // reached so far.
        size.width = std::max(size.width, m_items[i]->getContentSize().width);
        if (i > 0) {
            stack(UtilityForLayout::createSpriteFromRZLayout(layout::ITEM_SEPARATOR_SPRITE));
        }
        stack(m_items[i]);
    }
    box->setContentSize(size);
    return box;
}

void StaminaRecoveryPopupLayer::addTime(RZPopupWindow* popup) {
    engine::Sprite* const band =
        UtilityForLayout::createSpriteFromRZLayout(layout::STAMINA_REVOVER_TIME_BG);
    RZLabelTTF* time = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_12);
    time->setPosition(UtilityForKorvel::getNodeCenter(band->getContentSize()));
    LiveText::keep(time, [this, band] {
        const int64_t left = m_plan.timeUntilFull();
        // The band goes away when stamina is full and there is nothing left to wait for.
        band->setVisible(left > 0);
        // Hours, minutes and seconds: 3725 gives 1, 2 and 5.
        return formatText(STAMINA_TIME_LEFT.get(), left / 3600, left / 60 % 60, left % 60);
    });
    band->addChild(time);
    // The middle of the band, taken from the height before the band is added. The jewel button
    // uses it too and so lies on the same line.
    const auto y = static_cast<float>(popup->getHeight()) + band->getContentSize().height / 2;
    popup->addItem(band);
    // The button is there only when the caller can handle it, and the band then moves to the left
    // edge to make room.
    if (m_outcomes.useJewel) {
        constexpr float kLeft = 20;
        band->setAnchorPoint({0, 0.5f});
        band->setPosition({kLeft, y});
        RZMenuItemSprite* jewel =
            UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout::MAGIC_STONE_BUTTON);
        jewel->setPositionY(y);
        jewel->enableTapAnimation();
        jewel->setCallback({this, &StaminaRecoveryPopupLayer::useJewel});
        popup->addChild(
            UtilityForLayout::packageCommonButton(jewel, popup->getMenuButtonPriority()));
    }
    popup->addHeight(RZPopupWindow::MARGIN);
}

void StaminaRecoveryPopupLayer::addAllowance(RZPopupWindow* popup) {
    constexpr int kWidth = 268;
    constexpr float kSide = 8;
    popup->addSlideText(TRAIL_RECOVERABLE_TRAIL_STAMINA_NOTE, kWidth);
    popup->addHeight(kAllowanceGap);
    engine::Sprite* const band =
        UtilityForLayout::createSpriteFromRZLayout(layout::STAMINA_REVOVER_TIME_BG);
    const float middle = band->getContentSize().height / 2;
    RZLabelTTF* name = RZLabelTTF::createNormalFont(TRAIL_RECOVERABLE_TRAIL_STAMINA_TITLE,
                                                    FontCodes::FONT_PATTERN_12);
    name->setAnchorPoint({0, 0.5f});
    name->setPosition({kSide, middle});
    // Unlike the time, this text is fixed, since the allowance in the plan doesn't change while
    // the popup is open.
    RZLabelTTF* count = RZLabelTTF::createNormalFont(
        formatText("%d/%d", m_plan.allowance, m_plan.allowanceOfDay), FontCodes::FONT_PATTERN_12);
    count->setAnchorPoint({1, 0.5f});
    count->setPosition({band->getContentSize().width - kSide, middle});
    band->addChild(name);
    band->addChild(count);
    popup->addItem(band);
    popup->addHeight(kAllowanceGap);
}

std::string StaminaRecoveryPopupLayer::titleText() const {
    // With 30 needed and 10 there, the title names the 20 missing. If stamina grows to 30
    // meanwhile, the usual title takes over.
    const int missing = m_plan.needed - m_plan.current();
    return m_plan.needed > 0 && missing > 0 ? formatText(m_plan.shortageFormat, missing)
                                            : m_plan.title;
}

int StaminaRecoveryPopupLayer::chosenStamina() const {
    int stamina = m_plan.current();
    for (const StaminaRecoveryPopupItem* item : m_items) {
        // Each row adds up to the limit at most: 95 and a portion of 10 end at 100 when that is
        // the limit. The outer max keeps a player who already has 110 from dropping to 100.
        stamina = std::max(stamina, std::min(stamina + item->getStamina(), m_plan.limit));
    }
    return stamina;
}

void StaminaRecoveryPopupLayer::update(float) {
    // The labels and sliders used below went away with the popup, so nothing may be read from them
    // after eating.
    if (m_isEaten) {
        return;
    }
    if (m_plan.isExact) {
        // This must come before chosenStamina, as it may push sliders back and so change the sum.
        lockAtLimit();
    }
    const int now = m_plan.current();
    const int after = chosenStamina();
    m_values->show(now, after,
                   after >= m_plan.limit    ? FontCodes::FONT_COLOR_RED
                   : after > m_plan.maximum ? FontCodes::FONT_COLOR_ORANGE
                                            : FontCodes::FONT_COLOR_NORMAL);
    m_limitNotice->setVisible(after >= m_plan.limit);
    // At the limit, or with all sliders at 0, eating would change nothing, so yes is disabled.
    m_popup->getButtonByTag(TAG_YES)->setEnabled(after != now);
    // The title is replaced only when its words change, since its scrolling would otherwise be
    // started again each frame.
    if (std::string title = titleText(); title != m_title->getText()) {
        m_title->setText(title);
        m_title->startInnerScheduler();
    }
}

void StaminaRecoveryPopupLayer::lockAtLimit() {
    const int room = std::min(m_plan.limit - m_plan.current(), m_plan.allowance);
    int left = room;
    // Rows are served in order, and the later ones give way. With room for 5, a first row at 2
    // steps of 2 leaves 1, so a second row at 3 steps of 1 is set back to 1.
    for (StaminaRecoveryPopupItem* item : m_items) {
        // Two sliders can be moved at once.
        if (const int points = std::max(item->getDish().staminaPerUse, 1);
            item->getStamina() > left) {
            item->setUses(left / points);
        }
        left -= item->getStamina();
    }
    // This needs a pass of its own, because what is left is known only after all rows are counted.
    // A row is locked when not even one more of its steps fits, and freed when the player takes
    // something back.
    for (StaminaRecoveryPopupItem* item : m_items) {
        item->setIncreaseLocked(left < std::max(item->getDish().staminaPerUse, 1));
    }
}

// ---- the meal -----------------------------------------------------------------------------------

void StaminaRecoveryPopupLayer::eat() {
    SoundManager::playTapSE();
    UserItems::Meal meal;
    // The choice must be gathered before the popup is removed, because the sliders belong to it.
    // Kinds with nothing chosen are left out of the request.
    for (StaminaRecoveryPopupItem* item : m_items) {
        if (item->getItemCount() > 0) {
            meal[item->getItemId()] = item->getItemCount();
        }
    }
    // From here update stands still. Until eaten sets a new popup, the back key is taken but has
    // no effect.
    m_isEaten = true;
    m_popup->removeFromParent();
    m_popup = nullptr;
    // Two requests count as one: the meal, then the new numbers of meat. If the meal fails, the
    // second isn't sent; if only the second fails, the result is still a success, because the meal
    // has been eaten.
    const auto request = [&](RZHttpAgent& agent, auto done) {
        m_plan.eat(agent, meal, [done](RZHttpAgent& same, ASYNC_RESULT result) {
            if (result != ASYNC_RESULT_SUCCESS) {
                done(same, result);
                return;
            }
            // Should the counts not come, the next start brings them.
            UserDataManager::getInstance().syncUserStaminaRecoveryMeatItems(
                same,
                [done](RZHttpAgent& last, ASYNC_RESULT) { done(last, ASYNC_RESULT_SUCCESS); });
        });
    };
    askServer(this, request, [this](ASYNC_RESULT result) { eaten(result); });
}

void StaminaRecoveryPopupLayer::eaten(ASYNC_RESULT result) {
    if (result != ASYNC_RESULT_SUCCESS) {
        // The choice is already gone, so a failed meal ends the layer as cancelled instead of
        // returning to the sliders.
        end(m_outcomes.cancelled);
        return;
    }
    const auto leave = [this] { tapped(m_outcomes.recovered); };
    // With m_popup set again the back key works once more, and does the same as the button.
    m_popup = UtilityForPopup::createNoTitleLabelOnlyOKPopup(m_plan.recovered, leave,
                                                             getTouchPriority() - 1);
    addChild(m_popup, 1);
    UIAnimation::sliding(m_popup);
}

void StaminaRecoveryPopupLayer::tapped(const std::function<void()>& outcome) {
    SoundManager::playTapSE();
    end(outcome);
}

void StaminaRecoveryPopupLayer::end(const std::function<void()>& outcome) {
    // Removing the layer may destroy it along with the outcome, which is one of its members, so a
    // copy is called afterwards.
    const auto called = outcome;
    removeFromParent();
    if (called) {
        called();
    }
}

void StaminaRecoveryPopupLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_popup) {
        // Once the meal is eaten, leaving by the key must count as recovered, or the caller
        // wouldn't learn of the new stamina.
        tapped(m_isEaten ? m_outcomes.recovered : m_outcomes.cancelled);
    }
}
