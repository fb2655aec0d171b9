#pragma once

#include <functional>
#include <vector>

#include "data/start/LoginStamps.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZMenu;
class RZSlideText;
class RZSSPlayer;

// Shows the cards that were stamped today, one after the other: a stamp falls on today's square,
// and a touch leads on. At the end the layer goes and calls.
class LoginStampLayer : public RZTouchStopLayer {
public:
    static constexpr int DEFAULT_PRIORITY = TouchPriority::ABOVE_ALL;

    static LoginStampLayer* create(std::vector<LoginStampCard> cards, std::function<void()> done,
                                   int priority = DEFAULT_PRIORITY);

    bool init(std::vector<LoginStampCard> cards, std::function<void()> done, int priority);
    using RZTouchStopLayer::init;

    // The key leads on like a touch.
    void keyBackClicked() override;

private:
    void showNext();
    void showCard(const LoginStampCard& card);
    engine::Node* createSheet(const LoginStampCard& card, bool isNext);
    engine::Node* createSquare(const LoginStampCard::Square& square, int number, int today);
    void addTerm(const LoginStampCard& card);
    void stamp(float);
    void showBonusName();
    void enableTouch();
    void goOn();

    std::vector<LoginStampCard> m_cards;
    size_t m_next = 0;
    std::function<void()> m_done;
    std::string m_todayPicture;
    bool m_isTouchable = false;
    // Children.
    engine::Node* m_sheets = nullptr;
    engine::Node* m_nextSheet = nullptr;
    engine::Node* m_today = nullptr;  // the square
    engine::Node* m_mailAlert = nullptr;
    RZMenu* m_menu = nullptr;
    RZSSPlayer* m_touchPrompt = nullptr;
    RZSSPlayer* m_talk = nullptr;
    RZSlideText* m_bonusName = nullptr;
};
