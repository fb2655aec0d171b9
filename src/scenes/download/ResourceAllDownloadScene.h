#pragma once

#include <string>
#include <vector>

#include "ui/scene/RZNormalScene.h"

class RZLoadingPopup;

// Downloads all that the device lacks, in one go, over pictures of the game's seas.
class ResourceAllDownloadScene : public RZNormalScene {
public:
    // What makes the screen to which the player goes back.
    explicit ResourceAllDownloadScene(std::function<RZSceneBase*()> back)
        : m_back(std::move(back)) {}

    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void checkVersion();
    void askForUpdate();
    void download();
    void addCancelButton(bool isCancelled);
    void changePicture(float);
    void changeWord();
    void finished();

    const std::function<RZSceneBase*()> m_back;
    std::vector<std::string> m_words;
    int m_areaId = 0;
    bool m_isLeaving = false;
    // Children.
    engine::Node* m_picture = nullptr;
    engine::Node* m_balloon = nullptr;
    engine::Node* m_cancel = nullptr;
    RZLoadingPopup* m_progress = nullptr;
};
