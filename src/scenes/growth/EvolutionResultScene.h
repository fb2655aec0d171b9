#pragma once

#include "data/growth/Evolution.h"
#include "data/growth/ReinforceManager.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

class NewCharacterLayer;

// Shows what somebody has evolved into, and where he can go on from there.
class EvolutionResultScene : public RZNormalScene {
public:
    using Context = ReinforceManager::Context;
    using Record = std::shared_ptr<const CharacterDataDetail>;
    using Gifts = std::vector<QuestResult::Bonus>;

    EvolutionResultScene(Context context, Record base, EvolutionPattern pattern, Gifts gifts)
        : m_context(std::move(context)),
          m_base(std::move(base)),
          m_pattern(std::move(pattern)),
          m_gifts(std::move(gifts)) {}

protected:
    void initAppearance() override;

private:
    void playMaterials();
    void showResult();
    void showGifts();
    void guideToSuperEvolution();
    void guideToLevels();
    void leave();
    void leaveFor(RZSceneBase* next);
    // The context for a growth of the new form; null when the player has lost him.
    Context createContext() const;

    const Context m_context;
    const Record m_base;
    const EvolutionPattern m_pattern;
    const Gifts m_gifts;
    HeldResources m_pictures;
    engine::Node* m_films = nullptr;  // a child
    engine::Layer* m_show = nullptr;  // a child
};
