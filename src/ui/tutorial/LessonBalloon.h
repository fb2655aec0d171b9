#pragma once

#include "ui/tutorial/LessonStep.h"

class RZSSPlayer;

// A figure of a lesson with its words. It may say more in other places without coming in again.
class LessonBalloon : public engine::Node {
public:
    // One that takes another's place is there at once.
    static LessonBalloon* create(const LessonWords& words, bool takesPlace);
    bool init(const LessonWords& words, bool takesPlace);
    using Node::init;

    // Whether the same figure speaks.
    bool isOf(const LessonWords& words) const;
    void say(const LessonWords& words);
    // Until the balloon has come to its place.
    float getSecondsToCome() const { return m_secondsToCome; }
    // Goes, with the end of its animation if it has one.
    void leave();

private:
    void setWords(const LessonWords& words);

    int64_t m_face = 0;
    FaceBalloon::Side m_side = FaceBalloon::Side::Left;
    rzresource::TutorialPopupResource::CHARACTER_TYPE m_speaker = {};
    float m_secondsToCome = 0;
    // Children.
    RZSSPlayer* m_player = nullptr;
    RZTextArea* m_words = nullptr;
};
