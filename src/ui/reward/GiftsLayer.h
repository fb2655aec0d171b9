#pragma once

#include "data/errand/BonusParser.h"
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
    // Gifts that no errand gave: "look" says how each is told of.
    using Look = std::function<RewardPopupContent(const QuestResult::Bonus& gift)>;
    static void showAs(RZSceneBase& screen, const Gifts& gifts, const Look& look,
                       std::function<void()> done);
    // All of them in one popup.
    static void showTogether(RZSceneBase& screen, const Gifts& gifts,
                             const RewardPopupContent& content, std::function<void()> done);
    // Only tells of something.
    static void announce(RZSceneBase& screen, const RewardPopupContent& notice,
                         std::function<void()> done);
    static GiftsLayer* createNotice(RZSceneBase& screen, const RewardPopupContent& notice,
                                    std::function<void()> done);
    // The same for what has popups of its own: they come first, in their order.
    static void tell(RZSceneBase& screen, const std::vector<RewardPopupContent>& notices,
                     const Gifts& gifts, std::function<void()> done);
    // Characters whose pictures are needed to tell of the gifts; a skill book shows another one's.
    static std::vector<int64_t> findCharacters(const Gifts& gifts);
    // For whoever shows them later: what the header keeps back until then.
    static void holdBack(const Gifts& gifts, HeldBack& unseen);
    // The layer alone, for a caller that puts it somewhere else.
    static GiftsLayer* create(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done,
                              Form form = Form::OneByOne);

    bool init(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done, Form form);
    using RZTouchStopLayer::init;

    void update(float dt) override;
    void keyBackClicked() override;

    void addPopup(engine::Node* popup, std::optional<int> zOrder) override;
    void showPopupEnd() override;
    void showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) override;
    RZCommonMenu* getRZCommonMenu() override;

private:
    void onEnter() override;
    static void put(RZSceneBase& screen, GiftsLayer* layer);
    void showGifts();

    RZSceneBase* m_screen = nullptr;
    Gifts m_gifts;
    Form m_form = Form::OneByOne;
    Look m_look;  // as errands have it
    std::optional<RewardPopupContent> m_together;
    std::vector<RewardPopupContent> m_notices;
    bool m_tellsErrands = true;
    std::function<void()> m_done;
    std::function<void()> m_detailClosed;
    HeldResources m_pictures;
    RewardPopupHelper m_popups;
    bool m_isLoading = false;
    HeldBack m_unseen;  // until the popups take over
};
