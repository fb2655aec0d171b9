#pragma once

#include "data/rungame/RunPlay.h"
#include "ui/widgets/RZTouchStopLayer.h"

// Hands in a run that is over, and shows what it was worth.
class RunResultLayer : public RZTouchStopLayer {
public:
    struct Answers {
        std::function<void()> again;
        std::function<void()> leave;
    };
    static RunResultLayer* create(const RunResult& result, Answers answers);
    bool init(const RunResult& result, Answers answers);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void handIn();
    void show();
    void showFigures();
    void addButton(const std::string& label, float height, const std::function<void()>& act);

    RunResult m_result;
    Answers m_answers;
    RunPlay::Verdict m_verdict;
    bool m_isComplete = false;
    engine::Node* m_glow = nullptr;  // a child
};
