#pragma once

#include "data/social/ImportantNews.h"
#include "ui/scene/RZNormalScene.h"

// Notices that the player has to read. Afterwards he is back on the screen that led here, which is
// called then; when they can't be fetched or reported, he is at home.
class ImportantNewsScene : public RZNormalScene {
public:
    explicit ImportantNewsScene(const FastDelegate0& read) : m_read(read) {}

    void initAppearance() override;

protected:
    void backButtonPressed() override {}

private:
    void goOn();
    void ask();
    void show(const MessageModel& message);
    void showTemporary(const MessageModel& message);
    void tapped(int button);
    void askDeletion(const std::string& title, const std::string& text);
    void answer(ImportantNews::Answer answer);
    void refuseToGo(const MessageModel& message);
    void tellProtection(bool isProtected);
    void leave();

    FastDelegate0 m_read;
    ImportantNews m_news;
};
