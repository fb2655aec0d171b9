#include "ui/reward/RewardPopupHelper.h"

#include "data/character/CharacterDataFactory.h"
#include "framework/core/WeakPointer.h"
#include "ui/frame/RZCommonMenu.h"

using namespace QuestResult;

class RewardPopupCommand : public RZMultiPopupCommand {
public:
    RewardPopupCommand(RewardPopupHelper& rewards, int priority, std::optional<Reward> reward,
                       const RewardPopupContent& content)
        : RZMultiPopupCommand(priority),
          m_rewards(rewards),
          m_reward(std::move(reward)),
          m_content(content) {
        setTouchPriority(RewardPopupHelper::TOUCH_PRIORITY);
    }

    void execute() override {
        RewardPopupLayer* popup = RewardPopupLayer::create(m_content);
        popup->setTouchPriority(getTouchPriority());
        popup->setOkButtonDelegate({this, &RewardPopupCommand::take});
        showPopup(popup);
    }

private:
    void take() {
        if (m_reward) {
            m_rewards.credit(*m_reward);
            if (isToBeShown(*m_reward)) {
                m_rewards.showCharacterDetail(m_reward->userCharacterId);
            }
        }
        closePopupByTap();
    }

    static bool isToBeShown(const Reward& reward) {
        if (!reward.isNew || reward.userCharacterId == 0) {
            return false;
        }
        const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
            static_cast<int>(reward.id));
        return character && character->isNormalCharacter();
    }

    RewardPopupHelper& m_rewards;
    std::optional<Reward> m_reward;
    RewardPopupContent m_content;
};

void RewardPopupHelper::setListener(RewardPopupHelperListener* listener) {
    m_screen = listener;
    RZMultiPopupHelper::setListener(listener);
}

void RewardPopupHelper::addReward(const Reward& reward, int priority) {
    addReward(reward, priority, RewardPopupContent::of(reward));
}

void RewardPopupHelper::addReward(const Reward& reward, int priority,
                                  const RewardPopupContent& content) {
    addCommand(std::make_unique<RewardPopupCommand>(*this, priority, reward, content));
}

void RewardPopupHelper::addNotice(const RewardPopupContent& content, int priority) {
    addCommand(std::make_unique<RewardPopupCommand>(*this, priority, std::nullopt, content));
}

void RewardPopupHelper::checkPopupExecuteEnd() {
    if (!m_isDetailShown) {
        RZMultiPopupHelper::checkPopupExecuteEnd();
    }
}

void RewardPopupHelper::credit(const Reward& reward) {
    if (RZCommonMenu* menu = m_screen ? m_screen->getRZCommonMenu() : nullptr) {
        menu->getHeader().increaseMoneyAndJewel(
            reward.kind == REWARD_MONEY ? reward.quantity : 0,
            reward.kind == REWARD_JEWEL ? static_cast<int>(reward.quantity) : 0);
    }
}

void RewardPopupHelper::showCharacterDetail(uint64_t userCharacterId) {
    if (m_screen) {
        m_isDetailShown = true;
        m_screen->showCharacterDetail(userCharacterId,
                                      whileAlive(this, [this] { m_isDetailShown = false; }));
    }
}
