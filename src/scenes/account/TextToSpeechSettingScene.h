#pragma once

#include <functional>

#include "ui/scene/RZNormalScene.h"

// Whether the phone reads chats and stamps aloud.
class TextToSpeechSettingScene : public RZNormalScene {
public:
    // "back" makes the menu to which it leads back.
    explicit TextToSpeechSettingScene(std::function<RZSceneBase*()> back)
        : m_back(std::move(back)) {}

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    const std::function<RZSceneBase*()> m_back;
};
