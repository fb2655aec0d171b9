#pragma once

#include <functional>

#include "ui/popup/RZAchievementPopupLayer.h"
#include "ui/reward/Reward.h"

// Tells that the creature of a campaign was caught, and asks the player to share that. Once the
// server has sent the reward, showReward() draws it like a lot in the same popup.
class CatchSnsCampaignPopupLayer : public RZAchievementPopupLayer {
public:
    // The popup closes by its OK action, after cancel() too.
    static CatchSnsCampaignPopupLayer* create(std::function<void()> share,
                                              std::function<void()> cancel);
    bool init(std::function<void()> share, std::function<void()> cancel);
    using RZAchievementPopupLayer::init;

    // Stamina meat without an id stands for all stamina.
    void showReward(const Reward& reward);

    void backKeyPressed() override;

protected:
    std::string getTitleSSDName() override { return "worldmap_discovery_velmosk_01_anim.ssd"; }
    engine::Node* getShowCongrats() override { return nullptr; }
    engine::Node* getRewardPlate() override { return nullptr; }
    engine::Node* getDescription() override;
    engine::Node* getSubDescription() override;
    engine::Node* getComplementDescription() override;
    void showCongrats() override { showRewardPlate(); }
    void showRewardPlate() override;
    void showOkButton() override;

private:
    void cancelled();
    void playLot(const std::string& image);
    engine::Node* addLine(const std::string& text, float y);

    std::function<void()> m_share;
    std::function<void()> m_cancel;
    std::string m_lines[2];
    bool m_hasReward = false;
    // The catch has been announced.
    bool m_isTold = false;
};
