#pragma once

#include "data/boardgame/BoardGame.h"
#include "resources/HeldResources.h"
#include "scenes/boardgame/CardShow.h"
#include "scenes/boardgame/IntruderShow.h"
#include "ui/scene/RZNormalScene.h"

class BoardCutScene;
class BoardEffectBoxes;
class BoardHand;
class BoardLayer;
class BoardWheel;
class RZSSPlayer;

// A voyage over the board: the kept one, or one that begins in the chosen area. Shows each step of
// the play and asks the player.
class BoardScene : public RZNormalScene {
public:
    BoardScene();
    ~BoardScene() override;

    void initAppearance() override;
    void termScene() override;
    void callbackFromPopScene() override;
    void keyBackClickedForScene() override;
    void update(float dt) override;

    const BoardGame& getGame() const { return m_game; }

private:
    using Next = std::function<void()>;
    using Step = BoardStep;

    // A function that ends the present step, for the end of what is shown of it.
    Next ending();
    void answer(BoardAnswer::Kind kind, int index = 0) {
        m_game.answer({.kind = kind, .index = index});
    }

    // ---- one for each kind of step ----
    void setSail(const Step& step);
    void freeWheel(const Step& step);
    void roll(const Step& step);
    void count(const Step& step);
    void offerWays(const Step& step);
    void sail(const Step& step);
    void showSpot(const Step& step);
    void grow(const Step& step);
    void fightOnTheWay(const Step& step);
    void showRewards(const Step& step);
    void showPointRewards(const Step& step);
    void showErrands(const Step& step);
    void countPoints(const Step& step);
    void discard(const Step& step);
    void showCard(const Step& step);
    void moveIntruder(const Step& step);
    void askAboutIntruder(const Step& step);
    void askAboutBoss(const Step& step);
    void clear(const Step& step);
    void leave(const Step& step);

    // ---- the screen ----
    void build();
    void begin();
    void refresh();
    // All but the hand, in which a new card appears only with the next turn.
    void refreshSigns();
    void openMenu();
    void offerStamina();
    void useCard(int index);
    // Shows a question, under the button for the pause, which can still be tapped.
    void offer(engine::Node* card);
    void closeOffer();
    void warn();

    BoardGame m_game;
    int m_shownStep = 0;
    bool m_isBusy = false;  // with a popup or lesson outside of the steps
    bool m_isAtNews = false;
    bool m_isFresh = false;  // the voyage begins now
    int m_sea = -1;          // the sound of the sea
    HeldResources m_resources;
    std::optional<IntruderShow> m_intruder;
    std::optional<CardShow> m_cardShow;
    // Children.
    engine::Node* m_parts = nullptr;
    BoardLayer* m_board = nullptr;
    BoardWheel* m_wheel = nullptr;
    BoardHand* m_hand = nullptr;
    BoardEffectBoxes* m_effects = nullptr;
    RZSSPlayer* m_warning = nullptr;
    engine::Node* m_offer = nullptr;
    BoardCutScene* m_cutScene = nullptr;
};
