#pragma once

#include <optional>
#include <span>

#include "data/account/PlayerTitle.h"
#include "scenes/menu/MenuPageScene.h"

// Lets the player put together the title that others see under his name.
class SettingAchievementScene : public MenuPageScene {
protected:
    void initAppearance() override;

private:
    struct Part;
    static const Part kParts[];
    static std::span<const Part> getParts();

    void showParts();
    // Only titles have categories.
    void openList(const Part& part, std::optional<int64_t> category = {});
    void openFilter(const Part& part, std::optional<int64_t> category);
    void choose(const Part& part, int64_t id);
    void save();
    void tellTitle();

    TitleChoices m_choices;
    PlayerTitle m_title;
    engine::Node* m_buttons = nullptr;  // a child
};
