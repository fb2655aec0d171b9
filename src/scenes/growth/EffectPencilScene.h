#pragma once

#include "data/errand/BonusParser.h"
#include "net/http/ServerCall.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

class CharacterDataDetail;
class RZSSPlayer;

// Draws a character's picture anew with effect pencils: a tab for each step, with its look and its
// price.
class EffectPencilScene : public RZNormalScene {
public:
    explicit EffectPencilScene(uint64_t userCharacterId) : m_id(userCharacterId) {}

    void callbackFromPopScene() override { build(); }

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void load();
    void pictureLoaded();
    void build();
    void addTabs(int steps);
    engine::Node* createTab(int tab);
    void showLook();
    void showHelp();
    void ask();
    void usePencils();
    void drawn(ASYNC_RESULT result, const std::vector<QuestResult::Bonus>& gifts);

    const uint64_t m_id;
    std::shared_ptr<const CharacterDataDetail> m_character;
    int m_tab = 0;
    HeldResources m_pictures;
    // Children.
    engine::Node* m_content = nullptr;
    RZSSPlayer* m_look = nullptr;
};
