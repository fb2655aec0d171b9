#pragma once

#include <functional>

#include "engine/Layer.h"

class RZLoadingCharacterIntroductionLayer;
class RZLoadingGuage;
class RZSSPlayer;
class TreasureSea;

// Stands before everything while the game downloads much: shows how far it is, passes the time, and
// tells the player when it takes long.
class ResourceDownloadingLayer : public engine::Layer {
public:
    enum Look {
        LOOK_INITIAL,          // of a new player
        LOOK_NORMAL,           // a popup with a ship
        LOOK_SELECT_LANGUAGE,  // the texts and voices of another language
        LOOK_WITH_BONUS,       // the download is rewarded
    };
    // A rewarded one may have nothing left to get.
    static ResourceDownloadingLayer* create(Look look, int rewardCount = 0);

    bool init(Look look, int rewardCount);
    using Layer::init;

    void setProgressPercentage(float percent);
    // The first file is there, so the line isn't to blame for the rest.
    void firstFileArrived();
    // Hidden while the player is asked about something else.
    void setVisible(bool isVisible) override;

    // Hands the reward over, where downloads are rewarded, and then calls.
    void showDownloadComplete(int bonusCount, std::function<void()> done);

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch* touch) override;

private:
    void addIntroduction();
    void addPopup();
    void addRewarded(int rewardCount);
    void addGauge(const engine::Point& place, const engine::Point& label);
    void addAnimation(const std::string& file, const engine::Point& place);
    static void lightJewel(engine::Node* jewel);
    void showSlowlyAttention();
    void hideSlowlyAttention();
    void showComplete();

    bool m_isSlowTimed = true;
    float m_waitingTime = 0;
    float m_patience;
    int m_bonusCount = 0;
    std::function<void()> m_done;
    // Children, null where the look has none.
    RZLoadingGuage* m_gauge = nullptr;
    RZLoadingCharacterIntroductionLayer* m_introduction = nullptr;
    TreasureSea* m_sea = nullptr;
    RZSSPlayer* m_word = nullptr;  // that it is downloading
    engine::Node* m_attention = nullptr;
    // Waits at the end of the gauge for who gets something there.
    engine::Node* m_jewel = nullptr;
};
