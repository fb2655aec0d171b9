#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "ui/animation/UIAnimation.h"

class RZPopupWindow;

namespace engine {
class Sprite;
}

namespace Quest {

// The band with a page's name, as the screens have it from which the quest was chosen.
engine::Sprite* createMenuTitle(const BattleRun& run, const std::string& text);

// A page over the battle; only the player's own turn waits for it. It slides in, takes one answer,
// slides out and makes room for what follows.
class BattleMenu : public BaseScreenElement {
public:
    void tick() override;
    bool message(const Message& message) override;

protected:
    // Where a high popup leaves room for the title.
    static constexpr engine::Point BELOW_TITLE{160, 204};
    // Above the page's own buttons.
    static constexpr int EXPLANATION_PRIORITY = -129;

    explicit BattleMenu(BattleRun& run, const std::string& title = {}, float titleRaise = 0);

    // Nothing happens without a node, as when a popup could not be made.
    void slideIn(engine::Node* node,
                 UIAnimation::kHorizontalLocation from = UIAnimation::kLocationRight);
    // Slides a row in, a little after those that have come in this way before.
    void slideInRow(engine::Node* node);

    // The first answer counts; what it leads to comes once all has left the screen.
    void answer(std::function<void()> then);
    template <class Menu, class... Arguments>
    void openNext(Arguments... arguments) {
        answer([this, arguments...] { m_run.elements->add<Menu>(arguments...); });
    }
    bool hasAnswered() const { return m_hasAnswered; }
    // More about something on this page, which takes the next answer. Null where there is no more.
    enum class Explains { OverPage, InItsPlace };
    void explain(RZPopupWindow* explanation, Explains where = Explains::OverPage);
    void closeExplanation();
    // What the back key does.
    virtual void goBack() = 0;
    // It closes when somebody acts, as while a partner plays. The others are read to their end.
    virtual bool makesWay() const { return false; }

private:
    void finish();

    struct Slide {
        engine::Node* node;
        UIAnimation::kHorizontalLocation side;
        engine::Point place;
    };
    std::vector<Slide> m_slides;
    std::vector<engine::Node*> m_rows;
    std::function<void()> m_then;
    bool m_hasAnswered = false;
    RZPopupWindow* m_explanation = nullptr;
    Explains m_explains = Explains::OverPage;
    Waits::Hold m_wait;
};

}  // namespace Quest
