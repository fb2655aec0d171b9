#pragma once

#include "framework/core/AsyncResult.h"
#include "resources/HeldResources.h"
#include "scenes/gacha/GashaShow.h"
#include "ui/scene/RZNormalScene.h"

struct DrawWay;
class RZPopupWindow;

// Where a gacha is drawn from: the question, the draw, its show, and what it has brought, from
// where the player can draw again. Each draw leads to a new one of these.
class GashaScene : public RZNormalScene {
public:
    // "drawn" is what the last draw has brought, where that is still to be shown.
    explicit GashaScene(const OfferedGasha& gasha, std::shared_ptr<const Drawn> drawn = nullptr)
        : m_gasha(gasha), m_drawn(std::move(drawn)) {}
    // For a player who knows that his box is full.
    static GashaScene* createInSpite(const OfferedGasha& gasha);

    void initAppearance() override;
    void backButtonPressed() override;
    void callbackFromPopScene() override;

protected:
    void execute(const DrawWay& way);
    // Where the player goes when nothing more can be drawn.
    virtual void leave();
    virtual void goOn(const Drawn& drawn);

    OfferedGasha m_gasha;

private:
    void goToBar();
    void setTitle();
    void leadToFullBox(float);
    void ask();
    void tellEnd(const std::string& words);
    void tell(const std::string& text, std::function<void()> then);

    // The festival may end while the player thinks; he is told, and leaves.
    bool isStillOpen();
    void choose(const DrawWay& way);
    void chooseStocks();
    void showStocks();
    void offerMore(const DrawWay& way);
    void confirm(const DrawWay& way);
    void warn(const DrawWay& way);
    void ended(ASYNC_RESULT result, std::shared_ptr<const Drawn> drawn, int64_t heldBefore);
    void checkStocks(int stocksBefore);

    void show(const std::shared_ptr<const Drawn>& drawn);
    void showDetail(const CharacterDataDetail& character, std::function<void()> then);
    void showGifts(const std::shared_ptr<const Drawn>& drawn);

    std::shared_ptr<const Drawn> m_drawn;
    bool m_checksBox = true;
    bool m_isLeaving = false;
    std::function<void()> m_detailClosed;
    HeldResources m_characters;
    RZPopupWindow* m_question = nullptr;  // a child
};

// Draws for a gift in the player's inbox, at once and without a question.
class TicketGashaScene : public GashaScene {
public:
    using GashaScene::GashaScene;
    void initAppearance() override;

protected:
    void leave() override;
    void goOn(const Drawn& drawn) override;
};
