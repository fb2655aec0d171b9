#pragma once

#include <set>

#include "data/growth/ReinforceManager.h"
#include "scenes/growth/MaterialMarks.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

class GainRow;

// Where the player picks whom a power-up spends, up to ten entries. A stack opens at the first tap,
// so that single ones can be taken out of it.
class ReinforceMaterialSelectScene : public RZNormalScene {
public:
    using Context = ReinforceManager::Context;

    // With "isFromConfirmation" the back button leads there.
    explicit ReinforceMaterialSelectScene(Context context, bool isFromConfirmation = false)
        : m_context(std::move(context)), m_isFromConfirmation(isFromConfirmation) {}

    void callbackFromPopScene() override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    using Record = CharacterListing::Record;
    using Entry = ReinforceSelectedCharacterData::Entry;

    LiteCharacterList createList() const;
    // The number on a chosen character's icon; 0 for others.
    size_t getNumber(const CharacterDataLite& character) const;
    bool canChoose(const CharacterDataLite& character) const;
    void look(RZCharacterIconSprite& icon);
    void choose(const Record& character);
    void askQuantity(const Record& rest);
    void add(const Record& character, int units);

    void addFrame();
    void changed();
    void showSums();
    void showGuide();
    void explainStacks();

    const Context m_context;
    const bool m_isFromConfirmation;
    MaterialMarks m_marks{m_context->selection};
    std::set<uint64_t> m_openStacks;
    int64_t m_coins = 0;
    // Children.
    CharacterBoxLayer* m_box = nullptr;
    engine::Node* m_frame = nullptr;
    GainRow* m_experience = nullptr;
    GainRow* m_arenaPoints = nullptr;
    GainRow* m_cost = nullptr;
};
