#pragma once

#include "ui/popup/RZCommunicationLayer.h"

class RZLabelTTF;
class RZLoadingGuage;

// Lies over a story while its files are fetched: how far that is, and a button that skips the
// story.
class AdvCommunicationLayer : public RZCommunicationLayer {
public:
    static AdvCommunicationLayer* overwrapLayer(engine::Node* node, std::function<void()> skip);

    using RZCommunicationLayer::init;
    bool init(std::function<void()> skip);

    void setProgressPercentage(int percent);
    // Nothing is shown for 0.
    void setDownloadSize(int64_t bytes);

protected:
    engine::Node* createCommunicatingPopup() override;

private:
    void askToSkip();
    void closeQuestion();

    std::function<void()> m_skip;
    // Children.
    RZLoadingGuage* m_gauge = nullptr;
    RZLabelTTF* m_size = nullptr;
    RZPopupWindow* m_question = nullptr;
};
