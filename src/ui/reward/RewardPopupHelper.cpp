/*
 * Queues popups that hand rewards to the player and keeps their coins and jewels back until he
 * taps OK. Adding rewards puts their figures into m_unseen and queues a command that owns them;
 * executing the command opens the popup. The tap gives the held figures up through credit, then
 * opens the details of new characters in turn. While a detail is open, m_isDetailShown keeps the
 * queue's end check from running.
 */
#include "ui/reward/RewardPopupHelper.h"

#include "data/character/CharacterDataFactory.h"
#include "framework/core/WeakPointer.h"
#include "ui/frame/RZCommonMenu.h"

using namespace QuestResult;

class RewardPopupCommand : public RZMultiPopupCommand {
public:
    RewardPopupCommand(RewardPopupHelper& helper, int priority, std::vector<Reward> rewards,
                       const RewardPopupContent& content)
        : RZMultiPopupCommand(priority),
          m_helper(helper),
          m_rewards(std::move(rewards)),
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
        std::vector<uint64_t> newCharacters;
        HeldBack::Figures sum;
        for (const Reward& reward : m_rewards) {
            const HeldBack::Figures figures = reward.getFigures();
            sum.coins += figures.coins;
            sum.jewels += figures.jewels;
            if (isToBeShown(reward)) {
                newCharacters.push_back(reward.userCharacterId);
            }
        }
        // Gives up the sum of what addRewards held for these rewards, so nothing of them stays
        // behind in m_unseen.
        m_helper.credit(sum);
        // Comes before the closing, so that m_isDetailShown is already set if the closing leads to
        // checkPopupExecuteEnd.
        m_helper.showCharacterDetails(std::move(newCharacters));
        closePopupByTap();
    }

    // No detail for a reward that isn't new or has no userCharacterId, nor when the character's
    // data can't be made or isn't that of a normal character.
    static bool isToBeShown(const Reward& reward) {
        if (!reward.isNew || reward.userCharacterId == 0) {
            return false;
        }
        const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
            static_cast<int>(reward.id));
        return character && character->isNormalCharacter();
    }

    RewardPopupHelper& m_helper;
    std::vector<Reward> m_rewards;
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
    addRewards({reward}, priority, content);
}

void RewardPopupHelper::addRewards(std::vector<Reward> rewards, int priority,
                                   const RewardPopupContent& content) {
    // Has to run before the move below, which takes the rewards away.
    for (const Reward& reward : rewards) {
        m_unseen.hold(reward.getFigures());
    }
    addCommand(std::make_unique<RewardPopupCommand>(*this, priority, std::move(rewards), content));
}

void RewardPopupHelper::addNotice(const RewardPopupContent& content, int priority) {
    addRewards({}, priority, content);
}

void RewardPopupHelper::checkPopupExecuteEnd() {
    if (!m_isDetailShown) {
        RZMultiPopupHelper::checkPopupExecuteEnd();
    }
}

void RewardPopupHelper::credit(const HeldBack::Figures& figures) {
    if (RZCommonMenu* menu = m_screen ? m_screen->getRZCommonMenu() : nullptr) {
        menu->getHeader().showReward(m_unseen, figures);
    } else {
        // Without a header to count them in, the figures are let go at once; otherwise they would
        // stay held.
        m_unseen.letGo(figures);
    }
}

void RewardPopupHelper::showCharacterDetails(std::vector<uint64_t> userCharacterIds) {
    // The last callback comes here with an empty list, which clears the flag and ends the chain.
    m_isDetailShown = m_screen && !userCharacterIds.empty();
    if (m_isDetailShown) {
        // Copied out before the erase. Of the ids 7, 8 and 9 this shows 7 and leaves 8 and 9 to
        // the callback.
        const uint64_t first = userCharacterIds.front();
        userCharacterIds.erase(userCharacterIds.begin());
        m_screen->showCharacterDetail(first,
                                      whileAlive(this, [this, rest = std::move(userCharacterIds)] {
                                          showCharacterDetails(rest);
                                      }));
    }
}
