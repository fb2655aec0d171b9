#pragma once

#include "framework/core/WeakPointer.h"
#include "ui/tutorial/LessonStep.h"
#include "ui/widgets/RZTouchStopLayer.h"

class LessonBalloon;
class RZTouchLayer;

// Plays the steps of a lesson over a screen: figures speak, the screen is dimmed but for what is
// meant, an arrow points, and a tap leads on. It lies above all else that the screen shows.
class Lesson : public RZTouchStopLayer {
public:
    // Where a tap anywhere leads on, the key may do the same; else it is taken and does nothing.
    enum class BackKey { Nothing, Taps };

    // "done" follows after the last step, when the lesson has gone; without steps at once.
    static Lesson* show(engine::Node& screen, std::vector<LessonStep> steps,
                        std::function<void()> done = {}, BackKey backKey = BackKey::Nothing);
    // Somebody only talks; each tap leads to his next words.
    static Lesson* tell(engine::Node& screen, const std::vector<LessonWords>& words,
                        std::function<void()> done = {});
    // An arrow like those of the steps for what they don't cover, such as the button of a popup.
    static engine::Node* createArrow(const LessonArrow& arrow, const engine::Point& place);

    bool init(engine::Node& screen, std::vector<LessonStep> steps, std::function<void()> done,
              BackKey backKey);
    using RZTouchStopLayer::init;

    // What a tap in the right place does; for the back key and for tests.
    void tap();
    // Leads on from a free step, or from any other without its tap.
    void next();
    // Whether a tap leads on just now. A free screen does so by itself, and while a tap does its
    // work the player may be asked something.
    bool isWaiting() const { return !m_isActing && !step().isFree; }
    // What the tap has to find; null when it may be anywhere.
    engine::Node* findButton() const;

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void keyBackClicked() override;

private:
    const LessonStep& step() const { return m_steps[m_index]; }
    void begin();
    void dim();
    void speak();
    void addLifted(std::function<engine::Node*()> find);
    void showPicture();
    void addArrow();
    void playFilm();
    bool isMeant(const engine::Touch* touch) const;
    void setActing(bool isActing);
    void ended(size_t index, bool isDone);

    WeakPointer<engine::Node> m_screen;
    std::vector<LessonStep> m_steps;
    size_t m_index = 0;
    std::function<void()> m_done;
    BackKey m_backKey = BackKey::Nothing;
    float m_wait = 0;
    bool m_isActing = false;
    bool m_isPressed = false;
    std::string m_maskFile;
    std::optional<LessonFilm> m_shownFilm;
    const rzlayout::Layout* m_shownPicture = nullptr;
    // Children.
    engine::Node* m_mask = nullptr;
    engine::Node* m_parts = nullptr;  // of this step alone
    engine::Node* m_film = nullptr;
    engine::Node* m_picture = nullptr;
    RZTouchLayer* m_shield = nullptr;
    std::vector<LessonBalloon*> m_balloons;
};
