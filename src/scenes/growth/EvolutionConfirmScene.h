/*
 * Declares the screen that pages through the evolution patterns of one character and asks for the
 * evolution. It listens to its pager for page turns and touches, and keeps the page on show apart
 * from the page that the questions are about. The context is fixed at construction, while the base
 * record, the patterns and the child nodes start out empty.
 */
#pragma once

#include <deque>

#include "data/growth/GrowthChecks.h"
#include "data/growth/ReinforceManager.h"
#include "framework/ui/list/WNPager.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/ScrolledButtons.h"

class DetailBoard;

// What a character can turn into, a page for each way, and whom that takes. From here it is done.
class EvolutionConfirmScene : public RZNormalScene, public lussetApp::ui::WNPagerEventListener {
public:
    using Context = ReinforceManager::Context;
    // Only stores the context; whatever needs nodes has to wait for initAppearance or later.
    explicit EvolutionConfirmScene(Context context) : m_context(std::move(context)) {}

    void callbackFromPopScene() override;
    void pageIndexChanged(lussetApp::ui::WNPager* pager, unsigned oldIndex,
                          unsigned newIndex) override;
    void itemTouchBegan(lussetApp::ui::WNListView* list,
                        lussetApp::ui::WNListViewEventArgs* args) override;
    void itemTouchCancelled(lussetApp::ui::WNListView* list,
                            lussetApp::ui::WNListViewEventArgs* args) override;
    void itemTouchEnded(lussetApp::ui::WNListView* list,
                        lussetApp::ui::WNListViewEventArgs* args) override;
    void itemLongTouched(lussetApp::ui::WNListView* list,
                         lussetApp::ui::WNListViewEventArgs* args) override;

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
    void addPages();
    void turn(int by);
    void showArrows();

    // ---- questions and the request ----
    void askForEvolution();
    void askNext();
    void ask(EvolutionCheck check);
    void evolve();
    void evolved(ASYNC_RESULT result, const std::vector<QuestResult::Bonus>& gifts);

    bool isOf(int evolutionType) const;

    // Shared with whoever made the scene. EvolutionSelectScene puts the base character into the
    // selection before it hands the context over.
    const Context m_context;
    Base m_base;
    std::vector<EvolutionPattern> m_patterns;
    size_t m_page = 0;
    size_t m_asked = 0;  // the page that the questions are about
    bool m_wasWelcomed = false;
    std::deque<EvolutionCheck> m_questions;
    HeldResources m_pictures;
    ScrolledButtons m_buttons;  // on the pages
    // Children.
    engine::Node* m_content = nullptr;
    // Null until the pager is made, and owned by the node tree, so this pointer must not be used
    // to delete it.
    lussetApp::ui::WNPager* m_pager = nullptr;
    engine::Node* m_left = nullptr;
    engine::Node* m_right = nullptr;
};
