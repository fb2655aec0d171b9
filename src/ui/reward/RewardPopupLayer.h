#pragma once

#include <functional>

#include "ui/popup/RZAchievementPopupLayer.h"

class OneLineText;
struct Reward;

// All in which the popups of rewards and of what was unlocked differ.
struct RewardPopupContent {
    enum class Ribbon { None, New, Get };

    std::string titleAnimation = "worldmap_reward_logo_dawnmarch_anim.ssd";
    std::string titleLight;  // behind it
    // In place of the animation: all comes at once.
    std::string titlePicture = {};
    std::string frame;  // the usual one when empty
    float frameScale = 1;
    // Of the window and what is in it, from the screen's top; 0 for the usual ones.
    struct Heights {
        float frame = 0;
        float plate = 230;
        float firstLine = 310;
        float button = 0;
    } heights = {};
    // A word of praise as a picture, or as a text on its own band. Lists have neither that nor a
    // plate.
    std::string banner = "worldmap_reward_dawnmarch_logo.png";
    std::string bannerText;
    std::string plate = "world_map_reward_pop_areaclear_label.png";
    // Stands on the plate, its position counted from the middle; it may make none.
    std::function<engine::Node*()> picture;
    int64_t characterId = 0;  // whom it shows, if anybody: his resources come first
    Ribbon ribbon = Ribbon::None;
    // Two lines, or three.
    std::vector<std::string> lines;
    // Runs by while the title plays.
    std::string areaName;
    // A picture of where it leads, in place of OK.
    const rzlayout::Layout* button = nullptr;
    // How far title and button stand over their usual places.
    float titleRaise = 0;
    float buttonRaise = 0;
    // Called once its button is there.
    std::function<void()> shown;

    static RewardPopupContent of(const Reward& reward);
    // The thumbnail is that of the area.
    static RewardPopupContent nextArea(const std::function<engine::Node*()>& thumbnail,
                                       const std::string& areaName,
                                       const std::vector<std::string>& lines);
    static RewardPopupContent mission(const std::function<engine::Node*()>& thumbnail,
                                      const std::string& areaName);
    static RewardPopupContent challengeQuest(const std::string& areaName);
};

class RewardPopupLayer : public RZAchievementPopupLayer {
public:
    static RewardPopupLayer* create(const RewardPopupContent& content);
    bool init(const RewardPopupContent& content);
    void showPopup(engine::IntervalAction* then) override;
    using RZAchievementPopupLayer::init;

protected:
    std::string getTitleSSDName() override {
        return m_content.titlePicture.empty() ? m_content.titleAnimation : "";
    }
    std::string getPopupFrameFileName() const override;
    float getPopupFrameScale() const override { return m_content.frameScale; }
    engine::Point getPopupFramePlace() const override;
    engine::Node* getShowCongrats() override;
    engine::Node* getRewardPlate() override;
    RZMenuItemSprite* createOkButton() override;
    engine::Node* getDescription() override { return addLine(0); }
    engine::Node* getSubDescription() override { return addLine(1); }
    engine::Node* getComplementDescription() override { return addLine(2); }
    void showAreaClear() override;
    void showCongrats() override;
    void showRewardPlate() override;
    void showOkButton() override;

private:
    // In its place on the popup, which is given from the screen's top.
    void addInPlace(engine::Node* node, const engine::Point& place, int zOrder);
    engine::Node* addLine(size_t index);

    RewardPopupContent m_content;
};
