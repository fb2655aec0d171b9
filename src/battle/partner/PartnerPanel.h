#pragma once

#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"
#include "framework/core/WeakPointer.h"

namespace engine {
class ProgressTimer;
class Sprite;
}  // namespace engine

namespace Quest {

// The partner's crew, health and name in place of the player's own, as they were after the last
// turn. A tap on the field closes it.
class PartnerPanel : public BaseScreenElement {
public:
    explicit PartnerPanel(BattleRun& run);
    ~PartnerPanel() override;

    void tick() override;
    bool message(const Message& message) override;

private:
    void addName();
    void addHealth();
    void addChips();

    // The player's own elements, unseen meanwhile, and the partner's in their place.
    std::vector<WeakPointer<BaseScreenElement>> m_hidden;
    std::vector<WeakPointer<BaseScreenElement>> m_parts;
    Waits::Hold m_wait;
};

// Opens the partner's panel, and shows how much health he has.
class PartnerButton : public BaseScreenElement {
public:
    explicit PartnerButton(BattleRun& run);
    ~PartnerButton() override;

    void tick() override;
    bool message(const Message& message) override;

private:
    bool mayBeUsed() const;

    engine::Ref<engine::Sprite> m_button;
    engine::Ref<engine::ProgressTimer> m_health;
    engine::Ref<engine::ProgressTimer> m_extra;
};

}  // namespace Quest
