#pragma once

#include "ui/popup/RZMultiPopupHelper.h"
#include "ui/reward/Reward.h"
#include "ui/reward/RewardPopupLayer.h"
#include "ui/util/TouchPriority.h"

class RZCommonMenu;

// The screen that a queue of rewards belongs to.
class RewardPopupHelperListener : public RZMultiPopupHelperListener {
public:
    // Shows a character that the player has got; calls back when that is over, or can't be done.
    virtual void showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) = 0;
    // The frame whose header counts the rewards. May be null.
    virtual RZCommonMenu* getRZCommonMenu() = 0;
};

// Shows rewards one after the other, between other popups if there are any. The next one waits
// while the player looks at a new character. Until he has seen them, the header leaves them out.
class RewardPopupHelper : public RZMultiPopupHelper {
public:
    static constexpr int TOUCH_PRIORITY = TouchPriority::POPUP;

    void setListener(RewardPopupHelperListener* listener);
    void createPopups() override {}

    // Smaller priorities come first. The content may differ from RewardPopupContent::of(reward).
    void addReward(const Reward& reward, int priority);
    void addReward(const Reward& reward, int priority, const RewardPopupContent& content);
    // Several at once. The content says how they look together.
    void addRewards(std::vector<Reward> rewards, int priority, const RewardPopupContent& content);
    // Tells of something without giving it.
    void addNotice(const RewardPopupContent& content, int priority);

    void checkPopupExecuteEnd() override;

private:
    friend class RewardPopupCommand;
    void credit(const HeldBack::Figures& figures);
    // One after the other.
    void showCharacterDetails(std::vector<uint64_t> userCharacterIds);

    RewardPopupHelperListener* m_screen = nullptr;
    HeldBack m_unseen;
    bool m_isDetailShown = false;
};
