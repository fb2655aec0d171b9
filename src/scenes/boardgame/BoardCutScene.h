#pragma once

#include <functional>

#include "data/boardgame/BoardStep.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/widgets/RZTouchStopLayer.h"

// How a boss on the way is beaten: by a character whom the event makes stronger against him, or by
// the ship. A tap ends it.
class BoardCutScene : public RZTouchStopLayer {
public:
    // "done" comes once; the layer has gone by then.
    static BoardCutScene* create(const BoardStep& step, int64_t allyId, int lapLevel,
                                 std::function<void()> done);
    bool init(const BoardStep& step, int64_t allyId, int lapLevel, std::function<void()> done);
    using RZTouchStopLayer::init;

    // Once the figures are seen the film waits for a lesson, until endLesson().
    void beginLesson() { m_isLessonDue = true; }
    void endLesson();
    void setPaused(bool isPaused);
    void update(float dt) override;
    void ccTouchEnded(engine::Touch* touch) override;

private:
    RZSSPlayer* addFigure(const std::string& file, int loop, const char* part, bool isShown);
    void addTexts(const BoardStep& step, int lapLevel);
    void addLine(const std::string& text, const engine::Point& fromMiddle,
                 const engine::Point& anchor);
    // Shows the second figure in place of the first.
    void change(RZSSPlayer*& first, RZSSPlayer* second);
    void remove(RZSSPlayer*& figure);
    void finish();

    std::function<void()> m_done;
    bool m_isPaused = false;
    bool m_isLessonDue = false;
    engine::Ref<RZSSPlayer> m_film;
    engine::Ref<RZSSPlayer> m_shipsFilm;  // goes before the rest
    engine::Ref<RZSSPlayer> m_closingText;
    // Children. Figures stand where parts of the film are.
    struct Figure {
        RZSSPlayer* player;
        const char* part;
    };
    std::vector<Figure> m_figures;
    RZSSPlayer* m_ally = nullptr;
    RZSSPlayer* m_allyAttack = nullptr;
    RZSSPlayer* m_enemy = nullptr;
    RZSSPlayer* m_enemyDamage = nullptr;
};
