#pragma once

#include "resources/HeldResources.h"
#include "scenes/gacha/BarLook.h"
#include "ui/scene/RZNormalScene.h"

class GashaPictures;
class GashaStrip;

// The bar in which new companions are found: the gachas that are open to the player.
class SelectableBarScene : public RZNormalScene {
public:
    explicit SelectableBarScene(const BarLook& look = BarLook::gachas(), bool isOpening = true)
        : m_look(look), m_isOpening(isOpening) {}
    ~SelectableBarScene() override;

    void initAppearance() override;
    void backButtonPressed() override;
    void callbackFromPopScene() override;

private:
    void open();
    void playMusic();
    void addButtons();
    // "film", if its file exists, takes the place of the layout's picture.
    void addButton(const rzlayout::Layout& layout, std::function<void()> action, float shift = 0,
                   const char* film = nullptr);
    void playOpening();
    void opened();

    void showPictures();
    void showPromises(bool isOpening);
    void pageTurned();
    void openGasha(const OfferedGasha& gasha);
    void showRecommended(const OfferedGasha& gasha);
    void showInformation(const OfferedGasha& gasha);
    // Calls "open" once the pictures of these characters have come.
    void openWith(const std::vector<int64_t>& characterIds, std::function<void()> open);
    void charactersLoaded();
    void toggleSteps();
    void closeSteps();
    void showRates();
    void exchangeCoins();
    void showStocks();
    void showRanking();
    // The festival may end while the player looks at it.
    bool isStillOpen();

    const BarLook& m_look;
    const bool m_isOpening;
    bool m_isLeaving = false;
    std::vector<OfferedGasha> m_gashas;
    std::function<void()> m_waiting;  // opens a popup once its characters are there
    HeldResources m_characters;       // that are recommended, or stand on a notice's banner
    int m_crackling = -1;             // a sound
    // Children.
    GashaPictures* m_top = nullptr;
    GashaPictures* m_promises = nullptr;
    GashaStrip* m_strip = nullptr;
    engine::Node* m_steps = nullptr;
};

class BeginnerFreeGashaBarScene : public SelectableBarScene {
public:
    explicit BeginnerFreeGashaBarScene(bool isOpening = true)
        : SelectableBarScene(BarLook::beginners(), isOpening) {}
};

class GreatFeastsZandorBarScene : public SelectableBarScene {
public:
    explicit GreatFeastsZandorBarScene(bool isOpening = true)
        : SelectableBarScene(BarLook::festival(), isOpening) {}
};
