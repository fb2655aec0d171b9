#pragma once

#include "data/quest/BonusParser.h"
#include "resources/HeldResources.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZSceneBase;

// Tells the player of gifts, which are his already, over the whole screen; then of a grade of
// errands that he has completed, and of errands that have opened. It can't be left before the last
// popup; then it goes by itself and calls, once.
class GiftsLayer : public RZTouchStopLayer, public RewardPopupHelperListener {
public:
    using Gifts = std::vector<QuestResult::Bonus>;

    // Many gifts may come in one list; those of premium errands always come one by one.
    enum class Form { OneByOne, List };

    // Without anything to tell it calls at once.
    static void show(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done,
                     Form form = Form::OneByOne);
    // The same for what has popups of its own: they come first, in their order.
    static void tell(RZSceneBase& screen, const std::vector<RewardPopupContent>& notices,
                     const Gifts& gifts, std::function<void()> done);
    // For whoever puts it somewhere else.
    static GiftsLayer* create(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done,
                              Form form = Form::OneByOne);

    bool init(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done, Form form);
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
    static void add(RZSceneBase& screen, GiftsLayer* layer);

    RZSceneBase* m_screen = nullptr;
    std::vector<RewardPopupContent> m_notices;
    Gifts m_gifts;
    Form m_form = Form::OneByOne;
    std::function<void()> m_done;
    std::function<void()> m_detailClosed;
    HeldResources m_pictures;
    RewardPopupHelper m_popups;
    bool m_isLoading = false;
    HeldBack m_unseen;  // until the popups take over
};
