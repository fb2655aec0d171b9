#pragma once

#include <memory>
#include <optional>
#include <string>

#include "ui/popup/RZAchievementPopupLayer.h"

namespace QuestResult {
struct Achievement;
}
class RZMultiPopupCommand;

// Tells of an achievement that the player has earned.
struct AchievementPopup {
    std::string titleAnimation = "achivement_unlock_pop_logo_anim.ssd";
    std::string newAnimation = "achivement_unlock_pop_new_anim.ssd";
    std::string title;
    std::string description;
    std::string subDescription;
    // It lets the player have more friends.
    bool isLimitRaised = false;
    // Whether the popup also says when it doesn't.
    bool tellsLimit = true;

    // Nothing for an achievement that the master data lack or have disabled.
    static std::optional<AchievementPopup> of(const QuestResult::Achievement& achievement);
    // For a queue of popups.
    std::unique_ptr<RZMultiPopupCommand> createCommand(int priority) const;
};

class AchievementPopupLayer : public RZAchievementPopupLayer {
public:
    static AchievementPopupLayer* create(const AchievementPopup& content);
    bool init(const AchievementPopup& content);
    using RZAchievementPopupLayer::init;

protected:
    std::string getTitleSSDName() override { return m_content.titleAnimation; }
    engine::Node* getShowCongrats() override;
    engine::Node* getRewardPlate() override;
    engine::Node* getDescription() override { return nullptr; }
    engine::Node* getSubDescription() override { return nullptr; }
    engine::Node* getComplementDescription() override { return nullptr; }
    void showGetDescription() override;

private:
    // Without the line about friends the others move into its room.
    engine::Point placeOf(float y) const;

    AchievementPopup m_content;
};
