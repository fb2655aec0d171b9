#pragma once

#include "engine/Node.h"
#include "ui/stamina/StaminaMeal.h"

class MstLimitBreakItemModel;
class RZSlider;

// A kind of meat in the popup that recovers stamina, with a slider for how much is eaten.
class StaminaRecoveryPopupItem : public engine::Node {
public:
    // What one step of the slider means.
    struct Portion {
        int stamina = 0;
        int itemCount = 1;
    };

    // No more than "maxUses" can be chosen, since more make no sense.
    static StaminaRecoveryPopupItem* create(const MstLimitBreakItemModel& item,
                                            const Portion& portion, int maxUses, int touchPriority);

    bool init(const MstLimitBreakItemModel& item, const Portion& portion, int maxUses,
              int touchPriority);
    using Node::init;

    int64_t getItemId() const { return m_itemId; }
    int getUses() const;
    void setUses(int uses);
    int getStamina() const { return getUses() * m_portion.stamina; }
    int getItemCount() const { return getUses() * m_portion.itemCount; }
    StaminaDish getDish() const { return {m_portion.stamina, m_maxUses}; }

    // From then on the choice can only go down.
    void setIncreaseLocked(bool isLocked);
    void setSliderTouchEnabled(bool isEnabled);

private:
    int64_t m_itemId = 0;
    Portion m_portion;
    int m_maxUses = 0;
    RZSlider* m_slider = nullptr;  // a child
    bool m_isIncreaseLocked = false;
};
