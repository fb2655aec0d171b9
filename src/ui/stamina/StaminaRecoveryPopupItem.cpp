/*
 * Shows one kind of meat with its picture, name, slider and count, and turns steps of the slider
 * into stamina and pieces. The slider itself holds the choice; uses, stamina and pieces are worked
 * out from it whenever they are asked for. The upper bound is settled once in init and limits
 * later changes. The popup around it sets the uses and locks the increase to keep all rows
 * together within its limit.
 */
#include "ui/stamina/StaminaRecoveryPopupItem.h"

#include <algorithm>

#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/stamina_recovery_popup.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZSlider.h"

namespace {

// More pieces than this don't count towards the choice, though the text still gets the full number
// owned.
constexpr int kMostItems = 9999;

}  // namespace

StaminaRecoveryPopupItem* StaminaRecoveryPopupItem::create(const MstLimitBreakItemModel& item,
                                                           const Portion& portion, int maxUses,
                                                           int touchPriority) {
    return engine::make<StaminaRecoveryPopupItem>(item, portion, maxUses, touchPriority);
}

bool StaminaRecoveryPopupItem::init(const MstLimitBreakItemModel& item, const Portion& portion,
                                    int maxUses, int touchPriority) {
    constexpr float kSide = 15;
    constexpr float kMargin = 10;
    constexpr int kNameHeight = 16;
    constexpr engine::Color3 kMissing{128, 128, 128};
    m_itemId = item.uniqueId;
    m_portion = portion;
    const int owned = UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(m_itemId);
    // The lower of what makes sense and what the stock allows: 7 pieces at 2 a step make 3 steps,
    // even if 10 were asked for. The item count of a portion must not be 0.
    m_maxUses = std::min(maxUses, std::min(owned, kMostItems) / portion.itemCount);
    m_slider = RZSlider::create(true);
    engine::Sprite* icon = UtilityForLayout::safeCreateForCCSprite(item.thumbnailImageFileName);
    // Grey means that the stock isn't enough for a single step, such as one piece where two are
    // needed. A row can be disabled without being grey when nothing more can be recovered.
    if (owned < portion.itemCount) {
        icon->setColor(kMissing);
    }
    m_slider->setMaximumValue(static_cast<float>(m_maxUses));
    m_slider->setEnabled(m_maxUses > 0);
    m_slider->setSliderTouchPriority(touchPriority);

    RZLabelTTF* count = RZLabelTTF::createNormalFont("0", FontCodes::FONT_PATTERN_13);
    // The choice is read anew each time the text is made, while the number owned stays as it was
    // when the row was built.
    LiveText::keep(count, [this, owned] {
        return formatText(rzresource::stamina_recovery_popup::ITEM_SLIDER_VALUE.get(),
                          getItemCount(), m_maxUses * m_portion.itemCount, owned);
    });
    const engine::Size& picture = icon->getContentSize();
    const engine::Size& bar = m_slider->getContentSize();
    RZSlideText* name = RZSlideText::create(item.name, {.width = static_cast<int>(bar.width),
                                                        .height = kNameHeight,
                                                        .pattern = FontCodes::FONT_PATTERN_13});
    name->startInnerScheduler();

    const float textHeight = count->getContentSize().height;
    // The height follows the taller side: a picture of 60 beside a bar of 20, a count of 14 and a
    // name of 16 gives 60 + 20 = 80.
    const engine::Size size{
        picture.width + kSide + kMargin + bar.width + kSide,
        std::max(picture.height, bar.height + textHeight + static_cast<float>(kNameHeight)) +
            2 * kMargin};
    setContentSize(size);
    const float left = picture.width + kSide + kMargin;
    icon->setPosition({picture.width / 2 + kSide, size.height / 2});
    m_slider->setPosition({left, kMargin});
    count->setAnchorPoint({0.5f, 0});
    count->setPosition({left + bar.width / 2, kMargin + bar.height});
    name->setAnchorPoint({0, 1});
    name->setPosition({left, size.height - kMargin});
    addChild(icon);
    addChild(m_slider);
    addChild(name);
    addChild(count);
    return true;
}

int StaminaRecoveryPopupItem::getUses() const {
    // A slider between two steps counts as the lower one.
    return static_cast<int>(m_slider->getValue());
}

void StaminaRecoveryPopupItem::setUses(int uses) {
    // The caller may pass too much or a negative number; the popup does so when nothing is left
    // for this row.
    m_slider->setValue(static_cast<float>(std::clamp(uses, 0, m_maxUses)));
}

void StaminaRecoveryPopupItem::setIncreaseLocked(bool isLocked) {
    // The popup calls this on every update, so the slider is touched only when the state changes,
    // and not at all when there is nothing to choose.
    if (m_maxUses > 0 && isLocked != m_isIncreaseLocked) {
        m_isIncreaseLocked = isLocked;
        m_slider->setIncreaseEnabled(!isLocked);
        m_slider->setIncreaseDisabledValue(isLocked ? 0
                                                    : static_cast<float>(m_maxUses - getUses()));
    }
}

void StaminaRecoveryPopupItem::setSliderTouchEnabled(bool isEnabled) {
    m_slider->setTouchEnabled(isEnabled);
    m_slider->getControl()->setTouchEnabled(isEnabled);
}
