#pragma once

#include <functional>
#include <string>

#include "engine/Layer.h"

class GameServiceIcon;
class RZSSPlayer;
class TitleBanners;

// The title: its animation with a spoken call, then version, player's id, logos, banners and the
// ways on. A tap completes the title, the next one starts the game.
class TitleLayer : public engine::Layer {
public:
    struct Ways {
        std::function<void()> startGame;
        std::function<void()> openMenu;
    };
    // The character calls out the title.
    static TitleLayer* create(const std::string& characterName, Ways ways);

    bool init(const std::string& characterName, Ways ways);
    using Layer::init;

    // From the first picture on, or complete with its call.
    void play();
    void playShown();
    // The player has chosen: only the picture stays.
    void finish();

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch*) override { press(Element::None); }
    void keyBackClicked() override;

private:
    enum class Element { None, SupportButton, Banners, GameService, Picture };

    void addAnimation();
    bool isComplete() const;
    void skip();
    void timeForItems(float dt);
    void showItems(bool isAnimated);
    void callTitle();
    void addVersion();
    void addUserId();

    Element elementAt(const engine::Point& point) const;
    void press(Element element);

    Ways m_ways;
    std::string m_characterName;
    Element m_touched = Element::None;
    bool m_hasItems = false;
    bool m_isFinished = false;
    // Children.
    RZSSPlayer* m_animation = nullptr;
    engine::Node* m_supportButton = nullptr;
    TitleBanners* m_banners = nullptr;
    GameServiceIcon* m_gameService = nullptr;
};
