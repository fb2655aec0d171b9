#pragma once

#include "resources/HeldResources.h"
#include "scenes/arena/OpponentChoices.h"
#include "ui/scene/RZNormalScene.h"

class CardList;
struct ArenaRivalMember;
class RZMenuItemSprite;

// Where the player chooses whom he fights.
class OpponentsScene : public RZNormalScene {
public:
    // "isAlone" when no screen lies below that he could go back to.
    explicit OpponentsScene(FightType type, bool isAlone = false)
        : m_type(type), m_isAlone(isAlone) {}

    // For the cards: once, while nothing else is open.
    void open(RZSceneBase* next);

    void initAppearance() override;
    void callbackFromPopScene() override;

protected:
    void backButtonPressed() override;

private:
    const OpponentList& kind() const { return OpponentList::of(m_type); }
    void ask();
    void loadPictures();
    void show();
    void tellNews(size_t index);
    void showAll();
    void addLists();
    void addTabs();
    void turnTo(bool isEvent);
    void addOwnCrews();
    void addSearchButton();
    void teach();
    void askForOthers();
    void search();

    const FightType m_type;
    const bool m_isAlone;
    OpponentChoices m_choices;
    HeldResources m_pictures;
    engine::Ref<engine::Node> m_content;
    engine::Node* m_ownCrews = nullptr;  // a child
    // Of "m_content": for good, and of events.
    CardList* m_lists[2] = {};
    RZMenuItemSprite* m_tabs[2] = {};
    engine::Node* m_cursor = nullptr;
};
