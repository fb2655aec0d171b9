#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "battle/rules/Outcome.h"
#include "battle/run/Waits.h"

namespace engine {
class Sprite;
}
class RZMenuItemSprite;
class RZPopupWindow;

namespace Quest {

// Things that the player picks by tapping them, each with its number; those that he may not pick
// any more turn dark.
class PickGrid {
public:
    // What is picked has a frame around it, or is brighter than the others.
    enum class Look { Framed, Bright };
    // The pictures stand in the middle of their items. Of bright ones to pick one from, another one
    // takes its place.
    PickGrid(const std::vector<engine::Node*>& pictures, int most, Look look = Look::Framed);

    // For a row of the popup.
    const std::vector<RZMenuItemSprite*>& items() const { return m_items; }
    void toggle(int index);
    // Picks one from the start, without a sound; nothing where there is no such one.
    void pick(int index);
    // Holding one explains it instead of picking it.
    void explainBy(const std::function<void(int index)>& explain);
    // The one that was held is free again; true once.
    bool hasLetGo();
    // In the order in which they were picked.
    const std::vector<int>& picks() const { return m_picks; }
    bool isFull() const;

private:
    void refresh();

    std::vector<RZMenuItemSprite*> m_items;
    // Bright pictures, which tell by their light whether they are picked.
    std::vector<engine::Sprite*> m_lights;
    std::vector<int> m_picks;
    int m_most;
    bool m_isMoving;
    std::optional<int> m_held;
};

// Asks the player for what a skill does, once his party stands still. The battle waits.
class ChoicePopup : public BaseScreenElement {
public:
    ChoicePopup(BattleRun& run, Choice choice);

    void tick() override;
    bool message(const Message& message) override;

protected:
    // Null when there is nothing to choose; the choice is over then.
    virtual RZPopupWindow* build() = 0;
    // Nobody is there to choose.
    virtual void chooseAutomatically() = 0;

    // The question stays behind another one that is asked first.
    void ask(const std::string& text, std::function<void()> yes);
    bool isShown() const { return m_popup != nullptr; }
    void tell(const std::string& text) { ask(text, {}); }
    void finish();

    Choice m_choice;

private:
    // Several skills may ask at once; the player answers one after the other.
    bool isNext() const;
    void closeAlert();

    // Children.
    engine::Node* m_popup = nullptr;
    engine::Node* m_alert = nullptr;
    // Closes the alert as its last button does.
    std::function<void()> m_leaveAlert;
    bool m_isOpen = false;
    Waits::Hold m_wait;
};

}  // namespace Quest
