#pragma once

#include <deque>

#include "data/growth/GrowthChecks.h"
#include "data/growth/ReinforceManager.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

class DetailBoard;
class EvolutionPage;
class RZSSPlayer;

// What a character can turn into, a page for each way, and whom that takes. From here it is done.
class EvolutionConfirmScene : public RZNormalScene {
public:
    using Context = ReinforceManager::Context;
    enum class From { Menu, Selection };

    explicit EvolutionConfirmScene(Context context, From from = From::Menu)
        : m_context(std::move(context)), m_from(from) {}

    void callbackFromPopScene() override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    using Base = std::shared_ptr<const CharacterDataDetail>;

    // ---- the way in ----
    void load();
    void build();
    void welcome();
    void showHelp();
    void showUndoingNotice();

    // ---- what is shown ----
    DetailBoard* createBase();
    void addButton();
    void showPage(size_t page);
    void turn(int by);

    // ---- questions and the request ----
    void askForEvolution();
    void askNext();
    void ask(EvolutionCheck check);
    void evolve();
    void evolved(ASYNC_RESULT result, const std::vector<QuestResult::Bonus>& gifts);

    bool isOf(int evolutionType) const;

    const Context m_context;
    const From m_from;
    Base m_base;
    std::vector<EvolutionPattern> m_patterns;
    size_t m_page = 0;
    bool m_wasWelcomed = false;
    std::deque<EvolutionCheck> m_questions;
    HeldResources m_pictures;
    // Children.
    engine::Node* m_content = nullptr;
    EvolutionPage* m_shown = nullptr;
    engine::Node* m_left = nullptr;
    engine::Node* m_right = nullptr;
};
