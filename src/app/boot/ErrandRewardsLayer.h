#pragma once

#include "engine/Layer.h"
#include "resources/HeldResources.h"
#include "ui/reward/RewardPopupHelper.h"

class RZSceneBase;

// Hands over what the player has got for errands that ended while he was away. It goes by itself
// and then calls.
class ErrandRewardsLayer : public engine::Layer, public RewardPopupHelperListener {
public:
    static ErrandRewardsLayer* create(RZSceneBase& screen, std::function<void()> done);

    bool init(RZSceneBase& screen, std::function<void()> done);
    using Layer::init;

    void update(float dt) override;
    void keyBackClicked() override;

    void addPopup(engine::Node* popup, std::optional<int> zOrder) override;
    void showPopupEnd() override;
    void showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) override;
    RZCommonMenu* getRZCommonMenu() override { return nullptr; }

private:
    void onEnter() override;
    void show();

    RZSceneBase* m_screen = nullptr;
    std::function<void()> m_done;
    std::function<void()> m_detailClosed;
    HeldResources m_pictures;
    RewardPopupHelper m_rewards;
    bool m_isLoading = false;
};
