/*
 * Declares a scene that holds its own copies of the quest choice and the optional helper, and owns
 * the terms and the departure through unique pointers. The pager, names, menus, arrows and buttons
 * are plain pointers to nodes and aren't owned through these members.
 */
#pragma once

#include <memory>
#include <optional>

#include "battle/data/QuestChoice.h"
#include "data/social/FriendData.h"
#include "scenes/deck/CrewDeparture.h"
#include "scenes/deck/QuestTerms.h"
#include "ui/scene/RZNormalScene.h"

class CrewPager;
class CrewSelectionPage;
class RZCommonButton;

// The last look before a quest: which crew goes, and for how much.
class CrewSelectionScene : public RZNormalScene {
public:
    // Without a helper for quests that lend their crew, and for whoever goes alone.
    explicit CrewSelectionScene(Quest::QuestChoice choice, std::optional<FriendData> helper = {});
    ~CrewSelectionScene() override;

    // The reference points into the scene, so whoever needs the choice after the scene is gone
    // must copy it.
    const Quest::QuestChoice& getChoice() const { return m_choice; }

    void initAppearance() override;
    void callbackFromPopScene() override;

protected:
    void backButtonPressed() override;

private:
    void readTerms();
    void clearScreen();
    void addNames();
    void addPager(size_t first);
    void addStartButtons();
    void addHistoryButton();
    void addLentCrewHelp();
    void addMenuAboveTitle(RZCommonButton* button);
    void turned();
    void start(int rate);
    void setBusy(bool isBusy);
    void showDetails(const CharacterDataDetail& character, bool isHelper, bool isSupporter);
    void edit();

    Quest::QuestChoice m_choice;
    const std::optional<FriendData> m_helper;
    // Empty until it is filled, so nothing may read the terms before that.
    std::unique_ptr<QuestTerms> m_terms;
    std::unique_ptr<CrewDeparture> m_departure;
    // Children.
    CrewPager* m_pager = nullptr;
    std::vector<engine::Node*> m_names;
    std::vector<engine::Node*> m_menus;
    engine::Node* m_arrows[2] = {};  // left and right
    // Neither member has a default, so an entry must be given both its button and its rate.
    struct StartButton {
        RZCommonButton* button;
        int rate;
    };
    std::vector<StartButton> m_buttons;
    engine::Node* m_warning = nullptr;
    bool m_isBusy = false;
    bool m_isEdited = false;
};
