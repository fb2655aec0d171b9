#pragma once

#include "data/errand/BonusParser.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

class CharacterDataDetail;
class RZSSPlayer;

// Shows the look that somebody has just got, with a word of his own. A tap leads on.
class EffectPencilResultScene : public RZNormalScene {
public:
    EffectPencilResultScene(uint64_t userCharacterId, std::vector<QuestResult::Bonus> gifts)
        : m_id(userCharacterId), m_gifts(std::move(gifts)) {}

    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch*) override { goOn(); }

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void play();
    RZSSPlayer* createLook(int step) const;
    void addSpeech(RZSSPlayer* front);
    void goOn();
    void leave();

    const uint64_t m_id;
    const std::vector<QuestResult::Bonus> m_gifts;
    std::shared_ptr<const CharacterDataDetail> m_character;
    int64_t m_illust = -1;
    bool m_canGoOn = false;
    HeldResources m_pictures;
    engine::Node* m_films = nullptr;  // a child
};
