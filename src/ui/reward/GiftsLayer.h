#pragma once

#include "data/quest/BonusParser.h"
#include "resources/HeldResources.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZSceneBase;

// Tells the player of gifts, which are his already, over the whole screen. It can't be left before the
// last one; then it goes by itself and calls, once.
class GiftsLayer : public RZTouchStopLayer, public RewardPopupHelperListener {
public:
    using Gifts = std::vector<QuestResult::Bonus>;

    // Without anything to tell it calls at once.
    static void show(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done);
    // For whoever puts it somewhere else.
    static GiftsLayer* create(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done);

    bool init(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done);
    using RZTouchStopLayer::init;

    void update(float dt) override;
    void keyBackClicked() override;

    void addPopup(engine::Node* popup, std::optional<int> zOrder) override;
    void showPopupEnd() override;
    void showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) override;
    RZCommonMenu* getRZCommonMenu() override { return nullptr; }

private:
    void onEnter() override;
    void showGifts();

    RZSceneBase* m_screen = nullptr;
    Gifts m_gifts;
    std::function<void()> m_done;
    std::function<void()> m_detailClosed;
    HeldResources m_pictures;
    RewardPopupHelper m_popups;
    bool m_isLoading = false;
};
