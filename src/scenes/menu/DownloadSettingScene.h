#pragma once

#include <optional>

#include "framework/platform/KeepAwake.h"
#include "resources/ResourceRemoval.h"
#include "scenes/menu/MenuPageScene.h"

class RZLoadingPopup;

// Whether downloaded files stay on the device, or only what is needed.
class DownloadSettingScene : public MenuPageScene {
public:
    void update(float dt) override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void showPanel();
    engine::Node* createChoice(bool keepsAll);
    void apply();
    void ask(const std::string& title, const std::string& explanation, const std::string& question,
             const std::function<void()>& yes);
    void set(bool keepsAll);
    void beginRemoval();
    void removed(ResourceRemoval::ClearResourcesCallbackMessage* message);

    bool m_keepsAll = true;  // the setting in force
    bool m_isAllChosen = true;
    std::optional<KeepAwake> m_keepAwake;  // while files are removed
    // Children.
    engine::Node* m_panel = nullptr;
    RZLoadingPopup* m_progress = nullptr;
};
